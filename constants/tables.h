// The interaction constants of up to 25 substances: what the calculation fills, the constants file keeps and the
// transport reads. Energies are in MeV, path lengths in g/cm2, coefficients in cm2/g unless a member says otherwise.
// The last index runs over what the file writes first; counts in comments start at 1, C++ indices at 0.
#pragma once
#include <cstddef>
#include <cstdint>
#include <span>
#include <type_traits>

inline constexpr int substanceRoom = 25;
inline constexpr int slotRoom = 100;   // elements of all substances together
inline constexpr int edgeRoom = 40;    // photon absorption edges of one substance
inline constexpr int gridPoints = 200; // energies of every charged-particle table
inline constexpr int angularEnergies = 40;
inline constexpr int angularCosines = 401;
inline constexpr int displacementPoints = 32;

using Column = double[gridPoints]; // one quantity over the energy grid

/// Quantities of the electron and positron table, one column a substance.
enum class ElectronQuantity {
    lossElectron = 1, // (dE/dx)n, restricted
    lossPositron,
    rangeElectron, // Rn
    rangePositron,
    opticalWayElectron, // mean number of hard collisions from the lowest energy up
    opticalWayPositron,
    radiationElectron, // cross-section of discrete bremsstrahlung
    ionLossElectron,   // (dE/dx)i
    ionLossPositron,
    radiativeLossElectron, // (dE/dx)r
    totalRangeElectron,    // Ro
    totalRangePositron,
    transportElectron, // <1-COSu>, accumulated from the lowest energy
    radiationPositron,
    radiativeLossPositron,
    kShellElectron, // SIEK
    transportPositron,
    lShellElectron, // SIEL
    stepElectron,   // ds/Rn: transport step as a share of the range
    stepPositron,
    collisionsElectron, // OM0(ds): elastic collisions in that step
    collisionsPositron,
    opticalWayElasticElectron, // optical way that counts elastic collisions too
    opticalWayElasticPositron,
    elasticElectron,
    elasticPositron
};

/// Quantities of the proton table.
enum class ProtonQuantity { loss = 1, ionLoss, range, totalRange, opticalWay, kShell, lShell };

/// Column numbers, counted from 1 as the transport routines name them; nb is the substance, 1 to 25.
constexpr int electronColumn(ElectronQuantity q, int nb) { return 4 + substanceRoom * (int(q) - 1) + nb; }
constexpr int protonColumn(ProtonQuantity p, int nb) { return 2 + substanceRoom * (int(p) - 1) + nb; }

struct MuonTables {
    Column energy;
    Column ionisation; // discrete, per unit Z/A
    Column opticalWay[substanceRoom];
    Column ionLoss[substanceRoom];    // (dE/dx)i
    Column loss[substanceRoom];       // (dE/dx)n
    Column totalRange[substanceRoom]; // Ro
    Column range[substanceRoom];      // Rn
    Column bremsstrahlung[substanceRoom];
    Column pair[substanceRoom];
    Column nuclear[substanceRoom];
    Column reserved[2][substanceRoom]; // always 0
    Column radiativeLoss[substanceRoom];
    Column pairLoss[substanceRoom];
    Column nuclearLoss[substanceRoom];
    Column totalLoss[substanceRoom];
};

/// Inner-shell ionisation of one shell: where it can happen, and which element slots take part.
struct ShellIndex {
    float range[2][substanceRoom];     // lowest and highest energy
    std::int32_t row[slotRoom];        // Z - 10 of a slot that has the shell, else 0
    std::int32_t first[substanceRoom]; // first slot of each substance, from 1
    std::int32_t count[substanceRoom]; // slots that have the shell
};

/// Displacement at the end of a step, for path lengths 0, Zmax/2, Zmax.
struct Displacement {
    double along[substanceRoom][displacementPoints][3]; // Az
    double aside[substanceRoom][displacementPoints][3]; // Ar
    double point[displacementPoints][substanceRoom];    // ln(E/EMIGS)
};

struct Constants {
    char namesb[substanceRoom][20];      // code page 1251, blank-padded
    std::int32_t KCB;                    // substances in use
    std::int32_t KPB[substanceRoom];     // elements of each
    double element[slotRoom][3];         // Z, A, weight share
    double elementFunction[slotRoom][4]; // ln Z, Coulomb correction, Z^0.3333, Z^5
    double mixture[4][substanceRoom];    // (Z/A)eff, <Z>, sum D Z(Z+1)/A, that times 6702.33/<Z>^0.6667
    double scattering[75];               // first 25: sum D Z(Z+1)/A (5.347 - 0.167 ln(Z A))
    double RO[substanceRoom];            // density, g/cm3
    double EB;                           // threshold of discrete ionisation
    double EBR;                          // threshold of discrete bremsstrahlung
    double EMIGS[substanceRoom];         // lower energy of the angular and displacement tables
    double EMAGS;                        // their upper energy

