// The form on which an experiment runs: the disc with its points, the running estimate, the list of points.
#pragma once
#include "companions/controls.h"
#include "kruvel/experiment.h"
#include <QDialog>
#include <QLabel>
#include <QPixmap>
#include <QPushButton>
#include <optional>

class TForm2 : public QDialog {
public:
    /// A fixed count is thrown at once; without one the user chooses the number of points of every step.
    TForm2(QWidget *parent, int radius, std::optional<int> fixedCount);

    const Experiment &result() const { return experiment; }

private:
    void FormBtnClick(); // "Enter": first the frame, then points
    void throwPoints();
    void draw(const std::vector<Point> &points);
    void LineX();
    void showList();

    Experiment experiment;
    std::optional<int> CountText;
    int EnterCount = 0; // presses of "Enter"
    int waiting = 0;    // points of this step still to throw
    QPixmap picture;    // kept, so that the form can show it again after it was covered

    QLabel *PB, *LB1, *LB2, *LB3;
    QLabel *kl1, *kl2;
    RadioGroup *RG;
    QPushButton *Enter;
};
