#include "support/ControlTest.h"
#include "support/DropArea.h"
#include "support/TemporaryFolder.h"
#include "support/TraceRecorder.h"
#include "zylcore/files/Paths.h"
#include "zylcore/proplist/Utils.h"
#include "zylui/automation/ActionListener.h"
#include "zylui/automation/ActionPlayer.h"
#include "zylui/automation/ActionRecorder.h"
#include "zylui/automation/ActionSerializer.h"
#include "zylui/automation/MenuAction.h"
#include "zylui/automation/MouseAction.h"
#include "zylui/containers/UI_ScrollView.h"
#include "zylui/containers/UI_TabContainer.h"
#include "zylui/containers/UI_TabView.h"
#include "zylui/controls/OS_Menu_WIN.h"
#include "zylui/controls/UI_Checkbox.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/dialogs/OS_FileOpenDialog.h"
#include "zylui/dialogs/SimpleBoxes.h"
#include "zylui/entry/UI_TextEdit.h"
#include "zylui/lists/UI_ListBox.h"
#include "zylui/popups/IconFlyoutMenuChangedMessage.h"
#include "zylui/popups/TextFlyoutMenuItem.h"
#include "zylui/popups/UI_IconFlyoutMenu.h"
#include "zylui/popups/UI_Popup.h"
#include "zylui/sliders/UI_Slider.h"
#include "zylui/ui/GestureEvent.h"
#include "zylui/ui/KeyState.h"
#include "zylui/ui/NativeMenus.h"
#include "zylui/ui/OS_Dialog.h"
#include "zylui/ui/OS_SendData.h"
#include "zylui/ui/UI_DragDropHandler.h"

#include <random>

namespace zylui::automateui {

using boost::intrusive_ptr;
using controls::UI_Checkbox;
using controls::UI_Slider;
using controls::UI_TextButton;
using controls::UI_TextEdit;
using ::testing::ElementsAre;
using ui::UI_Node;

namespace {

class HeardAction : public Action {
public:
    HeardAction(double time, std::function<void()> play)
        : mPlay(std::move(play))
    {
        SetTimestamp(time);
    }

    bool Play() override
    {
        mPlay();
        return true;
    }
    bool Serialize(PropList&) const override { return false; }
    bool Deserialize(PropList const&) override { return false; }

private:
    std::function<void()> mPlay;
};

class AutomationTest : public controls::ControlTest {
protected:
    AutomationTest() { window.UI_SetNodeID("Main"); }
    ~AutomationTest() override
    {
        ActionRecorder::GetInstance().ShutDown();
        ActionPlayer::GetInstance().ShutDown();
    }

    template <class Control>
    intrusive_ptr<Control> Add(Control* control, char const* id, RectT<float> const& frame)
    {
        control->UI_SetNodeID(id);
        return Show(control, frame);
    }

    void Record(std::function<void()> const& use)
    {
        ActionRecorder::GetInstance().StartRecording(script);
        use();
        ActionRecorder::GetInstance().EndRecording(/*discard=*/false);
    }

    void Play() { Play(script); }
    void Play(UTF16String const& path)
    {
        ActionPlayer& player = ActionPlayer::GetInstance();
        player.LoadActionsFromFile(path);
        player.AppendActions({new HeardAction(1, [this] { CloseWhatIsOpen(); })});
        player.StartPlaying();
        desk.Advance(20'000);
        EXPECT_FALSE(ActionPlayer::IsPlaying());
    }

    // Or the test would never end
    void CloseWhatIsOpen()
    {
        auto* const dialog = dynamic_cast<ui::OS_Dialog*>(manager.GetModalWindow());
        if (dialog)
            dialog->PostClose();
        if (dialog || EndMenu())
            ADD_FAILURE() << "Something was still open.";
    }

    // The script in words
    std::string Read()
    {
        ActionSerializer::Actions actions;
        EXPECT_TRUE(ActionSerializer().Deserialize(script, actions));
        std::string text;
        for (auto const& action : actions) {
            auto const way = action->GetNodeIdentifier();
            auto const& steps = way.GetIdentifiers();
            if (auto const* const mouse = dynamic_cast<MouseAction const*>(action.get()))
                text += "mouse " + std::to_string(mouse->GetActionType()) + " x"
                    + std::to_string(mouse->GetNumClicks());
            else if (auto const* const key = dynamic_cast<KeyboardAction const*>(action.get()))
                text += "key " + std::to_string(key->GetActionType()) + " "
                    + std::to_string(key->GetKeyboardCode());
            else
                text += "menu";
            text += steps.empty() ? "\n" : " on " + steps.back().GetID() + "\n";
        }
        return text;
    }

    // A copy of the script in which somebody wrote something else
    UTF16String Change(std::string const& text, std::string const& changed)
    {
        zylcore::proplist::PropList list;
        zylcore::proplist::utils::LoadPropList(script, list);
        UTF8String xml;
        zylcore::proplist::utils::WritePropList(xml, list);
        auto const place = xml.find(text);
        EXPECT_NE(place, UTF8String::npos) << text;
        xml.replace(place, text.size(), changed);
        UTF16String const path = folder / L"changed script.xml";
        zylcore::filesupport::ReplaceFile(path, xml);
        return path;
    }

    TemporaryFolder folder;
    UTF16String script = folder / L"script.xml";
};

// A window with a menu bar
class MenuHost : public ui::OS_Window {
public:
    explicit MenuHost(intrusive_ptr<utility::OS_Menu> const& bar)
    {
        UI_CreateWindow(L"Host", nullptr, {50, 50, 600, 300}, WS_OVERLAPPEDWINDOW, 0);
        SetMenu(GetPlatformWindow(), utility::GetPlatformMenu(*bar));
        UI_Show(true);
        UI_Activate();
    }

    void UI_HandleOSEvent(ui::OS_Event* event) override
    {
        if (event->GetMsg() == WM_COMMAND)
            commands.push_back(LOWORD(event->GetWParam()));
        if (event->GetMsg() == WM_COMMAND && answer)
            return answer(commands.back());
        OS_Window::UI_HandleOSEvent(event);
    }

