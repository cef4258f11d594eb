/*
 * Exercises a number that is shown as text and can be changed by typing, dragging or stepping with
 * keys and wheel. The setup's listeners log messages with the value read at that moment, as in
 * "continue 6", and many tests compare the log, so order and count are fixed. An edit or a drag
 * runs from begin through continue to finish, then changed if the value differs, or it ends with
 * cancel and the old value. A single step sends changed before continue. PopHeard drops earlier
 * entries before the next ones are compared.
 */
#include "zylui/numbers/UI_HotTextNumber.h"

#include "support/FieldTest.h"
#include "zylcore/numbers/Numbers.h"
#include "zylui/controls/ControlAlignment.h"
#include "zylui/ui/OS_Dialog.h"

#include <cmath>
#include <cwchar>
#include <stdexcept>

namespace zylui::controls {

namespace {

using ::testing::ElementsAre;
using ::testing::IsEmpty;
using Heard = std::vector<std::string>;

class HotTextNumberTest : public FieldTest {
protected:
    HotTextNumberTest()
    {
        number->SetWantsKeyboardFocus(true);
        number->SetValue(25.4321);
        // An unknown value is logged as "?". Others have at most six decimals and no trailing
        // zeros, so a whole number reads 26 and not 26.000000.
        auto const write = [this](std::string const& what) {
            double const value = number->GetValue();
            heard.push_back(what + " "
                + (number->IsValueUnknown()
                        ? "?"
                        : zylcore::utility::UTF16to8(zylcore::utility::NumberToString(value, 0, 6,
                            Flags<unsigned short>(zylcore::utility::kFormatNoTrailingZeros)))));
        };
        number->NotifyWhenChangedInteractively(
            Callback([=](UI_InteractiveControlChangedMessage* message) {
                char const* const names[] = {"begin", "continue", "finish", "cancel"};
                write(names[message->GetChangeMessage()]);
            }));
        number->NotifyWhenChanged(Callback([=] { write("changed"); }));
    }

    // Presses and goes along the way, which is relative to the press.
    void Pull(std::initializer_list<PointT<float>> way)
    {
        // The button stays down afterwards, so that the caller can look at the drag or press
        // Escape before it releases.
        MoveTo(*number, kText);
        desk.Hold(VK_LBUTTON);
        for (auto const& place : way)
            MoveTo(*number, kText + place);
    }

    UTF16String GetEditorText() const
    {
        return number->ChildGetAs<UI_TextEdit>(0, false)->GetValue();
    }

