#include "labs/shared/source_dialogs.h"
#include "constants/units.h"
#include "labs/shared/list_choice.h"
#include "labs/shared/number_fields.h"
#include "platform/files/codepage.h"
#include "platform/files/log.h"
#include "platform/files/reader.h"
#include "platform/files/stop.h"
#include <cmath>

const SpectrumLab spectrumBF = {
    "    Enter  initial  energy      Eo: 0,03 - 100 MeV", "   Enter initial energy        Eo:0,03 - 100 MeV",
    "The data are taken from a file  ...\\ORVANT\\BF\\spectrum.dat", 100, "ОШИБКА! Eo > 100 МэВ"};
const SpectrumLab spectrumALBEDO = {
    "   Enter initial energy          Eo: 0,05 - 1000 МэВ", "   Enter initial energy       Eo:0,05 - 1000 MeV",
    "The data are taken from a file  ...\\ORVANT\\ALBEDO\\spectrum.dat", 1000, "ОШИБКА! Eo >1000 МэВ"};

namespace {

const std::vector<std::string> particleKinds = {"0 - photons  ", "1 - electrons", "2 - positrons", "3 - protons  "};
const std::vector<std::string> spectrumKinds = {"1 - mono-energetic    ", "2 - bremsstrahlung    ",
                                                "3 - X-radiation       ", "4 - specified spectrum"};

/// What the dialog shows for a spectrum that is chosen from a list.
struct KeyList {
    const char *prompt, *label, *typed;
    std::vector<std::string> items;
};
const KeyList emax = {"Select the maximum energy   bremsstrahlung Emax:",
                      "Emax =",
                      "ОШИБКА выбора Emax",
                      {"  1 MeV", "  3 MeV", "  6 MeV", " 10 MeV", " 15 MeV", " 30 MeV", " 50 MeV", "100 MeV"}};
const KeyList umax = {"    Choose the X-ray tube     voltage  Umax:",
                      "Umax =",
                      "ОШИБКА выбора Umax",
                      {" 75 kV", "100 kV", "150 kV", "200 kV", "250 kV", "300 kV", "350 kV", "400 kV"}};

} // namespace

std::string particleName(int NP) { return particleKinds.at(std::size_t(NP)).substr(4); }

std::string spectrumName(int num_ist_e) { return trimmed(spectrumKinds.at(std::size_t(num_ist_e) - 1).substr(4)); }

void CHOO_IST(BeamSource &source, Log &log) {
    int NP = chooseOne(124, {1006, 1007, particleKinds}, source.NP0 + 1) - 1;
    log.line(NP != source.NP0 ? "CHOO_IST) Тип источника изменился NP0=" : "CHOO_IST) Тип источника не изменился NP0=",
             NP);
    source.NP0 = NP;
}

static void logSpectrum(const BeamSource &source, Log &log) {
    log.line("CHOO_FN_IST)========");
    log.line("Тип ист-ка изменился. num_ist_e = ", source.num_ist_e);
    log.line("Тип источника:", spectrumKinds[std::size_t(source.num_ist_e) - 1]);
    switch (source.num_ist_e) {
    case BeamSource::mono: log.line("- Eo (МэВ) = ", source.E0); break;
    case BeamSource::bremsstrahlung: log.line("- Emax (МэВ) = ", source.E0); break;
    case BeamSource::xrayTube: log.line("- Umax (кВ) = ", 1000 * source.E0); break;
    case BeamSource::file: log.line("Спектр будет взят из файла spectrum.dat"); break;
    }
}

void CHOO_FN_IST(BeamSource &source, const SpectrumLab &lab, const std::filesystem::path &labFolder, Log &log) {
    enum { kinds = 1077, kindName = 1078, prompt = 1079, label = 1080, keys = 1082, value = 1083, message = 1084 };
    ui::Dialog dialog(127);
    NumberFields fields(dialog, message, " Повтори выбор !");
    int kind = source.num_ist_e;
    double energy = source.E0 * (kind == BeamSource::xrayTube ? 1000 : 1); // MeV, for X-rays kV

    auto lay = [&](const std::string &energyPrompt) {
        const KeyList *list = kind == BeamSource::bremsstrahlung ? &emax
                              : kind == BeamSource::xrayTube     ? &umax
                                                                 : nullptr;
        fields.clear();
        dialog.setText(kindName, spectrumName(kind));
        dialog.setText(prompt, twoLines(list ? list->prompt : kind == BeamSource::file ? lab.fromFile : energyPrompt));
        dialog.setText(label, list ? list->label : kind == BeamSource::file ? "" : " Eo = ");
        dialog.setItems(keys, list ? list->items : std::vector<std::string>());
        dialog.setText(message, "");
        dialog.setText(value, kind == BeamSource::mono ? fieldText(energy, 5) : "");
        if (kind == BeamSource::mono)
            fields.add(value, energy, {0.05, lab.highest, "ОШИБКА! Eo < 50 кэВ", lab.tooHigh});
        else
            dialog.on(value, [&, list] { // the value of a built-in spectrum comes from its list
                if (!list) return;
                dialog.setText(message, list->typed);
                dialog.select(keys, 0); // so that the same item can be chosen again
                fields.entered(false);
            });
    };
    dialog.setItems(kinds, spectrumKinds);
    lay(lab.enterEnergy);
    if (kind != BeamSource::file) dialog.setText(value, fieldText(energy, 5));
    dialog.on(kinds, [&] {
        if (int chosen = dialog.selected(kinds)) kind = chosen;
        energy = source.E0; // one typed for another kind is forgotten
        lay(lab.initialEnergy);
        if (kind == BeamSource::mono)
            fields.check(value);
        else
            fields.entered(kind == BeamSource::file);
    });
    dialog.on(keys, [&] {
        std::optional<double> key = readValue<double>(dialog.text(keys));
        dialog.setText(message, key ? "" : " Повтори выбор !");
        if (key) {
            energy = *key;
            dialog.setText(value, fieldText(energy, 5));
        }
        fields.entered(key.has_value());
    });

    if (dialog.run() == 1) {
        source.num_ist_e = kind;
        source.E0 = kind == BeamSource::file ? 0 : kind == BeamSource::xrayTube ? energy * 0.001 : energy;
    }
    logSpectrum(source, log);
    loadSpectrum(source, labFolder, log);
}

