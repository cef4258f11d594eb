// What a host finds who derives from our classes, whichever they are
#include "support/ControlTest.h"
#include "support/PainterTest.h"
#include "zylui/containers/DrawOutlineBoxParameters.h"
#include "zylui/containers/DrawTabItemParameters.h"
#include "zylui/containers/UI_TabItem.h"
#include "zylui/containers/UI_TabWell.h"
#include "zylui/controls/UI_PictureTextButton.h"
#include "zylui/controls/UI_RadioGroup.h"
#include "zylui/entry/DrawTextCrawlParameters.h"
#include "zylui/lists/UI_ListBox.h"
#include "zylui/lists/UI_MultiColumnTree.h"
#include "zylui/numbers/UI_AnglePicker.h"
#include "zylui/numbers/UI_HotTextNumber.h"
#include "zylui/specials/StarRatingParams.h"
#include "zylui/specials/UI_StarRating.h"

#include <optional>

namespace host {

// Names that a program has anyway. They mean its own things in its subclasses, too.
struct HitResult {
    int layer = 0;
};
struct Row {
    int clip = 0;
};
struct Color {
    int red = 0;
};
struct Style {
    int weight = 0;
};
enum class DisplayMode { kWindow, kFullScreen };
enum class Phase { kDraft, kFinal };
// An unscoped enum puts kHidden and kShown straight into namespace host. Canvas uses kShown
// without qualification, so a base member of that name would be found first.
enum Visibility { kHidden, kShown };
using Buttons = std::vector<int>;

// Canvas calls this without qualification from its constructor. Lookup inside a class searches the
// bases before the namespace, so a member called AddChild in UI_SubView or above it would hide
// this function, even if it were private.
void AddChild(zylui::ui::UI_Container& parent, zylui::ui::UI_Node* child)
{
    parent.ChildPushBack(child);
}
int Release(int film)
{
    return film - 1;
}

// The members use the host's types by their short names. A nested HitResult or Visibility in a
// base class would be picked instead, and the initializers would then no longer mean the host's
// types.
struct Canvas : zylui::ui::UI_SubView {
    Canvas() { AddChild(*this, new UI_SubView); }
    HitResult hit{3};
    Visibility visibility = kShown;
};
struct ModeButton : zylui::controls::UI_PictureTextButton {
    // Has to reach host::Release, which returns 3 - 1 = 2. A base member of the same name would
    // stop the lookup before it got to the namespace.
    int GiveBack() const { return Release(3); }
    DisplayMode mode = DisplayMode::kFullScreen;
    Phase phase = Phase::kFinal;
    Style style{700};
};
struct Remote : zylui::controls::UI_RadioGroup {
    Remote()
        : UI_RadioGroup(false)
    {
    }
    Buttons numbers{1, 2, 3};
};
struct ClipTree : zylui::controls::UI_MultiColumnTree {
    // One Row whose clip is 7, not seven rows: the inner braces initialize the Row.
    std::vector<Row> clips{{7}};
    Color tint{1};
};
struct Gain : zylui::controls::UI_HotTextNumber {
    bool ShowValue() const { return IsValueKnown(); }
};
struct Dial : zylui::controls::UI_AnglePicker {
    // Returns an empty optional, which is false where a condition is expected, so the check in the
    // test passes just when this very function is called.
    std::optional<double> GetLimits() const { return {}; }
};

} // namespace host

