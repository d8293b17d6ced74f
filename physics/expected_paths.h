// The path that a charged particle still has before it, together with the electrons that it will knock out: its mean,
// by energy and by direction. For particles that stay where their place makes no difference: a lab that measures paths
// scores them all at once, and nobody need follow their directions. The means are those of the steps, from their own
// collisions, turns and losses; each substance and kind of particle gets its table when it is first asked for, from
// random numbers of its own.
#pragma once
#include "physics/transport.h"
#include <memory>

class ExpectedPaths {
public:
    /// Bounds of the intervals in which paths are counted, ascending: energies in MeV, and cosines to an axis. What
    /// lies outside counts in the first or last one. Without bounds there are no intervals.
    explicit ExpectedPaths(std::vector<double> energies = {}, std::vector<double> cosines = {});
    ~ExpectedPaths();

    struct Paths { // cm
        double whole = 0;
        std::vector<double> energies; // of the whole
        std::size_t reached = 0;      // so many of them hold a part of it
        std::vector<double> angles;   // between the cosines, but for
        double ahead = 0;             // what it flies straight on in its direction
    };
    /// Of t.particle, flown by particles of kind NP: its own or electrons. `cosine` is that of its direction.
    const Paths &operator()(const Transport &t, const Medium &medium, double cosine, int NP);

private:
    struct Table;
    template <class Policy> struct Growth;
    std::size_t interval(double E) const; // of the energies
    const Table &table(const Transport &t, int NB, int NP, double E);

    std::vector<double> energies, cosines;
    std::size_t moments = 0;    // Legendre moments of the directions that are followed
    std::vector<double> shares; // of the angles in each moment, for each direction at the start
    std::vector<std::unique_ptr<Table>> tables;
    Paths paths;
};
