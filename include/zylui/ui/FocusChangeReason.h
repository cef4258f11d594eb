#pragma once

namespace zylui::ui {

// Why the keyboard focus moves.
enum FocusChangeReason : int {
    kFocusAdvance = 0, // Tab; taken only by nodes that want the focus from an advance
    kFocusMnemonic = 1,
    kFocusMouse = 2,
    kFocusRestored = 3, // given back, or handed over by the program
    kFocusFromChild = 4, // a parent takes what its child gives up
    kFocusLost = 5, // no one has it any more
};

} // namespace zylui::ui
