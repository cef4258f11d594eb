#pragma once

#include "zylui/platform/base/types.h"
#include "zylui/platform/gdi/gdi.h"
#include "zylui/platform/user/constants.h"

using WNDPROC = LRESULT (*)(HWND, UINT, WPARAM, LPARAM);
using DLGPROC = INT_PTR (*)(HWND, UINT, WPARAM, LPARAM);
using TIMERPROC = void (*)(HWND, UINT, UINT_PTR, DWORD);
using WNDENUMPROC = BOOL (*)(HWND, LPARAM);
using MONITORENUMPROC = BOOL (*)(HMONITOR, HDC, RECT*, LPARAM);

constexpr int GET_X_LPARAM(LPARAM value)
{
    return static_cast<SHORT>(LOWORD(static_cast<ULONG_PTR>(value)));
}
constexpr int GET_Y_LPARAM(LPARAM value)
{
    return static_cast<SHORT>(HIWORD(static_cast<ULONG_PTR>(value)));
}
constexpr SHORT GET_WHEEL_DELTA_WPARAM(WPARAM value)
{
    return static_cast<SHORT>(HIWORD(value));
}

// Windows

struct WNDCLASSW {
    UINT style;
    WNDPROC lpfnWndProc;
    int cbClsExtra, cbWndExtra;
    HINSTANCE hInstance;
    HICON hIcon;
    HCURSOR hCursor;
    HBRUSH hbrBackground;
    LPCWSTR lpszMenuName;
    LPCWSTR lpszClassName;
};

struct CREATESTRUCTW {
    LPVOID lpCreateParams;
    HINSTANCE hInstance;
    HMENU hMenu;
    HWND hwndParent;
    int cy, cx, y, x;
    LONG style;
    LPCWSTR lpszName;
    LPCWSTR lpszClass;
    DWORD dwExStyle;
};

struct WINDOWPLACEMENT {
    UINT length;
    UINT flags;
    UINT showCmd;
    POINT ptMinPosition, ptMaxPosition;
    RECT rcNormalPosition;
};
static_assert(sizeof(WINDOWPLACEMENT) == 44);

struct MINMAXINFO {
    POINT ptReserved;
    POINT ptMaxSize, ptMaxPosition;
    POINT ptMinTrackSize, ptMaxTrackSize;
};

struct BLENDFUNCTION {
    BYTE BlendOp;
    BYTE BlendFlags;
    BYTE SourceConstantAlpha;
    BYTE AlphaFormat;
};

ATOM RegisterClassW(WNDCLASSW const* windowClass);
HWND CreateWindowExW(DWORD exStyle, LPCWSTR className, LPCWSTR title, DWORD style, int x, int y,
    int width, int height, HWND parent, HMENU menu, HINSTANCE instance, LPVOID parameter);
