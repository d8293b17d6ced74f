#include "labs/barrier/screen/results.h"
#include "labs/barrier/screen/menu.h"
#include "labs/shared/depth_graphs.h"
#include "labs/shared/number_fields.h"
#include "shell/workstation.h"

namespace {

using Scores = BarrierScores;

constexpr int dose = int(std::size(depthGraphs)); // behind the graphs that other labs have, too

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

} // namespace

BarrierResults::BarrierResults(Workstation &w, ZonesView &view, BarrierTask &task, const BarrierScores &scores,
                               const Transport &t)
    : ResultScreen(w, barrierMember, w.paths.zrn2_path, view, task.run, t)
    , task(task)
    , scores(scores) {
    addView(), addKind(), addType(), addParticle(), addSlot();
    addAuto(), addScales(), addTracks(), addProjection(), addImage();
}

std::vector<const char *> BarrierResults::types() const {
    std::vector<const char *> captions;
    auto take = [&](auto &types) {
        for (auto &type : types) captions.push_back(type.caption);
    };
    differential ? take(barrierTypes) : take(depthGraphs);
    if (!differential) captions.push_back("dD/dt");
    return captions;
}

bool BarrierResults::offersType(int type) const {
    return !differential || type != inWindow || (task.NPSP_T > 0 && NP <= Particle::electron);
}

bool BarrierResults::offersParticle(int kind) const {
    return task.scores(kind) && !(differential && typeShown() == inWindow && kind > Particle::electron);
}

std::string BarrierResults::slotCaption() const {
    if (task.slots() == 0) return "NO BARRIER";
    return slot == task.albedoSlot() ? "ALBEDO" : "BARRIER " + std::to_string(slot + 1);
}

// ---- graphs
Curve alongDepth(const BarrierTask &task, const BarrierScores &scores, int type, int NP) {
    if (type != dose) return depthCurve(type, NP, task.ZRI, scores);
    Curve curve{.x = task.ZRI};
    for (std::size_t i = 0; i < task.ZRI.size(); ++i) plot(curve, scores.at(Scores::air, NP, int(i)) * task.airDose());
    return curve;
}

Curve behindBarrier(const BarrierTask &task, const BarrierScores &scores, int type, int NP, int slot) {
    const BarrierType &shown = barrierTypes[type];
    const Bins &bins = task.*shown.bins;
    return distribution(bins, [&](int j) { return scores.bin(shown.family, NP, slot, j) / (bins.*shown.size)(j); });
}

void BarrierResults::drawGraph() const {
    Curve curve =
        differential ? behindBarrier(task, scores, typeShown(), NP, slot) : alongDepth(task, scores, typeShown(), NP);
    if (differential) colour(curve);
    ::drawGraph(view.graph, differential ? titlesBehindBarrier() : titlesAlongDepth(), curve, scaleX, scaleY);
}

GraphTitles BarrierResults::titlesAlongDepth() const {
    if (typeShown() != dose) return depthTitles(typeShown(), NP);
    const bool decays = task.source->decays();
    return {"z, (cm)", decays ? "dD/dt,(mcGy/s)" : "D,(mcGy)",
            std::string(decays ? "Absorbed dose rate " : "Absorbed dose ") +
                (NP == Particle::electron ? "electrons+positrons" : particleNames[NP]) + " in air"};
}

GraphTitles BarrierResults::titlesBehindBarrier() const {
    const BarrierType &type = barrierTypes[typeShown()];
    GraphTitles titles{type.x, type.y, std::string(type.title) + particleNames[NP]};
    if (typeShown() == inWindow)
        titles.title += " in (" + fixedText(task.T1_SP, 1) + " - " + fixedText(task.T2_SP, 1) + ")deg";
    titles.note = slot == task.albedoSlot()
                      ? "(Backscattering)"
                      : formatted("('(Barrier ',I1,',z(cm)=',1P,E9.3,')')", slot + 1, task.ZRD[std::size_t(slot)]);
    return titles;
}
