#include "WindowTest.h"

#include "platform/desktop/headless.h"
#include "platform/ole/objects_internal.h"

namespace {

using platform::Counted;
using platform::DataStore;
using platform::Ref;

class ButtonSource : public Counted<IDropSource, IID_IDropSource> {
public:
    HRESULT QueryContinueDrag(BOOL escapePressed, DWORD keyState) override
    {
        if (escapePressed)
            return DRAGDROP_S_CANCEL;
        return keyState & MK_LBUTTON ? S_OK : DRAGDROP_S_DROP;
    }
    HRESULT GiveFeedback(DWORD) override { return DRAGDROP_S_USEDEFAULTCURSORS; }
};

// Writes down its calls and answers each with one effect.
class Target : public Counted<IDropTarget, IID_IDropTarget> {
public:
    Target(std::vector<std::string>& heard, std::string name, DWORD effect)
        : mHeard(heard)
        , mName(std::move(name))
        , mEffect(effect)
    {
    }

    HRESULT DragEnter(IDataObject*, DWORD, POINTL position, DWORD* effect) override
    {
        return Hear("enter", position, effect);
    }
    HRESULT DragOver(DWORD, POINTL position, DWORD* effect) override
    {
        return Hear("over", position, effect);
    }
    HRESULT DragLeave() override
    {
        mHeard.push_back(mName + " leave");
        return S_OK;
    }
    HRESULT Drop(IDataObject*, DWORD, POINTL position, DWORD* effect) override
    {
        return Hear("drop", position, effect);
    }

private:
    HRESULT Hear(char const* call, POINTL position, DWORD* effect)
    {
        mHeard.push_back(mName + ' ' + call + ' ' + std::to_string(position.x) + ','
            + std::to_string(position.y));
        *effect = mEffect;
        return S_OK;
    }

    std::vector<std::string>& mHeard;
    std::string mName;
    DWORD mEffect;
};

class DragDropTest : public WindowTest {
protected:
    DragDropTest()
    {
        // The drag starts at the first move with the button down, as from a list.
        On("left", WM_MOUSEMOVE, [this](HWND, WPARAM buttons, LPARAM) {
            if (buttons & MK_LBUTTON)
                result = DoDragDrop(platform::Adopt(new DataStore).get(),
                    platform::Adopt(new ButtonSource).get(), DROPEFFECT_COPY | DROPEFFECT_MOVE,
                    &effect);
            return 0;
        });
    }

    void Register(HWND window, std::string const& name, DWORD answer)
    {
        EXPECT_EQ(
            RegisterDragDrop(window, platform::Adopt(new Target(calls, name, answer)).get()), S_OK);
    }

    HWND left = Make("left", WS_POPUP | WS_VISIBLE, {0, 0, 100, 100});
    HWND right = Make("right", WS_POPUP | WS_VISIBLE, {100, 0, 200, 100});
    HWND box = Make("box", WS_CHILD | WS_VISIBLE, {0, 0, 50, 50}, right);
    std::vector<std::string> calls;
    HRESULT result = E_FAIL;
    DWORD effect = 99;
};

TEST_F(DragDropTest, GoesThroughTheNearestTargetsToTheDrop)
{
    Register(left, "left", DROPEFFECT_COPY);
    Register(right, "right", DROPEFFECT_MOVE);
    desk.Drag({10, 10}, {130, 10});
    EXPECT_EQ(calls,
        (Heard{"left enter 70,10", "left leave", "right enter 130,10", "right drop 130,10"}));
    EXPECT_EQ(result, DRAGDROP_S_DROP);
    EXPECT_EQ(effect, DROPEFFECT_MOVE);
}

TEST_F(DragDropTest, ARefusalIsADropWithoutEffect)
{
    struct {
        char const* name;
        DWORD answer;
    } const cases[] = {{"none", DROPEFFECT_NONE}, {"not allowed by the source", DROPEFFECT_LINK}};
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        Register(right, "right", c.answer);
        calls.clear();
        desk.Drag({10, 10}, {130, 10});
        EXPECT_EQ(calls, (Heard{"right enter 130,10", "right leave"}));
        EXPECT_EQ(result, DRAGDROP_S_DROP);
        EXPECT_EQ(effect, DROPEFFECT_NONE);
        RevokeDragDrop(right);
    }
}

TEST_F(DragDropTest, EscapeCancelsAndRestAsksAgain)
{
    Register(right, "right", DROPEFFECT_COPY);
    desk.MoveTo({10, 10});
    desk.Hold(VK_LBUTTON);
    desk.Later([&] { desk.MoveTo({150, 20}); });
    desk.Later([&] { desk.Advance(50); });
    desk.Later([&] { desk.Press(VK_ESCAPE); });
    desk.MoveTo({20, 10});
    EXPECT_EQ(calls, (Heard{"right enter 150,20", "right over 150,20", "right leave"}));
    EXPECT_EQ(result, DRAGDROP_S_CANCEL);
}

