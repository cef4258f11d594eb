#pragma once

#include "zylui/platform/platform.h"
#include "zylui/ui/MultiTouchEvent.h"

#include <memory>

namespace zylui::ui {

// Carries touches that arrived on another thread to their window. The message names the event by a
// number only, since any program can post one.
constexpr UINT kTouchEventMessage = 0x9000;

void PostTouchEvent(HWND window, MultiTouchEvent const& event);
std::unique_ptr<MultiTouchEvent> PopPostedTouchEvent(HWND window, WPARAM token); // null: not ours
void DiscardPostedTouchEvents(HWND window);

} // namespace zylui::ui
