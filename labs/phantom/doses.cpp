/*
 * Turns the summed scores of a run into mean doses per history, dose rates and region doses, with
 * their errors. PHAN_DCALC drives the work and its order counts: NIST_D comes first, since cell()
 * takes the number of histories from it, then DO_BD and D_FD, since rate() sets a dose against the
 * beam detector's. TFD follows from that rate and has to be there before during() is called.
 */
#include "labs/phantom/doses.h"
#include "constants/units.h"

namespace {

/// Error of a * b or a / b times their value, by the relative errors of both.
double together(const Estimate &a, const Estimate &b) {
    // A zero value counts as having no relative error, which keeps the division defined. Shares of
    // 0.03 and 0.04 combine to 0.05.
    auto share = [](const Estimate &e) { return e.value != 0 ? e.error / e.value : 0; };
    return std::hypot(share(a), share(b));
}

} // namespace

CellMean PhantomDoses::cell(int IX, int IY, int IZ) const {
    std::size_t place = task.detector.cell(IX, IY, IZ);
    double N = double(NIST_D), error = scores.cells.error(place, N);
    return {scores.cells.mean(place, N), error * error};
}

Position PhantomDoses::centre(const Highest &cell) const {
    const MainDetector &d = task.detector;
    return {(cell.IX - 0.5) * d.DX_DET() * 10, (cell.IY - 0.5) * d.DY_DET() * 10, (cell.IZ - 0.5) * d.DZ_DET() * 10};
}

void PhantomDoses::PHAN_DCALC(std::int64_t NIST) {
    if (NIST <= NIST_D) return;
    NIST_D = NIST;
    const double N = double(NIST);
    if (task.beam.NBD > 0)
        DO_BD = Estimate{scores.sums.mean(scores.beam, N), scores.sums.error(scores.beam, N)} *
                (grayPerMeV / task.beam.M_BD);
    if (!task.detector) return;
    sumCells();
    if (auto focus = task.focalCell()) doseFocus(*focus, N);
    Estimate DR_FD = rate(D_FD);
    TFD = {};
    // The time has the relative error of the rate: 2 Gy at 0.05 Gy/s with error 0.001 take 40 s
    // with error 0.8. Without a rate TFD stays zero.
    if (DR_FD.value > 0) TFD.value = task.FOCDOSE / DR_FD.value, TFD.error = TFD.value * DR_FD.error / DR_FD.value;
    regions.clear();
    for (const Region &region : task.regions.list) regions.push_back(dose(region));
}

/// The layers, and the highest cells.
void PhantomDoses::sumCells() {
    const MainDetector &d = task.detector;
    EMAX_XY.assign(std::size_t(d.NLAY_Z), {}), EMAX_YZ.assign(std::size_t(d.NX_DET), {});
    layers.assign(std::size_t(d.NLAY_Z), {});
    DMAX_DET = {};
    for (int IZ = 1; IZ <= d.NLAY_Z; ++IZ)
        for (int IY = 1; IY <= d.NY_DET; ++IY)
            for (int IX = 1; IX <= d.NX_DET; ++IX) {
                if (scores.cells.sum(d.cell(IX, IY, IZ)) == 0) continue;
                CellMean mean = cell(IX, IY, IZ);
                layers[std::size_t(IZ) - 1] += mean;
                // Strictly greater, so of equal cells the first in the order of the loops stays.
                for (Highest *highest : {&EMAX_XY[std::size_t(IZ) - 1], &EMAX_YZ[std::size_t(IX) - 1], &DMAX_DET})
                    if (Estimate dose = mean * CF_VOX(); dose.value > highest->dose.value)
                        *highest = {dose, IX, IY, IZ};
            }
}

void PhantomDoses::doseFocus(std::size_t cell, double N) {
    D_FD = Estimate{scores.cells.mean(cell, N), scores.cells.error(cell, N)} * CF_VOX();
    DFOC_U.clear();
    for (std::size_t k = 1; k <= task.rotation.U.size(); ++k)
        DFOC_U.push_back(Estimate{scores.sums.mean(scores.focus + k, N), scores.sums.error(scores.focus + k, N)} *
                         CF_VOX());
}

PhantomDoses::RegionDose PhantomDoses::dose(const Region &region) const {
    RegionDose dose;
    if (region.runs.empty()) { // moved out of the detector
        dose.IDLAREA.resize(std::size_t(region.layers)), dose.DLAREA.resize(std::size_t(region.layers));
        return dose;
    }
    // Grams become kg: 50 cells of 0.008 g make 0.0004 kg a layer, the divisor of the mean doses
    // below.
    dose.AML_AREA = region.cells() * task.detector.MVOX_DET() * 0.001, dose.AM_AREA = dose.AML_AREA * region.layers;
    CellMean all;
    for (int layer = region.first; layer < region.first + region.layers; ++layer) {
        CellMean sum;
        for (const Region::Run &run : region.runs)
            for (int Y = run.Y1; Y <= run.Y2; ++Y)
                sum += task.regions.plane == Regions::YX ? cell(run.index, Y, layer) : cell(layer, Y, run.index);
        dose.IDLAREA.push_back(sum * joulePerMeV);
        dose.DLAREA.push_back(dose.IDLAREA.back() / dose.AML_AREA);
        all += sum;
    }
    dose.IDAREA = all * joulePerMeV, dose.DAREA = dose.IDAREA / dose.AM_AREA;
    return dose;
}

Estimate PhantomDoses::rate(const Estimate &dose) const {
    // Negated as a whole so that NaN is turned away like zero; without a beam dose there is no
    // rate.
    if (!(DO_BD.value > 0 && dose.value > 0)) return {};
    double rate = task.D_PROG * dose.value / DO_BD.value;
    return {rate, rate * together(dose, DO_BD)};
}

Estimate PhantomDoses::during(const Estimate &rate) const {
    double dose = rate.value * TFD.value;
    return {dose, dose * together(rate, TFD)};
}
