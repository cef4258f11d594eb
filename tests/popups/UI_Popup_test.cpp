#include "zylui/popups/UI_Popup.h"

#include "support/PopupTest.h"

namespace zylui::controls {

class UI_PopupTest : public PopupTest {
protected:
    boost::intrusive_ptr<UI_Popup> popup = ShowPopup();
};

// The menu

TEST_F(UI_PopupTest, TellsTheOwnerOfEachWayToChooseAndToDismiss)
{
    struct {
        char const* name;
        std::vector<int> keys;
        bool alwaysNotify;
        Heard heard;
    } const cases[] = {
        {"another item", {VK_DOWN, VK_DOWN, VK_RETURN}, false,
            {"begin", "changed 1", "continue", "finish"}},
        {"the current item", {VK_DOWN, VK_RETURN}, false, {"begin", "cancel"}},
        {"the current item, for an owner who wants to know", {VK_DOWN, VK_RETURN}, true,
            {"begin", "changed 0", "continue", "finish"}},
        {"nothing", {VK_DOWN, VK_DOWN, VK_ESCAPE}, false, {"begin", "cancel"}},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        popup->SetValue(0);
        popup->SetAlwaysNotify(c.alwaysNotify);
        TakeHeard();
        WaitUntilPopupsReopen();
        desk.Later([&] { EXPECT_TRUE(popup->GetDownState()); });
        PressLater(c.keys);
        Click(*popup);
        EXPECT_EQ(TakeHeard(), c.heard);
        EXPECT_FALSE(popup->GetDownState());
    }
}

// Keys and wheel

TEST_F(UI_PopupTest, StepsPastItemsThatCannotBeChosen)
{
    popup->SetItems({{L"A"}, {L"B"}, {L"off"}, {L""}, {L"C"}, {L"skipped"}});
    popup->DisableItem(2, true);
    popup->SetItemIncrementable(5, false);
    popup->UI_GainKeyboardFocus(ui::kFocusMouse);
    struct {
        int key;
        long long from, to;
    } const cases[] = {
        {VK_DOWN, 0, 1}, {VK_DOWN, 1, 4}, {VK_DOWN, 4, 4}, {VK_UP, 4, 1}, {VK_UP, 0, 0},
        {VK_HOME, 4, 0}, {VK_PRIOR, 4, 0}, {VK_END, 0, 4}, {VK_NEXT, 1, 4}, {VK_LEFT, 1, 1},
        {VK_END, -1, 4}, {VK_HOME, -1, 0}, {VK_UP, -1, 0}, {VK_DOWN, -1, 0},
        {VK_DOWN, 100, 0}, // the list was longer
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(testing::Message() << "key " << c.key << " from " << c.from);
        popup->SetValue(c.from);
        TakeHeard();
        desk.Press(c.key);
        EXPECT_EQ(popup->GetValue(), c.to);
        EXPECT_EQ(TakeHeard(),
            c.from == c.to
                ? Heard()
                : Heard({"changed " + std::to_string(c.to), "begin", "continue", "finish"}));
    }
}

TEST_F(UI_PopupTest, TheWheelStepsUnlessItIsThePages)
{
    MoveTo(*popup, {5, 5});
    desk.Wheel(-2);
    EXPECT_EQ(popup->GetValue(), 2);
    desk.Wheel(1);
    EXPECT_EQ(popup->GetValue(), 1);
    popup->SetAllowMouseScroll(false);
    desk.Wheel(1);
    EXPECT_EQ(popup->GetValue(), 1);
}

} // namespace zylui::controls
