/*
 * Drives the view inside a dialog with pressed keys, and checks which button, callback or response
 * answers them. A fixture opens one dialog over the test window and hands out its container.
 * Buttons, fields and callbacks each put a word into the shared list heard, so a test can check
 * who acted and in what order. The later tests build their own dialogs or containers, for
 * subclasses, lifetimes and painting.
 */
#include "support/ControlTest.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/dialogs/UI_DialogViewContainer.h"
#include "zylui/entry/UI_TextEdit.h"
#include "zylui/ui/OS_Dialog.h"

namespace zylui::ui {

namespace {

using controls::UI_TextButton;
using Heard = std::vector<std::string>;

class DialogViewContainerTest : public controls::ControlTest {
protected:
    // Keys go to the active window, so the dialog has to be shown and active before a test presses
    // the first one.
    DialogViewContainerTest()
    {
        dialog.UI_Show(true);
        dialog.UI_Activate();
    }

    boost::intrusive_ptr<UI_TextButton> AddButton(UI_Container& parent, std::string const& name)
    {
        auto const button = Add<UI_TextButton>(parent, {0, 0, 60, 20});
        button->NotifyWhenChanged(OnMessage(name));
        return button;
    }
    UI_Node::NotifyFunction Write(std::string const& what)
    {
        return Callback([this, what] { heard.push_back(what); });
    }

    // Has to stay above container, since members are initialised in the order of their declaration
    // and container is taken out of this dialog.
    OS_Dialog dialog{L"", {100, 100}, {200, 200}, false, window.GetPlatformWindow(), false, false,
        true, false, 0, Flags<ULong32>(), {}};
    UI_DialogViewContainer& container =
        dynamic_cast<UI_DialogViewContainer&>(*dialog.GetViewContainer());
};

// Takes the focus in place of a text field and notes whether the container committed or cancelled
// its pending change.
class CommittingView : public HeardView {
public:
    using HeardView::HeardView;
    void CommitChangeTransaction(CommitChangeReason reason) override
    {
        Write(reason == kCommitChangeReason_Commit ? "commit" : "cancel");
    }
};

} // namespace

// The focused view must hear "commit" before the button hears its press, so that the button's
// owner works with the finished text. A disabled OK button still lets the commit happen, but gives
// no response. Escape shows "Cancel" without a word from the view.
TEST_F(DialogViewContainerTest, ReturnAndEscapePressTheButtons)
{
    auto const field = Add<CommittingView>(container, {0, 50, 50, 20}, "field", heard);
    field->UI_SetWantsKeyboardFocus(true);
    field->UI_GainKeyboardFocus(kFocusMouse);
    auto const ok = AddButton(container, "OK");
    container.SetButtons(ok, AddButton(container, "Cancel"));

    struct {
        char const* name;
        int key;
        std::initializer_list<int> held;
        bool anyModifier, enabled;
        Heard heard;
        UI_DialogViewContainer::Response response;
    } const cases[] = {
        {"Return", VK_RETURN, {}, false, true, {"commit", "OK"},
            UI_DialogViewContainer::kResponseOK},
        {"Return with the button disabled", VK_RETURN, {}, false, false, {"commit"},
            UI_DialogViewContainer::kResponseNone},
        {"Shift and Return", VK_RETURN, {VK_SHIFT}, false, true, {},
            UI_DialogViewContainer::kResponseNone},
        {"any modifier", VK_RETURN, {VK_CONTROL}, true, true, {"commit", "OK"},
            UI_DialogViewContainer::kResponseOK},
        {"Escape, which closes nothing here", VK_ESCAPE, {}, false, true, {"Cancel"},
            UI_DialogViewContainer::kResponseCancel},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        // The container keeps its last response. Without this reset the second case, which expects
        // none, would still see the OK of the first.
        container.SetResponse(UI_DialogViewContainer::kResponseNone);
        // With true, Return presses OK even while Control is held; with false, Shift and Return
        // does nothing at all, not even a commit.
        container.AllowUnmodifiedEnterAndReturnKeys(c.anyModifier);
        ok->UI_SetEnabled(c.enabled);
        desk.Press(c.key, c.held);
        EXPECT_EQ(PopHeard(), c.heard);
        EXPECT_EQ(container.GetResponse(), c.response);
    }
}

// Return first belongs to the field and only then to the OK button. A field of one line ends its
// edit and passes the key on, while one with many lines turns it into "\r\n" and the button hears
// nothing. A read-only one has no use for the key, so OK is pressed and the typed "a" is not taken
// either.
TEST_F(DialogViewContainerTest, TextFieldsKeepReturnWhereTheyNeedIt)
{
    struct {
        char const* name;
        ULong32 flags;
        bool returnCloses, blocked;
        Heard heard;
        wchar_t const* text;
    } const cases[] = {
        {"one line", 0, true, false, {"ended", "OK"}, L"a"},
        {"one line, where Return does not close", 0, false, false, {"ended"}, L"a"},
        {"many lines", controls::kEditTextFlag_Multiline, true, false, {}, L"a\r\n"},
        {"many lines to read", controls::kEditTextFlag_Multiline | controls::kEditTextFlag_ReadOnly,
            true, false, {"ended", "OK"}, L""},
        {"the host keeps dialogs from taking the keys", 0, true, true, {"ended"}, L"a"},
    };
    container.SetOkButton(AddButton(container, "OK"), false);
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        container.SetTextEditReturnClosesDialog(c.returnCloses);
        manager.SetBlockDialogsFromStealingHotTextEditTextKeys(c.blocked);
        auto const field =
            Add<controls::UI_TextEdit>(container, {0, 50, 100, 60}, Flags<ULong32>(c.flags));
        field->UI_GainKeyboardFocus(kFocusMouse);
        field->NotifyWhenEditEnds(
            Callback([this](auto const&, auto*) { heard.push_back("ended"); }));
        desk.Type(L"a");
        desk.Press(VK_RETURN);
        EXPECT_EQ(PopHeard(), c.heard);
        EXPECT_EQ(field->GetValue(), c.text);
        container.ChildRemove(field);
        // Taking the field out can end an edit that is still open, as in the case with many lines,
        // and "ended" would then count for the next case.
        heard.clear();
    }
}

