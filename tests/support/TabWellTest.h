#pragma once

#include "support/ControlTest.h"
#include "zylui/containers/UI_TabItem.h"
#include "zylui/containers/UI_TabWell.h"
#include "zylui/containers/UI_TabsContainer.h"

namespace zylui::controls {

// A tab well that writes down what it tells its owner.
class TabWellTest : public ControlTest {
protected:
    class TestWell : public UI_TabWell {
    public:
        using UI_TabWell::GetTabScrollbar;
        using UI_TabWell::UI_TabWell;
    };

    TabItemActionFunction WriteActions()
    {
        return Callback([this](TabItemAction action, int index, RectT<Long32> const* rect) {
            constexpr char const* kNames[] = {"select", "hover over", "grip", "close",
                "choose view of", "open menu of", "", "show", "hide", "lock", "ask about",
                "wheel to"};
            heard.push_back(std::string(kNames[action]) + ' ' + std::to_string(index));
            place = rect ? *rect : RectT<Long32>();
            if (onAction)
                onAction(action, index);
        });
    }

    void AddTabs(std::initializer_list<wchar_t const*> names)
    {
        for (wchar_t const* const name : names)
            well->AddTab(well->GetTabsContainer()->ChildSize(), name, /*canClose=*/true,
                /*showGripper=*/true, /*tabless=*/false);
    }

    RectT<Long32> place; // that came with the last action
    std::function<void(TabItemAction action, int index)> onAction;
    boost::intrusive_ptr<TestWell> well =
        Show(new TestWell(WriteActions(), /*showFlyout=*/true), {0, 0, 400, 21});
};

} // namespace zylui::controls
