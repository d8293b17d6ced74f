// The texts above the results: what is calculated, parameter by parameter as it becomes known.
#pragma once

struct Bf;

enum class Parameter {
    source,
    angles,
    barrier,
    substances,
    freePath,
    thickness,
    layers,
    Rmax,
    Rdet,
    accuracy,
    progress
};

void headingLabels(const Bf &lab);
/// Writes a parameter anew.
void FN_WRT(const Bf &lab, Parameter parameter);
/// The number of histories.
void FN_WNIST(const Bf &lab, long long NIST);
