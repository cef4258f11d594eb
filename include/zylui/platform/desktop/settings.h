#pragma once

#include "zylui/platform/base/types.h"

#include <deque>
#include <map>
#include <string>
#include <vector>

namespace platform {

// What the user does in a chooser window that is never shown.
struct DialogAnswer {
    bool accepted = true;
    std::vector<std::wstring> paths;
    DWORD filter = 1; // counted from 1
    COLORREF colour = 0;
};

// What the system says of itself. Only tests change it, and the program its scale and punctuation.
struct SystemSettings {
    DWORD majorVersion = 10;
    DWORD minorVersion = 0;

    // Bytes by key below HKEY_CURRENT_USER and value name, both joined with a backslash.
    std::map<std::wstring, std::vector<BYTE>> registry;

    bool taskBarShown = true;
    bool remoteSession = false;
    bool buttonsSwapped = false;
    bool keyboardCues = false;
    bool fontsSmoothed = true;
    bool subpixelFonts = false;
    UINT wheelScrollLines = 3;
    double interfaceScale = 1; // pixels for each unit of what the layer draws itself
    wchar_t decimalPoint = L'.'; // in numbers that the program reads

    HICON fileIcon = nullptr; // the next one of a path, if not our own
    std::deque<DialogAnswer> dialogAnswers; // the next one first; none: the window opens
};

inline SystemSettings& GetSystemSettings()
{
    static SystemSettings settings;
    return settings;
}

void SetDecimalPoint(wchar_t point);

} // namespace platform
