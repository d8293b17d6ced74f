#include "sources/source_block.h"
#include "platform/files/codepage.h"
#include <utility>

void SourceBlock::readName(CheckedRecords &block, const std::string &routine) {
    nameist = trimmed(part(block.in.line("тип источника"), 0, 20));
    block.log.line(routine + ") Тип источника (nameist):", nameist);
}

void SourceBlock::refuseName(CheckedRecords &block, const std::string &routine) const {
    block.log.line(routine + ") ОШИБКА в имени источника!");
    block.log.line(routine + ") nt_ist,nameist:", nameist.size(), " ", nameist);
    block.in.fail(" ERROR name file SOURCE!  \"" + nameist + "\"", "Choice name Source");
}

void SourceBlock::begin(Transport &t) {
    const bool repeated = std::exchange(history, t.NIST) == t.NIST;
    emitted = false;
    if (decay) nuclides.decay(t.random, repeated);
}

void SourceBlock::readParticle(CheckedRecords &block, Energies &energies) {
    NP0 = block.whole("тип частиц источника NP0", Particle::photon, Particle::proton);
    E0 = energies.E0 = block.value("энергия источника E0 (МэВ)");
    energyLine = block.in.lineRead();
    const bool meant = energies.kind == Energies::mono || energies.kind == Energies::line; // else there is a spectrum
    if (meant) mustHaveEnergy(block, E0);
    if (energies.kind == Energies::line) energies.readWidth(block);
}

void SourceBlock::mustHaveEnergy(CheckedRecords &block, double E) {
    block.must(E > 0, "Энергия источника не больше 0", "энергия источника должна быть больше 0", E);
}

void SourceBlock::logLine(Log &log, const Emission &emission) const {
    if (emission.line)
        log.line("N линии=", emission.line, " Всего линий=", nuclides.nuclide().lines[std::size_t(emission.kind)]);
}

BeamSource readTube(CheckedRecords &block, const TubeWords &words, Emitter &emitter) {
    Log &log = block.log;
    const std::string routine = block.routine + ") ", error = routine + "ОШИБКА! ";
    BeamSource tube;
    const int kind = block.value<int>("тип излучения: тормозное или рентгеновское") - words.bremsstrahlung;
    block.require(kind == 0 || kind == 1, error + "НЕВЕРНО ЗАДАН ТИП " + words.unknown + "! Должен быть " +
                                              std::to_string(words.bremsstrahlung) + " или " +
                                              std::to_string(words.bremsstrahlung + 1) + ", а стоит " +
                                              std::to_string(kind + words.bremsstrahlung));
    const bool brems = kind == 0;
    tube.num_ist_e = brems ? BeamSource::bremsstrahlung : BeamSource::xrayTube;
    double key = block.value("Emax (МэВ) или Umax (кВ)");
    log.line(routine + (brems ? "ТОРМОЗНОЕ ИЗЛУЧЕНИЕ" : "РЕНТГЕНОВСКОЕ ИЗЛУЧЕНИЕ"));
    log.line(brems ? " Emax(MeV) =" : " Umax(kV) =", key, words.integer, int(key));
    tube.E0 = brems ? key : key / 1000;
    block.require(hasSpectrum(tube),
                  error + (brems ? " НЕВЕРНО Emax!" : " НЕВЕРНО Umax!") + " Можно " + builtInSpectra(tube));
    tube.NSW = block.value<int>("признак розыгрыша энергии NSW") != 0;
    log.line(tube.NSW ? " НЕАНАЛОГОВЫЙ РОЗЫГРЫШ ЭНЕРГИИ ФОТОНА" : " АНАЛОГОВЫЙ РОЗЫГРЫШ ЭНЕРГИИ ФОТОНА");

    int num_angl = block.value<int>("тип углового распределения (1 или 2)");
    block.require(num_angl == BeamSource::pencil || num_angl == BeamSource::collimated,
                  error + "НЕВЕРНО ЗАДАН ТИП УГЛОВОГО РАСПР-Я! Должен быть 1 или 2, а стоит " +
                      std::to_string(num_angl));
    block.read("углы teta и fi оси источника", emitter.teta, emitter.fi);
    double UGR = block.value("угол конуса UGR");
    emitter.axis = directionOf(emitter.teta, emitter.fi);
    emitter.logAxis(log);
    if (num_angl == BeamSource::pencil) {
        log.line(" Мононаправленный источник");
        log.line("Направление определяется углами teta,fi");
    } else {
        emitter.openCone(block, UGR);
        log.line(words.cone, UGR);
        log.line("- COS_UGK= ", emitter.cosine);
        log.line("Направление оси конуса определяется углами teta и fi,");
        log.line("а начало оси координатами X0,Y0,Z0");
    }
    block.read("точка источника X0, Y0, Z0", emitter.X0, emitter.Y0, emitter.Z0);
    emitter.Q0 = block.value("начальный вес частиц Q0");
    log.line(" Начальный вес Q0=", emitter.Q0);
    block.mustWeigh(emitter.Q0);
    return tube;
}
