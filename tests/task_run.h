// Runs of the labs with task files, from the text of a task to its scores.
#pragma once
#include "physics/history.h"
#include "platform/files/codepage.h"
#include "tests/results_file.h"
#include "tests/scratch.h"
#include "tests/shipped_matter.h"
#include <cmath>
#include <fstream>
#include <gtest/gtest.h>

/// The common substances, with their numbers in common.fce.
enum Substance { water = 1, air, lead, iron, aluminium, sodiumIodide = 11, vacuum = 14 };
inline const Matter &common() { return shippedMatter("BARRIER/common"); }

/// Options of a task file that are not as in nature, each as its record stands there.
struct Weighted {
    const char *MDE = "0 /", *MDG = "0 /", *NFOT = "0", *NTORM = "0 /", *NANNIH = "0", *NZON = "0", *NZVR = "0",
               *NOAN = "0 /", *QGR = "1e-10";
    /// In BARRIER the weight floor comes last, in FLUX before the zones.
    std::string records(bool floorLast) const {
        std::string text = "0.75\n1\n1 0\n1 0\n1 0\n1 0\n";
        auto add = [&](auto... records) { ((text += std::string(records) + "\n"), ...); };
        add(MDE, MDG, NFOT, NTORM, NANNIH);
        if (!floorLast) add(QGR);
        add(NZON, NZVR, NOAN);
        if (floorLast) add(QGR);
        return text;
    }
};

template <class Task, class Histories> struct RunFromText {
    ScratchFolder scratch;
    Random random{1};
    Log log;
    Transport t{common(), random, log};
    std::unique_ptr<Task> task;
    std::unique_ptr<Histories> histories;

    /// `more` is what the lab's task wants behind its reader.
    template <class... More> RunFromText(const std::string &text, double cutoff, const More &...more) {
        t.EEL = t.EPL = t.EGL = cutoff;
        const std::filesystem::path file = scratch.path / "task.txt";
        std::ofstream(file) << to1251(text);
        RecordReader in(file);
        task = std::make_unique<Task>(in, more..., "install/ist_rad.txt", t);
        histories = std::make_unique<Histories>(*task, t);
    }
    const auto &operator()() {
        EXPECT_FALSE(runHistories(*histories, t));
        return histories->scores;
    }
    /// The report as it stands now.
    ResultsFile results() {
        const std::filesystem::path file = scratch.path / "report.txt";
        Log log;
        log.open(file);
        histories->report(t, log);
        log.close();
        return ResultsFile(file);
    }
    /// The number behind a text of the report; NAN where there is no such text.
    double reported(const TextPlace &text) { return results().number(text); }
    /// In the first table behind a text, column n of the row that begins with Z: reported("Dp(z)", 0.5, 1).
    double reported(const TextPlace &text, double Z, std::size_t column) { return results().at(text, Z, column); }
};