namespace zylui::controls {

using OwnControlsTest = ControlTest;

// Most of this is proved by compiling. The checks at run time make sure that each name led to the
// host's own function or data and that the controls can be shown.
TEST_F(OwnControlsTest, HaveNamesOfTheirOwn)
{
    EXPECT_EQ(Show(new host::Canvas, {0, 0, 10, 10})->ChildSize(), 1u);
    EXPECT_EQ(Show(new host::ModeButton, {0, 20, 80, 20})->GiveBack(), 2);
    EXPECT_EQ(Show(new host::Remote, {0, 40, 80, 20})->numbers.size(), 3u);
    EXPECT_EQ(Show(new host::ClipTree, {0, 60, 80, 20})->clips.front().clip, 7);
    EXPECT_TRUE(Show(new host::Gain, {0, 80, 80, 20})->ShowValue());
    EXPECT_FALSE(Show(new host::Dial, {0, 100, 40, 40})->GetLimits());
}

namespace {

// Puts the plain UI_Node drawing in place of the control's own UI_Draw, as a host does that paints
// a control itself. The inherited constructors let a test create it with the same arguments as
// Control.
template <class Control> struct PaintedByHost : Control {
    using Control::Control;
    // The qualified name turns off virtual dispatch. Without it the call would come back to this
    // override and recurse without end.
    void UI_Draw(drawbot::Drawbot* drawbot) const override { ui::UI_Node::UI_Draw(drawbot); }
};

} // namespace

TEST_F(OwnControlsTest, ShowTheirPartsThoughTheyPaintThemselves)
{
    auto const well =
        Show(new PaintedByHost<UI_TabWell>(nullptr, /*showFlyout=*/false), {0, 50, 300, 21});
    boost::intrusive_ptr<PaintedByHost<UI_ListBox>> const list(
        new PaintedByHost<UI_ListBox>(false, false, true, false));
    // Init comes before Show here, so the list needs a reference of its own from the start instead
    // of the pointer that Show returns.
    list->Init();
    Show(list.get(), {0, 80, 150, 100});

    // Three pictures are taken in turn, and each is compared with the one just before it. The item
    // must therefore change the picture by itself and can't pass on account of the tab.
    auto const empty = GetPicture();
    well->AddTab(0, L"Edit", false, false, false);
    auto const tabs = GetPicture();
    EXPECT_NE(tabs, empty);
    list->AppendItem(L"Effects");
    EXPECT_NE(GetPicture(), tabs);
}

class OwnPaintingTest : public PainterTest {
protected:
    // Sets place and state first and calls SetDefaults last. Defaults that reset the whole record
    // would lose the 60 by 20 rectangle or the disabled flag.
    template <class Record> void ExpectPlaceKept(Record record)
    {
        constexpr RectT<float> kPlace(0, 0, 60, 20);
        record.SetRectF(kPlace);
        record.SetControlState(Flags<ULong32>(kControlStateDisabled));
        record.SetDefaults();
        EXPECT_EQ(record.GetRectF(), kPlace);
        EXPECT_TRUE(record.IsDisabled());
    }

    // What it draws without a theme of its own
    template <class Paint> void ExpectGlobalColors(Paint paint)
    {
        paint(boost::intrusive_ptr<ui::Theme>());
        std::string const without = PopDrawing();
        paint(ui::Theme::GetTheme(ui::GetDefaultThemeName()));
        EXPECT_EQ(PopDrawing(), without);
        EXPECT_NE(without, "");
    }
};

TEST_F(OwnPaintingTest, TheDefaultsOfARecordLeaveWhereAndHowItPaints)
{
    ExpectPlaceKept(DrawOutlineBoxParameters());
    ExpectPlaceKept(DrawTabItemParameters());
    ExpectPlaceKept(DrawTextCrawlParameters());
    ExpectPlaceKept(StarRatingParams());
}

TEST_F(OwnPaintingTest, NeedsNoTheme)
{
    ExpectGlobalColors([&](boost::intrusive_ptr<ui::Theme> const& given) {
        // A static call, so no tab well has to exist for its background to be painted.
        UI_TabWell::DrawBackground(
            {0, 0, 100, 20}, Flags<ULong32>(), &drawbot, given, /*isVertical=*/false);
    });
    ExpectGlobalColors([&](boost::intrusive_ptr<ui::Theme> const& given) {
        StarRatingParams params;
        params.SetRectF({0, 0, 100, 20});
        params.SetRadius(5);
        params.SetTheme(given);
        UI_StarRating::Draw(params, &drawbot);
    });
}

} // namespace zylui::controls
