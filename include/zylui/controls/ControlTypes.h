#pragma once

#include "zylui/Types.h"

namespace zylui::controls {

// How a control is to be painted.
enum ControlState : ULong32 {
    kControlStateDown = 1,
    kControlStateRollover = 2,
    kControlStateDisabled = 4,
    kControlStateFocused = 8,
};

enum ControlAlignment : int {
    kAlignStart = 0, // left or top
    kAlignCenter = 1,
    kAlignEnd = 2, // right or bottom
};

enum ButtonValue : int {
    kButtonOff = 0,
    kButtonOn = 1,
};

enum RadioValue : int {
    kRadioOff = 0,
    kRadioOn = 1,
};

enum CheckboxValue : int {
    kCheckboxOff = 0,
    kCheckboxOn = 1,
    kCheckboxMixed = 2,
};

} // namespace zylui::controls