// By Alt+Tab, to drop it there, or since a message comes up
TEST_F(DragDropTest, GoesOnWhenAnotherProgramTakesTheKeys)
{
    Register(right, "right", DROPEFFECT_COPY);
    desk.MoveTo({10, 10});
    desk.Hold(VK_LBUTTON);
    desk.Later([&] { desk.SwitchAway(); });
    desk.Later([&] { desk.MoveTo({150, 20}); });
    desk.Later([&] { desk.Release(VK_LBUTTON); });
    desk.MoveTo({20, 10});
    EXPECT_EQ(calls, (Heard{"right enter 150,20", "right drop 150,20"}));
    EXPECT_EQ(GetCapture(), nullptr);
}

TEST_F(DragDropTest, BeginsThoughAnotherProgramHasTakenTheKeysSinceThePress)
{
    Register(right, "right", DROPEFFECT_COPY);
    desk.MoveTo({10, 10});
    desk.Hold(VK_LBUTTON);
    desk.SwitchAway();
    desk.Later([&] { desk.MoveTo({150, 20}); });
    desk.Later([&] { desk.Release(VK_LBUTTON); });
    desk.MoveTo({20, 10});
    EXPECT_EQ(calls, (Heard{"right enter 150,20", "right drop 150,20"}));
}

// The loop of a drag waits for that of a message.
TEST_F(DragDropTest, EndsAsSoonAsAMessageComesUp)
{
    constexpr UINT_PTR kDone = 7;
    Register(left, "left", DROPEFFECT_COPY);
    On("left", WM_TIMER, [&](HWND, WPARAM, LPARAM) {
        KillTimer(left, kDone);
        SetActiveWindow(Make("message", WS_POPUP | WS_VISIBLE, {300, 300, 400, 400}, left));
        EnableWindow(left, FALSE);
        calls.push_back("message");
        desk.Release(VK_LBUTTON);
        EnableWindow(left, TRUE);
        return 0;
    });
    desk.MoveTo({10, 10});
    desk.Hold(VK_LBUTTON);
    desk.Later([&] { SetTimer(left, kDone, 20, nullptr); });
    desk.Later([&] { desk.Advance(30); });
    desk.MoveTo({20, 10});
    EXPECT_EQ(calls, (Heard{"left enter 20,10", "left leave", "message"}));
    EXPECT_EQ(result, DRAGDROP_S_CANCEL);
}

TEST_F(DragDropTest, EndsWhereTheButtonComesUpThoughTheLastMoveWasLost)
{
    Register(right, "right", DROPEFFECT_COPY);
    desk.MoveTo({10, 10});
    desk.Hold(VK_LBUTTON);
    desk.Later([&] {
        auto& desktop = static_cast<platform::HeadlessDesktop&>(platform::Desktop::Get());
        desktop.scene.pointer = {150, 20};
        desk.Release(VK_LBUTTON);
    });
    desk.MoveTo({20, 10});
    EXPECT_EQ(calls, (Heard{"right enter 150,20", "right drop 150,20"}));
}

// Who lets go while the program works has gone on when it comes to that.
TEST_F(DragDropTest, EndsWhereTheButtonComesUpThoughTheProgramReadsItLate)
{
    using Type = platform::Desktop::Event::Type;
    Register(left, "left", DROPEFFECT_COPY);
    Register(right, "right", DROPEFFECT_COPY);
    auto& desktop = static_cast<platform::HeadlessDesktop&>(platform::Desktop::Get());
    desk.MoveTo({10, 10});
    for (auto const& [type, down, x] :
        {std::tuple(Type::Button, true, 10), {Type::PointerMove, false, 20},
            {Type::Button, false, 20}, {Type::PointerMove, false, 150}}) {
        platform::Desktop::Event event;
        event.type = type;
        event.virtualKey = VK_LBUTTON;
        event.down = down;
        event.position = desktop.scene.pointer = {x, 10};
        desktop.scene.input.push_back(event);
    }
    desk.Run();
    EXPECT_EQ(calls, (Heard{"left enter 20,10", "left drop 20,10"}));
}

TEST_F(DragDropTest, PeopleMayLetGoInADialogOfTheTarget)
{
    struct AskingTarget : Target {
        using Target::Target;
        HRESULT DragEnter(IDataObject* data, DWORD keys, POINTL position, DWORD* answer) override
        {
            ask();
            return Target::DragEnter(data, keys, position, answer);
        }
        std::function<void()> ask;
    };
    auto const target = platform::Adopt(new AskingTarget(calls, "left", DROPEFFECT_COPY));
    target->ask = [&] { desk.Release(VK_LBUTTON); };
    RegisterDragDrop(left, target.get());
    desk.MoveTo({10, 10});
    desk.Hold(VK_LBUTTON);
    desk.MoveTo({20, 10});
    EXPECT_EQ(calls, (Heard{"left enter 20,10", "left drop 20,10"}));
}

