// The histories of a PHANTOM run. They run without a window as they are; a window derives from them.
#pragma once
#include "labs/phantom/zones/geometry.h"
#include "labs/phantom/results/doses.h"
#include "physics/history.h"

class PhantomHistories : public HistoryLabIn<PhantomZones> {
public:
    PhantomHistories(PhantomTask &task, Transport &t);

    PhantomTask &task;
    PhantomScores scores;
    PhantomDoses doses;
    std::string unwritten;              // what went wrong with the files beside the last report
    std::filesystem::path intermediate; // file of the intermediate reports; none without a name
    std::int64_t turned = 0;            // particles that the rotation has turned

    /// What results are divided by: histories, or the weight of the source particles if their energy has one.
    double norm(std::int64_t NIST) const {
        return NIST < 1 ? 1 : task.source->NSW < 1 ? double(NIST) : scores.sums.sum(PhantomScores::weights);
    }

    // --- what the history loop calls
    bool begin(Transport &t);
    bool emit(Transport &t);
    int photon(Transport &t); // ZRN_PHAN_PHT
    int electron(Transport &t);
    int proton(Transport &t);
    void deposit(Transport &t) { scores.deposit(t.particle, t.particle.E * t.particle.Q, true); }
    void store(Transport &t);
    void keep(Transport &t);
    void failed(Transport &t) {
        logDiscarded(t, {"***** Сбой  ZARNE_PHANTOM ***** NIST=", "ZARNE_PHANTOM(Уничтожение истории) NIST="});
    }
    void discard(Transport &t);

    // --- what the steps call
    void flown(Transport &t);
    void arrive(Transport &t); // in another zone or part, or on the plane of rotation
    void leave(const Particle &p);
    bool confines(const Transport &t, double range) const;
    /// Way to the plane on which particles are recorded.
    double toPlane(const Particle &p) const;
    double planeAhead(const Particle &p) const;
    void report(Transport &t, Fault fault);

private:
    bool reachPhantom(Transport &t);
    int told = 0; // turned particles that come into a body
};
