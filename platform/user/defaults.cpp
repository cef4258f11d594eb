// What happens to a message that a window leaves alone.

#include "platform/gdi/drawing.h"
#include "platform/user/window_internal.h"

namespace platform {
namespace {

LRESULT AskParent(Window const& window, UINT message, WPARAM wParam, LPARAM lParam)
{
    bool const hasParent = window.Is(WS_CHILD) && !IsTopLevel(window);
    return hasParent ? Send(*window.parent, message, wParam, lParam) : 0;
}

LPCWSTR GetFrameCursor(int hitCode)
{
    switch (hitCode) {
    case HTLEFT:
    case HTRIGHT:
        return IDC_SIZEWE;
    case HTTOP:
    case HTBOTTOM:
        return IDC_SIZENS;
    case HTTOPLEFT:
    case HTBOTTOMRIGHT:
        return IDC_SIZENWSE;
    case HTTOPRIGHT:
    case HTBOTTOMLEFT:
        return IDC_SIZENESW;
    default:
        return IDC_ARROW;
    }
}

// The window under the pointer is the first parameter: its parents are asked before it.
BOOL ChooseCursor(Window const& window, WPARAM under, LPARAM hitAndMessage)
{
    if (AskParent(window, WM_SETCURSOR, under, hitAndMessage))
        return TRUE;
    auto const inner = FindWindow(reinterpret_cast<HWND>(under));
    int const hitCode = static_cast<SHORT>(LOWORD(hitAndMessage));
    if (hitCode == HTCLIENT && !(inner && inner->type->cursor))
        return FALSE;
    SetCursor(
        hitCode == HTCLIENT ? inner->type->cursor : LoadCursorW(nullptr, GetFrameCursor(hitCode)));
    return TRUE;
}

BOOL Erase(Window const& window, HDC dc)
{
    auto const brush = Find<BrushObject>(window.type->background);
    if (!brush || !brush->color || !Find<DeviceContext>(dc))
        return FALSE;
    FillRect(OpenCairo(dc).get(), GetClientArea(window), ToRgb(*brush->color));
    return TRUE;
}

void DoCommand(Window& window, WPARAM command, LPARAM letter)
{
    if (command == SC_CLOSE)
        Send(window, WM_CLOSE, 0, 0);
    else if (command == SC_MINIMIZE)
        ShowWindow(window.handle, SW_SHOWMINIMIZED);
    else if (command == SC_MAXIMIZE)
        ShowWindow(window.handle, SW_SHOWMAXIMIZED);
    else if (command == SC_RESTORE)
        ShowWindow(window.handle, SW_RESTORE);
    else if (command == SC_KEYMENU)
        OpenBarByKey(window, static_cast<UINT>(letter));
}

// Keys that are for the window around the one with the focus
void PostCommand(Window& window, WPARAM command, LPARAM letter = 0)
{
    Window const& topLevel = GetTopLevel(window);
    if (!topLevel.Is(WS_DISABLED)) // a dialog may leave it active
        PostMessageW(topLevel.handle, WM_SYSCOMMAND, command, letter);
}

constexpr LPARAM kByKey = -1;

LRESULT AskForMenu(Window& window, LPARAM screenPoint)
{
    return Send(window, WM_CONTEXTMENU, reinterpret_cast<WPARAM>(window.handle), screenPoint);
}

void SetTitle(Window& window, LPCWSTR text)
{
    window.text = text ? text : L"";
    if (window.surface)
        Desktop::Get().SetTitle(window.surface, window.text);
    InvalidateFrame(window);
}

} // namespace
} // namespace platform

using namespace platform;

LRESULT DefWindowProcW(HWND handle, UINT message, WPARAM wParam, LPARAM lParam)
{
    auto const window = FindWindow(handle);
    if (!window)
        return 0;

    switch (message) {
    case WM_NCCREATE:
        return TRUE;
    case WM_CLOSE:
        DestroyWindow(handle);
        return 0;
    case WM_SETTEXT:
        SetTitle(*window, reinterpret_cast<LPCWSTR>(lParam));
        return TRUE;
    case WM_ACTIVATE:
        if (LOWORD(wParam) != WA_INACTIVE)
            SetFocus(handle);
        return 0;
    case WM_PAINT: {
        PAINTSTRUCT paint;
        BeginPaint(handle, &paint);
        EndPaint(handle, &paint);
        return 0;
    }
    case WM_ERASEBKGND:
        return Erase(*window, reinterpret_cast<HDC>(wParam));
    case WM_NCHITTEST:
        return HitTestFrame(*window, {GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)});
    case WM_SETCURSOR:
        return ChooseCursor(*window, wParam, lParam);
    case WM_MOUSEACTIVATE: {
        auto const answer = AskParent(*window, message, wParam, lParam);
        return answer ? answer : MA_ACTIVATE;
    }
    case WM_MOUSEWHEEL:
    case WM_MOUSEHWHEEL:
        return AskParent(*window, message, wParam, lParam);
    case WM_SYSCOMMAND:
        DoCommand(*window, wParam, lParam);
        return 0;
    case WM_RBUTTONUP: {
        POINT point = {GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)};
        ClientToScreen(handle, &point);
        return AskForMenu(*window, MAKELPARAM(point.x, point.y));
    }
    case WM_KEYUP:
        return wParam == VK_APPS ? AskForMenu(*window, kByKey) : 0;
    case WM_SYSKEYDOWN:
        if (wParam == VK_F4 && GetKeyState(VK_MENU) < 0)
            PostCommand(*window, SC_CLOSE);
        else if (wParam == VK_F10 && GetKeyState(VK_SHIFT) < 0)
            AskForMenu(*window, kByKey);
        else if (wParam == VK_F10)
            PostCommand(*window, SC_KEYMENU);
        return 0;
    case WM_SYSCHAR:
        if (GetKeyState(VK_MENU) < 0)
            PostCommand(*window, SC_KEYMENU, MAKELPARAM(wParam, GetKeyLetter(lParam)));
        return 0;
    case WM_TOUCH:
        HandleTouchByDefault(reinterpret_cast<HTOUCHINPUT>(lParam));
        return 0;
    case WM_GETOBJECT:
        return AnswerForMenu(handle, static_cast<LONG>(lParam));
    case WM_IME_CHAR:
        return Send(*window, WM_CHAR, wParam, lParam);
    default:
        return 0;
    }
}
