#pragma once

// The system's interfaces under their own names. On Windows these are its own headers; elsewhere
// the rooms of this folder declare the part that is called, with the same names, signatures and
// values.

#ifdef _WIN32
#include <commctrl.h>
#include <commdlg.h>
#include <dwmapi.h>
#include <gdiplus.h>
#include <ole2.h>
#include <oleacc.h>
#include <shellapi.h>
#include <shlobj.h>
#include <windows.h>
#include <windowsx.h>

#include <string>
namespace platform {
inline void SetInterfaceScale(double) { } // its frames, menus and tips go by the screen
inline void SetTranslator(std::wstring (*)(std::string const& key)) { } // it knows the language
} // namespace platform
#else
#include "platform/accessibility/oleacc.h"
#include "platform/base/file_names.h"
#include "platform/base/translation.h"
#include "platform/base/types.h"
#include "platform/dialogs/commdlg.h"
#include "platform/dialogs/icons.h"
#include "platform/dialogs/shell.h"
#include "platform/gdi/gdi.h"
#include "platform/gdiplus/gdiplus.h"
#include "platform/kernel/kernel.h"
#include "platform/ole/ole.h"
#include "platform/opengl/wgl.h"
#include "platform/user/user.h"
#endif
