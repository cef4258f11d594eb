/*
 * Tests a row made of a slider, a number field and labels for both ends of its range. The fixture
 * shows one row before each test; key, mouse and wheel gestures go to one of its parts, and the
 * value is then read back from the row, the slider and the number, which have to agree. Follow
 * records the change messages with the value at that moment, so tests can check their order.
 * Layout tests compare the frames of the parts with one another.
 */
#include "zylui/numbers/UI_SliderHotTextNumber.h"

#include "support/SliderTest.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/numbers/UI_HotTextNumber.h"
#include "zylui/sliders/UI_Slider.h"
#include "zylui/themes/Theme.h"

#include <cmath>

namespace zylui::controls {

// The expected numbers rest on how a new row starts: range -100 to 100, value 0, steps of 0.1.
class UI_SliderHotTextNumberTest : public SliderTest {
protected:
    using Heard = std::vector<std::string>;
    using Control = boost::intrusive_ptr<UI_SliderHotTextNumber>;

    // A row needs Init after its constructor. The pointer returned owns the row: in
    // Show(Make().get(), ...) it lives until the end of the whole expression, so the row is still
    // there when Show takes it.
    static Control Make(SliderDirection direction = kSliderPointsUp)
    {
        Control const made(new UI_SliderHotTextNumber(direction));
        made->Init();
        return made;
    }
    void Follow(UI_SliderHotTextNumber& followed)
    {
        auto const write = [this, &followed](std::string const& what) {
            std::ostringstream text;
            text << what << ' ' << followed.GetValue();
            heard.push_back(text.str());
        };
        // The listeners run after this method has returned, so they hold copies of write, which
        // reads the row itself by reference.
        followed.NotifyWhenChanged(Callback([=] { write("changed"); }));
        followed.NotifyWhenChangedInteractively(
            Callback([=](UI_InteractiveControlChangedMessage* message) {
                char const* const names[] = {"begin", "continue", "finish", "cancel"};
                write(names[message->GetChangeMessage()]);
            }));
    }
    void FocusSlider() { slider().UI_GainKeyboardFocus(ui::kFocusMouse); }
    void DragThumbBy(float way)
    {
        PointT<float> const thumb = slider().GetThumbRect().GetCenter();
        MoveTo(slider(), thumb);
        desk.Hold(VK_LBUTTON);
        MoveTo(slider(), thumb + PointT<float>(way, 0));
        desk.Release(VK_LBUTTON);
    }
    void TypeNumber(std::wstring const& text)
    {
        number().UI_GainKeyboardFocus(ui::kFocusMouse);
        desk.Type(text);
        desk.Press(VK_RETURN);
    }
    UI_Slider& slider() { return *control->GetSlider(); }
    UI_HotTextNumber& number() { return *control->GetHotTextNumber(); }
    RectT<float> Frame(ui::UI_Node const& part) const { return part.UI_GetLocalRectF(true); }

