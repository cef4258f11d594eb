/*
 * Drives a gallery window with simulated mouse and keyboard input and checks that a recorded
 * session, played back in a fresh window, ends in the same state. The fixture's helpers look
 * controls up by ID or label, turn their positions into screen points and pass these to the desk,
 * whose time the tests move on by hand. A menu command of the host dumps the properties of the
 * open page into its notes, so the recorded input itself triggers the dumps during playback too.
 * Notes and a final screenshot are then compared. The recorder and the player are singletons,
 * which the fixture shuts down after each test.
 */
#include "examples/gallery/Pages.h"
#include "support/ControlTest.h"
#include "support/FindView.h"
#include "support/TemporaryFolder.h"
#include "zylcore/proplist/Utils.h"
#include "zylui/automation/ActionPlayer.h"
#include "zylui/automation/ActionRecorder.h"
#include "zylui/automation/NodeAdapterManager.h"
#include "zylui/containers/UI_TabItem.h"
#include "zylui/controls/OS_Menu.h"
#include "zylui/controls/UI_Button.h"
#include "zylui/controls/UI_Checkbox.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/entry/UI_TextEdit.h"
#include "zylui/lists/UI_ListBox.h"
#include "zylui/sliders/UI_Slider.h"

#include <algorithm>

namespace {

using namespace zylui;
using namespace zylui::controls;
using automateui::ActionPlayer;
using automateui::ActionRecorder;

// A host with the gallery. Its menu writes down what the controls of the open page hold.
class TourHost : public ui::OS_Window {
public:
    explicit TourHost(float scale)
    {
        auto const tools = utility::CreateOSMenu();
        tools->AppendItem(L"Nothing", 1, nullptr);
        tools->AppendItem(L"Note", kNote, nullptr);
        mBar->AppendItem(L"Tools", tools);
        UI_SetNodeID("Host");
        // The size follows the scale, 760 by 580 at scale 1 and 1520 by 1160 at scale 2, so that
        // the scaled content finds the same room.
        UI_CreateWindow(
            L"", nullptr, {10, 10, int(760 * scale), int(580 * scale)}, WS_OVERLAPPEDWINDOW, 0);
        SetMenu(GetPlatformWindow(), utility::GetPlatformMenu(*mBar));
        ChildPushBack(mContent);
        // Read after SetMenu, because a menu bar takes height from the client area.
        mContent->UI_SetLocalRectF(UI_GetLocalRectF(false));
        mContent->UI_Show(true);
        UI_Show(true);
        UI_Activate();
        gallery::Place<gallery::Gallery>(*mContent, gallery::Gallery::kDesignFrame).OpenPage(1);
    }

    void UI_HandleOSEvent(ui::OS_Event* event) override
    {
        // For a menu choice the low word of wParam holds the ID of the item. The base class gets
        // the event afterwards in either case.
        if (event->GetMsg() == WM_COMMAND && LOWORD(event->GetWParam()) == kNote)
            WriteNote(*mContent);
        OS_Window::UI_HandleOSEvent(event);
    }

    // One string per adapter of a visited node, in the order of the walk. Further notes are
    // appended, so the order of the tour counts in the comparison.
    std::vector<std::string> notes;

private:
    // Has to differ from the 1 of the item above it, which leaves the notes alone.
    static constexpr int kNote = 2;

    // Goes depth first, a node before its children. The early return for a skipped node leaves out
    // everything below it as well.
    void WriteNote(ui::UI_Node& node)
    {
        auto const* const edit = dynamic_cast<UI_TextEdit const*>(&node);
        if ((edit && edit->IsMultiline()) || dynamic_cast<UI_StaticText const*>(&node))
            return; // tells of the recording itself
        auto const adapters = mAdapters.GetAdaptersForNodeType(&node);
        for (auto const& adapter : *adapters) {
            ui::PropList properties;
            adapter.second->GetProperties(&node, properties, /*omitEnumItems=*/true);
            zylcore::proplist::utils::WritePropList(notes.emplace_back(), properties);
        }
        std::for_each(
            node.ChildBegin(), node.ChildEnd(), [&](auto const& child) { WriteNote(*child); });
    }

