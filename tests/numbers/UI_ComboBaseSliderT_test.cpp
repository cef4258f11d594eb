/*
 * Drives four combinations of a slider and a number field with mouse, wheel and keys, and checks
 * that the value of the whole control, that of its slider part and the field agree. The shared
 * setup shows a control with the extent 0 to 100 and the value 50 but no field, so a test that
 * looks into the field calls ShowEditBox first. Follow adds listeners that write a log, which
 * tests compare with its order included. At the end a host moves the track or steps the field of
 * one plain combination by direct calls.
 */
#include "zylui/numbers/UI_ComboSliderT.h"

#include "support/SliderTest.h"
#include "zylui/controls/UI_StaticText.h"

#include <limits>

namespace zylui::controls {

template <class Combo> class ComboSliderTest : public SliderTest {
protected:
    using Heard = std::vector<std::string>;

    static constexpr bool kHasHotText =
        std::is_base_of_v<UI_ComboBaseSliderInterfaceT<UI_HotTextUnitNumber>, Combo>;
    using Field = std::conditional_t<kHasHotText, UI_HotTextUnitNumber, UI_UnitNumberEdit>;

    ComboSliderTest()
    {
        combo->SetWantsKeyboardFocus(true);
        combo->SetExtent({0, 100});
        combo->SetValue(50);
    }

    // Each message with the value that the owner then reads
    void Follow()
    {
        // Captures the fixture and is itself copied into both listeners by [=], so they stay valid
        // after Follow returns. It reads combo when called, so combo must still be set then.
        auto const write = [this](std::string const& what) {
            std::ostringstream text;
            text << what << ' ' << combo->GetValue();
            heard.push_back(text.str());
        };
        combo->NotifyWhenChanged(Callback([=] { write("changed"); }));
        combo->NotifyWhenChangedInteractively(
            Callback([=](UI_InteractiveControlChangedMessage* message) {
                // Indexed by the kind of message, so the order of the words has to follow its
                // values: 0 is begin and 3 is cancel.
                char const* const names[] = {"begin", "continue", "finish", "cancel"};
                write(names[message->GetChangeMessage()]);
            }));
    }
    Field& GetField()
    {
        // The field's node ID is that of the control with _edit added. The result is dereferenced
        // at once, so ShowEditBox has to come first.
        return dynamic_cast<Field&>(*combo->UI_ChildGetFromID(combo->UI_GetNodeID() + "_edit"));
    }
    // The qualified name reads the slider part past the control's own GetValue. The two may
    // differ: after SetValue(150) with the extent 0 to 100 they give 100 here and 150 there.
    double GetSliderValue() { return combo->UI_Slider::GetValue(); }
    void TypeInto(std::wstring const& text)
    {
        Click(GetField(), {3, 10});
        // A click into hot text opens an editor in which typing replaces the number. The plain
        // field has to have its text selected first, or the typed digits would be added to it.
        if (!kHasHotText)
            desk.Press('A', {VK_CONTROL});
        desk.Type(text);
        desk.Press(VK_RETURN);
    }
    PointT<float> GetThumb() { return combo->GetThumbRect().GetCenter(); }

    // Member initializers run before the constructor's body, so the control is there when the body
    // sets its extent. A test that puts another control here has to repeat the setup it needs.
    boost::intrusive_ptr<Combo> combo = Show(new Combo(kSliderPointsUp), {20, 50, 300, 20});
};

using Combos = ::testing::Types<UI_ComboSliderT<0>, UI_ComboSliderT<1>,
    UI_ComboBaseSliderT<UI_Slider, UI_HotTextUnitNumber>,
    UI_ComboBaseSliderT<UI_ColorRamp, UI_HotTextUnitNumber>>;
TYPED_TEST_SUITE(ComboSliderTest, Combos);

TYPED_TEST(ComboSliderTest, TheSliderTakesTheFocusThatItsFieldRefuses)
{
    // The field is made while the control does not want the focus, so the click below can pass it
    // on only if the later change reaches the field too.
    this->combo->SetWantsKeyboardFocus(false);
    this->combo->ShowEditBox();
    this->combo->SetWantsKeyboardFocus(true);
    this->Click(*this->combo, {20, 8});
    EXPECT_TRUE(this->GetField().UI_HasKeyboardFocus(/*leafOnly=*/false));

    this->GetField().SetDisabled(true);
    this->Click(*this->combo, {20, 8});
    EXPECT_TRUE(this->combo->UI_HasKeyboardFocus(/*leafOnly=*/true));
    double const before = this->combo->GetValue();
    this->desk.Press(VK_RIGHT);
    EXPECT_NE(this->GetSliderValue(), before);
}

TYPED_TEST(ComboSliderTest, SliderAndFieldAgreeAfterEachGesture)
{
    this->Follow(); // before there is a field
    this->combo->ShowEditBox();
    auto& slider = *this->combo;

    this->HoldAt(slider, this->GetThumb());
    this->MoveTo(slider, this->GetThumb() + PointT<float>(20, 0));
    this->desk.Release(VK_LBUTTON);
    double const dragged = this->GetSliderValue();
    EXPECT_GT(dragged, 55);
    EXPECT_EQ(slider.GetValue(), dragged);
    std::ostringstream value;
    value << dragged;
    EXPECT_EQ(this->PopHeard(),
        (std::vector<std::string>{"begin 50", "continue " + value.str(), "finish " + value.str(),
            "changed " + value.str()}));

    this->TypeInto(L"20");
    EXPECT_EQ(this->GetSliderValue(), 20);
    EXPECT_EQ(slider.GetValue(), 20);
    this->GetField().UI_GainKeyboardFocus(ui::kFocusMouse);
    this->desk.Press(VK_UP);
    EXPECT_GT(this->GetSliderValue(), 20);
    EXPECT_EQ(slider.GetValue(), this->GetSliderValue());

    this->MoveTo(slider, this->GetThumb());
    this->desk.Wheel(1);
    EXPECT_EQ(slider.GetValue(), this->GetSliderValue());
}

TYPED_TEST(ComboSliderTest, TheWheelOverTheTrackReplacesWhatIsTyped)
{
    auto& slider = *this->combo;
    slider.ShowEditBox();
    this->Click(this->GetField(), {3, 10});
    this->desk.Press('A', {VK_CONTROL});
    this->desk.Type(L"20");
    this->MoveTo(slider, this->GetThumb());
    this->desk.Wheel(1);
    double const stepped = this->GetSliderValue();
    EXPECT_NE(stepped, 20);
    // Return commits the field. Had the typed 20 outlived the wheel, it would now overwrite the
    // stepped value in both parts.
    this->desk.Press(VK_RETURN);
    EXPECT_EQ(slider.GetValue(), stepped);
    EXPECT_EQ(this->GetSliderValue(), stepped);
}

TYPED_TEST(ComboSliderTest, ANumberBeyondTheTrackStaysUntilTheThumbMoves)
{
    auto& slider = *this->combo;
    slider.ShowEditBox(); // whose limits are open until the next extent
    slider.SetValue(150);
    EXPECT_EQ(this->GetSliderValue(), 100);
    // A click on the thumb without a move must not write the slider's 100 over the 150.
    this->Click(slider, this->GetThumb());
    EXPECT_EQ(slider.GetValue(), 150);

    this->HoldAt(slider, this->GetThumb());
    this->MoveTo(slider, {30, 10});
    EXPECT_LT(slider.GetValue(), 50);
    // Escape comes while the button is still down. It has to bring back the 150 from before the
    // press, not the 100 where the thumb stood, and the release after it must not count.
    this->desk.Press(VK_ESCAPE);
    this->desk.Release(VK_LBUTTON);
    EXPECT_EQ(slider.GetValue(), 150);
    EXPECT_EQ(this->GetSliderValue(), 100);
}

TYPED_TEST(ComboSliderTest, MeasuredAndPlacedAgainItKeepsItsSize)
{
    auto& slider = *this->combo;
    slider.ShowEditBox();
    slider.SetLeftMiniLabelText(L"Low");
    slider.SetRightMiniLabelText(L"High");
    PointT<Long32> first;
    // Each round places the control at exactly the size it asked for. If room for the field or the
    // labels were added to the last placement again, the size would grow from round to round.
    for (int i = 0; i < 10; ++i) {
        orrivan::extents_t extents;
        slider.MeasureSize(extents, L"");
        orrivan::place_data_t placement;
        placement.horizontal_slice().length = extents.width();
        placement.vertical_slice().length = extents.height();
        slider.place(placement);
        if (i == 0)
            first = {extents.width(), extents.height()};
        EXPECT_EQ(PointT<Long32>(extents.width(), extents.height()), first);
    }
    RectT<float> const field = this->GetField().UI_GetLocalRectF(true);
    // The track keeps the 300 it was shown with; a gap of 5 and the field come on top, and the
    // field ends at the right edge.
    EXPECT_EQ(first.x, 300 + field.Width() + 5);
    EXPECT_EQ(field.Right(), float(first.x));
    EXPECT_EQ(slider.GetSlideableRect(), RectT<float>(0, 0, 300, 20));
    EXPECT_GT(first.y, 20);

    // A host that has more room across than was asked for
    slider.UI_SetLocalRectF({20, 50, float(first.x + 100), float(first.y)});
    EXPECT_EQ(slider.GetSlideableRect(), RectT<float>(0, 0, 400, 20));
    orrivan::extents_t extents;
    slider.MeasureSize(extents, L"");
    EXPECT_EQ(extents.height(), first.y);
}

TYPED_TEST(ComboSliderTest, AFieldWithTooLittleRoomStaysWithinIt)
{
    this->combo->ShowEditBox();
    for (float const width : {300.f, 40.f, 10.f}) {
        this->combo->UI_SetLocalRectF({20, 50, width, 20});
        RectT<float> const field = this->GetField().UI_GetLocalRectF(true);
        EXPECT_GE(field.Left(), 0) << width;
        EXPECT_EQ(field.Right(), width);
    }
}

TYPED_TEST(ComboSliderTest, LabelsAreCutWhereTheNextOneBegins)
{
    auto& slider = *this->combo;
    slider.ShowEditBox();
    UTF16String const longText(60, L'm');
    // Compares the sum of the label widths with the width of the box around them. Labels from 0 to
    // 150 and from 100 to 250 would sum to 300 in a box of 250, which shows an overlap; if they
    // meet at 150, both numbers are 250.
    auto const getTotalWidth = [&] {
        RectT<float> all;
        float sum = 0;
        for (std::size_t i = 0; i < slider.ChildSize(); ++i) {
            if (!dynamic_cast<UI_StaticText*>(slider.ChildGet(i).get()))
                continue;
            RectT<float> const frame = slider.ChildGet(i)->UI_GetLocalRectF(true);
            all.Union(frame);
            sum += frame.Width();
        }
        EXPECT_LE(sum, all.Width()) << "they overlap";
        return all.Width();
    };
    slider.SetLeftMiniLabelText(longText);
    float const track = getTotalWidth();
    EXPECT_LT(track, 300);
    slider.SetRightMiniLabelText(L"High");
    EXPECT_EQ(getTotalWidth(), track);
    slider.SetRightMiniLabelText(longText);
    EXPECT_EQ(getTotalWidth(), track);
    slider.SetCenterMiniLabelText(L"Middle");
    EXPECT_EQ(getTotalWidth(), track);
}

TYPED_TEST(ComboSliderTest, AnUprightOneHasAFieldForOneLine)
{
    this->combo = this->Show(new TypeParam(kSliderPointsRight), {20, 50, 80, 120});
    this->combo->ShowEditBox();
    RectT<float> const field = this->GetField().UI_GetLocalRectF(true);
    EXPECT_EQ(field.Height(), 20);
    EXPECT_EQ(field.GetCenter().y, 60);
}

TYPED_TEST(ComboSliderTest, AnUprightOneStaysThinAboveAWiderLabel)
{
    for (bool const isMeasured : {true, false}) {
        SCOPED_TRACE(isMeasured);
        this->combo = this->Show(new TypeParam(kSliderPointsRight), {20, 50, 14, 120});
        this->combo->ShowEditBox();
        this->combo->SetLeftMiniLabelText(L"Master volume");
        this->combo->SetExtent({0, 100});
        orrivan::extents_t size;
        if (isMeasured)
            this->combo->MeasureSize(size, {});
        float const width = isMeasured ? static_cast<float>(size.width()) : 200;
        this->combo->UI_SetLocalRectF({20, 50, width, 140});
        bool const isRamp = std::is_base_of_v<UI_ColorRamp, TypeParam>; // as wide as there is room
        EXPECT_TRUE(isRamp || this->combo->GetSlideableRect().Width() == 14);
        EXPECT_LT(this->combo->GetThumbRect().Height(), 20);
        EXPECT_TRUE(this->combo->UI_HitTest({2, 100}));
    }
}

TYPED_TEST(ComboSliderTest, UnitsChangeOnlyWhatShows)
{
    auto& slider = *this->combo;
    slider.ShowEditBox();
    slider.SetExtent({0, 100});
    slider.SetPageSize(7);
    for (int points = 0; points <= 100; ++points) {
        slider.SetUnits(NumberEditUnit_Point);
        slider.SetValue(points);
        slider.SetUnits(NumberEditUnit_MM);
        // The comparison is exact, so a slider value that was converted with the unit and back
        // could fail by a rounding error at one of the 101 numbers.
        EXPECT_EQ(this->GetSliderValue(), points);
    }
    EXPECT_EQ(slider.GetExtent(), std::make_pair(0., 100.));
    EXPECT_EQ(slider.GetPageSize(), 7);
    slider.SetValue(std::numeric_limits<double>::quiet_NaN()); // an emptied field
    slider.SetUnits(NumberEditUnit_Point);
    EXPECT_EQ(slider.GetExtent(), std::make_pair(0., 100.));
    slider.ScaleSliderExtents(2);
    EXPECT_EQ(slider.GetExtent(), std::make_pair(0., 200.));
    EXPECT_EQ(slider.GetPageSize(), 200);
}

TYPED_TEST(ComboSliderTest, WholeNumbersEndWithTheStepsFromBefore)
{
    auto& slider = *this->combo;
    slider.ShowEditBox();
    slider.SetIncrement(0.5);
    // The repeats matter: a second true must not remember the rounded step of 1 in place of 0.5,
    // or the later false would bring back 1.
    for (bool const snap : {true, true, false, false}) {
        slider.SetSnapToInt(kSnapSliderAndStepsToInt, snap);
        EXPECT_EQ(slider.GetSnapToIntegralValues(), snap);
        EXPECT_EQ(slider.GetIncrement(), snap ? 1 : 0.5);
    }
}

TYPED_TEST(ComboSliderTest, TakesTheMouseWhereItsPartsAre)
{
    auto& slider = *this->combo;
    slider.ShowEditBox();
    slider.SetLeftMiniLabelText(L"Low");
    slider.UI_SetLocalRectF({20, 50, 300, 34});
    float const end = slider.GetSlideableRect().Right();
    EXPECT_TRUE(slider.UI_HitTest({end - 1, 10}));
    // The gap of 5 between track and field belongs to neither: end - 1 is on the track, end + 2 in
    // the gap and end + 6 in the field.
    EXPECT_FALSE(slider.UI_HitTest({end + 2, 10}));
    EXPECT_TRUE(slider.UI_HitTest({end + 6, 10}));
    this->Click(slider, {3, 30}); // on the label
    EXPECT_EQ(slider.GetValue(), 0);

    slider.UI_GainKeyboardFocus(ui::kFocusAdvance);
    EXPECT_TRUE(this->GetField().UI_HasKeyboardFocus(/*leafOnly=*/false));
    this->desk.Press(VK_END); // is for the text
    EXPECT_EQ(slider.GetValue(), 0);
}

TYPED_TEST(ComboSliderTest, WithoutAFieldItIsASlider)
{
    auto& slider = *this->combo;
    slider.SetDecimalPlaces(2);
    slider.SetUnits(NumberEditUnit_Inch);
    slider.SetEditBoxMinMax(1, 2);
    double least = 5, most = 5;
    slider.GetEditBoxMinMax(least, most);
    EXPECT_EQ(std::make_pair(least, most), std::make_pair(0., 0.));
    EXPECT_EQ(slider.GetIncrement(), 0);
    EXPECT_EQ(slider.GetFontSize(), 0);
    EXPECT_EQ(slider.GetSlideableRect().Width(), 300);
    this->Click(slider, {299, 10});
    EXPECT_EQ(slider.GetValue(), 100);

    int states = 0;
    slider.NotifyStateChange([&] { ++states; });
    slider.SetDisabled(true);
    EXPECT_EQ(states, 1);
}

TYPED_TEST(ComboSliderTest, ListenersMayRemoveIt)
{
    this->combo->ShowEditBox();
    this->combo->NotifyWhenChangedInteractively(Callback([this] {
        if (!this->combo)
            return;
        this->content->ChildRemove(this->combo);
        this->combo = nullptr;
    }));
    // TypeInto looks up the field through combo for its click and then uses the desk alone, so it
    // can go on once the control is gone.
    this->TypeInto(L"7");
    EXPECT_EQ(this->combo, nullptr);
}

TEST(ComboSliderSuffixTest, OnlyHotTextHasOne)
{
    UI_ComboSliderT<0> slider(kSliderPointsUp);
    EXPECT_THROW(slider.SetEditSuffix(L"%"), std::runtime_error);
}

// A host's device moves the track, and a button of his steps the field.
class DeviceSlider : public UI_ComboSliderT<0> {
public:
    DeviceSlider()
        : UI_ComboSliderT(kSliderPointsUp)
    {
        SetExtent({0, 100});
        SetValue(50);
        ShowEditBox();
    }

