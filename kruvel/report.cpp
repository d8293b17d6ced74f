#include "kruvel/report.h"
#include "companions/numbers.h"

/// At most so many decimals, the rest cut off, and no zeros at the end.
static QString cut(double value, int decimals = 3) {
    QString text = QString::number(value, 'f', decimals + 6).chopped(6);
    while (text.endsWith('0')) text.chop(1);
    if (text.endsWith('.')) text.chop(1);
    return withComma(text);
}

/// Three, or as many as show two digits of a small error.
static int decimalsOf(double error) { return std::max(3, 1 - int(std::floor(std::log10(error)))); }

QString resultText(const Experiment &e) {
    const char *noError = e.R == 0             ? "круг нулевого радиуса"
                          : e.TotalN == 1      ? "по одной точке погрешность не оценить"
                          : e.HitN == 0        ? "пока ни одного попадания"
                          : e.HitN == e.TotalN ? "пока ни одного промаха"
                                               : nullptr;
    if (noError) return cut(e.area()) + " (" + noError + ");";
    const int decimals = decimalsOf(e.error());
    return cut(e.area(), decimals) + " +- " + cut(e.error(), decimals) + " (+- " +
           cut(e.relativeError(), decimalsOf(e.relativeError())) + " %);";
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