    Control control = Show(Make().get(), {20, 50, 300, 20});
};

TEST_F(UI_SliderHotTextNumberTest, TabStopsAtItsPartsAlone)
{
    auto const next = Show(new UI_HotTextNumber, {20, 100, 100, 20});
    next->SetWantsKeyboardFocus(true);
    // With true, Tab goes from next round to the slider, then the number, then back to next. With
    // false the row is passed over and next has the focus again.
    for (bool const wants : {true, false}) {
        control->SetWantsKeyboardFocus(wants);
        next->UI_GainKeyboardFocus(ui::kFocusMouse);
        desk.Press(VK_TAB);
        EXPECT_EQ(slider().UI_HasKeyboardFocus(true), wants);
        desk.Press(VK_TAB);
        EXPECT_EQ(number().IsEditingInPlace(), wants);
        desk.Press(VK_TAB);
        EXPECT_TRUE(next->UI_HasKeyboardFocus(false));
    }
}

// A fader, whose greatest value is at the top
TEST_F(UI_SliderHotTextNumberTest, LabelsStandWhereTheirValuesAre)
{
    auto const fader = Show(Make(kSliderPointsLeft).get(), {20, 80, 80, 160});
    fader->SetExtent({-90, 12});
    auto const isLeastBelow = [&] {
        return Frame(*fader->GetMinExtentLabel()).Top() > Frame(*fader->GetMaxExtentLabel()).Top();
    };
    EXPECT_FALSE(isLeastBelow());
    fader->SetValue(12);
    // Segments pair a place on the track with a value: the top, 0, gets 12 and the bottom, 1, gets
    // -90. That reverses the usual order, so the labels have to change places and the thumb for 12
    // stands at the top.
    fader->GetSlider()->AddSliderSegment({0, 12});
    fader->GetSlider()->AddSliderSegment({1, -90});
    EXPECT_TRUE(isLeastBelow());
    EXPECT_EQ(fader->GetSlider()->GetThumbRect().Top(), 0);
    fader->SetExtent({-60, 12}); // drops the segments
    EXPECT_FALSE(isLeastBelow());
}

// Values

TEST_F(UI_SliderHotTextNumberTest, SliderAndNumberAgreeAfterEachGesture)
{
    Follow(*control);
    FocusSlider();
    desk.Press(VK_RIGHT);
    EXPECT_EQ(PopHeard(), (Heard{"begin 0", "changed 0.1", "continue 0.1", "finish 0.1"}));
    DragThumbBy(10);
    EXPECT_EQ(control->GetValue(), slider().GetValue());
    EXPECT_NEAR(std::remainder(control->GetValue(), 0.1), 0, 1e-9);
    EXPECT_GT(control->GetValue(), 1);

    control->SetValue(0);
    PopHeard();
    MoveTo(slider(), {50, 5});
    desk.Wheel(-1);
    EXPECT_EQ(PopHeard(), (Heard{"begin 0", "changed 0.1", "continue 0.1", "finish 0.1"}));
    MoveTo(number(), {5, 8});
    desk.Wheel(1);
    EXPECT_EQ(slider().GetValue(), control->GetValue());

    TypeNumber(L"12.34");
    EXPECT_EQ(control->GetValue(), 12.34);
    EXPECT_EQ(slider().GetValue(), 12.34);
    TypeNumber(L"500");
    EXPECT_EQ(slider().GetValue(), 100);
    number().UI_GainKeyboardFocus(ui::kFocusMouse);
    desk.Press(VK_DOWN);
    EXPECT_NEAR(slider().GetValue(), 99.9, 1e-9);
    control->SetValue(-500);
    EXPECT_EQ(control->GetValue(), -100);
    EXPECT_EQ(slider().GetValue(), -100);
}

TEST_F(UI_SliderHotTextNumberTest, KeepsATypedNumberUntilTheThumbMoves)
{
    // Drags round to 0.1, so a press that moves nothing could turn 12.34 into 12.3. The number has
    // to stay as typed until the thumb moves, and a cancelled drag has to bring back the exact
    // 12.34.
    control->SetValue(12.34);
    DragThumbBy(0);
    EXPECT_EQ(control->GetValue(), 12.34);

    MoveTo(slider(), slider().GetThumbRect().GetCenter());
    desk.Hold(VK_LBUTTON);
    MoveTo(slider(), {5, 5});
    EXPECT_EQ(control->GetValue(), -100);
    desk.Press(VK_ESCAPE);
    desk.Release(VK_LBUTTON);
    EXPECT_EQ(control->GetValue(), 12.34);
    EXPECT_EQ(slider().GetValue(), 12.34);
}

TEST_F(UI_SliderHotTextNumberTest, TheWheelIsAPartOfTheChangeInWhichPeopleType)
{
    Click(number(), {5, 8});
    desk.Type(L"7");
    // Follow starts after the 7 is typed, so begin is not heard. The wheel over the slider takes
    // the unfinished 7 to 7.1 as one more continue of the same edit, and Escape undoes both at
    // once, back to 0.
    Follow(*control);
    MoveTo(slider(), {50, 5});
    desk.Wheel(-1);
    desk.Press(VK_ESCAPE);
    EXPECT_EQ(PopHeard(), (Heard{"continue 7.1", "continue 0", "cancel 0"}));
}

TEST_F(UI_SliderHotTextNumberTest, AnUnknownValueShowsInBothParts)
{
    control->SetValueUnknown();
    EXPECT_TRUE(slider().IsValueUnknown());
    EXPECT_TRUE(number().IsValueUnknown());
    control->SetValue(30);
    EXPECT_TRUE(control->IsValueKnown());
    EXPECT_TRUE(slider().IsValueKnown());
    EXPECT_TRUE(number().IsValueKnown());
}

TEST_F(UI_SliderHotTextNumberTest, GoesInIncrementsAndToBothEnds)
{
    // Steps stop at the ends of the extent: 8 + 4 gives 10, and 4 - 4 gives 1 where the least
    // value is 1. An increment of 0 falls back to 0.1, hence 4.1.
    struct {
        double increment;
        std::pair<double, double> extent;
        double from;
        int key;
        double value;
    } const cases[] = {
        {4, {0, 10}, 4, VK_RIGHT, 8},
        {4, {0, 10}, 8, VK_RIGHT, 10},
        {4, {0, 10}, 4, VK_LEFT, 0},
        {4, {1, 10}, 4, VK_LEFT, 1},
        {4, {0, 10}, 4, VK_END, 10},
        {0, {0, 10}, 4, VK_RIGHT, 4.1},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(&c - cases);
        control->SetExtent(c.extent);
        number().SetIncrement(c.increment);
        control->SetValue(c.from);
        FocusSlider();
        desk.Press(c.key);
        EXPECT_DOUBLE_EQ(control->GetValue(), c.value);
        EXPECT_DOUBLE_EQ(slider().GetValue(), c.value);
        EXPECT_TRUE(slider().GetThumbRect().Width() > 0);
    }
}

TEST_F(UI_SliderHotTextNumberTest, DragsSnap)
{
    // With a reach of 5, a drag that ends 4 past 0.25 snaps and one that ends 9 past it does not;
    // Shift turns snapping off. Other drags round to 0.1, so 0.25 itself can come from snapping
    // alone.
    control->SetSnapToValue(0.25, 5);
    control->EnableSnapping(true);
    struct {
        char const* name;
        float way;
        bool shift;
        bool snaps;
    } const cases[] = {
        {"near", 4, false, true}, {"far", 9, false, false}, {"with Shift", 4, true, false}};
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        control->SetValue(10);
        // On a range of -100 to 100, 0.25 stands at (0.25 + 100) / 200 = 0.50125 of the track.
        // This is the way there from the thumb at 10, so it is negative.
        float const way =
            slider().GetCalculatedThumbRect(0.50125).Left() - slider().GetThumbRect().Left();
        if (c.shift)
            desk.Hold(VK_SHIFT);
        DragThumbBy(way + c.way);
        if (c.shift)
            desk.Release(VK_SHIFT);
        EXPECT_EQ(control->GetValue() == 0.25, c.snaps);
        EXPECT_EQ(slider().GetValue(), control->GetValue());
    }
    control->SetValue(0.25);
    FocusSlider();
    desk.Press(VK_RIGHT); // keys get away from there
    EXPECT_GT(control->GetValue(), 0.25);
}

