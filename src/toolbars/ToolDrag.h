#pragma once

#include "zylui/toolbars/ToolBarItemInfo.h"

#include <optional>

namespace zylui::controls {

// What the drag of a tool carries: its identifier and that of its tool bar.
constexpr wchar_t const* kDraggedPictureItem = L"ZYL/PictureToolBarItem"; // controls too
constexpr wchar_t const* kDraggedSpacerItem = L"ZYL/SpacerToolBarItem";

UTF16String MakeToolText(ULong32 toolID, UTF16String const& toolBarID);
// None for tools of other bars, and for what is no tool
std::optional<ULong32> ReadToolText(UTF16String const& text, UTF16String const& toolBarID);

} // namespace zylui::controls
