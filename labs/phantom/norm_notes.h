// What the results of a run are normalised to, in the words of each of its files.
#pragma once
#include "labs/phantom/source.h"

enum class NormNote { report, layer, recorded, screen };

void writeNorm(Log &log, const PhantomSource &source, NormNote where);
