#include "labs/flux/screen/results.h"
#include "labs/flux/screen/menu.h"
#include "labs/flux/screen/dialogs.h"
#include "labs/shared/depth_graphs.h"
#include "shell/workstation.h"

namespace {

using Scores = FluxScores;

/// Results along Z, with a title for each kind of particles.
struct DepthType {
    const char *caption, *y, *titles[4];
};
constexpr DepthType depthTypes[] = {
    {"dE/dz", "dE/dz,(MeV/cm)", {"Energy deposition", "Energy deposition", "Energy deposition", "Energy deposition"}},
    {"N_forw(z)",
     "Nf(z)",
     {"Number of the photons flying forward", "Number of electrons moving forward",
      "Number of positrons moving forward", "Number of protons moving forward"}},
    {"E_forw(z)",
     "Ef(z),(MeV)",
     {"Energy of the photons flying forward", "Energy of electrons moving forward",
      "Energy of positrons moving forward", "Energy of protons moving forward"}},
    {"N_back(z)",
     "Nb(z)",
     {"Number of the photons flying back", "Number of electrons moving back", "Number of positrons moving back",
      "Number of protons moving back"}},
    {"E_back(z)",
     "Eb(z),(MeV)",
     {"Energy of the photons flying back", "Energy of electrons moving back", "Energy of positrons moving back",
      "Energy of protons moving back"}},
    {"N_stop(z)",
     "Nstop(z),(1/cm)",
     {"", "Distribution of the stopped electrons", "", "Distribution of the stopped protons"}},
    {"Ф(z)",
     "Ф(z),(1/cm^2)",
     {"Fluence of photons", "Fluence of electrons", "Fluence of positrons", "Fluence of protons"}},
};
constexpr int stopped = int(std::size(depthGraphs)), fluence = stopped + 1; // behind the graphs that all labs have

/// Distributions in a layer, each per width of its intervals, solid angle or area.
struct LayerType {
    const char *caption, *x, *y, *titles[4];
    Bins FluxTask::*bins;
    double (Bins::*size)(int) const;
};
constexpr LayerType layerTypes[] = {
    {"Ф(E)",
     "E,(MeV)",
     "Ф(E),(1/cm^2*MeV)",
     {"Spectrum fluence of photons", "Spectrum fluence of electrons", "Spectrum fluence of positrons",
      "Spectrum fluence of protons"},
     &FluxTask::FE,
     &Bins::width},
    {"Ф(teta)",
     "tet,(deg)",
     "Ф(tet),(1/cm^2*str)",
     {"Angular distribution fluence of photons", "Angular distribution fluence of eelectrons",
      "Angular distribution fluence of positrons", "Angular distribution fluence of protons"},
     &FluxTask::FT,
     &Bins::solidAngle},
    {"Ф(r)",
     "r,(cm)",
     "Ф(r),(1/cm^2)",
     {"Radial distribution fluence of photons", "Radial distribution fluence of electrons",
      "Radial distribution fluence of positrons", "Radial distribution fluence of protons"},
     &FluxTask::FR,
     &Bins::ringArea},
    {"Eabs(r)",
     "r,(cm)",
     "Eabs(r),(MeV/cm^3)",
     {"Radial distribution absorbed energy", "Radial distribution absorbed energy",
      "Radial distribution absorbed energy", "Radial distribution absorbed energy"},
     &FluxTask::FR,
     &Bins::ringArea},
};
constexpr int byRadius = Scores::PHI_R, absorbed = byRadius + 1; // the first three are the families of the scores

} // namespace

FluxResults::FluxResults(Workstation &w, ZonesView &view, FluxTask &task, const FluxScores &scores, const Transport &t)
    : ResultScreen(w, fluxMember, w.paths.flux_path, view, task.run, t)
    , task(task)
    , scores(scores)
    , t(t)
    , response(task, scores, view.graph) {
    addView(), addKind(), addType(), addParticle(), addSlot();
    addAuto(), addScales(), addTracks(), addProjection();
    addResponse();
    addImage({.face = 20, .label1 = 14, .label2 = 13});
}

std::vector<const char *> FluxResults::types() const {
    std::vector<const char *> captions;
    auto take = [&](auto &types) {
        for (auto &type : types) captions.push_back(type.caption);
    };
    differential ? take(layerTypes) : take(depthTypes);
    return captions;
}

bool FluxResults::offersType(int type) const {
    return differential || type != stopped || NP == Particle::electron || NP == Particle::proton;
}

std::string FluxResults::slotCaption() const {
    if (task.slots() == 0) return "NO LAYERS";
    return slot == task.albedoSlot() ? "ALBEDO" : "LAYER " + std::to_string(slot + 1);
}

