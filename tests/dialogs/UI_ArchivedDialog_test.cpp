/*
 * Drives progress, paged and tab stop dialogs with simulated keys and mouse, and checks what they
 * show, which windows they disable and what their pages hear. Progress dialogs do not block: a
 * test calls BeginModal, acts, and calls EndModal itself. Dialogs that run their own loop get
 * their steps through InDialog beforehand, since the call that runs them returns only after they
 * close. Dialogs on the stack are marked with SetNeverDelete, because a reference count must not
 * delete them; the others live in counted pointers.
 */
#include "support/DialogTest.h"
#include "zylui/containers/UI_ScrollView.h"
#include "zylui/controls/UI_OwnerDrawButton.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/dialogs/UI_ArchivedPageBase.h"
#include "zylui/dialogs/UI_PagedDialog.h"
#include "zylui/dialogs/UI_ProgressDialog.h"
#include "zylui/dialogs/UI_TabStopDialog.h"
#include "zylui/lists/UI_ListBox.h"
#include "zylui/meters/UI_ProgressBar.h"
#include "zylui/sliders/UI_Slider.h"
#include "zylui/specials/UI_TabStop.h"

namespace zylui::dialogs {
namespace {

using controls::UI_StaticText;

class ArchivedDialogTest : public ui::OpenDialogTest {
protected:
    static UTF16String GetText(ui::UI_ArchivedDialog const& dialog, char const* id)
    {
        return dialog.GetControl<UI_StaticText>(id)->GetValue();
    }
};

// The content keeps its width of 363 in its own units while the window grows in pixels, to about
// 545 at 1.5 and 726 at 2. The scale is set before each dialog is built.
TEST_F(ArchivedDialogTest, ItsContentFillsTheWindowAtEachScale)
{
    for (float const scale : {1.f, 1.5f, 2.f}) {
        manager.SetScaleMatrix({{0, 0}, {scale, scale}});
        UI_ProgressDialog dialog(supplier, L"Export", L"", content.get(), false, true);
        dialog.SetNeverDelete();
        auto const root = dialog.GetNodeForID("UI_TransformSubView");
        EXPECT_NEAR(root->UI_GetLocalRectF(false).Width(), 363, 1);
        EXPECT_NEAR(dialog.UI_GetLocalRectF(false).Width(), 363 * scale, 1);
    }
}

TEST_F(ArchivedDialogTest, ShowsHowFarAJobHasCome)
{
    UI_ProgressDialog dialog(supplier, L"Export", L"Scene 1", content.get(), false, true);
    dialog.SetNeverDelete();
    dialog.BeginModal();
    struct {
        unsigned long current, total;
        // The edges of the sum: a total of 0 must not divide, 7 of 5 stops at 100% rather than
        // 140%, and 4000000000 of 4294967295 is 93.1%, where multiplying by 100 first would
        // overflow the 32 bits that unsigned long has on Windows.
        wchar_t const* percent;
    } const cases[] = {
        {0, 0, L"0%"}, {50, 100, L"50%"}, {4000000000ul, 4294967295ul, L"93%"}, {7, 5, L"100%"}};
    for (auto const& c : cases) {
        dialog.SetProgress(c.current, c.total, L"Soon");
        EXPECT_EQ(GetText(dialog, "PercentageField"), c.percent);
    }
    EXPECT_EQ(GetText(dialog, "EstimatedTimeField"), L"Soon");
    dialog.ShowPercentComplete(false);
    // Without the percentage its field is emptied, although half of the job is done.
    dialog.SetProgress(1, 2, L"");
    EXPECT_EQ(GetText(dialog, "PercentageField"), L"");

    // Return does not cancel a job; it takes a press on the button. IsClosed then tells the host
    // to stop, and the host still has to call EndModal.
    desk.Press(VK_RETURN);
    EXPECT_FALSE(dialog.IsClosed());
    Click(*dialog.GetNodeForID("CancelButton"));
    EXPECT_TRUE(dialog.IsClosed());
    dialog.EndModal();
}

// People see how it takes back what is done, and begin nothing else meanwhile.
TEST_F(ArchivedDialogTest, ACancelledJobStaysInViewUntilItsHostEndsIt)
{
    UI_ProgressDialog job(supplier, L"Export", L"", content.get(), false, /*cancellable=*/true);
    job.SetNeverDelete();
    job.BeginModal();
    Click(*job.GetNodeForID("CancelButton"));
    EXPECT_TRUE(job.IsClosed());
    EXPECT_TRUE(job.UI_IsShown());
    // IsClosed is true by now, yet the window underneath stays disabled until EndModal, so a host
    // has to call that after a cancel too.
    EXPECT_FALSE(window.UI_IsEnabled());
    job.EndModal();
    EXPECT_FALSE(job.UI_IsShown());
    EXPECT_TRUE(window.UI_IsEnabled());
}

TEST_F(ArchivedDialogTest, AJobThatGoesOnSaysSoInPlaceOfWhatItsHostWrote)
{
    UI_ProgressDialog job(supplier, L"Export", L"", content.get(), false, true);
    job.SetNeverDelete();
    job.BeginModal();
    // Half of the job in 10 seconds leaves another 10 at the same pace. The empty text passed to
    // SetProgress is what makes the dialog show its own estimate.
    desk.Advance(10000);
    // The second pass reports the same progress after the host has overwritten both fields. A
    // dialog that skipped its update because the numbers had not changed would still show
    // "Paused".
    for (int i = 0; i < 2; ++i) {
        job.SetProgress(50, 100, L"");
        EXPECT_EQ(GetText(job, "PercentageField"), L"50%");
        EXPECT_EQ(GetText(job, "EstimatedTimeField"), L"Estimated Time Remaining: 10 Seconds");
        for (char const* const id : {"PercentageField", "EstimatedTimeField"})
            job.GetControl<UI_StaticText>(id)->SetValue(L"Paused");
    }
    // Starts the count again in a dialog that is still open.
    job.Initialize(); // for the next one
    EXPECT_EQ(GetText(job, "PercentageField"), L"0%");
    job.EndModal();
}

TEST_F(ArchivedDialogTest, AJobShowsBeforeItsFirstStep)
{
    UI_ProgressDialog dialog(supplier, L"Export", L"", content.get(), false, true);
    dialog.SetNeverDelete();
    // Settles what is already waiting, so that the check below concerns what BeginModal leaves
    // behind.
    desk.Run();
    dialog.BeginModal();
    ui::OS_Window* const windows[] = {content.get(), dialog.GetViewContainer().get()};
    for (auto* const shown : windows) {
        // GetUpdateRgn needs an existing region to fill and returns NULLREGION if nothing waits to
        // be painted. No loop runs between BeginModal and this check, so both windows must have
        // been painted within that call. A job that begins with a long step would otherwise show
        // an empty frame.
        drawbot::ScOwnedGdiObject<HRGN> const waiting(CreateRectRgn(0, 0, 0, 0));
        EXPECT_EQ(GetUpdateRgn(shown->GetPlatformWindow(), waiting.Get(), FALSE), NULLREGION);
    }
    dialog.EndModal();
}

TEST_F(ArchivedDialogTest, AProgramMayEndWithAJob)
{
    UI_ProgressDialog dialog(supplier, L"Saving", L"", content.get(), false, true);
    dialog.SetNeverDelete();
    // The request to quit is already waiting when the job begins. Loops inside the dialog may come
    // across it, but must leave it for the program's own loop, or the program would never end.
    PostQuitMessage(7);
    dialog.BeginModal();
    dialog.EndModal();
    desk.Run();
    // Zeroed, so that an empty queue fails the comparison instead of leaving it to chance.
    MSG message = {};
    PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE);
    EXPECT_EQ(message.message, WM_QUIT);
}

TEST_F(ArchivedDialogTest, AJobThatFailsGivesTheWindowBack)
{
    // The exception skips EndModal, so releasing the last pointer while the stack unwinds is what
    // has to enable and activate the window again.
    auto const run = [this] {
        boost::intrusive_ptr<UI_ProgressDialog> const dialog(
            new UI_ProgressDialog(supplier, L"Export", L"", content.get(), false, true));
        dialog->BeginModal();
        EXPECT_FALSE(window.UI_IsEnabled());
        throw std::runtime_error("disk full");
    };
    EXPECT_THROW(run(), std::runtime_error);
    EXPECT_TRUE(window.UI_IsEnabled());
    EXPECT_EQ(GetActiveWindow(), window.GetPlatformWindow());
}

TEST_F(ArchivedDialogTest, NothingStopsAJobWhileItsCancelButtonIsDisabled)
{
    boost::intrusive_ptr<UI_ProgressDialog> const dialog(
        new UI_ProgressDialog(supplier, L"Export", L"", content.get(), false, true));
    dialog->BeginModal();
    // Disabling the button closes the other ways out as well: neither Escape nor Alt+F4 may
    // cancel. Once it is enabled, the same Alt+F4 does.
    dialog->DisableCancelButton(true);
    desk.Press(VK_ESCAPE);
    desk.Press(VK_F4, {VK_MENU});
    EXPECT_FALSE(dialog->IsClosed());
    dialog->DisableCancelButton(false);
    desk.Press(VK_F4, {VK_MENU});
    EXPECT_TRUE(dialog->IsClosed());
    dialog->EndModal();
}

TEST_F(ArchivedDialogTest, TheEndOfAJobLeavesDragsInOtherWindowsAlone)
{
    boost::intrusive_ptr<UI_ProgressDialog> dialog(
        new UI_ProgressDialog(supplier, L"Export", L"", content.get(), false, true));
    auto const slider = Show(new controls::UI_Slider(controls::kSliderPointsUp), {10, 10, 300, 20});
    slider->SetExtent({0, 100});
    // The job is over here, but the object lives on until its pointer is reset in the middle of
    // the drag.
    dialog->BeginModal();
    dialog->EndModal();
    MoveTo(*slider, {50, 10});
    desk.Hold(VK_LBUTTON);
    MoveTo(*slider, {150, 10});
    // Destroying the dialog must not take the mouse away from the slider. The slider is 300 wide
    // for 0 to 100: a drag that stopped here at 150 would leave about 50, while one that goes on
    // to 200 gives about 67. Hence the limit of 60.
    dialog.reset();
    MoveTo(*slider, {200, 10});
    desk.Release(VK_LBUTTON);
    EXPECT_GT(slider->GetValue(), 60);
}

TEST_F(ArchivedDialogTest, NoKeyClosesTheWindowUnderAJobThatCannotBeCancelled)
{
    UI_ProgressDialog dialog(supplier, L"Export", L"", content.get(), false, false);
    dialog.SetNeverDelete();
    dialog.BeginModal();
    // A job without a cancel button leaves the window under it active, so Alt+F4 reaches that
    // window, which must not close while the job runs.
    EXPECT_EQ(GetActiveWindow(), window.GetPlatformWindow());
    desk.Press(VK_F4, {VK_MENU});
    EXPECT_FALSE(dialog.IsClosed());
    dialog.EndModal();
    EXPECT_TRUE(window.UI_IsShown());
}

// Writes down what a page is told, with its number in front, such as "1ok", into a list that
// belongs to the test and has to outlive the page.
class TestPage : public UI_PageBase {
public:
    TestPage(unsigned long id, UTF16String const& name, std::vector<std::string>& heard)
        : UI_PageBase(id, name)
        , mHeard(heard)
    {
        mRoot->UI_SetLocalRectF({0, 0, 500, 100});
    }
    boost::intrusive_ptr<ui::UI_Node> GetRoot() override { return mRoot; }
    void OnDialogOK() override { Write("ok"); }
    void OnDialogCancel() override { Write("cancel"); }
    void OnPageActivated() override { Write("shown"); }
    void OnPageWillBeDeactivated() override { Write("hidden"); }

private:
    void Write(std::string const& what)
    {
        // Recorded before the throw, so that the list shows the call even though it fails. Since
        // each of the four notices throws, the tests also show that the dialog goes on to its
        // other pages.
        mHeard.push_back(std::to_string(GetPageID()) + what);
        throw std::runtime_error("page"); // which stops nobody
    }

