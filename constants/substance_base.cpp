#include "constants/substance_base.h"
#include "platform/files/codepage.h"
#include "platform/files/reader.h"

std::optional<Substance> REOLS(const std::filesystem::path &base, const std::string &name) {
    constexpr int headLines = 23;
    RecordReader in(base);
    for (int i = 0; i < headLines; ++i) in.line("заголовок из 23 строк");
    while (auto line = in.line()) {
        if (part(*line, 0, 3) == "end") break;
        if (part(*line, 4, characters(name)) != name) continue;
        Substance s{.name = "( " + name + " )", .RO = 0, .elements = {}};
        int count = 0;
        in.read("плотность", s.RO);
        in.read("число элементов", count);
        if (count < 1 || count > 100) in.refuse("число элементов от 1 до 100", std::to_string(count));
        s.elements.resize(std::size_t(count));
        for (auto &[Z, A, share] : s.elements) in.read("Z, A и доля элемента", Z, A, share);
        return s;
    }
    return {};
}
