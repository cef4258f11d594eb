// The tool tip control: one text that its owner places, shows and hides.

#include "platform/gdi/drawing.h"
#include "platform/user/window_internal.h"

#include <algorithm>

namespace platform {
namespace {

SIZE GetMargin()
{
    return {ToPixels(7), ToPixels(4)};
}

struct ToolTip {
    std::wstring text;
    int widest = 0; // of a line; 0: as wide as the screen
    int room = 0; // on the screen for a line

    std::unique_ptr<Label> LayOut() const
    {
        auto label = MakeLabel(text);
        int const width = widest > 0 ? std::min(widest, room) : room;
        if (label->GetSize().cx > width)
            label->SetWidth(width);
        return label;
    }
};

void Fit(Window& window, ToolTip& tip)
{
    POINT pointer; // beside which it comes up, from somewhere else
    GetCursorPos(&pointer);
    auto const screen = GetSize(GetWorkArea(MakeRect(pointer, {1, 1})));
    auto const margin = GetMargin();
    tip.room = screen.cx - 2 * margin.cx;
    auto const text = tip.LayOut()->GetSize();
    SIZE const size = {text.cx + 2 * margin.cx, std::min(text.cy + 2 * margin.cy, screen.cy)};
    SetBounds(window, MakeRect(GetOrigin(window.bounds), size));
    Invalidate(window, GetClientArea(window), false);
}

bool SetText(Window& window, ToolTip& tip, TOOLINFOW const& info)
{
    // The last member came later; callers leave it out.
    if (info.cbSize != sizeof info && info.cbSize != offsetof(TOOLINFOW, lpReserved))
        return false;
    tip.text = info.lpszText;
    Fit(window, tip);
    return true;
}

void Paint(Window const& window, ToolTip const& tip)
{
    PAINTSTRUCT paint;
    auto const cairo = OpenCairo(BeginPaint(window.handle, &paint));
    auto const margin = GetMargin();
    auto const look = GetFrameLook(window.owner ? *window.owner : window);
    FillPaper(cairo.get(), GetClientArea(window), look);
    tip.LayOut()->Draw(cairo.get(), {margin.cx, margin.cy}, look.text);
    EndPaint(window.handle, &paint);
}

} // namespace

LRESULT ToolTipProcedure(HWND handle, UINT message, WPARAM wParam, LPARAM lParam)
{
    auto const window = FindWindow(handle);
    if (message == WM_NCCREATE) {
        window->control = std::make_shared<ToolTip>();
        window->exStyle |= WS_EX_NOACTIVATE | WS_EX_LAYERED | WS_EX_TRANSPARENT;
        return TRUE;
    }
    auto const tip = std::static_pointer_cast<ToolTip>(window->control);
    switch (message) {
    case TTM_ADDTOOLW:
    case TTM_UPDATETIPTEXTW:
        return SetText(*window, *tip, *reinterpret_cast<TOOLINFOW const*>(lParam));
    case TTM_SETMAXTIPWIDTH:
        tip->widest = static_cast<int>(lParam);
        Fit(*window, *tip);
        return TRUE;
    case TTM_TRACKPOSITION:
        SetBounds(*window,
            MakeRect({GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)}, GetSize(window->bounds)));
        return TRUE;
    case TTM_TRACKACTIVATE:
        ShowWindow(handle, wParam ? SW_SHOWNA : SW_HIDE);
        return TRUE;
    case WM_PAINT:
        Paint(*window, *tip);
        return 0;
    default:
        return DefWindowProcW(handle, message, wParam, lParam);
    }
}

} // namespace platform
