// The file with the energy that every cell of one layer of the main detector absorbs, for other programs.
#pragma once
#include "labs/phantom/detector.h"
#include "platform/files/log.h"
#include <functional>

class YXDose {
public:
    /// Creates the file and writes its head (PHANTOM_YXDOSE).
    YXDose(const std::filesystem::path &file, const std::filesystem::path &task, const MainDetector &detector,
           int NZ_YXDOSE);

    int NZ_YXDOSE; // the layer
    /// Adds the present state: energy(IX, IY) in MeV per source particle.
    void write(std::int64_t NIST, const MainDetector &detector, const std::function<double(int, int)> &energy);
    void close() { file.close(); }

private:
    Log file;
};