    // Plays one whole gesture by direct calls. A cancelled one announces the move, restores the
    // range read before the start and then reports the cancel, so a listener to the cancel finds
    // the old value: from 55 by 20 and back to 55.
    void TurnBy(double way, bool cancels)
    {
        auto const start = GetValueRange();
        BeginInteractiveChange();
        OffsetScroll(way);
        if (!cancels)
            return FinishInteractiveChange();
        ContinueInteractiveChange(Flags<unsigned char>());
        SetValueRange(start);
        CancelInteractiveChange();
    }
};

TEST_F(SliderTest, TrackAndFieldAgreeWhoeverMovesOneOfThem)
{
    auto const slider = Show(new DeviceSlider, {20, 50, 300, 20});
    auto const isAt = [&](double value) {
        return slider->UI_Slider::GetValue() == value && slider->GetValue() == value;
    };
    slider->TurnBy(5, /*cancels=*/false);
    EXPECT_TRUE(isAt(55));
    slider->TurnBy(20, /*cancels=*/true);
    EXPECT_TRUE(isAt(55));

    auto& field = dynamic_cast<UI_UnitNumberEdit&>(
        *slider->UI_ChildGetFromID(slider->UI_GetNodeID() + "_edit"));
    // Steps the field without the desk, from 55 to 56, and then hands the control a message about
    // it; the track has to end at 56 as well.
    field.IncrementValue(1, Flags<unsigned char>(), /*raiseDecimalPlaces=*/false);
    UI_ControlChangedMessage message(field);
    slider->EditValueChangeNotifier(&message);
    EXPECT_TRUE(isAt(56));
}

} // namespace zylui::controls
