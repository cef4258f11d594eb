#pragma once

#include "zylui/platform/base/types.h"

// The values that windows, messages, input and menus speak in.

// Messages
constexpr UINT WM_NULL = 0x0000;
constexpr UINT WM_DESTROY = 0x0002;
constexpr UINT WM_SIZE = 0x0005;
constexpr UINT WM_ACTIVATE = 0x0006;
constexpr UINT WM_SETFOCUS = 0x0007;
constexpr UINT WM_KILLFOCUS = 0x0008;
constexpr UINT WM_SETREDRAW = 0x000B;
constexpr UINT WM_SETTEXT = 0x000C;
constexpr UINT WM_GETTEXT = 0x000D;
constexpr UINT WM_GETTEXTLENGTH = 0x000E;
constexpr UINT WM_PAINT = 0x000F;
constexpr UINT WM_CLOSE = 0x0010;
constexpr UINT WM_QUIT = 0x0012;
constexpr UINT WM_ERASEBKGND = 0x0014;
constexpr UINT WM_ACTIVATEAPP = 0x001C;
constexpr UINT WM_CANCELMODE = 0x001F;
constexpr UINT WM_SETCURSOR = 0x0020;
constexpr UINT WM_MOUSEACTIVATE = 0x0021;
constexpr UINT WM_GETMINMAXINFO = 0x0024;
constexpr UINT WM_SETFONT = 0x0030;
constexpr UINT WM_GETOBJECT = 0x003D;
constexpr UINT WM_NOTIFY = 0x004E;
constexpr UINT WM_CONTEXTMENU = 0x007B;
constexpr UINT WM_NCCREATE = 0x0081;
constexpr UINT WM_NCDESTROY = 0x0082;
constexpr UINT WM_NCHITTEST = 0x0084;
constexpr UINT WM_KEYFIRST = 0x0100;
constexpr UINT WM_KEYDOWN = 0x0100;
constexpr UINT WM_KEYUP = 0x0101;
constexpr UINT WM_CHAR = 0x0102;
constexpr UINT WM_DEADCHAR = 0x0103;
constexpr UINT WM_SYSKEYDOWN = 0x0104;
constexpr UINT WM_SYSKEYUP = 0x0105;
constexpr UINT WM_SYSCHAR = 0x0106;
constexpr UINT WM_SYSDEADCHAR = 0x0107;
constexpr UINT WM_KEYLAST = 0x0109;
constexpr UINT WM_INITDIALOG = 0x0110;
constexpr UINT WM_COMMAND = 0x0111;
constexpr UINT WM_SYSCOMMAND = 0x0112;
constexpr UINT WM_TIMER = 0x0113;
constexpr UINT WM_GESTURE = 0x0119;
constexpr UINT WM_CTLCOLOREDIT = 0x0133;
constexpr UINT WM_CTLCOLORSTATIC = 0x0138;
constexpr UINT WM_MOUSEMOVE = 0x0200;
constexpr UINT WM_LBUTTONDOWN = 0x0201;
constexpr UINT WM_LBUTTONUP = 0x0202;
constexpr UINT WM_LBUTTONDBLCLK = 0x0203;
constexpr UINT WM_RBUTTONDOWN = 0x0204;
constexpr UINT WM_RBUTTONUP = 0x0205;
constexpr UINT WM_RBUTTONDBLCLK = 0x0206;
constexpr UINT WM_MBUTTONDOWN = 0x0207;
constexpr UINT WM_MBUTTONUP = 0x0208;
constexpr UINT WM_MBUTTONDBLCLK = 0x0209;
constexpr UINT WM_MOUSEWHEEL = 0x020A;
constexpr UINT WM_MOUSEHWHEEL = 0x020E;
constexpr UINT WM_SIZING = 0x0214;
constexpr UINT WM_CAPTURECHANGED = 0x0215;
constexpr UINT WM_ENTERSIZEMOVE = 0x0231;
constexpr UINT WM_EXITSIZEMOVE = 0x0232;
constexpr UINT WM_TOUCH = 0x0240;
constexpr UINT WM_IME_CHAR = 0x0286;
constexpr UINT WM_IME_REQUEST = 0x0288; // IMR_...
constexpr WPARAM IMR_QUERYCHARPOSITION = 6;
constexpr UINT WM_IME_COMPOSITION = 0x010F;
constexpr UINT WM_MOUSELEAVE = 0x02A3;
constexpr UINT WM_TABLET_FLICK = 0x02CB;
constexpr UINT WM_CUT = 0x0300;
constexpr UINT WM_COPY = 0x0301;
constexpr UINT WM_PASTE = 0x0302;
constexpr UINT WM_CLEAR = 0x0303;
constexpr UINT WM_PRINTCLIENT = 0x0318;
constexpr UINT WM_APP = 0x8000;

