// Parts of the windows of DEMO, BF and ALBEDO: the heading that tells what they calculate, the paper of their results.
#pragma once
#include "platform/files/log.h"
#include "labs/shared/number_fields.h"
#include "platform/graphics.h"
#include "platform/text.h"
#include "shell/texts.h"
#include "shell/track_frame.h"
#include "shell/window.h"
#include "sources/beam.h"

/// What stands in the heading from the start; rows are text lines.
struct HeadingLabel {
    int colour, x, row;
    const char *text;
};
void headingLabels(const LabWindow &window, std::initializer_list<HeadingLabel> labels);

/// A cleared field of the lab window, from column `from` to `to` in pixels, that is filled from left to right:
///
///     PanelLine(w.window, {121, 15}, 350, 678, 0)("Eo (МэВ) = ", source.E0);
class PanelLine {
public:
    struct Colours {
        int label, value;
    };
    PanelLine(const LabWindow &window, Colours colours, int from, int to, int row, int lower = 0)
        : colours(colours) {
        int y = row * window.ngyt + lower;
        ui::setColourRgb(window.BK_RGB);
        ui::rectangle(true, from, y, to, y + window.ngyt - 1);
        ui::moveTo(from, y);
    }
    PanelLine &operator()(int colour, const std::string &text) {
        ui::setColour(colour);
        ui::outText(text);
        return *this;
    }
    PanelLine &operator()(const std::string &name, double number) {
        (*this)(colours.label, name);
        return (*this)(colours.value, fieldText(number, 9) + "  ");
    }

    const Colours colours;
};

/// The source's energy or voltage, behind the name of its spectrum.
void writeEnergy(PanelLine &line, const BeamSource &source);
/// Its directions; `collimator` stands before the angle of a cone.
void writeAngles(PanelLine &&line, const BeamSource &source, const char *collimator);

/// While the constants of a source energy are read.
void askToWait(const LabWindow &window, int colour);

/// Where the results are: under the status line, so that the question at a run's end does not cover it. Before it, in
/// red, what is wrong with them.
void tellResults(LabWindow window, int colour, const std::string &text, const Log &log, const std::string &wrong = "");

/// Empty white paper in a raised frame.
void clearPaper(const Corners &panel);
