/*
 * Checks that what people type into a field replaces the value it held, even if the program has
 * just set that value or moved the focus there. The fixture wraps each sort of control in the same
 * small record, so one test body can run over them all. One test changes the field from a
 * neighbour's change handler before people type; the other sends the focus there from a button.
 * Both then type 7 and expect exactly that.
 */
#include "support/FieldTest.h"
#include "zylcore/threads/Threads.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/entry/UI_HotTextEdit.h"
#include "zylui/numbers/UI_AnglePicker.h"
#include "zylui/numbers/UI_HotTextNumber.h"
#include "zylui/numbers/UI_HotTextUnitNumber.h"
#include "zylui/numbers/UI_SliderHotTextNumber.h"
#include "zylui/popups/UI_Popup.h"
#include "zylui/ui/KeyboardFocus.h"

namespace zylui::controls {

// Width and height, say, of which the owner sets one when people have typed the other.
class NextFieldTest : public FieldTest {
protected:
    // The closures point at the control without owning it, so a Next is of use only until Clear
    // takes the control away.
    struct Next {
        char const* name;
        ui::UI_Node& control;
        std::function<void()> set;
        std::function<UTF16String()> get;
    };

    void Clear()
    {
        while (content->ChildSize() > 0)
            content->ChildRemove(content->ChildGet(0));
    }
    template <class Control> Control& Add(Control* control)
    {
        Show(control, {0, 30, 200, 24});
        control->SetWantsKeyboardFocus(true);
        return *control;
    }
    // Starts at 36 and is set to 50. Rounding before the conversion makes 7.0 read as "7", so
    // numbers compare as text like the other fields.
    template <class Control> Next AddNumber(char const* name, Control* control)
    {
        Add(control).SetValue(36);
        return {name, *control, [=] { control->SetValue(50); },
            [=] { return std::to_wstring(std::lround(control->GetValue())); }};
    }
    Next AddText(char const* name, UTF16String const& text)
    {
        UI_TextEdit& field = Add(new UI_TextEdit);
        field.SetValue(text);
        // Capturing by reference works after the return because field is itself a reference to the
        // control; a local object captured this way would dangle.
        return {name, field, [&] { field.SetValue(L"50"); }, [&] { return field.GetValue(); }};
    }
    Next AddHotText()
    {
        UI_HotTextEdit& hot = Add(new UI_HotTextEdit);
        hot.SetText(L"36", /*makeValueKnown=*/true);
        return {"hot text", hot, [&] { hot.SetText(L"50", /*makeValueKnown=*/true); },
            [&] { return hot.GetText(); }};
    }
    Next AddPopup()
    {
        // The 7 that the tests type is not among the items, so the popup has to accept custom
        // text.
        UI_Popup& popup = Add(new UI_Popup(kPopupType_AllowCustom));
        popup.SetItems({L"18", L"36", L"50"});
        popup.SetValue(1);
        return {"popup", popup, [&] { popup.SetValue(2); }, [&] { return popup.GetValueString(); }};
    }

    // Factories rather than controls, since each round clears the content and needs a fresh
    // control in its first state.
    std::vector<std::function<Next()>> const makes = {
        [&] { return AddText("text", L"36"); },
        [&] { return AddText("empty text", L""); },
        [&] { return AddHotText(); },
        [&] { return AddPopup(); },
        [&] { return AddNumber("number", new UI_NumberEdit); },
        [&] { return AddNumber("unit number", new UI_UnitNumberEdit); },
        [&] { return AddNumber("hot number", new UI_HotTextNumber); },
        [&] { return AddNumber("hot unit number", new UI_HotTextUnitNumber); },
        [&] {
            auto* const dial = new UI_AnglePicker;
            dial->ShowEditBox(/*withDegreeLabel=*/false);
            return AddNumber("dial", dial);
        },
        [&] {
            auto* const slider = new UI_SliderHotTextNumber(kSliderPointsUp);
            slider->Init();
            // The range has to hold 36, 50 and 7, the values this control passes through.
            slider->SetExtent({0, 100});
            return AddNumber("slider", slider);
        },
    };
};

TEST_F(NextFieldTest, GivesWayToWhatPeopleTypeThoughTheirLastNumberHasChangedIt)
{
    // Bits, so that 3 means both: set at once and again on a later turn.
    enum { kAtOnce = 1, kNextTurn = 2 };
    for (auto const& make : makes) {
        for (int const when : {int(kAtOnce), int(kNextTurn), kAtOnce | kNextTurn}) {
            Clear();
            auto const width = Show(new UI_TextEdit, {0, 0, 100, 20});
            Next const next = make();
            SCOPED_TRACE(next.name);
            // Leaves out only the empty field that is set late and not at once; its other two
            // cases still run.
            if (when == kNextTurn && next.get().empty())
                continue; // people type on behind what comes by itself
            width->SetValue(L"35");
            width->NotifyWhenChanged(Callback([=] {
                if (when & kAtOnce)
                    next.set();
                if (when & kNextTurn)
                    zylcore::threads::AsyncCallFromMainThread(next.set);
            }));
            ClickText(*width);
            // Selects the 35, so that 42 replaces it instead of joining it.
            desk.Press('A', {VK_CONTROL});
            desk.Type(L"42");
            // Going backwards from the first field wraps round to the end, which for the slider is
            // its number and not its track.
            desk.Press(VK_TAB, {VK_SHIFT}); // to the last part
            desk.Type(L"7");
            desk.Press(VK_RETURN);
            // A result such as 507 or 367 would mean that the 7 was added to the old value.
            EXPECT_EQ(next.get(), L"7") << "when " << when;
        }
    }
}

// A form looks whether all is filled in, and leads people to what is not.
TEST_F(NextFieldTest, TakesWhatPeopleTypeWhenTheOwnerSendsThemThere)
{
    for (auto const& make : makes) {
        Clear();
        auto const ok = Show(new UI_TextButton, {0, 0, 60, 20});
        Next const next = make();
        SCOPED_TRACE(next.name);
        ok->NotifyWhenChanged(Callback([&] { ui::UI_RestoreFocus(next.control); }));
        Click(*ok);
        // The focus may sit in a child of the control, such as an inner edit, so a leaf is not
        // demanded.
        EXPECT_TRUE(next.control.UI_HasKeyboardFocus(/*leafOnly=*/false));
        if (dynamic_cast<UI_SliderHotTextNumber*>(&next.control))
            desk.Press(VK_TAB); // from the track to the number
        desk.Type(L"7");
        desk.Press(VK_RETURN);
        EXPECT_EQ(next.get(), L"7");
    }
}

} // namespace zylui::controls
