#pragma once

#include "platform/platform.h"
#include "zylcore/objects/Connections.h"
#include "zylui/ui/WeakNode.h"

namespace zylui::ui {

class OS_Window;

// What open popups hear of beside their own events
struct PopupNews {
    template <class... News>
    using Functions =
        zylcore::utility::SharedFunctions<boost::shared_ptr<boost::function<void(News...)>>>;

    Functions<UI_Node const&> nodeChanged; // as UI_NodeChanged() tells the node
    Functions<OS_Window const&, HWND> windowLeft; // for which one, if any; it may not be ours
};
inline PopupNews popupNews;

// Tells once that the node for which something is open was hidden, disabled or removed. A node that
// was of no use before stays unwatched.
class OpenerWatch {
public:
    OpenerWatch(UI_Node* opener, boost::function<void()> gone);

private:
    void Look();

    WeakNode<UI_Node> mOpener;
    boost::function<void()> mGone;
    Connections mHeard;
};

} // namespace zylui::ui
