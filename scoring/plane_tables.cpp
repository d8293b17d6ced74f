#include "scoring/plane_tables.h"

const PlaneKind &planeKind(int NP) {
    static const PlaneKind kinds[] = {
        {Particle::photon,
         "(27X,'P   H   O   T   O   N   S')",
         {" N(z)- число фотонов, выходящих из барьера толщиной Z", " E(z)- их полная энергия",
          "  <E>- их средняя энергия"},
         {" N(z)- Number of photons behind a barrier thickness Z", " E(z)- their full energy",
          "  <E>- their average energy"},
         "(/,6X,'Z',10X,'N(z)',6X,'+-N(z)',5X,'E(z)',6X,'+-E(z)',7X,'<E>',6X,'+-<E>',/,"
         "4X,'[cm]',29X,'[MeV]',7X,'[MeV]',6X,'[MeV]',5X,'[MeV]')",
         "                         АЛЬБЕДО/КВАЗИАЛЬБЕДО",
         "                         ALBEDO/QUASIALBEDO"},
        {Particle::electron,
         "(27X,'E  L  E  K  T  R  O  N  S ')",
         {" Tn(z)- число электронов, выходящих из барьера толщиной Z", "  E(z)- их полная энергия",
          "   <E>- их средняя энергия"},
         {" Tn(z)- Number of electrons behind a barrier thickness Z", "  E(z)- their full energy",
          "   <E>- their average energy"},
         "(/,6X,'Z',9X,'Tn(z)',6X,'+-Tn',7X,'E(z)',6X,'+-E(z)',7X,'<E>',7X,'+-<E>',/,"
         "4X,'[cm]',29X,'[MeV]',7X,'[MeV]',6X,'[MeV]',6X,'[MeV]')",
         "                         АЛЬБЕДО/КВАЗИАЛЬБЕДО",
         "                         ALBEDO/QUASIALBEDO"},
        {Particle::positron,
         "(27X,'P  O  S  I  T  R  O  N  S ')",
         {" Tn(z)- число позитронов, выходящих из барьера толщиной Z", "  E(z)- их полная энергия",
          "   <E>- их средняя энергия"},
         {" Tn(z)- Number of positrons behind a barrier thickness Z", "  E(z)- their full energy",
          "   <E>- their average energy"},
         "(/,6X,'Z',9X,'Tn(z)',6X,'+-Tn',7X,'E(z)',6X,'+-E(z)',7X,'<E>',7X,'+-<E>',/,"
         "4X,'[cm]',29X,'[MeV]',7X,'[MeV]',6X,'[MeV]',6X,'[MeV]')",
         "                         АЛЬБЕДО/КВАЗИАЛЬБЕДО",
         "                         ALBEDO/QUASIALBEDO"},
        {Particle::proton,
         "(30X,'P   R   O   T   O   N   S')",
         {"  Tn(z)- число протонов, выходящих из барьера толщиной Z", "   E(z)- их полная энергия",
          "    <E>- их средняя энергия"},
         {"  Tn(z)- number of protons behind a barrier thickness Z", "   E(z)- their full energy",
          "    <E>- their average energy"},
         "(/,5X,'Z',9X,'Tn(z)',5X,'+-Tn',6X,'E(z)',5X,'+-E(z)',5X,'<E>',6X,'+-<E>',4X,'Stop pr',6X,'+-',/,"
         "3X,'[cm]',27X,'[MeV]',6X,'[MeV]',4X,'[MeV]',5X,'[MeV]',4X,'[1/cm]',5X,'[1/cm]')",
         "                               АЛЬБЕДО",
         "                               ALBEDO"},
    };
    return kinds[NP];
}

bool beginTables(Log &log, const PlaneKind &kind, double seen) {
    const bool electrons = kind.NP == Particle::electron;
    if (!electrons && seen <= 0) return false;
    if (!electrons) rule(log, '=');
    log.write(kind.title);
    return true;
}

void albedoTexts(Log &log, const PlaneKind &kind) {
    lines(log, {kind.albedo, " An(z)- зависимость токового числового альбедо от толщины барьера Z",
                "  Eref- зависимость отраженной энергии от Z",
                " Ae(z)- зависимость токового энергетического альбедо от Z", "                               ВНИМАНИЕ!",
                "числовое альбедо = число отраженных частиц/число частиц, испущенных источником",
                "энергетическое альбедо = отраженная энергия/энергия, испущенная источником",
                "являются ли данные альбедо таковыми зависит от геометрии барьера и источника"});
    log.line("----------------");
}
