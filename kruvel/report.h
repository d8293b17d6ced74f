// What an experiment comes to, in words: on the drawing form and in the report file.
#pragma once
#include "kruvel/experiment.h"
#include <QString>

/// Area, standard error and relative error, or why there is no error yet.
QString resultText(const Experiment &experiment);

/// The experiment's block of the report file.
QString reportBlock(const Experiment &experiment, int number);
