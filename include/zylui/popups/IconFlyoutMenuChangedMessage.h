#pragma once

#include "zylui/popups/UI_IconFlyoutMenu.h"
#include "zylui/ui/MessageT.h"

namespace zylui::controls {

// The menu closed, with the position of the chosen row or with -1.
class ZYLUI_API IconFlyoutMenuChangedMessage : public ui::MessageT<ui::UI_Node> {
public:
    IconFlyoutMenuChangedMessage(UI_IconFlyoutMenu& menu, Long32 index)
        : MessageT(menu)
        , mIndex(index)
    {
    }

    Long32 GetItemIndex() const { return mIndex; }

private:
    Long32 mIndex;
};

} // namespace zylui::controls
