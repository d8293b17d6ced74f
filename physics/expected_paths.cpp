#include "physics/expected_paths.h"
#include "physics/steps/electron.h"
#include "physics/steps/proton.h"
#include "platform/files/log.h"

namespace {

constexpr std::size_t most = 128; // moments: finer changes of direction count as none
using Moments = std::array<double, most + 1>;

/// Legendre polynomials of x.
Moments legendre(double x) {
    Moments P;
    P[0] = 1, P[1] = x;
    for (std::size_t l = 1; l < most; ++l)
        P[l + 1] = (double(2 * l + 1) * x * P[l] - double(l) * P[l - 1]) / double(l + 1);
    return P;
}

/// Between a point of a table and the next one.
struct Place {
    std::size_t point;
    double share; // of the next one
};

/// What has been shared out to points: a number of particles, and their values summed.
struct Shares {
    std::vector<double> number, values;

    explicit Shares(std::size_t points)
        : number(points)
        , values(points) {}
    void add(Place at, double some, double value) {
        const double next = some * at.share;
        number[at.point] += some - next, number[at.point + 1] += next;
        values[at.point] += (some - next) * value, values[at.point + 1] += next * value;
    }
};

/// Cosines whose polynomials are known, even by the sine of half the angle: the others lie between two of them.
struct KnownCosines {
    static constexpr std::size_t last = 256;
    std::array<Moments, last + 1> polynomials;

    KnownCosines() {
        for (std::size_t i = 0; i <= last; ++i) polynomials[i] = legendre(at(i));
    }
    static double at(std::size_t i) { return 1 - 2 * double(i * i) / double(last * last); }
    static Place place(double cosine) {
        const auto i = std::min(std::size_t(last * std::sqrt((1 - cosine) / 2)), last - 1);
        return {i, (at(i) - cosine) / (at(i) - at(i + 1))};
    }
};
const KnownCosines known;

// Directions in which a particle starts: they lie close near the axis, where the angles depend on them most.
constexpr int directions = 61, across = directions / 2;
double directionAt(double cosine) {
    return across * (1 + std::copysign(1 - std::sqrt(1 - std::min(std::abs(cosine), 1.)), cosine));
}
double cosineOf(int direction) {
    const double side = double(direction) / across - 1, rest = 1 - std::abs(side);
    return std::copysign(1 - rest * rest, side);
}

/// Steps that end at a hard collision, or at their full length. Lengths in g/cm2.
struct Steps {
    double longest, hard; // the latter for 1 g/cm2

    /// The length that this share of them exceeds.
    double length(double share) const { return std::min(-std::log(share) / hard, longest); }
    /// What they forget of a direction that is forgotten at this rate, 1 over g/cm2; how that rises with the rate; and
    /// the rate at which they forget so much, by Newton's method.
    double forgotten(double rate) const { return rate / (rate + hard) * -std::expm1(-(rate + hard) * longest); }
    double rise(double rate) const {
        const double both = rate + hard, none = std::exp(-both * longest);
        return hard / (both * both) * (1 - none) + rate / both * longest * none;
    }
    double rate(double wanted) const {
        const double highest = 5 / longest + 50 * hard;
        double rate = wanted / longest;
        for (int i = 0; i < 8; ++i) rate = std::min(rate + (wanted - forgotten(rate)) / rise(rate), highest);
        return rate;
    }
    /// How far behind their start they turn, as it were: they do it at once, not all along their path.
    double turnsAfter(double rate) const { return 1 / rate - rise(rate) / forgotten(rate); }
};

} // namespace

struct ExpectedPaths::Table {
    int NB, NP;
    double cutoff = 0;
    std::vector<double> E{}, Rn{}, way{}; // of its points: MeV, g/cm2, mean number of hard collisions
    std::vector<double> perE{};           // 1 over the distance of E to the next one
    EnergyIndex index{};
    std::vector<std::size_t> reached{}; // so many of the energies lie below it
    std::size_t points = 1;             // that are known

    /// Paths in cm of one kind of particle: for each point the moments, the first of which is the whole, and the
    /// energies; then the angles for each direction, below 0 until somebody asks for them.
    struct Flying {
        std::vector<double> paths{};
        std::vector<float> angles{};
    } own{}, electrons{}; // the latter where the particle is none
    Random random{};

    Flying &of(int kind) { return kind == NP ? own : electrons; }

    Place place(double energy) const {
        const auto i = std::size_t(index(energy));
        return {i, (energy - E[i]) * perE[i]};
    }
    /// The point above or below an energy, by chance, so that the mean is right.
    std::size_t near(double energy, Random &random) const {
        const Place at = place(energy);
        return at.point + (random.RANDD() < at.share);
    }
};

