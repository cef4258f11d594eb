#pragma once

#include "zylui/Export.h"
#include "zylui/Types.h"
#include "zylui/ui/MessageT.h"

namespace zylui::controls {

class UI_IconFlyoutMenu;

// The menu closed, with the position of the chosen row or with -1.
class ZYLUI_API IconFlyoutMenuChangedMessage : public ui::MessageT<ui::UI_Node> {
public:
    IconFlyoutMenuChangedMessage(UI_IconFlyoutMenu& menu, Long32 index);

    Long32 GetItemIndex() const { return mIndex; }

private:
    Long32 mIndex;
};

} // namespace zylui::controls
