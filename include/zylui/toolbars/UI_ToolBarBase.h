#pragma once

#include "zylcore/objects/RefCountedObject.h"
#include "zylcore/objects/SharedFunctions.h"
#include "zylui/Export.h"
#include "zylui/Types.h"

#include <boost/function.hpp>

namespace zylui::controls {

// What the popups of a tool bar know of it.
class ZYLUI_API UI_ToolBarBase {
public:
    using ClosingFunction = boost::shared_ptr<boost::function<void()>>;
    using ClosingFunctions = zylcore::utility::SharedFunctions<ClosingFunction>;

    // A popup wants to close.
    virtual void PopupWindowClosing() = 0;

    // The same for popups that may outlive the tool bar. Then it does nothing.
    ClosingFunction GetClosingFunction_()
    {
        return mHeard.Add([this] {
            using namespace zylcore::utility;
            auto const keepAlive = HoldIfCounted(dynamic_cast<RefCountedObject*>(this));
            PopupWindowClosing();
        });
    }

protected:
    UI_ToolBarBase() = default;
    ~UI_ToolBarBase() = default;

private:
    Connections mHeard;
};

} // namespace zylui::controls
