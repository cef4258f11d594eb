/*
 * Plays random input and random changes on each filled page of the gallery and checks that the
 * screen never shows something out of date. GoOn does one thing, then lets everything be painted
 * anew and compares the windows before and after: a difference means that a change had not been
 * painted. These phases are queued as separate jobs, so the painting that is due happens between
 * them. A second fixture uses the same page and random numbers to compare drags that lose the keys
 * on the way with drags that lose them afterwards.
 */
#include "examples/gallery/Pages.h"
#include "support/ControlTest.h"
#include "support/FindView.h"
#include "support/PaintAgain.h"
#include "support/RandomSeed.h"
#include "zylui/containers/UI_ScrollView.h"
#include "zylui/controls/UI_TextControlBase.h"
#include "zylui/entry/UI_TextCrawl.h"
#include "zylui/sliders/UI_Slider.h"

#include <random>
#include <set>

namespace {

using namespace zylui;
using namespace zylui::controls;

// Someone who clicks, drags, turns the wheel and types without any aim, while the owner and the
// desktop change what they like. Menus and dialogs that open get their share. Whatever changes on
// the way must have been painted.
class RestlessTest : public controls::ControlTest, public testing::WithParamInterface<std::size_t> {
protected:
    RestlessTest() { OpenPage(); }
    // Change alters fonts in the shared theme, which would otherwise carry over into the next
    // test.
    ~RestlessTest() override { ui::Theme::Terminate(); }

    void OpenPage()
    {
        // There is no gallery yet when the constructor calls this. Later calls replace the old one
        // and undo the window's size, so that each Drag begins alike.
        if (mGallery)
            content->ChildRemove(mGallery);
        window.UI_SetGlobalStructureRect({100, 100, 760, 560});
        content->UI_SetLocalRectF(window.UI_GetLocalRectF(false));
        mGallery = &gallery::Place<gallery::Gallery>(*content, gallery::Gallery::kDesignFrame);
        mGallery->OpenPage(GetParam());
    }

    // From 0 to count - 1. The count must not be 0, as that would divide by zero.
    int Pick(std::size_t count) { return static_cast<int>(random() % count); }

    void MoveSomewhere()
    {
        // The frontmost window, so an open menu or dialog is hit as well. The sizes are raised to
        // at least 1 for Pick.
        RECT place = {};
        GetWindowRect(GetTopWindow(nullptr), &place);
        desk.MoveTo({place.left + Pick(std::size_t(std::max<LONG>(place.right - place.left, 1))),
            place.top + Pick(std::size_t(std::max<LONG>(place.bottom - place.top, 1)))});
    }

    void Act()
    {
        // Tab stands here twice to come twice as often.
        constexpr int kKeys[] = {VK_TAB, VK_TAB, VK_DOWN, VK_RIGHT, VK_SPACE, VK_RETURN, VK_ESCAPE,
            VK_DELETE, VK_HOME, '7', 'A'};

        switch (Pick(8)) {
        case 0:
        case 1:
        case 2:
            return MoveSomewhere();
        case 3:
        case 4:
            // Press and release take turns, so the moves that fall between them become drags.
            mIsHeld = !mIsHeld;
            return mIsHeld ? desk.Hold(VK_LBUTTON) : desk.Release(VK_LBUTTON);
        case 5:
            // Each direction gets -1, 0 or 1.
            return desk.Wheel(Pick(3) - 1, Pick(3) - 1);
        case 6:
            return desk.Press(kKeys[Pick(std::size(kKeys))]);
        default:
            return desk.Advance(Pick(700));
        }
    }

    void Change()
    {
        constexpr float kScales[] = {1, 1.25, 1.5, 1.75, 2};
        constexpr wchar_t const* kFonts[] = {L"DejaVu Sans", L"DejaVu Serif"};

        // Four of twelve picks change the look, the fonts, the scale or the window's size. The
        // other eight change a single view.
        switch (Pick(12)) {
        case 0:
            return host::SetDarkLook(Pick(2));
        case 1:
            ui::Theme::Get().SetFontName(0, kFonts[Pick(std::size(kFonts))]);
            ui::Theme::Get().SetFontSize(UI_ControlView::DefaultTextSizeId(), 10.f + Pick(5));
            return host::SetDarkLook(Pick(2));
        case 2:
            host::SetScale(kScales[Pick(std::size(kScales))]);
            return FillWindow();
        case 3:
            // From 300 to 1199 wide and 200 to 899 high, so the page also gets too little room.
            window.UI_SetGlobalStructureRect({100, 100, 300 + Pick(900), 200 + Pick(700)});
            return FillWindow();
        default:
            std::vector<ui::UI_SubView*> views;
            GatherViews(*mGallery, views);
            ChangeView(*views[std::size_t(Pick(views.size()))]);
        }
    }

