#include "kruvel/main_form.h"
#include "companions/about_box.h"
#include "kruvel/drawing_form.h"
#include "kruvel/report.h"
#include "platform/files/codepage.h"
#include "platform/files/output.h"
#include "platform/files/paths.h"
#include "platform/files/stop.h"
#include <QApplication>
#include <QBoxLayout>
#include <QDateTime>
#include <QFileDialog>
#include <QKeyEvent>
#include <QMenuBar>
#include <QMessageBox>
#include <QPushButton>
#include <QStackedWidget>
#include <QStatusBar>
#include <QTimer>

TForm1::TForm1() {
    setObjectName("TForm1");
    setWindowTitle("Программа расчёта по Монте - Карло");

    auto *pages = new QStackedWidget;
    pages->addWidget(introduction());
    pages->addWidget(inputs());
    setCentralWidget(pages);

    QMenu *file = menuBar()->addMenu("&File");
    file->addAction("&New", QKeySequence(Qt::Key_F2), this, [this, pages] {
        pages->setCurrentIndex(1);
        Edit2->setFocus();
    });
    file->addAction("&Exit", QKeySequence(Qt::CTRL | Qt::Key_X), this, &QWidget::close);
    menuBar()->addMenu("&Help")->addAction("&About", this, [this] {
        auto *picture = new QLabel;
        picture->setPixmap(windowIcon().pixmap(64));
        TAboutBox(this, picture, "Kruvel", "Площадь круга методом Монте - Карло").exec();
    });

    for (QLabel **panel : {&time, &date, &weekday}) {
        *panel = new QLabel;
        (*panel)->setAlignment(Qt::AlignCenter);
        (*panel)->setMinimumWidth(panel == &date ? 85 : 75);
        statusBar()->addWidget(*panel);
    }
    statusBar()->setObjectName("SB");
    statusBar()->setSizeGripEnabled(false);
    auto *Timer1 = new QTimer(this);
    connect(Timer1, &QTimer::timeout, this, &TForm1::showClock);
    Timer1->start(333);
    showClock();

    setGeometry(100, 100, 475, 315);
}

QWidget *TForm1::introduction() {
    auto *disc = new QLabel;
    disc->setPixmap(windowIcon().pixmap(64));
    QList<QLabel *> lines{disc};
    for (const char *line : {"<big>Метод Монте - Карло для вычисления площади круга</big>",
                             "<big>произвольного радиуса</big>", "<b>Для начала программы нажмите F2</b>"})
        lines += new QLabel(line);

    auto *P1 = named("P1", new QWidget);
    auto *column = new QVBoxLayout(P1);
    column->addStretch();
    for (QLabel *line : lines) column->addWidget(line, 0, Qt::AlignHCenter);
    column->insertSpacing(2, 12);
    column->insertSpacing(5, 24);
    column->addStretch();
    return P1;
}

QWidget *TForm1::inputs() {
    Edit2 = named("Edit2", new QLineEdit);
    Edit1 = named("Edit1", new QLineEdit);
    RG1 = new RadioGroup("RG1", " Количество точек ", {"Фиксированно", "Пошаговый режим"});
    RG1->placeBeside(0, Edit1);
    connect(&RG1->choices, &QButtonGroup::idToggled, Edit1, [this] { Edit1->setVisible(RG1->itemIndex() == 0); });
    RG1->setItemIndex(1);
    RG2 = new RadioGroup("RG2", " Сохранение результата ", {"Да", "Нет"});
    auto *BitBtn2 = named("BitBtn2", new QPushButton("OK"));
    auto *BitBtn1 = named("BitBtn1", new QPushButton("Cancel"));
    connect(BitBtn2, &QPushButton::clicked, this, &TForm1::BitBtn2Click);
    connect(BitBtn1, &QPushButton::clicked, this, &QWidget::close);
    for (QLineEdit *field : {Edit1, Edit2}) {
        connect(field, &QLineEdit::returnPressed, BitBtn2, &QPushButton::click);
        field->installEventFilter(this);
    }

    auto *P2 = named("P2", new QWidget);
    auto *radius = new QHBoxLayout;
    radius->addWidget(new QLabel("Радиус окружности"));
    radius->addWidget(Edit2);
    radius->addStretch();
    auto *groups = new QHBoxLayout;
    groups->addWidget(RG1, 1);
    groups->addWidget(RG2);
    auto *buttons = new QHBoxLayout;
    buttons->addStretch();
    buttons->addWidget(BitBtn2);
    buttons->addWidget(BitBtn1);
    auto *column = new QVBoxLayout(P2);
    column->setContentsMargins(16, 16, 16, 12);
    column->setSpacing(16);
    column->addLayout(radius);
    column->addLayout(groups);
    column->addStretch();
    column->addLayout(buttons);
    return P2;
}

