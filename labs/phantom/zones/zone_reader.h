// How the zones of a phantom are read: a record each, its words by the kind of the zone (zone_kinds.cpp).
#pragma once
#include "labs/phantom/zones/detector.h"
#include "sources/checked_records.h"
#include <cmath>

/// One word of a zone's data line: a number of something, or a size.
struct ZoneWord {
    const char *name;
    int PhantomZone::*number = nullptr;
    double PhantomZone::*size = nullptr;
    constexpr ZoneWord(const char *name, int PhantomZone::*number)
        : name(name)
        , number(number) {}
    constexpr ZoneWord(const char *name, double PhantomZone::*size)
        : name(name)
        , size(size) {}
};
class ZoneReader;
struct ZoneKind {
    PhantomZone::Type type;
    const char *title;
    std::vector<ZoneWord> record;
    void (ZoneReader::*check)(); // logs what the zone says, and refuses what cannot be
};

/// Reads one zone after another; all lengths are in mm until the last one is read.
class ZoneReader {
public:
    ZoneReader(RecordReader &reader, const Matter &matter, Log &log, Phantom &phantom, MainDetector &detector)
        : in{reader, log, "PHANTOM_BDOBJ"}
        , log(log)
        , matter(matter)
        , phantom(phantom)
        , detector(detector) {}

    void header();
    void zone(int i);

private:
    static const std::vector<ZoneKind> kinds;

    void plain();
    void wholeDetector();
    void partDetector();
    void rectangle();
    void circle();
    void squareBeamDetector();
    void roundBeamDetector();
    void cone();
    void ring();
    void frame();
    void lyingCylinder();
    void ball();
    void slantedPrism();
    void slab();

    int KCB() const { return matter.constants.KCB; }
    double RO(int NB) const { return NB >= 1 && NB <= KCB() ? matter[NB].RO : 0; }

    /// Writes the lines and ends the run with them.
    template <class... T> void refuse(const std::string &trouble, const T &...details) {
        log.line(trouble);
        std::string more;
        if constexpr (sizeof...(details) > 0)
            log.line(details...),
                more = (trouble.ends_with("=") || trouble.ends_with(":") ? "" : ";") + freeLine(details...);
        in.in.fail(trouble + more);
    }
    void row(const char *heading = "  № зоны  толщина(мм) № осн.вещ-ва  плотн.(г/см^3)") {
        log.line(heading);
        log.write("(I7,F13.4,I9,4X,1P,E12.4)", number, z->TZON, z->HOMEP, RO(z->HOMEP));
    }
    void substance(const char *label, int NB) { log.line(label, NB, RO(NB)); }
    void checkSubstance(int NB, const char *what, const char *routine = "PHANTOM_BDOBJ") {
        if (NB < 1 || NB > KCB())
            refuse(std::string(routine) + ") ОШИБКА! № " + what + " > KCB в CONST", "KCB=", KCB(), " № =", NB);
    }
    void checkSizes(std::initializer_list<double> sizes) {
        for (double size : sizes)
            if (!(size >= 0)) refuse("PHANTOM_BDOBJ) ОШИБКА! Размер < 0:", size);
    }
    /// The body must stay within the zone; `what` is its name with the verb, `bounds` names the numbers.
    void checkEdges(const std::string &what, double halfX, double halfY, const char *boundsX, const char *boundsY) {
        auto check = [&](double centre, double half, const char *axis, const char *bounds) {
            if (std::abs(centre) + half > phantom.XY_MAX * (1 + 1e-12))
                refuse("PHANTOM_BDOBJ) " + what + " за границу по " + axis, bounds, centre + half, centre - half,
                       phantom.XY_MAX);
        };
        check(z->OXO, halfX, "X", boundsX);
        check(z->OYO, halfY, "Y", boundsY);
    }
    void oneDetector() {
        if (detector.NZ) refuse("!!! ОШИБКА! Число детекторов > max", "  max = NDET_MAX");
        detector.NZ = number;
    }

    CheckedRecords in;
    Log &log;
    const Matter &matter;
    Phantom &phantom;
    MainDetector &detector;
    int number = 0; // of the zone
    PhantomZone *z = nullptr;
};
