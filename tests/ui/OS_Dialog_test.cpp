#include "support/NodeTest.h"
#include "zylui/themes/DefaultTheme.h"
#include "zylui/ui/CustomSettings.h"
#include "zylui/ui/CustomSettingsManager.h"
#include "zylui/ui/OS_Dialog.h"

#include <stdexcept>

namespace zylui::ui {

namespace {

using Heard = std::vector<std::string>;

class TestDialog : public OS_Dialog {
public:
    explicit TestDialog(HWND owner, bool resizable = false, bool center = false, ULong32 flags = 0,
        bool frameless = false, ULong32 style = 0)
        : OS_Dialog(L"Title", {200, 150}, {120, 80}, resizable, owner, center, frameless,
            /*themedBackground=*/true, /*doubleBuffered=*/false, style, Flags<ULong32>(flags), {})
    {
    }
    explicit TestDialog(UI_Node* parent)
        : OS_Dialog(L"", {0, 0}, {50, 50}, false, parent, false, false, true, false, 0,
            Flags<ULong32>(), {})
    {
    }

    void OnReturnKey() override { heard.push_back("return"); }
    void OnEscapeKey() override
    {
        heard.push_back("escape");
        PostClose();
    }
    void OnCloseButton() override
    {
        heard.push_back("close");
        PostClose();
    }

    Heard heard;
};

class OwnedWindow : public OS_Window {
public:
    explicit OwnedWindow(OS_Window const& owner)
    {
        UI_CreateWindow(L"", owner.GetPlatformWindow(), {0, 0, 50, 50}, WS_POPUP, 0);
    }
};

class DialogTest : public NodeTest {
protected:
    DialogTest()
    {
        for (TestWindow* const window : {&first, &second}) {
            window->UI_SetWantsKeyboardFocus(true);
            window->UI_Show(true);
        }
        first.UI_Activate();
    }

    static boost::intrusive_ptr<UI_SubView> AddField(UI_Container& parent, float top)
    {
        auto const field = Add(parent, {0, top, 50, 20});
        field->UI_SetWantsKeyboardFocus(true);
        field->UI_SetWantsKeyboardFocusFromAdvance(true);
        return field;
    }
    static bool IsEnabled(OS_Window const& window)
    {
        return IsWindowEnabled(window.GetPlatformWindow()) != 0;
    }

