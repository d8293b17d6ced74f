// uses: constants
#include "constants/file.h"
#include "constants/report.h"
#include "constants/task_file.h"
#include "platform/files/stop.h"
#include "tests/results_file.h"
#include "tests/substances.h"
#include <cmath>
#include <cstring>
#include <fstream>
#include <gtest/gtest.h>
#include <sstream>

namespace fs = std::filesystem;

namespace {

const char *const shipped[] = {"install/dat1demo.fce", "install/dat2demo.fce", "install/dat3demo.fce",
                               "install/dat4demo.fce", "install/BARRIER/common.fce"};

std::string bytesOf(const fs::path &file) {
    std::stringstream bytes;
    bytes << std::ifstream(file, std::ios::binary).rdbuf();
    return bytes.str();
}

std::unique_ptr<Constants> read(const fs::path &file) {
    auto c = std::make_unique<Constants>();
    readConstants(file, *c);
    return c;
}

/// A folder that goes with the test.
struct Scratch {
    fs::path folder = fs::temp_directory_path() / ("constants_file_" + std::to_string(getpid()));
    Scratch() { fs::create_directories(folder); }
    ~Scratch() { fs::remove_all(folder); }
};

TEST(ConstantsFile, HasItsTablesWhereOtherProgramsReadThem) {
    std::string bytes = bytesOf(shipped[1]);
    ASSERT_EQ(bytes.size(), 9172312u);
    auto number = [&](std::size_t offset) {
        double value;
        std::memcpy(&value, bytes.data() + offset, sizeof value);
        return value;
    };
    EXPECT_EQ(bytes.substr(20, 9), "( water )");
    EXPECT_DOUBLE_EQ(number(7804), 0.01);    // EB
    EXPECT_DOUBLE_EQ(number(8020), 19);      // EMAGS
    EXPECT_DOUBLE_EQ(number(8028), 0.009);   // first energy of electrons
    EXPECT_DOUBLE_EQ(number(894428), 0.009); // of protons
    EXPECT_DOUBLE_EQ(number(2080036), -1);   // first cosine of the angular tables
    EXPECT_DOUBLE_EQ(number(8609112), 0.7);  // first energy of muons
    EXPECT_EQ(electronColumn(ElectronQuantity::rangeElectron, 3), 57);
    EXPECT_EQ(electronColumn(ElectronQuantity::stepPositron, 1), 480);
    EXPECT_EQ(electronColumn(ElectronQuantity::elasticPositron, 25), 654);
}

TEST(ConstantsFile, IsReadAndWrittenBackAsItWas) {
    Scratch scratch;
    writeConstants(*read(shipped[0]), scratch.folder / "back.fce");
    std::string back = bytesOf(scratch.folder / "back.fce"), first = bytesOf(shipped[0]);
    EXPECT_TRUE(back.compare(0, transportItemsBytes, first, 0, transportItemsBytes) == 0);
    EXPECT_EQ(back.find_first_not_of('\0', transportItemsBytes), back.npos) << "muons are not read";
}

TEST(ConstantsFile, IsRefusedWhenItIsNotWhole) {
    Scratch scratch;
    auto change = [&](std::size_t offset, std::string part, std::size_t length) {
        std::string bytes = bytesOf(shipped[0]);
        bytes.replace(offset, part.size(), part).resize(length);
        std::ofstream(scratch.folder / "x.fce", std::ios::binary) << bytes;
        return scratch.folder / "x.fce";
    };
    EXPECT_NO_THROW(read(change(0, "", constantsFileBytes)));
    EXPECT_THROW(read(change(0, "", constantsFileBytes - 1)), LabStop);
    EXPECT_THROW(read(change(500, std::string("\x1a\0\0\0", 4), constantsFileBytes)), LabStop) << "26 substances";
    EXPECT_THROW(read(change(504, std::string("\x65\0\0\0", 4), constantsFileBytes)), LabStop) << "101 elements";
    EXPECT_THROW(read(change(8036, std::string(8, '\0'), constantsFileBytes)), LabStop) << "energies must ascend";
    EXPECT_THROW(read(scratch.folder / "missing.fce"), LabStop);
    // A file that cannot be written leaves the one before.
    auto c = read(shipped[0]);
    EXPECT_THROW(writeConstants(*c, scratch.folder / "no folder" / "x.fce"), LabStop);
}

TEST(ConstantsFile, IsRefusedWhenATableWouldLeadTheTransportAstray) {
    Scratch scratch;
    using enum ElectronQuantity;
    struct {
        const char *what;
        void (*damage)(Constants &);
    } const cases[] = {
        {"not a number", [](Constants &c) { c.electron(stepElectron, 3)[7] = std::nan(""); }},
        {"infinite", [](Constants &c) { c.photonMiddle.pair[23][9] = INFINITY; }},
        {"not a number in a cosine", [](Constants &c) { c.angularElectron[200][39][24] = std::nan(""); }},
        {"a range of zeros", [](Constants &c) { std::fill_n(c.electron(rangeElectron, 1), gridPoints, 0); }},
        {"a range that falls", [](Constants &c) { c.proton(ProtonQuantity::range, 24)[150] /= 2; }},
        {"steps of no length", [](Constants &c) { c.electron(stepPositron, 0)[100] = 0; }},
        {"element of another substance", [](Constants &c) { c.kShell.first[5] = 1000; }},
        {"element 0", [](Constants &c) { c.element[2][0] = 0; }},
        {"photons of no energy", [](Constants &c) { c.photonLow.energy[4][0] = 0; }},
        {"cross-section below 0", [](Constants &c) { c.photonHigh.pair[0][20] = -1; }},
    };
    for (auto [what, damage] : cases) {
        auto c = read(shipped[0]);
        damage(*c);
        writeConstants(*c, scratch.folder / "x.fce");
        EXPECT_THROW(read(scratch.folder / "x.fce"), LabStop) << what;
    }
}

TEST(ConstantsFile, DoesNotDependOnTheNumberOfThreads) {
    Task task = taskOf({water, {element(82)}, {element(29, 0.6), element(30, 0.4)}}, 2000);
    auto run = [&](int threads) {
        auto c = std::make_unique<Constants>();
        Log log;
        Calculation calculation{task, *c, log, "install/CONST", {}, threads};
        CALCWR(calculation);
        return c;
    };
    auto one = run(1), many = run(7);
    EXPECT_EQ(std::memcmp(one.get(), many.get(), sizeof(Constants)), 0);
}

TEST(ConstantsFile, CalculationIsGivenUpFromTheCallersThread) {
    Task task = taskOf({water});
    auto c = std::make_unique<Constants>();
    Log log;
    struct Enough {};
    Calculation calculation{task, *c, log, "install/CONST", [](const char *, int, int) { throw Enough(); }};
    EXPECT_THROW(CALCWR(calculation), Enough);
}

TEST(ConstantsFile, ShippedOnesHoldWhatTheTransportNeeds) {
    using enum ElectronQuantity;
    for (auto file : shipped) {
        SCOPED_TRACE(file);
        auto c = read(file);
        EXPECT_EQ(c->KCB, 25);
        for (auto &table : {std::span<const Column>(c->TABE), std::span<const Column>(c->TABP)})
            for (auto &column : table)
                EXPECT_TRUE(std::all_of(column, column + gridPoints, [](double x) { return x >= 0 && x < 1e9; }));
        auto rises = [](const Column &column) {
            return std::adjacent_find(column, column + gridPoints, std::greater_equal()) == column + gridPoints;
        };
        auto neverFalls = [](const Column &column) { return std::is_sorted(column, column + gridPoints); };
        for (int i = 0; i < c->KCB; ++i) {
            for (auto q : {rangeElectron, rangePositron, totalRangeElectron, totalRangePositron})
                EXPECT_TRUE(rises(c->electron(q, i)));
            EXPECT_TRUE(rises(c->proton(ProtonQuantity::range, i)));
            for (auto q :
                 {opticalWayElectron, opticalWayPositron, opticalWayElasticElectron, opticalWayElasticPositron}) {
                EXPECT_EQ(c->electron(q, i)[0], 0);
                EXPECT_TRUE(neverFalls(c->electron(q, i)));
            }
            EXPECT_TRUE(neverFalls(c->proton(ProtonQuantity::opticalWay, i)));
            EXPECT_GE(c->photonLow.points[i], 19);
        }
    }
}

TEST(Report, GivesEachKindItsHeadAndItsRows) {
    Scratch scratch;
    auto c = read(shipped[0]);
    c->KCB = 1;
    Log out;
    out.open(scratch.folder / "a.frc");
    CONPPRI(*c, out);
    out.close();
    std::ifstream report(scratch.folder / "a.frc");
    std::string star = "*" + std::string(77, ' ') + "*", line;
    for (const char *head : {"E     L     E     K", "P     O     S     I", "P      R       O"}) {
        while (std::getline(report, line) && line.find(head) == line.npos) {}
        ASSERT_TRUE(report) << head;
        EXPECT_TRUE(std::getline(report, line) && line == star) << head;
        std::getline(report, line), std::getline(report, line); // names and units of the columns
        for (double E : c->TABE[0]) {
            std::getline(report, line);
            EXPECT_NEAR(std::stod(line.substr(0, 11)), E, 1e-4 * E);
            EXPECT_EQ(line.substr(0, 11), line.substr(line.size() - 11));
        }
    }
}

/// A column of a table whose rows begin with their energies, between two of them by a power of the energy.
double atEnergy(const std::vector<ResultsFile::Row> &rows, double E, std::size_t column) {
    for (std::size_t i = 1; i < rows.size(); ++i)
        if (E <= rows[i][0] * 1.0001) {
            double before = rows[i - 1][column],
                   share = std::log(E / rows[i - 1][0]) / std::log(rows[i][0] / rows[i - 1][0]);
            return before * std::pow(rows[i][column] / before, share);
        }
    return NAN;
}

TEST(Report, HoldsPublishedValuesUnderItsHeadings) {
    Task task = taskOf({water, {element(82)}, {element(11)}, {element(1)}}, 1000);
    const char *names[] = {"( water )", "( Lead )", "( Sodium )", "( Hydrogen )"};
    for (int i = 0; i < 4; ++i) task.substances[std::size_t(i)].name = names[i];
    setLowestAngularEnergies(task);
    auto c = std::make_unique<Constants>();
    Log log;
    Calculation calculation{task, *c, log, "install/CONST", {}};
    CALCWR(calculation);
    Scratch scratch;
    log.open(scratch.folder / "a.frc");
    CONPPRI(*c, log);
    log.close();
    const ResultsFile report(scratch.folder / "a.frc");

    const char *electrons = "E     L     E     K", *protons = "P      R       O", *photons = "P     H     O     T";
    const struct {
        const char *substance, *kind, *head;
        double E;
        std::size_t column;
        double published, band; // ICRU 37 and 49, XCOM
    } cases[] = {
        {"( water )", electrons, "Opt way", 1, 4, 0.437, 0.03},         // Ro
        {"( water )", electrons, "(dE/dx)t", 1, 1, 1.862, 0.015},       // (dE/dx)t
        {"( water )", electrons, "(dE/dx)t", 10, 3, 0.1832, 0.03},      // (dE/dx)r
        {"( Lead )", electrons, "(dE/dx)t", 1, 2, 1, 0.01},             // (dE/dx)i
        {"( water )", protons, "Opt way", 100, 3, 7.286, 0.025},        // (dE/dx)i
        {"( water )", protons, "Opt way", 100, 5, 7.718, 0.025},        // Ro
        {"( water )", photons, "0.2 - 100 MeV", 1, 8, 0.07072, 0.002},  // S(tout+coh)
        {"( Lead )", photons, "0.001 - 0.2 MeV", 0.1, 6, 5.549, 0.002}, // S(tout+coh)
        {"( Lead )", photons, "0.2 - 100 MeV", 1, 8, 0.07102, 0.002},   // S(tout+coh)
        {"( Lead )", photons, "0.2 - 100 MeV", 1, 1, 0.0181, 0.01},     // S phot
        {"( Lead )", photons, "0.2 - 100 MeV", 10, 8, 0.04972, 0.002},  // S(tout+coh)
    };
    for (const auto &one : cases)
        EXPECT_NEAR(atEnergy(report.table({one.substance, one.kind, one.head}), one.E, one.column) / one.published, 1,
                    one.band)
            << one.substance << " " << one.head << ", column " << one.column;
    for (const auto &row : report.table({"( Lead )", photons, "0.2 - 100 MeV"}))
        EXPECT_NEAR(row[7], row[1] + row[2] + row[5] + row[6], 2e-4 * row[7]) << row[0];

    // The mean cosine of a step stands above the distribution that has it.
    const auto cosines = report.table({"( Lead )", "E l e c t r o n s", "FIGS"});
    double mean = 0;
    for (std::size_t i = 1; i < cosines.size(); ++i)
        mean += (cosines[i][0] - cosines[i - 1][0]) * (cosines[i][1] + cosines[i - 1][1]) / 2;
    EXPECT_NEAR(report.number({"( Lead )", "E l e c t r o n s", "<COS>t"}), mean, 0.01);

    // No steps where one table or formula takes over from another.
    auto largestStep = [](const std::vector<ResultsFile::Row> &rows, std::size_t column, double from, double to) {
        double largest = 0;
        for (std::size_t i = 1; i < rows.size(); ++i)
            if (rows[i][0] > from && rows[i][0] < to)
                largest = std::max(largest, std::abs(rows[i][column] / rows[i - 1][column] - 1));
        return largest;
    };
    EXPECT_LT(largestStep(report.table({"( Hydrogen )", electrons, "(dE/dx)t"}), 7, 10, 1001), 0.01); // S elast
    EXPECT_LT(largestStep(report.table({"( Sodium )", protons, "Opt way"}), 3, 0.5, 5), 0.07);        // (dE/dx)i
}

TEST(TaskFile, KeepsTheTask) {
    Scratch scratch;
    Task task = taskOf({{element(82)}, water, {element(6)}}, 100);
    task.substances[0].name = "( Protactiniu )", task.substances[1].name = "( sixteen_letters_ )";
    writeTask(task, scratch.folder / "a.fdc");
    EXPECT_NE(bytesOf(scratch.folder / "a.fdc").find(" 0.10000D+01"), std::string::npos);
    Task back = readTask(scratch.folder / "a.fdc");
    ASSERT_EQ(back.substances.size(), 3u);
    for (int i = 0; i < 3; ++i) {
        auto &s = task.substances[i], &b = back.substances[i];
        EXPECT_EQ(b.name, s.name);
        EXPECT_NEAR(b.RO, s.RO, 1e-5 * s.RO);
        EXPECT_EQ(b.ZMAX(), s.ZMAX());
        ASSERT_EQ(b.elements.size(), s.elements.size());
        for (std::size_t k = 0; k < s.elements.size(); ++k) EXPECT_NEAR(b.elements[k].share, s.elements[k].share, 1e-5);
    }
    EXPECT_EQ(back.EMAGS, 50);
    EXPECT_EQ(back.EBPAR_MU, 2.044);
}

TEST(TaskFile, NamesTheLineThatIsWrong) {
    Scratch scratch;
    struct {
        const char *text, *told;
    } cases[] = {
        {"elem  ( Lead )\n 82 207.2 1 11.3\n", "EMIGS"}, // ends too early
        {"lead\n", "elem, subs"},
        {"subs  ( x )\n 101 1.0 0.01\n", "2"},
        {"elem  ( Lead )\n 82 heavy 1 11.3\n 0.01\n", "2"},
        {"elem  ( Lead )\n 182 207.2 1 11.3\n 0.01\n", "2"},
        {"ener\n 0.01 20\n", "1"}, // no substance
    };
    for (auto [text, told] : cases) {
        std::ofstream(scratch.folder / "x.fdc") << text;
        try {
            readTask(scratch.folder / "x.fdc");
            ADD_FAILURE() << text;
        } catch (const LabStop &stop) {
            EXPECT_NE(std::string(stop.what()).find(told), std::string::npos) << stop.what();
        }
    }
}

TEST(TaskLimits, ASubstanceIsRefusedAsSoonAsItIsComplete) {
    auto heavy = [](int elements) {
        Substance s{"( x )", 10, {}};
        for (int Z = 92; Z > 92 - elements; --Z) s.elements.push_back(element(Z, 1. / elements));
        return faultOf(s);
    };
    EXPECT_EQ(heavy(4), "");
    EXPECT_NE(heavy(5), "") << "more absorption edges than its photon tables hold";

    Substance s{"( x )", 1, {element(1, 0.5), element(8, 0.1)}};
    EXPECT_NE(faultOf(s).find("0.6"), std::string::npos) << "sum of the shares: " << faultOf(s);
    for (auto [share, well] : {std::pair{0.33, true}, {0.333666, true}, {0.3163, false}, {0.3503, false}}) {
        s.elements = {element(6, share), element(7, share), element(8, share)}; // typed, and read from a stored task
        EXPECT_EQ(faultOf(s).empty(), well) << faultOf(s);
    }
    s.elements = {element(1, 0.1119), element(8, 0.8881)};
    s.RO = 7874;
    EXPECT_NE(faultOf(s), "") << "kg/m3";
}

TEST(TaskLimits, AngularTablesBeginAboveTheGrid) {
    Task task = taskOf({{element(82)}, {element(6)}});
    auto lowest = [&](double EMI, double EM) {
        task.EMI = EMI, task.EM = EM, task.EMAGS = highestAngularEnergy(EM);
        setLowestAngularEnergies(task);
        return task.substances[0].EMIGS;
    };
    EXPECT_EQ(highestAngularEnergy(100), 50);
    EXPECT_EQ(highestAngularEnergy(20), 19);
    EXPECT_DOUBLE_EQ(lowest(0.005, 10), 0.015);
    EXPECT_DOUBLE_EQ(task.substances[1].EMIGS, 0.01);
    EXPECT_DOUBLE_EQ(lowest(0.1, 10), 0.125);
    EXPECT_NEAR(lowest(40, 100), 0.95 * 50, 1e-5);
    EXPECT_TRUE(faultOf(task).empty()) << faultOf(task);
    task.EMI = 45;
    EXPECT_FALSE(faultOf(task).empty());
}

} // namespace
