/*
 * Checks UI_Composite, a form that lays out controls in rows by first measuring and then placing
 * them. The fixture holds a form of 300 by 200 and fills its rows with small helpers; LayOut
 * measures the form and places it at a given width, and the tests then read the frames of the
 * controls. A change to the rows or children shows in the frames after the next LayOut. Several
 * tests exchange the fixture's form for a subclass, so that Measure and LayOut work on that one.
 */
#include "support/ControlTest.h"
#include "zylui/controls/UI_Checkbox.h"
#include "zylui/controls/UI_RadioButton.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/entry/UI_TextEdit.h"
#include "zylui/layout/UI_Composite.h"
#include "zylui/numbers/UI_HotTextNumber.h"
#include "zylui/numbers/UI_Knob.h"

namespace zylui::ui {
namespace {

using orrivan::forest_iterator;

// A form, with its rows below each other
class CompositeTest : public controls::ControlTest {
protected:
    // Shown at the end of the row
    template <class Node>
    boost::intrusive_ptr<Node> AddTo(
        forest_iterator row, Node* node, orrivan::alignment_t alignment = orrivan::align_lead)
    {
        node->UI_Show(true);
        form->AddToRow(row, node, alignment);
        // The node carries its own count of owners, so a plain pointer may go to the form first
        // and become a counting one here.
        return node;
    }
    auto AddButton(forest_iterator row, wchar_t const* text,
        orrivan::alignment_t alignment = orrivan::align_lead)
    {
        auto* const button = new controls::UI_TextButton;
        button->SetText(text);
        return AddTo(row, button, alignment);
    }
    auto AddLabel(forest_iterator row, wchar_t const* text)
    {
        auto* const label = new controls::UI_StaticText;
        label->SetValue(text);
        return AddTo(row, label);
    }
    // Starts 60 wide and fills what the row has to spare, so it takes up the difference when the
    // form is laid out wider or narrower.
    auto AddField(forest_iterator row)
    {
        auto* const field = new controls::UI_TextEdit;
        field->UI_SetLocalRectF({0, 0, 60, 20});
        return AddTo(row, field, orrivan::align_lead_fill);
    }

    // The size that the form asks for by itself, which does not depend on the width of an earlier
    // LayOut.
    PointT<Long32> Measure()
    {
        orrivan::extents_t extents;
        form->measure(extents);
        return {extents.width(), extents.height()};
    }
    // Measuring has to come before placing, and here it also supplies the height. The caller
    // decides about the width alone.
    void LayOut(Long32 width)
    {
        orrivan::place_data_t data;
        data.vertical_slice().length = Measure().y;
        data.horizontal_slice().length = width;
        form->place(data);
    }

    static RectT<float> GetFrame(UI_Node const& node) { return node.UI_GetLocalRectF(true); }

