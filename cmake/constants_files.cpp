// Computes constants files from their tasks, as the CONST lab does:
//   constants-files FOLDER TASK.fdc OUT.fce      FOLDER holds the lab's tables (scoh.tab ...)
#include "constants/calculation.h"
#include "constants/file.h"
#include "constants/task_file.h"
#include "platform/files/log.h"
#include <chrono>
#include <iostream>
#include <memory>

int main(int argc, char **argv) {
    if (argc != 4) return std::cerr << "constants-files FOLDER TASK.fdc OUT.fce\n", 2;
    try {
        auto start = std::chrono::steady_clock::now();
        Task task = readTask(argv[2]);
        auto c = std::make_unique<Constants>();
        Log log;
        Calculation calculation{task, *c, log, argv[1], {}};
        CALCWR(calculation);
        std::filesystem::create_directories(std::filesystem::absolute(argv[3]).parent_path());
        writeConstants(*c, argv[3]);
        std::chrono::duration<double> time = std::chrono::steady_clock::now() - start;
        std::cout << argv[3] << ": " << task.substances.size() << " substances, " << time.count() << " s\n";
    } catch (const std::exception &error) { return std::cerr << argv[2] << ": " << error.what() << "\n", 1; }
}
