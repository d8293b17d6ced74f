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
        double whole;
        const double *energies; // of the whole, in the intervals
        std::size_t reached;    // in so many of them; the others are out of reach
        const float *angles;    // between the cosines, but for
        double ahead;           // what the particle flies straight on in its direction
    };
    /// Of t.particle, flown by particles of kind NP: its own or electrons. `cosine` is that of its direction.
    Paths operator()(const Transport &t, const Medium &medium, double cosine, int NP);
    double whole(const Transport &t, const Medium &medium, int NP);

    std::size_t angles() const { return cosines.empty() ? 0 : cosines.size() - 1; } // intervals

private:
    struct Table;
    template <class Policy> struct Growth;
    std::size_t interval(double E) const;                                                     // of the energies
    std::size_t width() const { return moments + std::max<std::size_t>(energies.size(), 1); } // of a table
    Table &table(const Transport &t, int NB, int NP, double E);
    void sort(const double *moment, std::size_t direction, float *angles) const;

    std::vector<double> energies, cosines;
    std::size_t moments = 0;    // Legendre moments of the directions that are followed
    std::vector<double> shares; // for each direction at the start, of the angles in each moment
    std::vector<std::unique_ptr<Table>> tables;
};
