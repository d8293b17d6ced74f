#include "shell/paths.h"
#include "platform/files/log.h"
#include "platform/files/paths.h"
#include "platform/files/reader.h"
#include "platform/files/stop.h"

std::optional<Paths> readPaths(Log &log) {
    Paths paths;
    try {
        std::filesystem::path folder = storedPath(RecordReader("orvant_path.dat").line("папка программы"));
        if (folder.empty()) return {};
        paths.orvant_path = onDisk(std::filesystem::absolute(folder).lexically_normal());
    } catch (const LabStop &) { return {}; }

    struct Place {
        std::filesystem::path Paths::*path;
        const char *below, *label;
    };
    static constexpr Place places[] = {
        {&Paths::alb_path, "ALBEDO", "ORVANT_PODG) alb_path= "},
        {&Paths::const_path, "CONST", "ORVANT_PODG) const_path= "},
        {&Paths::const_elem, "CONST/const_elem.txt", "CONST_PODG) base_sub= "},
        {&Paths::base_subst, "CONST/base_subst.txt", "CONST_PODG) base_sub= "},
        {&Paths::demo_path, "DEMO", "ORVANT_PODG) demo_path= "},
        {&Paths::fn_path, "BF", "ORVANT_PODG) fn_path= "},
        {&Paths::protect_path, "PROTECT", "ORVANT_PODG) protect_path= "},
        {&Paths::bremss_path, "PROTECT/BREMSS", "ORVANT_PODG) bremss_path= "},
        {&Paths::xrays_path, "PROTECT/XRAYS", "ORVANT_PODG) xrays_path= "},
        {&Paths::g_path, "PROTECT/G", "ORVANT_PODG) g_path= "},
        {&Paths::util1_path, "UTILITY/UTIL_1", "ORVANT_PODG) util1_path= "},
        {&Paths::hist_path, "UTILITY/HIST", "ORVANT_PODG) hist_path= "},
        {&Paths::spectr_path, "UTILITY/SPECTRUM", "ORVANT_PODG) spectr_path= "},
        {&Paths::zrn2_path, "BARRIER", "ORVANT_PODG) zrn2_path= "},
        {&Paths::istraddat_path, "ist_rad.txt", "ORVANT_PODG) istraddat_path= "},
        {&Paths::phantom_path, "PHANTOM", "ORVANT_PODG) phantom_path= "},
        {&Paths::bremsstrahlung_path, "BREMSSTRAHLUNG", "ORVANT_PODG) bremsstrahlung_path= "},
        {&Paths::flux_path, "FLUX", "ORVANT_PODG) flux_path= "},
    };
    log.line("ORVANT_PODG) orvant_path= ", paths.orvant_path.string());
    for (const Place &place : places) {
        paths.*place.path = onDisk(paths.orvant_path / place.below);
        log.line(place.label, (paths.*place.path).string());
    }
    return paths;
}