    std::vector<int> commands;
    std::function<void(int command)> answer; // in place of the window's own
};

} // namespace

TEST_F(AutomationTest, WhatPeopleDidHappensAgain)
{
    auto const box = Add(new UI_Checkbox, "Box", {10, 10, 100, 20});
    auto const field = Add(new UI_TextEdit, "Field", {10, 40, 100, 20});
    auto const slider =
        Add(new UI_Slider(controls::kSliderPointsDown, true), "Slider", {10, 70, 200, 20});
    box->SetValue(controls::kCheckboxOff);
    slider->SetExtent({0, 100});
    slider->SetValue(10);
    auto const getState = [&] {
        return std::tuple(box->GetValue(), field->GetValue(), slider->GetValue());
    };
    auto const before = getState();

    Record([&] {
        Click(*box);
        desk.Advance(700);
        Click(*field);
        desk.Type(L"Take 7");
        desk.Advance(700);
        desk.Drag(OnScreen(*slider, {10, 10}), OnScreen(*slider, {120, 10}));
        desk.Press(VK_TAB);
    });
    auto const after = getState();
    EXPECT_EQ(std::get<1>(after), L"Take 7");
    EXPECT_NE(std::get<2>(after), std::get<2>(before));

    box->SetValue(std::get<0>(before));
    field->SetValue(std::get<1>(before));
    slider->SetValue(std::get<2>(before));
    Play();
    EXPECT_EQ(getState(), after) << Read();
}

TEST_F(AutomationTest, QuickInputIsFoldedIntoOne)
{
    auto const button = Add(new UI_TextButton, "Button", {10, 10, 100, 20});
    Record([&] {
        MoveTo(*button, {20, 10});
        for (int click = 0; click < 3; ++click) {
            desk.Hold(VK_LBUTTON);
            desk.Release(VK_LBUTTON);
            desk.Advance(300);
        }
        desk.Advance(300);
        desk.Hold(VK_LBUTTON);
        desk.Advance(300); // by then it may repeat
        desk.Release(VK_LBUTTON);
        desk.Press('A');
        desk.Hold('B');
        desk.Advance(600);
        desk.Release('B');
    });
    EXPECT_EQ(Read(),
        "mouse 5 x3 on Button\nmouse 1 x0 on Button\nmouse 2 x0 on Button\n"
        "key 4 65 on Main\nkey 1 66 on Main\nkey 2 66 on Main\n");
}

// Keeps the count of each press: 2 for the second one of a double click.
class PressCounter : public ui::UI_SubView {
public:
    bool UI_DoMouseEvent(UI_Node*, ui::MouseEvent const& event) override
    {
        if (event.IsAction(ui::PointerEvent::kActionDown))
            counts.push_back(event.GetClickCount());
        return true;
    }
    std::vector<int> counts;
};

TEST_F(AutomationTest, WhatWasADoubleClickIsOneAgain)
{
    struct {
        char const* name;
        int held, pause, heldAgain; // milliseconds
        std::vector<int> counts;
    } const cases[] = {
        {"quick", 50, 150, 50, {1, 2}},
        {"with a slow second press", 50, 400, 200, {1, 2}},
        {"too slow for one", 200, 350, 50, {1, 1}},
        {"a click, and then a long press", 200, 350, 400, {1, 1}},
    };
    auto const counter = Add(new PressCounter, "Counter", {10, 10, 100, 20});
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        Record([&] {
            MoveTo(*counter, {50, 10});
            for (int const held : {c.held, c.heldAgain}) {
                desk.Hold(VK_LBUTTON);
                desk.Advance(held);
                desk.Release(VK_LBUTTON);
                desk.Advance(c.pause);
            }
        });
        EXPECT_EQ(std::exchange(counter->counts, {}), c.counts);
        desk.Advance(2000);
        Play();
        EXPECT_EQ(std::exchange(counter->counts, {}), c.counts) << Read();
    }
}

// Such as Ctrl, pressed in another program or before the recording began
TEST_F(AutomationTest, KeysThatWereHeldBeforeAreHeldAgain)
{
    auto const field = Add(new UI_TextEdit, "Field", {10, 10, 200, 20});
    field->SetValue(L"Take");
    Click(*field);
    desk.Hold(VK_CONTROL);
    Record([&] {
        desk.Press('A');
        desk.Release(VK_CONTROL);
        desk.Type(L"7");
    });
    EXPECT_EQ(field->GetValue(), L"7");
    field->SetValue(L"Take");
    Play();
    EXPECT_EQ(field->GetValue(), L"7") << Read();
}

TEST_F(AutomationTest, TheKeypadDoesTheSameAgain)
{
    auto const field = Add(new UI_TextEdit, "Field", {10, 10, 200, 22});
    std::vector<int> keys = {VK_DIVIDE, VK_MULTIPLY, VK_SUBTRACT, VK_ADD, VK_DECIMAL};
    for (int key = VK_NUMPAD0; key <= VK_NUMPAD9; ++key)
        keys.push_back(key);
    struct {
        bool numLock;
        std::initializer_list<int> held;
    } const cases[] = {{false, {}}, {false, {VK_SHIFT}}, {true, {}}, {true, {VK_SHIFT}}};
    for (auto const& c : cases) {
        if ((GetKeyState(VK_NUMLOCK) & 1) != c.numLock)
            desk.Press(VK_NUMLOCK);
        for (int const key : keys) {
            SCOPED_TRACE(testing::Message() << key << " " << c.numLock << " " << c.held.size());
            auto const begin = [&] {
                field->GoOnFromHere();
                field->SetValue(L"one");
                field->UI_GainKeyboardFocus(ui::kFocusMouse);
                desk.Press(VK_HOME);
                desk.Press(VK_RIGHT);
            };
            begin();
            Record([&] {
                desk.Press(key, c.held);
                desk.Advance(1000);
                desk.Press('X');
            });
            auto const text = field->GetValue();
            begin();
            Play();
            EXPECT_EQ(field->GetValue(), text);
            EXPECT_FALSE(utility::IsKeyDown(key, /*asynchronous=*/false));
        }
    }
}

TEST_F(AutomationTest, KeysThatAHostPostsComeUpAfterTheyWentDown)
{
    auto const field = Add(new UI_TextEdit, "Field", {10, 10, 200, 22});
    field->UI_GainKeyboardFocus(ui::kFocusMouse);
    Record([&] {
        for (WPARAM const key : {'A', 'B'}) {
            PostMessageW(GetFocus(), WM_KEYDOWN, key, 1);
            PostMessageW(GetFocus(), WM_KEYUP, key, LONG(0xC0000001));
        }
        desk.Run();
    });
    EXPECT_EQ(field->GetValue(), L"ab");
    field->Acc_PutValue(L"");
    Play();
    EXPECT_EQ(field->GetValue(), L"ab") << Read();
}

// The press brings all of it into view, and its place in the row is another one at the release.
TEST_F(AutomationTest, ARowAtTheEdgeOfItsListIsChosenAgain)
{
    auto const makeList = [&] {
        auto const list =
            Add(new controls::UI_ListBox(false, false, false, false), "List", {10, 10, 100, 100});
        list->Init();
        for (int i = 0; i < 20; ++i)
            list->AppendItem(L"Take");
        return list;
    };
    for (float const y : {2.f, 97.f}) {
        auto list = makeList();
        Record([&] { Click(*list, {50, y}); });
        auto const chosen = list->GetSelectedItems();
        EXPECT_EQ(chosen.size(), 1u);
        content->ChildRemove(list);
        list = makeList();
        Play();
        EXPECT_EQ(list->GetSelectedItems(), chosen) << Read();
        content->ChildRemove(list);
    }
}

TEST_F(AutomationTest, AClickReachesItsControlInASmallerWindow)
{
    auto const button = Add(new UI_TextButton, "Render", {10, 10, 380, 20});
    button->NotifyWhenChanged(OnMessage("render"));
    Record([&] { Click(*button, {300, 10}); });
    button->UI_SetLocalRectF({10, 10, 250, 20});
    Play();
    EXPECT_THAT(heard, ElementsAre("render", "render"));
}

TEST_F(AutomationTest, AClickThatFindsNoControlIsTraced)
{
    auto const button = Add(new UI_TextButton, "Render", {10, 10, 100, 20});
    Record([&] {
        desk.Press('A');
        desk.Advance(1500);
        Click(*button);
    });
    content->ChildRemove(button);
    TraceRecorder trace;
    Play();
    EXPECT_THAT(trace.PopText(), ::testing::MatchesRegex("Event-002 at 1\\.5.* s .*/Render\\.\n"));
}

TEST_F(AutomationTest, WhatAScriptLacksIsTraced)
{
    Record([&] {
        for (int const key : {'A', 'B', 'C'})
            desk.Press(key);
    });
    struct {
        char const* name;
        std::string text, changed, traced;
    } const cases[] = {
        {"a step that somebody took out", "Event-002", "Was-002", "Event-002"},
        {"a step without its key", "OsKeyboardCode", "OsKeybordCode", "Event-001"},
        {"a step of no kind", "KeyboardAction<", "KeybordAction<", "Event-001"},
        {"all steps", "EventList", "Events", "script.xml"},
    };
    TraceRecorder trace;
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        ActionPlayer::GetInstance().LoadActionsFromFile(Change(c.text, c.changed));
        EXPECT_THAT(trace.PopText(), ::testing::HasSubstr(c.traced));
    }
    ActionPlayer::GetInstance().LoadActionsFromFile(folder / L"scirpt.xml");
    EXPECT_THAT(trace.PopText(), ::testing::HasSubstr("scirpt.xml"));
    ActionPlayer::GetInstance().LoadActionsFromFile(script);
    EXPECT_EQ(trace.PopText(), "");
}