TEST_F(DragDropTest, ATargetMayGoWithItsWindowOnTheWay)
{
    Register(right, "right", DROPEFFECT_COPY);
    desk.MoveTo({10, 10});
    desk.Hold(VK_LBUTTON);
    desk.Later([&] { desk.MoveTo({150, 20}); });
    desk.Later([&] { DestroyWindow(right); });
    desk.Later([&] { desk.Release(VK_LBUTTON); });
    desk.MoveTo({20, 10});
    EXPECT_EQ(calls, Heard{"right enter 150,20"});
    EXPECT_EQ(result, DRAGDROP_S_DROP);
    EXPECT_EQ(effect, DROPEFFECT_NONE);
}

TEST_F(DragDropTest, FilesOfOtherProgramsArriveAsOneDragWhateverTheHostDoesWithThem)
{
    desk.MoveTo({30, 40});
    for (DWORD const answer : {DROPEFFECT_COPY, DROPEFFECT_MOVE, DROPEFFECT_LINK}) {
        SCOPED_TRACE(answer);
        calls.clear();
        RevokeDragDrop(left);
        Register(left, "left", answer);
        platform::Desktop::Event event;
        event.type = platform::Desktop::Event::Type::FilesDragged;
        event.text = std::wstring(L"/one\0/two\0", 10);
        desk.Push(event);
        event.type = platform::Desktop::Event::Type::DragDropped;
        desk.Push(event);
        EXPECT_EQ(calls, (Heard{"left enter 30,40", "left over 30,40", "left drop 30,40"}));
    }
}

// People are back by then, though the other program still has the keys.
TEST_F(DragDropTest, FilesOfOtherProgramsMayBringUpAMenuWhereTheyAreDropped)
{
    class MenuTarget : public Target {
    public:
        MenuTarget(Heard& heard, HWND window)
            : Target(heard, "left", DROPEFFECT_COPY)
            , mWindow(window)
        {
        }
        HRESULT Drop(IDataObject* data, DWORD keys, POINTL position, DWORD* answer) override
        {
            MENUITEMINFOW item = {};
            item.cbSize = sizeof item;
            item.fMask = MIIM_ID | MIIM_STRING;
            item.wID = 7;
            item.dwTypeData = const_cast<wchar_t*>(L"&Import");
            auto* const menu = CreatePopupMenu();
            InsertMenuItemW(menu, 0, TRUE, &item);
            chosen = TrackPopupMenu(menu, TPM_RETURNCMD, 50, 50, 0, mWindow, nullptr);
            DestroyMenu(menu);
            return Target::Drop(data, keys, position, answer);
        }
        BOOL chosen = 0;

    private:
        HWND mWindow;
    };

    auto const target = platform::Adopt(new MenuTarget(calls, left));
    RegisterDragDrop(left, target.get());
    SetForegroundWindow(left);
    desk.SwitchAway();
    desk.MoveTo({30, 40});
    platform::Desktop::Event event;
    event.type = platform::Desktop::Event::Type::FilesDragged;
    event.text = std::wstring(L"/one\0", 5);
    desk.Push(event);
    desk.Later([&] { desk.Press('I'); });
    event.type = platform::Desktop::Event::Type::DragDropped;
    desk.Push(event);
    EXPECT_EQ(target->chosen, 7);
}

// A dialog that opens when files come over a window lives on while people take them elsewhere.
TEST_F(DragDropTest, FilesOfOtherProgramsMayLeaveBeforeTheTargetHasAnswered)
{
    using Type = platform::Desktop::Event::Type;
    class SlowTarget : public Target {
    public:
        SlowTarget(platform::TestDesk& desk, Heard& heard)
            : Target(heard, "slow", DROPEFFECT_COPY)
            , mDesk(desk)
        {
        }
        HRESULT DragEnter(IDataObject* data, DWORD keys, POINTL position, DWORD* effect) override
        {
            platform::Desktop::Event left;
            left.type = Type::DragLeft;
            mDesk.Push(left);
            return Target::DragEnter(data, keys, position, effect);
        }

    private:
        platform::TestDesk& mDesk;
    };

    RevokeDragDrop(left);
    auto const target = platform::Adopt(new SlowTarget(desk, calls));
    RegisterDragDrop(left, target.get());
    desk.MoveTo({30, 40});
    platform::Desktop::Event event;
    event.type = Type::FilesDragged;
    event.text = std::wstring(L"/one\0", 5);
    desk.Push(event);
    EXPECT_EQ(calls, (Heard{"slow leave", "slow enter 30,40"}));
}

} // namespace
