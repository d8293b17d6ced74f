#include "labs/bremsstrahlung/screen/results.h"
#include "labs/bremsstrahlung/screen/menu.h"
#include "labs/shared/depth_graphs.h"
#include "shell/workstation.h"

namespace {

constexpr int ahead = 0, behind = 1; // types of spectra

} // namespace

BremsstrahlungResults::BremsstrahlungResults(Workstation &w, ZonesView &view, BremsstrahlungTask &task,
                                             const BremsstrahlungScores &scores, const Transport &t)
    : ResultScreen(w, bremsstrahlungMember, w.paths.bremsstrahlung_path, view, task.run, t)
    , task(task)
    , scores(scores) {
    NP = Particle::photon;
    addView(), addKind(), addType(), addParticle(), addSlot();
    addChoice([this] { return angleCaption(); },
              [this](std::size_t button) {
                  if (!differential) return;
                  ofSide[back()].direction = (shown().direction + 1) % int(side().TET.size());
                  buttons.flash(button, angleCaption());
              });
    addScales(), addTracks(), addAuto();
}

bool BremsstrahlungResults::back() const { return task.forward.empty() || typeShown(true) == behind; }

std::vector<const char *> BremsstrahlungResults::types() const {
    if (differential) return {"Spectra forw", "Spectra back"};
    std::vector<const char *> captions;
    for (auto &type : depthGraphs) captions.push_back(type.caption);
    return captions;
}

bool BremsstrahlungResults::offersType(int type) const {
    return !differential || !(type == ahead ? task.forward : task.backward).empty();
}

bool BremsstrahlungResults::offersParticle(int NP) const {
    return differential ? NP == Particle::photon : task.scores(NP);
}

std::string BremsstrahlungResults::angleCaption() const {
    return side().empty() ? "tet=" : formatted("('tet= ',F4.1)", side().TET[std::size_t(shown().direction)]);
}

// ---- graphs
Curve spectrum(const BremsstrahlungTask &task, const BremsstrahlungScores &scores, bool back, int barrier,
               int direction) {
    const Spectra &spectra = (back ? scores.estimators.backward : scores.estimators.forward).spectra;
    return distribution(task.ES,
                        [&](int i) { return spectra.bin(barrier, direction, i, scores.norm()) / task.ES.width(i); });
}

void BremsstrahlungResults::drawGraph() const {
    Curve curve = differential ? spectrum(task, scores, back(), shown().barrier, shown().direction)
                               : depthCurve(typeShown(), NP, task.ZRI, scores);
    if (differential) colour(curve);
    ::drawGraph(view.graph, differential ? spectrumTitles() : depthTitles(typeShown(), NP), curve, scaleX, scaleY);
}

GraphTitles BremsstrahlungResults::spectrumTitles() const {
    const auto [barrier, direction] = shown();
    const auto n = std::size_t(direction);
    return {"E,(MeV)", "N(E,tet,fi),(1/MeV*sr)",
            (back() ? "Spectrum of photons BACK.  tet(dg)=" : "Spectrum of photons FORWARD. tet(dg)=") +
                formatted("(F4.1,' fi(dg)=')", side().TET[n]) + std::to_string(std::lround(side().FI[n])),
            formatted("('(Barrier ',I1,',z(cm)=',1P,E8.2,')')", barrier + 1, side().ZSP[std::size_t(barrier)])};
}
