// What the results of a run are normalised to, in the words of each of its files.
#pragma once
#include "labs/phantom/source/source.h"

enum class NormNote { report, layer, recorded, screen };

/// A text that names a dose per particle; for a radionuclide it is one per decay.
std::string perHistory(const PhantomSource &source, std::string text);

void writeNorm(Log &log, const PhantomSource &source, NormNote where);
