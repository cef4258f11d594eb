#pragma once

#include "zylui/drawbot/ColorRGBA.h"
#include "zylui/platform/testing/testdesk.h"
#include "zylui/ui/MouseEvent.h"
#include "zylui/ui/OS_NodeManager.h"
#include "zylui/ui/OS_Window.h"
#include "zylui/ui/UI_SubView.h"
#include "zylui/utility/StartupShutdownGdiPlus.h"

#include <gtest/gtest.h>

#include <string>
#include <utility>
#include <vector>

namespace zylui::ui {

class TestNodeManager : public OS_NodeManager {
public:
    TestNodeManager() { OS_Window::UI_Initialize(nullptr); }
    ~TestNodeManager() override = default;
};

// A top-level window on the desk. Its client area begins at its upper left corner.
class TestWindow : public OS_Window {
public:
    explicit TestWindow(RectT<Long32> const& rect = {100, 100, 400, 300})
    {
        UI_CreateWindow(L"", nullptr, rect, WS_POPUP, 0);
    }
};

// A view with a name, whose subclasses write down what happens to it.
class HeardView : public UI_SubView {
public:
    HeardView(UTF8String const& name, std::vector<std::string>& heard)
        : mHeard(heard)
    {
        UI_SetNodeID(name);
    }

protected:
    void Write(std::string const& what) const { mHeard.push_back(what); }

private:
    std::vector<std::string>& mHeard;
};

// What a capture of the mouse begins with
inline MouseEvent MakePress()
{
    return {PointerEvent::kActionDown, kLeftButton, 1, {0, 0}, Flags<unsigned char>(), {}, {0, 0},
        PointerEvent::kSubTypeMouse};
}

// As it shows in a screenshot
inline unsigned ToPixel(drawbot::ColorRGBA const& color)
{
    auto const byte = [](float channel) { return static_cast<unsigned>(channel * 255 + 0.5f); };
    return 0xFF000000 | byte(color.GetRed()) << 16 | byte(color.GetGreen()) << 8
        | byte(color.GetBlue());
}

// A desk with a node manager. Parts of a test write down in `heard` what happens to them.
class NodeTest : public ::testing::Test {
protected:
    std::vector<std::string> PopHeard() { return std::exchange(heard, {}); }

    // A shown view at the end of the parent's children
    template <class View = UI_SubView, class... Arguments>
    static boost::intrusive_ptr<View> Add(
        UI_Container& parent, RectT<float> const& frame, Arguments&&... arguments)
    {
        boost::intrusive_ptr<View> const view(new View(std::forward<Arguments>(arguments)...));
        view->UI_SetLocalRectF(frame);
        view->UI_Show(true);
        parent.ChildPushBack(view);
        return view;
    }

    std::vector<std::string> heard; // also by what the manager ends when it dies
    platform::TestDesk desk;
    utility::StartupShutdownGdiPlus const gdiplus;
    TestNodeManager manager;
};

} // namespace zylui::ui