// On a German one the keys of ; and ' have these letters.
TEST_F(AutomationTest, ATextFromAnotherKeyboardIsTheSame)
{
    auto const field = Add(new UI_TextEdit, "Field", {10, 10, 200, 20});
    Record([&] {
        Click(*field);
        desk.Type(L"a;");
        desk.Press('A', {VK_CONTROL});
    });
    ActionSerializer::Actions actions;
    ActionSerializer().Deserialize(script, actions);
    std::wstring typed;
    for (auto const& action : actions) {
        auto* const key = dynamic_cast<KeyboardAction*>(action.get());
        if (!key || !key->GetKeyboardChar())
            continue;
        typed += key->GetKeyboardChar();
        if (key->GetKeyboardCode() == VK_OEM_1)
            key->SetKeyboardChar(L'\u00f6');
    }
    EXPECT_EQ(typed, L"a;");
    ActionSerializer().Serialize(actions, script);
    field->Acc_PutValue(L"");
    Play();
    EXPECT_EQ(field->GetValue(), L"a\u00f6");

    // Who takes no text knows a key by its place.
    std::vector<int> keys;
    class Keys : public ui::UI_SubView {
    public:
        explicit Keys(std::vector<int>& heard)
            : mHeard(heard)
        {
        }
        bool UI_DoKeyboardEvent(UI_Node*, ui::KeyboardEvent const& event) override
        {
            if (event.IsActionKeyDown())
                mHeard.push_back(event.GetOSCode());
            return true;
        }

    private:
        std::vector<int>& mHeard;
    };
    auto const view = Add(new Keys(keys), "Keys", {10, 50, 100, 20});
    view->UI_SetWantsKeyboardFocus(true);
    view->UI_GainKeyboardFocus(ui::kFocusMouse);
    KeyboardAction key(KeyboardAction::kKeyStroke, VK_OEM_1);
    key.SetKeyboardChar(L'\u00f6');
    key.Play();
    desk.Run();
    EXPECT_THAT(keys, ElementsAre(VK_OEM_1));
}

TEST_F(AutomationTest, EachAltStaysItself)
{
    Record([&] {
        for (int const key : {VK_MENU, VK_RMENU}) {
            desk.Hold(key);
            desk.Wheel(1); // alone it would open the menu bar
            desk.Release(key);
        }
    });
    EXPECT_EQ(Read(),
        "key 1 18 on Main\nmouse 4 x0 on OS_ViewContainer\nkey 2 18 on Main\n"
        "key 1 -18 on Main\nmouse 4 x0 on OS_ViewContainer\nkey 2 -18 on Main\n");
}

TEST_F(AutomationTest, ChoicesFromMenusAreMadeAgain)
{
    struct {
        char const* name;
        bool hasDisabledMenu, hasCommand, hasNestedFirst, isLong;
    } const cases[] = {
        {"plain", false, false, false, false},
        {"behind a disabled menu", true, false, false, false},
        {"behind a command on the bar", false, true, false, false},
        {"behind a menu whose first item opens another", false, false, true, false},
        {"behind all of them", true, true, true, false},
        {"in a menu that opens with its current item in the middle", false, false, false, true},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        auto const bar = utility::CreateOSMenu();
        auto const addMenu = [&](wchar_t const* title) {
            auto const menu = utility::CreateOSMenu();
            bar->AppendItem(title, menu);
            return menu;
        };
        if (c.hasDisabledMenu) {
            addMenu(L"Off")->AppendItem(L"Never", 1, nullptr);
            bar->SetItemEnabled(0, false);
        }
        if (c.hasCommand)
            bar->AppendItem(L"Help", 2, nullptr);
        if (c.hasNestedFirst) {
            auto const inner = utility::CreateOSMenu();
            inner->AppendItem(L"Inner", 3, nullptr);
            addMenu(L"File")->AppendItem(L"New", inner);
        }
        auto const edit = addMenu(L"Edit");
        edit->AppendItem(L"Delete", 10, nullptr);
        edit->AppendSeparator(0);
        edit->AppendItem(L"Off", 11, nullptr);
        edit->SetItemEnabled(2, false);
        edit->AppendItem(L"Rename", 12, nullptr);
        for (int i = 0; c.isLong && i < 100; ++i)
            edit->AppendItem((L"Font " + std::to_wstring(i)).c_str(), 100 + i, nullptr);
        edit->SetItemChecked(50, c.isLong);

        MenuHost host(bar);
        host.UI_SetNodeID("Host");
        ActionRecorder::GetInstance().StartRecording(script);
        PostMessageW(host.GetPlatformWindow(), WM_COMMAND, 12, 0);
        desk.Run();
        ActionRecorder::GetInstance().EndRecording(false);
        EXPECT_EQ(Read(), "menu on Host\n");
        host.commands.clear();
        window.UI_Activate(); // the keys must not go there
        Play();
        EXPECT_THAT(host.commands, ElementsAre(12));
    }
}

// Nor is a part of it taken for the whole.
TEST_F(AutomationTest, AChoiceWhosePathIsBrokenDoesNothing)
{
    auto const menu = utility::CreateOSMenu();
    menu->AppendItem(L"Render", 1, nullptr);
    menu->AppendItem(L"Save", 2, nullptr);
    auto const bar = utility::CreateOSMenu();
    bar->AppendItem(L"File", menu);
    MenuHost host(bar);
    host.UI_SetNodeID("Host");
    Record([&] {
        PostMessageW(host.GetPlatformWindow(), WM_COMMAND, 2, 0);
        desk.Run();
    });
    host.commands.clear();
    struct {
        std::string text, changed;
    } const cases[] = {{"MenuLocation", "MenuLocations"}, {"MenuItemID1", "MenuItemId1"},
        {"MenuItemID1", "MenuItemID3"}, {"MenuItemID2", "MenuItemID3"}};
    for (auto const& c : cases) {
        SCOPED_TRACE(c.text + " became " + c.changed);
        Play(Change(c.text, c.changed));
        EXPECT_THAT(host.commands, ElementsAre());
        ASSERT_TRUE(IsWindow(host.GetPlatformWindow(false)));
    }
}

