#pragma once

#include "platform/base/types.h"

#include <functional>

constexpr DWORD EVENT_OBJECT_CREATE = 0x8000;
constexpr DWORD EVENT_OBJECT_CONTENTSCROLLED = 0x8015;

constexpr LONG OBJID_WINDOW = 0;
constexpr LONG OBJID_CLIENT = -4;
constexpr LONG CHILDID_SELF = 0;

void NotifyWinEvent(DWORD event, HWND window, LONG object, LONG child);

namespace platform {

using WinEventListener = std::function<void(DWORD event, HWND window, LONG object, LONG child)>;

// The one who hears of NotifyWinEvent, if any.
void SetWinEventListener(WinEventListener listener);

} // namespace platform
