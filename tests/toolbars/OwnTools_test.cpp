/*
 * Lets a host's own classes, derived from tools, custom controls, settings windows and the bar
 * itself, take part in presses, drags, refills and editing. The tests act on them through the
 * simulated desk or by direct calls, then look at what a notifier heard or at which nodes are
 * still enabled, shown or alive. Where an override mixes its own steps with a call of the base,
 * the order of the two matters.
 */
#include "support/ToolBarTest.h"
#include "zylui/entry/UI_TextEdit.h"
#include "zylui/toolbars/ToolBarCustomPopupWindow.h"
#include "zylui/ui/MouseEvent.h"

namespace zylui::controls {

using ::testing::ElementsAre;

namespace {

// Tools, controls and bars of a host's own
class OwnToolsTest : public ToolBarTest {
protected:
    struct PlainTool : PictureToolBarItem {
        PlainTool()
            : PictureToolBarItem(L"Main", nullptr, nullptr)
        {
        }
    };
    template <class Item> boost::intrusive_ptr<Item> ShowTool(Item* item)
    {
        item->SetToolInfo(Make('A', 0, 0));
        return Show(item, {0, 0, 44, 25});
    }

    // The letter is the tool's identifier too: F keeps its width, and G may stretch from a least
    // width of 50. Each call makes a new record, which matters where a bar tells tools apart by
    // their records.
    static Tool MakeControl(RectT<float> const& size, bool stretches = false)
    {
        return ToolBarItemInfo::CreateCustomControl(stretches ? 'G' : 'F', 0, stretches, 0, 5, true,
            L"", L"", L"Find", /*enabled=*/true, size, stretches ? 50.f : 0.f, stretches,
            /*defaultButtonWidth=*/100, /*variableHeight=*/!stretches);
    }

    // One that the host makes for each document
    struct Field : UI_CustomControlWrapper {
        explicit Field(int number = 0)
            : document(number)
        {
            mEdit->UI_Show(true);
            ChildPushBack(mEdit);
        }
        // The field covers just the left 30 of the control. In one that is 60 wide, a press at 50
        // is therefore on the control but beside the field.
        void PlaceControls() override { mEdit->UI_SetLocalRectF({0, 0, 30, 20}); }