TEST_F(AutomationTest, AWindowThatPeopleCloseIsClosedAgain)
{
    enum { kRecords, kPlays, kPlaysWithoutSayingSo }; // which a choice without an item does, too
    for (auto const way : {kRecords, kPlays, kPlaysWithoutSayingSo}) {
        SCOPED_TRACE(way);
        MenuHost host(utility::CreateOSMenu());
        host.SetNeverDelete();
        host.UI_SetNodeID("Host");
        auto const frame = host.UI_GetGlobalStructureRect();
        if (way == kRecords)
            Record([&] { desk.Click({frame.Right() - 25, frame.Top() + 15}); });
        else
            Play(way == kPlays ? script : Change("ClosesWindow", "Unknown"));
        EXPECT_EQ(IsWindow(host.GetPlatformWindow(false)), way == kPlaysWithoutSayingSo) << Read();
    }
}

// Scripts hold no more than the texts of a path, and this one has none.
TEST_F(AutomationTest, AChoiceWithoutTextsClosesNoWindow)
{
    MenuHost host(utility::CreateOSMenu());
    host.SetNeverDelete();
    host.UI_SetNodeID("Host");
    intrusive_ptr<MenuItemAction> const choice(new MenuItemAction);
    choice->RecordInto(0, &host, MultiMenuItemId({new MenuItemIndexId(0)}));
    ActionSerializer().Serialize({choice}, script);
    Play();
    EXPECT_TRUE(IsWindow(host.GetPlatformWindow(false)));
}

TEST_F(AutomationTest, PopupMenusAnswerAgain)
{
    auto const menu = utility::CreateOSMenu();
    utility::ScAllowAccelerators::Allow(menu, true);
    menu->AppendItem(L"&Cut", 5, nullptr);
    menu->AppendItem(L"&Paste", 6, nullptr);
    auto const button = Add(new UI_TextButton, "Button", {10, 10, 100, 20});
    std::vector<ULong32> chosen;
    button->NotifyWhenChanged(Callback([&] {
        chosen.push_back(ui::UI_DoContextMenu(*menu, *button, {0, 20}));
    }));

    Record([&] {
        desk.Later([&] { desk.Press(VK_DOWN); });
        desk.Later([&] { desk.Press(VK_DOWN); });
        desk.Later([&] { desk.Press(VK_RETURN); });
        Click(*button);
    });
    EXPECT_THAT(chosen, ElementsAre(6u)) << Read();
    chosen.clear();
    Play();
    EXPECT_THAT(chosen, ElementsAre(6u)) << Read();

    // The pointer has highlighted an item.
    desk.Later([&] { MoveTo(*button, {20, 34}); });
    desk.Later([&] {
        MenuAction::PickMenu(nullptr, MultiMenuItemId({new MenuItemStringId(L"Cut")}));
        desk.Advance(1000);
    });
    chosen.clear();
    Click(*button);
    EXPECT_THAT(chosen, ElementsAre(5u));

    chosen.clear();
    Record([&] {
        desk.Later([&] { desk.Press(VK_ESCAPE); });
        Click(*button);
    });
    Play();
    EXPECT_THAT(chosen, ElementsAre(0u, 0u)) << Read();
}

// It scrolls while the pointer rests on its last line.
TEST_F(AutomationTest, AChoiceFromALongMenuIsMadeAgain)
{
    std::vector<Long32> chosen;
    auto const button = Add(new UI_TextButton, "Button", {10, 10, 100, 20});
    intrusive_ptr<controls::UI_IconFlyoutMenu> const menu(new controls::UI_IconFlyoutMenu(
        Callback([&](controls::IconFlyoutMenuChangedMessage* message) {
            chosen.push_back(message->GetItemIndex());
        }),
        manager.GetOSDrawSupplier(), button, /*useScrollBars=*/false));
    controls::UI_IconFlyoutMenu::Rows rows;
    for (int i = 0; i < 200; ++i)
        rows.push_back(
            new controls::TextFlyoutMenuItem(new controls::BasicMenuItem(0, L"Frame", L""),
                /*selected=*/false, *manager.GetResourceManager(),
                *manager.GetDrawbotImageResourceCache()));
    menu->AddButtons(rows);
    button->NotifyWhenChanged(Callback(
        [&] { menu->DoFlyout(button->UI_LocalToGlobalF(button->UI_GetLocalRectF(false))); }));

    Record([&] {
        Click(*button);
        auto const frame = menu->UI_GetGlobalStructureRect();
        desk.MoveTo({frame.GetCenter().x, frame.Bottom() - 8});
        desk.Advance(4000);
        desk.Click({frame.GetCenter().x, frame.GetCenter().y});
    });
    ASSERT_EQ(chosen.size(), 1u);
    EXPECT_GT(chosen.front(), 60);
    Play();
    EXPECT_THAT(chosen, ElementsAre(chosen.front(), chosen.front())) << Read();
}

TEST_F(AutomationTest, AChoiceIsMadeBeforeWhatPeopleDoInItsDialog)
{
    auto const menu = utility::CreateOSMenu();
    menu->AppendItem(L"Record", 1, nullptr);
    menu->AppendItem(L"Delete All...", 2, nullptr);
    auto const bar = utility::CreateOSMenu();
    bar->AppendItem(L"Edit", menu);
    MenuHost host(bar);
    host.UI_SetNodeID("Host");
    std::vector<bool> answers;
    host.answer = [&](int command) {
        if (command == 1)
            ActionRecorder::GetInstance().StartRecording(script); // without this choice
        else
            answers.push_back(dialogs::SimpleConfirmationBox(
                manager.GetOSDrawSupplier(), L"Host", L"Delete all?", &host, L"Delete"));
    };
    PostMessageW(host.GetPlatformWindow(), WM_COMMAND, 1, 0);
    desk.Later([&] { desk.Press(VK_RETURN); });
    PostMessageW(host.GetPlatformWindow(), WM_COMMAND, 2, 0);
    desk.Run();
    ActionRecorder::GetInstance().EndRecording(/*discard=*/false);
    EXPECT_EQ(Read(), "menu on Host\nkey 4 13 on OK\n");

    Play();
    EXPECT_THAT(answers, ElementsAre(true, true));
}

// A host shares its command handling: its button and its popup menu send what the menu bar sends.
TEST_F(AutomationTest, ACommandThatAHostSendsComesOnce)
{
    auto const menu = utility::CreateOSMenu();
    menu->AppendItem(L"Delete", 5, nullptr);
    auto const bar = utility::CreateOSMenu();
    bar->AppendItem(L"Edit", menu);
    MenuHost host(bar);
    host.UI_SetNodeID("Host");
    std::function<void()> answer;
    auto const button = NodeTest::Add<UI_TextButton>(host, {10, 10, 100, 20});
    button->NotifyWhenChanged(Callback([&] { answer(); }));
    struct {
        char const* name;
        std::function<void()> answer;
        std::vector<int> keys = {}; // in its popup menu
    } const cases[] = {
        {"at once", [&] { PostMessageW(host.GetPlatformWindow(), WM_COMMAND, 5, 0); }},
        {"after some work",
            [&] {
                Sleep(200);
                SendMessageW(host.GetPlatformWindow(), WM_COMMAND, 5, 0);
            }},
        {"for a popup menu",
            [&] {
                auto const command = ui::UI_DoContextMenu(*menu, *button, {0, 20});
                SendMessageW(host.GetPlatformWindow(), WM_COMMAND, command, 0);
            },
            {VK_DOWN, VK_RETURN}},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        answer = c.answer;
        host.commands.clear();
        Record([&] {
            for (int const key : c.keys) {
                desk.Later([&, key] {
                    desk.Advance(700);
                    desk.Press(key);
                });
            }
            Click(*button);
        });
        EXPECT_THAT(host.commands, ElementsAre(5));
        Play();
        EXPECT_THAT(host.commands, ElementsAre(5, 5)) << Read();
    }
}

