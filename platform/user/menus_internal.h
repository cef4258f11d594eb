#pragma once

#include "platform/base/handles.h"
#include "zylui/platform/user/user.h"

#include <string>
#include <vector>

namespace platform {

struct MenuItem {
    UINT type = 0; // MFT_SEPARATOR or MFT_RADIOCHECK
    UINT state = 0; // MF_DISABLED, MF_GRAYED, MF_CHECKED
    UINT command = 0;
    HMENU subMenu = nullptr;
    HBITMAP checkedMark = nullptr, uncheckedMark = nullptr;
    std::wstring text; // with "&" before its letter, and its shortcut behind a tab
};

// The record behind an HMENU.
struct Menu : HandleObject {
    std::vector<MenuItem> items;
    DWORD style = 0;
    ULONG_PTR data = 0;
};

} // namespace platform
