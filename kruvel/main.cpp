#include "kruvel/main_form.h"
#include "platform/testing/user.h"
#include <QApplication>
#include <QPainter>

/// The disc in its square, and a few points.
static QPixmap icon() {
    QPixmap picture(64, 64);
    picture.fill(Qt::transparent);
    QPainter painter(&picture);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(QPen(QColor(60, 60, 60), 3));
    painter.setBrush(Qt::white);
    painter.drawRect(3, 3, 58, 58);
    painter.setBrush(QColor(215, 230, 245));
    painter.drawEllipse(3, 3, 58, 58);
    painter.setPen(Qt::NoPen);
    painter.setBrush(Qt::red);
    for (QPoint point :
         {QPoint(20, 22), QPoint(40, 17), QPoint(33, 34), QPoint(47, 40), QPoint(24, 47), QPoint(53, 54)})
        painter.drawEllipse(point, 3, 3);
    return picture;
}

int main(int argc, char **argv) {
    QApplication program(argc, argv);
    QApplication::setApplicationName("Kruvel");
    QApplication::setWindowIcon(icon());
    ui::ScriptedUser user;
    TForm1 form;
    form.show();
    return program.exec();
}