TEST_F(UI_SliderHotTextNumberTest, TheLogarithmicScaleGivesLowNumbersRoom)
{
    control->SetExtent({0, 100});
    control->SetValue(50);
    // The slider now holds log10(1 + 9 * share), where share is the value's part of the range: 50
    // of 100 gives log10(5.5), about 0.74, and the ends give 0 and 1. GetExtent tells this scale
    // of the slider, while GetValue stays between 0 and 100.
    control->SetLogarithmicScaler(true);
    EXPECT_EQ(control->GetExtent(), std::make_pair(0., 1.));
    EXPECT_NEAR(slider().GetValue(), std::log10(5.5), 1e-9);
    control->SetValue(100);
    EXPECT_EQ(slider().GetValue(), 1);
    control->SetValue(0);
    EXPECT_EQ(slider().GetValue(), 0);

    // Backwards, the middle of the track means (10^0.5 - 1) / 9 = 0.2403 of the range, about 24.
    Click(slider(), slider().GetCalculatedThumbRect(0.5).GetCenter());
    EXPECT_NEAR(control->GetValue(), 24.03, 0.5);
    TypeNumber(L"50");
    EXPECT_NEAR(slider().GetValue(), std::log10(5.5), 1e-9);

    control->SetLogarithmicScaler(false);
    EXPECT_EQ(control->GetExtent(), std::make_pair(0., 100.));
    EXPECT_EQ(slider().GetValue(), 50);
}

