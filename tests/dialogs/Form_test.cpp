// A form of many controls that is worked by keys alone, while its owner refuses to close it.

#include "support/DialogTest.h"
#include "zylui/controls/UI_Checkbox.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/dialogs/UI_MessageBox.h"
#include "zylui/entry/UI_SearchBox.h"
#include "zylui/lists/UI_ListBox.h"
#include "zylui/numbers/UI_HotTextNumber.h"

#include <random>

namespace zylui::dialogs {
namespace {

using controls::UI_TextEdit;

// A random walk over the form. Each Step does one thing, and GetState writes down focus, texts and
// numbers; where a step should change nothing, the states before and after it must agree. The
// generator keeps its default seed, so the draws are the same in each run and a failure can be
// repeated.
class FormTest : public ui::OpenDialogTest {
protected:
    FormTest()
    {
        Put<UI_TextEdit>("name");
        auto const terms = boost::make_shared<std::list<UTF16String>>();
        terms->push_back(L"1234567890");
        Put<controls::UI_SearchBox>("search", true, true)->SetSearchHistory(terms);
        Put<controls::UI_NumberEdit>("number")->SetDecimalPlaces(9);
        Put<controls::UI_HotTextNumber>("hot number");
        auto const list = Put<controls::UI_ListBox>("list", false, false, false, false);
        list->Init();
        list->AppendItem(L"one");
        list->AppendItem(L"two");
        Put<controls::UI_Checkbox>("check box");
        Put<UI_TextEdit>("notes", Flags<ULong32>(controls::kEditTextFlag_Multiline));
        auto const ok = Put<controls::UI_TextButton>("OK");
        form->SetButtons(ok, Put<controls::UI_TextButton>("Cancel"));
        // About half of the calls bring a message over the form, which the following steps find
        // there and answer with Return or Escape.
        form->SetPostCloseCallback(Callback([this](ui::UI_Dialog::Response) {
            if (random() % 2)
                messagebox::ShowStop(supplier, L"", L"Not yet", form.get());
            return true;
        }));
    }

    // Places the controls below each other, 30 apart and 25 high: the third one, with two in the
    // list, begins at 10 + 30 * 2 = 70. The name becomes the node ID that GetState prints, and
    // Step looks for "> notes" by it.
    template <class Control, class... Arguments>
    boost::intrusive_ptr<Control> Put(char const* name, Arguments... arguments)
    {
        auto const top = static_cast<float>(10 + 30 * controls.size());
        auto const control =
            Add<Control>(*form->GetViewContainer(), {10, top, 200, 25}, arguments...);
        control->UI_SetNodeID(name);
        control->SetWantsKeyboardFocus(true);
        controls.push_back(control);
        return control;
    }

    // Who has the focus, and each text. What is no number yet may become one.
    std::string GetState() const
    {
        std::string state;
        for (auto const& control : controls) {
            auto* const edit = dynamic_cast<UI_TextEdit*>(control.get());
            bool const hasFocus = control->UI_HasKeyboardFocus(/*leafOnly=*/false);
            state += hasFocus ? "\n> " + control->UI_GetNodeID() : "\n";
            // Number edits pass the cast to UI_TextEdit too, so they are picked out before the
            // plain texts. Their value is compared instead of their text.
            if (auto* const number = dynamic_cast<controls::UI_NumberEdit*>(edit)) {
                state += " " + std::to_string(number->GetValue());
            } else if (edit) {
                state += " " + zylcore::utility::UTF16to8(edit->GetValue());
                // The selection is noted for the focused text alone, so one that changes in a
                // field without the focus is no difference.
                if (hasFocus)
                    state += " " + testing::PrintToString(edit->GetSelection());
            }
        }
        return state;
    }

    void Step()
    {
        if (manager.GetModalWindow() != form.get()) // a message
            return desk.Press(random() % 2 ? VK_RETURN : VK_ESCAPE);
        // Compares with the state before the previous step. An empty string says that the previous
        // step was free to change something.
        if (!before.empty()) {
            EXPECT_EQ(GetState(), before) << "after " << last;
        }
        before = GetState();
        // In the notes Return writes a new line and would change the text, so Escape is pressed
        // there. Elsewhere chance picks one of the two.
        bool const takesReturn = before.find("> notes") != before.npos;
        int const key = takesReturn || random() % 2 ? VK_ESCAPE : VK_RETURN;
        switch (last = random() % 8) {
        case 0:
            return desk.Press(key);
        case 1:
            // Two holds with one release are a key that stays down and repeats.
            desk.Hold(key);
            desk.Hold(key);
            return desk.Release(key);
        case 2:
            desk.SwitchAway();
            return desk.SwitchBack();
        case 3:
            return InDialog([this] { // unless another one is open
                if (manager.GetModalWindow() == form.get())
                    messagebox::ShowNote(supplier, L"", L"A copy was saved.", form.get());
            });
        case 4:
            return desk.Press(VK_F4, {VK_MENU}); // the close box
        default: // these change what there is
            // A digit, Tab or Left may change a text, the focus or the selection, so the next step
            // has nothing to compare with.
            before.clear();
            return last == 5 ? desk.Type(std::to_wstring(random() % 10))
                             : desk.Press(last == 6 ? VK_TAB : VK_LEFT);
        }
    }

    boost::intrusive_ptr<ui::UI_Dialog> const form{
        new ui::UI_Dialog(supplier, L"Scene", {200, 150}, {300, 400}, false, content.get(), false)};
    std::vector<boost::intrusive_ptr<controls::UI_ControlView>> controls;
    std::mt19937 random;
    std::string before; // empty if it may change
    unsigned last = 0;
};

TEST_F(FormTest, LosesNothingThatPeopleType)
{
    int steps = 1000;
    // Each turn does one step and queues the next. After 1000 steps, or at the first failure, the
    // form is closed, but only when it is the topmost modal window; while a message covers it,
    // Step goes on and answers that first.
    std::function<void()> const goOn = [&] {
        bool const isDone = --steps < 0 || HasFailure();
        if (isDone && manager.GetModalWindow() == form.get())
            return form->PostClose();
        Step();
        InDialog(goOn);
    };
    InDialog(goOn);
    form->RunModal();
}

} // namespace
} // namespace zylui::dialogs