TEST_F(AutomationTest, AWindowThatItsMenuClosesIsClosedOnce)
{
    auto const menu = utility::CreateOSMenu();
    menu->AppendItem(L"Close", 1, nullptr);
    auto const bar = utility::CreateOSMenu();
    bar->AppendItem(L"File", menu);
    MenuHost host(bar);
    host.UI_SetNodeID("Host");
    host.answer = [&](int) { SendMessageW(host.GetPlatformWindow(), WM_CLOSE, 0, 0); };
    Record([&] {
        PostMessageW(host.GetPlatformWindow(), WM_COMMAND, 1, 0);
        desk.Run();
    });
    EXPECT_FALSE(IsWindow(host.GetPlatformWindow(false)));
    EXPECT_EQ(Read(), "menu on Host\n");
}

// Neither has an ID of its own, so a step that closes one may find the other.
TEST_F(AutomationTest, AWindowThatIsClosedAgainTakesNoOtherAlong)
{
    ui::TestWindow document({0, 0, 300, 200});
    document.UI_Show(true);
    struct {
        char const* name;
        std::function<void(UI_Node& button)> close;
    } const cases[] = {
        {"by its button", [&](UI_Node& button) { Click(button); }},
        {"by keys",
            [&](UI_Node&) {
                desk.Hold(VK_MENU);
                desk.Press(VK_F4);
                desk.Release(VK_MENU);
            }},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        for (bool const plays : {false, true}) {
            ui::TestWindow palette({350, 0, 300, 200});
            auto const button = NodeTest::Add<UI_TextButton>(palette, {10, 10, 100, 20});
            button->NotifyWhenChanged(
                Callback([&] { PostMessageW(palette.GetPlatformWindow(), WM_CLOSE, 0, 0); }));
            palette.UI_Show(true);
            palette.UI_Activate();
            desk.Advance(700); // or its click is the second one of that before
            if (plays)
                Play();
            else
                Record([&] { c.close(*button); });
            EXPECT_FALSE(IsWindow(palette.GetPlatformWindow(false)));
            EXPECT_TRUE(IsWindow(document.GetPlatformWindow(false))) << Read();
        }
    }
}

// What people do in the file window is its own business, but not what they do beside it.
TEST_F(AutomationTest, PeopleUseAnotherWindowWhileTheyChooseAFile)
{
    auto const box = Add(new UI_Checkbox, "Box", {10, 10, 100, 20});
    ui::TestWindow owner({0, 500, 200, 100});
    owner.UI_Show(true);
    Record([&] {
        HWND chooser = nullptr;
        desk.Later([&] {
            chooser = GetActiveWindow();
            desk.Type(L"x");
            Click(*box);
        });
        desk.Later([&] { PostMessageW(chooser, WM_CLOSE, 0, 0); });
        dialogs::OS_FileOpenDialog(&owner, {}, 0, Flags<ULong32>()).RunModal();
    });
    EXPECT_EQ(Read(), "mouse 5 x1 on Box\nkey 4 27\n");
}

// Opens what the system runs by itself.
class Opener : public ui::UI_SubView {
public:
    bool UI_DoKeyboardEvent(UI_Node* target, ui::KeyboardEvent const& event) override
    {
        if (!event.IsActionKeyDown() || event.GetOSCode() != 'O')
            return UI_SubView::UI_DoKeyboardEvent(target, event);
        dialogs::OS_FileOpenDialog dialog(this, {}, 0, Flags<ULong32>());
        dialog.RunModal();
        chosen.push_back(dialog.GetFile().FullPath());
        return true;
    }
    std::vector<UTF16String> chosen;
};

// Menus, dialogs and frames take input that no control sees, and hide who lets go of a key.
TEST_F(AutomationTest, PeopleGoOnAfterWhatTheSystemRuns)
{
    auto const menu = utility::CreateOSMenu();
    menu->AppendItem(L"Open", 5, nullptr);
    auto const bar = utility::CreateOSMenu();
    utility::ScAllowAccelerators::Allow(bar, true);
    bar->AppendItem(L"&File", menu);
    MenuHost host(bar);
    host.UI_SetNodeID("Host");

    auto const opener = NodeTest::Add<Opener>(host, {0, 0, 400, 100});
    auto const field = NodeTest::Add<UI_TextEdit>(*opener, {10, 10, 100, 20});
    auto const popup = NodeTest::Add<controls::UI_Popup>(host, {10, 110, 100, 20});
    popup->SetItems({L"One", L"Two"});
    auto const button = NodeTest::Add<UI_TextButton>(host, {10, 140, 100, 20});
    button->NotifyWhenChanged(Callback([&] {
        dialogs::SimpleConfirmationBox(
            manager.GetOSDrawSupplier(), L"Host", L"Go on?", button.get(), L"OK");
    }));
    UTF16String const file = folder / L"M\u00fcll.txt";
    zylcore::filesupport::ReplaceFile(file, "");

    auto const open = [&](std::initializer_list<int> keys) {
        std::vector<int> const held(keys);
        for (auto key = held.rbegin(); key != held.rend(); ++key)
            desk.Later([this, key = *key] { desk.Release(key); });
        desk.Later([this] { desk.Advance(700); });
        return [this, held] {
            for (int const key : held)
                desk.Hold(key);
        };
    };
    struct {
        char const* name;
        std::function<void()> use;
        wchar_t const* text = L"feet";
    } const cases[] = {
        {"a click beside a menu",
            [&] {
                desk.Later([&] { desk.Click(OnScreen(host, {400, 150})); });
                Click(*popup);
            }},
        {"Paste in the menu of a text field",
            [&] {
                desk.SetClipboardText(L"12");
                for (int const key : {VK_DOWN, VK_DOWN, VK_DOWN, VK_DOWN, VK_RETURN})
                    desk.Later([this, key] { desk.Press(key); });
                desk.Click(OnScreen(*field, {50, 10}), 1, VK_RBUTTON);
            },
            L"feet12"},
        {"the menu key there",
            [&] {
                for (int const key : {VK_DOWN, VK_ESCAPE})
                    desk.Later([this, key] { desk.Press(key); });
                desk.Press(VK_APPS);
            }},
        {"a dialog that is closed by its frame",
            [&] {
                desk.Later([&] { PostMessageW(GetActiveWindow(), WM_CLOSE, 0, 0); });
                Click(*button);
            }},
        {"Escape in the menu bar",
            [&] {
                auto const press = open({VK_MENU, 'F'});
                desk.Later([&] { desk.Press(VK_ESCAPE); });
                desk.Later([&] { desk.Press(VK_ESCAPE); });
                press();
            }},
        {"Escape in a file dialog",
            [&] {
                auto const press = open({VK_CONTROL, 'O'});
                desk.Later([&] { desk.Press(VK_ESCAPE); });
                press();
            }},
        {"a file that is chosen",
            [&] {
                auto const press = open({VK_CONTROL, 'O'});
                desk.Later([&] { desk.Type(file); });
                desk.Later([&] { desk.Press(VK_RETURN); });
                press();
            }},
        {"another program",
            [&] {
                desk.Hold(VK_MENU);
                desk.SwitchAway();
                desk.SwitchBack();
            }},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        auto const goOn = [&] {
            auto const typed = field->GetValue();
            field->Acc_PutValue(L"");
            return std::pair(typed, std::exchange(opener->chosen, {}));
        };
        Click(*field);
        Record([&] {
            c.use();
            desk.Advance(700);
            Click(*field);
            desk.Type(L"feet");
        });
        auto const recorded = goOn();
        EXPECT_EQ(recorded.first, c.text);
        Play();
        EXPECT_EQ(goOn(), recorded) << Read();
    }
}

