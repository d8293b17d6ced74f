// Kruvel's main form: radius, number of points and what becomes of the results.
#pragma once
#include "companions/controls.h"
#include "kruvel/experiment.h"
#include <QLabel>
#include <QLineEdit>
#include <QMainWindow>
#include <optional>

class TForm1 : public QMainWindow {
public:
    TForm1();

protected:
    bool eventFilter(QObject *field, QEvent *event) override;

private:
    QWidget *introduction();
    QWidget *inputs();
    void showClock();
    void BitBtn2Click(); // OK: checks the inputs, runs an experiment, saves it
    std::optional<int> wholeNumber(QLineEdit *field);
    void SaveAss_(const Experiment &experiment);
    QString chooseReportFile();

    int SaveCount = 0;  // experiments saved since the program started
    QString ReportFile; // chosen at the first save

    QLabel *time, *date, *weekday;
    QLineEdit *Edit1, *Edit2; // count, radius
    RadioGroup *RG1, *RG2;    // fixed count or step by step; save or not
};
