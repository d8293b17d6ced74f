#include "vemtra/main_form.h"
#include "companions/about_box.h"
#include "vemtra/moving_picture.h"
#include "vemtra/question.h"
#include <QApplication>
#include <QLabel>
#include <QMenuBar>
#include <QMessageBox>
#include <QScreen>
#include <QStatusBar>
#include <QTabWidget>

static const QStringList names = {"Вода [p = 1,0 г/см^3]",     "Бетон [p = 2,3 г/см^3]",     "Железо [p = 7,89 г/см^3]",
                                  "Свинец [p = 11,34 г/см^3]", "Вольфрам [p = 19,3 г/см^3]", "Уран [p = 18,7 г/см^3]"};

static const QString longestAnswer = "энергия вне 0,03 – 10 MeV"; // the form keeps room for it

static QFont emphasised(double size) {
    QFont font = QApplication::font();
    font.setBold(true);
    font.setPointSizeF(font.pointSizeF() * size);
    return font;
}

TForm1::TForm1() {
    setObjectName("TForm1");
    setWindowTitle("Table Of Marrick");

    auto *pages = named("PageControl1", new QTabWidget);
    pages->addTab(oneMaterial(), "   Вычисление   ");
    pages->addTab(allMaterials(), "   Варианты   ");
    setCentralWidget(pages);
    statusBar()->setObjectName("StatusBar1");

    menuBar()->addMenu("&File")->addAction("&Exit", QKeySequence(Qt::Key_F4), this, &QWidget::close);
    QMenu *help = menuBar()->addMenu("&Help");
    help->addAction("&About", QKeySequence(Qt::Key_F10), this, [this] {
        TAboutBox(this, new MovingPicture, "Vemtra",
                  "Толщина защиты от фотонов точечного изотропного источника<br>"
                  "<a href='https://physics.nist.gov/PhysRefData/XrayMassCoef/tab3.html'>"
                  "Коэффициенты ослабления фотонов</a>")
            .exec();
    });
    help->addAction("&Help", QKeySequence(Qt::Key_F1), this, [this] {
        QMessageBox::critical(this, "Vemtra", "          К Сожалению Данная Часть Программы Не Готова          ");
    });

    statusBar()->setSizeGripEnabled(false);
    layout()->setSizeConstraint(QLayout::SetFixedSize);
    adjustSize();
    move(screen()->availableGeometry().center() - rect().center());
}

QWidget *TForm1::oneMaterial() {
    auto *material = new RadioGroup("RadioGroup1", "   Защита   ", names);
    auto *question = new Question({"RadioGroup2", "Edit1", "Edit2", "CheckBox1", "BitBtn1"});
    auto *Label2 = named("Label2", new QLabel("Защита   "));
    auto *Label3 = named("Label3", new QLabel("Ответ"));
    Label3->setFont(emphasised(1.5));

    auto *answer = new QWidget;
    auto *lines = new QGridLayout(answer);
    lines->addWidget(new QLabel("Ответ :"), 0, 0);
    lines->addWidget(Label2, 0, 1);
    lines->addWidget(Label3, 1, 0, 1, 2);
    lines->setColumnStretch(1, 1);
    connect(&material->choices, &QButtonGroup::idToggled, answer, [answer] { answer->setEnabled(false); });
    question->onCalculate(answer, [=] {
        Label2->setText(names[material->itemIndex()]);
        Label3->setText(question->shieldText(material->itemIndex()));
    });
    question->setFocus();

    auto *page = named("TabSheet1", new QWidget);
    auto *grid = new QGridLayout(page);
    grid->addWidget(material, 0, 0, 2, 1);
    grid->addWidget(question, 0, 1);
    grid->addWidget(answer, 1, 1);
    grid->setColumnStretch(1, 1);
    return page;
}

QWidget *TForm1::allMaterials() {
    auto *question = new Question({"RadioGroup3", "Edit3", "Edit4", "CheckBox2", "BitBtn2"});
    auto *answers = new QWidget;
    auto *rows = new QGridLayout(answers);
    rows->addWidget(new QLabel("Ответ :"), 0, 0);
    QList<QLabel *> thickness;
    for (int i = 0; i < materials; ++i) {
        thickness += named(QString("lb0%1").arg(i), new QLabel);
        rows->addWidget(named(QString("lb%1").arg(i), new QLabel(names[i] + " =")), i + 1, 0);
        rows->addWidget(thickness[i], i + 1, 1);
        thickness[i]->setFont(emphasised(1));
        thickness[i]->setMinimumWidth(QFontMetrics(emphasised(1)).horizontalAdvance(longestAnswer));
    }
    question->onCalculate(answers, [=] {
        for (int i = 0; i < materials; ++i) thickness[i]->setText(question->shieldText(i));
    });

    auto *page = named("TabSheet2", new QWidget);
    auto *line = new QHBoxLayout(page);
    line->addWidget(question);
    line->addWidget(answers, 1);
    return page;
}
