/*
 * Checks that typed keys land where people expect after dialogs, other windows or a switch away
 * took the focus. The fixture shows one field in the window and makes dialogs to the right of it;
 * a test then moves people about through the desk, types a character and reads which field got it.
 * Most dialogs are begun and ended by hand, so the order of those two calls and of the clicks
 * between them is what each case is about.
 */
#include "support/DialogTest.h"
#include "zylui/dialogs/OS_FileOpenDialog.h"
#include "zylui/entry/UI_TextEdit.h"
#include "zylui/numbers/UI_HotTextNumber.h"

namespace zylui::ui {

// People type, windows come and go, and what they type next lands where they are.
class ComingBackTest : public OpenDialogTest {
protected:
    using Field = boost::intrusive_ptr<controls::UI_TextEdit>;
    using Dialog = boost::intrusive_ptr<UI_Dialog>;

    // Beside the window
    Dialog Make(OS_Window* owner)
    {
        return new UI_Dialog(supplier, L"", {500, 0}, {200, 100}, false, owner, false);
    }
    static Field AddField(Dialog const& dialog, float top = 10)
    {
        return Add<controls::UI_TextEdit>(*dialog->GetViewContainer(), {10, top, 80, 20});
    }

    Field field = Show(new controls::UI_TextEdit, {10, 10, 80, 20});
};

TEST_F(ComingBackTest, PeopleTypeOnWhereTheyAre)
{
    // These are shared by the cases and the loop below. A case may put another dialog here, and
    // the loop then ends that one.
    Dialog dialog;
    Dialog message;
    boost::intrusive_ptr<TestWindow> other;
    // Both dialogs begin while people are away, so the focus can only be settled on their return,
    // when the message ends and uncovers the dialog.
    auto const openWhileAway = [&] {
        desk.SwitchAway();
        dialog->BeginModal();
        message = Make(dialog.get());
        message->BeginModal();
    };
    auto const comeBack = [&] {
        desk.SwitchBack();
        message->EndModal();
    };
    struct {
        char const* name;
        std::function<Field()> happens; // answers what gets the next key
    } const cases[] = {
        {"a dialog opened while they were away, and a message over it",
            [&] {
                Field const first = AddField(dialog);
                openWhileAway();
                comeBack();
                return first;
            }},
        {"the field where they were to begin is gone by then",
            [&] {
                Field const first = AddField(dialog);
                Field const second = AddField(dialog, 40);
                dialog->SetInitialFocus(first);
                openWhileAway();
                // The field that was to get the first key leaves before people are back, so the
                // key has to go to the remaining one.
                dialog->GetViewContainer()->ChildRemove(first);
                comeBack();
                return second;
            }},
        {"they went on beside a dialog, and back to it",
            [&] {
                Field const next = Show(new controls::UI_TextEdit, {10, 50, 80, 20});
                Field const inDialog = AddField(dialog = Make(nullptr));
                dialog->BeginModal();
                // This click moves the place in the window from field to next. The click into the
                // dialog must not make the window forget it, as next gets the keys once the dialog
                // ends.
                Click(*next);
                Click(*inDialog);
                dialog->EndModal();
                return next;
            }},
        {"a dialog closed with another window",
            [&] {
                other = new TestWindow({0, 500, 100, 100});
                other->UI_Show(true);
                dialog = Make(other.get());
                dialog->BeginModal();
                Click(*field);
                // Lets go of the owner while its dialog is still open. The keys then belong to
                // field, which was clicked last.
                other.reset();
                dialog->EndModal();
                return field;
            }},
        {"the owner of a dialog hid it and worked a while before it ended",
            [&] {
                other = new TestWindow({0, 500, 100, 100});
                other->UI_Show(true);
                // The dialog is the one that the loop made over the window. The other window is
                // shown merely as a rival that could be activated when the dialog hides.
                dialog->BeginModal();
                dialog->UI_Show(false);
                desk.Run();
                dialog->EndModal();
                return field;
            }},
        {"the window was minimised when a dialog ended",
            [&] {
                dialog = Make(nullptr);
                dialog->BeginModal();
                // The dialog ends while the window cannot show its focus, so field has to be
                // remembered until the window is restored.
                window.UI_Minimize(true);
                dialog->EndModal();
                window.UI_Minimize(false);
                return field;
            }},
        {"the host disabled the window for a while",
            [&] {
                window.UI_SetEnabled(false);
                desk.Run();
                window.UI_SetEnabled(true);
                return field;
            }},
        {"and they looked elsewhere meanwhile",
            [&] {
                window.UI_SetEnabled(false);
                desk.SwitchAway();
                desk.SwitchBack();
                window.UI_SetEnabled(true);
                return field;
            }},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        // Each round starts with a new dialog over the window and with the keys in field.
        dialog = Make(&window);
        Click(*field);
        Field const expected = c.happens();
        desk.Type(L"x");
        EXPECT_EQ(expected->GetValue(), L"x");
        // The first two cases leave the dialog open, the others have ended it or never begun it;
        // this one call serves them all.
        dialog->EndModal();
        // The other fields are made anew by their cases. This one is kept, and a leftover would
        // turn the next "x" into "xx".
        field->Acc_PutValue(L"");
    }
}

TEST_F(ComingBackTest, PeopleAnswerWhatTheyAreAskedThere)
{
    window.UI_SetWantsKeyboardFocus(true);
    TestWindow other({0, 500, 100, 100});
    other.UI_Show(true);
    Dialog const dialog = Make(&window);
    Field const answer = AddField(dialog);
    Field const asking = Show(new controls::UI_TextEdit, {10, 50, 80, 20});
    Click(*asking);
    bool isAsked = false;
    // The exchange lets the dialog begin once per round, although its opening changes the focus of
    // this field again.
    asking->InstallFocusChangedFunction(Callback([&] {
        if (std::exchange(isAsked, false))
            dialog->BeginModal();
    }));
    // People come back first by activation, then by a click. The point 300, 250 lies outside both
    // fields, which end at 90 across and 70 down, so the click itself chooses neither.
    for (bool const byClick : {false, true}) {
        other.UI_Activate();
        // Set after the other window is active, so that the loss of focus just before does not
        // open the dialog.
        isAsked = true;
        byClick ? Click(*content, {300, 250}) : window.UI_Activate();
        desk.Type(L"x");
        EXPECT_EQ(answer->GetValue(), L"x") << byClick;
        dialog->EndModal();
        answer->SetValue(L"");
    }
    // The callback refers to locals of this test, so its field must not stay in the window after
    // they are gone.
    content->ChildRemove(asking);
}

// Who hears that people come back may ask them something else.
TEST_F(ComingBackTest, PeopleSeeNoAnsweredDialogBesideTheNextQuestion)
{
    class Job : public UI_Dialog {
    public:
        using UI_Dialog::UI_Dialog;
        // Beginning this dialog leaves the activation with the window, so its end does not bring
        // people back from anywhere.
        bool ActivatesWindowOnBeginModal() const override { return false; }
    };
    // Lists the visible dialogs and passes over plain windows, which stay shown during the test.
    // Answering true goes on to the next window.
    auto const getShown = [] {
        std::vector<OS_Window*> shown;
        OS_Window::UI_EnumerateAllWindows([&](OS_Window* each) {
            if (dynamic_cast<OS_Dialog*>(each) && each->UI_IsShown())
                shown.push_back(each);
            return true;
        });
        return shown;
    };
    TestWindow other({0, 500, 100, 100});
    other.UI_Show(true);
    Dialog const dialog = Make(&window);
    Dialog const job = new Job(supplier, L"", {500, 0}, {200, 100}, false, &window, false);
    Dialog const question = Make(&other);
    struct {
        char const* name;
        Dialog next;
        std::function<void()> run; // until it is answered
    } const cases[] = {
        {"an answer", question,
            [&] {
                // Queued first, because RunModal returns only after the dialog has closed.
                InDialog([&] { dialog->PostClose(); });
                dialog->RunModal();
            }},
        {"the same one again", dialog,
            [&] {
                // The dialog that ends is also the next question, so it begins again while its own
                // EndModal is still at work.
                dialog->BeginModal();
                dialog->EndModal();
            }},
        {"the end of a job that left them in their window", question,
            [&] {
                job->BeginModal();
                job->EndModal();
            }},
        {"a file dialog", question,
            [&] {
                InDialog([&] { desk.Press(VK_ESCAPE); });
                dialogs::OS_FileOpenDialog(content.get(), {}, 0, Flags<ULong32>()).RunModal();
            }},
    };
    Dialog next;
    field->InstallFocusChangedFunction(Callback([&] {
        // A loss of focus leaves next alone. A gain moves it out and leaves null behind, so one
        // question is asked per round even if the focus comes back again.
        if (Dialog const asked = field->UI_HasKeyboardFocus(false) ? std::move(next) : nullptr) {
            asked->BeginModal();
            // The answered dialog has to be hidden by this moment already, not just when the whole
            // change of focus is over.
            EXPECT_EQ(getShown(), std::vector<OS_Window*>{asked.get()});
        }
    }));
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        Click(*field);
        // Set after the click, or the focus that the click brings would ask the question too
        // early.
        next = c.next;
        c.run();
        EXPECT_EQ(GetActiveWindow(), c.next->GetPlatformWindow());
        c.next->EndModal();
        EXPECT_TRUE(getShown().empty());
    }
}

TEST_F(ComingBackTest, AWindowOpensWithTheKeysThatItsOwnerGaveToAPartOfIt)
{
    for (bool const isText : {true, false}) {
        Click(*field);
        Dialog const palette = Make(&window);
        Field const first = AddField(palette);
        auto const number =
            Add<controls::UI_HotTextNumber>(*palette->GetViewContainer(), {10, 40, 80, 20});
        number->SetWantsKeyboardFocus(true);
        UI_Node& part = isText ? static_cast<UI_Node&>(*first) : *number;
        // The part gets the focus while its window is still hidden. Showing the palette then has
        // to activate it and lead the keys to this part, though people last clicked field in the
        // owner.
        part.UI_GainKeyboardFocus(kFocusRestored);
        palette->UI_Show(true);
        EXPECT_EQ(GetActiveWindow(), palette->GetPlatformWindow());
        desk.Type(L"7");
        // The 7 arrives in one place: either first holds "7" and the number is still 0, or first
        // is empty and the number is 7.
        EXPECT_EQ(first->GetValue(), isText ? L"7" : L"");
        EXPECT_EQ(number->GetValue(), isText ? 0 : 7);
        EXPECT_EQ(field->GetValue(), L"");
    }
}

} // namespace zylui::ui