// EDIT control
constexpr UINT EM_GETSEL = 0x00B0;
constexpr UINT EM_SETSEL = 0x00B1;
constexpr UINT EM_GETRECT = 0x00B2;
constexpr UINT EM_LINESCROLL = 0x00B6;
constexpr UINT EM_SCROLLCARET = 0x00B7;
constexpr UINT EM_GETLINECOUNT = 0x00BA;
constexpr UINT EM_REPLACESEL = 0x00C2;
constexpr UINT EM_LIMITTEXT = 0x00C5;
constexpr UINT EM_CANUNDO = 0x00C6;
constexpr UINT EM_UNDO = 0x00C7;
constexpr UINT EM_LINEFROMCHAR = 0x00C9;
constexpr UINT EM_SETPASSWORDCHAR = 0x00CC;
constexpr UINT EM_EMPTYUNDOBUFFER = 0x00CD;
constexpr UINT EM_GETFIRSTVISIBLELINE = 0x00CE;
constexpr UINT EM_SETREADONLY = 0x00CF;
constexpr UINT EM_SETMARGINS = 0x00D3;
constexpr UINT EM_GETLIMITTEXT = 0x00D5;
constexpr UINT EM_POSFROMCHAR = 0x00D6;
constexpr UINT EM_CHARFROMPOS = 0x00D7;

constexpr UINT EN_SETFOCUS = 0x0100;
constexpr UINT EN_KILLFOCUS = 0x0200;
constexpr UINT EN_CHANGE = 0x0300;

constexpr DWORD ES_CENTER = 1;
constexpr DWORD ES_RIGHT = 2;
constexpr DWORD ES_MULTILINE = 4;
constexpr DWORD ES_AUTOVSCROLL = 0x40;
constexpr DWORD ES_AUTOHSCROLL = 0x80;
constexpr DWORD ES_NOHIDESEL = 0x100;
constexpr DWORD ES_READONLY = 0x800;
constexpr DWORD ES_WANTRETURN = 0x1000;

constexpr UINT EC_LEFTMARGIN = 1;
constexpr UINT EC_RIGHTMARGIN = 2;

// Tool tip
constexpr UINT TTM_TRACKACTIVATE = 0x0411;
constexpr UINT TTM_TRACKPOSITION = 0x0412;
constexpr UINT TTM_SETMAXTIPWIDTH = 0x0418;
constexpr UINT TTM_ADDTOOLW = 0x0432;
constexpr UINT TTM_UPDATETIPTEXTW = 0x0439;

constexpr DWORD TTS_ALWAYSTIP = 1;
constexpr DWORD TTS_NOPREFIX = 2;

constexpr UINT TTF_IDISHWND = 1;
constexpr UINT TTF_TRACK = 0x20;
constexpr UINT TTF_ABSOLUTE = 0x80;

