#include "companions/program.h"
#include "kruvel/main_form.h"

/// The disc in its square, and a few points.
static void paintIcon(QPainter &painter) {
    painter.setPen(QPen(QColor(60, 60, 60), 3));
    painter.setBrush(Qt::white);
    painter.drawRect(3, 3, 58, 58);
    painter.setBrush(QColor(215, 230, 245));
    painter.drawEllipse(3, 3, 58, 58);
    painter.setPen(Qt::NoPen);
    painter.setBrush(Qt::red);
    for (QPoint point :
         {QPoint(20, 22), QPoint(40, 17), QPoint(33, 34), QPoint(47, 40), QPoint(24, 47), QPoint(54, 55)})
        painter.drawEllipse(point, 3, 3);
}

int main(int argc, char **argv) { return runCompanion<TForm1>(argc, argv, "Kruvel", paintIcon); }
