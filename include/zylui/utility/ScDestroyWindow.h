#pragma once

#include "zylui/drawbot/GdiOwners.h"

namespace zylui::utility {

// Owns a window of the system.
class ScDestroyWindow : public drawbot::ScOwnedHandle<HWND, DestroyWindow> {
public:
    using ScOwnedHandle::ScOwnedHandle;

    void Set(HWND window) { Reset(window); }
};

} // namespace zylui::utility