// No button is set as OK here, so the container looks for one with the default appearance. It
// finds "inner" in the group first, and "outer" once the group is hidden.
TEST_F(DialogViewContainerTest, ReturnFindsTheFirstDefaultButtonInside)
{
    auto const group = Add(container, {0, 0, 100, 100});
    auto const inner = AddButton(*group, "inner");
    auto const outer = AddButton(container, "outer");
    auto const focused = AddButton(container, "focused");
    for (auto const& button : {inner, outer})
        button->SetDefaultAppearance(true);

    desk.Press(VK_RETURN);
    group->UI_Show(false);
    desk.Press(VK_RETURN);
    // A focused button takes Return for itself, ahead of any default button, until its legacy
    // activation is switched off; then the key falls to "outer" again.
    focused->SetWantsKeyboardFocus(true);
    focused->UI_GainKeyboardFocus(kFocusMouse);
    desk.Press(VK_RETURN);
    focused->SetSupportLegacyWindowsKeyboardActivation(false);
    desk.Press(VK_RETURN);
    EXPECT_EQ(heard, (Heard{"inner", "outer", "focused", "outer"}));
}

// With neither button set, Escape and Return still leave their responses. Escape came before there
// was a close callback, and only the OK that came after it counts as handled.
TEST_F(DialogViewContainerTest, WithoutButtonsTheCallbacksDecide)
{
    desk.Press(VK_ESCAPE);
    EXPECT_EQ(container.GetResponse(), UI_DialogViewContainer::kResponseCancel);

    container.SetPostCloseCallback(Callback([](UI_DialogViewContainer::Response) { return true; }));
    desk.Press(VK_RETURN);
    EXPECT_EQ(container.GetResponse(), UI_DialogViewContainer::kResponseOK);
    EXPECT_TRUE(container.IsDefaultCloseOkHandled());
    EXPECT_FALSE(container.IsDefaultCloseCancelHandled());

    // From here on the key callbacks take the two keys, and hiding the dialog is heard as well,
    // once.
    container.SetOnReturnKeyCallBack(Write("return"));
    container.SetOnEscapeKeyCallBack(Write("escape"));
    container.SetDialogVisibilityChangedCallback(Write("visibility"));
    desk.Press(VK_RETURN);
    desk.Press(VK_ESCAPE);
    dialog.UI_Show(false);
    EXPECT_EQ(heard, (Heard{"return", "escape", "visibility"}));
}

