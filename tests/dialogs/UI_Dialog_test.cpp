/*
 * Opens real dialogs and lets simulated people answer them by clicks, keys, letters and a screen
 * reader. Because RunModal returns only when the dialog is over, a test first queues its steps
 * with InDialog, in the order in which they are to run, and then calls RunModal and checks the
 * response. Other tests show the dialog as a palette with UI_Show and act on it directly. Much of
 * the file is about text that is still being edited when an answer comes: whether it is reported,
 * refused or taken back. The rest covers focus, lifetimes, nested lists and remembered positions.
 */
#include "support/DialogTest.h"
#include "support/TemporaryFolder.h"
#include "zylcore/threads/Threads.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/dialogs/UI_MessageBox.h"
#include "zylui/drawbot/OSSurfaceP.h"
#include "zylui/entry/ShortcutField.h"
#include "zylui/entry/UI_SearchBox.h"
#include "zylui/lists/UI_MultiColumnTree.h"
#include "zylui/popups/UI_PicturePopupListBox.h"
#include "zylui/popups/UI_Popup.h"
#include "zylui/ui/KeyboardEvent.h"
#include "zylui/ui/KeyboardFocus.h"
#include "zylui/ui/NodeAccessibility.h"
#include "zylui/ui/OS_Event.h"
#include "zylui/ui/OS_MonitorInfo.h"
#include "zylui/ui/PrefManager.h"

namespace zylui::ui {
namespace {

using controls::UI_TextButton;
using Container = UI_DialogViewContainer;

// Keeps the two buttons of the dialog that was made last. Tables of steps are often built before
// Make has run, so their lambdas capture this and look up ok and cancel only when the step runs.
class UI_DialogTest : public OpenDialogTest {
protected:
    // Makes a dialog with a content area of 200 by 100 and its OK and Cancel buttons, and replaces
    // those in ok and cancel. The ID is also the name under which its position is remembered, so
    // tests about positions pass one of their own.
    boost::intrusive_ptr<UI_Dialog> Make(UTF8String const& id = "UI_Dialog")
    {
        boost::intrusive_ptr<UI_Dialog> const dialog(new UI_Dialog(supplier, L"Scene", {200, 150},
            {200, 100}, /*resizable=*/false, content.get(), /*center=*/false));
        dialog->UI_SetNodeID(id);
        ok = Add<UI_TextButton>(*dialog->GetViewContainer(), {10, 70, 80, 20});
        cancel = Add<UI_TextButton>(*dialog->GetViewContainer(), {100, 70, 80, 20});
        dialog->SetButtons(ok, cancel);
        return dialog;
    }
    boost::intrusive_ptr<controls::UI_TextEdit> AddField(UI_Dialog& dialog)
    {
        return Add<controls::UI_TextEdit>(*dialog.GetViewContainer(), {10, 10, 100, 20});
    }

    // Control and A selects what is there, so the typed text replaces the old value instead of
    // being added to it.
    void ClickAndType(controls::UI_TextEdit const& field, wchar_t const* text)
    {
        Click(field);
        desk.Press('A', {VK_CONTROL});
        desk.Type(text);
    }
    // Presses a button the way a screen reader does, with no mouse, key or change of focus
    // beforehand.
    static void PressByReader(UI_TextButton& button)
    {
        // A new object already comes with one reference. The pointer takes that one over; adding
        // another would keep the object alive for good.
        boost::intrusive_ptr<accessibility::NodeAccessibility> const read(
            new accessibility::NodeAccessibility(button.Acc_GetAccessibilityHandler()),
            /*add_ref=*/false);
        // CHILDID_SELF in a VT_I4 means the button itself and not one of its children.
        VARIANT id = {};
        id.vt = VT_I4;
        id.lVal = CHILDID_SELF;
        read->accDoDefaultAction(id);
    }

    boost::intrusive_ptr<UI_TextButton> ok, cancel;
};

// Five ways to answer lead to two responses. Alt and F4 stands for the close box, which counts as
// Cancel.
TEST_F(UI_DialogTest, ClosesWithTheAnswerThatPeopleGive)
{
    struct {
        char const* name;
        std::function<void()> answer;
        Container::Response response;
    } const cases[] = {
        {"OK", [this] { Click(*ok); }, Container::kResponseOK},
        {"Cancel", [this] { Click(*cancel); }, Container::kResponseCancel},
        {"Return", [this] { desk.Press(VK_RETURN); }, Container::kResponseOK},
        {"Escape", [this] { desk.Press(VK_ESCAPE); }, Container::kResponseCancel},
        {"the close box", [this] { desk.Press(VK_F4, {VK_MENU}); }, Container::kResponseCancel},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        auto const dialog = Make();
        InDialog(c.answer);
        // Queued after the answer, so that an answer that fails to close the dialog shows as a
        // failed expectation and not as a test that hangs in RunModal.
        CloseInTheEnd();
        dialog->RunModal();
        EXPECT_EQ(dialog->GetResponse(), c.response);
        EXPECT_FALSE(dialog->UI_IsShown());
        desk.Run();
    }
}

// "Delete?" says nothing by itself the next time.
// Such as a field that takes every key
TEST_F(UI_DialogTest, ReturnAndEscapeAnswerItAndAreNoShortcuts)
{
    for (int const key : {VK_RETURN, VK_ESCAPE}) {
        auto const dialog = Make();
        auto const field =
            Add<controls::ShortcutField>(*dialog->GetViewContainer(), {10, 10, 100, 20});
        // Gives the field Control and S first, so that it holds the focus and a known shortcut
        // when Return or Escape comes.
        InDialog([&] {
            Click(*field);
            desk.Press('S', {VK_CONTROL});
        });
        InDialog([this, key] { desk.Press(key); });
        CloseInTheEnd();
        dialog->RunModal();
        EXPECT_EQ(dialog->GetResponse(),
            key == VK_RETURN ? Container::kResponseOK : Container::kResponseCancel);
        KeyboardCode code;
        Flags<unsigned char> modifiers;
        // Control is still there, so the field has not taken the bare Return or Escape as its new
        // shortcut; that would have left no modifiers.
        field->GetKeyboardCode(code, modifiers);
        EXPECT_EQ(modifiers, Flags<unsigned char>(kModKeyControl));
        desk.Run();
    }
}

// What it waits for came first. Nobody would close it any more.
TEST_F(UI_DialogTest, IsOverAtOnceWhenItIsClosedBeforeItOpens)
{
    auto const dialog = Make();
    // Closes the dialog before it has run. The first RunModal must then return at once with OK,
    // without waiting for an answer.
    dialog->DefaultCloseOk();
    CloseInTheEnd();
    dialog->RunModal();
    EXPECT_EQ(dialog->GetResponse(), Container::kResponseOK);
    // The early close counts for one run only. The second run opens as usual and waits for this
    // Escape.
    InDialog([this] { desk.Press(VK_ESCAPE); });
    CloseInTheEnd();
    dialog->RunModal();
    EXPECT_EQ(dialog->GetResponse(), Container::kResponseCancel) << "the next time";
}

// A host that paints its own background, in plain red, so that a pixel of another colour must come
// from something drawn above it.
class Splash : public UI_Dialog {
public:
    using UI_Dialog::UI_Dialog;

