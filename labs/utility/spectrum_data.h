// The data of the spectrum tool: a measured spectrum (SPACE) beside a weighted sum of computed ones (CALC), to which
// the spectrum of a second source can be added. Energies in MeV; differential spectra are histograms in 1/MeV, integral
// ones say how much lies above each energy.
#pragma once
#include <array>
#include <string>
#include <vector>

class Log;
class RecordReader;

struct SpectrumData {
    std::array<std::string, 4> titles;

    int NTIP_SPACE = 0;                       // the file has the measured one in integral form (0) or as a histogram
    std::vector<double> ESP_SPACE, SPI_SPACE; // measured, in integral form

    std::vector<double> ESP_CALC;             // bounds of the computed spectra
    std::vector<std::vector<double>> SP_CALC; // one value an interval
    std::vector<double> W_CALC;               // their shares, together 1
    std::vector<double> SP2_CALC;             // of the second source; empty: there is none
    double PART_2 = 0;                        // its share

    double EMIN_SP0 = 0, EMAX_SP0 = 0; // where both are known
    double EMIN_SP = 0, EMAX_SP = 0;   // where they are compared
};

/// Reads a user's file, with an echo in the log; whatever cannot be is refused.
SpectrumData readSpectrumData(RecordReader &file, Log &log);

double meanEnergy(const std::vector<double> &bounds, const std::vector<double> &values);
double likeliestEnergy(const std::vector<double> &bounds, const std::vector<double> &values); // 0: all are 0

/// A spectrum between EMIN_SP and EMAX_SP; bins that reach beyond them are whole. The densities are divided by the area
/// between the two, which is 1 then (or 0).
struct WorkingSpectrum {
    std::vector<double> E;                                 // bounds
    std::vector<double> integral, integralDensity;         // wSi: at each bound
    std::vector<double> differential, differentialDensity; // wSd: in each interval
    double differentialArea = 0, integralArea = 0;
};
WorkingSpectrum SPECTRUM_SPACE(const SpectrumData &);
/// The sum of the computed spectra, in whole intervals; with the second source, too.
WorkingSpectrum SPECTRUM_CALC(const SpectrumData &, bool secondSource);

inline constexpr const char *calcColumns = "  E[MeV]         Si(>E)         wSi(>E)     Sd(E)[1/MeV]   wSd(E)[1/MeV]";
void writeTable(Log &, const char *heading, const WorkingSpectrum &, const char *columns = calcColumns);
void writeShares(Log &, const SpectrumData &);