// Layout

TEST_F(UI_SliderHotTextNumberTest, LaysItsPartsOut)
{
    UI_StaticText const& max = *control->GetMaxExtentLabel();
    float const maxWidth = std::ceil(max.GetTextWidth());
    RectT<float> const track = Frame(slider());
    EXPECT_EQ(track.GetOrigin(), PointT<float>(30, 0));
    // Left to right stand 30 for the least label, the track, a gap of 6, the greatest label with 5
    // more than its text, a gap of 10 and the number. The 11 is 6 + 5.
    EXPECT_EQ(track.Width(), 300 - Frame(number()).Width() - 30 - maxWidth - 11 - 10);
    EXPECT_EQ(Frame(max).Left(), track.Right() + 6);
    EXPECT_EQ(Frame(number()).Left(), track.Right() + maxWidth + 5 + 16);
    EXPECT_EQ(Frame(number()).Right(), 300);

    // With adjust, the x of 0 gives way to the room the least label needs: its text, 5 more in its
    // frame and a gap of 6.
    control->SetSliderLocation({0, 0}, /*adjust=*/true);
    EXPECT_EQ(control->GetSliderLocation().x,
        std::ceil(control->GetMinExtentLabel()->GetTextWidth()) + 11);
    EXPECT_EQ(Frame(*control->GetMinExtentLabel()).Left(), 0);

    control->SetDirection(kSliderPointsLeft);
    control->UI_SetLocalRectF({20, 50, 80, 120});
    EXPECT_EQ(Frame(slider()), RectT<float>(0, 0, 13, 104));
    EXPECT_EQ(Frame(max).Bottom(), 104);
    EXPECT_EQ(Frame(number()).Top(), 104);
}

TEST_F(UI_SliderHotTextNumberTest, LeavesTheNumberAloneWhereThereIsNoRoom)
{
    // What the row needs besides the track, so a row of others + length gives the track just that
    // length. 20 is still enough; at 19 the slider gives way and the number goes to the middle.
    float const others = 300 - Frame(slider()).Width();
    for (float const length : {20.f, 19.f}) {
        control->UI_SetLocalRectF({20, 50, others + length, 20});
        bool const hasRoom = length >= 20;
        EXPECT_EQ(slider().UI_IsShown(), hasRoom);
        EXPECT_EQ(control->GetMinExtentLabel()->UI_IsShown(), hasRoom);
        EXPECT_TRUE(number().UI_IsShown());
    }
    EXPECT_NEAR(Frame(number()).GetCenter().x, (others + 19) / 2, 1);
    control->UI_SetLocalRectF({20, 50, 300, 20});
    EXPECT_TRUE(slider().UI_IsShown());
}

TEST_F(UI_SliderHotTextNumberTest, LabelsShowTheDecimalsOfTheNumber)
{
    control->SetExtent({0, 0.4});
    EXPECT_EQ(control->GetMaxExtentLabel()->GetValue(), L"0");
    control->SetDecimalPlaces(2);
    EXPECT_EQ(control->GetMaxExtentLabel()->GetValue(), L"0.4");
    EXPECT_EQ(control->GetMinExtentLabel()->GetValue(), L"0");
}