/// Ctrl+X leaves the program from an entry field, too, unless there is text to cut.
bool TForm1::eventFilter(QObject *field, QEvent *event) {
    return event->type() == QEvent::ShortcutOverride && static_cast<QKeyEvent *>(event)->matches(QKeySequence::Cut) &&
           !static_cast<QLineEdit *>(field)->hasSelectedText();
}

void TForm1::showClock() {
    static const char *weekdays[] = {"Воскресенье", "Понедельник", "Вторник", "Среда", "Четверг", "Пятница", "Суббота"};
    const QDateTime now = QDateTime::currentDateTime();
    time->setText(now.toString("H:mm:ss"));
    date->setText(now.toString("dd.MM.yyyy"));
    weekday->setText(weekdays[now.date().dayOfWeek() % 7]);
}

/// A number with a point or comma is refused without a word: the field offers it for a new entry.
std::optional<int> TForm1::wholeNumber(QLineEdit *field) {
    bool whole = false;
    const int number = field->text().toInt(&whole);
    if (whole) return number;
    field->setFocus();
    field->selectAll();
    if (!field->text().contains('.') && !field->text().contains(',')) {
        QApplication::beep();
        QMessageBox::critical(this, "Kruvel", " Given variable not an integer please replace! ");
    }
    return {};
}

void TForm1::BitBtn2Click() {
    std::optional<int> count;
    if (RG1->itemIndex() == 0) {
        count = wholeNumber(Edit1);
        if (!count) return;
        if (*count >= 100000 &&
            QMessageBox::information(this, "Kruvel", " It is too much points, yours РС can cause lag! To continue? ",
                                     QMessageBox::Yes | QMessageBox::No) != QMessageBox::Yes)
            return;
    }
    const std::optional<int> radius = wholeNumber(Edit2);
    if (!radius) return;
    if (*radius < 0) {
        QMessageBox::critical(this, "Kruvel", "Радиус не может быть отрицательным");
        return;
    }

    const Experiment experiment = [&] {
        TForm2 form(this, *radius, count);
        form.exec();
        return form.result();
    }();
    if (RG2->itemIndex() == 0 && experiment.TotalN > 0) SaveAss_(experiment);
}

/// Appends the experiment to the report file, which the first save chooses and begins anew.
void TForm1::SaveAss_(const Experiment &experiment) {
    const bool first = ReportFile.isEmpty();
    const QString name = first ? chooseReportFile() : ReportFile;
    if (name.isEmpty()) return;
    try {
        QFile old(name);
        if (!first && !old.open(QIODevice::ReadOnly)) throw LabStop("File not found");
        OutputFile report(name.toStdString(), OutputFile::Mode::beside);
        if (!first) report.write(old.readAll().toStdString());
        report.write(to1251(reportBlock(experiment, SaveCount).toStdString()));
        report.close();
        ReportFile = name;
    } catch (const LabStop &stop) {
        const char *lost = "Kruvel.EXE raised exeption class ElnOutError with message \"File not found\" \".";
        QMessageBox::critical(this, "Kruvel", first ? stop.what() : lost);
        if (first) return;
    }
    ++SaveCount;
}

/// The name that is really written, with its ".txt"; empty if the user thinks better of it.
QString TForm1::chooseReportFile() {
    QFileDialog Sd(this, {}, {}, "Text Files (*.txt);;All Files (*)");
    Sd.setObjectName("Sd");
    Sd.setAcceptMode(QFileDialog::AcceptSave);
    Sd.setOption(QFileDialog::DontConfirmOverwrite);
    while (Sd.exec() == QDialog::Accepted) {
        const std::string name = onDisk(Sd.selectedFiles().value(0).toStdString() + ".txt").string();
        const QString shown = QString::fromStdString(name);
        if (!QFile::exists(shown) ||
            QMessageBox::question(this, "Kruvel", "Файл уже есть:\n" + shown + "\nЗаписать новый вместо него?") ==
                QMessageBox::Yes)
            return shown;
    }
    return {};
}