    boost::intrusive_ptr<utility::OS_Menu> const mBar = utility::CreateOSMenu();
    boost::intrusive_ptr<TestContent> const mContent{new TestContent};
    automateui::NodeAdapterManager mAdapters;
};

class TourTest : public ui::NodeTest, public testing::WithParamInterface<float> {
protected:
    TourTest() { manager.SetScaleMatrix({{0, 0}, {GetParam(), GetParam()}}); }
    // Both singletons outlive the test, so a recording or playback still running after a failure
    // would reach into the next one. This runs before the base class is torn down.
    ~TourTest() override
    {
        ActionRecorder::GetInstance().ShutDown();
        ActionPlayer::GetInstance().ShutDown();
    }

    // The control with this text or ID
    template <class Control> static Control* Find(ui::UI_Node& node, std::wstring const& name)
    {
        // The ID is compared with the name narrowed character by character, which suits plain
        // ASCII names. The label is compared as wide text.
        return FindView<Control>(node, [&](Control const& control) {
            auto const* const text = dynamic_cast<UI_TextControlBase const*>(&control);
            return control.UI_GetNodeID() == std::string(name.begin(), name.end())
                || (text && text->GetLabelText() == name);
        });
    }

    static POINT GetPlace(ui::UI_Node const& node, PointT<float> const& point = {8, 8})
    {
        return utility::ZYLtoWIN(PointToWholePixels(node.UI_LocalToGlobalF(point)));
    }

    // Searches the active window instead of the host, so it finds the controls of a dialog while
    // one is open. A missing control is a failure that doesn't end the test, and the point is then
    // {0, 0}.
    template <class Control> POINT At(std::wstring const& name, PointT<float> point = {8, 8})
    {
        HWND const front = GetActiveWindow();
        Control* const control = Find<Control>(*ui::OS_Window::UI_GetWindow(front), name);
        if (!control) {
            ADD_FAILURE() << std::string(name.begin(), name.end()) << " is missing.";
            return {};
        }
        return GetPlace(*control, point);
    }

    // The name has to be one of those in kPages, as its index there also picks the list item.
    void OpenPage(ui::OS_Window& host, wchar_t const* name)
    {
        auto* const list = Find<UI_ListBox>(host, L"Pages");
        ASSERT_TRUE(list);
        auto const page = std::find_if(std::begin(gallery::kPages), std::end(gallery::kPages),
            [&](auto const& p) { return p.name == std::wstring(name); });
        auto const index = static_cast<std::size_t>(page - std::begin(gallery::kPages));
        desk.MoveTo(GetPlace(*list, {20, 40}));
        // The pointer is over the list by now, so the wheel turns that. Indices below 20 scroll
        // one way and the rest the other, and the wait lets the list settle before the place of
        // the item is read.
        desk.Wheel(index < 20 ? 20 : -20);
        desk.Advance(700);
        desk.Click(GetPlace(*list->GetItem(index)));
        desk.Advance(700);
    }

    // Picks "Note" from the menu as a user would. The point 10 right of and 8 above the client
    // area's corner lies on the menu bar. An open menu runs its own message loop, so the keys have
    // to be queued before the click that opens it.
    void Note(ui::OS_Window& host)
    {
        POINT client = {0, 0};
        ClientToScreen(host.GetPlatformWindow(), &client);
        desk.Later([&] { desk.Press(VK_UP); }); // the last item
        desk.Later([&] { desk.Hold(VK_RETURN); });
        desk.Advance(100); // what follows input at once is taken for the program's own work
        desk.Click({client.x + 10, client.y - 8});
        desk.Advance(100);
        desk.Release(VK_RETURN);
        desk.Advance(600);
    }
};

} // namespace

