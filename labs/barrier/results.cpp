#include "labs/barrier/results.h"
#include "shell/workstation.h"

namespace {

constexpr const char *particles[] = {"photons", "electrons", "positrons", "protons"};

using Scores = BarrierScores;

/// Results at the planes along Z. The first one, energy deposition, lies between them.
struct DepthType {
    const char *caption, *y, *title;
    Scores::AtPlane what;
};
constexpr DepthType depthTypes[] = {
    {"dE/dz", "dE/dz,(MeV/cm)", "Energy deposition", {}},
    {"N(z)", "N(z)", "Transmission for number ", Scores::number},
    {"E(z)", "E(z),(MeV)", "Transmission for energy ", Scores::energy},
    {"Nref(z)", "Nref(z)", "Reflection for number ", Scores::numberBack},
    {"Eref(z)", "Eref(z),(MeV)", "Reflection for energy ", Scores::energyBack},
    {"dD/dt", "D,(mcGy)", "Absorbed dose ", Scores::air},
};
constexpr int deposition = 0, dose = 5;

/// Distributions behind a barrier, each per width of its intervals, solid angle or area.
struct BarrierType {
    const char *caption, *x, *y, *title;
    Scores::Family family;
    Bins BarrierTask::*bins;
    double (Bins::*size)(int) const;
};
constexpr BarrierType barrierTypes[] = {
    {"N(E)", "E,(MeV)", "N(E),(1/MeV)", "Spectrum of ", Scores::SPN, &BarrierTask::FE, &Bins::width},
    {"N(teta)", "tet,(deg)", "N(tet),(1/str)", "Angular distribution of ", Scores::ANN, &BarrierTask::FT,
     &Bins::solidAngle},
    {"E(teta)", "tet,(deg)", "E(tet),(MeV/str)", "Angular distribution energy ", Scores::ANE, &BarrierTask::FT,
     &Bins::solidAngle},
    {"N(r)", "r,(cm)", "N(r),(1/cm^2)", "Radial distribution of ", Scores::RDN, &BarrierTask::FR, &Bins::ringArea},
    {"E(r)", "r,(cm)", "E(r),(MeV/cm^2)", "Radial distribution energy ", Scores::RDE, &BarrierTask::FR,
     &Bins::ringArea},
    {"N(t)", "t,(ns)", "N(t),(1/ns)", "Time distribution of ", Scores::TMN, &BarrierTask::FTT, &Bins::width},
    {"E(E)", "E,(MeV)", "E(E),(MeV/MeV)", "Spectrum energy of ", Scores::SPE, &BarrierTask::FE, &Bins::width},
    {"N(E,tet)", "E,(MeV)", "N(E,t1-t2),(1/MeV)", "Spectrum of ", Scores::SPD, &BarrierTask::FE, &Bins::width},
};
constexpr int inWindow = 7; // of photons and electrons only

template <class Types> std::vector<const char *> captionsOf(const Types &types) {
    std::vector<const char *> captions;
    for (auto &type : types) captions.push_back(type.caption);
    return captions;
}

void add(Curve &curve, Estimate result) {
    curve.y.push_back(result.value);
    curve.error.push_back(result.error);
}

} // namespace

BarrierResults::BarrierResults(Workstation &w, ZonesView &view, BarrierTask &task, const BarrierScores &scores,
                               const Transport &t)
    : screen(w, Member::BARRIER, w.paths.zrn2_path, view, task.run, t, [this] { ZRN2_GRDATA1(); })
    , view(view)
    , task(task)
    , scores(scores) {
    screen.addView();
    kindButton = screen.add("INTEGER", [this] { switchKind(); });
    typeButton = screen.add(typeCaption(), [this] { nextType(); });
    particleButton = screen.add("ELECTRONS", [this] { nextParticle(); });
    slotButton = screen.add(slotCaption(), [this] { nextSlot(); });
    screen.addAuto();
    screen.addScales();
    screen.addTracks();
    screen.addProjection();
    screen.addImage();
}

// ---- buttons
const char *BarrierResults::typeCaption() const {
    return differential ? barrierTypes[barrierType].caption : depthTypes[depthType].caption;
}