    TestWindow first{{0, 0, 400, 300}};
    TestWindow second{{500, 0, 400, 300}};
};

} // namespace

TEST_F(DialogTest, RunsUntilItIsClosedWhileItsOwnerRests)
{
    auto const field = AddField(first, 0);
    field->UI_GainKeyboardFocus(kFocusMouse);
    OwnedWindow disabled(first);
    OwnedWindow other(first);
    disabled.UI_SetEnabled(false);
    TestDialog dialog(first.GetPlatformWindow());

    desk.Later([&] {
        EXPECT_EQ(GetActiveWindow(), dialog.GetPlatformWindow());
        EXPECT_EQ(manager.GetModalWindow(), &dialog);
        EXPECT_FALSE(IsEnabled(first));
        EXPECT_FALSE(IsEnabled(other));
        EXPECT_TRUE(IsEnabled(second));
        desk.Press(VK_RETURN);
    });
    desk.Later([&] { desk.Press(VK_ESCAPE); });
    dialog.RunModal();

    EXPECT_EQ(dialog.heard, (Heard{"return", "escape"}));
    EXPECT_TRUE(IsEnabled(first));
    EXPECT_TRUE(IsEnabled(other));
    EXPECT_FALSE(IsEnabled(disabled));
    EXPECT_FALSE(dialog.UI_IsShown());
    EXPECT_FALSE(manager.HasModalWindow());
    EXPECT_EQ(GetActiveWindow(), first.GetPlatformWindow());
    EXPECT_TRUE(field->UI_HasKeyboardFocus(true));
}

TEST_F(DialogTest, HearsReturnAndEscapeOnceWhereverPeopleAreInIt)
{
    TestDialog dialog(first.GetPlatformWindow());
    auto const field = AddField(*dialog.GetViewContainer(), 0);
    for (UI_Node* const place : {static_cast<UI_Node*>(&dialog), static_cast<UI_Node*>(&*field)}) {
        dialog.UI_Show(true);
        dialog.UI_Activate();
        place->UI_GainKeyboardFocus(kFocusMouse);
        desk.Press(VK_RETURN);
        desk.Press(VK_ESCAPE);
        EXPECT_EQ(std::exchange(dialog.heard, {}), (Heard{"return", "escape"}));
        dialog.UI_Show(false);
    }
}

TEST_F(DialogTest, AltF4IsItsCloseButton)
{
    TestDialog dialog(first.GetPlatformWindow());
    desk.Later([&] { desk.Press(VK_F4, {VK_MENU}); });
    desk.Later([&] { dialog.PostClose(); }); // or it would stay for ever
    dialog.RunModal();
    EXPECT_EQ(dialog.heard, Heard{"close"});
}

TEST_F(DialogTest, DeathOfTheOwnerEndsAllDialogsOverIt)
{
    boost::intrusive_ptr<TestWindow> owner(new TestWindow);
    owner->UI_Show(true);
    auto const left = AddField(second, 0);
    auto const right = AddField(second, 30);
    TestDialog outer(owner->GetPlatformWindow());
    TestDialog inner(&outer);
    auto const one = AddField(*inner.GetViewContainer(), 0);
    auto const two = AddField(*inner.GetViewContainer(), 30);

    desk.Later([&] {
        EXPECT_FALSE(IsEnabled(*owner));
        inner.RunModal(); // takes the steps below
        heard.push_back("inner");
    });
    desk.Later([&] { desk.Press(VK_TAB); });
    desk.Later([&] {
        EXPECT_TRUE(one->UI_HasKeyboardFocus(true));
        desk.Press(VK_TAB);
    });
    desk.Later([&] {
        EXPECT_TRUE(two->UI_HasKeyboardFocus(true));
        desk.Press(VK_TAB, {VK_SHIFT});
    });
    desk.Later([&] {
        EXPECT_TRUE(one->UI_HasKeyboardFocus(true));
        EXPECT_FALSE(IsEnabled(outer));
        owner.reset();
    });
    outer.RunModal();
    heard.push_back("outer");

    EXPECT_EQ(heard, (Heard{"inner", "outer"}));
    EXPECT_TRUE(inner.IsClosed() && outer.IsClosed());
    EXPECT_FALSE(manager.HasModalWindow());
    second.UI_Activate();
    left->UI_GainKeyboardFocus(kFocusMouse);
    desk.Press(VK_TAB);
    EXPECT_TRUE(right->UI_HasKeyboardFocus(true));
}

TEST_F(DialogTest, LeavesPeopleInTheWindowWhereTheyWentOn)
{
    auto const field = AddField(first, 0);
    auto const other = AddField(second, 0);
    field->UI_GainKeyboardFocus(kFocusMouse);
    boost::intrusive_ptr<TestDialog> const dialog(new TestDialog(&first));
    dialog->BeginModal();
    other->UI_GainKeyboardFocus(kFocusMouse);
    dialog->EndModal();
    EXPECT_TRUE(other->UI_HasKeyboardFocus(true));
    EXPECT_EQ(GetActiveWindow(), second.GetPlatformWindow());
    EXPECT_TRUE(IsEnabled(first));
}

// Whose job has ended, say
TEST_F(DialogTest, HasTheKeysWhenItsHostBringsTheWindowUnderItToTheFront)
{
    TestDialog dialog(&first);
    dialog.BeginModal();
    second.UI_Activate();
    EXPECT_EQ(GetActiveWindow(), second.GetPlatformWindow());
    first.UI_Activate();
    desk.Press(VK_ESCAPE);
    EXPECT_EQ(dialog.heard, Heard{"escape"});
    dialog.EndModal();
    EXPECT_EQ(GetActiveWindow(), first.GetPlatformWindow());
}

TEST_F(DialogTest, LeavesPeopleInAWindowThatTheyCanUse)
{
    first.UI_SetDisabled(true);
    boost::intrusive_ptr<TestDialog> const dialog(new TestDialog(&first));
    dialog->BeginModal();
    dialog->EndModal();
    desk.Run();
    EXPECT_FALSE(IsEnabled(first));
    EXPECT_EQ(GetActiveWindow(), second.GetPlatformWindow());
}

// Whose window has been closed, or rests for another dialog
TEST_F(DialogTest, LeadsPeopleOnToTheWindowWhereTheyWereBeforeTheOneThatTheyCameFrom)
{
    OwnedWindow palette(first);
    palette.UI_Show(true);
    for (bool const isClosed : {true, false}) {
        SCOPED_TRACE(isClosed);
        boost::intrusive_ptr<TestWindow> left(new TestWindow);
        left->UI_Show(true);
        first.UI_Activate();
        left->UI_Activate();
        TestDialog dialog(HWND{nullptr});
        dialog.BeginModal();
        TestDialog other(isClosed ? second.GetPlatformWindow() : left->GetPlatformWindow());
        other.BeginModal();
        dialog.UI_Activate();
        if (isClosed)
            left.reset();
        dialog.EndModal();
        EXPECT_EQ(GetActiveWindow(), other.GetPlatformWindow());
        other.EndModal();
        EXPECT_EQ(
            GetActiveWindow(), isClosed ? first.GetPlatformWindow() : left->GetPlatformWindow());
    }
}

// Such as the message of a job that has ended
TEST_F(DialogTest, MayOpenOverAnotherWindowThanPeopleLeftForAnotherProgram)
{
    auto const field = AddField(second, 0);
    field->UI_GainKeyboardFocus(kFocusMouse);
    desk.SwitchAway();
    TestDialog dialog(&first);
    dialog.BeginModal();
    desk.SwitchBack();
    EXPECT_EQ(GetActiveWindow(), dialog.GetPlatformWindow());
    dialog.EndModal();
    EXPECT_EQ(GetActiveWindow(), second.GetPlatformWindow());
    EXPECT_TRUE(field->UI_HasKeyboardFocus(true));
}

TEST_F(DialogTest, EndsBehindAnotherProgramWithoutAWord)
{
    auto const field = AddField(first, 0);
    auto const other = AddField(second, 0);
    for (bool const wentOn : {false, true}) {
        field->UI_GainKeyboardFocus(kFocusMouse);
        boost::intrusive_ptr<TestDialog> const dialog(new TestDialog(&first));
        dialog->BeginModal();
        if (wentOn)
            other->UI_GainKeyboardFocus(kFocusMouse);
        desk.SwitchAway();
        dialog->EndModal();
        desk.SwitchBack();
        EXPECT_TRUE((wentOn ? other : field)->UI_HasKeyboardFocus(true)) << wentOn;
    }
}

TEST_F(DialogTest, MayEndBeforeTheOneThatItOpened)
{
    auto const field = AddField(first, 0);
    field->UI_GainKeyboardFocus(kFocusMouse);
    boost::intrusive_ptr<TestDialog> const progress(new TestDialog(&first));
    progress->BeginModal();
    boost::intrusive_ptr<TestDialog> const question(new TestDialog(progress.get()));
    question->BeginModal();

    progress->EndModal();
    EXPECT_EQ(manager.GetModalWindow(), question.get());
    EXPECT_EQ(GetActiveWindow(), question->GetPlatformWindow());
    EXPECT_FALSE(IsEnabled(first)) << "the question is still open";
    second.UI_Activate();
    desk.Click({10, 10}); // on the first window
    EXPECT_EQ(GetActiveWindow(), question->GetPlatformWindow());

    question->EndModal();
    EXPECT_FALSE(manager.HasModalWindow());
    EXPECT_TRUE(IsEnabled(first));
    EXPECT_EQ(GetActiveWindow(), first.GetPlatformWindow());
    EXPECT_TRUE(field->UI_HasKeyboardFocus(true));
}

TEST_F(DialogTest, OwnersStayDisabledUntilTheLastOfTheirDialogsEnds)
{
    int order[] = {0, 1, 2};
    do {
        SCOPED_TRACE(testing::PrintToString(order));
        boost::intrusive_ptr<TestDialog> dialogs[3];
        for (auto& dialog : dialogs) {
            dialog = new TestDialog(&first);
            dialog->BeginModal();
        }
        for (int const i : order) {
            EXPECT_FALSE(IsEnabled(first));
            dialogs[i]->EndModal();
        }
        EXPECT_TRUE(IsEnabled(first));
    } while (std::next_permutation(std::begin(order), std::end(order)));
}

TEST_F(DialogTest, LeavesItsOwnerAsTheHostWantsItByThen)
{
    for (bool const before : {false, true}) {
        for (bool const meanwhile : {false, true}) {
            SCOPED_TRACE(testing::Message() << before << ", " << meanwhile);
            first.UI_SetEnabled(before);
            boost::intrusive_ptr<TestDialog> const dialog(new TestDialog(&first));
            dialog->BeginModal();
            first.UI_SetEnabled(meanwhile);
            EXPECT_FALSE(IsEnabled(first));
            boost::intrusive_ptr<TestDialog> const question(new TestDialog(dialog.get()));
            question->BeginModal();
            question->EndModal();
            dialog->EndModal();
            EXPECT_EQ(first.UI_IsEnabled(), meanwhile);
            EXPECT_EQ(IsEnabled(first), meanwhile);
        }
    }
}

TEST_F(DialogTest, AQuestionOverItLeavesTheOwnerThatTheHostHasEnabledMeanwhile)
{
    for (bool const endsFirst : {false, true}) {
        SCOPED_TRACE(endsFirst);
        first.UI_SetEnabled(false); // while it loads, say
        boost::intrusive_ptr<TestDialog> const progress(new TestDialog(&first));
        progress->BeginModal();
        first.UI_SetEnabled(true);
        EXPECT_FALSE(IsEnabled(first));
        boost::intrusive_ptr<TestDialog> const question(new TestDialog(&first));
        question->BeginModal();
        EXPECT_FALSE(IsEnabled(first));
        (endsFirst ? progress : question)->EndModal();
        EXPECT_FALSE(IsEnabled(first));
        (endsFirst ? question : progress)->EndModal();
        EXPECT_TRUE(IsEnabled(first));
    }
}

TEST_F(DialogTest, CanBeUsedAgainAfterAQuestionOverItThoughItIsOlderThanItsOpener)
{
    boost::intrusive_ptr<TestDialog> const older(new TestDialog(&first));
    boost::intrusive_ptr<TestDialog> const opener(new TestDialog(&first));
    opener->BeginModal();
    EXPECT_FALSE(IsEnabled(*older));
    older->BeginModal();
    EXPECT_TRUE(IsEnabled(*older));
    boost::intrusive_ptr<TestDialog> const question(new TestDialog(older.get()));
    question->BeginModal();
    EXPECT_FALSE(IsEnabled(*older));
    question->EndModal();
    EXPECT_TRUE(IsEnabled(*older));
    older->EndModal();
    EXPECT_FALSE(IsEnabled(first));
    opener->EndModal();
    EXPECT_TRUE(IsEnabled(first));
}

// Two documents are closed, say, and each asks what becomes of its changes.
TEST_F(DialogTest, HasGoneForPeopleAsSoonAsItIsClosedWhateverOpenedLater)
{
    TestDialog dialog(first.GetPlatformWindow());
    TestDialog later(second.GetPlatformWindow());
    desk.Later([&] { later.RunModal(); });
    desk.Later([&] {
        dialog.UI_Activate();
        desk.Press(VK_ESCAPE);
    });
    desk.Later([&] {
        EXPECT_FALSE(dialog.UI_IsShown());
        EXPECT_TRUE(IsEnabled(first));
        EXPECT_FALSE(IsEnabled(second));
        EXPECT_EQ(GetActiveWindow(), first.GetPlatformWindow());
        later.PostClose();
    });
    dialog.RunModal();
    EXPECT_EQ(GetActiveWindow(), first.GetPlatformWindow()) << "where people went on";
}

// That waits for it, though people may go on there.
TEST_F(DialogTest, StaysInFrontOfTheOneThatItCameOverWithoutAnOwner)
{
    boost::intrusive_ptr<TestDialog> below(new TestDialog(&first));
    boost::intrusive_ptr<TestDialog> const message(new TestDialog(HWND{nullptr}));
    auto const isInFront = [&] {
        PointT<Long32> const place = message->UI_GetGlobalStructureRect().GetCenter();
        HWND const found = WindowFromPoint({place.x, place.y});
        return GetParent(found) == message->GetPlatformWindow(); // its content
    };
    for (int const time : {1, 2}) {
        SCOPED_TRACE(time);
        below->BeginModal();
        message->BeginModal();
        below->UI_Activate();
        EXPECT_EQ(GetActiveWindow(), below->GetPlatformWindow());
        EXPECT_TRUE(isInFront());
        below->EndModal();
        EXPECT_EQ(GetActiveWindow(), first.GetPlatformWindow());
        EXPECT_TRUE(IsEnabled(first));
        EXPECT_TRUE(isInFront());
        if (time == 2)
            below.reset();
        EXPECT_TRUE(message->UI_IsShown());
        message->EndModal();
    }
}

// Threads may report several things at a time over one window.
TEST_F(DialogTest, PeopleComeToTheOneThatWaitsThoughOneThatRestsLiesOverIt)
{
    boost::intrusive_ptr<TestDialog> const below(new TestDialog(&first));
    boost::intrusive_ptr<TestDialog> const message(new TestDialog(HWND{nullptr}));
    boost::intrusive_ptr<TestDialog> const later(new TestDialog(&first));
    for (auto const& dialog : {below, message, later})
        dialog->BeginModal();
    message->UI_Activate(); // with the one below it
    message->EndModal();
    EXPECT_EQ(GetActiveWindow(), later->GetPlatformWindow());

    second.UI_Activate();
    SetWindowPos(below->GetPlatformWindow(), /*insertAfter=*/nullptr, 0, 0, 0, 0,
        SWP_NOMOVE | SWP_NOSIZE | SWP_NOACTIVATE);
    PointT<Long32> const place = below->UI_GetGlobalStructureRect().GetCenter();
    desk.Click({place.x, place.y});
    EXPECT_EQ(GetActiveWindow(), later->GetPlatformWindow());
    later->EndModal();
    below->EndModal();
}

// Such as one that thanks people before it goes, and over whose owner they may work meanwhile
TEST_F(DialogTest, ASubclassBeginsAndEndsInItsOwnWay)
{
    struct Assistant : TestDialog {
        using TestDialog::TestDialog;
        void BeginModal() override { UI_Show(true); }
        void EndModal() override
        {
            heard.push_back(UI_IsShown() ? "ends" : "ends hidden");
            TestDialog::EndModal();
        }
    };
    Assistant dialog(first.GetPlatformWindow());
    desk.Later([&] {
        EXPECT_TRUE(IsEnabled(first));
        dialog.PostClose();
    });
    dialog.RunModal();
    EXPECT_EQ(dialog.heard, Heard{"ends"});
}

TEST_F(DialogTest, IsOverAtOnceWhenItWasClosedBeforeItOpened)
{
    TestDialog dialog(first.GetPlatformWindow());
    dialog.PostClose();
    bool waited = false;
    desk.Later([&] {
        waited = true;
        dialog.PostClose(); // for else it would never return
    });
    dialog.RunModal();
    EXPECT_FALSE(waited);
    desk.Run();
}

TEST_F(DialogTest, EndingTheModalStateEndsItsLoop)
{
    TestDialog dialog(first.GetPlatformWindow());
    desk.Later([&] { dialog.EndModal(); });
    desk.Later([&] { dialog.PostClose(); }); // for else it would never return
    dialog.RunModal();
    EXPECT_FALSE(dialog.IsClosed());
}

TEST_F(DialogTest, IsOverWhenItsHostHidesIt)
{
    TestDialog dialog(first.GetPlatformWindow());
    auto const show = [&](int command) {
        desk.Later([=] { ShowWindow(first.GetPlatformWindow(), command); });
    };
    show(SW_SHOWMINIMIZED); // which hides the dialog for a while
    show(SW_RESTORE);
    desk.Later([&] {
        EXPECT_TRUE(dialog.UI_IsShown());
        EXPECT_EQ(manager.GetModalWindow(), &dialog);
        dialog.UI_Show(false);
    });
    desk.Later([&] { dialog.PostClose(); }); // for else it would never return
    dialog.RunModal();
    EXPECT_FALSE(dialog.IsClosed());
    EXPECT_TRUE(IsEnabled(first));
}

// It is closed while people are busy in a loop that began within its own.
TEST_F(DialogTest, IsOverAsSoonAsTheLoopWithinItIs)
{
    using Part = std::function<void(TestDialog & outer, TestDialog & inner)>;
    struct {
        char const* name;
        Part begin, end;
    } const cases[] = {
        {"another dialog", [](auto&, auto& inner) { inner.RunModal(); },
            [](auto&, auto& inner) { inner.PostClose(); }},
        {"a drag of its frame",
            [&](auto& outer, auto&) {
                auto const frame = outer.UI_GetGlobalStructureRect();
                desk.MoveTo({frame.GetCenter().x, frame.Top() + 15});
                desk.Hold(VK_LBUTTON);
            },
            [&](auto&, auto&) { desk.Release(VK_LBUTTON); }},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        TestDialog outer(first.GetPlatformWindow());
        TestDialog inner(&outer);
        bool isLater = false;
        desk.Later([&] {
            desk.Later([&] { outer.PostClose(); });
            desk.Later([&] { c.end(outer, inner); });
            desk.Later([&] {
                isLater = true;
                PostMessageW(nullptr, WM_NULL, 0, 0);
            });
            c.begin(outer, inner);
        });
        outer.RunModal();
        EXPECT_FALSE(isLater);
        for (MSG message; !isLater && GetMessageW(&message, nullptr, 0, 0);)
            DispatchMessageW(&message);
    }
}

TEST_F(DialogTest, QuittingEndsEveryLoop)
{
    TestDialog outer(first.GetPlatformWindow());
    TestDialog inner(&outer);
    desk.Later([&] {
        desk.Later([] { PostQuitMessage(7); });
        inner.RunModal();
    });
    outer.RunModal();
    EXPECT_FALSE(outer.IsClosed());

    TestDialog hosted(first.GetPlatformWindow());
    hosted.BeginModal();
    while (!hosted.IsClosed())
        hosted.ModalDuring();
    hosted.EndModal();
    EXPECT_TRUE(IsEnabled(first));

    MSG message = {};
    ASSERT_FALSE(GetMessageW(&message, nullptr, 0, 0));
    EXPECT_EQ(message.wParam, 7u);
}

TEST_F(DialogTest, AnErrorInTheLoopGivesTheOwnerBack)
{
    class FailingDialog : public TestDialog {
    public:
        using TestDialog::TestDialog;
        void ModalLoop() override { throw std::runtime_error("loop"); }
    };
    FailingDialog dialog(first.GetPlatformWindow());
    EXPECT_THROW(dialog.RunModal(), std::runtime_error);
    EXPECT_TRUE(IsEnabled(first));
    EXPECT_FALSE(manager.HasModalWindow());
    {
        TestDialog abandoned(first.GetPlatformWindow());
        abandoned.BeginModal();
        EXPECT_FALSE(IsEnabled(first));
    }
    EXPECT_TRUE(IsEnabled(first));
}

TEST_F(DialogTest, IsClosedFromTheStartWithoutAWindow)
{
    HWND const owner = second.GetPlatformWindow();
    DestroyWindow(owner);
    TestDialog dialog(owner);
    ASSERT_EQ(dialog.GetPlatformWindow(), nullptr);
    dialog.RunModal();
    EXPECT_EQ(dialog.GetViewContainer(), nullptr);
    EXPECT_FALSE(manager.HasModalWindow());
}

TEST_F(DialogTest, AHostsLoopGetsAThousandMessagesAtATime)
{
    TestDialog dialog(first.GetPlatformWindow());
    dialog.BeginModal();
    desk.Run();
    for (int i = 0; i < 1500; ++i)
        PostMessageW(first.GetPlatformWindow(), WM_NULL, 0, 0);
    dialog.ModalDuring();
    int left = 0;
    for (MSG message; PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE);)
        ++left;
    EXPECT_EQ(left, 500);
    dialog.EndModal();
}

