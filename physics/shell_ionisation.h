// Charged particles empty K and L shells of heavy atoms along their way; the vacancies send out X-rays.
#pragma once
#include "physics/charged_tables.h"
#include "physics/transport.h"

/// How a lab or its task treats one shell.
struct ShellOptions {
    bool on = true;
    int mode = 0; // 0 by chance; positive: every step gives its mean number of photons, as weight
};

/// What one step sends out. An energy is 0 where there is no photon; one record can stand for several.
struct ShellRays {
    double EKX = 0, QK = 0; // K X-ray and its weight
    double ELX = 0, QL = 0; // L X-ray and its weight
};

/// Ionisation of K shells, with the X-rays of both shells, and of L shells. `mean` ionisations are expected on the step
/// of t.particle, which can cost `available` MeV.
ShellRays IEK(Transport &t, const Medium &medium, int mode, double mean, double available);
ShellRays IEL(Transport &t, const Medium &medium, int mode, double mean, double available);

/// Tells the log, a few times a run, that more X-rays wait than the lab allows.
void warnOfShellStore(Transport &t, const char *routine, const char *shell);
