#pragma once

#include "zylui/platform/user/user.h"

#include <functional>

namespace platform {

class FileRequest;

struct ColourRequest {
    HWND owner = nullptr;
    COLORREF colour = 0; // from before, and then the chosen one
    COLORREF* kept = nullptr; // 16 that people keep. Black: the place is free
    std::function<void(HWND)> opened; // not shown yet
};

// The windows in which people choose files and colours. The layer has no controls, so it asks the
// program above it. False: people gave up.
struct SystemDialogs {
    bool (*chooseFile)(FileRequest& request) = nullptr;
    bool (*chooseColour)(ColourRequest& request) = nullptr;
};
void SetSystemDialogs(SystemDialogs const& dialogs);
SystemDialogs const& GetSystemDialogs();

} // namespace platform
