// Direction and place at the end of a step in matter without a field. The path is curved: the particle stands nearer
// ahead than the path is long, and beside the old direction on the side to which it was turned.
#pragma once
#include "physics/charged_tables.h"
#include "physics/direction.h"

struct StepEnd {
    Direction direction;
    double X, Y, Z; // from the start of the step, in the unit of its length
};

/// Electrons and positrons. `start` and `end` are the places of the energies at both ends of the step of S g/cm2, CA is
/// the cosine of the deflection. The shortening is drawn from quantiles for this deflection, the displacement is half
/// the step times the deflection with a normal spread; both are corrected by the constants file.
StepEnd RTES(const ChargedTable &table, ChargedPoint start, ChargedPoint end, const Direction &w, double S, double CA,
             Random &random);

/// Protons of energy E: small angles, normal spread.
StepEnd RTESP(const ChargedTable &table, double E, const Direction &w, double S, double CA, Random &random);
