#pragma once

#include "zylcore/objects/Connections.h"
#include "zylui/platform/platform.h"
#include "zylui/ui/WeakNode.h"

#include <algorithm>
#include <vector>

namespace zylui::ui {

class OS_Window;

// What open popups hear of beside their own events
struct PopupNews {
    template <class... News>
    using Functions =
        zylcore::utility::SharedFunctions<boost::shared_ptr<boost::function<void(News...)>>>;

    // Follows each call of UI_NodeChanged(). Layouts make many, so only openers are told of.
    void TellOfChange(UI_Node const& node) const
    {
        if (std::find(openers.begin(), openers.end(), &node) != openers.end())
            openerChanged.Tell(node);
    }

    Functions<UI_Node const&> openerChanged;
    std::vector<UI_Node const*> openers; // of open popups
    Functions<OS_Window const&, HWND> windowLeft; // for which one, if any; it may not be ours
    Functions<> modalBegins; // and would lie under them
    Functions<UI_Node&, bool&> escapeInDialog; // true when it was for one opened there
};
inline PopupNews popupNews;

// Calls `gone` once, when the node that opened a popup or menu is hidden, disabled or removed. When
// it was so before, nothing is watched.
class OpenerWatch {
public:
    OpenerWatch(UI_Node* opener, boost::function<void()> gone);
    ~OpenerWatch();
    OpenerWatch(OpenerWatch const&) = delete;
    OpenerWatch& operator=(OpenerWatch const&) = delete;

private:
    void CheckOpener();
    void EndWithOpener();

    WeakNode<UI_Node> mOpener;
    UI_Node const* const mWatched; // may have died
    boost::function<void()> mGone;
    Connections mHeard;
};

} // namespace zylui::ui
