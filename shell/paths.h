// Where things lie: the install folder, named in the current folder's orvant_path.dat, with one folder for each lab.
#pragma once
#include <filesystem>
#include <optional>

struct Paths {
    std::filesystem::path orvant_path; // the install folder
    std::filesystem::path alb_path, const_path, demo_path, fn_path, protect_path, bremss_path, xrays_path, g_path;
    std::filesystem::path util1_path, hist_path, spectr_path, zrn2_path, phantom_path, bremsstrahlung_path, flux_path;
    std::filesystem::path const_elem, base_subst; // the texts of the elements and of the substance base
    std::filesystem::path istraddat_path;         // radionuclide base
};

class Log;
/// Reads orvant_path.dat in the current folder and logs each path. None when the file is missing or empty.
std::optional<Paths> readPaths(Log &log);