// The dialog acts on characters that reach it, and Return makes one.
// Here Tab goes on to the next page.
TEST_F(DialogViewContainerTest, ASubclassDecidesWhatTabDoes)
{
    // Looks at each key before the base class does. Returning true for Tab uses the key up, so the
    // focus does not move on to the second field; the other keys go to the base class as usual.
    struct Pages : UI_DialogViewContainer {
        bool UI_DoKeyboardEvent(UI_Node* target, KeyboardEvent const& event) override
        {
            bool const isTab = event.IsActionKeyDown() && event.CompareShortcut(kKeyCodeTab, {});
            // Adds 1 for Tab and 0 for other keys, which takes page from 1 to 2 in this test.
            page += isTab;
            return isTab || UI_DialogViewContainer::UI_DoKeyboardEvent(target, event);
        }
        int page = 1;
    };
    auto const pages = Add<Pages>(window, {0, 0, 400, 300});
    auto const name = Add<controls::UI_TextEdit>(*pages, {10, 10, 80, 20});
    Add<controls::UI_TextEdit>(*pages, {10, 40, 80, 20});
    Click(*name);
    desk.Press(VK_TAB);
    EXPECT_EQ(pages->page, 2);
    EXPECT_TRUE(name->UI_HasKeyboardFocus(/*leafOnly=*/false));
}

// The container gets a key before the dialog around it. Where a button or callback has taken it,
// the dialog's own OnReturnKey or OnEscapeKey must stay silent, or one press would act twice.
TEST_F(DialogViewContainerTest, AKeyActsOnce)
{
    class HeardDialog : public OS_Dialog {
    public:
        HeardDialog(std::vector<std::string>& words)
            : OS_Dialog(L"", {0, 0}, {50, 50}, false, HWND(), false, false, true, false, 0,
                Flags<ULong32>(), {})
            , mHeard(words)
        {
        }
        void OnReturnKey() override { mHeard.push_back("dialog"); }
        void OnEscapeKey() override { mHeard.push_back("dialog"); }

    private:
        // Refers to the list of the fixture, which outlives the dialog as that is local to the
        // test.
        std::vector<std::string>& mHeard;
    };
    HeardDialog other(heard);
    auto& inside = dynamic_cast<UI_DialogViewContainer&>(*other.GetViewContainer());
    other.UI_Show(true);
    other.UI_Activate();

    inside.SetOkButton(AddButton(inside, "OK"), false);
    inside.SetOnEscapeKeyCallBack(Write("escape"));
    desk.Press(VK_RETURN);
    desk.Press(VK_ESCAPE);
    EXPECT_EQ(PopHeard(), (Heard{"OK", "escape"}));

    // With no OK button left, the container passes Return on, and now the dialog itself hears it.
    inside.SetOkButton(nullptr, false);
    desk.Press(VK_RETURN);
    EXPECT_EQ(PopHeard(), Heard{"dialog"});
}

// The dialog stays open, but the window below it is active and has the focus, so its Escape must
// not reach the container's callback.
TEST_F(DialogViewContainerTest, LeavesTheKeysOfOtherWindowsAlone)
{
    container.SetOnEscapeKeyCallBack(Write("escape"));
    window.UI_SetWantsKeyboardFocus(true);
    window.UI_Activate();
    desk.Press(VK_ESCAPE);
    EXPECT_EQ(heard, Heard());
}

// The container listens to a button that it does not own alone. It has to stop listening when it
// goes, or the press after the block would call into a destroyed object. The test has no
// expectation of its own: it passes when that press returns.
TEST_F(DialogViewContainerTest, ButtonsMayOutliveIt)
{
    auto const button = Show(new UI_TextButton, {0, 0, 60, 20});
    {
        boost::intrusive_ptr<UI_DialogViewContainer> const dying(new UI_DialogViewContainer);
        dying->SetOkButton(button, true);
    }
    button->PerformAction(true, Flags<unsigned char>(), false);
}

// Reads two pixels halfway down the left edge of a window 50 high: the border at x = 0 and the
// background at x = 1. So the border has to be one pixel wide, with and without a frame.
TEST_F(DialogViewContainerTest, DrawsTheBackgroundAndTheBorderOfTheTheme)
{
    for (bool const frameless : {false, true}) {
        OS_Dialog plain(L"", {0, 0}, {50, 50}, false, HWND(), false, frameless, true, true,
            WS_POPUP, Flags<ULong32>(), {});
        dynamic_cast<UI_DialogViewContainer&>(*plain.GetViewContainer()).SetDrawBorder(true);
        plain.UI_Show(true);
        auto const picture = desk.GetScreenshot(plain.GetPlatformWindow());
        EXPECT_EQ(picture.At(0, 25), ToPixel(GetColor(kColorFrame)));
        EXPECT_EQ(picture.At(1, 25), ToPixel(GetColor(kColorWindow)));
    }
}

} // namespace zylui::ui