    boost::intrusive_ptr<UI_Composite> form =
        Show(new UI_Composite(orrivan::placeable_attributes_t::placement_column), {0, 0, 300, 200});
};

TEST_F(CompositeTest, IsEmptyAtFirst)
{
    boost::intrusive_ptr<UI_Composite> const composite(new UI_Composite);
    orrivan::extents_t extents;
    composite->measure(extents);
    EXPECT_EQ(extents.width(), 0);
    EXPECT_TRUE(extents.vertical_slice().guide_set.empty());

    orrivan::place_data_t data;
    // Length comes before position: 50 wide at 10, and below that 20 high at 5. The pair behind
    // them does not change the frame.
    data.horizontal_slice() = {50, 10, {2, 3}, {}};
    data.vertical_slice() = {20, 5, {1, 1}, {}};
    composite->place(data);
    EXPECT_EQ(composite->UI_GetLocalRectF(true), RectT<float>(10, 5, 50, 20));
}

TEST_F(CompositeTest, ChildrenMayJoinAfterTheyWereMeasured)
{
    struct Composite : UI_Composite {
        // Enters the node into the layout without making it a child, so the two steps can be taken
        // apart.
        void Insert(UI_Node& node) { insert(get_content_position(), {}, false, &node); }
    };
    auto const composite = Show(new Composite, {});
    form = composite;
    boost::intrusive_ptr<controls::UI_TextButton> const button(new controls::UI_TextButton);
    button->SetText(L"Choose");
    composite->Insert(*button);
    PointT<Long32> const size = Measure();
    // The button becomes a child after it was measured. As it is the only content, it must get
    // exactly the size of the whole form.
    composite->ChildPushBack(button);
    LayOut(size.x);
    EXPECT_EQ(GetFrame(*button).GetSize(), PointT<float>(size));
}

TEST_F(CompositeTest, AFormLinesUpTheFirstTime)
{
    auto const row = form->AddRow();
    auto const label = AddLabel(row, L"Name:");
    auto const field = AddField(row);
    auto const beside = AddButton(row, L"Choose");
    auto const below = AddLabel(form->AddRow(), L"A longer one:");

    LayOut(300);
    RectT<float> const first = GetFrame(*label);
    // The field is higher than the label, so the label has to come down from the top of the row
    // for the texts to stand on one line. A second layout must not move it any further.
    EXPECT_GT(first.Top(), 0) << "on the baseline of the field";
    EXPECT_NEAR(GetFrame(*beside).GetCenter().y, first.GetCenter().y, 1);
    EXPECT_GE(GetFrame(*below).Top(), GetFrame(*field).Bottom());
    LayOut(300);
    EXPECT_EQ(GetFrame(*label), first);
}

TEST_F(CompositeTest, AHiddenRowIsGoneUntilItShowsAgain)
{
    auto const row = form->AddRow();
    auto const button = AddButton(row, L"Delete all");
    // Hidden by its owner and not by the row, which the form has to tell apart when the row comes
    // back.
    auto const hiddenByOwner = AddButton(row, L"Undo");
    hiddenByOwner->UI_Show(false);
    auto const below = AddButton(form->AddRow(), L"Export");
    LayOut(300);
    PointT<Long32> const size = Measure();
    RectT<float> const place = GetFrame(*button);

    form->set_visible(row, false);
    LayOut(300);
    EXPECT_LT(Measure().y, size.y);
    // The row leaves no gap behind: the one below moves up to exactly where it was.
    EXPECT_EQ(GetFrame(*below).Top(), place.Top());
    EXPECT_FALSE(button->UI_IsShown());
    // A control that joins a hidden row has to be hidden too, although it comes from outside.
    form->ChildRemove(button);
    form->AddToRow(row, button);
    LayOut(300);
    EXPECT_FALSE(button->UI_IsShown());

    form->set_visible(row, true);
    LayOut(300);
    EXPECT_EQ(Measure(), size);
    EXPECT_TRUE(button->UI_IsShown());
    EXPECT_FALSE(hiddenByOwner->UI_IsShown());

    // The button is hidden already when its owner hides it, so nothing changes to the eye. The
    // form must take note all the same and not show the button with its row.
    form->set_visible(row, false);
    LayOut(300);
    button->UI_Show(false); // by its owner
    form->set_visible(row, true);
    LayOut(300);
    EXPECT_FALSE(button->UI_IsShown());
}

// As somebody does who brings it to the front
TEST_F(CompositeTest, WhatIsTakenOutAndPutBackKeepsItsPlace)
{
    auto const row = form->AddRow();
    AddField(row);
    auto const button = AddButton(row, L"Choose");
    LayOut(300);
    RectT<float> const place = GetFrame(*button);
    form->ChildRemove(button);
    // At the front of the children, where it was last before. The order of the children must not
    // decide about the place in the row.
    form->ChildInsert(std::size_t(0), button);
    LayOut(200);
    // The field gives up the 100 that are missing, so the button behind it moves by as much.
    EXPECT_EQ(GetFrame(*button).Left(), place.Left() - 100);
}

TEST_F(CompositeTest, WhatIsTakenOutBeforeTheFirstLayoutHasNoRoom)
{
    auto const button = AddButton(form->AddRow(), L"Choose");
    // No layout has run yet, so the form must forget the button without having placed it once.
    form->ChildRemove(button);
    content->ChildPushBack(button);
    button->UI_SetLocalRectF({200, 150, 50, 20});
    LayOut(300);
    EXPECT_EQ(Measure(), PointT<Long32>());
    // It belongs to another parent now, and laying out the form must leave its frame alone.
    EXPECT_EQ(GetFrame(*button), RectT<float>(200, 150, 50, 20));
}

TEST_F(CompositeTest, WhatIsTakenOutDiesAndMayComeBack)
{
    // Static, because a local class cannot use the ordinary local variables of the function around
    // it. It is set to 0 apart from that, so that the test can run more than once in a process.
    static int alive;
    alive = 0;
    struct Counted : controls::UI_TextButton {
        Counted() { ++alive; }
        ~Counted() override { --alive; }
    };
    auto const row = form->AddRow();
    for (int times = 0; times < 5; ++times) { // a panel that shows one thing after the other
        // Here the former control must die. If the layout kept hold of it, five would be alive
        // after the loop instead of one.
        form->DeleteChildren();
        AddTo(row, new Counted);
        LayOut(300);
    }
    EXPECT_EQ(alive, 1);

    auto const button = AddButton(row, L"Choose");
    // Lays out before it measures, so that what was taken out or added before has been dealt with.
    auto const width = [&] {
        LayOut(300);
        return Measure().x;
    };
    Long32 const before = width();
    // Coming back must not give the button a second place, which would make the row wider.
    form->ChildRemove(button);
    form->AddToRow(row, button);
    EXPECT_EQ(width(), before) << "it is there once";

    form->ChildRemove(button);
    content->ChildPushBack(button);
    button->UI_SetLocalRectF({200, 150, 50, 20});
    EXPECT_LT(width(), before);
    EXPECT_EQ(GetFrame(*button).Left(), 200) << "it is in another panel now";

    // Takes the controls in the row along, so the last Counted dies. The button lives on in its
    // new parent.
    form->remove(row);
    EXPECT_EQ(alive, 0);
    EXPECT_EQ(form->ChildSize(), 0u);
    EXPECT_EQ(width(), 0);
}

TEST_F(CompositeTest, PositionsMayOutliveWhatWasThere)
{
    struct Composite : UI_Composite {
        forest_iterator Insert(UI_Node& node)
        {
            ChildPushBack(&node);
            return insert(get_content_position(), {}, false, &node);
        }
    };
    auto const composite = Show(new Composite, {});
    form = composite;
    boost::intrusive_ptr<controls::UI_TextButton> const button(new controls::UI_TextButton);
    // Kept beyond the life of what it points to, as a host may do that stores its positions.
    forest_iterator const position = composite->Insert(*button);
    form->ChildRemove(button);
    LayOut(300);

    // Hiding or removing what is gone passes quietly. Adding to it cannot work without a row, so
    // that one throws.
    form->set_visible(position, false);
    form->remove(position);
    EXPECT_THROW(form->AddToRow(position, button), std::logic_error);
}

TEST_F(CompositeTest, FieldsShareTheRoomHoweverSlowlyItGrows)
{
    auto const row = form->AddRow();
    auto const first = AddField(row);
    auto const second = AddField(row);
    Long32 const least = Measure().x;
    // Growing pixel by pixel leaves one odd pixel for two fields at a time. Were it to go to the
    // same field time after time, that one would end up far wider. The second round starts from
    // 200 again.
    for (int times = 0; times < 2; ++times) {
        LayOut(200);
        for (Long32 width = 200; width <= 300; ++width)
            LayOut(width);
    }
    // Two fields of 145 and a gap of 10 make up the 300.
    EXPECT_NEAR(GetFrame(*first).Width(), 145, 1);
    EXPECT_NEAR(GetFrame(*second).Width(), 145, 1);
    // The widths from placing must not come back as the least widths, or the form could not shrink
    // any more.
    EXPECT_EQ(Measure().x, least);
}

TEST_F(CompositeTest, OtherControlsKeepTheSizeThatTheyWereGiven)
{
    auto const row = form->AddRow();
    auto const label = AddLabel(row, L"Opacity");
    auto* const number = new controls::UI_HotTextNumber;
    // Set before the control joins the row, as this is the size that the form has to respect.
    number->UI_SetLocalRectF({0, 0, 50, 24});
    AddTo(row, number);
    auto* const knob = new controls::UI_Knob;
    knob->UI_SetLocalRectF({0, 0, 30, 30});
    AddTo(row, knob);
    LayOut(300);
    EXPECT_EQ(GetFrame(*number).GetSize(), PointT<float>(50, 24));
    EXPECT_NEAR(GetFrame(*number).GetCenter().y, GetFrame(*label).GetCenter().y, 1);
    EXPECT_EQ(GetFrame(*knob).GetSize(), PointT<float>(30, 30));
}

TEST_F(CompositeTest, CheckBoxesAndRadioButtonsHaveRoomForTheirLabels)
{
    auto const row = form->AddRow();
    auto* const box = new controls::UI_Checkbox;
    box->SetText(L"Loop");
    AddTo(row, box);
    AddTo(row, new controls::UI_RadioButton(L"Once", controls::kRadioOff));
    auto const label = AddLabel(row, L"Loop");
    LayOut(300);
    for (std::size_t i = 0; i < 2; ++i) {
        // The texts are about as wide as the label, so the 10 more stand for the mark beside them.
        EXPECT_GT(GetFrame(*form->ChildGet(i)).Width(), GetFrame(*label).Width() + 10);
        EXPECT_GE(GetFrame(*form->ChildGet(i)).Height(), 11);
    }
}

// Their marks stay at the top when there is room to spare, and so do the labels.
TEST_F(CompositeTest, LabelsBesideMarksStandOnTheLineOfOtherTexts)
{
    auto const row = form->AddRow();
    auto const label = AddLabel(row, L"HHHHH");
    auto* const box = new controls::UI_Checkbox;
    box->SetText(L"HHHHH");
    // Higher than the text needs, so there is room in which the label could slip down from its
    // line.
    box->UI_SetLocalRectF({0, 0, 60, 30});
    AddTo(row, box);
    auto* const radio = new controls::UI_RadioButton(L"HHHHH", controls::kRadioOff);
    radio->UI_SetLocalRectF({0, 0, 60, 30});
    AddTo(row, radio);
    LayOut(300);
    platform::Screenshot const picture = desk.GetScreenshot(window.GetPlatformWindow());
    // Searches the frame from the bottom up for the first line of pixels that differs from the
    // background. The letter H has a flat foot, so that line is where the text stands.
    auto const getBottomOfText = [&](UI_Node const& node) {
        auto const frame =
            RectToWholePixels(GetFrame(node), zylcore::geom::PixelRounding::kOutward);
        for (Long32 y = frame.Bottom() - 1; y >= frame.Top(); --y) {
            for (Long32 x = frame.Left() + 16; x < frame.Right(); ++x) { // behind the mark
                // This point lies outside the 300 by 200 of the form and gives the colour of the
                // background.
                if (picture.At(x, y) != picture.At(399, 299))
                    return y;
            }
        }
        return frame.Top();
    };
    EXPECT_EQ(getBottomOfText(*box), getBottomOfText(*label));
    EXPECT_EQ(getBottomOfText(*radio), getBottomOfText(*label));
}

// The narrower, the higher
class Paragraph : public UI_SubView {
public:
    void measure(orrivan::extents_t& extents) override
    {
        extents.width() = 100;
        extents.height() = 10;
    }
    // An area of 1000 is kept: 10 high at the natural width of 100, 20 at 50 and 25 at 40.
    void measure_vertical(orrivan::extents_t& extents, orrivan::place_data_t const& place) override
    {
        extents.height() = 1000 / place.horizontal_slice().length;
    }
};

TEST_F(CompositeTest, HeightsFollowWidths)
{
    auto const paragraph = AddTo(form->AddRow(), new Paragraph, orrivan::align_lead_fill);
    LayOut(50);
    EXPECT_EQ(GetFrame(*paragraph).Height(), 20);

    // The former form becomes the content of a new one, to which LayOut applies from here on.
    auto const inner = std::exchange(form, Show(new UI_Composite, {}));
    AddTo(form->AddRow(), inner.get(), orrivan::align_lead_fill);
    LayOut(40);
    EXPECT_EQ(GetFrame(*paragraph).Height(), 25) << "also in a form inside another";
    EXPECT_EQ(GetFrame(*inner).Height(), 25);
}

// One has a title, the other a line on which the texts beside it stand.
TEST_F(CompositeTest, SubclassesMeasureOtherwiseThanTheirContent)
{
    struct Own : UI_Composite {
        Own(Long32 itsMore, std::vector<Long32> itsGuides)
            : more(itsMore)
            , guides(std::move(itsGuides))
        {
        }
        void measure(orrivan::extents_t& extents) override
        {
            // The base class fills in the extents first; done the other way round, it would write
            // over the additions.
            UI_Composite::measure(extents);
            extents.height() += more;
            extents.vertical_slice().guide_set = guides;
        }
        Long32 more;
        std::vector<Long32> guides;
    };
    // It has no content, so its height is nothing but the 15 that it adds.
    auto const titled = AddTo(form->AddRow(), new Own(15, {}));
    auto const row = form->AddRow();
    AddTo(row, new Own(0, {40}));
    auto const label = AddLabel(row, L"Name:");
    LayOut(300);
    EXPECT_EQ(GetFrame(*titled).Height(), 15);
    // The label is in the second row, 15 and a gap further down, with its baseline at 40 in that
    // row. Its top is therefore below 40 unless the text rises higher than the 15 and the gap
    // together.
    EXPECT_GT(GetFrame(*label).Top(), 40);
}

// As a window does that wants to know how small it may become
TEST_F(CompositeTest, AskingForItsSizeMovesNothing)
{
    // Placed at the far end, so a button that fell back to its measured place would be seen to
    // jump.
    auto const button = AddButton(form->AddRow(), L"Close", orrivan::align_trail);
    LayOut(300);
    RectT<float> const frame = GetFrame(*button);
    Measure();
    EXPECT_EQ(GetFrame(*button), frame);
}

} // namespace
} // namespace zylui::ui
