#include "constants/task_file.h"
#include "constants/tables.h"
#include "platform/files/codepage.h"
#include "platform/files/log.h"
#include "platform/files/reader.h"

Task readTask(const std::filesystem::path &path) {
    RecordReader in(path);
    Task task;
    std::size_t slots = 0;
    auto readElement = [&](Element &e, auto &...more) {
        in.read("Z, A и доля элемента", e.Z, e.A, e.share, more...);
        if (!(e.Z >= 1 && e.Z < 101)) in.refuse("атомный номер от 1 до 100");
        if (!(e.A > 0 && e.share > 0)) in.refuse("атомная масса и доля больше 0");
        if (++slots > slotRoom) in.refuse("не больше 100 элементов во всех веществах");
    };
    for (;;) {
        std::string line = in.line("elem, subs или ener"), keyword = part(line, 0, 4);
        if (keyword == "ener") break;
        if (keyword != "elem" && keyword != "subs") in.refuse("elem, subs или ener", keyword);
        if (task.substances.size() == substanceRoom) in.refuse("не больше 25 веществ");
        Substance s;
        if (keyword == "elem") {
            s.name = trimmed(part(line, 6, 15));
            s.elements.resize(1);
            readElement(s.elements[0], s.RO);
            in.read("EMIGS", s.EMIGS);
        } else {
            s.name = trimmed(part(line, 6, 20));
            int count = 0;
            in.read("число элементов, плотность и EMIGS", count, s.RO, s.EMIGS);
            if (count < 1 || count > slotRoom) in.refuse("число элементов от 1 до 100", std::to_string(count));
            s.elements.resize(std::size_t(count));
            for (auto &element : s.elements) readElement(element);
        }
        if (!(s.RO > 0)) in.refuse("плотность вещества " + s.name + " больше 0");
        task.substances.push_back(std::move(s));
    }
    if (task.substances.empty()) in.refuse("хотя бы одно вещество до ener");
    in.read("Emin и Emax", task.EMI, task.EM);
    in.read("Eion, Erad и EMAGS", task.EB, task.EBR, task.EMAGS);
    in.read("Emin, Emax и Ecut pair мюонов", task.EMI_MU, task.EMA_MU, task.EBPAR_MU);
    return task;
}

void writeTask(const Task &task, const std::filesystem::path &path) {
    Log out;
    out.replace(path);
    for (auto &s : task.substances) {
        if (s.elements.size() == 1) {
            auto [Z, A, share] = s.elements[0];
            out.write("(A4,2X,A15)", "elem", fit(s.name, 15));
            out.write("(4D12.5)", Z, A, share, s.RO);
            out.write("(D12.5)", s.EMIGS);
        } else {
            out.write("(A4,2X,A20)", "subs", fit(s.name, 20));
            out.write("(I2,3X,2D12.5)", s.elements.size(), s.RO, s.EMIGS);
            for (auto [Z, A, share] : s.elements) out.write("(3D12.5)", Z, A, share);
        }
    }
    out.write("(A4)", "ener");
    out.write("(2D12.5)", task.EMI, task.EM);
    out.write("(3D12.5)", task.EB, task.EBR, task.EMAGS);
    out.write("(3D12.5)", task.EMI_MU, task.EMA_MU, task.EBPAR_MU);
    out.close();
}