        int const document;
        boost::intrusive_ptr<UI_TextEdit> const mEdit{new UI_TextEdit};
    };
    Field& GetField() const
    {
        auto& view = GetView('F');
        return *view.ChildGetAs<Field>(view.ChildSize() - 1, /*plain=*/false);
    }
};

} // namespace

TEST_F(OwnToolsTest, AToolIsPreparedBeforeItHasItsRecordAndDecidesWhetherItIsEnabled)
{
    struct DocumentTool : PlainTool {
        void SetToolInfo(boost::intrusive_ptr<ToolBarItemInfo> info) override
        {
            ++given;
            PlainTool::SetToolInfo(info);
            // Comes after the base, as the state in the record could otherwise undo what the tool
            // itself decides.
            Enable(hasDocument);
        }
        void Enable(bool enable) override
        {
            told.push_back(enable);
            PlainTool::Enable(enable);
        }
        void SetDownState(bool down) override
        {
            // Toggling when the state is already right would turn the tool the wrong way, so
            // setting the same state twice changes nothing.
            if (down != GetDownState())
                ToggleDownState();
        }
        UTF16String GetToolTip() override { return hasDocument ? L"Save" : L"No document"; }

        bool hasDocument = false;
        int given = 0;
        std::vector<bool> told;
    };
    boost::intrusive_ptr<DocumentTool> const tool(new DocumentTool);
    tool->SetDownState(true);
    tool->SetEditingMode(true);
    tool->SetEditingMode(false);
    ShowTool(tool.get());
    EXPECT_FALSE(tool->IsEnabled());
    // The false is from the override's Enable(hasDocument). Whatever said true came before it, and
    // showing the tool adds nothing after it.
    EXPECT_THAT(tool->told, ElementsAre(true, false));
    EXPECT_EQ(tool->GetPictureButton()->UI_GetToolTip(), L"No document");

    tool->Enable(true);
    tool->SetDownState(false);
    tool->SetDownState(true);
    EXPECT_TRUE(tool->GetDownState());
    EXPECT_EQ(tool->given, 1);
}

TEST_F(OwnToolsTest, AToolSeesWhatItsButtonDidWithAPressAndTheMoveThatDragsIt)
{
    struct WatchingTool : PlainTool {
        bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override
        {
            // The base goes first, so that GetDownState tells what the button made of the press. A
            // press sets moves back to 0, so the count after the drag leaves out moves of the
            // earlier click.
            bool const isTaken = PlainTool::UI_DoMouseEvent(target, event);
            if (event.IsAction(ui::PointerEvent::kActionDown)) {
                presses.emplace_back(isTaken, GetDownState());
                moves = 0;
            }
            moves += event.IsAction(ui::PointerEvent::kActionMove);
            return isTaken;
        }
        std::vector<std::pair<bool, bool>> presses;
        int moves = 0; // since the press
    };
    auto const tool = ShowTool(new WatchingTool);
    tool->SetSpringLoaded(false);
    Click(*tool);
    EXPECT_THAT(tool->presses, ElementsAre(std::pair(true, true)));

    tool->SetEditingMode(true);
    desk.Drag(OnScreen(*tool, {20, 10}), {200, 400});
    desk.Run();
    EXPECT_GT(tool->moves, 0);
    EXPECT_FALSE(tool->GetToolInfo()->IsActiveControl()) << "It was dragged out.";
}

// The button of a search field's tool would take the keys from who wants to type there.
TEST_F(OwnToolsTest, APressOnAControlIsOneOnItsToolButOneInAFieldIsNot)
{
    bar->SetCreateCustomControlFunction(Callback(
        [](ULong32 const&) { return boost::intrusive_ptr<UI_CustomControlWrapper>(new Field); }));
    bar->AddToolBarItems({MakeControl({0, 0, 60, 22})}, /*replace=*/true);
    Click(GetField(), {50, 10});
    EXPECT_THAT(PopHeard(), ElementsAre("F"));
    Click(*GetField().mEdit);
    desk.Type(L"Harbour");
    EXPECT_EQ(GetField().mEdit->GetValue(), L"Harbour");
    EXPECT_THAT(PopHeard(), ElementsAre());
}

TEST_F(OwnToolsTest, ABarThatIsFilledForAnotherDocumentHasItsControls)
{
    int document = 1;
    // The number is read when the bar asks for a control, so the document of a Field tells at
    // which filling it was made.
    bar->SetCreateCustomControlFunction(Callback([&](ULong32 const&) {
        return boost::intrusive_ptr<UI_CustomControlWrapper>(new Field(document));
    }));
    auto const tool = MakeControl({0, 0, 60, 22});
    bar->AddToolBarItems({tool}, /*replace=*/true);
    document = 2;
    // The record is the same object as before, so the bar keeps the control made for it, and with
    // it the 1.
    bar->AddToolBarItems({tool}, /*replace=*/true);
    bar->ShowButtonEditor();
    CloseEditor(L"Cancel");
    UTF8String saved;
    bar->SerializeOutToString(saved);
    bar->SerializeInFromString(saved, /*replace=*/true);
    EXPECT_EQ(GetField().document, 1) << "The tool is the same one, with what people typed.";
    // The letter and size are the same, but the record is new, and so is its control, which reads
    // the 2.
    bar->AddToolBarItems({MakeControl({0, 0, 60, 22})}, /*replace=*/true);
    EXPECT_EQ(GetField().document, 2);
}

TEST_F(OwnToolsTest, AControlThatSaysOnlyItsWidthOrNoneHasRoom)
{
    bar->SetGetControlHeightFunction(Callback([](ULong32, float& height) { height = 30; }));
    bar->AddToolBarItems({MakeControl({0, 0, 120, 0}), MakeControl({}, /*stretches=*/true)}, true);
    EXPECT_EQ(GetShown(), "FG");
    EXPECT_EQ(GetView('F').UI_GetLocalRectF(false).GetSize(), PointT<float>(120, 30));
    // G takes what F leaves, 300 - 120, less one. The row needs 120 + 50 = 170, as G counts there
    // with its least width.
    EXPECT_EQ(GetView('G').UI_GetLocalRectF(false).Width(), 179); // of 300
    EXPECT_EQ(bar->GetRowNeededWidth(0), 170);
    bar->ShowButtonEditor();
    EXPECT_EQ(bar->GetRowHeight(0, /*withGap=*/false), 30) << "What lies below does not jump.";
}

// Such as one by which people drag the window
TEST_F(OwnToolsTest, ABarGetsThePressesThatNoToolTakes)
{
    struct Bar : UI_ToolBar {
        using UI_ToolBar::UI_ToolBar;
        // Presses arrive here once the tools have passed them up untaken. Returning true takes a
        // press, while other events are left to go on.
        bool UI_DoMouseEvent(ui::UI_Node*, ui::MouseEvent const& event) override
        {
            bool const isPress = event.IsAction(ui::PointerEvent::kActionDown);
            presses += isPress;
            return isPress;
        }
        int presses = 0;
    };
    auto const derived = Show(new Bar(L"Derived"), {0, 100, 400, 56});
    derived->SetButtonClickNotifier(Callback([this](ULong32) { heard.push_back("tool"); }));
    derived->AddToolBarItems(MakeAll("AB"), /*replace=*/true);
    Click(*GetWell(*derived).ChildGet(0));
    EXPECT_THAT(PopHeard(), ElementsAre("tool"));
    EXPECT_EQ(derived->presses, 0);
    Click(*derived, {5, 5});
    EXPECT_EQ(derived->presses, 1);
}

// People press the plus button while a tool's settings are open, which stay.
TEST_F(OwnToolsTest, TheEditorOpensInFrontOfAToolsSettings)
{
    struct Settings : ToolBarCustomPopupWindow {
        using ToolBarCustomPopupWindow::ToolBarCustomPopupWindow;
        PointT<Long32> GetPreferredSize() override { return {500, 300}; }
    };
    Fill("AB");
    boost::intrusive_ptr<Settings> const settings(
        new Settings(bar->GetToolBarID(), bar->UI_GetDrawSupplier(), bar.get(), 'A'));
    bar->ShowToolSettingsDialog(settings);
    EXPECT_EQ(settings->UI_GetLocalRectF(false).GetSize(), PointT<float>(500, 300));
    OpenEditor();
    ASSERT_TRUE(FindEditor());
    EXPECT_TRUE(settings->UI_IsShown());
    CloseEditor(L"OK");
    EXPECT_FALSE(FindEditor());
}

// A panel may hide rather than close, and also for as long as its dialog is open.
TEST_F(OwnToolsTest, TheWindowWaitsWhileAToolsSettingsShow)
{
    Fill("AB");
    auto const field = Show(new UI_TextEdit, {0, 0, 100, 20});
    auto const open = [this] {
        // Held weakly, so that testing the pointer tells whether the bar still keeps the window.
        ui::WeakNode<ToolBarCustomPopupWindow> const settings(new ToolBarCustomPopupWindow(
            bar->GetToolBarID(), bar->UI_GetDrawSupplier(), bar.get(), 'A'));
        bar->ShowToolSettingsDialog(settings.Get());
        return settings;
    };
    auto const settings = open();
    // The second round shows that this works more than once: the field checked at its start was
    // disabled by the UI_Show(true) of the first.
    for (int i = 1; i <= 2; ++i) {
        EXPECT_FALSE(field->UI_IsEnabled());
        settings->UI_Show(false);
        desk.Advance(150);
        EXPECT_TRUE(field->UI_IsEnabled());
        ASSERT_TRUE(settings) << "It may come again.";
        settings->UI_Show(true);
        desk.Advance(150);
    }
    settings->UI_Show(false);
    desk.Advance(150);
    bar->ShowToolSettingsDialog(settings.Get());
    EXPECT_TRUE(settings->UI_IsShown());

    auto const next = open();
    desk.Advance(150);
    // The new window takes the place of the hidden one, which is destroyed, and the field now
    // waits for the new one.
    EXPECT_FALSE(settings);
    EXPECT_TRUE(next->UI_IsShown());
    EXPECT_FALSE(field->UI_IsEnabled());
    bar->ClosePopupWindow();
    EXPECT_FALSE(next);
    EXPECT_TRUE(field->UI_IsEnabled());
}

TEST_F(OwnToolsTest, ABarMayHideAToolsSettingsInAnswerToThem)
{
    struct Settings : ToolBarCustomPopupWindow {
        using ToolBarCustomPopupWindow::CloseWindow;
        using ToolBarCustomPopupWindow::ToolBarCustomPopupWindow;
    };
    struct Bar : UI_ToolBar {
        using UI_ToolBar::UI_ToolBar;
        void PopupWindowClosing() override
        {
            // Hiding the window from within the notice of its closing may bring the same notice
            // again. The count ends such a loop at 10, so a failure shows as a wrong number
            // instead of a hang.
            if (++closings < 10) // else it might go on for ever
                settings->UI_Show(false);
            if (callsBase)
                UI_ToolBar::PopupWindowClosing();
        }
        boost::intrusive_ptr<Settings> settings;
        bool callsBase = false;
        int closings = 0;
    };
    auto const derived = Show(new Bar(L"Derived"), {0, 100, 400, 56});
    derived->settings =
        new Settings(derived->GetToolBarID(), derived->UI_GetDrawSupplier(), derived.get(), 'A');
    for (int i = 1; i <= 2; ++i) {
        // In the first round the override leaves out the base, in the second it calls it; the
        // other bar must be enabled again either way.
        derived->callsBase = i == 2;
        derived->ShowToolSettingsDialog(derived->settings);
        EXPECT_FALSE(bar->UI_IsEnabled());
        derived->settings->CloseWindow();
        desk.Advance(150);
        EXPECT_TRUE(bar->UI_IsEnabled());
        EXPECT_EQ(derived->closings, i);
    }
}

// Its panel is made anew once people have arranged the tools.
TEST_F(OwnToolsTest, ABarMayLeaveItsWindowAsTheEditorCloses)
{
    struct Bar : UI_ToolBar {
        using UI_ToolBar::UI_ToolBar;
        void PopupWindowClosing() override
        {
            // This takes the bar itself out of its panel in the middle of its own method. The next
            // line still runs on it, so the caller has to hold a reference until the method
            // returns.
            dynamic_cast<ui::UI_Container&>(*UI_GetParentNode()).DeleteChildren();
            UI_ToolBar::PopupWindowClosing();
        }
    };
    auto const panel = Add(*content, {0, 100, 400, 56});
    // The pointer from Add ends with the statement, which leaves the bar to its panel; a pointer
    // kept here would hide that the bar was destroyed too early.
    Add<Bar>(*panel, {0, 0, 400, 56}, L"Derived")->ShowButtonEditor();
    EXPECT_FALSE(bar->UI_IsEnabled());
    CloseEditor(L"OK");
    EXPECT_FALSE(FindEditor());
    EXPECT_TRUE(bar->UI_IsEnabled());
}

} // namespace zylui::controls