std::string BarrierResults::slotCaption() const {
    if (task.slots() == 0) return "NO BARRIER";
    return slot == task.albedoSlot() ? "ALBEDO" : "BARRIER " + std::to_string(slot + 1);
}

void BarrierResults::switchKind() {
    static constexpr const char *captions[] = {"INTEGER", "DIFFERENTIAL"};
    if (!screen.graphs || task.slots() == 0) return;
    differential = screen.buttons.cycle(kindButton, differential, captions) == 1;
    screen.buttons.flash(typeButton, typeCaption(), 50);
    screen.refresh();
}

void BarrierResults::nextType() {
    if (differential)
        barrierType = screen.buttons.cycle(typeButton, barrierType, captionsOf(barrierTypes), [this](int type) {
            return type != inWindow || (task.NPSP_T > 0 && NP <= Particle::electron);
        });
    else
        depthType = screen.buttons.cycle(typeButton, depthType, captionsOf(depthTypes));
    screen.refresh();
}

void BarrierResults::nextParticle() {
    static constexpr const char *captions[] = {"PHOTONS", "ELECTRONS", "POSITRONS", "PROTONS"};
    NP = screen.buttons.cycle(particleButton, NP, captions, [this](int kind) {
        bool window = differential && barrierType == inWindow;
        return task.scores(kind) && !(window && kind > Particle::electron);
    });
    if (differential || depthType != deposition) screen.refresh();
}

void BarrierResults::nextSlot() {
    if (!differential) return;
    slot = (slot + 1) % task.slots();
    screen.buttons.flash(slotButton, slotCaption());
    screen.refresh();
}

// ---- graphs
void BarrierResults::ZRN2_GRDATA1() const {
    Curve curve;
    GraphTitles titles;
    differential ? behindBarrier(curve, titles) : alongDepth(curve, titles);
    drawGraph(view.graph, titles, curve, screen.scaleX, screen.scaleY);
}

void BarrierResults::alongDepth(Curve &curve, GraphTitles &titles) const {
    const DepthType &type = depthTypes[depthType];
    const std::vector<double> &z = task.ZRI;
    titles = {"z, (cm)", type.y, type.title};
    curve.x = z;
    if (depthType == deposition) {
        curve.bins = true;
        for (std::size_t i = 0; i + 1 < z.size(); ++i)
            add(curve, scores.in(Scores::deposited, int(i)) / (z[i + 1] - z[i]));
        return;
    }
    titles.title += particles[NP];
    double unit = 1;
    if (depthType == dose) {
        constexpr double microgray = 0.124; // of 1 MeV in a disc of air of 1 cm2 and 1 cm thickness
        unit = microgray / (std::numbers::pi * task.RSCORE() * task.RSCORE());
        bool decays = task.source->nameist == "ist_rad";
        if (decays) titles.y = "dD/dt,(mcGy/s)";
        titles.title = std::string(decays ? "Absorbed dose rate " : "Absorbed dose ") +
                       (NP == Particle::electron ? "electrons+positrons" : particles[NP]) + " in air";
    }
    for (std::size_t i = 0; i < z.size(); ++i) add(curve, scores.at(type.what, NP, int(i)) * unit);
}

void BarrierResults::behindBarrier(Curve &curve, GraphTitles &titles) const {
    const BarrierType &type = barrierTypes[barrierType];
    const Bins &bins = task.*type.bins;
    titles = {type.x, type.y, std::string(type.title) + particles[NP]};
    if (barrierType == inWindow) titles.title += formatted("(' in (',F4.1,' - ',F4.1,')deg')", task.T1_SP, task.T2_SP);
    titles.note = slot == task.albedoSlot()
                      ? "(Backscattering)"
                      : formatted("('(Barrier ',I1,',z(cm)=',1P,E9.3,')')", slot + 1, task.ZRD[std::size_t(slot)]);

    bool decades = screen.scaleX == Scale::logarithmic && screen.scaleY == Scale::logarithmic;
    if (!decades) curve.colour = 130, curve.errorColour = 13;
    curve.bins = true;
    curve.x.assign(bins.begin(), bins.end());
    for (int j = 0; j < bins.count(); ++j) add(curve, scores.bin(type.family, NP, slot, j) / (bins.*type.size)(j));
}
