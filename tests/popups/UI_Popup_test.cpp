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

TEST_F(UI_PopupTest, TheMenuGoesWithWhatItChoosesFor)
{
    struct {
        char const* name;
        std::function<void()> change;
    } const cases[] = {
        {"disabled", [&] { popup->SetDisabled(true); }},
        {"hidden with its page", [&] { content->UI_Show(false); }},
        {"removed", [&] { content->ChildRemove(popup); }},
        {"its page removed", [&] { window.ChildRemove(content); }},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        WaitUntilPopupsReopen();
        desk.Later([&] { desk.Press(VK_DOWN); });
        desk.Later([&] { desk.Press(VK_DOWN); });
        desk.Later(c.change);
        Click(*popup);
        EXPECT_EQ(TakeHeard(), (Heard{"begin", "cancel"}));
        EXPECT_EQ(popup->GetValue(), 0);
        EXPECT_FALSE(popup->GetDownState());

        popup->SetDisabled(false);
        content->UI_Show(true);
        if (!popup->UI_GetParentNode())
            content->ChildPushBack(popup);
        if (!content->UI_GetParentNode())
            window.ChildPushBack(content);
    }
}

TEST_F(UI_PopupTest, AnItemThatIsGoneOrDisabledUnderTheMenuIsNoChoice)
{
    struct {
        char const* name;
        std::function<void()> change;
    } const cases[] = {
        {"gone",
            [&] {
                popup->SetItems({{L"Apple"}, {L"Banana"}});
            }},
        {"all gone", [&] { popup->DeleteAllItems(); }},
        {"disabled", [&] { popup->DisableItem(2, true); }},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        popup->SetItems({{L"Apple"}, {L"Banana"}, {L"Cherry"}});
        popup->SetValue(0);
        WaitUntilPopupsReopen();
        PressLater({VK_UP});
        desk.Later(c.change);
        PressLater({VK_RETURN});
        Click(*popup);
        EXPECT_EQ(TakeHeard(), (Heard{"begin", "cancel"}));
        EXPECT_NE(popup->GetValue(), 2);
    }
}

TEST_F(UI_PopupTest, ComesUpAndEndsItsChangeWhenAnOwnerThrows)
{
    struct {
        char const* name;
        void (*install)(UI_Popup& popup, ui::MessageCallback const& callback);
    } const cases[] = {
        {"at a step",
            [](auto& target, auto const& callback) {
                target.NotifyWhenChangedInteractively(callback);
            }},
        {"at the new value",
            [](auto& target, auto const& callback) { target.NotifyWhenChanged(callback); }},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        WaitUntilPopupsReopen();
        auto const thrower = OnMessage([] { throw std::runtime_error("Not today"); });
        c.install(*popup, thrower);
        PressLater({VK_UP, VK_RETURN});
        Click(*popup);
        thrower->clear();
        EXPECT_FALSE(popup->GetDownState());
        EXPECT_EQ(TakeHeard().back(), "cancel");
    }
}

TEST_F(UI_PopupTest, OpensNothingThatThePressTookAway)
{
    struct {
        char const* name;
        std::function<void()> change;
    } const cases[] = {
        {"disabled", [&] { popup->SetDisabled(true); }},
        {"removed", [&] { content->ChildRemove(popup); }},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        popup->SetOnClickCallback(boost::make_shared<boost::function<void()>>(c.change));
        Click(*popup);
        EXPECT_EQ(TakeHeard(), Heard());
        popup->SetDisabled(false);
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
