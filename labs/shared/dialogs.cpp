#include "labs/shared/dialogs.h"

using namespace ui::control;

const std::vector<ui::Template> sharedDialogs = {
    {127,
     "The choice of the source spectrum",
     {{list(1077, 24, 4)},
      {text(1078, 30)},
      {text(1079, 30, "", 2)},
      {text(1080, 8), edit(1083, 8), list(1082, 9, 8)},
      {text(1084, 30)},
      {button(1, "OK"), button(2, "Cancel")}}},
    {153,
     "Select the type of angular distribution",
     {{list(1020, 32, 2)},
      {text(1014, 32)},
      {text(1015, 38, "", 3)},
      {text(1013, 5), edit(1019, 8), text(1016, 5), edit(1017, 8)},
      {text(1018, 32)},
      {button(1, "OK"), button(2, "Cancel")}}},
};
