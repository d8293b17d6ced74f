#include "labs/albedo/dialogs.h"
#include "labs/albedo/menu.h"
#include "labs/albedo/results.h"
#include "labs/shared/barrier_dialogs.h"
#include "labs/shared/list_choice.h"
#include "labs/shared/substances.h"
#include "platform/files/log.h"
#include <chrono>
#include <cmath>

using namespace ui::control;

const std::vector<ui::Template> albedoDialogs = {
    {140,
     "Mode Orvant/ВМ  -  \"ALBEDO\"",
     {{text(0, 40,
            "     Расчет методом Монте-Карло\n интегральных и дифференциальных\n характеристик альбедо электронов,\n  "
            "фотонов, позитронов и протонов.",
            4)},
      {text(0, 40,
            "Calculation by a method of Monte-Carlo\n of integrated and differential\n characteristics  albedo "
            "electrons,\n photons, positrons and protons.",
            4)},
      startOrNot()},
     "Arial 11"},
    {142,
     "Selection of the spectra particles",
     {{list(1136, 24, 2)},
      {centred(1141, 32)},
      {centred(1139, 32, "", 3)},
      {text(1137, 6), edit(1140, 8)},
      {centred(1138, 32)},
      okCancel()}},
    {152,
     "Mode of a choice  substance of a barrier",
     {{text(0, 40, " Если  выбор вещества барьера  СЛУЧАЙНЫЙ,  то  нажми  Yes.\n Если НЕ СЛУЧАЙНЫЙ, \n то нажми  No.",
            4)},
      {text(0, 40, "If a choice of substance of a barrier\n RANDOM press Yes.\n If NOT RANDOM, that press No.", 3)},
      yesNo()},
     "Arial 11"},
    {143,
     " Thickness of a barrier for  \"ALBEDO\"",
     {{centred(1142, 44, "", 2)},
      {text(1143, 11), edit(1145, 9)},
      {text(1144, 11), edit(1146, 9)},
      {centred(1147, 32)},
      okCancel()}},
    {149,
     "Enter Emax reflected particles",
     {{text(0, 32, "Задай максимальную энергию\n отраженных частиц\n  в диапазоне:", 3)},
      {text(0, 32, "Enter the maximum energy\n of the reflected particles\n in a range:", 3)},
      {centred(1160, 32)},
      {text(1161, 6, "Emax ="), edit(1162, 8)},
      {centred(1163, 32)},
      okCancel()}},
    {144,
     "Numbe intervals of a spectrum for  \"ALBEDO\"",
     {{text(0, 32, "Задай число интервалов\n гистограмм спектров\n диапазон: 10 - 1000", 3)},
      {text(0, 32, "Enter number intervals \n histograms of spectra\n a range: 10 - 1000", 3)},
      {text(0, 12, " intervals ="), edit(1152, 6)},
      {bar(1151)},
      okCancel()}},
    {150,
     "Enter Emax spectra of the reflected particles",
     {{text(1165, 32, "Задай максимальную энергию\n отраженных частиц\n  в диапазоне:", 3)},
      {text(1378, 32, "Enter the maximum energy\n of the reflected particles\n in a range:", 3)},
      {centred(1166, 32)},
      {text(1167, 6, "Emax ="), edit(1168, 8)},
      {centred(1169, 32)},
      okCancel()}},
    {146,
     "Choice of type symbols of a spectrum",
     {{text(0, 32, "Выбери тип символов при\nвыдаче на экран спектров для\n числа интервалов > 100", 3)},
      {text(0, 32, "Select a mode outputting\n of spectra on the screen\n for number intervals > 100", 3)},
      {list(1154, 16, 2)},
      {centred(1155, 16)},
      okCancel()}},
    {169, "Выбери тип шкалы Y спектров", {{list(1219, 20, 2)}, {centred(1220, 20)}, okCancel()}},
    {148,
     "Saving of results",
     {{text(0, 36, "Будет начат НОВЫЙ расчет.\n Старые результаты пропадут.\n Сохранить результы?", 3)},
      {text(0, 36, "Will start a new calculation.\n Older results will be lost.\n Save old results?", 3)},
      yesNo()}},
};

