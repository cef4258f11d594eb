/*
 * Drives a collapsible section by simulated clicks, keys and elapsed time, and checks its state,
 * its layout and its pixels. The fixture shows one open section and listens to it: each change
 * adds "opened" or "closed" to a shared log, then runs a hook that a test may have set. Tests read
 * the log through PopHeard, which also empties it, so each expectation covers just the steps since
 * the last one. Whether the triangle agrees with the section is mostly shown by one more click,
 * whose result depends on the state the triangle was left in.
 */
#include "zylui/containers/UI_SectionView.h"

#include "support/ControlTest.h"
#include "zylui/controls/UI_DisclosureTriangleButton.h"
#include "zylui/controls/UI_TextButton.h"

#include <set>

namespace zylui::controls {

using ::testing::ElementsAre;
using ::testing::IsEmpty;

namespace {

constexpr PointT<float> kTriangle(8, 9);

class UI_SectionViewTest : public ControlTest {
protected:
    UI_SectionViewTest()
    {
        section->AddOpenedStateChangedCallback(
            Callback([this](boost::intrusive_ptr<UI_SectionView> const& changed) {
                // By the time listeners hear of a change, the content must already be shown or
                // hidden to match.
                EXPECT_EQ(changed->GetContentView()->UI_IsShown(), changed->GetOpened());
                heard.push_back(changed->GetOpened() ? "opened" : "closed");
                // The hook is emptied before it runs, so a change it makes itself is logged but
                // does not call it again, and a hook that throws is gone as well.
                if (onChange)
                    std::exchange(onChange, nullptr)();
            }));
    }
    void ClickTriangle()
    {
        Click(*section, kTriangle);
        desk.Advance(200); // until it has turned
    }