TEST_F(DialogTest, SizesAreThoseOfTheContent)
{
    manager.SetScaleMatrix({{0, 0}, {2, 2}});
    TestDialog dialog(first.GetPlatformWindow(), /*resizable=*/true);
    dialog.SetContentSize({150, 80});
    EXPECT_EQ(dialog.UI_GetLocalRect(false).GetSize(), PointT<Long32>(300, 160));
    manager.SetScaleMatrix({{0, 0}, {3, 3}}); // people choose it in this very dialog
    EXPECT_EQ(dialog.UI_GetLocalRect(false).GetSize(), PointT<Long32>(450, 240));
    manager.SetScaleMatrix({{0, 0}, {2, 2}});
    EXPECT_EQ(dialog.GetViewContainer()->UI_GetLocalRect(false), dialog.UI_GetLocalRect(false));
    SetWindowPos(dialog.GetPlatformWindow(), nullptr, 0, 0, 500, 400, SWP_NOMOVE); // as people do
    EXPECT_EQ(dialog.GetViewContainer()->UI_GetLocalRect(false), dialog.UI_GetLocalRect(false));

    dialog.SetMinimumSize({100, 90});
    dialog.SetMaximumSize({100, 200});
    EXPECT_EQ(dialog.GetMinimumSize(), PointT<float>(100, 90));
    EXPECT_EQ(dialog.GetMaximumSize(), PointT<float>(100, 200));
    MINMAXINFO limits = {};
    SendMessageW(dialog.GetPlatformWindow(), WM_GETMINMAXINFO, 0, LPARAM(&limits));
    PointT<Long32> const frame = dialog.UI_GetWindowChromeSize();
    EXPECT_EQ(limits.ptMinTrackSize.y, 2 * 90 + frame.y);
    EXPECT_EQ(limits.ptMaxTrackSize.x, 2 * 100 + frame.x);
}

