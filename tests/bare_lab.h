// What a test needs of a lab whose particles meet no matter: constants with an energy grid from 0.001 to 100 MeV and,
// where asked, densities.
#pragma once
#include "physics/transport.h"
#include "platform/files/log.h"
#include <cmath>
#include <memory>

struct BareLab {
    explicit BareLab(std::initializer_list<double> densities = {})
        : constants(make(densities)) {}

    std::unique_ptr<Constants> constants;
    Matter matter{*constants};
    Random random;
    Log log;
    Transport t{matter, random, log};

private:
    static std::unique_ptr<Constants> make(std::initializer_list<double> densities) {
        auto constants = std::make_unique<Constants>();
        for (int i = 0; i < gridPoints; ++i)
            constants->TABE[0][i] = constants->TABP[0][i] = 0.001 * std::pow(1e5, i / 199.);
        constants->KCB = int(densities.size());
        std::copy(densities.begin(), densities.end(), constants->RO);
        return constants;
    }
};