// A press on it drags data away, which it also takes.
class DataSource : public ui::UI_SubView {
public:
    bool UI_WantsDragDropEvents() const override { return true; }
    bool UI_HandleDragEnter(PointT<float>, datatransfer::OS_ReceiveData&, Long32& effect) override
    {
        ++visits;
        effect = datatransfer::kDropEffectCopy;
        return true;
    }
    bool UI_HandleDragOver(PointT<float>, datatransfer::OS_ReceiveData&, Long32& effect) override
    {
        effect = datatransfer::kDropEffectCopy;
        return true;
    }
    bool UI_HandleDrop(PointT<float> point, datatransfer::OS_ReceiveData&, Long32&) override
    {
        drops.push_back(point);
        if (ask)
            ask();
        return true;
    }
    std::vector<PointT<float>> drops;
    int visits = 0;
    std::function<void()> ask; // before it takes what was dropped

    bool UI_DoMouseEvent(UI_Node*, ui::MouseEvent const& event) override
    {
        if (!event.IsAction(ui::PointerEvent::kActionDown))
            return false;
        datatransfer::OS_SendData data{ui::OS_Event()};
        data.PutText(L"dragged");
        data.DoDragAndDrop(datatransfer::kDropEffectCopy, nullptr);
        return true;
    }
};

TEST_F(AutomationTest, DraggedDataIsLetGoAgain)
{
    OleInitialize(nullptr);
    auto const source = Add(new DataSource, "Source", {10, 10, 100, 20});
    auto const box = Add(new UI_Checkbox, "Box", {10, 40, 100, 20});
    auto const slider =
        Add(new UI_Slider(controls::kSliderPointsDown, true), "Slider", {10, 70, 200, 20});
    box->SetValue(controls::kCheckboxOff);
    Record([&] {
        desk.Drag(OnScreen(*source, {5, 5}), OnScreen(*slider, {50, 10}));
        desk.Advance(700);
        Click(*box);
    });
    EXPECT_EQ(Read(),
        "mouse 1 x0 on Source\nmouse 3 x0 on Box\nmouse 3 x0 on Slider\nmouse 2 x0 on "
        "Slider\nmouse 5 x1 on Box\n");
    EXPECT_EQ(box->GetValue(), controls::kCheckboxOn);
    Play();
    EXPECT_EQ(box->GetValue(), controls::kCheckboxOff);

    DropArea const area(window);
    Record([&] { desk.Drag(OnScreen(*source, {5, 5}), OnScreen(*source, {80, 15})); });
    Play();
    EXPECT_THAT(source->drops, ElementsAre(PointT<float>(80, 15), PointT<float>(80, 15)));

    Record([&] {
        MoveTo(*source, {5, 5});
        desk.Later([&] { desk.Press(VK_ESCAPE); });
        desk.Hold(VK_LBUTTON);
        desk.Release(VK_LBUTTON);
    });
    EXPECT_EQ(Read().substr(0, 30), "mouse 1 x0 on Source\nkey 4 27 ");
    OleUninitialize();
}

// It makes a copy of a move.
TEST_F(AutomationTest, AKeyThatWentDownInADragDoesSoAgain)
{
    DropArea const area(window);
    auto const source = Add(new DataSource, "Source", {10, 10, 100, 20});
    auto const target = Add(new DataSource, "Target", {10, 70, 100, 20});
    std::vector<bool> copies;
    target->ask = [&] { copies.push_back(GetKeyState(VK_CONTROL) < 0); };
    Record([&] {
        MoveTo(*source, {50, 10});
        desk.Later([&] { MoveTo(*target, {50, 10}); });
        desk.Later([&] { desk.Hold(VK_CONTROL); });
        desk.Later([&] { desk.Release(VK_LBUTTON); });
        desk.Hold(VK_LBUTTON);
        desk.Release(VK_CONTROL);
    });
    Play();
    EXPECT_THAT(copies, ElementsAre(true, true)) << Read();
}

// It may scroll or open what it passes.
TEST_F(AutomationTest, DraggedDataGoesTheSameWayAgain)
{
    DropArea const area(window);
    auto const source = Add(new DataSource, "Source", {10, 10, 100, 20});
    auto const passed = Add(new DataSource, "Passed", {10, 40, 100, 20});
    auto const target = Add(new DataSource, "Target", {10, 70, 100, 20});
    std::vector<bool> answers;
    target->ask = [&] {
        answers.push_back(dialogs::SimpleConfirmationBox(
            manager.GetOSDrawSupplier(), L"Host", L"Replace it?", target.get(), L"Replace"));
    };
    Record([&] {
        desk.Later([&] { desk.Press(VK_RETURN); });
        desk.Drag(OnScreen(*source, {50, 10}), OnScreen(*target, {50, 10}));
    });
    EXPECT_THAT(answers, ElementsAre(true));
    EXPECT_EQ(passed->visits, 1);
    Play();
    EXPECT_THAT(answers, ElementsAre(true, true)) << Read();
    EXPECT_EQ(passed->visits, 2);
}

TEST_F(AutomationTest, TheWheelTurnsBothWaysAgain)
{
    auto const view = Add(new controls::UI_ScrollView, "View", {0, 0, 400, 300});
    view->SetContentRectF({0, 0, 3000, 3000});
    view->Update();
    auto const getPlace = [&] { return view->GetContentView()->UI_LocalToGlobalF({0, 0}); };
    auto const start = getPlace();
    Record([&] {
        MoveTo(*view, {50, 50});
        desk.Wheel(-2);
        desk.Wheel(0, 3);
        desk.Advance(700);
    });
    auto const end = getPlace();
    EXPECT_LT(end.x, start.x);
    EXPECT_LT(end.y, start.y);
    desk.Wheel(20);
    desk.Wheel(0, -30);
    desk.Advance(700);
    EXPECT_EQ(getPlace(), start);
    Play();
    EXPECT_EQ(getPlace(), end);
}

// What people did and where it goes, by the steps to the node

