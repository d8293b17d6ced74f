// What the reports of BF and ALBEDO tell of their source.
#pragma once
#include "platform/files/log.h"
#include "sources/beam.h"

/// Number is the precision in which the lab writes the energy.
template <class Number> void reportEnergy(const BeamSource &source, Log &log) {
    static constexpr const char *kinds[] = {"Источник моноэнергетический", "Источник - тормозное излучение",
                                            "Источник - рентгеновское излучение", "Источник - заданный спектр"};
    const int kind = source.num_ist_e;
    log.line(kinds[kind - 1]);
    if (kind == BeamSource::xrayTube)
        log.line("Umax[кB] =", Number(source.E0 * 1000));
    else
        log.line(kind == BeamSource::mono ? "Eo[МэВ] =" : "Emax[МэВ] =", Number(source.E0));
}

inline void reportAngles(const BeamSource &source, Log &log) {
    const bool pencil = source.num_angl == BeamSource::pencil;
    log.line(pencil ? "Источник мононаправленный" : "Источник изотропный коллимированный");
    log.line(pencil ? "U[град] =" : "Угол коллиматора [град] =", pencil ? source.UGLTET_IST : source.UGL_KOLL);
}