/// Adds points to a table, from the lowest energy up: the means at each follow from those below it.
template <class Policy> struct ExpectedPaths::Growth {
    static inline const ZoneGrid nowhere;

    ExpectedPaths &all;
    Table &table;
    const Transport &run;
    Log silent{};
    Transport t{run.matter, table.random, silent};
    Policy lab{CylinderZones{nowhere}};
    const Medium &medium = run.matter[table.NB];
    const ChargedTable &constants = medium.charged(table.NP);
    const std::size_t last = all.moments, width = all.width();

    // the interval below the new point
    std::size_t k = 0;
    double S = 0, hard = 0, span = 0;          // g/cm2, collisions, logarithm of the ratio of its energies
    Moments remembered{}, straight{}, flown{}; // of each moment: what is left behind it, its mean, the path in it
    std::vector<double> spread{};              // path that fluctuations move between the energies

    ChargedPoint at(double E) const { return constants.at(E, t.matter.gridIndex(E)); }
    /// Along the axis.
    void start(double E) {
        t.particle = {};
        t.particle.NP = table.NP, t.particle.E = E;
    }
    /// Samples for an interval: enough for means within 0.5 %, angles within 1 %. Chance only fills up what is spread
    /// evenly: `decisive`, for the random number that decides most, lies more densely near 1, where what is rare
    /// matters; `even` goes in steps of the golden section.
    void sample(double thousands, auto one) {
        const int count = 1 + int(1000 * thousands);
        double even = t.random.RANDD();
        for (int i = 0; i < count; ++i) {
            const double rare = std::max((i + t.random.RANDD()) / count, 1e-7);
            one(1 - rare * rare, even, 2 * rare / count);
            if ((even += 0.6180339887498949) >= 1) --even;
        }
    }

    void begin() {
        t.EEL = run.EEL, t.EPL = run.EPL, t.E0 = 1e30;
        if (!table.E.empty()) return;
        table.cutoff = std::max(lab.cutoff(t), t.matter.EMIN);
        start(table.cutoff);
        const ChargedPoint end = at(table.cutoff); // a step ends half its length beyond it
        std::vector<double> &E = table.E, bounds = all.energies;
        E = {constants.atRange(end(&ChargedRow::Rn) - lab.reach(t, constants, end) / 2)(&ChargedRow::E)};
        bounds.push_back(table.cutoff), bounds.push_back(t.matter.EMAX);
        std::sort(bounds.begin(), bounds.end());
        for (double bound : bounds) {
            const double from = E.back(), rise = std::log(bound / from), parts = std::ceil(rise / 0.05);
            if (rise < 1e-6 || bound > t.matter.EMAX) continue;
            for (int i = 1; i < parts; ++i) E.push_back(from * std::exp(rise * i / parts));
            E.push_back(bound);
        }
        for (double energy : E)
            table.Rn.push_back(at(energy)(&ChargedRow::Rn)), table.way.push_back(at(energy)(&ChargedRow::way));
        for (std::size_t i = 0; i + 1 < E.size(); ++i) table.perE.push_back(1 / (E[i + 1] - E[i]));
        for (double energy : E) table.reached.push_back(all.energies.empty() ? 0 : all.interval(energy) + 1);
        table.index = EnergyIndex(E);
        for (Table::Flying *flying : {&table.own, &table.electrons})
            flying->paths.resize(width), flying->angles.resize(directions * all.angles(), -1);
    }

    /// The next point.
    void grow() {
        k = table.points++;
        S = table.Rn[k] - table.Rn[k - 1], hard = table.way[k] - table.way[k - 1];
        span = std::log(table.E[k] / table.E[k - 1]);
        remembered[0] = straight[0] = 1, flown[0] = S * medium.volume;
        if (last > 0) turn();

        Shares gone(k + 1), kept(k + 1), struck(0);
        fluctuate(gone);
        const Table *others = collide(gone, kept, struck);
        solve(table.own, true, gone, kept);
        if (table.NP != Particle::electron) solve(table.electrons, false, gone, kept, others, &struck);
    }

    /// Soft collisions. A step flies half its path in the old direction and half in the new one: a moment A of the
    /// paths at its start is the mean of path (1 + left) / 2 + left A(end), where `left` is what the turn leaves of it.
    /// That is the same as A' = rate (length - A), with a length that goes as the range.
    void turn() {
        const double E = (table.E[k - 1] + table.E[k]) / 2, R = at(E)(&ChargedRow::Rn);
        start(E);
        Steps steps{lab.reach(t, constants, at(E)), hard / S};
        const double middle = steps.turnsAfter(1e-3 / steps.longest);
        const ChargedPoint from = constants.atRange(R + middle);
        start(from(&ChargedRow::E));
        steps.longest = lab.reach(t, constants, from);

        double path = 0;
        Shares turns(known.last + 1); // with their paths
        sample(20 * span, [&](double decisive, double even, double weight) {
            t.step.S = steps.length(even);
            t.random.next(decisive);
            const double C = lab.turn(t, constants, from, constants.atRange(from(&ChargedRow::Rn) - t.step.S));
            turns.add(known.place(C), weight, t.step.S), path += weight * t.step.S;
        });
        Moments forgotten{}, lost{}; // the latter times the path
        for (std::size_t i = 1; i <= known.last; ++i)
            if (turns.number[i] > 0)
                for (std::size_t l = 1; l <= most; ++l) {
                    const double some = 1 - known.polynomials[i][l];
                    forgotten[l] += turns.number[i] * some, lost[l] += turns.values[i] * some;
                }
        for (std::size_t l = 1; l <= last; ++l) {
            forgotten[l] = std::max(forgotten[l], 1e-9);
            const double rate = steps.rate(forgotten[l]), x = rate * S;
            const double length = (path - lost[l] / 2) / forgotten[l] * (1 + (steps.turnsAfter(rate) - middle) / R);
            remembered[l] = std::exp(-x), straight[l] = -std::expm1(-x) / x;
            flown[l] = medium.volume * length * (1 - remembered[l] + S / R * ((1 + remembered[l]) / 2 - straight[l]));
        }
    }

    /// Losses fluctuate: a step ends now above, now below its mean energy.
    void fluctuate(Shares &gone) {
        spread.assign(width - last - 1, 0);
        sample(10 * span, [&](double decisive, double even, double weight) {
            const ChargedPoint from = constants.atRange(table.Rn[k] - S * even);
            start(from(&ChargedRow::E));
            const double E = t.particle.E, step = t.step.S = lab.reach(t, constants, from);
            const double mean = constants.atRange(from(&ChargedRow::Rn) - step)(&ChargedRow::E);
            if (mean <= table.cutoff) return;
            t.random.next(decisive);
            const double end = lab.straggled(t, constants, mean);
            weight *= S / step;
            gone.add(table.place(mean), -weight, 1);
            if (end > table.cutoff) gone.add(table.place(end), weight, 1);
            lose(E, end, weight * step), lose(E, mean, -weight * step);
        });
    }
    /// A path on which a particle slows down to E, by energy.
    void lose(double from, double E, double path) {
        if (spread.empty()) return;
        E = std::min(E, from * (1 - 1e-9));
        const double rate = path * medium.volume / (from - E);
        for (std::size_t j = all.interval(from); from > E; --j) {
            const double to = j > 0 ? std::max(all.energies[j], E) : E;
            spread[j] += rate * (from - to), from = to;
        }
    }

    /// Hard collisions: each ends one path and begins those of its products. Returns the table of struck electrons.
    const Table *collide(Shares &gone, Shares &kept, Shares &struck) {
        const Table *others = nullptr;
        auto begins = [&](const Particle &p, double weight) {
            if (p.NP == table.NP) {
                if (p.E > table.cutoff) kept.add(table.place(p.E), weight, p.WZ);
            } else if (p.NP != Particle::photon && p.E > std::max(t.EEL, t.matter.EMIN)) {
                others = &all.table(run, table.NB, p.NP, p.E);
                struck.number.resize(others->points), struck.values.resize(others->points);
                struck.add(others->place(p.E), weight, p.WZ);
            }
        };
        if (hard > 0)
            sample(10 * std::min(span + hard, 10 * span), [&](double decisive, double even, double weight) {
                start(constants.atWay(table.way[k] - hard * t.random.RANDD())(&ChargedRow::E));
                if (!lab.canCollide(t, Policy::collidesFrom)) return;
                weight *= hard;
                gone.add(table.place(t.particle.E), -weight, 1);
                t.random.next(even), t.random.nextPair(decisive); // which collision, and how much it takes
                lab.collide(t, medium);
                begins(t.particle, weight), begins(t.secondary, weight);
            });
        return others;
    }

    /// The new point's means, which also stand on the right side of their equations.
    void solve(Table::Flying &flying, bool flies, const Shares &gone, const Shares &kept, const Table *others = nullptr,
               const Shares *struck = nullptr) {
        std::vector<double> sum(width), own(width);
        const std::vector<double> itself(width, 1);
        auto add = [&](const Shares &starts, std::size_t i, const double *paths, std::vector<double> &sum) {
            const double number = starts.number[i];
            if (number == 0) return;
            const Place at = known.place(starts.values[i] / number);
            const Moments &P = known.polynomials[at.point], &next = known.polynomials[at.point + 1];
            for (std::size_t l = 0; l <= last; ++l) sum[l] += number * (P[l] + at.share * (next[l] - P[l])) * paths[l];
            for (std::size_t c = last + 1; c < width; ++c) sum[c] += number * paths[c];
        };
        for (const Shares *starts : {&gone, &kept}) {
            for (std::size_t i = 0; i < k; ++i) add(*starts, i, &flying.paths[i * width], sum);
            add(*starts, k, itself.data(), own);
        }
        if (others)
            for (std::size_t i = 0; i < struck->number.size(); ++i) add(*struck, i, &others->own.paths[i * width], sum);

        flying.paths.resize((k + 1) * width);
        double *now = &flying.paths[k * width];
        const double E = (table.E[k - 1] + table.E[k]) / 2;
        for (std::size_t c = 0; c < width; ++c) {
            const std::size_t l = c <= last ? c : 0, j = c - last - 1;
            double path = 0;
            if (flies && c <= last) path = flown[l];
            if (flies && c > last) path = spread[j] + (j == all.interval(E) ? flown[0] : 0);
            now[c] = (now[c - width] * remembered[l] + path + straight[l] * sum[c]) / (1 - straight[l] * own[c]);
        }

        flying.angles.resize((k + 1) * directions * all.angles(), -1);
    }
};