// Styles
constexpr DWORD WS_OVERLAPPED = 0;
constexpr DWORD WS_POPUP = 0x80000000;
constexpr DWORD WS_CHILD = 0x40000000;
constexpr DWORD WS_MINIMIZE = 0x20000000;
constexpr DWORD WS_VISIBLE = 0x10000000;
constexpr DWORD WS_DISABLED = 0x08000000;
constexpr DWORD WS_CLIPSIBLINGS = 0x04000000;
constexpr DWORD WS_CLIPCHILDREN = 0x02000000;
constexpr DWORD WS_MAXIMIZE = 0x01000000;
constexpr DWORD WS_CAPTION = 0x00C00000;
constexpr DWORD WS_VSCROLL = 0x00200000;
constexpr DWORD WS_HSCROLL = 0x00100000;
constexpr DWORD WS_SYSMENU = 0x00080000;
constexpr DWORD WS_THICKFRAME = 0x00040000;
constexpr DWORD WS_MINIMIZEBOX = 0x00020000;
constexpr DWORD WS_MAXIMIZEBOX = 0x00010000;
constexpr DWORD WS_OVERLAPPEDWINDOW =
    WS_OVERLAPPED | WS_CAPTION | WS_SYSMENU | WS_THICKFRAME | WS_MINIMIZEBOX | WS_MAXIMIZEBOX;

constexpr DWORD WS_EX_DLGMODALFRAME = 0x00000001;
constexpr DWORD WS_EX_NOPARENTNOTIFY = 0x00000004;
constexpr DWORD WS_EX_TOPMOST = 0x00000008;
constexpr DWORD WS_EX_TRANSPARENT = 0x00000020;
constexpr DWORD WS_EX_TOOLWINDOW = 0x00000080;
constexpr DWORD WS_EX_WINDOWEDGE = 0x00000100;
constexpr DWORD WS_EX_CONTROLPARENT = 0x00010000;
constexpr DWORD WS_EX_LAYERED = 0x00080000;
constexpr DWORD WS_EX_NOACTIVATE = 0x08000000;

constexpr UINT CS_DBLCLKS = 8;
constexpr UINT CS_DROPSHADOW = 0x20000;

constexpr DWORD DS_MODALFRAME = 0x80;

// Windows
constexpr int GWL_STYLE = -16;
constexpr int GWL_EXSTYLE = -20;

constexpr int GWLP_WNDPROC = -4;
constexpr int GWLP_HWNDPARENT = -8; // of a top-level window: its owner

constexpr int GCL_STYLE = -26;

constexpr UINT GW_HWNDNEXT = 2;
constexpr UINT GW_CHILD = 5;
constexpr UINT GA_PARENT = 1; // never the owner

constexpr int SW_HIDE = 0;
constexpr int SW_SHOWNORMAL = 1;
constexpr int SW_SHOWMINIMIZED = 2;
constexpr int SW_SHOWMAXIMIZED = 3;
constexpr int SW_SHOWNA = 8;
constexpr int SW_RESTORE = 9;

constexpr UINT SWP_NOSIZE = 1;
constexpr UINT SWP_NOMOVE = 2;
constexpr UINT SWP_NOZORDER = 4;
constexpr UINT SWP_NOACTIVATE = 0x10;
constexpr UINT SWP_FRAMECHANGED = 0x20;
constexpr UINT SWP_SHOWWINDOW = 0x40;
constexpr UINT SWP_NOOWNERZORDER = 0x200;

inline HWND const HWND_TOPMOST = reinterpret_cast<HWND>(INT_PTR{-1});
inline HWND const HWND_NOTOPMOST = reinterpret_cast<HWND>(INT_PTR{-2});
inline HWND const HWND_MESSAGE = reinterpret_cast<HWND>(INT_PTR{-3});

constexpr int CW_USEDEFAULT = static_cast<int>(0x80000000u);

constexpr DWORD DWMWA_USE_IMMERSIVE_DARK_MODE = 20;
constexpr DWORD DWMWA_CAPTION_COLOR = 35;
constexpr COLORREF DWMWA_COLOR_DEFAULT = 0xFFFFFFFF;

constexpr DWORD LWA_COLORKEY = 1;
constexpr DWORD LWA_ALPHA = 2;

constexpr DWORD ULW_ALPHA = 2;

constexpr BYTE AC_SRC_OVER = 0;
constexpr BYTE AC_SRC_ALPHA = 1;

// What messages carry
constexpr int WA_INACTIVE = 0;
constexpr int WA_ACTIVE = 1;
constexpr int WA_CLICKACTIVE = 2;

constexpr int MA_ACTIVATE = 1;
constexpr int MA_NOACTIVATE = 3;
constexpr int MA_NOACTIVATEANDEAT = 4;

