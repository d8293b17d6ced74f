#pragma once
#include "platform/template.h"

/// Templates of the dialogs that several labs show.
extern const std::vector<ui::Template> sharedDialogs;
