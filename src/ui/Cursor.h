#pragma once

#include "zylui/resources/ResourceManager.h"
#include "zylui/ui/UI_NodeManager.h"

namespace zylui::ui {

// Those that the library shows. Hosts may have others, and other pictures for these.
enum Cursor : int {
    kArrowCursor = 0,
    kTextCursor = 1,
    kSplitColumnsCursor = 10,
    kSplitRowsCursor = 11,
    kOpenHandCursor = 13,
    kClosedHandCursor = 14,
    kLeftRightCursor = 15,
    kUpDownCursor = 16,
    kPointingHandCursor = 17,
    kScrubCursor = 18,
    kSmallRingCursor = 21,
    kOnlyUpCursor = 26,
    kOnlyDownCursor = 27,
};

// True, which is what UI_DoCursor() answers when it has shown one
inline bool DisplayCursor(int cursor)
{
    UI_NodeManager::GetConst()->GetResourceManager()->DisplayCursor(cursor);
    return true;
}

} // namespace zylui::ui
