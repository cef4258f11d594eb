#include "zylui/popups/IconFlyoutMenuChangedMessage.h"

#include "zylui/popups/UI_IconFlyoutMenu.h"

namespace zylui::controls {

IconFlyoutMenuChangedMessage::IconFlyoutMenuChangedMessage(UI_IconFlyoutMenu& menu, Long32 index)
    : MessageT(menu)
    , mIndex(index)
{
}

} // namespace zylui::controls
