// Vemtra's main form: one page for one material, one for all six.
#pragma once
#include <QMainWindow>

class TForm1 : public QMainWindow {
public:
    TForm1();

private:
    QWidget *oneMaterial();
    QWidget *allMaterials();
};
