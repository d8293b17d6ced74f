// The records of a source block with a built-in spectrum: bremsstrahlung of an accelerator, or an X-ray tube.
#pragma once
#include "sources/beam.h"
#include "sources/emitter.h"

/// How a lab's task files write of it.
struct TubeWords {
    int bremsstrahlung;  // its number in the file; the X-ray tube has the next one
    const char *integer; // what stands before the integer part of the energy
    const char *unknown; // what another number is wrong for
    const char *cone;    // what stands before the cone's half-angle
};

/// Reads all but the spectrum, which loadSpectrum has. The emitter's point stays in the unit of the file.
BeamSource readTube(CheckedRecords &block, const TubeWords &words, Emitter &emitter);
