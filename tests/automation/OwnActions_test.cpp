// What hosts send, play and derive by themselves

#include "support/ControlTest.h"
#include "support/TemporaryFolder.h"
#include "zylcore/objects/ScAtEnd.h"
#include "zylui/automation/ActionListener.h"
#include "zylui/automation/ActionPlayer.h"
#include "zylui/automation/ActionRecorder.h"
#include "zylui/automation/ActionSerializer.h"
#include "zylui/automation/MenuAction.h"
#include "zylui/automation/MouseAction.h"
#include "zylui/controls/OS_Menu_WIN.h"
#include "zylui/ui/GestureEvent.h"
#include "zylui/ui/UI_SubWindowView.h"

namespace zylui::automateui {

using boost::intrusive_ptr;
using ::testing::ElementsAre;
using ui::KeyboardEvent;
using ui::PointerEvent;
using ui::UI_Node;

namespace {

// Hears where buttons go down and up
class Surface : public ui::UI_SubView {
public:
    bool UI_DoMouseEvent(UI_Node*, ui::MouseEvent const& event) override
    {
        if (event.IsAction(PointerEvent::kActionDown) || event.IsAction(PointerEvent::kActionUp))
            places.push_back(event.GetPosition().x);
        return true;
    }
    std::vector<float> places;
};

class CountedAction : public Action {
public:
    bool Play() override { return ++plays > 0; }
    bool Serialize(PropList&) const override { return false; }
    bool Deserialize(PropList const&) override { return false; }
    int plays = 0;
};

class OwnActionsTest : public controls::ControlTest {
protected:
    OwnActionsTest() { window.UI_SetNodeID("Main"); }
    ~OwnActionsTest() override
    {
        ActionRecorder::GetInstance().ShutDown();
        ActionPlayer::GetInstance().ShutDown();
    }

    static intrusive_ptr<MouseAction> Make(MouseAction::ActionType type, PointT<float> const& place)
    {
        intrusive_ptr<MouseAction> const action(new MouseAction);
        action->SetActionType(type);
        action->SetButton(MouseAction::kLeftButton);
        action->SetNumClicks(1);
        action->SetLocation(place);
        return action;
    }

    // The types of the actions, each with its second
    template <class Kind> std::vector<std::pair<int, long>> Record(std::function<void()> const& use)
    {
        TemporaryFolder const folder;
        UTF16String const script = folder / L"script.xml";
        ActionRecorder::GetInstance().StartRecording(script);
        use();
        ActionRecorder::GetInstance().EndRecording(/*discard=*/false);
        ActionSerializer::Actions actions;
        EXPECT_TRUE(ActionSerializer().Deserialize(script, actions));
        std::vector<std::pair<int, long>> found;
        for (auto const& action : actions)
            found.emplace_back(dynamic_cast<Kind const&>(*action).GetActionType(),
                std::lround(action->GetTimestamp()));
        return found;
    }