TEST_F(AutomationTest, ANodeIsFoundAgainInAChangedLayout)
{
    auto const getX = [](UI_Node const& node) { return node.UI_GetLocalRectF(true).Left(); };
    intrusive_ptr<UI_TextButton> buttons[3];
    for (auto& button : buttons)
        button = Add(new UI_TextButton, "Twin",
            {getX(*content) + 100.f * static_cast<float>(&button - buttons), 10, 80, 20});
    ParentToChildIdContainer const second(buttons[1], nullptr);
    EXPECT_EQ(second.GetIdentifiers().back().GetIdIndex(), 2);
    EXPECT_EQ(second.GetNode(nullptr, ParentToChildIdContainer::kPreferIdIndex), buttons[1]);
    EXPECT_EQ(second.GetNode(nullptr, ParentToChildIdContainer::kIgnoreIdIndex), nullptr);
    EXPECT_EQ(ParentToChildIdContainer(buttons[1], content)
                  .GetNode(content, ParentToChildIdContainer::kRequireIdIndex),
        buttons[1]);

    content->ChildRemove(buttons[0]); // then the other two are alike for all that it says
    EXPECT_EQ(second.GetNode(nullptr, ParentToChildIdContainer::kPreferIdIndex), buttons[2]);
    content->ChildRemove(buttons[2]);
    EXPECT_EQ(second.GetNode(nullptr, ParentToChildIdContainer::kPreferIdIndex), buttons[1]);
    EXPECT_EQ(second.GetNode(nullptr, ParentToChildIdContainer::kRequireIdIndex), nullptr);
    content->ChildRemove(buttons[1]);
    EXPECT_EQ(second.GetNode(nullptr, ParentToChildIdContainer::kPreferIdIndex), nullptr);
}

// Their pages are alike for all that the way says.
TEST_F(AutomationTest, AControlBehindATabIsFoundOnThePageInView)
{
    auto const tabs = Add(new controls::UI_TabContainer, "Tabs", {0, 0, 300, 100});
    intrusive_ptr<UI_TextButton> buttons[2];
    for (auto& button : buttons) {
        intrusive_ptr<controls::UI_TabView> const page(new controls::UI_TabView);
        tabs->AddTab(page);
        button = NodeTest::Add<UI_TextButton>(*page, {10, 10, 80, 20});
    }
    for (int const page : {0, 1}) {
        tabs->BringTabToFront(page);
        EXPECT_EQ(ParentToChildIdContainer(buttons[page], nullptr)
                      .GetNode(nullptr, ParentToChildIdContainer::kPreferIdIndex),
            buttons[page]);
    }
}

// Each way down and up again doubles them.
TEST_F(AutomationTest, AScriptThatLeadsInCirclesEndsSoon)
{
    for (int i = 0; i < 20; ++i)
        Add(new UI_TextButton, "Twin", {0, 0, 10, 10});
    zylcore::proplist::PropList list;
    auto const add = [&](int type, char const* id) {
        auto const number = std::to_string(list.GetKeys().size() + 1);
        auto& step = list.NewSubList("Node-" + std::string(number.size() < 2, '0') + number);
        step.SetValue("Relationship", type);
        step.SetValue("ID", UTF8String(id));
    };
    add(ChildIdentifier::kTopLevelWindow, "Main");
    add(ChildIdentifier::kChildOfPrevious, content->UI_GetNodeID().c_str());
    for (int i = 0; i < 400; ++i) {
        add(ChildIdentifier::kChildOfPrevious, "Twin");
        add(ChildIdentifier::kParentOfPrevious, "");
    }
    ParentToChildIdContainer way;
    ASSERT_TRUE(way.Deserialize(list));
    EXPECT_EQ(way.GetNode(nullptr, ParentToChildIdContainer::kPreferIdIndex), content);
}

TEST_F(AutomationTest, InputReachesOnlyWhatItWasMeantFor)
{
    auto const button = Add(new UI_TextButton, "Button", {10, 10, 100, 20});
    button->NotifyWhenChanged(OnMessage("pressed"));
    intrusive_ptr<MouseAction> const click(new MouseAction);
    click->SetNodeIdentifier(ParentToChildIdContainer(button, nullptr));
    click->SetActionType(MouseAction::kMouseClick);
    click->SetButton(MouseAction::kLeftButton);
    click->SetNumClicks(1);
    click->SetLocation({5, 5});
    auto const play = [&] {
        bool const isPlayed = click->Play();
        desk.Run();
        return isPlayed;
    };
    EXPECT_TRUE(play());

    auto const cover = Add(new UI_TextButton, "Cover", {0, 0, 200, 100});
    EXPECT_FALSE(play());
    content->ChildRemove(cover);
    {
        ui::TestWindow other({0, 0, 200, 100});
        other.UI_Show(true);
        EXPECT_FALSE(play());
    }
    click->SetLocation({std::numeric_limits<float>::infinity(), 5});
    EXPECT_FALSE(play());
    EXPECT_THAT(heard, ElementsAre("pressed"));

    EXPECT_FALSE(KeyboardAction::PerformKeyStroke(-1));
    desk.SwitchAway();
    EXPECT_FALSE(KeyboardAction::PerformKeyStroke('A'));
}

TEST_F(AutomationTest, CharactersComeWhateverTheKeysAre)
{
    constexpr int kBesideLeftShift = 0xE2; // which scripts have no number for
    auto const field = Add(new UI_TextEdit, "Field", {10, 10, 200, 20});
    Click(*field);
    Record([&] {
        desk.Type(L"Caf\u00e9 \U0001F3AC");
        desk.Press(kBesideLeftShift);
        desk.Press(VK_CAPITAL);
        desk.Press('A');
        desk.Press(VK_CAPITAL);
        desk.Press('B');
    });
    auto const typed = field->GetValue();
    EXPECT_EQ(typed, L"Caf\u00e9 \U0001F3AC<Ab");
    field->Acc_PutValue(L"");
    Play();
    EXPECT_EQ(field->GetValue(), typed);
    field->Acc_PutValue(L"");

    EXPECT_TRUE(KeyboardAction::TypeText(L"aB@ ~9"));
    desk.Run();
    desk.Press(VK_CAPITAL);
    EXPECT_TRUE(KeyboardAction::TypeText(L"xY1"));
    desk.Run();
    desk.Press(VK_CAPITAL);
    EXPECT_EQ(field->GetValue(), L"aB@ ~9xY1");
    EXPECT_FALSE(KeyboardAction::TypeText(L"a\tb"));
}

// Playing

TEST_F(AutomationTest, ActionsComeInTheRhythmOfTheirTimes)
{
    auto const hear = [&](std::string word) { return [&, word] { heard.push_back(word); }; };
    auto const advance = [&](int milliseconds, std::string const& word) {
        desk.Advance(milliseconds);
        heard.push_back(word);
    };
    double const infinity = std::numeric_limits<double>::infinity();
    ActionPlayer& player = ActionPlayer::GetInstance();
    player.AppendActions({new HeardAction(0, hear("a")), new HeardAction(infinity, hear("b")),
        new HeardAction(0.5,
            [&] {
                heard.push_back("c");
                player.InsertActions(
                    {new HeardAction(0.1, hear("d")), new HeardAction(0.2, hear("e"))});
            }),
        new HeardAction(0.6, hear("f")), new HeardAction(0.7, [] { throw std::runtime_error(""); }),
        new HeardAction(5e6, hear("g"))});
    player.StartPlaying();
    advance(400, "0.4");
    advance(250, "0.65");
    advance(100, "0.75");
    advance(500, "1.25");
    EXPECT_THAT(heard, ElementsAre("a", "b", "0.4", "c", "d", "0.65", "e", "0.75", "f", "1.25"));
    EXPECT_TRUE(ActionPlayer::IsPlaying());
    desk.Advance(4'000'000);
    EXPECT_TRUE(ActionPlayer::IsPlaying()); // an hour later
    player.EndPlaying();
    EXPECT_FALSE(ActionPlayer::IsPlaying());
}