    void FillWindow()
    {
        content->UI_SetLocalRectF(window.UI_GetLocalRectF(false));
        // The gallery's frame is set in unscaled units. At a scale of 2, a room 1000 wide is 500
        // for it.
        RectT<float> room = content->UI_GetLocalRectF(false);
        content->UI_GetInverseScaleMatrix().Transform(room);
        mGallery->UI_SetLocalRectF(room);
    }

    // The owner's own. What a control is made of is its own business.
    static void GatherViews(ui::UI_Node& node, std::vector<ui::UI_SubView*>& views)
    {
        for (std::size_t i = 0; i < node.ChildSize(); ++i) {
            auto* const view = dynamic_cast<ui::UI_SubView*>(node.ChildGet(i).get());
            if (!view)
                continue;
            views.push_back(view);
            // The one kind of view that is looked into, since its content is the owner's too.
            if (auto* const scrolls = dynamic_cast<UI_ScrollView*>(view))
                GatherViews(*scrolls->GetContentView(), views);
        }
    }

    void ChangeView(ui::UI_SubView& view)
    {
        RectT<float> frame = view.UI_GetLocalRectF(true);
        switch (Pick(6)) {
        case 0:
            return view.UI_Show(!view.UI_IsViewVisible());
        case 1:
            return view.UI_SetDisabled(!view.UI_GetSelfDisabled());
        case 2:
            // Moves by -10 to 10 each way.
            return MoveWithin(view, frame.Offset(Pick(21) - 10.f, Pick(21) - 10.f));
        case 3:
            // Left and top stay. The right edge moves by up to 10 and the lower one by up to 5,
            // and a negative inset makes the view larger.
            return MoveWithin(view, frame.InsetByEdges(0, 0, Pick(21) - 10.f, Pick(11) - 5.f));
        default:
            // Other kinds of views stay as they are in this case. A slider gets its lowest value
            // plus 0 to 99, a text up to eleven equal letters or none.
            if (auto* const slider = dynamic_cast<UI_Slider*>(&view))
                slider->SetValue(slider->GetExtent().first + Pick(100));
            else if (auto* const text = dynamic_cast<UI_TextControlBase*>(&view))
                text->SetLabelText(std::wstring(std::size_t(Pick(12)), wchar_t(L'a' + Pick(26))));
        }
    }

    // What lies beyond a parent is not repainted.
    static void MoveWithin(ui::UI_SubView& view, RectT<float> const& frame)
    {
        // Kept so that a move out of the parent can be taken back. The check needs the new frame
        // in place, because it also looks at the children.
        RectT<float> const before = view.UI_GetLocalRectF(true);
        view.UI_SetLocalRectF(frame);
        if (!LiesInParent(view))
            view.UI_SetLocalRectF(before);
    }
    static bool LiesInParent(ui::UI_Node const& view) // with all that is in it
    {
        RectT<float> const parent = view.UI_GetParentNode()->UI_GetLocalRectF(false);
        // The union is larger than the parent as soon as any edge sticks out: a parent from 0 to
        // 100 and a view from 90 to 110 give 0 to 110.
        if (parent.GetUnion(view.UI_GetLocalRectF(true)) != parent)
            return false;
        for (std::size_t i = 0; i < view.ChildSize(); ++i) {
            if (view.ChildGet(i)->UI_IsSubView() && !LiesInParent(*view.ChildGet(i)))
                return false;
        }
        return true;
    }

    // Each step runs when the program, or the menu or dialog that is open, has nothing left to do.
    void GoOn(int steps)
    {
        if (steps == 0)
            return PostQuitMessage(0); // ends whatever is open, too
        // One time in three the owner or desktop changes something, otherwise the person acts.
        Pick(3) == 0 ? Change() : Act();
        // The order matters: PaintWhole takes the pictures and marks the windows for painting, and
        // the comparison waits in a job of its own until that painting is done.
        desk.Later([=] { PaintWhole(); });
        desk.Later([=] {
            for (auto const& [shown, picture] : mShown) {
                EXPECT_TRUE(LookAlike(desk.GetScreenshot(shown), picture))
                    << steps << " steps to go, at " << manager.GetScaleMatrix().GetScaleX();
            }
            GoOn(steps - 1);
        });
    }

    void PaintWhole()
    {
        // Looked up each time, as not every page has one. If it ran on, the two pictures would
        // differ without any mistake.
        auto* const crawl = FindView<UI_TextCrawl>(*mGallery);
        if (crawl) // it moves by being painted
            crawl->UI_Pause();
        mShown.clear();
        for (HWND shown = GetTopWindow(nullptr); shown; shown = GetWindow(shown, GW_HWNDNEXT)) {
            if (!IsWindowVisible(shown))
                continue;
            // The picture must be taken before the window is marked, since it has to show what was
            // there without the full repaint.
            mShown.emplace_back(shown, desk.GetScreenshot(shown));
            InvalidateWithChildren(shown);
        }
    }