BOOL DestroyWindow(HWND window);
LRESULT DefWindowProcW(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
LRESULT CallWindowProcW(WNDPROC procedure, HWND window, UINT message, WPARAM wParam, LPARAM lParam);

BOOL IsWindow(HWND window);
BOOL IsWindowUnicode(HWND window);
UINT RealGetWindowClassW(HWND window, LPWSTR name, UINT capacity);
DWORD GetWindowThreadProcessId(HWND window, DWORD* process);
DWORD GetClassLongW(HWND window, int index);
DWORD SetClassLongW(HWND window, int index, LONG value);
LONG GetWindowLongW(HWND window, int index);
LONG SetWindowLongW(HWND window, int index, LONG value);
LONG_PTR GetWindowLongPtrW(HWND window, int index);
LONG_PTR SetWindowLongPtrW(HWND window, int index, LONG_PTR value);
LONG_PTR SetWindowLongPtrA(HWND window, int index, LONG_PTR value);
BOOL SetPropW(HWND window, LPCWSTR name, HANDLE value);
HANDLE GetPropW(HWND window, LPCWSTR name);
HANDLE RemovePropW(HWND window, LPCWSTR name);
BOOL SetWindowTextW(HWND window, LPCWSTR text);

BOOL ShowWindow(HWND window, int command);
BOOL SetWindowPos(HWND window, HWND insertAfter, int x, int y, int width, int height, UINT flags);
BOOL MoveWindow(HWND window, int x, int y, int width, int height, BOOL repaint);
BOOL GetWindowPlacement(HWND window, WINDOWPLACEMENT* placement);
BOOL SetWindowPlacement(HWND window, WINDOWPLACEMENT const* placement);
BOOL GetWindowRect(HWND window, RECT* rect);
BOOL GetClientRect(HWND window, RECT* rect);
int MapWindowPoints(HWND from, HWND to, POINT* points, UINT count);
BOOL ClientToScreen(HWND window, POINT* point);
BOOL ScreenToClient(HWND window, POINT* point);
BOOL IsWindowVisible(HWND window);
BOOL IsIconic(HWND window);
BOOL IsZoomed(HWND window);
HRESULT DwmSetWindowAttribute(HWND window, DWORD attribute, void const* value, DWORD size);
BOOL SetLayeredWindowAttributes(HWND window, COLORREF key, BYTE alpha, DWORD flags);
BOOL UpdateLayeredWindow(HWND window, HDC target, POINT* position, SIZE* size, HDC source,
    POINT* sourcePosition, COLORREF key, BLENDFUNCTION* blend, DWORD flags);

int SetWindowRgn(HWND window, HRGN region, BOOL redraw); // of a child; the region is the system's

HWND GetParent(HWND window);
HWND GetAncestor(HWND window, UINT kind); // GA_PARENT
HWND SetParent(HWND window, HWND parent);
HWND GetWindow(HWND window, UINT relation);
HWND GetTopWindow(HWND window);
HWND GetDesktopWindow();
BOOL EnumThreadWindows(DWORD thread, WNDENUMPROC callback, LPARAM parameter);
HWND WindowFromPoint(POINT point);
HWND FindWindowA(LPCSTR className, LPCSTR title);

BOOL EnableWindow(HWND window, BOOL enable);
BOOL IsWindowEnabled(HWND window);
HWND GetActiveWindow();
HWND SetActiveWindow(HWND window);
HWND GetForegroundWindow();
BOOL SetForegroundWindow(HWND window);
HWND GetFocus();
HWND SetFocus(HWND window);

// Messages and timers

struct MSG {
    HWND hwnd;
    UINT message;
    WPARAM wParam;
    LPARAM lParam;
    DWORD time;
    POINT pt;
};

BOOL GetMessageW(MSG* message, HWND window, UINT first, UINT last);
BOOL PeekMessageW(MSG* message, HWND window, UINT first, UINT last, UINT remove);
BOOL TranslateMessage(MSG const* message);
LRESULT DispatchMessageW(MSG const* message);
LRESULT SendMessageW(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
BOOL PostMessageW(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
void PostQuitMessage(int exitCode);
LONG GetMessageTime();
LPARAM GetMessageExtraInfo();
UINT_PTR SetTimer(HWND window, UINT_PTR identifier, UINT milliseconds, TIMERPROC callback);
BOOL KillTimer(HWND window, UINT_PTR identifier);

// Painting

struct PAINTSTRUCT {
    HDC hdc;
    BOOL fErase;
    RECT rcPaint;
    BOOL fRestore;
    BOOL fIncUpdate;
    BYTE rgbReserved[32];
};

BOOL InvalidateRect(HWND window, RECT const* rect, BOOL erase);
BOOL UpdateWindow(HWND window);
int GetUpdateRgn(HWND window, HRGN region, BOOL erase);
HDC BeginPaint(HWND window, PAINTSTRUCT* paint);
BOOL EndPaint(HWND window, PAINTSTRUCT const* paint);
HDC GetDC(HWND window);
HDC GetWindowDC(HWND window);
int ReleaseDC(HWND window, HDC dc);

// Pointer and keys

struct TRACKMOUSEEVENT {
    DWORD cbSize;
    DWORD dwFlags;
    HWND hwndTrack;
    DWORD dwHoverTime;
};
static_assert(sizeof(TRACKMOUSEEVENT) == 24);

struct MOUSEINPUT {
    LONG dx, dy;
    DWORD mouseData;
    DWORD dwFlags;
    DWORD time;
    ULONG_PTR dwExtraInfo;
};

struct KEYBDINPUT {
    WORD wVk;
    WORD wScan;
    DWORD dwFlags;
    DWORD time;
    ULONG_PTR dwExtraInfo;
};

struct INPUT {
    DWORD type;
    union {
        MOUSEINPUT mi;
        KEYBDINPUT ki;
    };
};
static_assert(sizeof(INPUT) == 40);

// Where a window writes, for WM_IME_REQUEST; it answers TRUE while people write there. Input
// methods offer their words below.
struct IMECHARPOSITION {
    DWORD dwSize;
    DWORD dwCharPos;
    POINT pt; // the upper left corner of the caret on the screen
    UINT cLineHeight;
    RECT rcDocument;
};

HWND SetCapture(HWND window);
HWND GetCapture();
BOOL ReleaseCapture();
BOOL TrackMouseEvent(TRACKMOUSEEVENT* request);
UINT GetDoubleClickTime();
BOOL GetCursorPos(POINT* position);
BOOL SetCursorPos(int x, int y);
SHORT GetKeyState(int key);
SHORT GetAsyncKeyState(int key);
UINT MapVirtualKeyW(UINT code, UINT mapping);
SHORT VkKeyScanW(WCHAR character);
// With the modifiers of the message taken last, Ctrl and Alt left aside. Callers ask for no others.
int ToUnicode(UINT key, UINT scanCode, BYTE const* states, LPWSTR text, int capacity, UINT options);
// Changes a text in place, or one character passed in place of the pointer.
LPWSTR CharUpperW(LPWSTR text);
// Where the next character or the one before begins, with all its accents.
LPWSTR CharNextW(LPCWSTR current);
LPWSTR CharPrevW(LPCWSTR start, LPCWSTR current);
UINT SendInput(UINT count, INPUT* inputs, int size);

// Cursors, icons and carets

struct ICONINFO {
    BOOL fIcon;
    DWORD xHotspot, yHotspot;
    HBITMAP hbmMask;
    HBITMAP hbmColor;
};

struct CURSORINFO {
    DWORD cbSize;
    DWORD flags;
    HCURSOR hCursor;
    POINT ptScreenPos;
};

HCURSOR LoadCursorW(HINSTANCE module, LPCWSTR name);
HCURSOR SetCursor(HCURSOR cursor);
HCURSOR GetCursor();
int ShowCursor(BOOL show);
BOOL GetCursorInfo(CURSORINFO* info);
BOOL GetIconInfo(HICON icon, ICONINFO* info);
HICON CreateIconIndirect(ICONINFO* info);
BOOL DestroyCursor(HCURSOR cursor);
BOOL DestroyIcon(HICON icon);
BOOL DrawIconEx(
    HDC dc, int x, int y, HICON icon, int width, int height, UINT step, HBRUSH brush, UINT flags);
BOOL GetCaretPos(POINT* position); // in the client area of the edit control with the focus
BOOL HideCaret(HWND window);
BOOL ShowCaret(HWND window);

// Touch and gestures

struct POINTS {
    SHORT x, y;
};

struct TOUCHINPUT {
    LONG x, y; // in hundredths of a pixel
    HANDLE hSource;
    DWORD dwID;
    DWORD dwFlags;
    DWORD dwMask;
    DWORD dwTime;
    ULONG_PTR dwExtraInfo;
    DWORD cxContact, cyContact;
};
static_assert(sizeof(TOUCHINPUT) == 48);

struct GESTURECONFIG {
    DWORD dwID;
    DWORD dwWant;
    DWORD dwBlock;
};
static_assert(sizeof(GESTURECONFIG) == 12);

struct GESTUREINFO {
    UINT cbSize;
    DWORD dwFlags;
    DWORD dwID;
    HWND hwndTarget;
    POINTS ptsLocation;
    DWORD dwInstanceID;
    DWORD dwSequenceID;
    ULONGLONG ullArguments;
    UINT cbExtraArgs;
};
static_assert(sizeof(GESTUREINFO) == 56);

BOOL RegisterTouchWindow(HWND window, ULONG flags);
BOOL UnregisterTouchWindow(HWND window);
BOOL IsTouchWindow(HWND window, ULONG* flags);
BOOL GetTouchInputInfo(HTOUCHINPUT touch, UINT count, TOUCHINPUT* inputs, int size);
BOOL CloseTouchInputHandle(HTOUCHINPUT touch);
BOOL SetGestureConfig(
    HWND window, DWORD reserved, UINT count, GESTURECONFIG* configuration, UINT size);
BOOL GetGestureInfo(HGESTUREINFO gesture, GESTUREINFO* info);
BOOL CloseGestureInfoHandle(HGESTUREINFO gesture);

// Menus

struct MENUITEMINFOW {
    UINT cbSize;
    UINT fMask;
    UINT fType;
    UINT fState;
    UINT wID;
    HMENU hSubMenu;
    HBITMAP hbmpChecked, hbmpUnchecked;
    ULONG_PTR dwItemData;
    LPWSTR dwTypeData;
    UINT cch;
    HBITMAP hbmpItem;
};
static_assert(sizeof(MENUITEMINFOW) == 80);

struct MENUINFO {
    DWORD cbSize;
    DWORD fMask;
    DWORD dwStyle;
    UINT cyMax;
    HBRUSH hbrBack;
    DWORD dwContextHelpID;
    ULONG_PTR dwMenuData;
};
static_assert(sizeof(MENUINFO) == 40);

struct TPMPARAMS {
    UINT cbSize;
    RECT rcExclude;
};
static_assert(sizeof(TPMPARAMS) == 20);

HMENU CreatePopupMenu();
BOOL DestroyMenu(HMENU menu);
int GetMenuItemCount(HMENU menu);
BOOL InsertMenuItemW(HMENU menu, UINT item, BOOL byPosition, MENUITEMINFOW const* info);
BOOL GetMenuItemInfoW(HMENU menu, UINT item, BOOL byPosition, MENUITEMINFOW* info);
BOOL SetMenuItemInfoW(HMENU menu, UINT item, BOOL byPosition, MENUITEMINFOW const* info);
BOOL DeleteMenu(HMENU menu, UINT item, UINT flags);
BOOL RemoveMenu(HMENU menu, UINT item, UINT flags);
HMENU GetSubMenu(HMENU menu, int position);
int GetMenuStringW(HMENU menu, UINT item, LPWSTR text, int capacity, UINT flags);
UINT GetMenuState(HMENU menu, UINT item, UINT flags);
BOOL EnableMenuItem(HMENU menu, UINT item, UINT flags);
DWORD CheckMenuItem(HMENU menu, UINT item, UINT flags);
BOOL HiliteMenuItem(HWND window, HMENU menu, UINT item, UINT flags);
BOOL CheckMenuRadioItem(HMENU menu, UINT first, UINT last, UINT checked, UINT flags);
BOOL GetMenuInfo(HMENU menu, MENUINFO* info);
BOOL SetMenuInfo(HMENU menu, MENUINFO const* info);
BOOL TrackPopupMenu(
    HMENU menu, UINT flags, int x, int y, int reserved, HWND window, RECT const* unused);
BOOL TrackPopupMenuEx(HMENU menu, UINT flags, int x, int y, HWND window, TPMPARAMS* parameters);
BOOL EndMenu();
HMENU GetMenu(HWND window);
BOOL SetMenu(HWND window, HMENU menu);

// Screens and settings

struct MONITORINFO {
    DWORD cbSize;
    RECT rcMonitor, rcWork;
    DWORD dwFlags;
};
static_assert(sizeof(MONITORINFO) == 40);

struct MONITORINFOEXA : MONITORINFO {
    CHAR szDevice[32];
};
static_assert(sizeof(MONITORINFOEXA) == 72);

struct NONCLIENTMETRICSW {
    UINT cbSize;
    int iBorderWidth;
    int iScrollWidth, iScrollHeight;
    int iCaptionWidth, iCaptionHeight;
    LOGFONTW lfCaptionFont;
    int iSmCaptionWidth, iSmCaptionHeight;
    LOGFONTW lfSmCaptionFont;
    int iMenuWidth, iMenuHeight;
    LOGFONTW lfMenuFont;
    LOGFONTW lfStatusFont;
    LOGFONTW lfMessageFont;
    int iPaddedBorderWidth;
};

BOOL EnumDisplayMonitors(HDC dc, RECT const* clip, MONITORENUMPROC callback, LPARAM parameter);
HMONITOR MonitorFromRect(RECT const* rect, DWORD flags);
BOOL GetMonitorInfoW(HMONITOR monitor, MONITORINFO* info);
BOOL GetMonitorInfoA(HMONITOR monitor, MONITORINFO* info);
int GetSystemMetrics(int index);
BOOL SystemParametersInfoW(UINT action, UINT parameter, LPVOID data, UINT update);
DWORD GetSysColor(int index);
BOOL MessageBeep(UINT type);

// Dialog boxes and controls

struct NMHDR {
    HWND hwndFrom;
    UINT_PTR idFrom;
    UINT code;
};

#pragma pack(push, 2)
struct DLGTEMPLATE {
    DWORD style;
    DWORD dwExtendedStyle;
    WORD cdit;
    SHORT x, y, cx, cy;
};
#pragma pack(pop)
static_assert(sizeof(DLGTEMPLATE) == 18);

struct TOOLINFOW {
    UINT cbSize;
    UINT uFlags;
    HWND hwnd;
    UINT_PTR uId;
    RECT rect;
    HINSTANCE hinst;
    LPWSTR lpszText;
    LPARAM lParam;
    void* lpReserved;
};
static_assert(sizeof(TOOLINFOW) == 72);

HWND CreateDialogIndirectParamW(
    HINSTANCE instance, DLGTEMPLATE const* box, HWND parent, DLGPROC procedure, LPARAM parameter);

namespace platform {

// Of our own: frames, menus and tips are as large as what the program draws beside them.
void SetInterfaceScale(double scale);

// False where nobody would see the program's windows: they then exist in memory only. Who wants
// that makes a TestDesk first.
bool HasDisplay();

} // namespace platform