constexpr int SIZE_RESTORED = 0;
constexpr int SIZE_MINIMIZED = 1;
constexpr int SIZE_MAXIMIZED = 2;

constexpr int SC_MINIMIZE = 0xF020;
constexpr int SC_MAXIMIZE = 0xF030;
constexpr int SC_CLOSE = 0xF060;
constexpr int SC_KEYMENU = 0xF100;
constexpr int SC_RESTORE = 0xF120;

constexpr int WMSZ_LEFT = 1;
constexpr int WMSZ_RIGHT = 2;
constexpr int WMSZ_TOP = 3;
constexpr int WMSZ_TOPLEFT = 4;
constexpr int WMSZ_TOPRIGHT = 5;
constexpr int WMSZ_BOTTOM = 6;
constexpr int WMSZ_BOTTOMLEFT = 7;
constexpr int WMSZ_BOTTOMRIGHT = 8;

constexpr int HTCLIENT = 1;
constexpr int HTCAPTION = 2;
constexpr int HTMENU = 5;
constexpr int HTMINBUTTON = 8;
constexpr int HTMAXBUTTON = 9;
constexpr int HTLEFT = 0xA;
constexpr int HTRIGHT = 0xB;
constexpr int HTTOP = 0xC;
constexpr int HTTOPLEFT = 0xD;
constexpr int HTTOPRIGHT = 0xE;
constexpr int HTBOTTOM = 0xF;
constexpr int HTBOTTOMLEFT = 0x10;
constexpr int HTBOTTOMRIGHT = 0x11;
constexpr int HTBORDER = 0x12;
constexpr int HTCLOSE = 0x14;

constexpr int MK_LBUTTON = 1;
constexpr int MK_RBUTTON = 2;
constexpr int MK_MBUTTON = 0x10;

constexpr UINT PM_NOREMOVE = 0;
constexpr UINT PM_REMOVE = 1;

constexpr DWORD TME_LEAVE = 2;

constexpr DWORD HOVER_DEFAULT = 0xFFFFFFFF;

// Keys and made-up input
constexpr UINT MAPVK_VK_TO_VSC = 0;
constexpr UINT MAPVK_VSC_TO_VK = 1; // behind 0xE0 for an extended key
constexpr UINT MAPVK_VK_TO_CHAR = 2;

constexpr DWORD INPUT_MOUSE = 0;
constexpr DWORD INPUT_KEYBOARD = 1;

constexpr DWORD KEYEVENTF_EXTENDEDKEY = 1;
constexpr DWORD KEYEVENTF_KEYUP = 2;
constexpr DWORD KEYEVENTF_UNICODE = 4;
constexpr DWORD KEYEVENTF_SCANCODE = 8;

constexpr DWORD MOUSEEVENTF_LEFTDOWN = 2;
constexpr DWORD MOUSEEVENTF_LEFTUP = 4;
constexpr DWORD MOUSEEVENTF_RIGHTDOWN = 8;
constexpr DWORD MOUSEEVENTF_RIGHTUP = 0x10;
constexpr DWORD MOUSEEVENTF_MIDDLEDOWN = 0x20;
constexpr DWORD MOUSEEVENTF_MIDDLEUP = 0x40;
constexpr DWORD MOUSEEVENTF_WHEEL = 0x800;
constexpr DWORD MOUSEEVENTF_HWHEEL = 0x1000;

