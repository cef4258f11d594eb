#pragma once

// The record behind an HWND and the few operations that the sources of this room share. All of it
// belongs to the interface thread.

#include "platform/base/handles.h"
#include "platform/desktop/desktop.h"
#include "platform/user/user.h"

#include <cairo.h>

#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

namespace platform {

struct WindowClass {
    std::wstring name;
    UINT style = 0;
    WNDPROC procedure = nullptr;
    HCURSOR cursor = nullptr;
    HBRUSH background = nullptr;
};

struct DeleteRegion {
    void operator()(cairo_region_t* region) const { cairo_region_destroy(region); }
};
using Region = std::unique_ptr<cairo_region_t, DeleteRegion>;

struct DeleteSurface {
    void operator()(cairo_surface_t* surface) const { cairo_surface_destroy(surface); }
};

// The pixels of a top-level window, frame included. All its children draw into them.
struct Picture {
    Desktop::Surface surface = 0;
    std::unique_ptr<cairo_surface_t, DeleteSurface> pixels;
    Region changed; // not yet presented
    bool frameChanged = true;
};

// A window lives in the handle table and in its parent's list until it is destroyed. Whoever sends
// it a message holds it by shared pointer, so it may be destroyed inside its own message.
struct Window : HandleObject, std::enable_shared_from_this<Window> {
    HWND handle = nullptr;
    WindowClass* type = nullptr;
    WNDPROC procedure = nullptr;
    DWORD style = 0;
    DWORD exStyle = 0;
    std::wstring text;

    Window* parent = nullptr; // the root for a top-level window; null once destroyed
    Window* owner = nullptr;
    std::vector<Window*> children; // topmost first

    RECT bounds = {}; // with its frame, in the parent's client coordinates
    RECT client = {}; // seen from the upper left corner of the bounds
    RECT restored = {}; // the bounds to go back to from maximised

    Region update; // to be painted, in client coordinates
    bool erase = false; // its background first
    std::unique_ptr<Picture> picture; // of a top-level window that was shown

    std::vector<std::pair<std::wstring, HANDLE>> properties;
    std::shared_ptr<void> control; // what a built-in control keeps about itself

    bool Is(DWORD styleBits) const { return (style & styleBits) == styleBits; }
};

// windows.cpp

inline std::shared_ptr<Window> FindWindow(HWND handle)
{
    return Find<Window>(handle);
}
inline HWND GetHandle(Window const* window)
{
    return window ? window->handle : nullptr;
}

// The invisible parent of all top-level windows; its client coordinates are the screen's.
Window& GetRoot();
bool IsTopLevel(Window const& window);
// The top-level window that holds this one, or is it.
Window& GetTopLevel(Window& window);
Window* GetTopLevel(Desktop::Surface surface);
bool IsInside(Window const& window, Window const& ancestor); // or the same
bool IsShown(Window const& window); // with all its parents
POINT GetClientOrigin(Window const& window); // on the screen
// Places and sizes a window as the user or the desktop wishes, with WM_SIZE where due.
void SetBounds(Window& window, RECT const& bounds);

// queue.cpp

LRESULT Send(Window& window, UINT message, WPARAM wParam, LPARAM lParam);
// Puts an event behind the waiting input, as if the user had made it.
void PushInput(Desktop::Event const& event);

// The inner loop of menus, drags and choosers. Every message is first offered to the function,
// which says whether the loop goes on, goes on and the message was its own, or ends. All others are
// dispatched as ever. WM_QUIT ends the loop too and is posted again; the answer is then false.
enum class LoopStep { Dispatch, Taken, End };
bool RunLoop(std::function<LoopStep(MSG const&)> const& step);

// activation.cpp

enum class ActivatedBy { Code, Click };
void Activate(Window* window, ActivatedBy by);
bool MayBeActivated(Window const& window); // by being shown, placed or clicked

// paint.cpp

void Invalidate(Window& window, RECT const* clientRect, bool erase);
void InvalidateFrame(Window& window); // drawn again before the next presenting
void Present(); // everything that changed goes to the desktop

// frame.cpp: what lies around the client area of a top-level window

struct FrameSizes {
    int left, top, right, bottom;
};
FrameSizes GetFrameSizes(DWORD style, DWORD exStyle);
int HitTestFrame(Window const& window, POINT screen); // the default answer to WM_NCHITTEST
void DrawFrame(Window const& window, cairo_t* cairo); // in window coordinates
// A press of the left button over the frame: drags and boxes run their loop in here. Other pointer
// events over the frame do nothing.
void PressFrame(Window& window, int hitCode, POINT screen, bool doubleClick);
HCURSOR GetFrameCursor(int hitCode); // null: the arrow

} // namespace platform
