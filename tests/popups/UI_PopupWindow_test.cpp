/*
 * Checks when a popup window closes, and that it does so through its parent. One parent shows and
 * hides the popup by its own means, the other uses what UI_PopupParent brings along. The tests
 * open the popup, let people turn elsewhere and then ask whether it is still shown.
 */
#include "zylui/popups/UI_PopupWindow.h"

#include "support/ControlTest.h"

namespace zylui::controls {

namespace {

// Shows and hides its popup in its own way.
class OwnOpener : public ui::UI_SubView, public UI_PopupParent {
public:
    void OpenPopup(boost::intrusive_ptr<UI_PopupWindow> popup) override
    {
        mShown = popup;
        popup->UI_Show(true);
        popup->UI_Activate();
    }
    void ClosePopup() override { mShown->UI_Show(false); }

private:
    boost::intrusive_ptr<UI_PopupWindow> mShown;
};

class Opener : public ui::UI_SubView, public UI_PopupParent { };

class StayingPopup : public UI_PopupWindow {
public:
    using UI_PopupWindow::UI_PopupWindow;

    // With this answer a press or a wheel turn elsewhere does not close the popup.
    bool UI_DoPreMouseEvent(ui::UI_Node*, ui::MouseEvent const&) override { return false; }
    void UI_ActivationChanged(WindowActivation activation) override
    {
        // Goes past UI_PopupWindow to the class below it, so that the loss of activation does not
        // close the popup either.
        OS_PopupWindow::UI_ActivationChanged(activation);
    }
};

class PopupWindowTest : public ControlTest {
protected:
    // The parent's own type is kept as a template parameter, because it is needed both as a view,
    // for the draw supplier, and as a popup parent.
    template <class Popup, class Parent> boost::intrusive_ptr<UI_PopupWindow> Make(Parent& parent)
    {
        boost::intrusive_ptr<UI_PopupWindow> const popup(
            new Popup(parent.UI_GetDrawSupplier(), &parent));
        popup->UI_SetGlobalStructureRect({10, 40, 100, 60});
        return popup;
    }
};

} // namespace

TEST_F(PopupWindowTest, AsksItsParentToCloseItHoweverItWasShown)
{
    auto const parent = Show(new OwnOpener, {10, 10, 50, 20});
    auto const popup = Make<UI_PopupWindow>(*parent);
    std::pair<char const*, std::function<void()>> const ways[] = {
        {"a key", [this] { desk.Press(VK_ESCAPE); }},
        {"a press on it",
            [&] {
                Click(*popup, {5, 5});
            }},
        {"a press elsewhere",
            [this] {
                Click(*content, {300, 200});
            }},
        {"the wheel elsewhere",
            [this] {
                MoveTo(*content, {300, 200});
                desk.Wheel(1);
            }},
        {"another window", [this] { window.UI_Activate(); }},
    };
    for (auto const& [name, leave] : ways) {
        // The popup is shown without the help of UI_PopupParent here, so it can close only if it
        // calls the ClosePopup() of this parent.
        parent->OpenPopup(popup);
        desk.Run();
        EXPECT_TRUE(popup->UI_IsShown()) << name;
        leave();
        desk.Run();
        EXPECT_FALSE(popup->UI_IsShown()) << name;
    }
}

TEST_F(PopupWindowTest, MayStayWhilePeopleWorkElsewhere)
{
    auto const opener = Show(new Opener, {10, 10, 50, 20});
    auto const popup = Make<StayingPopup>(*opener);
    opener->OpenPopup(popup);
    Click(*content, {300, 200});
    EXPECT_TRUE(popup->UI_IsShown());
    // Shows that the popup was merely staying and that its parent can still close it.
    opener->ClosePopup();
    EXPECT_FALSE(popup->UI_IsShown());
}

} // namespace zylui::controls
