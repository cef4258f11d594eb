#pragma once

#include "platform/base/text.h"

namespace platform {

// The interface font by the name that callers know, and the free one that is drawn in its place. Its
// letters are as wide, and its digits are all of one width.
constexpr wchar_t kInterfaceFont[] = L"Tahoma";

inline std::string GetFontFamily(std::wstring_view name)
{
    return name == kInterfaceFont ? "Roboto" : ToUtf8(name);
}

} // namespace platform