ExpectedPaths::ExpectedPaths(std::vector<double> byEnergy, std::vector<double> byCosine)
    : energies(std::move(byEnergy))
    , cosines(std::move(byCosine))
    , tables((substanceRoom + 1) * 4) {
    if (cosines.empty()) return;
    moments = most, cosines.front() = -1, cosines.back() = 1;
    std::vector<Moments> integrals; // of the polynomials up to each bound
    for (double x : cosines) {
        const Moments P = legendre(x);
        Moments &integral = integrals.emplace_back();
        integral[0] = x;
        for (std::size_t l = 1; l < most; ++l) integral[l] = (P[l + 1] - P[l - 1]) / double(2 * l + 1);
    }
    std::vector<Moments> from;
    for (int direction = 0; direction < directions; ++direction) from.push_back(legendre(cosineOf(direction)));
    for (const Moments &P : from)
        for (std::size_t l = 0; l < most; ++l)
            for (std::size_t i = 0; i < angles(); ++i)
                shares.push_back(P[l] * (double(l) + 0.5) * (integrals[i + 1][l] - integrals[i][l]));
}
ExpectedPaths::~ExpectedPaths() = default;

std::size_t ExpectedPaths::interval(double E) const {
    return std::size_t(std::lower_bound(energies.begin() + 1, energies.end() - 1, E) - energies.begin()) - 1;
}