constexpr int VK_LBUTTON = 0x01;
constexpr int VK_RBUTTON = 0x02;
constexpr int VK_MBUTTON = 0x04;
constexpr int VK_BACK = 0x08;
constexpr int VK_TAB = 0x09;
constexpr int VK_CLEAR = 0x0C;
constexpr int VK_RETURN = 0x0D;
constexpr int VK_SHIFT = 0x10;
constexpr int VK_CONTROL = 0x11;
constexpr int VK_MENU = 0x12;
constexpr int VK_PAUSE = 0x13;
constexpr int VK_CAPITAL = 0x14;
constexpr int VK_ESCAPE = 0x1B;
constexpr int VK_SPACE = 0x20;
constexpr int VK_PRIOR = 0x21;
constexpr int VK_NEXT = 0x22;
constexpr int VK_END = 0x23;
constexpr int VK_HOME = 0x24;
constexpr int VK_LEFT = 0x25;
constexpr int VK_UP = 0x26;
constexpr int VK_RIGHT = 0x27;
constexpr int VK_DOWN = 0x28;
constexpr int VK_SNAPSHOT = 0x2C;
constexpr int VK_INSERT = 0x2D;
constexpr int VK_DELETE = 0x2E;
constexpr int VK_HELP = 0x2F;
constexpr int VK_LWIN = 0x5B;
constexpr int VK_RWIN = 0x5C;
constexpr int VK_APPS = 0x5D;
constexpr int VK_NUMPAD0 = 0x60;
constexpr int VK_NUMPAD1 = 0x61;
constexpr int VK_NUMPAD2 = 0x62;
constexpr int VK_NUMPAD3 = 0x63;
constexpr int VK_NUMPAD4 = 0x64;
constexpr int VK_NUMPAD5 = 0x65;
constexpr int VK_NUMPAD6 = 0x66;
constexpr int VK_NUMPAD7 = 0x67;
constexpr int VK_NUMPAD8 = 0x68;
constexpr int VK_NUMPAD9 = 0x69;
constexpr int VK_MULTIPLY = 0x6A;
constexpr int VK_ADD = 0x6B;
constexpr int VK_SUBTRACT = 0x6D;
constexpr int VK_DECIMAL = 0x6E;
constexpr int VK_DIVIDE = 0x6F;
constexpr int VK_F1 = 0x70;
constexpr int VK_F2 = 0x71;
constexpr int VK_F3 = 0x72;
constexpr int VK_F4 = 0x73;
constexpr int VK_F5 = 0x74;
constexpr int VK_F6 = 0x75;
constexpr int VK_F7 = 0x76;
constexpr int VK_F8 = 0x77;
constexpr int VK_F9 = 0x78;
constexpr int VK_F10 = 0x79;
constexpr int VK_F11 = 0x7A;
constexpr int VK_F12 = 0x7B;
constexpr int VK_NUMLOCK = 0x90;
constexpr int VK_SCROLL = 0x91;
constexpr int VK_RMENU = 0xA5;
constexpr int VK_OEM_1 = 0xBA;
constexpr int VK_OEM_PLUS = 0xBB;
constexpr int VK_OEM_COMMA = 0xBC;
constexpr int VK_OEM_MINUS = 0xBD;
constexpr int VK_OEM_PERIOD = 0xBE;
constexpr int VK_OEM_2 = 0xBF;
constexpr int VK_OEM_3 = 0xC0;
constexpr int VK_OEM_4 = 0xDB;
constexpr int VK_OEM_5 = 0xDC;
constexpr int VK_OEM_6 = 0xDD;
constexpr int VK_OEM_7 = 0xDE;

// Touch and gestures
constexpr DWORD TOUCHEVENTF_MOVE = 1;
constexpr DWORD TOUCHEVENTF_DOWN = 2;
constexpr DWORD TOUCHEVENTF_UP = 4;
constexpr DWORD TOUCHEVENTF_INRANGE = 8;
constexpr DWORD TOUCHEVENTF_PRIMARY = 0x10;
constexpr DWORD TOUCHEVENTF_NOCOALESCE = 0x20;
constexpr DWORD TOUCHEVENTF_PALM = 0x80;

constexpr DWORD GID_BEGIN = 1;
constexpr DWORD GID_END = 2;
constexpr DWORD GID_ZOOM = 3;
constexpr DWORD GID_PAN = 4;
constexpr DWORD GID_ROTATE = 5;
constexpr DWORD GID_TWOFINGERTAP = 6;
constexpr DWORD GID_PRESSANDTAP = 7;

constexpr DWORD GC_ZOOM = 1;
constexpr DWORD GC_ROTATE = 1;
constexpr DWORD GC_TWOFINGERTAP = 1;
constexpr DWORD GC_PRESSANDTAP = 1;
constexpr DWORD GC_PAN_WITH_INERTIA = 0x10;

constexpr DWORD GF_BEGIN = 1;