TEST_P(TourTest, ARecordedTourEndsAsItDid)
{
    // Has to outlive the playback, which reads the script from it.
    TemporaryFolder const folder;
    UTF16String const script = folder / L"tour.xml";

    // Declared outside the block because the first host is gone before the playback begins.
    std::vector<std::string> notes;
    platform::Screenshot picture;
    {
        TourHost host(GetParam());
        // Starts once the host is open, so the playback can begin with another newly opened host.
        ActionRecorder::GetInstance().StartRecording(script);
        OpenPage(host, L"Text fields");
        desk.Click(At<UI_TextEdit>(L"UI_TextEdit"), 2);
        desk.Type(L"Take 7");
        desk.Press(VK_TAB);
        Note(host);

        OpenPage(host, L"Tabs");
        desk.Click(At<UI_TabItem>(L"Opacity"));
        Note(host);

        OpenPage(host, L"Automation");
        desk.Click(At<UI_Checkbox>(L"Loop"));
        desk.Advance(700);
        desk.Drag(At<UI_Slider>(L"Volume", {90, 10}), At<UI_Slider>(L"Volume", {40, 10}));
        Note(host);
        // Queued ahead of the right click, as the context menu holds up the code after it. Three
        // steps down and Enter choose the third item that can be selected.
        desk.Later([&] { desk.Press(VK_DOWN); });
        desk.Later([&] { desk.Press(VK_DOWN); });
        desk.Later([&] { desk.Press(VK_DOWN); });
        desk.Later([&] { desk.Press(VK_RETURN); });
        desk.Click(At<UI_Slider>(L"Volume", {90, 10}), 1, VK_RBUTTON);
        desk.Advance(700);
        Note(host);

        OpenPage(host, L"Colours");
        // The click on the button further down doesn't return before the dialog closes, so the
        // whole visit to the dialog is queued first. Each place is looked up when its step runs,
        // when the dialog is the active window.
        desk.Later([&] { desk.Advance(700); });
        desk.Later([&] { desk.Click(At<UI_TextEdit>(L"E57333"), 2); });
        desk.Later([&] { desk.Type(L"00FF00\t"); });
        desk.Later([&] { desk.Advance(700); });
        desk.Later([&] { desk.Click(At<UI_TextButton>(L"OK")); });
        desk.Click(At<UI_TextButton>(L"Pick in a Dialog..."));
        desk.Advance(700);
        Note(host);
        ActionRecorder::GetInstance().EndRecording(/*discard=*/false);
        notes = host.notes;
        picture = desk.GetScreenshot(host.GetPlatformWindow());
    }

    // Same scale and same first page as the recorded host. Its notes start empty and are filled by
    // the menu choices that the script repeats.
    TourHost host(GetParam());
    ActionPlayer::GetInstance().LoadActionsFromFile(script);
    ActionPlayer::GetInstance().StartPlaying();
    desk.Advance(60'000);
    EXPECT_FALSE(ActionPlayer::IsPlaying());
    // Two empty lists would be equal too, so this makes sure that there was something to compare.
    EXPECT_GT(notes.size(), 100u);
    EXPECT_EQ(host.notes, notes);
    EXPECT_TRUE(desk.GetScreenshot(host.GetPlatformWindow()).pixels == picture.pixels);
}

TEST_P(TourTest, ThePageRecordsAndPlays)
{
    TourHost host(GetParam());
    OpenPage(host, L"Automation");
    auto const* const loop = Find<UI_Checkbox>(host, L"Loop");
    ASSERT_TRUE(loop);
    // Records a single click on the box between the two buttons, which switches it on.
    for (auto const* const name : {L"Record", L"Loop", L"Stop"}) {
        desk.Click(At<UI_Button>(name));
        desk.Advance(1000);
    }
    EXPECT_EQ(loop->GetValue(), kCheckboxOn);
    desk.Click(At<UI_Button>(L"Play"));
    desk.Advance(1500);
    // The played click toggles the box again, from on to off, which shows that the playback really
    // reached it.
    EXPECT_TRUE(ActionPlayer::IsPlaying());
    EXPECT_EQ(loop->GetValue(), kCheckboxOff);
    desk.Advance(5000); // the click that ended the recording is played as well
    EXPECT_FALSE(ActionPlayer::IsPlaying());
    EXPECT_FALSE(ActionRecorder::IsRecording());
}

TEST_P(TourTest, WhatIsUnderThePointerStaysToBeCopied)
{
    TourHost host(GetParam());
    OpenPage(host, L"Automation");
    auto const* const shown = Find<UI_TextEdit>(host, L"Node");
    ASSERT_TRUE(shown);
    desk.MoveTo(At<UI_Checkbox>(L"Loop"));
    desk.Advance(1500);
    auto const text = shown->GetValue();
    EXPECT_NE(text.find(L"text = Loop"), text.npos);
    // Now the pointer rests on the field itself. If the field went on to describe what is under
    // the pointer, its text would change just as someone came to copy it.
    desk.MoveTo(GetPlace(*shown, {50, 50}));
    desk.Advance(1500);
    EXPECT_EQ(shown->GetValue(), text);
}

// With an empty prefix the tests are named after the fixture alone, with /0 for scale 1 and /1 for
// scale 2.
INSTANTIATE_TEST_SUITE_P(, TourTest, testing::Values(1.f, 2.f));
