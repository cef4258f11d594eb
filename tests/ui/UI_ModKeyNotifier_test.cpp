/*
 * Records what the notifier reports while a simulated desk presses modifier keys and while the
 * program is left and entered again.
 */
#include "support/NodeTest.h"
#include "zylui/ui/KeyboardCode.h"
#include "zylui/ui/UI_ModKeyNotifier.h"

#include <gmock/gmock.h>

namespace zylui::ui {

using ::testing::ElementsAre;

using UI_ModKeyNotifierTest = NodeTest;

TEST_F(UI_ModKeyNotifierTest, TellsOfChangedModifiersOnly)
{
    TestWindow window;
    window.UI_Show(true);
    window.UI_Activate();
    std::vector<int> modifiers;
    UI_ModKeyNotifier::ModKeyChangedFunction const function =
        Callback([&](Flags<unsigned char> keys) { modifiers.push_back(keys.GetValue()); });
    UI_ModKeyNotifier::Get().InstallModKeyChangedFunction(function);

    // Shift and control go down in turn and shift is let go first; the 'A' itself adds no report.
    desk.Press('A', {VK_SHIFT, VK_CONTROL});
    EXPECT_THAT(
        modifiers, ElementsAre(kModKeyShift, kModKeyShift | kModKeyControl, kModKeyControl, 0));
    desk.Press('A');
    EXPECT_EQ(modifiers.size(), 4u);

    desk.SwitchAway();
    desk.Hold(VK_SHIFT);
    EXPECT_EQ(modifiers.size(), 4u);
    // Shift went down unheard, so the return has to report it.
    desk.SwitchBack();
    EXPECT_EQ(modifiers.back(), kModKeyShift);
    desk.Release(VK_SHIFT);

    // The callback writes to a local vector, so it is emptied before that goes.
    function->clear();
    desk.Press('A', {VK_SHIFT});
    EXPECT_EQ(modifiers.size(), 6u);
}

} // namespace zylui::ui