    // What a drag leaves behind, though another program takes the keys on the way or right after
    // it. Nothing where it opens something, which goes with the keys.
    platform::Screenshot Drag(POINT from, POINT to, bool isDistracted)
    {
        constexpr int kMoment = 20;

        OpenPage();
        bool hasOpened = false;
        // Called at two points of the drag, and acts at exactly one of them: halfway if
        // distracted, otherwise after the release. Both kinds of drag thus switch away once and
        // back once.
        auto const leaveIf = [this](bool now) {
            if (now)
                desk.SwitchAway();
        };
        std::function<void()> const steps[] = {
            [&] { desk.MoveTo(from); },
            [&] { desk.Hold(VK_LBUTTON); },
            [&] {
                desk.MoveTo({(from.x + to.x) / 2, (from.y + to.y) / 2});
            },
            [&] { hasOpened = GetTopWindow(nullptr) != window.GetPlatformWindow(); },
            [&] { leaveIf(isDistracted); },
            [&] { desk.MoveTo(to); },
            [&] { desk.Release(VK_LBUTTON); },
            [&] { leaveIf(!isDistracted); },
            [&] {
                desk.MoveTo({0, 0});
            },
            [&] { desk.SwitchBack(); },
        };
        for (auto const& step : steps) {
            // The time passes in a job of its own, so what the step has set off can run first. The
            // steps refer to locals of this method, which is fine as the loop below ends before it
            // returns.
            desk.Later(step);
            desk.Later([this] { desk.Advance(kMoment); });
        }
        desk.Later([] { PostQuitMessage(0); });
        host::RunMessageLoop();
        // If something opened, an empty picture stands for both drags and there is nothing to tell
        // apart.
        return hasOpened ? platform::Screenshot() : desk.GetScreenshot(window.GetPlatformWindow());
    }

    static constexpr unsigned kHands = 32000; // these found the most
    // Fixed for a page and a given seed, so a failure can be repeated. With a seed of 2, page 3
    // gets 32000 + 200 + 3 = 32203.
    std::mt19937 random{kHands + 100 * GetRandomSeed() + unsigned(GetParam())};

private:
    // Belongs to content, which is why OpenPage removes it there.
    gallery::Gallery* mGallery = nullptr;
    bool mIsHeld = false;
    // The windows and their pictures from the last PaintWhole, for the comparison that follows it.
    std::vector<std::pair<HWND, platform::Screenshot>> mShown;
};

std::vector<std::size_t> GetFilledPages(std::set<std::wstring> const& without = {})
{
    std::vector<std::size_t> pages;
    for (std::size_t i = 0; i < std::size(gallery::kPages); ++i) {
        // Pages without fill are left out, as are those named in without, which must be spelt as
        // in kPages.
        if (gallery::kPages[i].fill && without.count(gallery::kPages[i].name) == 0)
            pages.push_back(i);
    }
    return pages;
}

TEST_P(RestlessTest, SeesEveryChange)
{
    // Queued before the loop starts, which runs until GoOn has counted down to 0 and posts the
    // quit.
    desk.Later([this] { GoOn(25); });
    host::RunMessageLoop();
}

INSTANTIATE_TEST_SUITE_P(, RestlessTest, testing::ValuesIn(GetFilledPages()));

// A class of its own, so that it can run on fewer pages.
class DistractedTest : public RestlessTest { };

// Only the keys go elsewhere.
TEST_P(DistractedTest, GoesOnWithADragWhenAnotherProgramTakesTheKeys)
{
    constexpr int kDrags = 10;
    for (int i = 0; i < kDrags; ++i) {
        // The window covers 100 to 860 across and 100 to 660 down, so a drag begins inside it, at
        // 250 to 849 and 130 to 649. It ends up to 80 away in each direction, which may be
        // outside.
        POINT const from = {250 + Pick(600), 130 + Pick(520)};
        POINT const to = {from.x - 80 + Pick(160), from.y - 80 + Pick(160)};
        // Either drag may run first, as each opens the page anew and neither draws random numbers.
        EXPECT_TRUE(LookAlike(Drag(from, to, true), Drag(from, to, false)))
            << "from " << from.x << ',' << from.y << " to " << to.x << ',' << to.y;
    }
}
// Time passes during a drag, so a page that changes by itself could differ between the two for no
// other reason.
INSTANTIATE_TEST_SUITE_P(PagesThatStandStill, DistractedTest,
    testing::ValuesIn(GetFilledPages({L"Meters", L"Progress", L"Text crawl", L"Console"})));

} // namespace
