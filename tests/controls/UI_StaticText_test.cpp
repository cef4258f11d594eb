/*
 * Checks a text label: its hit area, its messages, its line endings, the sizes it reports to
 * layouts, and how it is drawn. Most tests work on a label shown in a window. The drawing tests
 * call the static Draw function with a parameter object and compare the recorded commands, in
 * which the position and alignment follow the text. Settings made on the parameters carry over
 * from one Paint to the next within a test.
 */
#include "zylui/controls/UI_StaticText.h"

#include "support/ControlTest.h"
#include "support/PaintAgain.h"
#include "support/PainterTest.h"
#include "zylui/controls/DrawStaticTextParameters.h"

namespace zylui::controls {

using ::testing::ElementsAre;
using ::testing::HasSubstr;
using ::testing::IsEmpty;

namespace {

class UI_StaticTextTest : public ControlTest {
protected:
    boost::intrusive_ptr<UI_StaticText> label = Show(new UI_StaticText, {0, 0, 200, 20});
};

class UI_StaticTextDrawTest : public PainterTest {
protected:
    UI_StaticTextDrawTest()
    {
        params.SetTheme(theme);
        params.SetRectF({0, 0, 100, 20});
        params.SetTextString(L"Name");
        params.SetFontSize(10);
    }

    std::string Paint()
    {
        UI_StaticText::Draw(params, &drawbot);
        return PopDrawing();
    }