TEST_F(AutomationTest, ACallbackMayBeginTheNextRun)
{
    int runs = 0;
    ActionPlayer::ChangedFunction const goOn(new boost::function<void()>([&] {
        if (ActionPlayer::IsPlaying() || runs == 3)
            return;
        ActionPlayer::GetInstance().AppendActions({new HeardAction(0.1, [&] { ++runs; })});
        ActionPlayer::GetInstance().StartPlaying();
    }));
    ActionPlayer::NotifyWhenChanged(goOn);
    (*goOn)();
    desk.Advance(2000);
    goOn->clear();
    EXPECT_EQ(runs, 3);
    EXPECT_FALSE(ActionPlayer::IsPlaying());
}

TEST_F(AutomationTest, WhatThePlayerHoldsIsLetGoAtTheEnd)
{
    ActionPlayer::GetInstance().AppendActions({new HeardAction(0,
                                                   [] {
                                                       KeyboardAction::PerformKeyDown(VK_CONTROL);
                                                       MouseAction::PerformMouseButtonDown(
                                                           MouseAction::kLeftButton);
                                                   }),
        new HeardAction(9, [] {})});
    ActionPlayer::GetInstance().StartPlaying();
    desk.Advance(100);
    EXPECT_LT(GetKeyState(VK_CONTROL), 0);
    ActionPlayer::GetInstance().EndPlaying();
    desk.Run();
    EXPECT_GE(GetKeyState(VK_CONTROL), 0);
    EXPECT_GE(GetKeyState(VK_LBUTTON), 0);
}

// Recording

TEST_F(AutomationTest, ARecordingEndsWhateverHappensToItsFile)
{
    ActionRecorder& recorder = ActionRecorder::GetInstance();
    ActionRecorder::ChangedFunction const end(new boost::function<void()>([&] {
        if (ActionRecorder::IsRecording())
            recorder.EndRecording(/*discard=*/true);
    }));
    Record([] {});
    ActionRecorder::NotifyWhenChanged(end);
    recorder.StartRecording(folder / L"other.xml");
    end->clear();
    EXPECT_FALSE(ActionRecorder::IsRecording());
    EXPECT_EQ(Read(), ""); // the script from before

    bool isWritten = false;
    *end = [&] { isWritten = zylcore::filesupport::FileExists(script); };
    ActionRecorder::NotifyWhenChanged(end);
    Record([] {});
    EXPECT_TRUE(isWritten); // when the end is told
    end->clear();

    recorder.StartRecording(folder / L"missing/script.xml");
    EXPECT_ANY_THROW(recorder.EndRecording(/*discard=*/false));
    EXPECT_FALSE(ActionRecorder::IsRecording());
}

TEST_F(AutomationTest, DamagedScriptsDoNoHarm)
{
    auto const box = Add(new UI_Checkbox, "Box", {10, 10, 100, 20});
    auto const field = Add(new UI_TextEdit, "Field", {10, 40, 100, 20});
    Record([&] {
        Click(*box);
        Click(*field);
        desk.Type(L"ab");
        desk.Wheel(1);
        MoveTo(*box, {5, 5});
        desk.Hold(VK_LBUTTON);
        desk.Press(VK_CONTROL);
    });
    zylcore::proplist::PropList list;
    zylcore::proplist::utils::LoadPropList(script, list);
    UTF8String whole;
    zylcore::proplist::utils::WritePropList(whole, list);

    std::mt19937 random(1);
    auto const pick = [&](std::size_t count) { return random() % count; };
    char const* const odd[] = {"4294967295", "-1", "1e999", "nan", "", "2147483647", "7"};
    for (int round = 0; round < 300; ++round) {
        UTF8String xml = whole;
        for (std::size_t change = 0; change <= pick(4); ++change) {
            std::size_t const place = xml.find('>', pick(xml.size()));
            std::size_t const end = place == xml.npos ? place : xml.find('<', place);
            if (end != xml.npos)
                xml.replace(place + 1, end - place - 1, odd[pick(std::size(odd))]);
        }
        zylcore::filesupport::ReplaceFile(script, xml);
        try {
            ActionPlayer::GetInstance().LoadActionsFromFile(script);
        } catch (std::exception const&) {
            continue; // no property list any more
        }
        ActionPlayer::GetInstance().StartPlaying();
        desk.Advance(3000);
        ActionPlayer::GetInstance().EndPlaying();
        desk.Run();
        EXPECT_GE(GetKeyState(VK_LBUTTON), 0);
    }
}

// In each callback of a recording, of a run and of a listener
TEST_F(AutomationTest, NodesMayVanishAtAnyTime)
{
    std::mt19937 random(3);
    std::vector<intrusive_ptr<UI_Node>> buttons;
    std::unique_ptr<ui::TestWindow> other;
    auto const pick = [&] { return buttons[random() % buttons.size()]; };
    auto const change = [&] {
        auto const node = pick();
        switch (random() % 6) {
        case 0:
            if (node->UI_GetParentNode())
                content->ChildRemove(node);
            break;
        case 1:
            content->ChildPushBack(node);
            break;
        case 2:
            node->UI_Show(!node->UI_IsShown());
            break;
        case 3:
            other = std::make_unique<ui::TestWindow>(RectT<Long32>(0, 0, 100, 60));
            other->UI_Show(true);
            break;
        case 4:
            other.reset();
            break;
        default:
            throw std::runtime_error("A callback failed.");
        }
    };
    for (int i = 0; i < 8; ++i) {
        auto const button = Add(new UI_TextButton, i % 2 ? "Odd" : "Even",
            {float(i % 4) * 90 + 5, float(i / 4) * 60 + 5, 80, 40});
        button->NotifyWhenChanged(Callback(change));
        buttons.push_back(button);
    }
    for (int round = 0; round < 60; ++round) {
        Record([&] {
            for (int i = 0; i < 8; ++i) {
                POINT const place = {int(random() % 400), int(random() % 140)};
                if (random() % 3)
                    desk.Click(place, 1 + int(random() % 2));
                else
                    desk.Drag(place, {int(random() % 400), int(random() % 140)});
                desk.Press(random() % 2 ? VK_TAB : VK_SPACE);
                desk.Advance(int(random() % 700));
            }
        });
        Play();
        EXPECT_GE(GetKeyState(VK_LBUTTON), 0);
    }
}

TEST_F(AutomationTest, AHostSeesGesturesFirst)
{
    static std::vector<UserActionType> seen;
    seen.clear();
    ActionListener& listener = ActionListener::GetInstance();
    listener.StartListening([](intrusive_ptr<UI_Node> node, UserActionType type,
                                OpaqueMenu* event) {
        EXPECT_TRUE(node);
        EXPECT_EQ(reinterpret_cast<ui::GestureEvent*>(event)->GetPosition(), PointT<float>(5, 6));
        seen.push_back(type);
    });
    auto const gesture =
        ui::GestureEvent::CreateMagnifyGestureEvent(ui::PointerEvent::kActionMagnify, {5, 6},
            Flags<unsigned char>(), {}, ui::PointerEvent::kSubTypeMouse, 2);
    content->UI_DispatchPointerEvent(*gesture, true);
    EXPECT_THAT(seen, ElementsAre(kGestureAction));
    listener.PlayGestureAction(content, *gesture); // not told of again
    EXPECT_THAT(seen, ElementsAre(kGestureAction));
    EXPECT_FALSE(ActionListener::IsListening());
}

} // namespace zylui::automateui
