#include "labs/phantom/source/norm_notes.h"

namespace {

constexpr const char *perDecay = "    Поэтому нормировка не на 1 частицу, а на 1 распад!",
                     *manyKinds = "          Может иметь несколько типов частиц!",
                     *byWeight = "Нормировка зависит от начального веса. Может быть на 1 частицу/на 1 распад!";

using Note = std::array<const char *, 3>;
constexpr Note ordinaryPrimary{"          ОБЫЧНЫЙ ПЕРВИЧНЫЙ ИСТОЧНИК", "           Нормировка на 1 частицу!",
                               "           1 история = 1 частица"};
/// Of a radionuclide, of recorded particles, of any other source.
constexpr std::array<Note, 3> notes[] = {
    {Note{"             ВНИМАНИЕ!  ИСТОЧНИК- РАДИОНУКЛИД", perDecay, "           .../hist = .../decay"},
     {"             ВНИМАНИЕ!  СЛОЖНЫЙ ИСТОЧНИК", manyKinds, byWeight},
     {"             ВНИМАНИЕ!  ОБЫЧНЫЙ ИСТОЧНИК", "              Нормировка на 1 частицу!",
      "              .../hist = .../particle"}},
    {Note{"        ИСТОЧНИК - РАДИОНУКЛИД (phan_istrad)", perDecay, "           1 история = 1 распад"},
     {"            ВНИМАНИЕ!  СЛОЖНЫЙ ИСТОЧНИК", manyKinds, byWeight},
     {"              ОБЫЧНЫЙ ИСТОЧНИК", "           Нормировка на 1 частицу!", "           1 история = 1 частица"}},
    {Note{"      ПЕРВИЧНЫЙ ИСТОЧНИК - РАДИОНУКЛИД (phan_istrad)", perDecay, "           1 история = 1 распад"},
     ordinaryPrimary, ordinaryPrimary},
    {Note{"             ВНИМАНИЕ!  ИСТОЧНИК- РАДИОНУКЛИД", perDecay, "           число историй = числу распадов"},
     {"             ВНИМАНИЕ!  СЛОЖНЫЙ ИСТОЧНИК", manyKinds},
     {"                 ОБЫЧНЫЙ ИСТОЧНИК", "              Нормировка на 1 частицу!"}}};

} // namespace

std::string perHistory(const PhantomSource &source, std::string text) {
    if (!source.decays()) return text;
    for (auto [particle, decay] : {std::pair{"частицу источника", "распад"}, {"частицу", "распад"}, {"/част", "/расп"}})
        for (std::size_t at; (at = text.find(particle)) != text.npos;)
            text.replace(at, std::string_view(particle).size(), decay);
    return text;
}

void writeNorm(Log &log, const PhantomSource &source, NormNote where) {
    for (const char *line : notes[int(where)][source.decays() ? 0 : source.replays() ? 1 : 2])
        if (line) log.line(line);
}