    static constexpr PointT<float> kText{6, 10};
    boost::intrusive_ptr<UI_HotTextNumber> number = Show(new UI_HotTextNumber, {20, 20, 120, 20});
    boost::intrusive_ptr<UI_HotTextNumber> next = Show(new UI_HotTextNumber, {20, 60, 120, 20});
};

// Seconds, which people read and type as "1:30"
class HotTextTime : public UI_HotTextNumberT<UI_TextEdit> {
public:
    void BeginInPlaceEdit(
        bool beginChange, ui::FocusChangeReason reason, UTF16String const&) override
    {
        RemoveInPlaceEditControl(false);
        OpenEditor_(new UI_TextEdit, beginChange, reason);
    }
    void UpdateEditFromValue() override { FindEditor_()->SetValue(GetShownText_()); }
    void UpdateValueFromEdit() override
    {
        int minutes = 0;
        int seconds = 0;
        // The value changes only when both parts can be read. While 2:15 is typed, "2" and "2:"
        // give fewer than two numbers and leave it, "2:1" gives 121 and "2:15" gives 135.
        if (std::swscanf(FindEditor_()->GetValue().c_str(), L"%d:%d", &minutes, &seconds) == 2)
            SetValue(minutes * 60 + seconds);
    }

protected:
    UTF16String GetShownText_() const override
    {
        // Rounded to whole seconds before it is split, so 135 becomes 135 / 60 = 2 and 135 % 60 =
        // 15. The editor is filled with the same text, which UpdateValueFromEdit can read back.
        long const seconds = std::lround(GetValue());
        return std::to_wstring(seconds / 60) + L":" + std::to_wstring(seconds % 60);
    }
};

} // namespace

TEST_F(HotTextNumberTest, HostsMayEditItInAFieldOfTheirOwn)
{
    auto const time = Show(new HotTextTime, {20, 100, 120, 20});
    Click(*time, kText);
    desk.Type(L"2:15");
    EXPECT_EQ(time->ChildGetAs<UI_TextEdit>(0, false)->GetValue(), L"2:15");
    EXPECT_EQ(time->GetValue(), 135);
    desk.Press(VK_RETURN);
    EXPECT_EQ(time->GetText(), L"2:15");
}

TEST_F(HotTextNumberTest, TakesNoChildOfItsOwnerForItsField)
{
    // A text field that the owner added is a child just as the number's own editor is. The number
    // has to tell the two apart, or the 7 would not reach its value.
    number->ChildPushBack(new UI_TextEdit);

    Click(*number, kText);
    desk.Type(L"7");
    desk.Press(VK_RETURN);

    EXPECT_EQ(number->GetValue(), 7);
}

TEST_F(HotTextNumberTest, AClickOpensAField)
{
    // What is heard after begin. For 2*3 the value is 2 after the first character, stays 2 while
    // the sum is incomplete and becomes 6 with the last one. Without live updates typing is still
    // announced, but with the old 25.4321, and the value turns to 2 at finish. Text that is no
    // number keeps the value, an emptied field ends at 0, and changed is missing where the value
    // is the same as before.
    struct {
        char const* name;
        bool live;
        std::function<void()> work;
        Heard heard;
    } const cases[] = {
        {"a sum", true, [&] { desk.Type(L"2*3"), desk.Press(VK_RETURN); },
            {"continue 2", "continue 2", "continue 6", "finish 6", "changed 6"}},
        {"Escape", true, [&] { desk.Type(L"2"), desk.Press(VK_ESCAPE); },
            {"continue 2", "continue 25.4321", "cancel 25.4321"}},
        {"a step and Escape", true, [&] { desk.Press(VK_UP), desk.Press(VK_ESCAPE); },
            {"continue 26", "continue 25.4321", "cancel 25.4321"}},
        {"emptied", true,
            [&] {
                desk.Press(VK_DELETE), Click(*content, {350, 280});
            },
            {"continue 25.4321", "continue 0", "finish 0", "changed 0"}},
        {"nonsense", true, [&] { desk.Type(L"x"), desk.Press(VK_RETURN); },
            {"continue 25.4321", "finish 25.4321"}},
        {"untouched", true, [&] { desk.Press(VK_RETURN); }, {"finish 25.4321"}},
        {"the value follows at the end", false, [&] { desk.Type(L"2"), desk.Press(VK_RETURN); },
            {"continue 25.4321", "finish 2", "changed 2"}},
    };
    for (auto const& each : cases) {
        SCOPED_TRACE(each.name);
        number->SetValue(25.4321);
        number->SetWantsInPlaceLiveUpdate(each.live);
        Click(*number, kText);
        EXPECT_THAT(PopHeard(), ElementsAre("begin 25.4321"));
        EXPECT_EQ(GetEditorText(), L"25.4321");
        each.work();
        EXPECT_EQ(PopHeard(), each.heard);
        EXPECT_FALSE(number->IsEditingInPlace());
    }
}

TEST_F(HotTextNumberTest, TypingOpensItWithWhatIsTyped)
{
    struct {
        int key;
        wchar_t typed;
        wchar_t const* text;
    } const cases[] = {{0, L'5', L"5"}, {0, L'-', L"-"}, {0, L'+', L"+"}, {VK_BACK, 0, L""}};
    for (auto const& each : cases) {
        // Focus given for a mouse reason leaves the editor closed; kFocusAdvance opens it, as
        // KeepsWhatWasTypedWhenTheFocusComesBackAround shows.
        number->UI_GainKeyboardFocus(ui::kFocusMouse);
        EXPECT_FALSE(number->IsEditingInPlace());
        if (each.key)
            desk.Press(each.key);
        else
            desk.Type(std::wstring(1, each.typed));
        ASSERT_TRUE(number->IsEditingInPlace());
        EXPECT_EQ(GetEditorText(), each.text);
        desk.Type(L"4");
        EXPECT_EQ(GetEditorText(), each.text + UTF16String(L"4"));
        desk.Press(VK_ESCAPE);
    }
    number->UI_GainKeyboardFocus(ui::kFocusMouse);
    desk.Type(L"a");
    desk.Press('5', {VK_CONTROL});
    EXPECT_FALSE(number->IsEditingInPlace());
    PopHeard();
    desk.Type(L"7");
    desk.Press(VK_RETURN);
    EXPECT_THAT(PopHeard(), ElementsAre("begin 25.4321", "continue 7", "finish 7", "changed 7"));
}

TEST_F(HotTextNumberTest, KeysAndWheelStepIt)
{
    number->UI_GainKeyboardFocus(ui::kFocusMouse);
    desk.Press(VK_UP);
    // A step lands on a whole number instead of adding 1 to the fraction: 25.4321 goes to 26, not
    // 26.4321.
    EXPECT_THAT(PopHeard(), ElementsAre("begin 25.4321", "changed 26", "continue 26", "finish 26"));
    MoveTo(*number, kText);
    desk.Wheel(-1);
    EXPECT_THAT(PopHeard(), ElementsAre("begin 26", "changed 25", "continue 25", "finish 25"));
    number->SetMinValue(25);
    desk.Wheel(-1);
    EXPECT_THAT(PopHeard(), ElementsAre("begin 25", "cancel 25"));
    // Both steps go up, away from the minimum, so a value that stays at 25 is due to this switch
    // and not to the limit.
    number->SetAllowIncAdjustments(false);
    desk.Press(VK_UP);
    desk.Wheel(1);
    EXPECT_EQ(number->GetValue(), 25);
}

TEST_F(HotTextNumberTest, ADragChangesTheValue)
{
    // The first 3 to the right change nothing yet, the next 1 leads to 26, and 3 upwards add 3 for
    // 29, so right and up both mean more.
    Pull({{3, 0}, {4, 0}, {4, -3}});
    EXPECT_THAT(PopHeard(), ElementsAre("begin 25.4321", "continue 26", "continue 29"));
    desk.Release(VK_LBUTTON);
    EXPECT_THAT(PopHeard(), ElementsAre("finish 29", "changed 29"));
    EXPECT_FALSE(number->IsEditingInPlace());

    number->SetValue(25.4321);
    Pull({{-10, 0}});
    desk.Press(VK_ESCAPE);
    desk.Release(VK_LBUTTON);
    EXPECT_THAT(PopHeard(),
        ElementsAre("begin 25.4321", "continue 15", "continue 25.4321", "cancel 25.4321"));

    Pull({{20, 20}}); // neither up nor down
    desk.Release(VK_LBUTTON);
    // Right counts as more and down as less, so 20 of each cancel out. No drag starts, and the
    // release opens the editor as a click does.
    EXPECT_TRUE(number->IsEditingInPlace());
}

TEST_F(HotTextNumberTest, ASlowDragGoesOnThoughItsOwnerKeepsWholeNumbers)
{
    number->SetIncrement(0.1);
    number->SetValue(20);
    // The owner rounds the value at every interactive message. A move of 1 is worth 0.1, so a drag
    // that added to the rounded value would fall back from 20.1 to 20 each time. It has to keep
    // its own sum, and about 60 * 0.1 = 6 take it to 26.
    number->NotifyWhenChangedInteractively(
        Callback([&] { number->SetValue(std::round(number->GetValue())); }));
    MoveTo(*number, kText);
    desk.Hold(VK_LBUTTON);
    for (float x = 1; x <= 60; ++x)
        MoveTo(*number, kText + PointT<float>(x, 0));
    desk.Release(VK_LBUTTON);
    EXPECT_EQ(number->GetValue(), 26);
}

TEST_F(HotTextNumberTest, ADragFollowsSegments)
{
    // Half of the way leads to 10, the rest to 100.
    for (double const increment : {1., 5.}) {
        auto const curved = Show(new UI_HotTextNumber, {20, 100, 120, 20});
        curved->SetMinValue(0);
        curved->SetMaxValue(100);
        curved->SetIncrement(increment);
        for (NumberSegmentT<double> const point :
            {NumberSegmentT<double>{0, 0}, {0.5, 10}, {1, 100}})
            curved->AddSliderSegment(point);
        MoveTo(*curved, kText);
        desk.Hold(VK_LBUTTON);
        double last = 0;
        for (int x = 5; x <= 130; x += 5) {
            MoveTo(*curved, kText + PointT<float>(static_cast<float>(x), 0));
            EXPECT_GE(curved->GetValue(), last);
            last = curved->GetValue();
            if (x == 50) {
                EXPECT_EQ(last, 10);
            }
        }
        EXPECT_EQ(last, 100);
        // The last move ended at 130, which is 30 beyond the end of the way. Going back by 10 has
        // to leave 100 at once and not wait until those 30 are undone.
        MoveTo(*curved, kText + PointT<float>(120, 0));
        EXPECT_LT(curved->GetValue(), 100) << "what went beyond the limit does not count";
        desk.Release(VK_LBUTTON);
        content->ChildRemove(curved);
    }
}

TEST_F(HotTextNumberTest, UnknownValueWaitsForANumber)
{
    auto const reset = [&] {
        // The number from before is kept behind the "-": the editor opens with 25.4321, but
        // leaving it untouched or emptied keeps the value unknown.
        number->SetValueUnknown();
        EXPECT_EQ(number->GetText(), L"-");
        PopHeard();
    };
    reset();
    Click(*number, {4, 10});
    EXPECT_EQ(GetEditorText(), L"25.4321") << "only to look at";
    desk.Press(VK_RETURN);
    EXPECT_THAT(PopHeard(), ElementsAre("begin ?", "finish ?"));
    EXPECT_EQ(number->GetText(), L"-");

    Click(*number, {4, 10});
    desk.Press(VK_DELETE);
    desk.Press(VK_RETURN);
    EXPECT_TRUE(number->IsValueUnknown());

    Click(*number, {4, 10});
    desk.Type(L"5");
    desk.Press(VK_ESCAPE);
    EXPECT_TRUE(number->IsValueUnknown());
    EXPECT_EQ(number->GetText(), L"-");

    MoveTo(*number, {4, 10});
    desk.Hold(VK_LBUTTON);
    MoveTo(*number, {30, 10});
    EXPECT_TRUE(number->IsValueKnown());
    desk.Press(VK_ESCAPE);
    desk.Release(VK_LBUTTON);
    EXPECT_TRUE(number->IsValueUnknown());

    Click(*number, {4, 10});
    desk.Type(L"5");
    desk.Press(VK_RETURN);
    EXPECT_EQ(number->GetText(), L"5");
}

TEST_F(HotTextNumberTest, MayStayEmpty)
{
    // Here an emptied field gives NaN instead of 0, and unlike an unknown value it leaves the
    // editor empty on the next click. A step up from there counts from 0 and gives 1.
    number->SetAllowEmptyNumberField(true);
    Click(*number, kText);
    desk.Press(VK_DELETE);
    desk.Press(VK_RETURN);
    EXPECT_EQ(number->GetText(), L"-");
    Click(*number, {4, 10});
    EXPECT_EQ(GetEditorText(), L"");
    desk.Press(VK_ESCAPE);
    EXPECT_TRUE(std::isnan(number->GetValue()));
    number->UI_GainKeyboardFocus(ui::kFocusMouse);
    desk.Press(VK_UP);
    EXPECT_EQ(number->GetText(), L"1");
}

TEST_F(HotTextNumberTest, EditorLeavesRoomForTheLabel)
{
    number->SetTextLabel(L"mm");
    number->SetOverwritePostLabel(false);
    Click(*number, kText);
    EXPECT_LT(number->GetEditControlRectF().Right(), 105);
    desk.Press(VK_ESCAPE);
    number->SetMinValue(0);
    number->SetMaxValue(100);
    Click(*number, kText);
    EXPECT_LT(number->GetEditControlRectF().Width(), 40);
}

TEST_F(HotTextNumberTest, EditorHasRoomWhereverTheNumberStands)
{
    number->SetValue(5);
    number->SetMinValue(0);
    number->SetMaxValue(1000);
    number->SetTextLabel(L"dpi");
    number->SetOverwritePostLabel(false);
    Click(*number, kText);
    float const width = number->GetEditControlRectF().Width();
    desk.Press(VK_ESCAPE);

    number->SetAlignment(kAlignEnd);
    Click(*number, {95, 10});
    EXPECT_TRUE(number->IsEditingInPlace());
    EXPECT_EQ(number->GetEditControlRectF().Width(), width);
    desk.Press(VK_ESCAPE);

    number->SetAlignment(kAlignStart);
    number->SetTextLabel(L"a label that leaves no room for it");
    Click(*number, kText);
    EXPECT_GT(number->GetEditControlRectF().Width(), 10);
}

TEST_F(HotTextNumberTest, TheEditorIsNoWiderAfterAChangeOfSize)
{
    number->SetOverwritePostLabel(false);
    number->SetMinValue(0);
    number->SetMaxValue(100);
    Click(*number, kText);
    float const width = number->GetEditControlRectF().Width();
    RectT<float> frame = number->UI_GetLocalRectF(true);
    number->UI_SetLocalRectF(frame.SetWidth(frame.Width() + 50));
    EXPECT_EQ(number->GetEditControlRectF().Width(), width);
}

TEST_F(HotTextNumberTest, TheWheelBesideAnOpenEditorIsForIt)
{
    number->SetTextLabel(L"dpi");
    number->SetOverwritePostLabel(false);
    number->SetMinValue(0);
    number->SetMaxValue(1000);
    Click(*number, kText);
    desk.Press('A', {VK_CONTROL});
    desk.Type(L"7");
    // Beside the narrow editor but still on the number. The wheel has to step the typed 7, not the
    // value from before, and to stay within the open edit, so there is no second begin.
    MoveTo(*number, {110, 10});
    desk.Wheel(1);
    EXPECT_EQ(GetEditorText(), L"8");
    desk.Press(VK_RETURN);
    EXPECT_THAT(PopHeard(),
        ElementsAre("begin 25.4321", "continue 7", "continue 8", "finish 8", "changed 8"));
}

TEST_F(HotTextNumberTest, TypingOpensItAgainAfterALookElsewhere)
{
    Click(*number, kText);
    desk.SwitchAway();
    desk.SwitchBack();
    desk.Type(L"3");
    EXPECT_TRUE(number->IsEditingInPlace());
    EXPECT_EQ(number->GetValue(), 3);
}

TEST_F(HotTextNumberTest, KeepsWhatWasTypedWhenTheFocusComesBackAround)
{
    number->SetWantsInPlaceLiveUpdate(false);
    Click(*number, kText);
    desk.Type(L"7");
    // Without live updates the 7 is still just text. The returning focus ends that edit with 7 and
    // opens a new one, hence the second begin.
    number->UI_GainKeyboardFocus(ui::kFocusAdvance);
    EXPECT_EQ(number->GetValue(), 7);
    EXPECT_TRUE(number->IsEditingInPlace());
    EXPECT_THAT(PopHeard(),
        ElementsAre("begin 25.4321", "continue 25.4321", "finish 7", "changed 7", "begin 7"));
}

TEST_F(HotTextNumberTest, ADoubleClickSelectsTheNumber)
{
    desk.Click(OnScreen(*number, kText), 2);
    desk.Type(L"7");
    EXPECT_EQ(GetEditorText(), L"7");
}

TEST_F(HotTextNumberTest, EditorIsClosedWhenTheOwnerHearsOfTheEnd)
{
    struct Alert : ui::OS_Dialog {
        explicit Alert(HWND owner)
            : OS_Dialog(L"", {50, 50}, {200, 80}, false, owner, true, false, true, false, 0,
                Flags<ULong32>(), {})
        {
        }
    };
    // The alert runs its own message loop inside the listener and may take the focus, so an editor
    // that was still open could end its edit a second time. The editor has to be gone by then, and
    // the exception afterwards must not bring finish or changed twice.
    number->NotifyWhenChanged(Callback([&] {
        Alert alert(window.GetPlatformWindow());
        desk.Later([&] { alert.PostClose(); });
        alert.RunModal();
        throw std::runtime_error("expected");
    }));
    Click(*number, kText);
    desk.Type(L"7");
    desk.Press(VK_RETURN);
    EXPECT_FALSE(number->IsEditingInPlace());
    EXPECT_THAT(PopHeard(), ElementsAre("begin 25.4321", "continue 7", "finish 7", "changed 7"));
}

TEST_F(HotTextNumberTest, ADragEndsThoughASubclassFailsThen)
{
    struct Failing : UI_HotTextNumber {
        void FinishScrubbing() override { throw std::runtime_error("expected"); }
    };
    auto const failing = Show(new Failing, {20, 100, 120, 20});
    failing->NotifyWhenChanged(OnMessage("changed"));
    MoveTo(*failing, kText);
    desk.Hold(VK_LBUTTON);
    MoveTo(*failing, kText + PointT<float>(10, 0));
    desk.Release(VK_LBUTTON);
    EXPECT_EQ(failing->GetValue(), 10);
    EXPECT_THAT(PopHeard(), ElementsAre("changed"));
}

TEST_F(HotTextNumberTest, OwnerMayRemoveItAtAnyStep)
{
    for (int step = 0; step < 5; ++step) {
        auto shown = Show(new UI_HotTextNumber, {20, 100, 120, 20});
        // Counts down the messages until the removal. The drag sends begin, continue, finish and
        // changed, which covers steps 0 to 3, and the click after it sends the begin for step 4.
        int left = step;
        auto const remove = Callback([&] {
            if (left-- == 0) {
                content->ChildRemove(shown);
                shown.reset();
            }
        });
        shown->NotifyWhenChangedInteractively(remove);
        shown->NotifyWhenChanged(remove);
        // The mouse is aimed at the parent, since shown may be null by then. The control lies at
        // 20, 100, so 26, 110 is the point kText in it.
        ui::UI_Node const& place = *content;
        MoveTo(place, {26, 110});
        desk.Hold(VK_LBUTTON);
        MoveTo(place, {36, 110});
        desk.Release(VK_LBUTTON);
        Click(place, {26, 110});
        desk.Type(L"5");
        desk.Press(VK_RETURN);
        desk.Advance(2000);
        EXPECT_FALSE(shown);
    }
}

} // namespace zylui::controls