// Such as one of a single size
TEST_F(DialogTest, ItsLimitsLeaveRoomForItsContentAtEachScale)
{
    TestDialog dialog(first.GetPlatformWindow(), /*resizable=*/true);
    dialog.SetContentSize({150, 80});
    dialog.SetMinimumSize({150, 80});
    dialog.SetMaximumSize({150, 80});
    for (float const scale : {1.5f, 2.f, 1.f}) {
        manager.SetScaleMatrix({{0, 0}, {scale, scale}});
        dialog.Center();
        EXPECT_EQ(dialog.UI_GetLocalRectF(false).GetSize(), PointT<float>(150 * scale, 80 * scale));
    }
}

TEST_F(DialogTest, FixedSidesCannotBeDragged)
{
    TestDialog dialog(first.GetPlatformWindow(), /*resizable=*/true);
    dialog.UI_Show(true);
    RectT<Long32> const rect = dialog.UI_GetGlobalStructureRect();
    auto const hit = [&](Long32 x, Long32 y) {
        return SendMessageW(dialog.GetPlatformWindow(), WM_NCHITTEST, 0, MAKELPARAM(x, y));
    };
    struct {
        char const* name;
        PointT<float> minimum, maximum;
        LRESULT right, bottom, corner;
    } const cases[] = {
        {"free", {10, 10}, {900, 900}, HTRIGHT, HTBOTTOM, HTBOTTOMRIGHT},
        {"fixed width", {120, 10}, {120, 900}, HTBORDER, HTBOTTOM, HTBOTTOM},
        {"fixed height", {10, 80}, {900, 80}, HTRIGHT, HTBORDER, HTRIGHT},
        {"fixed", {120, 80}, {120, 80}, HTBORDER, HTBORDER, HTBORDER},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        dialog.SetMinimumSize(c.minimum);
        dialog.SetMaximumSize(c.maximum);
        EXPECT_EQ(hit(rect.Right() - 1, rect.GetCenter().y), c.right);
        EXPECT_EQ(hit(rect.GetCenter().x, rect.Bottom() - 1), c.bottom);
        EXPECT_EQ(hit(rect.Right() - 1, rect.Bottom() - 1), c.corner);
    }
}

