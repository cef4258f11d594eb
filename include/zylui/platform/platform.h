#pragma once

// The system's interfaces under their own names. On Windows these are its own headers; elsewhere
// the rooms of this folder declare the part that is called, with the same names, signatures and
// values.

#ifdef _WIN32
#include <windows.h> // which the others lean on

#include <commctrl.h>
#include <commdlg.h>
#include <dwmapi.h>
#include <gdiplus.h>
#include <ole2.h>
#include <oleacc.h>
#include <shellapi.h>
#include <shlobj.h>
#include <windowsx.h>

#include <string>
namespace platform {
inline void SetInterfaceScale(double) { } // its frames, menus and tips go by the screen
inline bool HasDisplay()
{
    return true;
}
inline void SetTranslator(std::wstring (*)(std::string const& key)) { } // it knows the language
} // namespace platform
#else
#include "zylui/platform/accessibility/oleacc.h"
#include "zylui/platform/base/file_names.h"
#include "zylui/platform/base/translation.h"
#include "zylui/platform/base/types.h"
#include "zylui/platform/dialogs/commdlg.h"
#include "zylui/platform/dialogs/icons.h"
#include "zylui/platform/dialogs/shell.h"
#include "zylui/platform/gdi/gdi.h"
#include "zylui/platform/gdiplus/gdiplus.h"
#include "zylui/platform/kernel/kernel.h"
#include "zylui/platform/ole/ole.h"
#include "zylui/platform/opengl/wgl.h"
#include "zylui/platform/user/user.h"
#endif
