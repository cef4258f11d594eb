#include "zylui/progress/ProgressCategoryViewController.h"

#include "PacedProgressBar.h"
#include "StatusTree.h"
#include "zylcore/numbers/Numbers.h"
#include "zylui/containers/UI_ScrollView.h"
#include "zylui/drawbot/ShapeHelpers.h"
#include "zylui/lists/UI_MultiColumnTreeHeaderRow.h"
#include "zylui/progress/ProgressCategoryContainer.h"

#include <boost/make_shared.hpp>

namespace zylui::utility {

using controls::TreeRowP;
using controls::UI_MultiColumnTree;
using controls::UI_StaticText;
using zylcore::threads::CurrentThreadIsMainThread;

namespace {

constexpr float kRowHeight = 18;

constexpr char kNameTitle[] = "$$$/zylui/utility/ProgressCategory/ProgressItemTree/Column0=Name";
constexpr char kStatusTitle[] =
    "$$$/zylui/utility/ProgressCategory/ProgressItemTree/Column1=Status";
constexpr char kCompleteText[] =
    "$$$/zylui/utility/ProgressCategory/ProgressCategoryViewController/Status=Complete";

// A job that stopped on its way and can go on keeps its controls.
bool IsOver(ProgressItem const& item)
{
    return item.IsComplete()
        && !(item.GetProgressState() == ProgressItem::kProgressStateStopped
            && item.SupportsPauseAndResume()
            && GetPercent(item.GetValue(), item.GetMaxValue()) < 100);
}

// As if the job went on at the speed that it has had so far
ULong32 GetSecondsLeft(double elapsed, float percent)
{
    constexpr double kMost = 999 * 3600; // the digits that there is room for
    double const share = percent > 0 ? percent : 1;
    return static_cast<ULong32>(std::clamp(100 / share * elapsed - elapsed + 0.5, 0., kMost));
}

// "01h:02", "12:34"
UTF16String GetTimeText(ULong32 seconds)
{
    auto const withTwoDigits = [](ULong32 number) {
        return zylcore::utility::NumberToString(number, 2, 0, Flags<unsigned short>());
    };
    ULong32 const minutes = seconds / 60;
    if (minutes >= 60)
        return withTwoDigits(minutes / 60) + L"h:" + withTwoDigits(minutes % 60);
    return withTwoDigits(minutes) + L':' + withTwoDigits(seconds % 60);
}

} // namespace

ProgressCategoryViewController::ProgressCategoryViewController(
    drawbot::SupplierInterface const* supplier)
    : mTree(new StatusTree(kRowHeight, /*titleWidth=*/160, supplier))
    , mProgressBar(new PacedProgressBar(mHeard.Add([this] { UpdateControls(); })))
    , mTimeText(new UI_StaticText)
    , mPercentText(new UI_StaticText)
    , mSupplier(supplier)
{
    auto* const header = new controls::UI_MultiColumnTreeHeaderRow(mTree.get()); // which it keeps
    header->SetColumnName(header->GetColumnAt(kTitleColumn), LocalizeString(kNameTitle));
    header->SetColumnName(header->GetColumnAt(kStatusColumn), LocalizeString(kStatusTitle));
    header->ShowSortIndicator(false);
    header->SetAllowUserColumnMove(false);
    mTree->SetRowSortingFunction(nullptr); // the jobs stay in their order
    mTree->SetShowBorder(false); // it lies in another tree

    mTree->SetDrawCellOfRowCallback(
        mHeard.Add([this](drawbot::Drawbot* drawbot, TreeRowP row, ULong32 column,
                       RectT<float> cell) { OnDrawCellOfRow(drawbot, row, column, cell); }));
    mTree->SetAccessibleCellDataFunction(
        mHeard.Add([this](TreeRowP row, ULong32 column) { return GetCellText_(row, column); }));
    mTree->SetRowVisibilityChangedCallback(
        mHeard.Add([this](TreeRowP row) { OnRowVisibilityChanged(row); }));
    mTree->SetColumnResizedCallback(
        mHeard.Add([this](ULong32 column, float width) { OnColumnResized(column, width); }));

    mProgressBar->UI_SetLayoutBinding(Flags<unsigned char>(ui::UI_SubView::kBindRightEdge));
    mPercentText->UI_SetLayoutBinding(
        Flags<unsigned char>(ui::UI_SubView::kBindLeftEdge | ui::UI_SubView::kBindRightEdge));
}

ProgressCategoryViewController::~ProgressCategoryViewController() = default;

ProgressCategoryViewController::ItemRowEntry* ProgressCategoryViewController::FindEntry_(
    TreeRowP const& row)
{
    auto const found = mEntriesByRow.find(row);
    return found == mEntriesByRow.end() ? nullptr : found->second;
}

ProgressCategoryViewController::ItemRowEntry* ProgressCategoryViewController::FindEntry_(
    boost::shared_ptr<ProgressItemViewController> const& controller)
{
    auto const found = std::find_if(mItemEntries.begin(), mItemEntries.end(),
        [&](auto const& entry) { return entry.second.controller == controller; });
    return !controller || found == mItemEntries.end() ? nullptr : &found->second;
}

// The tree

void ProgressCategoryViewController::AttachProgressItemTree(
    boost::intrusive_ptr<ui::UI_SubView> const& parent,
    boost::intrusive_ptr<ProgressCategory> const& category)
{
    if (!parent)
        return;
    mCategory = category;
    for (auto const& item : category->GetProgressItems())
        AttachProgressItem(item);
    SetTreeSize_(parent->UI_GetLocalRectF(false).GetSize());
    mTree->UI_Show(true);
    mTree->UI_SetLayoutBinding(
        Flags<unsigned char>(ui::UI_SubView::kBindRightEdge | ui::UI_SubView::kBindBottomEdge));
    parent->UI_SetLayoutsChildren(true);
    parent->ChildPushBack(mTree);
    mTree->SortTree();
    mProgressBar->ShowNews();
}

void ProgressCategoryViewController::AttachProgressItem(
    boost::intrusive_ptr<ProgressItem> const& item)
{
    boost::weak_ptr<ProgressCategoryViewController> const weakSelf = shared_from_this();
    auto const [place, isNew] = mItemEntries.try_emplace(item);
    if (!isNew)
        return;
    ItemRowEntry& entry = place->second;
    entry.row = mTree->CreateAndAppendRow(nullptr, /*noLayout=*/true, /*isOpen=*/true);
    entry.item = item;
    mEntriesByRow[entry.row] = &entry;
    mTree->MakeRoomForTitle(item->GetTitle());
    item->SetProgressItemChangedNotificationFxn(
        entry.heard.Add([weakSelf, &entry](auto const&, UTF16String const& statusMessage) {
            if (auto const self = weakSelf.lock())
                self->OnProgressValueChanged(entry, statusMessage);
        }));
}

void ProgressCategoryViewController::OnProgressValueChanged(
    ItemRowEntry& entry, UTF16String const& statusMessage)
{
    mProgressBar->Report();
    // A host makes the job first, and then says what it can do.
    if (entry.canCancel != entry.item->SupportsCancelation()
        || entry.canPause != entry.item->SupportsPauseAndResume())
        AttachProgressItemControls(entry);
    if (!entry.controller)
        return;
    if (!IsOver(*entry.item)) {
        ProgressItemViewController::WeakRefToStrongRef_OnProgressValueChanged(
            entry.controller, entry.item, statusMessage);
        return;
    }
    entry.controller->HideProgressItemControls();
    if (auto const cell = entry.row->GetCellView(kStatusColumn))
        cell->UI_InvalidateAll(); // which paints what the job says last
}

void ProgressCategoryViewController::UpdateSize(RectT<float> const& rect)
{
    if (rect.IsEmpty())
        return;
    SetTreeSize_(rect.GetSize());
    PlaceStatusControls_();
}

void ProgressCategoryViewController::SetTreeSize_(PointT<float> const& parentSize)
{
    mTree->UI_SetLocalRectF(
        {kStatusMargin, kStatusMargin, std::max(0.f, parentSize.x - 2 * kStatusMargin),
            std::max(0.f, parentSize.y - 2 * kStatusMargin)});
    mTree->FitTitles();
}

// Widths that follow a cell down to nothing would not find back.
void ProgressCategoryViewController::OnColumnResized(ULong32 column, float)
{
    if (column != kStatusColumn)
        return;
    auto const keepAlive = weak_from_this().lock();
    controls::TreeRowList const rows = mTree->GetVisibleRows();
    for (auto const& row : rows)
        OnRowVisibilityChanged(row);
}

void ProgressCategoryViewController::OnRowVisibilityChanged(TreeRowP row)
{
    if (ItemRowEntry* const entry = FindEntry_(row))
        AttachProgressItemControls(*entry);
}

void ProgressCategoryViewController::AttachProgressItemControls(ItemRowEntry& entry)
{
    auto const cell = entry.row->GetCellView(kStatusColumn);
    if (!cell)
        return; // it is out of view
    cell->UI_SetLayoutsChildren(true);
    if (!entry.controller)
        entry.controller = boost::make_shared<ProgressItemViewController>(mSupplier);

    ProgressItem const& item = *entry.item;
    boost::weak_ptr<ProgressCategoryViewController> const weakSelf = weak_from_this();
    ProgressItemViewController::CancelFunction cancel;
    if (entry.canCancel = item.SupportsCancelation(); entry.canCancel)
        cancel = [weakSelf](boost::shared_ptr<ProgressItemViewController> const& controller) {
            if (auto const self = weakSelf.lock())
                self->OnProgressItemCanceled(controller);
        };
    ProgressItemViewController::PauseResumeFunction pauseResume;
    if (entry.canPause = item.SupportsPauseAndResume(); entry.canPause)
        pauseResume = [weakSelf](boost::shared_ptr<ProgressItemViewController> const& controller,
                          ProgressItem::ProgressState& state) {
            if (auto const self = weakSelf.lock())
                self->OnProgressItemPausedOrResumed(controller, state);
        };
    entry.controller->AttachProgressItemControls(cell, cancel, pauseResume, item.GetValue(),
        item.GetMaxValue(), item.GetProgressState(), item.GetMessageToShow_());
    if (IsOver(item))
        entry.controller->HideProgressItemControls();
}

void ProgressCategoryViewController::OnDrawCellOfRow(
    drawbot::Drawbot* drawbot, TreeRowP row, ULong32 column, RectT<float> cellRect)
{
    ItemRowEntry const* const entry = FindEntry_(row);
    if (entry && entry->controller && column == kStatusColumn && IsOver(*entry->item))
        entry->controller->HideProgressItemControls();
    mTree->DrawText(drawbot, cellRect, GetCellText_(row, column));
}

// The controls of a job that goes on say the rest.
UTF16String ProgressCategoryViewController::GetCellText_(TreeRowP const& row, ULong32 column)
{
    ItemRowEntry const* const entry = FindEntry_(row);
    if (entry && column == kTitleColumn)
        return entry->item->GetTitle();
    if (!entry || column != kStatusColumn || !IsOver(*entry->item))
        return {};
    UTF16String const status = entry->item->GetStatusMessage();
    return status.empty() ? LocalizeString(kCompleteText) : status;
}

// What happens

void ProgressCategoryViewController::OnProgressItemAdded(
    boost::intrusive_ptr<ProgressItem> const& item)
{
    if (!CurrentThreadIsMainThread())
        return;
    AttachProgressItem(item);
    mTree->LayoutAfterRemoveRow(); // that after appending one scrolls there
}

void ProgressCategoryViewController::OnProgressItemRemoved(
    boost::intrusive_ptr<ProgressItem> const& item)
{
    if (!CurrentThreadIsMainThread())
        return;
    auto const entry = mItemEntries.find(item);
    if (entry == mItemEntries.end())
        return;
    TreeRowP const row = entry->second.row;
    mEntriesByRow.erase(row);
    mItemEntries.erase(entry);
    RemoveRow(row);
    mProgressBar->Report();
}

// The rows in view stay, for people may be about to press a button there.
void ProgressCategoryViewController::RemoveRow(TreeRowP const& row)
{
    constexpr float kRowStep = kRowHeight + 1; // with the line below it

    controls::UI_ScrollView& view = *mTree->GetScrollView();
    bool const isAbove = mTree->GetOpenedRowIndex(row) < mTree->GetFirstVisibleOpenedRowIndex();
    float const top = view.GetViewedContentRectF().Top() - (isAbove ? kRowStep : 0);
    mTree->RemoveRow(row, /*topLevelOnly=*/true, /*noLayout=*/false);
    view.OffsetScroll({0, view.GetViewedContentRectF().Top() - top}, nullptr, nullptr, false);
}

void ProgressCategoryViewController::OnProgressItemCanceled(
    boost::shared_ptr<ProgressItemViewController> const& controller)
{
    ItemRowEntry const* const entry = FindEntry_(controller);
    if (!entry)
        return;
    auto const keepAlive = weak_from_this().lock();
    auto const item = entry->item; // the answer may take a while, and the row may go
    if (!item->DoCancelProgress())
        return;
    if (controller->HasKeyboardFocus_())
        FocusNeighbourOf_(controller);
    ProgressCategoryContainer::GetInstance().RemoveProgressItem(item);
    if (mCategory) // may be the host's own, which is not in the container
        mCategory->RemoveProgressItem(item);
}

// The next job that can be cancelled, else the one before
void ProgressCategoryViewController::FocusNeighbourOf_(
    boost::shared_ptr<ProgressItemViewController> const& controller)
{
    std::vector<boost::shared_ptr<ProgressItemViewController>> jobs; // in view
    for (TreeRowP const& row : mTree->GetVisibleRows()) {
        ItemRowEntry const* const entry = FindEntry_(row);
        if (entry && entry->controller)
            jobs.push_back(entry->controller);
    }
    auto const takesFocus = [](auto const& job) { return job->FocusCancelButton_(); };
    auto const place = std::find(jobs.begin(), jobs.end(), controller);
    if (place != jobs.end() && std::none_of(place + 1, jobs.end(), takesFocus))
        static_cast<void>(std::any_of(std::make_reverse_iterator(place), jobs.rend(), takesFocus));
}

void ProgressCategoryViewController::OnProgressItemPausedOrResumed(
    boost::shared_ptr<ProgressItemViewController> const& controller,
    ProgressItem::ProgressState& state)
{
    ItemRowEntry const* const entry = FindEntry_(controller);
    if (!entry)
        return;
    auto const keepAlive = weak_from_this().lock();
    auto const item = entry->item;
    item->DoPauseOrResumeProgress(state);
    state = item->GetProgressState(); // the host may no longer be there to ask
    mProgressBar->ShowNews();
}

// The summary

void ProgressCategoryViewController::AttachProgressStatusControls(
    boost::intrusive_ptr<ui::UI_SubView> const& parent)
{
    if (!parent)
        return;
    parent->ChildPushBack(mTimeText);
    parent->ChildPushBack(mProgressBar);
    parent->ChildPushBack(mPercentText);
    PlaceStatusControls_();
    mProgressBar->ShowNews();
}

void ProgressCategoryViewController::PlaceStatusControls_()
{
    constexpr float kPadding = 6;
    auto const* const cell = dynamic_cast<ui::UI_SubView*>(mProgressBar->UI_GetParentNode());
    if (!cell)
        return;
    PointT<float> const size = cell->UI_GetLocalRectF(false).GetSize();
    drawbot::FontP const font = GetStatusFont(mSupplier, *cell);
    float const textHeight = GetFontBaseline(font, cell->UI_GetLocalRectF(false));
    float const textTop = (size.y - textHeight) / 2;
    float const inset = UI_MultiColumnTree::GetCellTextLeftInset();

    RectT<float> const time(
        inset, textTop, kPadding + font->MeasureStringWidth(L"100h:00", -1), textHeight);
    float const percentWidth = kPadding + font->MeasureStringWidth(L"100%", -1);
    float const barLeft = time.Right() + kStatusMargin;
    RectT<float> const bar(barLeft, (size.y - kStatusBarHeight) / 2,
        std::max(0.f, size.x - barLeft - 2 * kStatusMargin - percentWidth), kStatusBarHeight);
    mTimeText->UI_SetLocalRectF(time);
    mProgressBar->UI_SetLocalRectF(bar);
    mPercentText->UI_SetLocalRectF({bar.Right() + inset, textTop, percentWidth, textHeight});
}

// Of the jobs that run: how much is done, and when the last of them will be. False when none runs.
bool ProgressCategoryViewController::GetCurrentProgressStatus(
    OS_Time const& now, ULong32& secondsLeft, float& percent) const
{
    float sum = 0;
    int count = 0;
    secondsLeft = 0;
    for (auto const& entry : mItemEntries) {
        ProgressItem const& item = *entry.first;
        OS_Time const start = item.GetStartTime();
        if (!start.IsValid() || item.IsComplete()
            || item.GetProgressState() == ProgressItem::kProgressStatePaused)
            continue;
        float const done = GetPercent(item.GetValue(), item.GetMaxValue());
        secondsLeft = std::max(secondsLeft, GetSecondsLeft(now - start, done));
        sum += done;
        ++count;
    }
    if (count > 0)
        percent = sum / static_cast<float>(count);
    return count > 0;
}

void ProgressCategoryViewController::UpdateControls()
{
    constexpr float kAll = 100;
    ULong32 secondsLeft = 0;
    float percent = kAll;
    bool const runs =
        GetCurrentProgressStatus(CurrentTime(), secondsLeft, percent) && percent < kAll;
    if (runs) {
        auto const whole = static_cast<ULong32>(percent);
        mProgressBar->SetProgress(whole, 100);
        mPercentText->SetValue(std::to_wstring(whole) + L'%');
        mTimeText->SetValue(GetTimeText(secondsLeft));
    }
    mProgressBar->UI_Show(runs);
    mPercentText->UI_Show(runs);
    mTimeText->UI_Show(runs);
}

} // namespace zylui::utility