TEST_F(DialogTest, StandsInTheMiddle)
{
    desk.SetScreens({{{0, 0, 1000, 800}, {0, 0, 1000, 800}, true, L""},
        {{1000, 0, 2000, 800}, {1000, 0, 2000, 800}, false, L""}});
    struct {
        char const* name;
        RectT<Long32> owner;
        PointT<Long32> center;
        Long32 height = 100;
    } const cases[] = {
        {"over its owner", {100, 100, 400, 300}, {300, 250}},
        {"on the screen that it fills", {100, 100, 400, 300}, {500, 400}, 800},
        {"on one screen under an owner on two", {800, 100, 400, 300}, {500, 400}},
        {"on the first screen without an owner", {}, {500, 400}},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        first.UI_SetGlobalStructureRect(c.owner);
        TestDialog dialog(c.owner.IsEmpty() ? nullptr : first.GetPlatformWindow());
        dialog.UI_SetGlobalStructureRect({0, 0, 150, c.height});
        dialog.Center();
        PointT<Long32> const off = dialog.UI_GetGlobalStructureRect().GetCenter() - c.center;
        EXPECT_TRUE(std::abs(off.x) <= 1 && std::abs(off.y) <= 1) << off.x << ", " << off.y;
    }
}

TEST_F(DialogTest, ItsFrameFollowsTheArgumentsAndSettings)
{
    struct {
        char const* name;
        bool resizable, frameless;
        ULong32 flags, wanted, style, exStyle;
    } const cases[] = {
        {"usual", false, false, 0, 0, 0x86C80080, 0x10100},
        {"resizable", true, false, 2, 0, 0x86CC0080, 0x10101},
        {"frameless", true, true, 0, 0, 0x84000000, 0x10000},
        {"wanted, with a font that there is not", false, false, 0, 0x80C000C0, 0x80C00080, 0x10100},
        {"tool window", true, false, 4, 0, 0x80CC0000, 0x80},
        {"popup", false, false, 8, 0, 0x86000000, 0x8010008},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        TestDialog const dialog(
            first.GetPlatformWindow(), c.resizable, false, c.flags, c.frameless, c.wanted);
        HWND const window = dialog.GetPlatformWindow();
        EXPECT_EQ(ULong32(GetWindowLongW(window, GWL_STYLE)), c.style);
        EXPECT_EQ(ULong32(GetWindowLongW(window, GWL_EXSTYLE)) & ~0x40000000u, c.exStyle);
    }

    manager.GetCustomSettingsManager()->SetCustomSetting(SHOW_CLOSEBOX_ON_MODAL_DIALOGS, false);
    manager.GetCustomSettingsManager()->SetCustomSetting(SHOW_MAXIMIZEBOX_ON_MODAL_DIALOGS, true);
    TestDialog const dialog(first.GetPlatformWindow(), /*resizable=*/true);
    EXPECT_EQ(ULong32(GetWindowLongW(dialog.GetPlatformWindow(), GWL_STYLE)), 0x86C50080);
}

