#include "physics/constants_readers.h"
#include "constants/elements.h"
#include "constants/file.h"
#include "physics/transport.h"
#include "platform/files/codepage.h"
#include "platform/files/log.h"
#include "platform/files/stop.h"
#include <algorithm>
#include <string>

namespace {

/// NDAT is set only after a good read: a file that fails is not taken for loaded.
void load(LoadedConstants &constants, const std::filesystem::path &file, int NDAT) {
    constants.NDAT = 0;
    constants.matter.reset();
    readConstants(file, *constants.tables);
    if (int KCB = constants.tables->KCB; NDAT > 0 && KCB < substanceRoom) // their labs offer all of them
        throw LabStop("Файл констант " + file.string() + ": нужно " + std::to_string(substanceRoom) +
                      " веществ, в нем " + std::to_string(KCB));
    constants.NDAT = NDAT;
}

void logShells(Log &log, int Z) {
    const ElementShells &s = elementShells(Z);
    log.line(std::string(27, '-'));
    log.line(" Eк(МэВ)=", s.EK);
    log.line(" EL1(МэВ)=", s.EL1);
    log.line(" EL2(МэВ)=", s.EL2);
    log.line(" EL3(МэВ)=", s.EL3);
    log.line(" EgK,альфа(МэВ)=", s.EKa);
    log.line(" EgK,бета(МэВ)=", s.EKb);
    log.line(" EgL(МэВ)=", s.EgL);
}

void logSubstance(Log &log, const Constants &c, int i) {
    auto [first, last] = c.slots(i);
    std::string name = from1251(std::string(c.namesb[i], sizeof c.namesb[i]));
    log.line(std::string(80, '='));
    log.line("                 ", i + 1, "-е вещество");
    if (c.KPB[i] == 1) {
        log.line("                  П Р О С Т О Е  В Е Щ Е С Т В О");
        log.write("(27X,A)", name);
        log.write("(10X,'Z=',F6.1,5X,'A=',F9.4,5X,'ПЛОТНОСТЬ(г/см3)= ',1P,E12.5)", c.element[first][0],
                  c.element[first][1], c.RO[i]);
        log.line(" Z/A =", c.mixture[0][i]);
        log.line(" <Z> =", c.mixture[1][i]);
        if (int Z = int(c.element[first][0] + 0.01); Z >= firstShellZ) logShells(log, Z);
    } else {
        log.line("                  С Л О Ж Н О Е  В Е Щ Е С Т В О");
        log.write("(27X,A)", name);
        log.line("Плотность (г/см3) =", c.RO[i]);
        for (int j = first; j < last; ++j)
            log.write("(10X,I2,'   Z = ',F6.1,' ,',5X,'A = ',F9.4,5X,'D = ',F7.4)", j - first + 1, c.element[j][0],
                      c.element[j][1], c.element[j][2]);
        log.line(" <Z/A> = ( сумма: D(i)*Z(i)/A(i) ) =", c.mixture[0][i]);
        log.line(" <Z>=Сумма(Dj*Zj**2/Aj)/Сумма(Dj*Zj/Aj)=", c.mixture[1][i]);
    }
}

/// What photoabsorption takes of the heavy elements.
void logElements(Log &log, const Constants &c) {
    int slots = 0, heavy = 0;
    std::vector<int> first(substanceRoom), NEL(slotRoom);
    for (int i = 0; i < c.KCB; ++i) first[std::size_t(i)] = slots + 1, slots += c.KPB[i];
    log.line("*****PFE***** Фотоэффект, для эл-в с Z > 10");
    for (int j = 0; j < slots; ++j) {
        int Z = int(c.element[j][0] + 0.1);
        if (Z < firstShellZ) continue;
        const ElementShells &s = elementShells(Z);
        NEL[std::size_t(j)] = Z, ++heavy;
        log.line(" Z=", Z, ",Eк(МэВ)=", s.EK, ",Eл3(МэВ)=", s.EL3);
        log.line(" EgKальфа(МэВ)=", s.EKa, ",EgKбета(МэВ)=", s.EKb);
        log.line(" EgL(МэВ)=", s.EgL);
        log.line(std::string(34, '-'));
    }
    if (!heavy) log.line("*** Все элементы с Z < 10");
    log.line("Номера элементов задачи c Z > 10 :", NEL);
    log.line("Начальные номера эл-в всех веществ из P1:", first);
    log.line(std::string(48, '*'));
}

} // namespace

void Cutoffs::applyTo(Transport &t) const { t.EEL = EEL, t.EGL = EGL, t.EPL = EPL; }

Cutoffs DN_CONST(LoadedConstants &constants, double E0, const std::filesystem::path &folder, Log &log, double highest) {
    const Constants &c = *constants.tables;
    std::string name;
    const int before = constants.NDAT;
    for (int N = E0 <= 3 ? 1 : E0 <= 15 ? 2 : E0 <= 100 ? 3 : 4;; ++N) {
        name = "dat" + std::to_string(N) + "demo.fce";
        if (N != constants.NDAT) {
            log.line("constdat=", name);
            load(constants, folder / name, N);
        }
        if (N == 4 || highest <= c.TABE[0][gridPoints - 1]) break;
    }
    if (!constants.matter) constants.matter = std::make_unique<Matter>(c);
    Cutoffs cutoffs{.EEL = c.EB, .EGL = c.EBR, .EPL = c.EB};
    const std::string line(30, '=');
    log.line(line);
    log.line("DN_CONST) NDAT =", constants.NDAT);
    log.line("Данные из файла: ", name);
    log.line("NS =", substanceRoom);
    log.line("Emin=", c.TABE[0][0], " Emax=", c.TABE[0][gridPoints - 1]);
    log.line("EB=", c.EB, " EBR=", c.EBR);
    log.line("EMIGS:", c.EMIGS);
    log.line("EMAGS=", c.EMAGS);
    log.line("EEL=", cutoffs.EEL, " EGL=", cutoffs.EGL, " EPL=", cutoffs.EPL);
    log.line(line);
    if (constants.NDAT != before) logElements(log, c);
    return cutoffs;
}

Cutoffs ZRN2_CONST(LoadedConstants &constants, const std::filesystem::path &file, Log &log) {
    load(constants, file, 0);
    const Constants &c = *constants.tables;
    constants.matter = std::make_unique<Matter>(c);
    const std::string line(80, '='), dashes(80, '-');
    log.line(line);
    log.line("ЧИСЛО ВЕЩЕСТВ =", c.KCB);
    for (int i = 0; i < c.KCB; ++i) logSubstance(log, c, i);

    log.line(line);
    log.line("Электроны: Emin (MeV) =", c.TABE[0][0], " Emax (MeV) =", c.TABE[0][gridPoints - 1]);
    log.line("Протоны: Emin (MeV) =", c.TABP[0][0], " Emax (MeV) =", c.TABP[0][gridPoints - 1]);
    log.line(dashes);
    log.line("EB (MeV) =", c.EB, " EBR (MeV) =", c.EBR);
    log.line(dashes);
    logElements(log, c);
    double charged = std::max(1.2f * c.TABE[0][0], 0.005);
    return {.EEL = charged, .EGL = 0.002, .EPL = charged};
}
