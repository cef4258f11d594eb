#pragma once

#include "zylui/platform/desktop/desktop.h"

#include <memory>
#include <vector>

using XDisplay = struct _XDisplay;
struct xcb_connection_t;

namespace platform {

// The monitors that are on, as they stand now, with what panels leave free on each.
class XScreens {
public:
    explicit XScreens(XDisplay* display);
    std::vector<Desktop::Screen> Read() const;

private:
    using Numbers = std::vector<std::uint32_t>;

    std::vector<Numbers> Ask(std::vector<std::uint32_t> const& windows, char const* name) const;
    Numbers AskDesktop(char const* name) const { return Ask({mRoot}, name).front(); }
    RECT GetWholeArea() const;
    void LeaveOutPanels(std::vector<Desktop::Screen>& screens) const;

    XDisplay* const mDisplay;
    std::uint32_t const mRoot;
    std::unique_ptr<xcb_connection_t, void (*)(xcb_connection_t*)> const mConnection;
};

} // namespace platform
