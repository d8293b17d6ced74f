// Tables along the planes of a barrier that the reports of several labs have: what comes through, what is sent back.
#pragma once
#include "scoring/report.h"

/// What they write of a kind of particles.
struct PlaneKind {
    int NP;
    Format title;
    std::vector<const char *> number, words; // in Russian and English
    Format head;
    const char *albedo, *albedoWords; // titles
};
const PlaneKind &planeKind(int NP);
/// The order of the reports.
inline constexpr int reportedKinds[] = {Particle::electron, Particle::positron, Particle::photon, Particle::proton};
/// Writes the title of a kind's tables. False where there are none: only electrons have them without any `seen`.
bool beginTables(Log &log, const PlaneKind &kind, double seen);

/// How many particles come out behind each plane, and with which energy. `across` is the lab's line across the page;
/// `more` are texts that a lab adds for protons.
template <class Scores> void transmissionTable(Log &log, const PlaneKind &kind, std::string_view across,
                                               const std::vector<double> &planes, const Scores &scores,
                                               const std::vector<const char *> &more = {}) {
    const bool protons = kind.NP == Particle::proton;
    log.write("(A)", across);
    lines(log, kind.number);
    if (protons && !more.empty()) log.line(more[0]);
    log.line("----------------");
    lines(log, kind.words);
    if (protons && !more.empty()) log.line(more[1]);
    log.write("(A)", across);
    log.write(kind.head);
    Rows rows;
    for (int i = 0; i < int(planes.size()); ++i) {
        rows.add(planes[std::size_t(i)], scores.at(Scores::number, kind.NP, i), scores.at(Scores::energy, kind.NP, i),
                 scores.meanAt(Scores::energy, kind.NP, i));
        if (protons) rows.add(scores.perLength(Scores::stoppedProtons, i));
    }
    protons ? log.write("(1(1P,E10.4,2X,8(E9.3,1X)))", rows.cells)
            : log.write("(1(1P,E12.6,1X,6(E10.4,1X)))", rows.cells);
}

/// What albedo means, in Russian.
void albedoTexts(Log &log, const PlaneKind &kind);