    std::function<void()> onChange;
    boost::intrusive_ptr<UI_SectionView> section =
        Show(new UI_SectionView(L"Effects"), {10, 10, 200, 100});
};

} // namespace

TEST_F(UI_SectionViewTest, TheTriangleAndTheOwnerOpenAndCloseIt)
{
    ClickTriangle();
    EXPECT_THAT(PopHeard(), ElementsAre("closed"));
    section->SetOpened(true);
    // Setting the state it already has reports nothing, hence a single "opened" below.
    section->SetOpened(true);
    EXPECT_THAT(PopHeard(), ElementsAre("opened"));
    ClickTriangle(); // it has followed the owner
    EXPECT_THAT(PopHeard(), ElementsAre("closed"));

    section->SetUserOpenable(false);
    ClickTriangle();
    EXPECT_THAT(PopHeard(), IsEmpty());
}

TEST_F(UI_SectionViewTest, AHeaderByItselfShowsTheWholeFocusRingOfTheTriangle)
{
    section->SetOpened(false);
    section->UI_SetLocalRectF({10, 10, 200, section->GetHeaderHeight()});
    section->SetDisclosureTriangleWantsFocus(true);
    section->GiveKeyboardFocusToDisclosureTriangle(ui::kFocusAdvance);
    auto const picture = desk.GetScreenshot(window.GetPlatformWindow());
    // The section covers rows 10 to 9 + its height, so these are its first and last rows. At x =
    // 20 the ring crosses both; x = 100 is header beyond the ring.
    auto const top = picture.At(20, 10);
    EXPECT_NE(top, picture.At(100, 10));
    EXPECT_EQ(top, picture.At(20, 9 + int(section->GetHeaderHeight())));
}

TEST_F(UI_SectionViewTest, TheSpaceKeyOpensAndClosesIt)
{
    section->SetDisclosureTriangleWantsFocus(true);
    section->GiveKeyboardFocusToDisclosureTriangle(ui::kFocusAdvance);
    desk.Press(VK_SPACE);
    desk.Advance(200);
    desk.Press(VK_SPACE);
    EXPECT_THAT(heard, ElementsAre("closed", "opened"));
}

TEST_F(UI_SectionViewTest, APressLetGoElsewhereLeavesItAsItWas)
{
    // Pressed on the triangle but released over the content, which must not count as a click.
    desk.Drag(OnScreen(*section, kTriangle), OnScreen(*section, {150, 60}));
    desk.Advance(200);
    EXPECT_TRUE(section->GetOpened());
}

TEST_F(UI_SectionViewTest, AListenerMayReverseTheChange)
{
    onChange = [this] { section->SetOpened(true); };
    section->SetOpened(false);
    EXPECT_TRUE(section->GetOpened());
    PopHeard();
    ClickTriangle(); // had the triangle stayed closed, this would open it
    EXPECT_THAT(PopHeard(), ElementsAre("closed"));

    // The same reversal, now from a click: the section is closed here, the click opens it and the
    // hook closes it at once. The last click must then open it, which shows that the triangle went
    // back too.
    onChange = [this] { section->SetOpened(false); };
    ClickTriangle();
    EXPECT_THAT(PopHeard(), ElementsAre("opened", "closed"));
    ClickTriangle();
    EXPECT_THAT(PopHeard(), ElementsAre("opened"));
}

TEST_F(UI_SectionViewTest, TheOwnerMayCloseItAgainWhileTheTriangleTurns)
{
    section->SetOpened(false);
    Click(*section, kTriangle);
    PopHeard();
    // The click has already opened the section though the triangle is still turning, so this is a
    // real change and logs "closed". The end of the turn must not undo it, or the next click would
    // not log "opened".
    section->SetOpened(false); // by a timer
    desk.Advance(200);
    ClickTriangle();
    EXPECT_THAT(PopHeard(), ElementsAre("closed", "opened"));
}

// Such as while its content is being edited, or until it has rolled up
TEST_F(UI_SectionViewTest, TheTriangleShowsWhatASubclassMakesOfAPress)
{
    struct Section : UI_SectionView {
        // Swallows the request, so neither a press nor SetOpened changes anything until Close
        // passes it to the base class.
        void DoSetOpened(bool) override { }
        void Close() { UI_SectionView::DoSetOpened(false); }
    };
    boost::intrusive_ptr<Section> const own = Show(new Section, {10, 150, 200, 100});
    auto const& triangle = *own->ChildGetAs<UI_DisclosureTriangleButton>(1, /*plain=*/false);
    // One quick click and one press held for 400, twice the time allowed for a turn; after both
    // the triangle must be back on.
    for (int const milliseconds : {0, 400}) {
        MoveTo(*own, kTriangle);
        desk.Hold(VK_LBUTTON);
        desk.Advance(milliseconds);
        desk.Release(VK_LBUTTON);
        desk.Advance(200);
        EXPECT_EQ(triangle.GetValue(), kButtonOn) << "held for " << milliseconds;
    }
    own->SetOpened(false);
    EXPECT_EQ(triangle.GetValue(), kButtonOn);
    own->Close();
    EXPECT_EQ(triangle.GetValue(), kButtonOff);
}

TEST_F(UI_SectionViewTest, TheTriangleFollowsWhateverAListenerThrows)
{
    onChange = [] { throw std::runtime_error("listener"); };
    EXPECT_THROW(section->SetOpened(false), std::runtime_error);
    // Discards the "closed" that was logged before the hook threw. The section is closed despite
    // the exception, so the click below has to open it.
    PopHeard();
    ClickTriangle();
    EXPECT_THAT(PopHeard(), ElementsAre("opened"));
}

TEST_F(UI_SectionViewTest, KeysGoToNothingInAClosedSection)
{
    auto const button = Add<UI_TextButton>(*section->GetContentView(), {5, 5, 60, 20});
    button->SetWantsKeyboardFocus(true);
    Click(*button);
    button->UI_GainKeyboardFocus(ui::kFocusAdvance);
    // Without focus on the button the key press below would prove nothing.
    ASSERT_TRUE(button->UI_HasKeyboardFocus(true));
    // Registered after the click above, so that only the space key could log "pressed".
    button->NotifyWhenChanged(OnMessage("pressed"));
    section->SetOpened(false);
    desk.Press(VK_SPACE);
    EXPECT_THAT(heard, ElementsAre("closed"));
}

TEST_F(UI_SectionViewTest, PlacesContentAndLabelByItsLook)
{
    // The cases build on each other: the high header is measured with the border still off. With a
    // border the content loses 1 on each side and at the bottom: 200 - 2 = 198 wide and 100 - 19 -
    // 1 = 80 high. The other way round, 100 by 50 needs 102 by 70.
    struct {
        char const* name;
        std::function<void()> set;
        RectT<float> content;
        PointT<float> sizeFor100By50;
    } const cases[] = {
        {"with a border", [] {}, {1, 19, 198, 80}, {102, 70}},
        {"without", [&] { section->SetShowBorder(false); }, {0, 19, 200, 81}, {100, 69}},
        {"a high header", [&] { section->SetHeaderHeight(30); }, {0, 31, 200, 69}, {100, 81}},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        c.set();
        section->UI_SetLocalRectF({10, 10, 200, 0}); // no content is below 0
        section->UI_SetLocalRectF({10, 10, 200, 100});
        EXPECT_EQ(section->GetContentView()->UI_GetLocalRectF(true), c.content);
        EXPECT_EQ(section->GetSizeFromContentSize({100, 50}), c.sizeFor100By50);
    }

    section->SetUserOpenable(false);
    section->SetLabelOffsetX(10);
    section->UI_SetLocalRectF({10, 10, 300, 100});
    // The header is still 30 high from the last case. The label starts at 14 and runs to the right
    // edge, as 14 + 286 = 300.
    EXPECT_EQ(section->GetLabelTextRect(), RectT<float>(14, 1, 286, 30));
    EXPECT_EQ(section->GetCustomLabelView()->UI_GetLocalRectF(true), RectT<float>(14, 1, 286, 30));
}

TEST_F(UI_SectionViewTest, ALabelWithoutHeaderCanBeReadOnALightTheme)
{
    section->SetShowBorder(false);
    auto const picture = desk.GetScreenshot(window.GetPlatformWindow());
    auto const getRed = [&](int x, int y) {
        return static_cast<int>(picture.pixels[y * picture.width + x] >> 16 & 0xFF);
    };
    int darkest = 255;
    // Searches the area of the label for its darkest pixel, as no single point is sure to hit a
    // letter. The point at (200, 20) stands for the bare background.
    for (int x = 34; x < 70; ++x) {
        for (int y = 12; y < 26; ++y)
            darkest = std::min(darkest, getRed(x, y));
    }
    EXPECT_LT(darkest, getRed(200, 20) - 100);
}

TEST_F(UI_SectionViewTest, IsSharpBetweenWholeScales)
{
    SetScale(*section, 1.5f);
    // 11 * 1.5 = 16.5 falls between two pixel rows. An edge blended over both would add a third
    // colour to the column.
    section->UI_SetLocalRectF({10, 11, 200, 100});
    auto const picture = desk.GetScreenshot(window.GetPlatformWindow());
    std::set<std::uint32_t> colors;
    for (int y = 0; y < 250; ++y)
        colors.insert(picture.At(300, y));
    EXPECT_EQ(colors.size(), 2u);
}

TEST_F(UI_SectionViewTest, AListenerMayDestroyIt)
{
    // Worked out beforehand, since the test gives up its own reference to the section before
    // clicking.
    POINT const triangle = OnScreen(*section, kTriangle);
    onChange = [this] { content->DeleteChildren(); };
    section = nullptr;
    desk.Click(triangle);
    // Lets the time of a turn pass with the section already removed.
    desk.Advance(200);
    EXPECT_THAT(heard, ElementsAre("closed"));
    EXPECT_EQ(content->ChildSize(), 0u);
}

TEST_F(UI_SectionViewTest, WhatDoesNotFitIsCut)
{
    auto const before = GetPicture();
    Add<UI_TextButton>(*section->GetContentView(), {0, 81, 100, 40}); // all of it below the frame
    EXPECT_EQ(GetPicture(), before);

    // The section now ends at row 18, so the rows sampled below must look like the empty window at
    // (390, 290).
    section->UI_SetLocalRectF({10, 10, 80, 8}); // lower than its header
    auto const picture = desk.GetScreenshot(window.GetPlatformWindow());
    for (LONG const y : {18, 22, 26})
        EXPECT_EQ(picture.At(80, y), picture.At(390, 290));
}

TEST_F(UI_SectionViewTest, TheHeaderShowsItsState)
{
    auto const& triangle = *section->ChildGet(1);
    section->SetHeaderHeight(36);
    section->UI_SetLocalRectF({10, 10, 200, 101});
    // Half of the header's 36: the triangle is centred in the header, not in the section.
    EXPECT_EQ(triangle.UI_GetLocalRectF(true).GetCenter().y, 18);

    section->SetLabel(L"Colour");
    UTF16String name;
    triangle.Acc_GetName(name);
    EXPECT_EQ(name, L"Colour");

    auto const getDarkest = [&] {
        auto const picture = desk.GetScreenshot(window.GetPlatformWindow());
        std::uint32_t darkest = 0xFFFFFFFF;
        for (int y = 20; y < 36; ++y) {
            for (int x = 36; x < 70; ++x)
                darkest = std::min(darkest, picture.At(x, y));
        }
        return darkest;
    };
    auto const enabled = getDarkest();
    section->UI_SetDisabled(true);
    // Pixels compare as whole numbers, so a greater minimum means that the label is drawn paler
    // when disabled.
    EXPECT_GT(getDarkest(), enabled);
}

TEST_F(UI_SectionViewTest, TheTriangleStaysWhereItsOwnerHasPutIt)
{
    constexpr RectT<float> kPlace(180, 0, 20, 18);

    section->ChildGet(1)->UI_SetLocalRectF(kPlace);
    // The new height forces another layout, which must not move the triangle back to its default
    // place.
    section->UI_SetLocalRectF({10, 10, 200, 150});
    EXPECT_EQ(section->ChildGet(1)->UI_GetLocalRectF(true), kPlace);
}

} // namespace zylui::controls
