#include "companions/program.h"
#include "vemtra/main_form.h"

/// A shield that a ray enters and does not leave.
static void paintIcon(QPainter &painter) {
    painter.setPen(QPen(QColor(60, 60, 60), 3));
    painter.setBrush(QColor(150, 160, 175));
    painter.drawRoundedRect(26, 3, 24, 58, 3, 3);
    painter.setPen(QPen(QColor(220, 60, 30), 5, Qt::SolidLine, Qt::RoundCap));
    painter.drawLine(4, 32, 36, 32);
}

int main(int argc, char **argv) { return runCompanion<TForm1>(argc, argv, "Vemtra", paintIcon); }