// ---- source
void CHOO_ALB_IST(BeamSource &source, const std::filesystem::path &labFolder, Log &log) {
    enum { kinds = 1136, kindName = 1141, range = 1139, label = 1137, value = 1140, message = 1138 };
    static const std::vector<std::string> items = {"1 - mono-energetic    ", "2 - specified spectrum"};
    if (source.num_ist_e != BeamSource::file) source.num_ist_e = BeamSource::mono; // the others are those of photons
    double E0 = source.E0;
    ui::Dialog dialog(142);
    NumberFields fields(dialog, message, "Enter again!");
    ListChoice kind(dialog, {kinds, kindName, items}, source.num_ist_e == BeamSource::mono ? 1 : 2);
    auto lay = [&](const char *energies) {
        const bool mono = kind.item == 1;
        fields.clear();
        dialog.setText(range,
                       twoLines(mono ? energies : "The data are taken from a file  ...\\ORVANT\\ALBEDO\\spectrum.dat"));
        dialog.setText(label, mono ? " Eo = " : "");
        dialog.setText(value, mono ? fieldText(E0, 8) : "");
        dialog.setText(message, "");
        dialog.enable(value, mono);
        if (mono) fields.add(value, E0, {0.03, 1000, "ERROR! Eo < 30 keV", "ERROR! Eo > 1000 MeV"});
    };
    lay("    Enter  initial  energy       Eo: 0,03 - 1000 MeV");
    kind.changed = [&] {
        lay("    Enter  initial  energy       Eo: 0,03 - 1000 МэВ");
        fields.entered(true);
    };
    if (dialog.run() == 1) {
        source.num_ist_e = kind.item == 1 ? BeamSource::mono : BeamSource::file;
        source.E0 = kind.item == 1 ? E0 : 0;
    }
    const bool mono = source.num_ist_e == BeamSource::mono;
    log.line("Тип источника:", items[mono ? 0 : 1]);
    mono ? log.line("- Eo (МэВ) = ", source.E0) : log.line("Спектр будет взят из файла spectrum.dat");
    loadSpectrum(source, labFolder, log);
}

// ---- barrier
void CHOO_ALB_TIPB(AlbedoTask &task, Log &log) {
    task.LZ = chooseBarrierType(task.LZ);
    log.line("--- Тип барьера: ", barrierTypeName(task.LZ));
}

/// One of the heavy substances from molybdenum to lead, or 0: then the user chooses.
static int drawSubstance(Random &random, Log &log) {
    using namespace std::chrono;
    auto now = floor<milliseconds>(system_clock::now());
    hh_mm_ss time(now - floor<days>(now));
    const auto hundredths = time.subseconds().count() / 10;
    log.line("Choo_ALB_Subst1) tmin_1,tsec_1,tmphund:", time.minutes().count(), time.seconds().count(), hundredths);
    double A = random.RANDD();
    for (auto i = hundredths; i > 0; --i) A = random.RANDD();
    const int nn = int(std::lround(7 * A));
    log.line("Choo_ALB_Subst1) A,nn:", A, nn);
    return nn == 0 ? 0 : 17 + nn;
}

void CHOO_ALB_SUBST(AlbedoTask &task, Random &random, Log &log) {
    auto &[first, second] = task.layers;
    if (task.LZ == 1 && ui::Dialog(152).run() == ui::Dialog::yes)
        if (int NV = drawSubstance(random, log)) {
            first.NV = NV, task.hidden = true;
            log.line("nrand_sbs,num_ch:", 1, NV);
            return;
        }
    std::array<int, 2> NV = {first.NV, second.NV};
    if (chooseSubstances(task.LZ, NV, task.hidden)) first.NV = NV[0], second.NV = NV[1], task.hidden = false;
    const std::string type = "LZ=" + std::to_string(task.LZ);
    log.line(type + "; num_ch = ", first.NV);
    if (task.LZ == 2) log.line("LZ=2; num2_ch = ", second.NV);
    if (task.hidden) return;
    log.line(type + ") num_sbs1,subst_1:", first.NV, substanceName(first.NV));
    if (task.LZ == 2) log.line("LZ=2) num_sbs2,subst_2:", second.NV, substanceName(second.NV));
}

