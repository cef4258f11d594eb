#pragma once

#include "zylui/toolbars/ToolBarItemInfo.h"

namespace zylui::controls {

// What the drag of a tool carries: its identifier and that of its tool bar.
constexpr wchar_t const* kDraggedPictureItem = L"ZYL/PictureToolBarItem"; // controls too
constexpr wchar_t const* kDraggedSpacerItem = L"ZYL/SpacerToolBarItem";

UTF16String MakeToolText(ULong32 toolID, UTF16String const& toolBarID);

} // namespace zylui::controls
