// The photon spectra on one side of the target, by barrier, energy and direction, per steradian.
#pragma once
#include "labs/bremsstrahlung/task.h"
#include "physics/tally.h"
#include "scoring/estimate.h"

/// One number for each direction. All directions are worked on at once, also those that the task has not.
using Rays = std::array<float, SpectrumSide::mostDirections>;

class Spectra {
public:
    /// `gathers`: what is scored at a barrier counts behind all later ones, too.
    Spectra(const SpectrumSide &side, const Bins &ES, bool gathers);

    /// The photons of the current history.
    Rays &at(int barrier, int i) {
        Row &row = rows[std::size_t(i * barriers + barrier)];
        row.touched = true;
        return row.history;
    }
    void keep(double weight = 1); // of the history
    void discard();

    // Results per steradian and source particle, of which there were n.
    Estimate bin(int barrier, int direction, int i, double n) const;
    Estimate number(int barrier, int direction, double n) const {
        return estimate(numbers[place(barrier, direction)], n);
    }
    Estimate energy(int barrier, int direction, double n) const {
        return estimate(energies[place(barrier, direction)], n);
    }

private:
    struct Sum : HistorySum {
        double history = 0, product = 0; // the last with the weights of the histories
        void keep(double weight) {
            sum += history, square += history * history, product += history * weight, history = 0;
        }
    };
    struct Row {
        bool touched = false;
        Rays history{};
        std::array<double, SpectrumSide::mostDirections> sum{}, square{}, product{};
    };
    Estimate estimate(const Sum &sum, double n) const { return {sum.mean(n), sum.errorPer(weights, sum.product)}; }
    std::size_t place(int barrier, int direction) const { return std::size_t(barrier * directions + direction); }

    const Bins &ES;
    int barriers, directions;
    bool gathers;
    std::vector<Row> rows;              // energy by energy, of each all barriers
    std::vector<Sum> numbers, energies; // over all energies
    HistorySum weights;
};