void CHOO_ALB_ZMAX(AlbedoTask &task, Log &log) {
    const bool one = task.LZ == 1, photons = task.source.NP0 == Particle::photon;
    const auto [low, high] = task.limits();
    std::array<double, 2> mm{};
    std::array<std::string, 2> shown;
    std::array<NumberRange, 2> ranges;
    for (std::size_t s = 0; s < 2; ++s) {
        const AlbedoLayer &layer = task.layers[s];
        const std::string which = one ? "!" : " Z" + std::to_string(s + 1) + "!";
        mm[s] = 10 * layer.d, shown[s] = fieldText(mm[s], 9);
        ranges[s] = {10 * low * layer.way * (1 - 1e-5), 10 * high * layer.way * (1 + 1e-5), // fields show them rounded
                     "Too small! Enter greater" + which,
                     "Too large! Enter smaller" + (one || !photons ? which : which.substr(0, 3))};
    }
    const char *prompt = photons
                             ? (one ? " Enter the barrier thickness Zmax[mm]\n0,01Lo <=Zmax<= 5Lo [1Lo=1MFP(ДСП)]"
                                    : "Enter the substances thickness Z1,Z2[mm]\n0,01Lo <=Z1,Z2<= 5Lo [1Lo=1MFP(ДСП)]")
                             : (one ? "Enter the barrier thickness Zmax[mm]\n0,01Ro <= Zmax <= 1Ro"
                                    : "Enter the substances thickness Z1,Z2[mm]\n0,01Ro <= Z1,Z2 <= 1 Ro");
    if (askLayers({143, 1142, 1147, {1143, 1144}, {1145, 1146}, "Enter again!"}, prompt,
                  {one ? "Zmax, mm =" : "  Z1, mm =", "  Z2, mm ="}, shown, ranges, mm, task.LZ))
        for (std::size_t s = 0; s < std::size_t(task.LZ); ++s) task.layers[s].d = mm[s] * 0.1;
    const auto &[first, second] = task.layers;
    if (one)
        log.line("LZ=1; C1_CH(DZ1) [мм]= ", 10 * first.d);
    else
        log.line("LZ=2; C1_CH(DZ1) [мм]= ", 10 * first.d), log.line("LZ=2; C2_CH(DZ2) [мм]= ", 10 * second.d);
    log.line("DZ1,DZ2 (мм):", 10 * first.d, one ? 0 : 10 * second.d);
    log.line("ZG (мм):", 0, 10 * first.d, 10 * task.DZ());
}

// ---- spectra
static void askEnd(int dialogNumber, int rangeText, int field, int message, double low, double high, double &value) {
    double E = value;
    ui::Dialog dialog(dialogNumber);
    dialog.setText(rangeText, "(" + fieldText(low, 6) + " - " + fieldText(high, 6) + " MeV)");
    dialog.setText(field, fieldText(E, 8));
    NumberFields fields(dialog, message, "Enter again!");
    fields.add(field, E, {low * (1 - 1e-5), high * (1 + 1e-5), "ERROR! Too small!", "ERROR! Too large!"});
    if (dialog.run() == 1) value = std::min(E, high);
}

void DLGALBEMAXSPRUN(AlbedoTask &task) {
    askEnd(149, 1160, 1162, 1163, task.leastEnd(), task.highestEnd(), task.EMAX_SP);
    task.EMAX_SP_D = task.EMAX_SP;
}

void DLGALBEMAXSPDRUN(AlbedoTask &task) {
    askEnd(150, 1166, 1168, 1169, task.leastEnd(), task.EMAX_SP, task.EMAX_SP_D);
}

void CHOO_ALB_INTSP(AlbedoTask &task, Log &log) {
    double IN_SPK = task.IN_SPK;
    askWithBar({.dialog = 144, .field = 1152, .bar = 1151, .low = 10, .high = 1000, .step = 10, .decimals = 0}, IN_SPK);
    task.IN_SPK = int(IN_SPK);
    log.line("число инт-в спектра = ", task.IN_SPK);
}

void CHOO_ALB_TIPSP(SpectrumLook &look, Log &log) {
    const int type = chooseOne(146, {1154, 1155, {"1 - points", "2 - lines"}}, look.lines ? 2 : 1);
    look.lines = type == 2;
    log.line("--- Номер типа символов: ", type);
    log.line(look.lines ? "--- линии" : "--- точки");
}

void DLGALBSCALEYRUN(SpectrumLook &look, Log &log) {
    const int type =
        chooseOne(169, {1219, 1220, {"1 - Linear", "2 - Log(base 10)"}}, look.scaleY == Scale::logarithmic ? 2 : 1);
    look.scaleY = type == 2 ? Scale::logarithmic : Scale::linear;
    log.line("тип масштаба шкалы Y спектров:", type);
}

bool DLGALBRESRUN() { return ui::Dialog(148).run() == ui::Dialog::yes; }