void FluxResults::chosen() {
    responseOn = false;
    ResultScreen::chosen();
}

// ---- the response function
bool FluxResults::canShowResponse() const {
    constexpr int least = 1000; // histories, before there is something to see
    return graphs && task.response.on() && t.NIST > least;
}

void FluxResults::showChannel(int channel) {
    response.RF_CHANNEL = channel;
    refresh();
}

void FluxResults::addResponse() {
    constexpr ButtonLook look{.face = 18, .label1 = 14, .label2 = 12};
    auto show = [this, n = buttons.size()] {
        if (responseOn || !canShowResponse()) return;
        buttons.flash(n, "Res. func.");
        if (!std::exchange(told, true)) response.tell(t.log);
        responseOn = true;
        refresh();
    };
    add("Res. func.", show, look);
    auto step = [&](const char *label, int by, int x) {
        ButtonLook half = look;
        half.x = x, half.width = 45;
        auto go = [this, label, by, n = buttons.size()] {
            const int next = response.RF_CHANNEL + by;
            if (!responseInView() || next < 1 || next > task.response.NKAN_RF) return;
            buttons.flash(n, label);
            showChannel(next);
        };
        add(label, go, half);
    };
    step("Nc-1", -1, 20), step("Nc+1", 1, 75);
    auto choice = [&](bool &state, std::array<const char *, 2> captions) {
        auto change = [this, &state, captions, n = buttons.size()] {
            if (!responseInView()) return;
            state = buttons.cycle(n, state, captions) == 1;
            refresh();
        };
        add(captions[0], change, look);
    };
    choice(response.points, {"Lines", "Points"});
    choice(response.errors, {"Error No", "Error Yes"});
    choice(response.shown, {"RF_DET -", "RF_DET +"});
    auto enlarge = [this, n = buttons.size()] {
        if (!canShowResponse() || scaleY != Scale::linear) return;
        buttons.flash(n, "K_COMP");
        response.Comp_Inc = DLGFLUXCOMPRUN(response.Comp_Inc);
        responseOn = true;
        refresh();
    };
    add("K_COMP", enlarge, look);
    const Corners &graph = view.graph.outer;
    buttons.addArea({graph.x1, graph.y1, graph.x2 - graph.x1, graph.y2 - graph.y1}, [this](int x, int y) {
        if (const int channel = responseInView() ? response.channelAt(x, y) : 0) showChannel(channel);
    });
}

// ---- graphs
Curve alongDepth(const FluxTask &task, const FluxScores &scores, int type, int NP) {
    if (type < stopped) return depthCurve(type, NP, task.ZRI, scores);
    const Scores::InInterval stops = NP == Particle::electron ? Scores::stoppedElectrons : Scores::stoppedProtons;
    return distribution(task.ZRI,
                        [&](int i) { return type == fluence ? scores.FLZ(NP, i) : scores.perLength(stops, i); });
}

Curve inLayer(const FluxTask &task, const FluxScores &scores, int type, int NP, int slot) {
    const LayerType &shown = layerTypes[type];
    const Bins &bins = task.*shown.bins;
    const double T = task.thickness(slot) * (type < byRadius ? task.S_REZALT() : 1);
    Curve curve = distribution(bins, [&](int j) {
        return (type == absorbed ? scores.EABS_R(slot, j) : scores.bin(Scores::Family(type), NP, slot, j)) /
               ((bins.*shown.size)(j)*T);
    });
    curve.colour = 130, curve.errorColour = 13;
    return curve;
}

void FluxResults::drawGraph() const {
    if (responseOn) return response.draw(scaleY);
    const Curve curve =
        differential ? inLayer(task, scores, typeShown(), NP, slot) : alongDepth(task, scores, typeShown(), NP);
    ::drawGraph(view.graph, titles(), curve, scaleX, scaleY);
}

GraphTitles FluxResults::titles() const {
    GraphTitles titles;
    if (differential) {
        const LayerType &type = layerTypes[typeShown()];
        titles = {type.x, type.y, type.titles[NP]};
        if (slot == task.albedoSlot()) {
            titles.note = "(Backscattering)";
        } else {
            const FluxTask::Layer &layer = task.layers[std::size_t(slot)];
            titles.note = "Layer " + std::to_string(slot + 1) +
                          ",z1-z2(cm)=" + formatted("(1P,E10.3,E10.3)", layer.from, layer.to);
        }
    } else {
        const DepthType &type = depthTypes[typeShown()];
        titles = {"z, (см)", type.y, type.titles[NP]};
    }
    titles.noteAt = 670;
    return titles;
}
