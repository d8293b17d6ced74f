// The box that tells what a companion program is: a picture, its name and purpose, OK.
#pragma once
#include <QDialog>

class TAboutBox : public QDialog {
public:
    /// The text may hold links, which open in the reader's browser.
    TAboutBox(QWidget *parent, QWidget *picture, const QString &program, const QString &text);
};
