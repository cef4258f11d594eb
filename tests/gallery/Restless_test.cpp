#include "examples/gallery/Pages.h"
#include "support/ControlTest.h"
#include "support/PaintAgain.h"

#include <random>

namespace {

using namespace zylui;

// Someone who clicks, drags, turns the wheel and types without any aim. Menus and dialogs that open
// get their share. Whatever changes on the way must have been painted.
class RestlessTest : public controls::ControlTest, public testing::WithParamInterface<std::size_t> {
protected:
    RestlessTest() { OpenPage(); }

    void OpenPage()
    {
        if (mGallery)
            content->ChildRemove(mGallery);
        window.UI_SetGlobalStructureRect({100, 100, 760, 560});
        content->UI_SetLocalRectF(window.UI_GetLocalRectF(false));
        mGallery = &gallery::Place<gallery::Gallery>(*content, gallery::Gallery::kDesignFrame);
        mGallery->OpenPage(GetParam());
    }

    int Pick(std::size_t count) { return static_cast<int>(random() % count); }

    void MoveSomewhere()
    {
        RECT place = {};
        GetWindowRect(GetTopWindow(nullptr), &place);
        desk.MoveTo({place.left + Pick(std::size_t(std::max<LONG>(place.right - place.left, 1))),
            place.top + Pick(std::size_t(std::max<LONG>(place.bottom - place.top, 1)))});
    }

    void Act()
    {
        constexpr int kKeys[] = {VK_TAB, VK_TAB, VK_DOWN, VK_RIGHT, VK_SPACE, VK_RETURN, VK_ESCAPE,
            VK_DELETE, VK_HOME, '7', 'A'};

        switch (Pick(8)) {
        case 0:
        case 1:
        case 2:
            return MoveSomewhere();
        case 3:
        case 4:
            mIsHeld = !mIsHeld;
            return mIsHeld ? desk.Hold(VK_LBUTTON) : desk.Release(VK_LBUTTON);
        case 5:
            return desk.Wheel(Pick(3) - 1, Pick(3) - 1);
        case 6:
            return desk.Press(kKeys[Pick(std::size(kKeys))]);
        default:
            return desk.Advance(Pick(700));
        }
    }

    // Each step runs when the program, or the menu or dialog that is open, has nothing left to do.
    void GoOn(int steps)
    {
        constexpr int kStepsToCheck = 5;

        if (steps == 0)
            return PostQuitMessage(0); // ends whatever is open, too
        HWND const shown = window.GetPlatformWindow();
        if (steps % kStepsToCheck == 1) {
            mShown = desk.GetScreenshot(shown);
            InvalidateWithChildren(shown);
        } else if (steps % kStepsToCheck == 0 && !mShown.pixels.empty()) {
            EXPECT_TRUE(LookAlike(desk.GetScreenshot(shown), mShown)) << steps << " steps to go";
        } else {
            Act();
        }
        desk.Later([=] { GoOn(steps - 1); });
    }

    // What a drag leaves behind, though another program takes the keys on the way or right after
    // it. Nothing where it opens something, which goes with the keys.
    platform::Screenshot Drag(POINT from, POINT to, bool isDistracted)
    {
        constexpr int kMoment = 20;

        OpenPage();
        bool hasOpened = false;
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
            desk.Later(step);
            desk.Later([this] { desk.Advance(kMoment); });
        }
        desk.Later([] { PostQuitMessage(0); });
        host::RunMessageLoop();
        return hasOpened ? platform::Screenshot() : desk.GetScreenshot(window.GetPlatformWindow());
    }

    static constexpr unsigned kHands = 32000; // these found the most
    std::mt19937 random{kHands + static_cast<unsigned>(GetParam())};

private:
    gallery::Gallery* mGallery = nullptr;
    bool mIsHeld = false;
    platform::Screenshot mShown;
};

std::vector<std::size_t> GetPagesThatStandStill()
{
    std::vector<std::size_t> pages;
    for (std::size_t i = 0; i < std::size(gallery::kPages); ++i) {
        std::wstring const name = gallery::kPages[i].name;
        if (gallery::kPages[i].fill && name != L"Meters" && name != L"Progress"
            && name != L"Text crawl" && name != L"Console")
            pages.push_back(i);
    }
    return pages;
}

TEST_P(RestlessTest, SeesEveryChange)
{
    desk.Later([this] { GoOn(60); });
    host::RunMessageLoop();
}

// Only the keys go elsewhere.
TEST_P(RestlessTest, GoesOnWithADragWhenAnotherProgramTakesTheKeys)
{
    constexpr int kDrags = 10;
    for (int i = 0; i < kDrags; ++i) {
        POINT const from = {250 + Pick(600), 130 + Pick(520)};
        POINT const to = {from.x - 80 + Pick(160), from.y - 80 + Pick(160)};
        EXPECT_TRUE(LookAlike(Drag(from, to, true), Drag(from, to, false)))
            << "from " << from.x << ',' << from.y << " to " << to.x << ',' << to.y;
    }
}
INSTANTIATE_TEST_SUITE_P(, RestlessTest, testing::ValuesIn(GetPagesThatStandStill()));

} // namespace
