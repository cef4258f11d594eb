#pragma once

#include "zylcore/Export.h"
#include "zylcore/Types.h"

namespace zylcore::utility {

ZYLCORE_API bool IsRunningWindows8OrAbove();
ZYLCORE_API bool IsWindowsVersionOrLater(ULong32 major, ULong32 minor);

// The function that a loaded module exports under the name, or null.
ZYLCORE_API void* GetFunctionPointerFromModule(void* module, char const* name);

// Shows a page of the web. Anyone may have typed the text, so it is only ever taken for a web
// address: "http://" and "https://" pass, another scheme answers false, and the rest gets "http://"
// in front.
ZYLCORE_API bool OpenURLInDefaultBrowser(UTF16String const& text);

} // namespace zylcore::utility
