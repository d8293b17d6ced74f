#include "kruvel/report.h"
#include "companions/numbers.h"

/// At most three decimals, the rest cut off, and no zeros at the end.
static QString cut(double value) {
    QString text = QString::number(value, 'f', 9).chopped(6);
    while (text.endsWith('0')) text.chop(1);
    if (text.endsWith('.')) text.chop(1);
    return withComma(text);
}

QString resultText(const Experiment &e) {
    const char *noError = e.R == 0             ? "круг нулевого радиуса"
                          : e.TotalN == 1      ? "по одной точке погрешность не оценить"
                          : e.HitN == 0        ? "пока ни одного попадания"
                          : e.HitN == e.TotalN ? "пока ни одного промаха"
                                               : nullptr;
    if (noError) return cut(e.area()) + " (" + noError + ");";
    return cut(e.area()) + " +- " + cut(e.error()) + " (+- " + cut(e.relativeError()) + " %);";
}

QString reportBlock(const Experiment &e, int number) {
    return QString("эксперимент №%1\r\n"
                   "       Радиус :: %2\r\n"
                   "  Всего точек :: %3\r\n"
                   " Точек попало :: %4\r\n"
                   "Итого площадь :: %5 \r\n"
                   "\r\n")
        .arg(QString::number(number), QString::number(e.R), QString::number(e.TotalN), QString::number(e.HitN),
             resultText(e));
}