    Column TABE[654]; // 1 energies, 2 annihilation, 3 Moller, 4 Bhabha (per unit Z/A), then electronColumn()
    Column TABP[177]; // 1 energies, 2 ionisation (per unit Z/A), then protonColumn()

    Displacement displacementElectron, displacementPositron;
    double kShellElectron[gridPoints][slotRoom], lShellElectron[gridPoints][slotRoom];
    double kShellProton[gridPoints][slotRoom], lShellProton[gridPoints][slotRoom];
    ShellIndex kShell, lShell;

    double Eo[angularEnergies][substanceRoom];
    double probability[angularCosines]; // at which the angular tables give cosines
    double angularElectron[angularCosines][angularEnergies][substanceRoom]; // cosine of the deflection after one step
    double stepElectron[angularEnergies][substanceRoom];                    // DR, g/cm2
    double angularPositron[angularCosines][angularEnergies][substanceRoom];
    double stepPositron[angularEnergies][substanceRoom];

    struct PhotonLow { // 0.001 to 0.2 MeV, up to 100 points a substance, edges twice
        float energy[substanceRoom][100], photo[substanceRoom][100], compton[substanceRoom][100],
            coherent[substanceRoom][100], absorption[substanceRoom][100], total[substanceRoom][100],
            totalCoherent[substanceRoom][100];
        std::int32_t points[substanceRoom];
    } photonLow;
    struct PhotonMiddle { // 0.2 to 100 MeV
        float energy[23];
        float photo[substanceRoom][23], compton[substanceRoom][23], coherent[substanceRoom][23],
            pair[substanceRoom][23], triplet[substanceRoom][23], absorption[substanceRoom][23],
            total[substanceRoom][23], totalCoherent[substanceRoom][23];
    } photonMiddle;
    struct PhotonHigh { // 100 to 1e6 MeV
        float energy[21];
        float compton[substanceRoom][21], pair[substanceRoom][21], triplet[substanceRoom][21], total[substanceRoom][21];
    } photonHigh;

    MuonTables muon; // the transport does not read these

    /// The column of a quantity for a substance, counted from 0 here.
    Column &electron(ElectronQuantity q, int substance) { return TABE[electronColumn(q, substance + 1) - 1]; }
    const Column &electron(ElectronQuantity q, int substance) const {
        return TABE[electronColumn(q, substance + 1) - 1];
    }
    Column &proton(ProtonQuantity p, int substance) { return TABP[protonColumn(p, substance + 1) - 1]; }
    const Column &proton(ProtonQuantity p, int substance) const { return TABP[protonColumn(p, substance + 1) - 1]; }

    /// The element slots of a substance, from 0: first to last - 1.
    struct Slots {
        int first, last;
    };
    Slots slots(int substance) const {
        int first = 0;
        for (int i = 0; i < substance; ++i) first += KPB[i];
        return {first, first + KPB[substance]};
    }
};

inline constexpr std::size_t constantsFileBytes = 9172312;
inline constexpr std::size_t transportItemsBytes = 8609112; // items 1 to 97, all that the transport reads

/// Calls f(bytes) for the tables in the order of the constants file: its writer, its readers and its checks share it.
/// With muons false it stops after the photon tables (item 97).
template <class AnyConstants, class F> void inFileOrder(AnyConstants &c, bool muons, F f) {
    using Byte = std::conditional_t<std::is_const_v<AnyConstants>, const std::byte, std::byte>;
    auto bytes = [&](auto &table, std::size_t size) { f(std::span(reinterpret_cast<Byte *>(&table), size)); };
    auto all = [&](auto &...tables) { (bytes(tables, sizeof tables), ...); };
    auto columns = [&](auto &first, std::size_t count) { bytes(first, count * sizeof(Column)); };
    all(c.namesb, c.KCB, c.KPB, c.element, c.elementFunction, c.mixture, c.scattering, c.RO, c.EB, c.EBR, c.EMIGS,
        c.EMAGS);
    columns(c.TABE[0], 554);
    columns(c.TABP[0], 177);
    columns(c.TABE[554], 100);
    for (auto *d : {&c.displacementElectron, &c.displacementPositron}) all(d->along, d->aside, d->point);
    all(c.kShellElectron, c.lShellElectron, c.kShellProton, c.lShellProton);
    for (auto *s : {&c.kShell, &c.lShell}) all(s->range, s->row, s->first, s->count);
    all(c.Eo, c.probability, c.angularElectron, c.stepElectron, c.angularPositron, c.stepPositron);
    all(c.photonLow, c.photonMiddle, c.photonHigh); // no padding: all members are 4 bytes wide
    if (muons) all(c.muon);
}
