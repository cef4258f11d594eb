// The frame of a top-level window with a caption: how large it is, how it looks and what it does
// when it is pressed.

#include "platform/gdi/drawing.h"
#include "platform/user/window_internal.h"
#include "zylui/platform/desktop/settings.h"
#include "zylui/platform/kernel/kernel.h"

#include <algorithm>
#include <array>

namespace platform {
namespace {

// In units of the interface
constexpr int kTitleHeight = 30;
constexpr int kBorder = 8;
constexpr int kTopGrip = 5; // of the title bar, to size a window by
constexpr int kCorner = 20; // along an edge
constexpr int kBoxWidth = 44;
constexpr int kTextInset = 9; // beside the border, as that of the first menu
constexpr int kSignSize = 10;

constexpr Colour kHotCloseBox = 0xD9382E;
constexpr Colour kPressedCloseBox = 0xB92B22;

struct Box {
    int hitCode;
    RECT place;
};

int GetEdge(Window const& window) // the line around the frame
{
    return window.Is(WS_MAXIMIZE) ? 0 : GetLineWidth();
}

// From the right. A window without one of them has an empty place for it. In a narrow one, such as
// a palette, they leave half of the title to move it by.
std::array<Box, 3> GetBoxes(Window const& window)
{
    std::array<Box, 3> boxes = {{{HTCLOSE, {}}, {HTMAXBUTTON, {}}, {HTMINBUTTON, {}}}};
    constexpr DWORD kStyles[] = {WS_SYSMENU, WS_MAXIMIZEBOX, WS_MINIMIZEBOX};
    auto const count = std::count_if(
        std::begin(kStyles), std::end(kStyles), [&](DWORD style) { return window.Is(style); });
    int right = GetWidth(window.bounds) - GetEdge(window);
    int const width = std::min(ToPixels(kBoxWidth), right / 2 / std::max(int(count), 1));
    for (std::size_t i = 0; i < boxes.size(); ++i) {
        if (!window.Is(kStyles[i]))
            continue;
        boxes[i].place = {right - width, GetEdge(window), right, ToPixels(kTitleHeight)};
        right -= width;
    }
    return boxes;
}

// The box under the pointer, if any.
struct {
    HWND window = nullptr;
    int hitCode = 0;
    bool pressed = false;
} hot;

void SetHot(Window* window, int hitCode, bool pressed)
{
    bool const isBox = hitCode == HTCLOSE || hitCode == HTMAXBUTTON || hitCode == HTMINBUTTON;
    auto* const handle = isBox ? GetHandle(window) : nullptr;
    if (!isBox)
        hitCode = 0;
    if (hot.window == handle && hot.hitCode == hitCode && hot.pressed == pressed)
        return;
    auto const before = FindWindow(hot.window);
    hot = {handle, hitCode, pressed};
    if (before)
        InvalidateFrame(*before);
    if (handle)
        InvalidateFrame(*window);
}

// In lines of whole pixels
void DrawSign(cairo_t* cairo, Window const& window, Box const& box)
{
    int const size = ToPixels(kSignSize);
    int const line = GetLineWidth();
    int const length = size - line; // from the middle of one line to that of the last
    int const gap = 2 * line; // between two windows
    double const left = (box.place.left + box.place.right - size) / 2 + line / 2.0;
    double const top = (box.place.top + box.place.bottom - size) / 2 + line / 2.0;
    cairo_set_line_width(cairo, line);
    switch (box.hitCode) {
    case HTCLOSE:
        cairo_move_to(cairo, left, top);
        cairo_line_to(cairo, left + length, top + length);
        cairo_move_to(cairo, left + length, top);
        cairo_line_to(cairo, left, top + length);
        break;
    case HTMINBUTTON:
        cairo_move_to(cairo, left - line / 2.0, top + size / 2);
        cairo_line_to(cairo, left + length + line / 2.0, top + size / 2);
        break;
    case HTMAXBUTTON:
        if (!window.Is(WS_MAXIMIZE)) {
            cairo_rectangle(cairo, left, top, length, length);
            break;
        }
        cairo_rectangle(cairo, left, top + gap, length - gap, length - gap);
        cairo_move_to(cairo, left + gap, top + gap);
        cairo_line_to(cairo, left + gap, top);
        cairo_line_to(cairo, left + length, top);
        cairo_line_to(cairo, left + length, top + length - gap);
        cairo_line_to(cairo, left + length - gap, top + length - gap);
        break;
    }
    cairo_stroke(cairo);
}

void DrawTitle(cairo_t* cairo, std::wstring const& text, RECT const& place, Colour const& colour)
{
    if (IsEmpty(place))
        return;
    auto const label = MakeLabel(text);
    label->Shorten(GetWidth(place));
    auto const height = label->GetSize().cy;
    label->Draw(cairo, {place.left, place.top + (GetHeight(place) - height) / 2}, colour);
}

// Lets every window paint that has to. While the pointer keeps moving nothing else would ask for
// it.
void PaintAll()
{
    auto const paint = [](HWND window, LPARAM) -> BOOL {
        UpdateWindow(window);
        return TRUE;
    };
    EnumThreadWindows(GetCurrentThreadId(), paint, 0);
}

// Where a drag wants the window to be
struct DragStep {
    RECT bounds;
    bool comesLoose = false; // it was maximised until now
};

// `getStep` is asked for each distance of the pointer from where it started. Escape puts the window
// back. The desktop does it where it can, since not every one lets windows say where they stand,
// unless the program corrects what people want: `isCorrected` is asked once, with the first
// distance.
template <class IsCorrected, class GetStep>
void Drag(Window& window, int hitCode, POINT start, IsCorrected const& isCorrected,
    GetStep const& getStep)
{
    WINDOWPLACEMENT before = {sizeof(WINDOWPLACEMENT), 0, 0, {}, {}, {}};
    GetWindowPlacement(window.handle, &before);
    bool moving = false, isLeftToDesktop = false;
    FollowPointer(window, [&](MSG const& message) {
        bool const isMove = message.message == WM_MOUSEMOVE && !isLeftToDesktop;
        POINT const distance = message.pt - start;
        if (isMove && (moving || !AreSame(message.pt, start))) {
            bool const isFirst = !std::exchange(moving, true);
            if (isFirst)
                Send(window, WM_ENTERSIZEMOVE, 0, 0);
            bool const isUpToProgram = !isFirst || isCorrected(distance);
            DragStep const step = getStep(distance);
            if (step.comesLoose)
                SetBounds(window, step.bounds);
            isLeftToDesktop = !isUpToProgram && GetCapture() == window.handle && window.surface
                && Desktop::Get().LetDrag(
                    window.surface, hitCode, step.comesLoose ? message.pt : start);
            if (!isLeftToDesktop)
                SetBounds(window, step.bounds);
            PaintAll();
        } else if (message.message == WM_KEYDOWN && message.wParam == VK_ESCAPE) {
            SetWindowPlacement(window.handle, &before);
            ReleaseCapture();
        } else if (message.message == WM_LBUTTONUP) {
            ReleaseCapture();
        } else if (message.message == WM_KEYDOWN && isLeftToDesktop) {
            // The button came up over other programs, of which X tells nobody here under Wayland.
            ReleaseCapture();
            return false;
        }
        return IsInput(message);
    });
    if (moving && window.handle)
        Send(window, WM_EXITSIZEMOVE, 0, 0);
}

// A maximised window comes loose under the pointer, which keeps its share of the title bar.
RECT RestoreUnderPointer(Window& window, POINT pointer)
{
    auto const before = window.bounds;
    ShowWindow(window.handle, SW_RESTORE);
    auto const size = GetSize(window.bounds);
    auto const inside = (pointer.x - before.left) * size.cx / GetWidth(before);
    return MakeRect({pointer.x - inside, before.top}, size);
}

void DragTitle(Window& window, POINT start)
{
    auto before = window.bounds;
    auto const isCorrected = [](POINT) { return false; };
    Drag(window, HTCAPTION, start, isCorrected, [&](POINT distance) {
        bool const comesLoose = window.Is(WS_MAXIMIZE);
        if (comesLoose)
            before = RestoreUnderPointer(window, start);
        return DragStep{before + distance, comesLoose};
    });
}

void DragBorder(Window& window, POINT start, int hitCode)
{
    int const edge = hitCode - HTLEFT + WMSZ_LEFT;
    auto const isOne = [=](int a, int b, int c) { return edge == a || edge == b || edge == c; };
    bool const left = isOne(WMSZ_LEFT, WMSZ_TOPLEFT, WMSZ_BOTTOMLEFT);
    bool const right = isOne(WMSZ_RIGHT, WMSZ_TOPRIGHT, WMSZ_BOTTOMRIGHT);
    bool const top = isOne(WMSZ_TOP, WMSZ_TOPLEFT, WMSZ_TOPRIGHT);
    bool const bottom = isOne(WMSZ_BOTTOM, WMSZ_BOTTOMLEFT, WMSZ_BOTTOMRIGHT);

    auto const before = window.bounds;
    auto const limits = GetLimits(window);
    auto const limit = [](int size, int smallest, int largest) {
        return std::max(std::min(size, largest), smallest);
    };
    auto const getWanted = [&](POINT distance) {
        auto bounds = before;
        int const width = limit(GetWidth(before) + (left ? -distance.x : distance.x),
            limits.ptMinTrackSize.x, limits.ptMaxTrackSize.x);
        int const height = limit(GetHeight(before) + (top ? -distance.y : distance.y),
            limits.ptMinTrackSize.y, limits.ptMaxTrackSize.y);
        if (left)
            bounds.left = bounds.right - width;
        if (right)
            bounds.right = bounds.left + width;
        if (top)
            bounds.top = bounds.bottom - height;
        if (bottom)
            bounds.bottom = bounds.top + height;
        return bounds;
    };
    auto const correct = [&](RECT bounds) {
        Send(window, WM_SIZING, static_cast<WPARAM>(edge), reinterpret_cast<LPARAM>(&bounds));
        return bounds;
    };
    // Who wants a smallest or a largest size corrects nothing before people come to it, and who
    // wants even ones only each other size.
    auto const isCorrected = [&](POINT first) {
        constexpr int kFar = 1 << 20;
        POINT const distances[] = {{-kFar, -kFar}, {kFar, kFar}, first, first + POINT{1, 1}};
        return std::any_of(std::begin(distances), std::end(distances), [&](POINT distance) {
            auto const wanted = getWanted(distance);
            return !AreSame(correct(wanted), wanted);
        });
    };
    Drag(window, hitCode, start, isCorrected,
        [&](POINT distance) { return DragStep{correct(getWanted(distance))}; });
}

int GetCommand(Window const& window, int hitCode)
{
    if (hitCode == HTMINBUTTON)
        return SC_MINIMIZE;
    if (hitCode == HTCLOSE)
        return SC_CLOSE;
    return window.Is(WS_MAXIMIZE) ? SC_RESTORE : SC_MAXIMIZE;
}

void PressBox(Window& window, int hitCode)
{
    bool pressed = false;
    SetHot(&window, hitCode, /*pressed=*/true);
    FollowPointer(window, [&](MSG const& message) {
        if (!IsInput(message))
            return false;
        bool const isOver = HitTestFrame(window, message.pt) == hitCode;
        SetHot(&window, isOver ? hitCode : 0, isOver);
        if (message.message == WM_LBUTTONUP) {
            pressed = isOver;
            ReleaseCapture();
        }
        return true;
    });
    SetHot(nullptr, 0, /*pressed=*/false);
    if (pressed && window.handle)
        Send(window, WM_SYSCOMMAND, static_cast<WPARAM>(GetCommand(window, hitCode)), 0);
}

} // namespace

FrameSizes GetFrameSizes(Window const& window)
{
    if (!window.Is(WS_CAPTION) || !IsTopLevel(window))
        return {0, 0, 0, 0};
    bool const isSizable = window.Is(WS_THICKFRAME) && !window.Is(WS_MAXIMIZE);
    int const border = isSizable ? ToPixels(kBorder) : GetEdge(window);
    return {border, ToPixels(kTitleHeight) + GetBarHeight(window), border, border};
}

FrameLook GetFrameLook(Window const& window)
{
    bool const dark = window.darkFrame;
    return {
        dark, window.frameColour.value_or(dark ? 0x24272B : 0xF3F5F8), dark ? 0xEDF0F3 : 0x1B2026};
}

int HitTestFrame(Window const& window, POINT screen)
{
    auto const point = screen - GetClientOrigin(window) + GetOrigin(window.client);
    auto const size = GetSize(window.bounds);
    if (Contains(window.client, point) || !window.Is(WS_CAPTION) || !IsTopLevel(window))
        return HTCLIENT;

    int const border = ToPixels(kBorder);
    int const corner = ToPixels(kCorner);
    bool const isOnEdge = point.x < border || point.x >= size.cx - border
        || point.y < ToPixels(kTopGrip) || point.y >= size.cy - border;
    if (isOnEdge && window.Is(WS_THICKFRAME) && !window.Is(WS_MAXIMIZE)) {
        constexpr int kCodes[3][3] = {{HTTOPLEFT, HTTOP, HTTOPRIGHT}, {HTLEFT, HTCAPTION, HTRIGHT},
            {HTBOTTOMLEFT, HTBOTTOM, HTBOTTOMRIGHT}};
        int const column = point.x < corner ? 0 : point.x < size.cx - corner ? 1 : 2;
        int const row = point.y < corner ? 0 : point.y < size.cy - corner ? 1 : 2;
        return kCodes[row][column];
    }
    for (auto const& box : GetBoxes(window))
        if (Contains(box.place, point))
            return box.hitCode;
    if (point.y < ToPixels(kTitleHeight))
        return HTCAPTION;
    bool const isAboveClient = point.x >= window.client.left && point.x < window.client.right;
    return point.y < window.client.top && isAboveClient ? HTMENU : HTBORDER;
}

void DrawFrame(Window const& window, cairo_t* cairo)
{
    auto const size = GetSize(window.bounds);
    bool const isActive = IsHighlighted(window);
    auto const look = GetFrameLook(window);
    auto const text = look.GetShade(isActive ? 1 : 0.65);

    int const edge = GetEdge(window);
    FillRect(cairo, {0, 0, size.cx, size.cy}, look.GetShade(isActive ? 0.35 : 0.2));
    FillRect(cairo, {edge, edge, size.cx - edge, size.cy - edge}, look.ground);

    int right = size.cx - ToPixels(kBorder);
    for (auto const& box : GetBoxes(window)) {
        if (IsEmpty(box.place))
            continue;
        right = box.place.left;
        bool const isHot = hot.window == window.handle && hot.hitCode == box.hitCode;
        bool const isHotCloseBox = isHot && box.hitCode == HTCLOSE;
        if (isHotCloseBox)
            FillRect(cairo, box.place, hot.pressed ? kPressedCloseBox : kHotCloseBox);
        else if (isHot)
            FillRect(cairo, box.place, look.GetShade(hot.pressed ? 0.18 : 0.1));
        SetColour(cairo, isHotCloseBox ? Colour(0xFFFFFF) : isHot ? look.text : text);
        DrawSign(cairo, window, box);
    }
    int const inset = ToPixels(kTextInset) + (window.Is(WS_MAXIMIZE) ? 0 : ToPixels(kBorder));
    DrawTitle(cairo, window.text, {inset, 1, right - inset, ToPixels(kTitleHeight)}, text);
    DrawBar(window, cairo);
}

void HoverFrame(Window* window, int hitCode)
{
    SetHot(window, hitCode, /*pressed=*/false);
}

void PressFrame(Window& window, int hitCode, POINT screen, bool doubleClick)
{
    if (!GetButtons())
        return; // people have let go over a message that came up as they pressed
    if (hitCode == HTCLOSE || hitCode == HTMAXBUTTON || hitCode == HTMINBUTTON)
        PressBox(window, hitCode);
    else if (hitCode == HTCAPTION && doubleClick && window.Is(WS_MAXIMIZEBOX))
        Send(window, WM_SYSCOMMAND, static_cast<WPARAM>(GetCommand(window, HTMAXBUTTON)), 0);
    else if (hitCode == HTCAPTION)
        DragTitle(window, screen);
    else if (hitCode == HTMENU)
        PressBar(window, screen);
    else if (hitCode >= HTLEFT && hitCode <= HTBOTTOMRIGHT)
        DragBorder(window, screen, hitCode);
}

// What is in a window keeps its size while the frame around it changes. Some of that is drawn here,
// too, such as the lines of an open menu.
void SetInterfaceScale(double scale)
{
    double& interfaceScale = GetSystemSettings().interfaceScale;
    double const before = interfaceScale;
    if (before == scale)
        return;
    for (auto const& window : Hold(GetRoot().children)) {
        if (!window->handle)
            continue; // another one took it away
        interfaceScale = before;
        FrameSizes const old = GetFrameSizes(*window);
        interfaceScale = scale;
        FrameSizes const frame = GetFrameSizes(*window);
        RECT bounds = window->bounds;
        if (!window->Is(WS_MAXIMIZE)) {
            bounds.right += frame.left + frame.right - old.left - old.right;
            bounds.bottom += frame.top + frame.bottom - old.top - old.bottom;
        }
        SetBounds(*window, bounds);
        InvalidateFrame(*window);
        Invalidate(*window, GetClientArea(*window), /*erase=*/false);
    }
    interfaceScale = scale;
}

} // namespace platform

HRESULT DwmSetWindowAttribute(HWND handle, DWORD attribute, void const* value, DWORD size)
{
    auto const window = platform::FindWindow(handle);
    if (!window || !value || size != sizeof(DWORD)) // as large as a BOOL
        return E_INVALIDARG;
    auto const set = [&](auto& member, auto content) {
        if (std::exchange(member, content) != content)
            InvalidateFrame(*window);
        return S_OK;
    };
    if (attribute == DWMWA_USE_IMMERSIVE_DARK_MODE)
        return set(window->darkFrame, *static_cast<BOOL const*>(value) != FALSE);
    if (attribute == DWMWA_CAPTION_COLOR) {
        auto const colour = *static_cast<COLORREF const*>(value);
        return set(window->frameColour,
            colour == DWMWA_COLOR_DEFAULT ? std::nullopt : std::optional(platform::ToRgb(colour)));
    }
    return E_INVALIDARG;
}