    DrawStaticTextParameters params;
};

} // namespace

TEST_F(UI_StaticTextTest, ATextThatReachesOutOfItsLabelLeavesNothingBehind)
{
    label->UI_SetLocalRectF({10, 10, 90, 18});
    label->SetIsMultiline(true);
    label->SetValue(L"Two\nlines");
    // Paints the two lines first, which need more than the label's height of 18. The change to one
    // line must then also repaint what lay outside the rect.
    GetPicture();
    label->SetValue(L"One");
    EXPECT_TRUE(ShowsEveryChange(desk, window.GetPlatformWindow()));
}

TEST_F(UI_StaticTextTest, OnlyTheTextCanBeHit)
{
    // The label is 200 wide, and the points at 5, 100 and 195 lie at its start, middle and end.
    // Just the point where the alignment puts the short text may hit.
    struct {
        ControlAlignment alignment;
        bool left, middle, right;
    } const cases[] = {
        {kAlignStart, true, false, false},
        {kAlignCenter, false, true, false},
        {kAlignEnd, false, false, true},
    };
    label->SetValue(L"Name");
    for (auto const& c : cases) {
        label->SetAlignment(c.alignment);
        EXPECT_EQ(label->UI_HitTest({5, 10}), c.left);
        EXPECT_EQ(label->UI_HitTest({100, 10}), c.middle);
        EXPECT_EQ(label->UI_HitTest({195, 10}), c.right);
    }
    label->SetValue(L"");
    EXPECT_TRUE(label->UI_HitTest({100, 10}));
}

TEST_F(UI_StaticTextTest, ListenersHearEachPress)
{
    label->SetValue(L"Name");
    label->NotifyWhenChanged(Callback([this](UI_ControlChangedMessage* message) {
        // The message carries the control itself, so one listener can serve several labels.
        heard.push_back(message->GetControl()->UI_GetNodeID());
    }));
    Click(*label);
    EXPECT_THAT(PopHeard(), ElementsAre("UI_StaticText"));
    label->SetDisabled(true);
    Click(*label);
    EXPECT_THAT(PopHeard(), IsEmpty());
}

TEST_F(UI_StaticTextTest, ManyLinesHaveOneKindOfLineEnding)
{
    // A single-line label keeps the text as given. Turning on many lines converts the text already
    // held, and later values are converted when set: a lone \n or \r becomes \r\n, and an existing
    // \r\n is not doubled.
    label->SetValue(L"a\nb\r\nc");
    EXPECT_EQ(label->GetValue(), L"a\nb\r\nc");
    label->SetIsMultiline(true);
    EXPECT_EQ(label->GetValue(), L"a\r\nb\r\nc");
    label->SetValue(L"d\re");
    EXPECT_EQ(label->GetValue(), L"d\r\ne");
}

TEST_F(UI_StaticTextTest, LayoutsLearnTheRoomTheBaselineAndTheEnd)
{
    orrivan::extents_t extents;
    label->measure(extents);
    EXPECT_EQ(extents.width(), 0);

    label->SetValue(L"Name");
    label->UI_SetEmitLabelGuide(true);
    // Set after the label guide on purpose: by the time measure returns, the label has one line
    // again.
    label->SetIsMultiline(true);
    label->measure(extents);
    EXPECT_FALSE(label->GetIsMultiline());
    EXPECT_EQ(extents.width(), std::ceil(label->GetTextWidth()));
    // The horizontal guide marks the end of the text, and so equals the width, which is rounded up
    // to whole units. The vertical guide is the baseline.
    EXPECT_THAT(extents.horizontal_slice().guide_set, ElementsAre(extents.width()));
    EXPECT_THAT(extents.vertical_slice().guide_set, ElementsAre(::testing::Gt(10)));

    // A change of font must reach the next measure, with no width kept from the old one.
    label->SetFontStyleName(L"Bold");
    label->SetCustomFontSize(40);
    label->measure(extents);
    EXPECT_EQ(extents.width(), std::ceil(label->GetTextWidth()));

    // The fixture's reference keeps the label alive. Without a parent it must still measure with
    // the same font.
    content->ChildRemove(label);
    orrivan::extents_t outside;
    label->measure(outside);
    EXPECT_EQ(outside.width(), extents.width());
}

TEST_F(UI_StaticTextTest, WrappedTextGetsHigherAsItGetsNarrower)
{
    drawbot::SurfaceP surface(manager.GetOSDrawSupplier(), 10, 10, true);
    drawbot::Drawbot drawbot(manager.GetOSDrawSupplier(), surface.GetMutableImpl());
    label->SetValue(L"one two three four five six seven");
    // Asked for while the label has one line, as the unit for the wrapped height below.
    float const lineHeight = label->UI_GetRecommendedSize(&drawbot).y;

    label->SetIsMultiline(true);
    // When wrapping, the width of the rect is kept as the recommended width, and only the height
    // follows from the text.
    label->UI_SetLocalRectF({0, 0, 60, 20});
    PointT<float> const wrapped = label->UI_GetRecommendedSize(&drawbot);
    EXPECT_EQ(wrapped.x, 60);
    EXPECT_GT(wrapped.y, 2 * lineHeight);

    label->SetValue(L"one");
    // The minimum follows the text and not the rect, so a short word may ask for less than 60.
    EXPECT_LT(label->UI_GetMinimumRecommendedSize(&drawbot).x, 60);
}

TEST_F(UI_StaticTextDrawTest, OneLineIsAlignedAndCut)
{
    EXPECT_EQ(Paint(), "text 0 \"Name\" 0,14 left");
    params.SetControlAlignment(kAlignEnd);
    // The recorded x is the anchor of the text: the left edge at 0 for the start, the right edge
    // at 100 for the end.
    EXPECT_EQ(Paint(), "text 0 \"Name\" 100,14 right");
    params.SetRectF({0, 0, 15, 20});
    params.SetTextTruncation(drawbot::kTruncateEnd);
    EXPECT_EQ(Paint(), "text 0 \"Na\" 15,14 right");
}

TEST_F(UI_StaticTextDrawTest, TheShadowLiesBelowDarkText)
{
    params.SetHasShadow(true);
    params.SetTextShadowColor(theme->GetColor(ui::kColorTextShadow));
    // The shadow is drawn first, so the text covers it, and its baseline is 1 lower, at 15 instead
    // of 14.
    EXPECT_EQ(Paint(), "text 307 \"Name\" 0,15 left | text 0 \"Name\" 0,14 left");
    params.SetIsMultiline(true);
    // For many lines the top of the shadow's rect moves down by 1 and its height shrinks from 20
    // to 19, so both rects end at 20.
    EXPECT_EQ(Paint(), "lines 307 \"Name\" 0,1 100x19 left | lines 0 \"Name\" 0,0 100x20 left");
}

TEST_F(UI_StaticTextDrawTest, TheMnemonicIsUnderlinedWhileMnemonicsShow)
{
    params.SetMnemonicLocation(1);
    params.SetDisplayMnemonics(true);
    // Asking for the mnemonic in the parameters is not enough; the underline appears once the
    // manager shows mnemonics too.
    EXPECT_EQ(Paint(), "text 0 \"Name\" 0,14 left");
    manager.EnableMnemonics();
    EXPECT_THAT(Paint(), HasSubstr("stroke 0 w1"));
}

TEST_F(UI_StaticTextTest, APressIsNoNewValueForASubclass)
{
    struct Kept : UI_StaticText {
        // Counts the calls. Neither the SetValue below nor the click may add one, although the
        // listener does hear the click.
        void SendValueChangedMessage() override { ++changes; }
        int changes = 0;
    };
    auto const kept = Show(new Kept, {0, 40, 200, 20});
    kept->SetValue(L"Holiday");
    kept->NotifyWhenChanged(OnMessage("pressed"));
    Click(*kept);
    EXPECT_THAT(PopHeard(), ElementsAre("pressed"));
    EXPECT_EQ(kept->changes, 0);
}

} // namespace zylui::controls
