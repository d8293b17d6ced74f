// What a run's log tells of trouble: steps that cannot go on, discarded histories, full stores.
#pragma once
#include "physics/particle.h"
#include "platform/files/records.h"
#include <initializer_list>
#include <string_view>

class Log;
class ParticleStore;
struct Transport;

/// Why a step cannot go on.
enum class Fault {
    geometry,       // GEOM found no way out (it has told so itself)
    nowhere,        // PRZR found the end of a step in no zone (it has told so itself)
    emptyCollision, // a collision in vacuum
    circles,        // in vacuum a magnetic field leads it round and round
    aboveTables,    // an electric field gave it more energy than the constants reach
};

/// First lines of a lab's reports, which end with the number of the history. A kind without one is not reported.
struct FaultTitles {
    const char *photon, *electron, *proton;
    int most = 10; // reports of a run; further faults are only counted
};

/// Describes a step that failed. True when it did: the lab may add a line of its own.
bool logFault(Transport &t, const FaultTitles &titles, Fault fault);

/// First and last line of a lab's report on a discarded history; both end with its number.
struct DiscardTitles {
    const char *first, *last = nullptr;
};
/// Describes a history that is discarded, the first ten times in a run.
void logDiscarded(Transport &t, const DiscardTitles &titles);

/// Tells the first `most` times in a run that the main store grows too full. A line that ends with "MSN=", "MSN/17=",
/// "MAX =", "NSN_MAX =" or "NIST =" (with or without the blank) gets that number. The first line comes once more as the
/// last.
void warnOfStore(Transport &t, int most, std::initializer_list<std::string_view> lines);

/// What ends a log: so many records of the main and the additional store, and how they are written.
struct StoreDump {
    int main, additional;
    Format layout = "(9E11.4/8E11.4)";
};

/// The first records of a store as the last histories left them, 17 words each: NP NZ NZI NZD, E TF, WX WY WZ, X Y Z,
/// Q A1 and the tags. Those that were never used are left out.
void dumpStore(Log &log, const char *title, const ParticleStore &store, int records,
               const Format &layout = "(9E11.4/8E11.4)");