static void logAngles(const BeamSource &source, Log &log) {
    log.line(" Тип углового распределения tip_angl= ", source.tip_angl);
    log.line(" num_angl= ", source.num_angl);
    if (source.num_angl == BeamSource::pencil) {
        log.line(" UGLTET_IST= ", source.UGLTET_IST);
        log.line(" UGLFI_IST= ", source.UGLFI_IST);
        log.line(" WX0= ", source.axis.WX);
        log.line(" WY0= ", source.axis.WY);
        log.line(" WZ0= ", source.axis.WZ);
    } else {
        log.line(" UGL_KOLL=", source.UGL_KOLL);
        log.line(" COS_UGK=", source.COS_UGK);
    }
}

void CHOO_ANGL(BeamSource &source, Log &log) {
    enum { kinds = 1020, kindName = 1014, prompt = 1015, firstLabel = 1013, secondLabel = 1016 };
    enum { first = 1019, second = 1017, message = 1018 };
    log.line("********** (CHOO_ANGL) *************");
    ui::Dialog dialog(153);
    NumberFields fields(dialog, message, "Enter again!");
    BeamSource chosen = source;

    auto lay = [&] {
        bool pencil = chosen.num_angl == BeamSource::pencil;
        fields.clear();
        chosen.tip_angl = pencil ? "pencil beam" : "collimated ";
        dialog.setText(kindName, chosen.tip_angl);
        dialog.setText(
            prompt,
            pencil
                ? "Enter angles relative to the axis:     Введи углы относительно осей:         OZ(0-90 deg),OX(0-360 "
                  "deg)"
                : "    Enter  1/2 collimator angle          Введи 1/2 угла коллиматора             Uк:  1 - 90 degree");
        dialog.setText(firstLabel, pencil ? "OZ:" : "");
        dialog.setText(secondLabel, pencil ? "OX:" : "Uк =");
        dialog.setText(first, pencil ? fieldText(chosen.UGLTET_IST, 5) : "");
        dialog.setText(second, fieldText(pencil ? chosen.UGLFI_IST : chosen.UGL_KOLL, 8));
        dialog.setText(message, "");
        dialog.enable(first, pencil);
        const std::string negative = "ERROR! angle < 0 deg.", large = "ERROR! angle >90 deg.";
        if (pencil) {
            fields.add(first, chosen.UGLTET_IST, {0, 90, negative, large});
            fields.add(second, chosen.UGLFI_IST, {0, 360, negative, "ERROR! angle>360 deg."});
        } else {
            fields.add(second, chosen.UGL_KOLL, {1, 90, "ERROR! angle < 1 deg.", large});
        }
    };
    dialog.setItems(kinds, {"1 -pencil beam/ тонкий  луч", "2 -collimated /коллимированный"});
    lay();
    dialog.on(kinds, [&] {
        if (int kind = dialog.selected(kinds)) chosen.num_angl = kind;
        lay();
        fields.entered(true);
    });

    if (dialog.run() == 1) {
        source.num_angl = chosen.num_angl, source.tip_angl = chosen.tip_angl;
        if (chosen.num_angl == BeamSource::pencil) {
            source.UGLTET_IST = chosen.UGLTET_IST, source.UGLFI_IST = chosen.UGLFI_IST;
            log.line("DLGANGLWHT) UGLTET_IST:", source.UGLTET_IST);
        } else {
            source.UGL_KOLL = chosen.UGL_KOLL;
            source.COS_UGK = std::cos(source.UGL_KOLL * degree);
        }
    }
    if (source.num_angl == BeamSource::pencil) source.axis = directionOf(source.UGLTET_IST, source.UGLFI_IST);
    logAngles(source, log);
    log.line("========== (CHOO_ANGL) =============");
}

void requireEnergy(double E0, double cutoff, double highest) {
    if (E0 > highest * (1 + 1e-6))
        throw LabStop("Энергия источника выше " + std::to_string(int(highest)) + " МэВ: для неё нет констант.");
    if (E0 <= cutoff)
        throw LabStop("Энергия источника не выше " + fieldText(cutoff, 6) + " МэВ: такие частицы не прослеживаются.");
}
