// The histogram tool.
#include "labs/shared/questions.h"
#include "labs/shared/task_run.h"
#include "labs/shared/tool.h"
#include "labs/utility/histogram.h"
#include "labs/utility/tools.h"
#include "shell/texts.h"

static constexpr TaskLab files{.name = "HISTOGRAM",
                               .routine = "HIST",
                               .extension = "txt",
                               .folder = &Paths::hist_path,
                               .noFilesCaption = "  FILES DATA for HISTOGRAM ",
                               .nameX = 240,
                               .nameY = 48,
                               .dialog = toolFileDialog,
                               .results = "dat"};

static const char *const instructions[] = {"ВХОДНЫЕ ДАННЫЕ ВВОДЯТСЯ ИЗ ФАЙЛА, КОТОРЫЙ ДОЛЖЕН НАХОДИТЬСЯ",
                                           "В ПАПКЕ ...\\UTILITY\\HIST\\ И ИМЕТЬ РАСШИРЕНИЕ *.txt",
                                           "ФАЙЛ МОЖНО ПОДГОТОВИТЬ В ЛЮБОМ ТЕКСТОВОМ РЕДАКТОРЕ (НАПРИМЕР, БЛОКНОТ)",
                                           "ДЛИНА ИМЕНИ ФАЙЛА ВМЕСТЕ С РАСШИРЕНИЕМ НЕ БОЛЕЕ 20 СИМВОЛОВ",
                                           "ГИСТОГРАММЫ РАСПРЕДЕЛЕНИЙ РАЗМЕЩАЮТСЯ В ФАЙЛЕ СТОЛБЦАМИ",
                                           "В 1-м СТОЛБЦЕ НАХОДЯТСЯ ЗНАЧЕНИЯ АРГУМЕНТА (x)",
                                           "В СЛЕДУЮЩИХ СТОЛБЦАХ НАХОДЯТСЯ ЗНАЧЕНИЯ ФУНКЦИЙ f(x)",
                                           "В 1-й СТРОКЕ ФАЙЛА ДОЛЖНЫ НАХОДИТЬСЯ 4 ЦИФРРЫ (НАПРИМЕР, 95,3,0.1,10.)",
                                           "1-я ЦИФРА - ЧИСЛО ЗНАЧЕНИЙ АРГУМЕНТА x",
                                           "2-я - ЧИСЛО ФУНКЦИЙ f(x) (НЕ МЕНЕЕ 1 И НЕ БОЛЕЕ 5)",
                                           "3-я - КОЭФФИЦИЕНТ ДЛЯ ИЗМЕНЕНИЯ НОРМИРОВКИ x (ВЕСЬ 1-й СТОЛБИК * 0.1)",
                                           "4-я - КОЭФФИЦИЕНТ ДЛЯ ИЗМЕНЕНИЯ НОРМИРОВКИ ВСЕХ f(x) (ВСЕ f(x) * 10.)",
                                           "ЕСЛИ МЕНЯТЬ НОРМИРОВКУ НЕ ТРЕБУЕТСЯ, ТО КОЭФФИЦИЕНТ = 1.",
                                           "РЕЗУЛЬТАТЫ ПОМЕЩАЮТСЯ В ФАЙЛ С ТАКИМ ЖЕ ИМЕНЕМ, НО С РАСШИРЕНИЕМ *.dat",
                                           "ЭТОТ ФАЙЛ МОЖНО ОТКРЫТЬ В ЛЮБОЙ ПРОГРАММЕ ДЛЯ ГРАФИКОВ",
                                           "         ПРИМЕРЫ ФАЙЛОВ см. ПАПКУ ...\\UTILITY\\HIST"};

void HIST(Tool &tool) {
    Workstation &w = tool.w;
    const int LH = w.window.ngyt, x0 = w.window.MSG_BOX.x;
    for (int k = 0; const char *text : instructions) COLTEXTG(14, 200, (10 + k++) * LH, text);

    TaskRun run(w, files);
    if (!run.chooseFile()) return;
    COLTEXTG(10, 20, LH + 30, "Файл входных данных:");
    writeHistogramPoints(readHistogramPoints(*run.in, w.log), run.RES_FILE);

    const MessageLine line(w.window, w.run);
    line.say(12, x0 + 50, "ДАННЫЕ ДЛЯ ГРАФИЧЕСКОГО РЕДАКТОРА ПОДГОТОВЛЕНЫ", 2500);
    line.say(1, x0 + 50, "Результаты в файле ...\\UTILITY\\HIST\\" + run.RES_FILE.filename().string());
}
