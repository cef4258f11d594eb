/*
 * Runs a dialog in which a list chooses the one page to be seen. AddPage appends to mPages and to
 * the list together, so a row number is also the index of its page. A selected row and a page ID
 * both lead to the SetActivePage that takes a page, which tells and hides the old page, then shows
 * and tells the new one. UpdateDialogSizes measures the pages added so far and gives their roots a
 * parent, so it belongs after the last AddPage.
 */
#include "zylui/dialogs/UI_PagedDialog.h"

#include "GetScreenSize.h"
#include "Named.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylui/containers/UI_ScrollView.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/drawbot/FontP.h"
#include "zylui/lists/UI_ListBox.h"
#include "zylui/sliders/UI_ScrollBar.h"
#include "zylui/themes/DefaultTheme.h"
#include "zylui/themes/Theme.h"

#include <cmath>

namespace zylui::dialogs {

using zylcore::utility::HoldIfCounted;

namespace {

constexpr char kPagedDialog[] = "UI_PagedDialog";

utility::ResourceManager const* GetResources(
    utility::ResourceManager const* resources, UTF8String const* name)
{
    // The caller's resources count only together with a name. The constructor picks the resource
    // name by the same test, so the two fit each other.
    return resources && name ? resources : ui::UI_NodeManager::GetConst()->GetResourceManager();
}

ui::NodeClassFactory MakePageList(UTF16String const& title)
{
    // The title is captured by copy, so the factory doesn't depend on the caller's string.
    return [title](UTF16String const& className) -> boost::intrusive_ptr<ui::UI_Node> {
        if (className != L"zylui::dialogs::PageList")
            return nullptr;
        return new Named<controls::UI_ListBox>(title, /*horizontal=*/false,
            /*showCheckbox=*/false, /*trackHighlight=*/false, /*wrap=*/false);
    };
}

// Errors are reported, since a page can't stop what it hears of.
void Tell(UI_PageBase& page, void (UI_PageBase::*news)())
{
    zylcore::config::ErrorManager::Get().Run([&] { (page.*news)(); });
}

void ShowPage(UI_PageBase& page, bool show)
{
    if (auto const root = page.GetRoot())
        root->UI_Show(show);
}

} // namespace

UI_PagedDialog::UI_PagedDialog(drawbot::SupplierInterface const* supplier, UTF16String const& title,
    ui::DialogParent parent, utility::ResourceManager const* resources,
    UTF8String const* resourceName)
    : UI_ArchivedDialog(supplier, GetResources(resources, resourceName),
        resources && resourceName ? *resourceName : kPagedDialog, title, parent, /*center=*/true,
        /*resizable=*/false, {0, 0}, MakePageList(title), /*frameless=*/false, Flags<ULong32>(1))
{
    SetButtons(GetControl<controls::UI_TextButton>("OKButton"),
        GetControl<controls::UI_TextButton>("CancelButton"));
    mList = GetControl<controls::UI_ListBox>("PageChooserList");
    mList->Init();
    mList->SetItemSelectedCallback(mHeard.Add([this] { ShowSelectedPage_(); }));
    mPageArea = GetControl<ui::UI_SubView>("PageSubView");
}

UI_PagedDialog::~UI_PagedDialog() = default;

void UI_PagedDialog::AddPage(Page_ page)
{
    // The page is stored before its row appears, so a selection heard while the row is appended
    // would find it. It stays hidden until it becomes active.
    mPages.push_back(page);
    ShowPage(*page, false);
    mList->AppendItem(page->GetName());
}

void UI_PagedDialog::ShowSelectedPage_()
{
    // An empty selection changes nothing, and a row past the end of mPages is never used as an
    // index.
    auto const& selected = mList->GetSelectedItems();
    if (!selected.empty() && *selected.begin() < mPages.size())
        SetActivePage(mPages[*selected.begin()]);
}

// Each step may run the pages' own code, which may go on to another page.
void UI_PagedDialog::SetActivePage(Page_ page)
{
    // This also ends the round trip through the list: selecting the row of the active page calls
    // ShowSelectedPage_, which comes back here with the same page.
    if (!page || page == mActivePage)
        return;
    // Code run by the pages may release the dialog, whose members are still used below.
    auto const keepAlive = HoldIfCounted(this);
    if (Page_ const before = mActivePage) {
        Tell(*before, &UI_PageBase::OnPageWillBeDeactivated);
        // The old page's handler has already gone to another page, so this earlier request gives
        // way to it.
        if (before != mActivePage)
            return;
        // Set before the old page is hidden, so that the test after it can notice a change made
        // while hiding.
        mActivePage = page;
        ShowPage(*before, false);
        if (page != mActivePage)
            return;
    }
    mActivePage = page;
    // The pages share one scroll view. Without this the new page would appear scrolled as far as
    // the last one.
    if (mScrollView)
        mScrollView->ScrollIntoView({0, 0, 0, 0}, /*updateNow=*/false);
    ShowPage(*page, true);
    Tell(*page, &UI_PageBase::OnPageActivated);
}

void UI_PagedDialog::SetActivePage(unsigned long pageID)
{
    auto const keepAlive = HoldIfCounted(this);
    auto const found = std::find_if(mPages.begin(), mPages.end(),
        [pageID](Page_ const& page) { return page->GetPageID() == pageID; });
    if (found == mPages.end())
        return;
    // Row and page are copied out first, since code run by SetActivePage may add pages and so
    // invalidate the iterator.
    auto const row = static_cast<unsigned long long>(found - mPages.begin());
    Page_ const page = *found;
    SetActivePage(page);
    if (page == mActivePage) // else it sent people on to another one
        mList->SelectItem(row, /*replace=*/true, /*select=*/true);
}

float UI_PagedDialog::GetNeededListWidth_() const
{
    constexpr float kBesideNames = 10;
    drawbot::FontP const font(UI_GetDrawSupplier(), ui::GetFontName(0).c_str(), L"",
        mList->UI_GetCurrentTheme()->GetFontSize(controls::UI_ControlView::DefaultTextSizeId()));
    // The present width is the lower limit, so the list never shrinks. A name that measures 120
    // asks for 130.
    float width = mList->UI_GetLocalRectF(true).Width();
    for (Page_ const& page : mPages) {
        UTF16String const name = page->GetName();
        if (!name.empty())
            width = std::max(width, font->MeasureStringWidth(name.c_str(), -1) + kBesideNames);
    }
    return width;
}

void UI_PagedDialog::UpdateDialogSizes()
{
    // Has to be read before the sizes change. Only a hidden dialog that still stands in the middle
    // is centred again.
    bool const staysInMiddle = !UI_IsShown() && UI_GetGlobalStructureRect() == GetMiddle_();
    RectT<float> area = mPageArea->UI_GetLocalRectF(true);
    RectT<float> list = mList->UI_GetLocalRectF(true);
    float const growth = GetNeededListWidth_() - list.Width();
    // The list takes its extra width from the page area. With a list of 100, a need of 130.4 and
    // an area at 110 that is 300 wide, the list becomes 131 wide and the area moves to 141 with a
    // width of 270.
    if (growth > 0) {
        list.SetWidth(std::ceil(list.Width() + growth));
        mList->UI_SetLocalRectF(list);
        area = {std::ceil(area.Left() + growth), area.Top(), std::ceil(area.Width() - growth),
            area.Height()};
        mPageArea->UI_SetLocalRectF(area);
    }

    PointT<float> largest{0, 0};
    for (Page_ const& page : mPages) {
        if (auto const root = page->GetRoot()) {
            PointT<float> const size = root->UI_GetLocalRectF(false).GetSize();
            largest = {std::max(largest.x, size.x), std::max(largest.y, size.y)};
        }
    }
    PointT<float> frame(UI_GetWindowChromeSize());
    GetViewContainer()->UI_GetInverseScaleMatrix().Transform(frame);
    PointT<float> const besidePages = GetRoot()->UI_GetLocalRectF(true).GetSize() - area.GetSize();
    PointT<float> const room = GetScreenSize(*this) - frame - besidePages;
    // One direction without enough room is enough to scroll, and the bar is then added to both.
    // With room for 800 by 600, pages of 500 by 700 and a bar of 15, the page area gets 515 by
    // 600.
    bool const scrolls = largest.x > room.x || largest.y > room.y;
    float const bar = scrolls ? controls::UI_ScrollBar::GetDefaultSize() : 0;
    SetContentSize(besidePages
        + PointT<float>(std::min(largest.x + bar, room.x), std::min(largest.y + bar, room.y)));
    if (staysInMiddle)
        Center();
    // Comes after the content size is set, because the scroll view copies the page area's
    // rectangle.
    PlacePages_(largest, scrolls);
}

void UI_PagedDialog::PlacePages_(PointT<float> size, bool scrolls)
{
    if (scrolls && !mScrollView) {
        mScrollView = new controls::UI_ScrollView;
        mPageArea->ChildPushBack(mScrollView);
    }
    ui::UI_SubView& parent = scrolls ? *mScrollView->GetContentView() : *mPageArea;
    for (Page_ const& page : mPages) {
        auto const root = page->GetRoot();
        if (!root)
            continue;
        // Each page gets the largest page's size. Its root changes parents only when scrolling
        // begins or ends, so repeated calls don't append it again.
        root->UI_SetLocalRectF({{0, 0}, size});
        if (root->UI_GetParentNode() != &parent)
            parent.ChildPushBack(root);
    }
    if (!mScrollView)
        return;
    mScrollView->UI_Show(scrolls);
    mScrollView->UI_SetLocalRectF(mPageArea->UI_GetLocalRectF(false));
    mScrollView->SetContentRectF({{0, 0}, size});
    mScrollView->Update();
}

void UI_PagedDialog::RunModalAndProcessResponse(bool focusPageList)
{
    auto const keepAlive = HoldIfCounted(this);
    if (focusPageList)
        SetInitialFocus(mList);
    RunModal();
    bool const accepted = GetResponse() == ui::UI_DialogViewContainer::kResponseOK;
    // Any answer but OK counts as Cancel. The loop runs over a copy, since a page's handler may
    // change mPages.
    for (Page_ const& page : std::vector<Page_>(mPages))
        Tell(*page, accepted ? &UI_PageBase::OnDialogOK : &UI_PageBase::OnDialogCancel);
}

} // namespace zylui::dialogs
