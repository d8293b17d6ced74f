#include "labs/protect/solver.h"
#include "platform/files/stop.h"
#include "shell/numerics/interpolation.h"
#include <cmath>

/// Thickness that attenuates by a further `factor` from each point on; the last points take the layer before them.
static std::vector<double> layers(const Nomogram &n, double factor) {
    std::vector<double> result;
    for (std::size_t m = 0; m < n.X.size(); ++m) {
        auto behind = LINTX(n.lnk[m] + std::log(factor), n.lnk, n.X);
        result.push_back(behind ? *behind - n.X[m] : m ? result.back() : 0);
    }
    return result;
}

Nomogram::Nomogram(const NomogramRules &rules, const std::vector<double> &thickness, const std::vector<double> &values,
                   std::function<double(double)> beam)
    : rules(rules)
    , beam(std::move(beam)) {
    for (std::size_t m = 0; m < values.size() && values[m] > 0 && std::isfinite(values[m]); ++m) {
        X.push_back(thickness[m]);
        K.push_back(values[m]);
        k.push_back(values[m] / values[0]);
        lnK.push_back(std::log(K[m]));
        lnk.push_back(std::log(k[m]));
    }
    if (X.size() < 3) throw LabStop("Номограмма защиты содержит меньше трёх точек");
    D2 = layers(*this, 2), D10 = layers(*this, 10);
    Kmin = K.front();
    Kmax = std::min(std::max(rules.leastKmax, K.back() / 10), K.back());
    kmax = Kmax / Kmin;
}

std::optional<double> Nomogram::thickness(double wanted) const {
    if (extended(wanted)) {
        auto d = LINTX(std::log(Kmax), lnK, X), layer = tenthLayer(kmax);
        if (!d || !layer) return {};
        return *d + *layer * std::log10(wanted / Kmax);
    }
    if (!beam) return LINTX(std::log(wanted), lnK, X);
    double thin = 0, thick = X.back();
    while (beam(thick) < wanted) thin = thick, thick *= 2;
    for (int step = 0; step < 40; ++step) {
        double d = (thin + thick) / 2;
        (beam(d) < wanted ? thin : thick) = d;
    }
    return thick;
}

std::optional<double> Nomogram::tenthLayer(double at) const {
    auto layer = LINTX(std::log(at), lnk, D10);
    return layer && *layer > 0 ? layer : std::nullopt;
}

Pass need(const Nomogram &n, const ShieldTask &t, double R) {
    double AK = n.rules.C * t.PP * t.Tp * t.W / (R * R * t.DMD);
    return {R, AK, AK / n.Kmin};
}

std::vector<Pass> solveShield(const Nomogram &n, const ShieldTask &task) {
    constexpr std::size_t most = 50;
    std::vector<Pass> passes;
    Pass pass = need(n, task, task.R0);
    if (pass.AK <= n.Kmin) return {};
    // The pass is made at the distance that belongs to the thickness `tried`. The thicker the shield that was tried,
    // the less is needed: the answer lies between the two.
    double tried = 0, least = 0, enough = HUGE_VAL;
    while (passes.size() < most) {
        const bool needless = pass.AK <= n.Kmin; // at this distance; the thickness that led to it stays
        pass.extended = n.extended(pass.AK);
        if (!needless) pass.d = n.thickness(pass.AK);
        pass.table = !pass.extended && pass.d > n.X.back() ? n.X.back() : 0;
        passes.push_back(pass);
        if (needless || !task.grows || !pass.d || *pass.d <= 0) break;
        const double d = *pass.d, behind = task.R0 + d / 1000;
        if (std::abs(tried - d) <= 0.05 * d && std::abs(behind / pass.R - 1) <= 0.005) break;
        (d > tried ? least : enough) = tried;
        // Close to the source the passes would swing from far too much to far too little.
        tried = std::abs(d - tried) < (enough - least) / 2 ? d : (least + enough) / 2;
        pass = need(n, task, task.R0 + tried / 1000);
        pass.d = tried;
    }
    return passes;
}
