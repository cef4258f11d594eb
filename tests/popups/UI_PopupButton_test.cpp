/*
 * Opens a popup button's menu, picks by keys and checks that commands are heard from the open menu
 * only, and again when the same one is chosen twice.
 */
#include "zylui/popups/UI_PopupButton.h"

#include "support/PopupTest.h"

namespace zylui::controls {

class UI_PopupButtonTest : public PopupTest {
protected:
    void Choose(int key)
    {
        WaitUntilPopupsReopen();
        Click(*button);
        desk.Press(key);
        desk.Press(VK_RETURN);
    }

    boost::intrusive_ptr<UI_PopupButton> button = ShowPopup<UI_PopupButton>();
};

TEST_F(UI_PopupButtonTest, GivesTheSameCommandAgainWhoeverPreparesTheMenu)
{
    auto const fill = [](UI_Popup& popup) { popup.SetItems({L"Cut", L"Copy"}); };
    // Without a callback End reaches item 2; fill leaves just Cut and Copy, so it reaches 1. The
    // bare menu goes first, since fill replaces the items that it needs.
    for (UI_Popup::MenuFunction const& prepare : {UI_Popup::MenuFunction(), {fill}}) {
        button->SetPreShowMenuCallback(prepare);
        for (int i = 0; i < 2; ++i) {
            Choose(VK_END);
            EXPECT_EQ(PopHeard(),
                (Heard{"begin", prepare ? "changed 1" : "changed 2", "continue", "finish"}));
        }
    }
}

TEST_F(UI_PopupButtonTest, GivesNoCommandWhileItsMenuIsClosed)
{
    button->SetAlwaysNotify(true);
    button->SetKeyboardSearchableWhenNotEditable(true);
    Choose(VK_DOWN);
    PopHeard();
    for (bool const takesWheel : {false, true}) {
        // Even with the wheel allowed, a closed menu must stay silent.
        button->SetAllowMouseScroll(takesWheel);
        desk.Wheel(-1);
    }
    for (int const key : {VK_DOWN, VK_UP, VK_HOME, VK_END, int('B')})
        desk.Press(key);
    EXPECT_EQ(PopHeard(), Heard());
}

} // namespace zylui::controls