TEST_F(DialogTest, PaintsTheBackgroundThatItsContentLeaves)
{
    class PaintingDialog : public TestDialog {
    public:
        using TestDialog::TestDialog;
        bool UI_SupportsDrawbot() const override { return true; }
    };
    PaintingDialog dialog(nullptr, false, false, 0, /*frameless=*/true);
    dialog.GetViewContainer()->UI_Show(false);
    dialog.UI_Show(true);
    desk.Run();
    RECT const part = {0, 0, 50, 50};
    InvalidateRect(dialog.GetPlatformWindow(), &part, TRUE);
    EXPECT_EQ(
        desk.GetScreenshot(dialog.GetPlatformWindow()).At(10, 10), ToPixel(GetColor(kColorWindow)));
}

TEST_F(DialogTest, FillsWhatItGains)
{
    TestDialog dialog(nullptr, /*resizable=*/true);
    dialog.UI_Show(true);
    desk.Run();
    SetWindowPos(dialog.GetPlatformWindow(), nullptr, 0, 0, 400, 300, SWP_NOZORDER);
    auto const picture = desk.GetScreenshot(dialog.GetPlatformWindow());
    std::uint32_t const background = ToPixel(GetColor(kColorWindow));
    for (int y = 30; y < 292; ++y)
        ASSERT_EQ(picture.At(391, y), background) << y;
    for (int x = 8; x < 392; ++x)
        ASSERT_EQ(picture.At(x, 291), background) << x;
}

TEST_F(DialogTest, BelongsToTheWindowAroundItsParentNode)
{
    auto const field = AddField(first, 0);
    EXPECT_EQ(TestDialog(field.get()).GetDialogParent(), &first);
    EXPECT_EQ(TestDialog(&first).GetDialogParent(), &first);
}

} // namespace zylui::ui