    bool UI_PaintBackground(OS_Event* event) override
    {
        // The event carries the device context to paint on in its WParam, as WM_ERASEBKGND does.
        drawbot::OSSurfaceP const surface(
            UI_GetDrawSupplier(), reinterpret_cast<HDC>(event->GetWParam()), nullptr);
        surface.Get()->PaintRect({1, 0, 0, 1}, UI_GetLocalRectF(false));
        return true;
    }
};

// The container of a frameless dialog must not paint over its host. An empty text leaves all 2400
// pixels red, "Loading" changes some, and clearing the text has to bring the red back where the
// letters were.
TEST_F(UI_DialogTest, WithoutAFrameTheBackgroundThatItsHostPaintsShows)
{
    boost::intrusive_ptr<Splash> const splash(new Splash(supplier, L"", {100, 100}, {60, 40},
        /*resizable=*/false, content.get(), /*center=*/false, /*frameless=*/true));
    auto const text = Add<controls::UI_StaticText>(*splash->GetViewContainer(), {5, 5, 50, 20});
    splash->UI_Show(true);
    auto const countOthers = [&] {
        desk.Run();
        auto const picture = desk.GetScreenshot(splash->GetPlatformWindow());
        int count = 0;
        for (int y = 0; y < 40; ++y) {
            // Adds 1 for each pixel that is not opaque red, 0xFFFF0000.
            for (int x = 0; x < 60; ++x)
                count += picture.At(x, y) != 0xFFFF0000;
        }
        return count;
    };
    EXPECT_EQ(countOthers(), 0);
    text->SetValue(L"Loading");
    EXPECT_GT(countOthers(), 0);
    text->SetValue(L"");
    EXPECT_EQ(countOthers(), 0);
}

// Runs the same dialog and the same message box four times in turn, and each response has to come
// from its own run. In the last round both are hidden with no answer: the dialog then says None
// although its run before said OK, and the message box says Cancel.
TEST_F(UI_DialogTest, MayBeKeptAndOpensEachTime)
{
    auto const dialog = Make();
    boost::intrusive_ptr<dialogs::UI_MessageBox> const box(
        new dialogs::UI_MessageBox(supplier, L"", L"Delete?", 1 | 2048, dialogs::UI_MessageBox::kOK,
            dialogs::UI_MessageBox::kNoIcon, content.get(), 0, 0, 0, nullptr));
    std::vector<int> responses;
    for (int const key : {VK_RETURN, VK_ESCAPE, VK_RETURN, 0}) {
        // The key 0 stands for hiding. GetOpen looks up whatever dialog is open at that moment, so
        // one lambda serves both the dialog and the message box.
        auto const answer = [&] { key ? desk.Press(key) : GetOpen<UI_Dialog>().UI_Show(false); };
        InDialog(answer);
        CloseInTheEnd();
        dialog->RunModal();
        responses.push_back(dialog->GetResponse());
        InDialog(answer);
        CloseInTheEnd();
        box->RunModal();
        responses.push_back(box->GetResponse());
        desk.Run();
    }
    using Box = dialogs::UI_MessageBox;
    EXPECT_EQ(responses,
        (std::vector<int>{Container::kResponseOK, Box::kOK, Container::kResponseCancel,
            Box::kCancel, Container::kResponseOK, Box::kOK, Container::kResponseNone,
            Box::kCancel}));
}

// The first click on OK is refused, so the dialog stays and "5" joins "4". After Cancel the focus
// must go back to the field below and not to the one that asked for it earlier, which is shown by
// where "a" arrives.
TEST_F(UI_DialogTest, ARefusedResultTakesNoKeysIntoAClosedDialog)
{
    auto const below = Show(new controls::UI_TextEdit, {10, 200, 80, 20});
    Click(*below);
    auto const dialog = Make();
    auto const field = AddField(*dialog);
    // Putting the focus back into the field from its change callback is how an owner refuses a
    // text, here and in the tests below. The answer that caused the change must then not close the
    // dialog.
    field->NotifyWhenChanged(Callback([&] { UI_RestoreFocus(*field); }));
    InDialog([&] {
        Click(*field);
        desk.Type(L"4");
        Click(*ok);
    });
    InDialog([&] {
        EXPECT_TRUE(dialog->UI_IsShown());
        desk.Type(L"5");
    });
    InDialog([&] {
        EXPECT_EQ(field->GetValue(), L"45");
        Click(*cancel);
    });
    CloseInTheEnd();
    dialog->RunModal();
    desk.Run();
    desk.Type(L"a");
    EXPECT_EQ(below->GetValue(), L"a");
}

TEST_F(UI_DialogTest, AnOwnerMayKeepItOpen)
{
    auto const dialog = Make();
    int asked = 0;
    // True from the callback keeps the dialog open, and false lets it close. Here the first
    // question gives true and the second false, so Return is refused and Escape goes through.
    dialog->SetPostCloseCallback(Callback([&](Container::Response) { return ++asked == 1; }));
    InDialog([this] { desk.Press(VK_RETURN); });
    InDialog([&] {
        EXPECT_TRUE(dialog->UI_IsShown());
        desk.Press(VK_ESCAPE);
    });
    CloseInTheEnd();
    dialog->RunModal();
    EXPECT_EQ(asked, 2);
    EXPECT_EQ(dialog->GetResponse(), Container::kResponseCancel);
}

// The owner closes the dialog from inside the callback, and that close holds whatever he returns
// afterwards.
TEST_F(UI_DialogTest, AnOwnerMayCloseItByHimselfWhenHeIsAsked)
{
    for (bool const staysOpen : {true, false}) { // says his answer
        for (auto const response : {Container::kResponseOK, Container::kResponseCancel}) {
            SCOPED_TRACE(std::to_string(staysOpen) + std::to_string(response));
            auto const dialog = Make();
            int asked = 0;
            dialog->SetPostCloseCallback(Callback([&](Container::Response) {
                ++asked;
                if (response == Container::kResponseOK)
                    dialog->DefaultCloseOk();
                else
                    dialog->DefaultCloseCancel();
                return staysOpen;
            }));
            InDialog([this] { desk.Press(VK_RETURN); });
            CloseInTheEnd();
            dialog->RunModal();
            // Return asks about OK. If the owner closes with OK, that answer is already being
            // asked about and he is not asked again. If he closes with Cancel, that is a second
            // answer and brings one more question, inside which his next DefaultCloseCancel asks
            // no further.
            EXPECT_EQ(asked, response == Container::kResponseOK ? 1 : 2) << "once for each answer";
            EXPECT_EQ(dialog->GetResponse(), response);
        }
    }
}

// He saves, and keeps the windows alive meanwhile.
TEST_F(UI_DialogTest, ASecondPressWaitsForTheAnswerToTheFirst)
{
    std::pair<char const*, std::function<void()>> const ways[] = {
        {"OK", [this] { Click(*ok); }},
        {"Return", [this] { desk.Press(VK_RETURN); }},
        {"Escape", [this] { desk.Press(VK_ESCAPE); }},
        {"the close box", [this] { desk.Press(VK_F4, {VK_MENU}); }},
    };
    for (bool const hasButtons : {true, false}) {
        for (auto const& [name, press] : ways) {
            SCOPED_TRACE(testing::Message() << name << hasButtons);
            auto const dialog = Make();
            // The way by a click keeps its buttons in both rounds, since it needs the OK button to
            // click on.
            if (!hasButtons && &press != &ways[0].second)
                dialog->SetButtons(nullptr, nullptr);
            int asked = 0;
            // press is a structured binding, which C++17 lets a lambda capture only through an
            // initialiser like this one.
            dialog->SetPostCloseCallback(Callback([&, &press = press](Container::Response) {
                for (int const key : {VK_RETURN, VK_ESCAPE, VK_F4})
                    desk.Release(key); // people have let go of it meanwhile
                // Presses again while the first question is still open. That second press must not
                // ask the owner, so asked stays at 1; the check also keeps the callback from
                // pressing without end should it be asked again.
                if (++asked == 1)
                    press();
                return true;
            }));
            InDialog(press);
            InDialog([&] {
                EXPECT_FALSE(dialog->IsClosed());
                EXPECT_EQ(asked, 1);
                // Ends the run without another answer. The owner returned true, so nothing else
                // would close the dialog at this point.
                dialog->PostClose();
            });
            CloseInTheEnd();
            dialog->RunModal();
        }
    }
}

// He reads a number where there is none, though people want nothing but to leave.
TEST_F(UI_DialogTest, PeopleMayCancelThoughTheOwnerFails)
{
    auto const dialog = Make();
    int asked = 0;
    // The return type has to be written out, since a body that only throws would make the lambda
    // return void.
    dialog->SetPostCloseCallback(Callback([&](Container::Response) -> bool {
        ++asked;
        throw std::invalid_argument("no number");
    }));
    // An owner who throws counts as one who refuses OK, so the dialog stays. Escape asks him
    // again, he throws again, and this time the dialog closes all the same with Cancel.
    InDialog([this] { desk.Press(VK_RETURN); });
    InDialog([&] {
        EXPECT_FALSE(dialog->IsClosed());
        desk.Press(VK_ESCAPE);
    });
    CloseInTheEnd();
    dialog->RunModal();
    EXPECT_EQ(asked, 2);
    EXPECT_EQ(dialog->GetResponse(), Container::kResponseCancel);
}

// "The name is taken", or "Discard your changes?" and people say no.
TEST_F(UI_DialogTest, PeopleGoOnTypingWhenTheOwnerRefuses)
{
    // After the refusal the focus has to be back in the field with the text and the caret as they
    // were, so that "ab" and a later "c" make "abc". This holds for Escape too: a modal dialog
    // that stays open keeps what was typed.
    struct {
        char const* name;
        std::function<void()> answer;
        bool hasButtons;
    } const ways[] = {
        {"Return", [this] { desk.Press(VK_RETURN); }, true},
        {"Escape", [this] { desk.Press(VK_ESCAPE); }, true},
        {"Return without a button", [this] { desk.Press(VK_RETURN); }, false},
        {"Escape without a button", [this] { desk.Press(VK_ESCAPE); }, false},
        {"a click on Cancel", [this] { Click(*cancel); }, true},
    };
    for (auto const& way : ways) {
        auto const dialog = Make();
        if (!way.hasButtons)
            dialog->SetButtons(nullptr, nullptr);
        auto const field = AddField(*dialog);
        dialog->SetPostCloseCallback(Callback([&](Container::Response) {
            // The message runs its own modal loop inside the callback. The steps queued next go to
            // it, which is why an Escape follows before the typing goes on.
            dialogs::messagebox::ShowStop(supplier, L"", L"Not yet", dialog.get());
            return true;
        }));
        InDialog([this] { desk.Type(L"ab"); });
        InDialog(way.answer);
        InDialog([this] { desk.Press(VK_ESCAPE); }); // closes the message
        InDialog([this] { desk.Type(L"c"); });
        // PostClose must not ask the owner, or his message would come up again with no step left
        // to close it.
        InDialog([&] { dialog->PostClose(); });
        dialog->RunModal();
        EXPECT_EQ(field->GetValue(), L"abc") << way.name;
    }
}

// Such as notes, in which Return begins a line
TEST_F(UI_DialogTest, PeopleTypeAtOnceWhateverReturnDoesThere)
{
    auto const dialog = Make();
    auto const notes = Add<controls::UI_TextEdit>(*dialog->GetViewContainer(), {10, 10, 100, 50},
        Flags<ULong32>(controls::kEditTextFlag_Multiline));
    // Nothing has been clicked, so the letters arrive only if opening the dialog gave the focus to
    // the notes, even though Return does not end the edit there.
    InDialog([this] { desk.Type(L"dark"); });
    InDialog([&] { dialog->PostClose(); });
    dialog->RunModal();
    EXPECT_EQ(notes->GetValue(), L"dark");
}

// The press that has opened the dialog clears nothing.
TEST_F(UI_DialogTest, PeopleTypeANameThoughItsOwnerShowsThatHeKnowsNone)
{
    auto const dialog = Make();
    auto const name = AddField(*dialog);
    // Shows an empty name, as an owner does who has none to show. It runs in the middle of the
    // typing, once from a timer and once from a call put off to the main thread, and must not wipe
    // out the letters.
    auto const refresh = [&] { name->SetValue(L""); };
    content->UI_InstallTimerNotifyFunction(Callback([=](Long32) {
        refresh();
        return true;
    }));
    auto const opener = Show(new UI_TextButton, {10, 10, 80, 20});
    opener->NotifyWhenChanged(Callback([&] { dialog->RunModal(); }));
    InDialog([&] {
        desk.Type(L"A");
        // The timer is due after 100 ms and the clock goes on by 150, so it fires once between "A"
        // and the first "n".
        content->UI_InstallTimer(0.1f, 1);
        desk.Advance(150);
    });
    InDialog([&] {
        desk.Type(L"n");
        zylcore::threads::AsyncCallFromMainThread(refresh);
    });
    InDialog([&] { desk.Type(L"n"); });
    InDialog([&] { dialog->PostClose(); });
    // The click opens the dialog from the button's own callback and returns only when it is over,
    // so all steps have to be queued before it.
    Click(*opener);
    EXPECT_EQ(name->GetValue(), L"Ann");
}

TEST_F(UI_DialogTest, StaysOpenForWhoIsSentBackToWhatHeTyped)
{
    for (bool const hasButtons : {true, false}) {
        auto const dialog = Make();
        if (!hasButtons)
            dialog->SetButtons(nullptr, nullptr);
        auto const field = AddField(*dialog);
        std::vector<UTF16String> results;
        field->NotifyWhenChanged(Callback([&] {
            results.push_back(field->GetValue());
            // Refuses the first result only. "ab" and Return give one refusal and an open dialog;
            // then "c" makes "abc", and the second Return closes it, with an OK button or without
            // one.
            if (results.size() == 1)
                UI_RestoreFocus(*field);
        }));
        InDialog([this] { desk.Type(L"ab"); });
        InDialog([this] { desk.Press(VK_RETURN); });
        InDialog([this] { desk.Type(L"c"); });
        InDialog([this] { desk.Press(VK_RETURN); });
        dialog->RunModal();
        EXPECT_EQ(results, (std::vector<UTF16String>{L"ab", L"abc"})) << hasButtons;
    }
}

// An export at a rate that nobody chose
TEST_F(UI_DialogTest, NobodyGetsPastARefusedTextByOkOrHearsOfOneByCancel)
{
    // Pairs each way to accept with a way to cancel. Accepting must report the text, and stop when
    // it is refused, even if the same text comes a second time. Cancelling must put 48000 back
    // without reporting the "9" at all.
    struct {
        char const* name;
        std::function<void()> accept, cancel;
    } const ways[] = {
        {"clicks", [this] { Click(*ok); }, [this] { Click(*cancel); }},
        {"keys", [this] { desk.Press(VK_RETURN); }, [this] { desk.Press(VK_ESCAPE); }},
        {"letters", [this] { desk.Press('O', {VK_MENU}); }, [this] { desk.Press('C', {VK_MENU}); }},
        {"a screen reader", [this] { PressByReader(*ok); }, [this] { PressByReader(*cancel); }},
        {"the close box", [this] { Click(*ok); }, [this] { desk.Press(VK_F4, {VK_MENU}); }},
    };
    manager.EnableMnemonics();
    for (auto const& way : ways) {
        for (bool const showsMessage : {false, true}) {
            SCOPED_TRACE(testing::Message() << way.name << showsMessage);
            auto const dialog = Make();
            UTF16String shown;
            ok->UI_ProcessStringAndSetMnemonic(L"&OK", shown);
            // Buttons that take the focus make this harder: pressing Cancel draws the focus out of
            // the field, which would normally end the edit and report its text.
            ok->SetWantsKeyboardFocus(true);
            cancel->UI_ProcessStringAndSetMnemonic(L"&Cancel", shown);
            cancel->SetWantsKeyboardFocus(true);
            auto const rate = AddField(*dialog);
            // Set before the callback is installed, so that this first value is neither counted
            // nor refused.
            rate->SetValue(L"48000");
            int refused = 0;
            rate->NotifyWhenChanged(Callback([&] {
                ++refused;
                if (showsMessage)
                    dialogs::messagebox::ShowStop(supplier, L"", L"That is no rate", dialog.get());
                UI_RestoreFocus(*rate);
            }));
            // Presses Return only when a message lies above the dialog. Without one the key would
            // reach the dialog itself, press OK and count one refusal too many.
            auto const readMessage = [&] {
                if (manager.GetModalWindow() != dialog.get())
                    desk.Press(VK_RETURN);
            };
            InDialog([&] { ClickAndType(*rate, L"9"); });
            for (int const times : {1, 2}) {
                InDialog(way.accept);
                InDialog(readMessage);
                // times is captured by value, since the step runs in RunModal, long after the loop
                // variable is gone.
                InDialog([&, times] {
                    EXPECT_FALSE(dialog->IsClosed());
                    EXPECT_EQ(refused, times);
                    EXPECT_EQ(rate->GetValue(), L"9");
                });
            }
            InDialog(way.cancel);
            CloseInTheEnd();
            dialog->RunModal();
            desk.Run();
            // Still 2, one for each try to accept: the cancelling has reported nothing.
            EXPECT_EQ(refused, 2);
            EXPECT_EQ(rate->GetValue(), L"48000");
        }
    }
}

// A wizard's Next, which is no OK button, and its Finish, which is no default button then
TEST_F(UI_DialogTest, AWizardGoesOnWithNoOtherText)
{
    // Finish is the OK button while another button looks like the default; Next only looks like
    // the default and is set as nothing. Both have to wait for the text to be accepted before
    // their owner hears of the click.
    for (bool const isFinish : {true, false}) {
        SCOPED_TRACE(isFinish);
        auto const dialog = Make();
        if (isFinish)
            Add<UI_TextButton>(*dialog->GetViewContainer(), {100, 40, 80, 20})
                ->SetDefaultAppearance(true);
        else
            dialog->SetButtons(nullptr, nullptr);
        ok->SetDefaultAppearance(!isFinish);
        ok->NotifyWhenChanged(OnMessage("goes on"));
        auto const name = AddField(*dialog);
        name->NotifyWhenChanged(Callback([&] {
            if (name->GetValue() == L"taken")
                UI_RestoreFocus(*name);
        }));
        InDialog([&] { ClickAndType(*name, L"taken"); });
        InDialog([this] { Click(*ok); });
        // The text has not changed since the first refusal. A second click must be stopped all the
        // same, and not pass because there is nothing new to report.
        InDialog([this] { Click(*ok); });
        InDialog([&] {
            EXPECT_EQ(PopHeard(), std::vector<std::string>());
            ClickAndType(*name, L"free");
        });
        InDialog([this] { Click(*ok); });
        // Next does not close the dialog by itself, whereas Finish does as its OK button.
        if (!isFinish)
            InDialog([&] { dialog->PostClose(); });
        CloseInTheEnd();
        dialog->RunModal();
        desk.Run();
        EXPECT_EQ(PopHeard(), std::vector<std::string>{"goes on"});
    }
}

// Alt and A presses the button without a click. The field has to report its text first, giving
// "44100" before "applied", also when the button leaves the focus where it is.
TEST_F(UI_DialogTest, AButtonHasWhatPeopleTypedAlsoByItsLetter)
{
    manager.EnableMnemonics();
    for (bool const takesKeys : {false, true}) {
        auto const dialog = Make();
        auto const apply = Add<UI_TextButton>(*dialog->GetViewContainer(), {100, 40, 80, 20});
        UTF16String shown;
        apply->UI_ProcessStringAndSetMnemonic(L"&Apply", shown);
        apply->SetChangeFocusOnClick(takesKeys);
        auto const rate = AddField(*dialog);
        rate->NotifyWhenChanged(OnMessage("44100"));
        apply->NotifyWhenChanged(OnMessage("applied"));
        InDialog([&] { ClickAndType(*rate, L"44100"); });
        InDialog([this] { desk.Press('A', {VK_MENU}); });
        InDialog([&] { dialog->PostClose(); });
        dialog->RunModal();
        EXPECT_EQ(PopHeard(), (std::vector<std::string>{"44100", "applied"})) << takesKeys;
    }
}

// When it opens again it has the name of the clip.
TEST_F(UI_DialogTest, APaletteThatClosesShowsNoRefusedTextLater)
{
    auto const palette = Make();
    palette->SetButtons(nullptr, nullptr);
    // The owner hides the palette himself and returns true, so the dialog does not close it a
    // second time.
    palette->SetPostCloseCallback(Callback([&](Container::Response) {
        palette->UI_Show(false);
        return true;
    }));
    auto const name = AddField(*palette);
    name->SetValue(L"Clip");
    int refused = 0;
    name->NotifyWhenChanged(Callback([&] {
        ++refused;
        UI_RestoreFocus(*name);
    }));
    palette->UI_Show(true);
    ClickAndType(*name, L"taken");
    // The close box has the text reported once, and the owner refuses it. As the palette is hidden
    // by then, the field cannot keep "taken" for correction and goes back to "Clip".
    desk.Press(VK_F4, {VK_MENU});
    desk.Run();
    EXPECT_FALSE(palette->UI_IsShown());
    EXPECT_EQ(refused, 1);
    EXPECT_EQ(name->GetValue(), L"Clip");
}

// Escape has to drop the typed text before anything ends the edit, or "changed" would be heard. In
// the second round the owner hides the dialog while he is being asked, and RunModal must still
// end.
TEST_F(UI_DialogTest, EscapeTakesBackWhatPeopleWereTyping)
{
    for (bool const isPalette : {false, true}) {
        auto const dialog = Make();
        auto const field = AddField(*dialog);
        field->NotifyWhenChanged(OnMessage("changed"));
        if (isPalette)
            dialog->SetPostCloseCallback(Callback([&](Container::Response) {
                dialog->UI_Show(false);
                return true;
            }));
        InDialog([this] { desk.Type(L"ab"); });
        InDialog([this] { desk.Press(VK_ESCAPE); });
        CloseInTheEnd();
        dialog->RunModal();
        desk.Run();
        EXPECT_EQ(field->GetValue(), L"") << isPalette;
        EXPECT_EQ(heard, std::vector<std::string>()) << isPalette;
        // A modal run disables the window below, and each way out of the run has to enable it
        // again.
        EXPECT_TRUE(IsWindowEnabled(window.GetPlatformWindow())) << "or the program stands still";
    }
}

// The palette stays open after Escape, in one case because its owner says so and in the other
// because he handles the key himself. Either way the field goes back to "Clip" with no report.
TEST_F(UI_DialogTest, EscapeTakesBackWhatPeopleTypeInAPaletteThatStays)
{
    std::pair<char const*, std::function<void(UI_Dialog&)>> const ways[] = {
        {"its owner keeps it",
            [](auto& palette) {
                palette.SetPostCloseCallback(Callback([](Container::Response) { return true; }));
            }},
        {"its owner hears of the key",
            [](auto& palette) {
                dynamic_cast<Container&>(*palette.GetViewContainer())
                    .SetOnEscapeKeyCallBack(Callback([] {}));
            }},
    };
    for (auto const& [name, keep] : ways) {
        auto const palette = Make();
        // Without a Cancel button the key goes to the close callback or to the key callback, which
        // are what the two ways set.
        palette->SetButtons(nullptr, nullptr);
        keep(*palette);
        auto const field = AddField(*palette);
        field->SetValue(L"Clip");
        field->NotifyWhenChanged(OnMessage("changed"));
        palette->UI_Show(true);
        Click(*field);
        desk.Type(L"ab");
        desk.Press(VK_ESCAPE);
        EXPECT_EQ(field->GetValue(), L"Clip") << name;
        // Draws the focus out of the palette, since an edit that was only hidden and not dropped
        // would be reported now.
        window.UI_Activate();
        EXPECT_EQ(PopHeard(), std::vector<std::string>()) << name;
        EXPECT_TRUE(palette->UI_IsShown()) << name;
    }
}

// The same as for Escape, but here the click itself could end the edit. The text has to be taken
// back and not reported, neither at the click nor when the window below becomes active.
TEST_F(UI_DialogTest, AClickOnCancelTakesBackWhatPeopleTypeInAPaletteThatStays)
{
    auto const palette = Make();
    palette->SetPostCloseCallback(Callback([](Container::Response) { return true; }));
    auto const field = AddField(*palette);
    field->SetValue(L"Clip");
    field->NotifyWhenChanged(OnMessage("changed"));
    palette->UI_Show(true);
    ClickAndType(*field, L"ab");
    Click(*cancel);
    EXPECT_EQ(field->GetValue(), L"Clip");
    window.UI_Activate();
    EXPECT_EQ(PopHeard(), std::vector<std::string>());
}

TEST_F(UI_DialogTest, APaletteTakesTheKeysWheneverItOpens)
{
    auto const palette = Make();
    auto const field = AddField(*palette);
    bool saysSo = true; // that he has hidden it
    palette->SetPostCloseCallback(Callback([&](Container::Response) {
        palette->UI_Show(false);
        // Returns the old value and turns it round, so the three closings say true, false and
        // true. What the owner says must make no difference to the focus at the next opening,
        // since he has hidden the palette each time.
        return std::exchange(saysSo, !saysSo);
    }));
    for (int const time : {1, 2, 3}) {
        palette->UI_Show(true);
        palette->UI_Activate();
        EXPECT_TRUE(field->UI_HasKeyboardFocus(/*leafOnly=*/false)) << time;
        desk.Press(VK_ESCAPE);
        EXPECT_FALSE(palette->UI_IsShown()) << time;
    }
}

// The callback lets go of the test's pointer while the palette is still handling Escape. The
// palette has to stay alive until that is done, and the typed text must still be dropped without a
// report.
TEST_F(UI_DialogTest, EscapeTakesBackAlsoWhenItsOwnerLetsGo)
{
    auto palette = Make();
    auto const field = AddField(*palette);
    field->NotifyWhenChanged(OnMessage("changed"));
    palette->SetPostCloseCallback(Callback([&](Container::Response) {
        palette.reset();
        return true;
    }));
    palette->UI_Show(true);
    palette->UI_Activate();
    desk.Type(L"ab");
    desk.Press(VK_ESCAPE);
    EXPECT_EQ(palette, nullptr);
    EXPECT_EQ(heard, std::vector<std::string>());
}

// Much the same for hiding: the test's pointer goes while UI_Show is still running.
TEST_F(UI_DialogTest, ItsOwnerMayLetGoAsItHides)
{
    auto palette = Make();
    dynamic_cast<Container&>(*palette->GetViewContainer())
        .SetDialogVisibilityChangedCallback(Callback([&] {
            // The callback also comes when the palette is shown, and must not let go then. The
            // check for null covers a call after the reset, since the pointer is empty before the
            // reference is released.
            if (palette && !palette->UI_IsShown())
                palette.reset();
        }));
    palette->UI_Show(true);
    palette->UI_Show(false);
    EXPECT_EQ(palette, nullptr);
}

// Such as for a code that is right
TEST_F(UI_DialogTest, PeopleTypeOnBelowWhenItClosesAsItHearsWhatTheyTyped)
{
    auto const below = Show(new controls::UI_TextEdit, {10, 10, 100, 20});
    for (bool const byKey : {false, true}) {
        auto const palette = Make();
        auto const code = AddField(*palette);
        // Closes the palette from inside the report of its text, so the press on OK or Return
        // finds its dialog already hidden.
        code->NotifyWhenChanged(Callback([&] { palette->UI_Show(false); }));
        Click(*below);
        palette->UI_Show(true);
        palette->UI_Activate();
        ClickAndType(*code, L"7");
        byKey ? desk.Press(VK_RETURN) : Click(*ok);
        // Has to reach the field below, which was clicked before the palette opened. One letter
        // from each round makes "aa".
        desk.Type(L"a");
    }
    EXPECT_EQ(below->GetValue(), L"aa");
}

// The host calls the handler directly, with no key pressed. It has to take the text back just as
// the key does, with no report.
TEST_F(UI_DialogTest, AHostMayCallWhatEscapeDoes)
{
    auto const dialog = Make();
    auto const field = AddField(*dialog);
    field->NotifyWhenChanged(OnMessage("changed"));
    InDialog([this] { desk.Type(L"ab"); });
    InDialog([&] { dialog->OnEscapeKey(); });
    CloseInTheEnd();
    dialog->RunModal();
    EXPECT_EQ(field->GetValue(), L"");
    EXPECT_EQ(heard, std::vector<std::string>());
}

// Else people come back to windows that they can't use.
TEST_F(UI_DialogTest, IsOverWhenItIsHiddenBehindAnotherProgram)
{
    // Hiding the dialog while another program is in front gives no usual change of active window.
    // RunModal must end nevertheless and, after the switch back, leave the main window active.
    auto const dialog = Make();
    InDialog([this] { desk.SwitchAway(); });
    InDialog([&] { dialog->UI_Show(false); });
    InDialog([this] { desk.SwitchBack(); });
    CloseInTheEnd();
    dialog->RunModal();
    desk.Run();
    EXPECT_EQ(GetActiveWindow(), window.GetPlatformWindow());
    EXPECT_TRUE(manager.IsApplicationFrontmost());
}

// The window below is hidden, so it cannot take over when the dialog goes. RunModal has to return
// all the same.
TEST_F(UI_DialogTest, IsOverWhenItIsHiddenBeforeItsOwnerShows)
{
    auto const dialog = Make();
    window.UI_Show(false);
    InDialog([&] { dialog->UI_Show(false); });
    CloseInTheEnd();
    dialog->RunModal();
    desk.Run();
}

// An open menu runs a loop of its own inside that of the dialog. PostClose must end both, or
// RunModal would not return while the menu is up.
TEST_F(UI_DialogTest, ItsMenusEndWithIt)
{
    auto const dialog = Make();
    auto const popup = Add<controls::UI_Popup>(*dialog->GetViewContainer(), {10, 40, 100, 20});
    popup->SetItems({L"one", L"two"});
    bool isStuck = false;
    InDialog([&] { Click(*popup); });
    InDialog([&] { dialog->PostClose(); });
    // Runs only if the menu has outlived the close. Its Escape then frees the loop, and the test
    // fails where it would otherwise hang.
    InDialog([&] {
        isStuck = true;
        desk.Press(VK_ESCAPE);
    });
    dialog->RunModal();
    EXPECT_FALSE(isStuck);
}

TEST_F(UI_DialogTest, AKeyHeldTooLongClosesOneDialog)
{
    auto const dialog = Make();
    InDialog(
        [&] { dialogs::messagebox::ShowNote(supplier, L"", L"A copy was saved.", dialog.get()); });
    InDialog([this] { desk.Hold(VK_ESCAPE); }); // closes the note
    // The key has not been released since it closed the note, so this press is a repeat and must
    // not answer the dialog below.
    InDialog([this] { desk.Hold(VK_ESCAPE); }); // repeats
    InDialog([&] {
        EXPECT_EQ(manager.GetModalWindow(), dialog.get());
        desk.Release(VK_ESCAPE);
    });
    InDialog([&] { dialog->PostClose(); });
    dialog->RunModal();
}

TEST_F(UI_DialogTest, TheKeyThatOpensItDoesNotAnswerIt)
{
    // Opens the dialog on the first key down and not on repeats, as a list does with Return on a
    // row.
    struct Row : UI_SubView {
        bool UI_DoKeyboardEvent(UI_Node*, KeyboardEvent const& event) override
        {
            if (event.IsActionKeyDown() && !event.IsRepeat())
                open();
            return true;
        }
        std::function<void()> open;
    };
    auto const row = Add<Row>(*content, {10, 10, 100, 20});
    row->UI_SetWantsKeyboardFocus(true);
    row->UI_GainKeyboardFocus(kFocusMouse);
    auto const dialog = Make();
    // Without buttons a fresh Return would close the dialog with OK, so that it stays open shows
    // that the repeat was ignored.
    dialog->SetButtons(nullptr, nullptr);
    row->open = [&] { dialog->RunModal(); };
    InDialog([this] { desk.Hold(VK_RETURN); }); // repeats
    InDialog([&] {
        EXPECT_FALSE(dialog->IsClosed());
        dialog->PostClose();
    });
    // The dialog runs inside this call, which comes back only after PostClose. Only then can the
    // key be released.
    desk.Hold(VK_RETURN);
    desk.Release(VK_RETURN);
}

// The button is still set as OK, but hidden, and in the second round no longer in the dialog.
// Return must then do nothing: had it closed the dialog, the response would be OK and not Cancel.
TEST_F(UI_DialogTest, ReturnPressesNoButtonThatPeopleDoNotSee)
{
    for (bool const isTakenOut : {false, true}) {
        auto const dialog = Make();
        ok->UI_Show(false);
        if (isTakenOut)
            dialog->GetViewContainer()->ChildRemove(ok);
        InDialog([this] { desk.Press(VK_RETURN); });
        InDialog([this] { desk.Press(VK_ESCAPE); });
        CloseInTheEnd();
        dialog->RunModal();
        EXPECT_EQ(dialog->GetResponse(), Container::kResponseCancel);
    }
}

// One Escape does one thing. The first closes the list, which is up because "harbour" begins with
// "ha", and leaves the text alone; the second answers the dialog.
TEST_F(UI_DialogTest, EscapeClosesTheListOfASearchFieldFirst)
{
    auto const dialog = Make();
    auto const field =
        Add<controls::UI_SearchBox>(*dialog->GetViewContainer(), {10, 10, 150, 20}, true, true);
    auto const terms = boost::make_shared<std::list<UTF16String>>();
    terms->push_back(L"harbour");
    field->SetSearchHistory(terms);
    InDialog([this] { desk.Type(L"ha"); });
    InDialog([&] {
        EXPECT_TRUE(field->GetPopup()->IsPopupUp());
        desk.Press(VK_ESCAPE);
    });
    InDialog([&] {
        EXPECT_FALSE(field->GetPopup()->IsPopupUp());
        EXPECT_EQ(field->GetValue(), L"ha");
        EXPECT_FALSE(dialog->IsClosed());
        desk.Press(VK_ESCAPE);
    });
    CloseInTheEnd();
    dialog->RunModal();
}

// While the list is open the key belongs to it. The arrow moves from item 0 to item 1; Return then
// takes 1, while Escape goes back to 0. Only the same key pressed again answers the dialog.
TEST_F(UI_DialogTest, ReturnAndEscapeAnswerAnOpenListFirst)
{
    for (int const key : {VK_RETURN, VK_ESCAPE}) {
        auto const dialog = Make();
        auto const popup =
            Add<controls::UI_PicturePopupListBox>(*dialog->GetViewContainer(), {10, 10, 100, 20});
        popup->SetWantsKeyboardFocus(true);
        for (wchar_t const* const text : {L"Draft", L"Final"}) {
            popup->AddItem(text);
            popup->GetPopupList()->AppendItem(text);
        }
        popup->SetValue(0);
        InDialog([&] { Click(*popup); });
        InDialog([&] {
            EXPECT_TRUE(popup->IsPopupUp());
            desk.Press(VK_DOWN);
        });
        InDialog([this, key] { desk.Press(key); });
        InDialog([&] {
            EXPECT_FALSE(popup->IsPopupUp());
            heard.push_back("shows " + std::to_string(popup->GetValue()));
            desk.Press(key);
        });
        CloseInTheEnd();
        dialog->RunModal();
        EXPECT_EQ(PopHeard(), std::vector<std::string>{key == VK_RETURN ? "shows 1" : "shows 0"});
        EXPECT_EQ(dialog->GetResponse(),
            key == VK_RETURN ? Container::kResponseOK : Container::kResponseCancel);
        desk.Run();
    }
}

// Also in one that was there before the dialog
TEST_F(UI_DialogTest, ReturnInATableLeadsToItsNextRow)
{
    boost::intrusive_ptr<controls::UI_MultiColumnTree> const table(
        new controls::UI_MultiColumnTree(/*numColumns=*/1, /*rowHeight=*/20));
    table->UI_SetLocalRectF({10, 5, 150, 60});
    table->UI_Show(true);
    table->Init(Flags<ULong32>());
    table->SetSupportUserSelectableCells(true);
    auto const dialog = Make();
    dialog->GetViewContainer()->ChildPushBack(table);
    auto const row = table->CreateAndAppendRow(nullptr, /*noLayout=*/false, /*isOpen=*/true);
    auto const next = table->CreateAndAppendRow(nullptr, /*noLayout=*/false, /*isOpen=*/true);
    boost::intrusive_ptr<controls::UI_TextEdit> field;
    InDialog([&] {
        // Selects the row silently, so that the later move to the next row is due to Return alone.
        table->SelectRow(row, /*exclusive=*/true, /*silent=*/true, /*clearCellSelection=*/true);
        field = Add<controls::UI_TextEdit>(*row->GetCellView(0), {0, 0, 100, 18});
        Click(*field);
    });
    InDialog([this] { desk.Type(L"Take 1"); });
    // Ends the edit and selects the next row. The response stays None, which shows that the key
    // did not go on to the OK button.
    InDialog([this] { desk.Press(VK_RETURN); });
    InDialog([&] { dialog->PostClose(); });
    dialog->RunModal();
    EXPECT_EQ(field->GetValue(), L"Take 1");
    EXPECT_TRUE(table->IsRowSelected(next));
    EXPECT_EQ(dialog->GetResponse(), Container::kResponseNone);
}

// This popup does not take the focus when it is clicked, so a key that went only to the focused
// view would miss its list. The open list has to get Escape first even so.
TEST_F(UI_DialogTest, EscapeClosesAListWithoutTheFocusFirst)
{
    auto const dialog = Make();
    auto const popup =
        Add<controls::UI_PicturePopupListBox>(*dialog->GetViewContainer(), {10, 10, 100, 20});
    popup->AddItem(L"Draft");
    popup->GetPopupList()->AppendItem(L"Draft");
    InDialog([&] { Click(*popup); });
    InDialog([&] {
        EXPECT_TRUE(popup->IsPopupUp());
        EXPECT_FALSE(popup->UI_HasKeyboardFocus(true));
        desk.Press(VK_ESCAPE);
    });
    InDialog([&] {
        EXPECT_FALSE(popup->IsPopupUp());
        dialog->PostClose();
    });
    dialog->RunModal();
    EXPECT_EQ(dialog->GetResponse(), Container::kResponseNone);
}

// As the header of the tree says
TEST_F(UI_DialogTest, ATableGetsItsKeysFirstWhereTheHostAsksForIt)
{
    boost::intrusive_ptr<controls::UI_MultiColumnTree> const table(
        new controls::UI_MultiColumnTree(/*numColumns=*/2, /*rowHeight=*/20));
    table->UI_SetLocalRectF({10, 5, 150, 60});
    table->UI_Show(true);
    table->Init(Flags<ULong32>());
    table->SetWantsKeyboardFocus(true);
    table->SetSupportUserSelectableCells(true);
    auto const dialog = Make();
    dialog->GetViewContainer()->ChildPushBack(table);
    // Keeps the container from acting on keys before the focused view has seen them, so that Tab
    // and Return move through the cells of the table.
    dynamic_cast<Container&>(*dialog->GetViewContainer()).PreventHandlingPreKeyboardEvents(true);
    auto const row = table->CreateAndAppendRow(nullptr, /*noLayout=*/false, /*isOpen=*/true);
    auto const next = table->CreateAndAppendRow(nullptr, /*noLayout=*/false, /*isOpen=*/true);
    boost::intrusive_ptr<controls::UI_TextEdit> field;
    InDialog([&] {
        table->SelectRow(row, /*exclusive=*/true, /*silent=*/true, /*clearCellSelection=*/true);
        table->SelectCell(0, /*silent=*/true, nullptr);
        table->UI_GainKeyboardFocus(kFocusRestored);
        desk.Press(VK_TAB);
    });
    InDialog([this] { desk.Press(VK_RETURN); });
    InDialog([&] {
        EXPECT_TRUE(table->IsRowSelected(next));
        // Tab led from cell 0 to cell 1, and Return led down one row in the same column.
        EXPECT_EQ(table->GetSelectedCellOfSelectedRow(), 1);
        field = Add<controls::UI_TextEdit>(*next->GetCellView(1), {0, 0, 60, 18});
        field->UI_GainKeyboardFocus(kFocusRestored);
        desk.Type(L"Take 1");
    });
    InDialog([this] { desk.Press(VK_ESCAPE); });
    InDialog([&] {
        // Escape took back the text in the cell and went no further; the Return after it does not
        // close the dialog either, so the response stays None.
        EXPECT_EQ(field->GetValue(), L"");
        EXPECT_FALSE(dialog->IsClosed());
        desk.Press(VK_RETURN);
    });
    InDialog([&] { dialog->PostClose(); });
    dialog->RunModal();
    EXPECT_EQ(dialog->GetResponse(), Container::kResponseNone);
}

// Make has already set these buttons. Setting them again must not make the dialog listen to them
// twice, or one click would ask twice. The response is OK although the owner keeps the dialog
// open.
TEST_F(UI_DialogTest, AButtonThatIsSetAgainAsksOnce)
{
    auto const dialog = Make();
    dialog->SetPostCloseCallback(Callback([this](Container::Response) {
        heard.push_back("asked");
        return true;
    }));
    dialog->SetButtons(ok, cancel);
    dialog->UI_Show(true);
    Click(*ok);
    EXPECT_EQ(heard, std::vector<std::string>{"asked"});
    EXPECT_EQ(dialog->GetResponse(), Container::kResponseOK);
}

TEST_F(UI_DialogTest, GivesTheWindowBackWhenItEndsWhileItOpens)
{
    auto const dialog = Make();
    // Opening the dialog puts the focus into the field, which begins an edit and so calls EndModal
    // while BeginModal is still at work. The window below has to become active again even then.
    AddField(*dialog)->NotifyWhenChangedInteractively(
        Callback([&] { dialog->EndModal(); })); // editing begins
    dialog->BeginModal();
    desk.Run();
    EXPECT_EQ(GetActiveWindow(), window.GetPlatformWindow());
}

TEST_F(UI_DialogTest, OpensWherePeopleLeftIt)
{
    TemporaryFolder const folder;
    // Positions are kept by the PrefManager, which is shared by all dialogs. Each test that needs
    // it starts it in a folder of its own and ends it again, so that no position gets into another
    // test.
    PrefManager::Initialize(folder.GetPath(), /*reset=*/false);
    auto dialog = Make("SceneDialog");
    dialog->Position();
    RectT<Long32> const centred = dialog->UI_GetGlobalStructureRect();
    RectT<Long32> moved = centred;
    moved.Offset(30, 40);
    dialog->UI_SetGlobalStructureRect(moved);
    dialog->UI_Show(true);
    // Closing a maximised dialog must save the place it had before, moved, and not the size of the
    // whole screen.
    ShowWindow(dialog->GetPlatformWindow(), SW_SHOWMAXIMIZED);
    dialog->DefaultCloseCancel();
    dialog->UI_SetGlobalStructureRect(centred);
    // Must save nothing, since the Cancel above has already closed the dialog; otherwise centred
    // would replace moved.
    dialog->DefaultCloseOk(); // it is closed already

    dialog = Make("SceneDialog");
    dialog->Position();
    EXPECT_EQ(dialog->UI_GetGlobalStructureRect(), moved);
    // Has the default ID, under which nothing was saved, so it is centred as on a first opening.
    dialog = Make();
    dialog->Position();
    EXPECT_EQ(dialog->UI_GetGlobalStructureRect(), centred);
    PrefManager::Finalize();
}

TEST_F(UI_DialogTest, OpensWithItsButtonsInViewWherePeopleLeftIt)
{
    TemporaryFolder const folder;
    PrefManager::Initialize(folder.GetPath(), /*reset=*/false);
    RectT<Long32> screen;
    utility::OS_MonitorInfo(/*useFullMonitorArea=*/false).GetMonitorRect(0, screen);
    auto dialog = Make("SceneDialog");
    auto const size = dialog->UI_GetGlobalStructureRect().GetSize();
    // With 20, the saved corner lies 20 pixels inside the bottom right of the screen, so only a
    // small piece would show; with -50 the dialog lies wholly outside. Both times it has to move
    // until its bottom right corner meets that of the screen. On a screen ending at 1920, 1040 a
    // window of 200 by 100 would open at 1720, 940.
    for (Long32 const shown : {20, -50}) { // the screen was larger, or the dialog smaller
        PrefManager::GetPrefManager()->SetWindowPosition(
            L"SceneDialog", {screen.GetBottomRight() - PointT<Long32>(shown, shown), size});
        dialog->Position();
        EXPECT_EQ(dialog->UI_GetGlobalStructureRect(),
            RectT<Long32>(screen.GetBottomRight() - size, size));
    }
    PrefManager::Finalize();
}

// The program notes it when its last window has been closed.
TEST_F(UI_DialogTest, APaletteOpensWherePeopleLeftItWithItsOwner)
{
    TemporaryFolder const folder;
    PrefManager::Initialize(folder.GetPath(), /*reset=*/false);
    boost::intrusive_ptr<TestWindow> owner(new TestWindow);
    auto const make = [&](OS_Window* parent) {
        boost::intrusive_ptr<UI_Dialog> const palette(
            new UI_Dialog(supplier, L"", {0, 0}, {200, 100}, false, parent, /*center=*/true));
        palette->UI_SetNodeID("Inspector");
        return palette;
    };
    auto const palette = make(owner.get());
    // Has the same ID as the palette but is never shown, so its own place must not replace the one
    // that people chose.
    auto const unseen = make(owner.get());
    palette->UI_Show(true);
    palette->UI_Move({900, 300});
    // Windows destroys owned windows together with their owner, so by the time of SavePosition the
    // palette can no longer ask its window and must have kept the place.
    owner.reset();
    palette->SavePosition();
    auto const next = make(&window);
    next->Position();
    EXPECT_EQ(next->UI_GetGlobalStructureRect().GetOrigin(), PointT<Long32>(900, 300));
    PrefManager::Finalize();
}

// They choose it here, and press Apply.
TEST_F(UI_DialogTest, StaysOnTheScreenWhenPeopleChooseALargerScale)
{
    RectT<Long32> screen;
    utility::OS_MonitorInfo(/*useFullMonitorArea=*/false).GetMonitorRect(0, screen);
    auto const dialog = Make();
    dialog->UI_Show(true);
    // Puts the dialog exactly into the bottom right corner, where growing to the right or down
    // would push it off the screen.
    dialog->UI_Move(screen.GetBottomRight() - dialog->UI_GetGlobalStructureRect().GetSize());
    manager.SetScaleMatrix({{0, 0}, {2, 2}});
    auto const place = dialog->UI_GetGlobalStructureRect();
    EXPECT_EQ(place.GetBottomRight(), screen.GetBottomRight());
    // The content was 200 wide and is now 400, and the frame comes on top of that.
    EXPECT_GT(place.Width(), 400);
}

TEST_F(UI_DialogTest, TheFirstFocusGoesToWhoCanTakeIt)
{
    auto const dialog = Make();
    auto const field = Add<controls::UI_TextEdit>(*dialog->GetViewContainer(), {10, 10, 80, 20});
    auto const next = Add<controls::UI_TextEdit>(*dialog->GetViewContainer(), {10, 40, 80, 20});
    dialog->SetInitialFocus(field);
    // Disabled only after it was chosen for the first focus, so the choice has to be checked when
    // the dialog opens. The next field gets the focus instead.
    field->SetDisabled(true);
    InDialog([&] {
        EXPECT_TRUE(next->UI_HasKeyboardFocus(/*leafOnly=*/false));
        desk.Press(VK_ESCAPE);
    });
    CloseInTheEnd();
    dialog->RunModal();
}

// Return has to mean OK as soon as the dialog opens. A text field in first place may have the
// focus, since it passes Return on, but another button would be pressed by the key itself, so the
// focus goes to the OK button then.
TEST_F(UI_DialogTest, OpensWithTheFocusOnItsFirstControl)
{
    for (bool const takesReturn : {false, true}) {
        auto const dialog = Make();
        // Pointers to the two control types have no common type for the conditional, so one of
        // them is cast to the base class.
        boost::intrusive_ptr<controls::UI_ControlView> const first(takesReturn
                ? static_cast<controls::UI_ControlView*>(new UI_TextButton)
                : new controls::UI_TextEdit);
        first->UI_SetLocalRectF({10, 10, 80, 20});
        first->UI_Show(true);
        first->SetWantsKeyboardFocus(true);
        ok->SetWantsKeyboardFocus(true);
        // Make has already added the buttons, so the control has to go in at index 0 to come
        // first.
        dialog->GetViewContainer()->ChildInsert(0, first);
        InDialog([&] {
            EXPECT_EQ(first->UI_HasKeyboardFocus(/*leafOnly=*/false), !takesReturn);
            EXPECT_EQ(ok->UI_HasKeyboardFocus(/*leafOnly=*/false), takesReturn);
            desk.Press(VK_RETURN);
        });
        CloseInTheEnd();
        dialog->RunModal();
        EXPECT_EQ(dialog->GetResponse(), Container::kResponseOK);
    }
}

// The name has to follow the title when that changes, and not stay as it was when the dialog was
// made.
TEST_F(UI_DialogTest, ScreenReadersCallItByItsTitle)
{
    auto const dialog = Make();
    UTF16String name;
    EXPECT_TRUE(dialog->Acc_GetName(name));
    EXPECT_EQ(name, L"Scene");
    dialog->UI_SetTitle(L"Scene 2");
    EXPECT_TRUE(dialog->Acc_GetName(name));
    EXPECT_EQ(name, L"Scene 2");
}

// The button is taken out and kept by the fixture while the dialog goes. The press afterwards must
// find no link back to the destroyed dialog; the test passes when the call returns.
TEST_F(UI_DialogTest, AButtonMayOutliveItsDialog)
{
    auto dialog = Make();
    dialog->GetViewContainer()->ChildRemove(ok);
    dialog.reset();
    ok->PerformAction(true, Flags<unsigned char>(), /*interactive=*/false);
}

} // namespace
} // namespace zylui::ui