TEST_F(UI_SliderHotTextNumberTest, TheNumberHasRoomForItsDecimals)
{
    // The width goes by the count of characters: 100.00 and 100000 both have six.
    control->SetExtent({0, 100});
    control->SetDecimalPlaces(2);
    float const width = Frame(number()).Width();
    control->SetDecimalPlaces(0);
    control->SetExtent({0, 100000});
    EXPECT_EQ(width, Frame(number()).Width()) << "as many characters";
}

TEST_F(UI_SliderHotTextNumberTest, FollowsWhatWasSetOutsideOfWindows)
{
    content->ChildRemove(control);
    control->SetHotTextVisibility(false);
    control->SetExtent({0, 100000});
    content->ChildPushBack(control);
    EXPECT_FALSE(number().UI_IsShown());
    UI_StaticText const& max = *control->GetMaxExtentLabel();
    EXPECT_EQ(Frame(max).Width(), std::ceil(max.GetTextWidth()) + 5);
}

TEST_F(UI_SliderHotTextNumberTest, MakesRoomForItsTextsAtEveryScale)
{
    control->SetExtent({0, 100'000});
    for (float const scale : {1.25f, 1.75f}) {
        manager.SetScaleMatrix({{0, 0}, {scale, scale}});
        for (auto const& label : {control->GetMinExtentLabel(), control->GetMaxExtentLabel()})
            EXPECT_EQ(Frame(*label).Width(), std::ceil(label->GetTextWidth()) + 5) << scale;
    }
}

TEST_F(UI_SliderHotTextNumberTest, MakesRoomForLargerLetters)
{
    control->SetHotTextLabel(L"px");
    ui::Theme& theme = ui::Theme::Get();
    // The theme is shared beyond this test, so its size is put back at the end. EXPECT lets the
    // test run on to that line after a failure.
    float const usual = theme.GetFontSize(0);
    theme.SetFontSize(0, 18);
    theme.NotifyThemeChanged();
    window.UI_ThemeUpdated(Flags<ULong32>(ui::kThemeLookChanged | ui::kThemeUpdateChildren));

    Control const fresh = Make();
    fresh->SetHotTextLabel(L"px");
    Show(fresh.get(), {20, 100, 300, 20});
    EXPECT_EQ(Frame(number()), Frame(*fresh->GetHotTextNumber()));
    theme.SetFontSize(0, usual);
}

TEST_F(UI_SliderHotTextNumberTest, ItsMnemonicLeadsToTheSlider)
{
    manager.EnableMnemonics();
    UTF16String text;
    EXPECT_TRUE(control->UI_ProcessStringAndSetMnemonic(L"&Blur:", text));
    desk.Press('B', {VK_MENU});
    EXPECT_TRUE(slider().UI_HasKeyboardFocus(true));

    control->UI_LoseKeyboardFocus();
    control->SetWantsKeyboardFocus(false);
    EXPECT_FALSE(control->UI_GainKeyboardFocus(ui::kFocusMnemonic)); // by its host
}

TEST_F(UI_SliderHotTextNumberTest, ChainedRowsLineUp)
{
    Control const follower = Make();
    follower->SetChainSliderWidthToAnotherSlider(control);
    Show(follower.get(), {20, 100, 350, 20});
    UI_Slider const& track = *follower->GetSlider();
    EXPECT_EQ(Frame(track).Width(), Frame(slider()).Width());
    control->UI_SetLocalRectF({20, 50, 200, 20});
    EXPECT_EQ(Frame(track).Width(), Frame(slider()).Width());
    // The track of control now outgrows what fits into the 350 of the follower, which takes the
    // room it has and falls short.
    control->UI_SetLocalRectF({20, 50, 400, 20});
    EXPECT_LT(Frame(track).Width(), Frame(slider()).Width());

    // follower already takes its width from control, so this link would close a ring; it is
    // refused and control stays without a master.
    control->SetChainSliderWidthToAnotherSlider(follower); // which would have no end
    EXPECT_EQ(control->GetChainedMasterSlider(), nullptr);

    follower->SetChainSliderWidthToAnotherSlider(Make()); // which is nowhere
    EXPECT_TRUE(track.UI_IsShown());
}

TEST_F(UI_SliderHotTextNumberTest, ScreenReadersCallItsPartsByItsLabel)
{
    auto const getNames = [this] {
        std::vector<UTF16String> names(2);
        accessibility::FindNameForAccessibleObject(control->GetSlider().get(), names[0]);
        accessibility::FindNameForAccessibleObject(control->GetHotTextNumber().get(), names[1]);
        return names;
    };
    // The labels for the ends are static texts next to both parts, so the search for a name has to
    // pass over them. A text placed above the row gives its name to both.
    EXPECT_EQ(getNames(), (std::vector<UTF16String>{L"", L""})) << "not by the ends of the scale";
    auto const label = Show(new UI_StaticText, {20, 30, 100, 15});
    label->SetValue(L"Blur");
    EXPECT_EQ(getNames(), (std::vector<UTF16String>{L"Blur", L"Blur"}));
}

TEST_F(UI_SliderHotTextNumberTest, ListenersMayRemoveIt)
{
    // The first message of the key press removes the row and drops the fixture's pointer, so later
    // messages find control null. The row still has to get to the end of its own key handling.
    control->NotifyWhenChangedInteractively(Callback([this] {
        if (!control)
            return;
        content->ChildRemove(control);
        control = nullptr;
    }));
    FocusSlider();
    desk.Press(VK_RIGHT);
    EXPECT_EQ(control, nullptr);
}

TEST_F(UI_SliderHotTextNumberTest, RepaintsALabelThatReachesOutOfIt)
{
    // The label for -10000 is long enough to pass the edge of the row. Disabling and then
    // shortening it change pixels out there too, which have to be drawn again.
    control->SetExtent({-10000, 100});
    EXPECT_TRUE(IsUpToDate());
    control->UI_SetDisabled(true);
    EXPECT_TRUE(IsUpToDate());
    control->SetExtent({0, 100});
    EXPECT_TRUE(IsUpToDate());
}

// Has places of its own for the parts.
class OwnRow : public UI_SliderHotTextNumber {
public:
    OwnRow() { Init(); }

protected:
    // Replaces the base layout without calling it, so showing, hiding and chaining cannot depend
    // on what that does.
    void UpdateSize(RectT<float> const&) override
    {
        GetSlider()->UI_SetLocalRectF({0, 0, 80, 14});
        GetHotTextNumber()->UI_SetLocalRectF({90, 0, 40, 16});
    }
};

TEST_F(UI_SliderHotTextNumberTest, ARowWithPlacesOfItsOwnHidesItsTextsAndLeadsOthers)
{
    auto const row = Show(new OwnRow, {20, 100, 300, 40});
    row->SetHotTextVisibility(false);
    row->ShowExtentLabels(false);
    EXPECT_FALSE(row->GetHotTextNumber()->UI_IsShown());
    EXPECT_FALSE(row->GetMinExtentLabel()->UI_IsShown());
    control->SetChainSliderWidthToAnotherSlider(row);
    row->UI_SetLocalRectF({20, 100, 320, 40});
    EXPECT_EQ(Frame(slider()).Width(), 80);
}

TEST_F(UI_SliderHotTextNumberTest, TextsKeepTheHeightThatTheirOwnerGaveThem)
{
    ui::UI_Node* const texts[] = {&number(), control->GetMaxExtentLabel().get()};
    for (ui::UI_Node* const text : texts)
        text->UI_SetLocalRectF(text->UI_GetLocalRectF(true).SetHeight(30));
    // The new size starts a layout, which may move the texts but has to keep the 30 they were
    // given.
    control->UI_SetLocalRectF({20, 50, 320, 40});
    for (ui::UI_Node* const text : texts)
        EXPECT_EQ(Frame(*text).Height(), 30);
}

} // namespace zylui::controls
