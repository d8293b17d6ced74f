#include "vemtra/main_form.h"
#include "platform/testing/user.h"
#include <QApplication>
#include <QPainter>

/// A shield that a ray enters and does not leave.
static QPixmap icon() {
    QPixmap picture(64, 64);
    picture.fill(Qt::transparent);
    QPainter painter(&picture);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(QPen(QColor(60, 60, 60), 3));
    painter.setBrush(QColor(150, 160, 175));
    painter.drawRoundedRect(26, 3, 24, 58, 3, 3);
    painter.setPen(QPen(QColor(220, 60, 30), 5, Qt::SolidLine, Qt::RoundCap));
    painter.drawLine(4, 32, 36, 32);
    return picture;
}

int main(int argc, char **argv) {
    QApplication program(argc, argv);
    QApplication::setApplicationName("Vemtra");
    QApplication::setWindowIcon(icon());
    ui::ScriptedUser user;
    TForm1 form;
    form.show();
    return program.exec();
}