    intrusive_ptr<Surface> surface = Show(new Surface, {20, 20, 300, 50});
};

} // namespace

// Such as from a pen or a keyboard on the screen, which the system knows nothing of
TEST_F(OwnActionsTest, WhatAHostSendsIsRecordedAsIfPeopleDidIt)
{
    auto const drag = Record<MouseAction>([&] {
        ActionRecorder::SetRecordingAllMouseMovements(true);
        for (auto const& [action, x] :
            {std::pair(PointerEvent::kActionDown, 10.f), std::pair(PointerEvent::kActionMove, 50.f),
                std::pair(PointerEvent::kActionUp, 90.f)}) {
            desk.Advance(1000);
            surface->UI_DispatchPointerEvent(
                ui::MouseEvent(action, ui::kLeftButton, 1, {x, 10}, Flags<unsigned char>(), {},
                    {0, 0}, PointerEvent::kSubTypePen),
                /*skipNativeChildren=*/true);
        }
        ActionRecorder::SetRecordingAllMouseMovements(false);
    });
    EXPECT_THAT(drag,
        ElementsAre(std::pair(MouseAction::kMouseDown, 1), std::pair(MouseAction::kMouseMove, 2),
            std::pair(MouseAction::kMouseUp, 3)));

    auto const keys = Record<KeyboardAction>([&] {
        auto const record = [&](KeyboardEvent const& event) {
            ActionRecorder::GetInstance().RecordKeyboardEvent(content, event);
        };
        Flags<unsigned char> const shift(ui::kModKeyShift);
        desk.Advance(1000);
        record({KeyboardEvent::kActionKeyDown, L'\0', 'A', shift, /*repeat=*/false, {}});
        record({{L'A'}, shift, /*repeat=*/false, {}}); // typed with the key
        record({KeyboardEvent::kActionKeyUp, L'\0', 'A', shift, /*repeat=*/false, {}});
        desk.Advance(1000);
        record({KeyboardEvent::kActionKeyDown, L'\0', 'B', {}, /*repeat=*/false, {}});
    });
    EXPECT_THAT(keys,
        ElementsAre(std::pair(KeyboardAction::kKeyDown, 1), // Shift
            std::pair(KeyboardAction::kKeyStroke, 1), std::pair(KeyboardAction::kKeyUp, 1),
            std::pair(KeyboardAction::kKeyDown, 2)));
}

// Each by itself, without the player
TEST_F(OwnActionsTest, ADragLeadsOutOfWhatIsDragged)
{
    auto const thumb = Add(*surface, {10, 0, 10, 10});
    for (auto const& action :
        {Make(MouseAction::kMouseDown, {5, 5}), Make(MouseAction::kMouseMove, {105, 5}),
            Make(MouseAction::kMouseUp, {155, 5}), Make(MouseAction::kMouseClick, {5, 5})}) {
        EXPECT_TRUE(action->PlayAgainstNode(thumb));
        desk.Run();
    }
    EXPECT_THAT(surface->places, ElementsAre(15, 165, 15, 15));
}

// Such as a film, or a control of the system
TEST_F(OwnActionsTest, AClickReachesANativeWindowOfTheHost)
{
    static int presses;
    presses = 0;
    WNDCLASSW kind{};
    kind.lpszClassName = L"HostsOwnWindow";
    kind.lpfnWndProc = [](HWND native, UINT message, WPARAM wParam, LPARAM lParam) -> LRESULT {
        presses += message == WM_LBUTTONDOWN;
        return DefWindowProcW(native, message, wParam, lParam);
    };
    RegisterClassW(&kind);
    auto const film = Show(new ui::UI_SubWindowView, {10, 10, 100, 100});
    CreateWindowExW(0, kind.lpszClassName, L"", WS_CHILD | WS_VISIBLE, 0, 0, 100, 100,
        film->GetPlatformWindow(), nullptr, nullptr, nullptr);
    EXPECT_TRUE(Make(MouseAction::kMouseClick, {20, 20})->PlayAgainstNode(film));
    desk.Run();
    EXPECT_EQ(presses, 1);
}

// It lies in a window of the program around, which has no node.
TEST_F(OwnActionsTest, AWayLeadsToThePanelOfAPlugIn)
{
    HWND const around = CreateWindowExW(0, L"EDIT", L"", WS_POPUP | WS_VISIBLE, 500, 0, 400, 300,
        nullptr, nullptr, nullptr, nullptr);
    ui::OS_Window panel;
    panel.SetNeverDelete();
    panel.UI_SetNodeID("Plug-in");
    panel.UI_CreateWindow(L"", around, {0, 0, 400, 200}, WS_CHILD | WS_VISIBLE, 0);
    panel.ChildPushBack(surface);
    EXPECT_EQ(ParentToChildIdContainer(surface, nullptr).GetNode(), surface);
    panel.DeleteChildren();
    DestroyWindow(around);
}

// Of two tracks alike, the one that people used has become smaller.
TEST_F(OwnActionsTest, AWayStaysInItsPanel)
{
    auto const add = [](ui::UI_Container& parent, char const* id, RectT<float> const& frame) {
        auto const view = Add(parent, frame);
        view->UI_SetNodeID(id);
        return view;
    };
    auto const addTrack = [&](float top) {
        auto const track = add(*content, "Track", {0, top, 200, 40});
        for (float const left : {0.f, 100.f}) {
            auto const group = add(*track, "Group", {left, 0, 100, 40});
            add(*group, "Button", {0, 0, 40, 40});
            add(*group, "Button", {50, 0, 40, 40});
        }
        return track;
    };
    auto const track = addTrack(0);
    addTrack(50);
    ParentToChildIdContainer const way(track->ChildGet(1)->ChildGet(1), nullptr);
    track->ChildRemove(track->ChildGet(1));
    auto const group = track->ChildGet(0);
    group->ChildRemove(group->ChildGet(1));
    EXPECT_EQ(way.GetNode(), group->ChildGet(0));
}

// A menu that marks letters gives its texts with the marks.
TEST_F(OwnActionsTest, AMenuHasTheItemsWhoseTextsItGives)
{
    auto const menu = utility::CreateOSMenu();
    utility::ScAllowAccelerators::Allow(menu, true);
    auto const edit = utility::CreateOSMenu();
    edit->AppendItem(L"Cut", 5, nullptr);
    menu->AppendItem(L"&Edit", 4, edit);
    MultiMenuItemId cut;
    ASSERT_TRUE(GetMultiMenuItemIdForCommand(cut, *menu, 5));
    for (auto const& item : {cut, MultiMenuItemId({new MenuItemStringId(menu->GetItemText(0))})}) {
        MenuAction::KeyStrokes keys;
        EXPECT_TRUE(MenuAction::Exists(*menu, item));
        EXPECT_TRUE(MenuAction::GetKeyStrokesToPickMenuItem(*menu, item, keys, false));
    }
    UTF16String text;
    EXPECT_TRUE(MenuAction::GetString(*menu, MultiMenuItemId({new MenuItemCommandId(4)}), text));
    EXPECT_EQ(text, menu->GetItemText(0));
}

// Shows people how far a script is, and waits where they say so
TEST_F(OwnActionsTest, AHostHasAPlayerOfItsOwn)
{
    struct OwnPlayer : ActionPlayer {
        using ActionPlayer::GetNextActionWaitTime;
        using ActionPlayer::PlayNextAction;
        using ActionPlayer::RemoveTriggerForNextAction;
    };
    int changes = 0;
    auto const changed = boost::make_shared<boost::function<void()>>([&] { ++changes; });
    zylcore::utility::ScAtEnd const forget([&] { changed->clear(); });
    ActionPlayer::NotifyWhenChanged(changed);

    intrusive_ptr<CountedAction> const action(new CountedAction);
    action->SetTimestamp(60);
    {
        OwnPlayer player;
        player.AppendActions({action, action});
        player.StartPlaying();
        desk.Advance(20'000);
        EXPECT_NEAR(player.GetNextActionWaitTime(), 40, 0.1);
        player.RemoveTriggerForNextAction();
        desk.Advance(60'000);
        EXPECT_EQ(action->plays, 0);
        player.PlayNextAction();
        EXPECT_EQ(action->plays, 1);
        player.PlayNextAction();
        EXPECT_EQ(action->plays, 2);
        EXPECT_FALSE(ActionPlayer::IsPlaying());
        EXPECT_EQ(changes, 2);
        player.AppendActions({action});
        player.StartPlaying();
    }
    EXPECT_FALSE(ActionPlayer::IsPlaying()); // nobody does
    EXPECT_EQ(changes, 4);
}

TEST_F(OwnActionsTest, AListenerOfAHostLeavesTheOtherAlone)
{
    static int gestures;
    gestures = 0;
    auto const count = [](intrusive_ptr<UI_Node>, UserActionType, OpaqueMenu*) { ++gestures; };
    auto const gesture = ui::GestureEvent::CreateMagnifyGestureEvent(PointerEvent::kActionMagnify,
        {5, 6}, Flags<unsigned char>(), {}, PointerEvent::kSubTypeMouse, 2);
    ActionListener::GetInstance().StartListening(count);
    struct OwnListener : ActionListener {
    } own;
    own.StartListening(count);
    own.ListenGestureAction(surface, *gesture);
    EXPECT_EQ(gestures, 1);
    own.StopListening();
    surface->UI_DispatchPointerEvent(*gesture, true);
    EXPECT_EQ(gestures, 2);
    ActionListener::GetInstance().StopListening();
}

} // namespace zylui::automateui
