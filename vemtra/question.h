// What both pages of Vemtra ask: photon energy, attenuation and geometry, and the button that answers.
#pragma once
#include "companions/controls.h"
#include "vemtra/shield.h"
#include <QCheckBox>
#include <QLineEdit>
#include <QPushButton>
#include <functional>

class Question : public QWidget {
public:
    struct Names {
        QString energy, E, K, barrier, calculate;
    };
    explicit Question(const Names &names);

    /// Calls `answer` at every press of the button with sound entries. From the next change on, the answers grey.
    void onCalculate(QWidget *answers, std::function<void()> answer);

    /// The thickness of this material, or why there is none.
    QString shieldText(int material) const;

private:
    bool read();

    RadioGroup *energy;
    QLineEdit *otherEnergy, *attenuation;
    QCheckBox *barrier;
    QPushButton *calculate;
    double E = 0, K = 0; // as read at the last press
};
