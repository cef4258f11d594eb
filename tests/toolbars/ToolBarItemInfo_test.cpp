/*
 * Checks a tool's record by itself, without a bar: how its sizes combine, which identifiers spaces
 * get and what happens to values it cannot use.
 */
#include "zylui/toolbars/ToolBarItemInfo.h"

#include <gmock/gmock.h>

namespace zylui::controls {

TEST(ToolBarItemInfoTest, ACalculatedSizeOnlyGrowsWithTheControlSize)
{
    auto const tool = ToolBarItemInfo::CreateCustomControl(1, 0, 0, 0, 0, true, L"", L"", L"Find",
        true, {0, 0, 120, 22}, /*minimumVisibleWidth=*/60, /*variableWidth=*/true,
        /*defaultButtonWidth=*/44, /*variableHeight=*/false);
    EXPECT_EQ(tool->GetDefaultButtonWidth(), 44) << "as it was given";
    tool->SetCalculatedWidth(200);
    EXPECT_EQ(tool->GetControlSize(true), RectT<float>(0, 0, 200, 22));
    EXPECT_EQ(tool->GetControlSize(false), RectT<float>(0, 0, 120, 22));
    EXPECT_EQ(ToolBarItemInfo(*tool).GetCalculatedWidth(), 120);

    // The calculated 200 stands, as 150 is less, but the height becomes 30. The next size has no
    // height and the next width is 0, so both are passed over; 250 then exceeds 200 and raises it.
    tool->SetControlSize({0, 0, 150, 30});
    tool->SetControlSize({0, 0, 300, 0}); // none
    tool->SetCalculatedWidth(0);
    EXPECT_EQ(tool->GetControlSize(true), RectT<float>(0, 0, 200, 30));
    tool->SetControlSize({0, 0, 250, 30});
    EXPECT_EQ(tool->GetCalculatedWidth(), 250);
}

TEST(ToolBarItemInfoTest, SpacesHaveIdentifiersOfTheirOwn)
{
    auto const first = ToolBarItemInfo::CreateToolBarSpacer(0, 3);
    auto const second = ToolBarItemInfo::CreatePaletteSpacer(1, 2);
    // Spaces count downwards, so these two have to be made one right after the other.
    EXPECT_EQ(second->GetToolID(), first->GetToolID() - 1);
    EXPECT_TRUE(first->IsActiveControl());
    EXPECT_FALSE(second->IsActiveControl());
}

TEST(ToolBarItemInfoTest, OnlyIconsThatAreThereShow)
{
    auto const tool = ToolBarItemInfo::CreatePictureButton(
        1, 0, 0, 0, 0, true, L"First", L"First dark", L"Tip", true, true, {});
    tool->AddCycleIcons(L"Second", L"Second dark");
    tool->SetCycleIndex(1);
    // There are icons for 0 and 1, so 2 is refused and 1 stays.
    tool->SetCycleIndex(2);
    EXPECT_EQ(tool->GetToolIconNormal(), L"Second");
    EXPECT_EQ(tool->GetToolIconNormalDark(), L"Second dark");
}

} // namespace zylui::controls
