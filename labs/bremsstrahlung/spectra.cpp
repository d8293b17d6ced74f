#include "labs/bremsstrahlung/spectra.h"

Spectra::Spectra(const SpectrumSide &side, const Bins &ES, bool gathers)
    : ES(ES)
    , barriers(side.empty() ? 0 : int(side.ZSP.size()))
    , directions(int(side.TET.size()))
    , gathers(gathers)
    , rows(std::size_t(barriers * ES.count()))
    , numbers(std::size_t(barriers * directions))
    , energies(numbers.size()) {}

void Spectra::keep(double weight) {
    weights.sum += weight, weights.square += weight * weight;
    Row *row = rows.data();
    for (int i = 0; i < ES.count(); ++i) {
        Rays photons{};
        bool some = false;
        for (int barrier = 0; barrier < barriers; ++barrier, ++row) {
            if (!gathers) photons = {}, some = false;
            if (row->touched) {
                for (std::size_t n = 0; n < photons.size(); ++n) photons[n] += row->history[n];
                row->history = {}, row->touched = false, some = true;
            }
            if (!some) continue;
            for (std::size_t n = 0; n < photons.size(); ++n)
                row->sum[n] += photons[n], row->square[n] += double(photons[n]) * photons[n],
                    row->product[n] += photons[n] * weight;
            for (int n = 0; n < directions; ++n) {
                numbers[place(barrier, n)].history += photons[std::size_t(n)];
                energies[place(barrier, n)].history += photons[std::size_t(n)] * ES.middle(i);
            }
        }
    }
    for (Sum &sum : numbers) sum.keep(weight);
    for (Sum &sum : energies) sum.keep(weight);
}

void Spectra::discard() {
    for (Row &row : rows) row.history = {}, row.touched = false;
}

Estimate Spectra::bin(int barrier, int direction, int i, double n) const {
    const Row &row = rows[std::size_t(i * barriers + barrier)];
    const auto k = std::size_t(direction);
    return estimate({{row.sum[k], row.square[k]}, 0, row.product[k]}, n);
}