constexpr int NID_INTEGRATED_TOUCH = 1;
constexpr int NID_READY = 0x80;

// Screens and settings
constexpr int SM_CXSCREEN = 0;
constexpr int SM_CYSCREEN = 1;
constexpr int SM_SWAPBUTTON = 0x17;
constexpr int SM_CXMINTRACK = 0x22;
constexpr int SM_CYMINTRACK = 0x23;
constexpr int SM_CXDOUBLECLK = 0x24;
constexpr int SM_CYDOUBLECLK = 0x25;
constexpr int SM_CXEDGE = 0x2D;
constexpr int SM_CXMAXTRACK = 0x3B;
constexpr int SM_CYMAXTRACK = 0x3C;
constexpr int SM_CXMENUCHECK = 0x47;
constexpr int SM_CYMENUCHECK = 0x48;
constexpr int SM_DIGITIZER = 0x5E;
constexpr int SM_REMOTESESSION = 0x1000;

constexpr UINT SPI_GETNONCLIENTMETRICS = 0x29;
constexpr UINT SPI_GETFONTSMOOTHING = 0x4A;
constexpr UINT SPI_GETWHEELSCROLLLINES = 0x68;
constexpr UINT SPI_GETKEYBOARDCUES = 0x100A;
constexpr UINT SPI_GETFONTSMOOTHINGTYPE = 0x200A;

constexpr UINT FE_FONTSMOOTHINGSTANDARD = 1;
constexpr UINT FE_FONTSMOOTHINGCLEARTYPE = 2;

constexpr DWORD MONITOR_DEFAULTTONULL = 0;
constexpr DWORD MONITOR_DEFAULTTONEAREST = 2;

constexpr DWORD MONITORINFOF_PRIMARY = 1;

constexpr int COLOR_HOTLIGHT = 0x1A;

inline LPCWSTR const IDC_ARROW = reinterpret_cast<LPCWSTR>(0x7F00);
inline LPCWSTR const IDC_IBEAM = reinterpret_cast<LPCWSTR>(0x7F01);
inline LPCWSTR const IDC_WAIT = reinterpret_cast<LPCWSTR>(0x7F02);
inline LPCWSTR const IDC_CROSS = reinterpret_cast<LPCWSTR>(0x7F03);
inline LPCWSTR const IDC_SIZENWSE = reinterpret_cast<LPCWSTR>(0x7F82);
inline LPCWSTR const IDC_SIZENESW = reinterpret_cast<LPCWSTR>(0x7F83);
inline LPCWSTR const IDC_SIZEWE = reinterpret_cast<LPCWSTR>(0x7F84);
inline LPCWSTR const IDC_SIZENS = reinterpret_cast<LPCWSTR>(0x7F85);
inline LPCWSTR const IDC_NO = reinterpret_cast<LPCWSTR>(0x7F88);

constexpr DWORD CURSOR_SHOWING = 1;

// Menus
constexpr UINT MF_ENABLED = 0;
constexpr UINT MF_GRAYED = 1;
constexpr UINT MF_DISABLED = 2;
constexpr UINT MF_CHECKED = 8;
constexpr UINT MF_HILITE = 0x80;
constexpr UINT MF_BYPOSITION = 0x400;

constexpr UINT MFT_RADIOCHECK = 0x200;
constexpr UINT MFT_SEPARATOR = 0x800;

constexpr UINT MIIM_ID = 2;
constexpr UINT MIIM_SUBMENU = 4;
constexpr UINT MIIM_CHECKMARKS = 8;
constexpr UINT MIIM_TYPE = 0x10;
constexpr UINT MIIM_STRING = 0x40;

constexpr DWORD MIM_MENUDATA = 8;
constexpr DWORD MIM_STYLE = 0x10;

constexpr DWORD MNS_NOCHECK = 0x80000000;

constexpr UINT TPM_RIGHTBUTTON = 2;
constexpr UINT TPM_RIGHTALIGN = 8;
constexpr UINT TPM_VERTICAL = 0x40;
constexpr UINT TPM_NONOTIFY = 0x80;
constexpr UINT TPM_RETURNCMD = 0x100;