    boost::intrusive_ptr<ui::UI_SubView> const mRoot{new ui::UI_SubView};
    std::vector<std::string>& mHeard;
};

TEST_F(ArchivedDialogTest, PagesAreChosenInTheListAndHearTheEnd)
{
    boost::intrusive_ptr<UI_PagedDialog> const dialog(
        new UI_PagedDialog(supplier, L"Preferences", content.get()));
    boost::intrusive_ptr<TestPage> const general(new TestPage(1, L"General", heard));
    dialog->AddPage(general);
    dialog->AddPage(new TestPage(2, L"A page whose name is far longer than the list", heard));
    dialog->UpdateDialogSizes();
    // Finding the size twice must not make the dialog grow. The page area is checked against the
    // 500 of the pages later on, so neither the second call nor the long name may widen it.
    dialog->UpdateDialogSizes();
    dialog->SetActivePage(1);
    EXPECT_EQ(general->GetRoot()->UI_GetParentNode()->ChildSize(), 2u);

    InDialog([&] {
        RectT<float> const area = general->GetRoot()->UI_GetParentNode()->UI_GetLocalRectF(false);
        EXPECT_NEAR(area.Width(), 500, 1);
        // Moves the choice to the second page. The next step is separate, so the dialog has
        // handled the key before its active page is read.
        desk.Press(VK_DOWN); // in the list
    });
    InDialog([&] {
        EXPECT_EQ(dialog->GetActivePageID(), 2u);
        desk.Press(VK_ESCAPE);
    });
    CloseInTheEnd();
    dialog->RunModalAndProcessResponse(/*focusPageList=*/true);
    // The page that is left hears of it before the next one is shown. Escape then tells both
    // pages, the hidden one too, and the active page gets no "hidden" at the end.
    EXPECT_EQ(PopHeard(),
        (std::vector<std::string>{"1shown", "1hidden", "2shown", "1cancel", "2cancel"}));
}

// Such as by Position(), where people left them
TEST_F(ArchivedDialogTest, PreferencesStayWhereTheirHostPutsThemWhenTheirSizeIsFound)
{
    for (bool const isPlaced : {false, true}) {
        boost::intrusive_ptr<UI_PagedDialog> const dialog(
            new UI_PagedDialog(supplier, L"Preferences", content.get()));
        if (isPlaced)
            dialog->UI_Move({30, 40});
        dialog->AddPage(new TestPage(1, L"General", heard));
        dialog->UpdateDialogSizes();
        // Read before Center moves the dialog. A dialog that nobody has placed should already be
        // where Center puts it for its new size; one moved to (30, 40) should still be there.
        PointT<Long32> const place = dialog->UI_GetGlobalStructureRect().GetOrigin();
        dialog->Center();
        PointT<Long32> const middle = dialog->UI_GetGlobalStructureRect().GetOrigin();
        EXPECT_EQ(place, isPlaced ? PointT<Long32>(30, 40) : middle);
    }
}

TEST_F(ArchivedDialogTest, PagesTooLargeForTheScreenScrollAboveTheButtons)
{
    // The work area ends at 728. At a scale of 1.5 the page is 675 pixels high, which leaves 53
    // for the frame and the buttons, so the page has to scroll.
    desk.SetScreens({{{0, 0, 1366, 768}, {0, 0, 1366, 728}, true, L""}});
    manager.SetScaleMatrix({{0, 0}, {1.5, 1.5}});
    boost::intrusive_ptr<UI_PagedDialog> const dialog(
        new UI_PagedDialog(supplier, L"Preferences", content.get()));
    boost::intrusive_ptr<TestPage> const page(new TestPage(1, L"General", heard));
    page->GetRoot()->UI_SetLocalRectF({0, 0, 400, 450});
    auto const last = Add<controls::UI_TextButton>(*page->GetRoot(), {10, 420, 80, 20});
    last->SetWantsKeyboardFocus(true);
    dialog->AddPage(page);
    dialog->UpdateDialogSizes();
    dialog->SetActivePage(1);
    auto const ok = dialog->GetNodeForID("OKButton");
    // Gives positions on the screen, so that nodes inside and outside the scrolled area can be
    // compared with each other and with the work area.
    auto const getBottom = [](ui::UI_Node const& node) {
        return node.UI_LocalToGlobalF(node.UI_GetLocalRectF(false)).Bottom();
    };
    InDialog([&] {
        EXPECT_LT(getBottom(*ok), 728);
        // The last button starts out scrolled away, below the OK button.
        EXPECT_GT(getBottom(*last), getBottom(*ok));
        desk.Press(VK_TAB); // from the list
    });
    InDialog([&] {
        // Reaching the button by Tab has to scroll it into view, so that it now ends above the OK
        // button.
        EXPECT_TRUE(last->UI_HasKeyboardFocus(/*leafOnly=*/false));
        EXPECT_LT(getBottom(*last), getBottom(*ok));
        desk.Press(VK_ESCAPE);
    });
    CloseInTheEnd();
    dialog->RunModalAndProcessResponse(/*focusPageList=*/true);
}

// Builds a page from the archive of the progress dialog, which has a node with a known name to
// look up.
class ArchivedPage : public UI_ArchivedPageBase {
public:
    explicit ArchivedPage(drawbot::SupplierInterface const* supplier)
        : UI_ArchivedPageBase(supplier, ui::UI_NodeManager::GetConst()->GetResourceManager(),
            L"UI_ProgressDialog", 1, L"Export", ui::NodeClassFactory())
    {
    }
    void OnDialogOK() override { }
    void OnDialogCancel() override { }
    ui::UI_Node* GetBar() const { return GetNodes_().at("ProgressBar"); }
};

TEST_F(ArchivedDialogTest, PagesFindTheirControls)
{
    boost::intrusive_ptr<ArchivedPage> const page(new ArchivedPage(supplier));
    // The node found by its name has to be the one in the page's own tree, and not a second copy.
    EXPECT_TRUE(page->GetBar()->UI_IsChildOf(*page->GetRoot()));
}

class TabStopDialogTest : public ArchivedDialogTest {
protected:
    // Keeps the stops in a plain vector that the tests can read. Reading and removing expect an
    // index that exists.
    class Stops : public controls::TabStopClientInterface {
    public:
        controls::TabStopInfo GetTabStop(int index) const override { return stops.at(index); }
        void SetTabStop(int index, controls::TabStopInfo stop) override
        {
            // Grows as far as the index needs and never shrinks: setting index 3 with one stop
            // stored makes four, and those between hold default values.
            stops.resize(std::max<std::size_t>(stops.size(), index + 1));
            stops.at(index) = stop;
        }
        void RemoveTabStop(int index) override { stops.erase(stops.begin() + index); }
        int GetTabStopCount() const override { return static_cast<int>(stops.size()); }

