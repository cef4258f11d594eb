/*
 * Covers the space that an outline box leaves in its frame for a header, the painting of very thin
 * frames, and the mouse where box and header overlap. The fixture shows a checkbox and then a box
 * over its lower part, and the tests place further controls around the two.
 */
#include "zylui/containers/UI_OutlineBox.h"

#include "support/ControlTest.h"
#include "zylui/containers/DrawOutlineBoxParameters.h"
#include "zylui/containers/UI_TabContainer.h"
#include "zylui/controls/UI_Checkbox.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/lists/UI_ListBox.h"

namespace zylui::controls {

namespace {

class UI_OutlineBoxTest : public ControlTest {
protected:
    // The header comes first, so the box lies above it and covers its lower 8 units, from y 6 to
    // 14.
    boost::intrusive_ptr<UI_Checkbox> header = Show(new UI_Checkbox, {20, 0, 60, 14});
    boost::intrusive_ptr<UI_OutlineBox> box = Show(new UI_OutlineBox, {10, 6, 200, 100});
};

} // namespace

TEST_F(UI_OutlineBoxTest, LeavesRoomForItsHeader)
{
    EXPECT_TRUE(box->SetClipRectForHeaderView(header));
    // In the box's coordinates the header spans x 10 to 70 and y -6 to 8; the part inside the box
    // is widened by 3 at both sides, to 7 and 73.
    EXPECT_EQ(box->GetLocalClipRect(), RectT<float>(7, 0, 66, 8));
    EXPECT_EQ(box->GetClipRect(), RectT<float>(17, 6, 66, 8));

    auto const child = Add<UI_Checkbox>(*box, {150, 90, 100, 20});
    EXPECT_TRUE(box->SetClipRectForHeaderView(child));
    // The child is cut at the box's right edge before it is widened: 150 to 200 becomes 147 to
    // 203, which is 56 wide and may pass the edge.
    EXPECT_EQ(box->GetLocalClipRect(), RectT<float>(147, 90, 56, 10));

    auto const elsewhere = Show(new UI_Checkbox, {300, 200, 50, 20});
    auto const grandchild = Add<UI_Checkbox>(*child, {0, 0, 5, 5});
    // A view off the box, a child of a child and null are refused, and the last accepted rectangle
    // stays.
    for (auto const& other : {elsewhere, grandchild, boost::intrusive_ptr<UI_Checkbox>()})
        EXPECT_FALSE(box->SetClipRectForHeaderView(other));
    EXPECT_EQ(box->GetLocalClipRect(), RectT<float>(147, 90, 56, 10));

    SetScale(*box, 2);
    SetScale(*header, 2);
    EXPECT_TRUE(box->SetClipRectForHeaderView(header));
    EXPECT_EQ(box->GetLocalClipRect(), RectT<float>(7, 0, 66, 8));
}

TEST_F(UI_OutlineBoxTest, FramesStayWithinTheirControls)
{
    auto const list = Show(new UI_ListBox(false, false, false, false), {});
    list->Init();
    auto const tabs = Show(new UI_TabContainer, {});
    for (ui::UI_SubView* const framed :
        std::initializer_list<ui::UI_SubView*>{&*box, &*list, &*tabs}) {
        SCOPED_TRACE(framed->UI_GetNodeID());
        for (PointT<float> const size : {PointT<float>(1, 30), PointT<float>(30, 1)}) {
            framed->UI_SetLocalRectF({{100, 100}, size});
            auto const picture = desk.GetScreenshot(window.GetPlatformWindow());
            // With a side of 1, the control fills column 100 or row 100 alone, so these neighbours
            // must match the background.
            for (POINT const beside :
                {POINT{99, 110}, POINT{101, 110}, POINT{110, 99}, POINT{110, 101}})
                EXPECT_EQ(picture.At(beside.x, beside.y), picture.At(390, 290));
        }
        framed->UI_Show(false);
    }
}

TEST_F(UI_OutlineBoxTest, TheHeaderHasTheMouseWhereTheBoxCoversIt)
{
    auto const click = [this](PointT<float> const& point) {
        // Off first, so that On can come from this click alone.
        header->SetValue(kCheckboxOff);
        Click(*header, point);
        return header->GetValue() == kCheckboxOn;
    };
    EXPECT_FALSE(click({6, 10}));
    box->SetHeaderViewForMouseEvents(header);
    EXPECT_TRUE(click({6, 10}));
    EXPECT_FALSE(click({6, 20}));
    box->SetDisabled(true);
    EXPECT_TRUE(click({6, 10})) << "or it could not switch the box on again";
    header->SetDisabled(true);
    EXPECT_FALSE(click({6, 10}));
    header->SetEnabled();
    header->UI_Show(false);
    EXPECT_FALSE(click({6, 10}));

    header->UI_Show(true);
    PointT<float> const place = header->UI_GetLocalRectF(true).GetOrigin() + PointT<float>(6, 10);
    content->ChildRemove(header);
    EXPECT_TRUE(box->UI_HitTest(box->UI_GlobalToLocalF(place))) << "it is in no window";
}

TEST_F(UI_OutlineBoxTest, ItIsNotDeafWhereAHeaderWasThatLeftWithItsPanel)
{
    auto const panel = Show(new ui::UI_SubView, {10, 6, 200, 100});
    box->SetHeaderViewForMouseEvents(Add<UI_Checkbox>(*panel, {10, 40, 60, 20}));
    // Exactly where the header in the panel was, so a header that is hidden or gone must let
    // clicks through to it.
    auto const button = Add<UI_TextButton>(*box, {10, 40, 60, 20});
    button->NotifyWhenChanged(OnMessage("pressed"));
    panel->UI_Show(false);
    Click(*button);
    panel->UI_Show(true);
    content->ChildRemove(panel);
    Click(*button);
    EXPECT_EQ(heard.size(), 2u);
}

TEST_F(UI_OutlineBoxTest, ItsRecordHoldsTheFrame)
{
    box->SetInset(4, 2);
    box->SetCornerRadius(5);
    DrawOutlineBoxParameters const params(box.get());
    EXPECT_EQ((std::vector{params.GetLeftInset(), params.GetTopInset(), params.GetRightInset(),
                  params.GetBottomInset(), params.GetCornerRadius()}),
        (std::vector<float>{4, 2, 4, 2, 5}));
}

TEST_F(UI_OutlineBoxTest, ASubclassThatTakesTheMouseHandsItOnToTheHeader)
{
    struct WithMenu : UI_OutlineBox {
        bool UI_HitTest(PointT<float> const& point) const override
        {
            // Goes past the box's own hit test, so the click arrives at the box and has to be
            // passed on.
            return UI_ControlView::UI_HitTest(point);
        }
    };
    auto const own = Show(new WithMenu, {10, 6, 200, 100});
    own->SetHeaderViewForMouseEvents(header);
    Click(*header, {6, 10});
    EXPECT_EQ(header->GetValue(), kCheckboxOn);
}

} // namespace zylui::controls