ExpectedPaths::Table &ExpectedPaths::table(const Transport &t, int NB, int NP, double E) {
    std::unique_ptr<Table> &table = tables[std::size_t(NB * 4 + NP)];
    if (!table) table = std::make_unique<Table>(Table{.NB = NB, .NP = NP});
    auto reach = [&]<class Policy>(Growth<Policy> growth) {
        growth.begin();
        while (std::size_t(table->index(E)) + 1 >= table->points) growth.grow();
    };
    if (table->E.empty() || std::size_t(table->index(E)) + 1 >= table->points)
        NP == Particle::proton ? reach(Growth<ProtonPolicy>{*this, *table, t})
                               : reach(Growth<ElectronPolicy>{*this, *table, t});
    return *table;
}

double ExpectedPaths::whole(const Transport &t, const Medium &medium, int NP) {
    const Particle &p = t.particle;
    Table &table = this->table(t, medium.NB, p.NP, p.E);
    return table.of(NP).paths[table.near(p.E, t.random) * width()];
}

/// The angles of a point and direction, from the moments of the point.
void ExpectedPaths::sort(const double *moment, std::size_t direction, float *angles) const {
    std::vector<double> paths(this->angles());
    for (std::size_t l = 0; l < moments; ++l)
        for (std::size_t i = 0; i < paths.size(); ++i)
            paths[i] += (moment[l] - moment[moments]) * shares[(direction * moments + l) * paths.size() + i];
    double sum = 0; // where there is next to no path, it may have come out below 0
    for (double &path : paths) sum += path = std::max(path, 0.);
    const double right = sum > 0 ? (moment[0] - moment[moments]) / sum : 0;
    for (double path : paths) *angles++ = float(path * right);
}

ExpectedPaths::Paths ExpectedPaths::operator()(const Transport &t, const Medium &medium, double cosine, int NP) {
    const Particle &p = t.particle;
    Table &table = this->table(t, medium.NB, p.NP, p.E);
    Table::Flying &flying = table.of(NP);
    const std::size_t k = table.near(p.E, t.random), direction = std::size_t(directionAt(cosine) + t.random.RANDD());
    const double *row = &flying.paths[k * width()];
    float *angles = &flying.angles[(k * directions + direction) * this->angles()];
    if (angles[0] < 0) sort(row, direction, angles);
    return {row[0], row + moments + 1, table.reached[k], angles, row[moments]};
}