        std::vector<controls::TabStopInfo> stops;
    };

    // Declared before the dialog, whose initialiser uses it.
    boost::intrusive_ptr<Stops> const stops{new Stops};
    boost::intrusive_ptr<UI_TabStopDialog> const dialog{
        new UI_TabStopDialog(stops, supplier, L"Tabs", {0, 0}, 0, content.get())};
};

TEST_F(TabStopDialogTest, OneWayToJustifyIsAlwaysChosen)
{
    dialog->UI_Show(true);
    dialog->UI_Activate();
    auto const right = dialog->GetControl<controls::UI_OwnerDrawButton>("RightAlign");
    UTF16String name;
    accessibility::FindNameForAccessibleObject(right.get(), name);
    EXPECT_EQ(name, L"Right Tab");
    Click(*right);
    // The second click on the chosen button must leave it on, where a plain toggle would turn it
    // off and leave no way to justify chosen.
    Click(*right);
    EXPECT_EQ(right->GetValue(), controls::kButtonOn);
    EXPECT_EQ(dialog->GetControl<controls::UI_OwnerDrawButton>("LeftAlign")->GetValue(),
        controls::kButtonOff);

    // A press on the ruler adds a stop with the chosen justification. ASSERT ends the test if
    // there is none, before the first one is read.
    Click(*dialog->GetNodeForID("TabStop"), {100, 5});
    ASSERT_EQ(stops->stops.size(), 1u);
    EXPECT_EQ(stops->stops[0].justification, controls::TabStopInfo::kJustifyRight);
}

// And not all that people have set
TEST_F(TabStopDialogTest, EscapeClosesThePopupOfAStopFirst)
{
    auto* const ruler = dialog->GetControl<controls::UI_TabStop>("TabStop").get();
    HWND const popup = ruler->GetJustificationPopupWindow()->GetPlatformWindow();
    // The click, the key and the closing are separate steps, so that the dialog handles each
    // before the next looks at the result.
    InDialog([&] { Click(*ruler, {100, 5}); });
    InDialog([&] {
        EXPECT_TRUE(IsWindowVisible(popup));
        desk.Press(VK_ESCAPE);
    });
    InDialog([&] {
        EXPECT_FALSE(IsWindowVisible(popup));
        // Needed because the dialog is still open after Escape. The response stays kResponseNone,
        // which shows that the key answered the popup and not the dialog.
        dialog->PostClose();
    });
    dialog->RunModal();
    EXPECT_EQ(dialog->GetResponse(), ui::UI_DialogViewContainer::kResponseNone);
}

TEST_F(TabStopDialogTest, GrowsInWidthAlone)
{
    dialog->UI_Show(true);
    for (float const scale : {1.f, 2.f, 1.5f}) {
        manager.SetScaleMatrix({{0, 0}, {scale, scale}});
        // Read anew each time, since the scale and the drag before it have both changed the frame.
        RectT<Long32> const frame = dialog->UI_GetGlobalStructureRect();
        POINT const corner = {frame.Right() - 2, frame.Bottom() - 2};
        // Pulls the corner 90 pixels right and down from 2 inside the edge. Just the width may
        // follow: at a scale of 2 it ends above 700, while the height stays at 298, give or take
        // one.
        desk.Drag(corner, {corner.x + 90, corner.y + 90});
        PointT<Long32> const size = dialog->UI_GetLocalRect(false).GetSize();
        EXPECT_GT(size.x, 350 * scale);
        EXPECT_NEAR(size.y, 149 * scale, 1);
    }
}

} // namespace
} // namespace zylui::dialogs
