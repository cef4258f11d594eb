#include "zylui/progress/ProgressCategoryContainerViewController.h"

#include "StatusTree.h"
#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/drawbot/ShapeHelpers.h"

#include <boost/make_shared.hpp>
#include <cmath>

namespace zylui::utility {

using controls::TreeRowP;
using zylcore::threads::CurrentThreadIsMainThread;

namespace {

constexpr float kCategoryRowHeight = 24;

} // namespace

// The background of the panel, with the tree or, while that is hidden, with a text
class ProgressCategoryContainerViewController::InfoTextView : public ui::UI_SubView {
public:
    explicit InfoTextView(UTF16String const& text)
        : mText(text)
    {
    }

    bool HasText() const { return !mText.empty(); }

    void UI_Draw(drawbot::Drawbot* drawbot) const override
    {
        RectT<float> const rect = UI_GetLocalRectF(false);
        utils::DrawRect(drawbot, rect, GetThemeColor(ui::kColorWindow));
        if (HasText() && !ChildGet(0)->UI_IsShown())
            DrawTextWithRoundedRect(*drawbot, rect, mText, /*inset=*/1, /*highlighted=*/true);
        else
            UI_SubView::UI_Draw(drawbot);
    }

private:
    UTF16String const mText;
};

ProgressCategoryContainerViewController::ProgressCategoryContainerViewController(
    drawbot::SupplierInterface const* supplier, UTF16String const& infoText)
    : mInfoView(new InfoTextView(infoText))
    , mTree(new StatusTree(kCategoryRowHeight, /*titleWidth=*/176, supplier))
    , mSupplier(supplier)
{
    mTree->SetDrawCellOfRowCallback(
        mHeard.Add([this](drawbot::Drawbot* drawbot, TreeRowP row, ULong32 column,
                       RectT<float> cell) { OnDrawCellOfRow(drawbot, row, column, cell); }));
    mTree->SetAccessibleCellDataFunction(
        mHeard.Add([this](TreeRowP row, ULong32 column) { return GetCellText_(row, column); }));
    mTree->SetRowVisibilityChangedCallback(
        mHeard.Add([this](TreeRowP row) { OnRowVisibilityChanged(row); }));
}

ProgressCategoryContainerViewController::~ProgressCategoryContainerViewController() = default;

template <class Part>
std::list<ProgressCategoryContainerViewController::CategoryRowEntry>::iterator
ProgressCategoryContainerViewController::FindEntry_(
    Part CategoryRowEntry::*part, Part const& wanted)
{
    return std::find_if(mCategoryEntries.begin(), mCategoryEntries.end(),
        [&](CategoryRowEntry const& entry) { return entry.*part == wanted; });
}

void ProgressCategoryContainerViewController::AttachProgressCategoryContainerTree(
    boost::intrusive_ptr<ui::UI_Node> const& parent)
{
    AttachProgressCategoryContainerTree(parent.get());
}

void ProgressCategoryContainerViewController::AttachProgressCategoryContainerTree(
    ui::UI_Node* parent)
{
    if (!parent)
        return;
    auto& container = ProgressCategoryContainer::GetInstance();
    for (auto const& category : container.GetProgressCategories())
        AttachProgressCategory(category);
    mInfoView->ChildPushBack(mTree);
    SetSize_({{0, 0}, parent->UI_GetLocalRectF(false).GetSize()});
    mInfoView->UI_Show(true);
    parent->ChildPushBack(mInfoView);
    RecalcLayoutTree();

    WeakSelf_ const weakSelf = shared_from_this();
    auto const onCategory = [&](auto handler) {
        return mHeard.Add([=](CategoryP_ const& category) { handler(weakSelf, category); });
    };
    auto const onItem = [&](auto handler) {
        return mHeard.Add([=](CategoryP_ const& category, ItemP_ const& item) {
            handler(weakSelf, category, item);
        });
    };
    container.SetContainerChangedNotificationFxn(
        onCategory(&WeakRefToStrongRef_OnProgressCategoryAdded),
        onCategory(&WeakRefToStrongRef_OnProgressCategoryRemoved));
    container.SetCategoryChangedNotificationFxn(onItem(&WeakRefToStrongRef_OnProgressItemAdded),
        onItem(&WeakRefToStrongRef_OnProgressItemRemoved));
}

// Layout

void ProgressCategoryContainerViewController::UpdateSize(RectT<float> const& rect)
{
    if (rect.IsEmpty())
        return;
    SetSize_(rect);
    RecalcLayoutTree();
}

void ProgressCategoryContainerViewController::SetSize_(RectT<float> const& rect)
{
    mInfoView->UI_SetLocalRectF(rect);
    mTree->UI_SetLocalRectF({{0, 0}, rect.GetSize()});
    mTree->FitTitles();
}

void ProgressCategoryContainerViewController::ShowTreeOrText_()
{
    bool const hasJobs = std::any_of(mCategoryEntries.begin(), mCategoryEntries.end(),
        [](CategoryRowEntry const& entry) { return entry.category->HasProgressItems(); });
    mTree->UI_Show(mInfoView->HasText() ? hasJobs : !mCategoryEntries.empty());
}

void ProgressCategoryContainerViewController::RecalcLayoutTree()
{
    constexpr float kLeastHeight = 138;
    constexpr float kGridLines = 2; // below the row, and below the jobs

    ShowTreeOrText_();
    if (mCategoryEntries.empty())
        return;
    auto const count = static_cast<float>(mCategoryEntries.size());
    float const free = mTree->GetScrollView()->UI_GetLocalRectF(false).Height()
        - count * (mTree->GetRowHeight() + kGridLines);
    float const height = std::max(std::floor(free / count), kLeastHeight);
    for (auto const& entry : mCategoryEntries)
        mTree->SetRowHasCustomChild(entry.row, true, height);
    mTree->SortTree();
    for (auto const& entry : mCategoryEntries) {
        if (auto const child = entry.row->GetCustomChild())
            entry.controller->UpdateSize(child->UI_GetLocalRectF(false));
    }
}

// The tree

void ProgressCategoryContainerViewController::OnRowVisibilityChanged(TreeRowP row)
{
    auto const entry = FindEntry_(&CategoryRowEntry::row, row);
    if (entry == mCategoryEntries.end() || !mTree->IsRowVisible(row))
        return;
    if (auto const cell = row->GetCellView(kStatusColumn)) {
        entry->controller->AttachProgressStatusControls(cell);
        cell->UI_SetLayoutsChildren(true);
    }
    if (row->HasCustomChild())
        entry->controller->AttachProgressItemTree(row->GetCustomChild(), entry->category);
}

void ProgressCategoryContainerViewController::OnDrawCellOfRow(
    drawbot::Drawbot* drawbot, TreeRowP row, ULong32 column, RectT<float> cellRect)
{
    mTree->DrawText(drawbot, cellRect, GetCellText_(row, column));
}

UTF16String ProgressCategoryContainerViewController::GetCellText_(
    TreeRowP const& row, ULong32 column)
{
    auto const entry = FindEntry_(&CategoryRowEntry::row, row);
    return column == kTitleColumn && entry != mCategoryEntries.end() ? entry->category->GetTitle()
                                                                     : UTF16String();
}

// What happens

void ProgressCategoryContainerViewController::AttachProgressCategory(CategoryP_ const& category)
{
    if (FindEntry_(&CategoryRowEntry::category, category) != mCategoryEntries.end())
        return;
    mCategoryEntries.push_back(
        {mTree->CreateAndAppendRow(nullptr, /*noLayout=*/true, /*isOpen=*/true),
            boost::make_shared<ProgressCategoryViewController>(mSupplier), category});
    mTree->MakeRoomForTitle(category->GetTitle());
}

void ProgressCategoryContainerViewController::OnProgressCategoryAdded(CategoryP_ const& category)
{
    if (!CurrentThreadIsMainThread())
        return;
    AttachProgressCategory(category);
    RecalcLayoutTree();
}

void ProgressCategoryContainerViewController::OnProgressCategoryRemoved(CategoryP_ const& category)
{
    auto const entry = FindEntry_(&CategoryRowEntry::category, category);
    if (!CurrentThreadIsMainThread() || entry == mCategoryEntries.end())
        return;
    TreeRowP const row = entry->row;
    mCategoryEntries.erase(entry);
    mTree->RemoveRow(row, /*topLevelOnly=*/true, /*noLayout=*/false);
    RecalcLayoutTree();
}

void ProgressCategoryContainerViewController::OnProgressItemAdded(
    CategoryP_ const& category, ItemP_ const& item)
{
    auto const entry = FindEntry_(&CategoryRowEntry::category, category);
    if (!CurrentThreadIsMainThread() || entry == mCategoryEntries.end())
        return;
    ShowTreeOrText_();
    if (entry->row->GetCustomChild()) // or it comes with the others, in their order
        entry->controller->OnProgressItemAdded(item);
}

void ProgressCategoryContainerViewController::OnProgressItemRemoved(
    CategoryP_ const& category, ItemP_ const& item)
{
    auto const entry = FindEntry_(&CategoryRowEntry::category, category);
    if (!CurrentThreadIsMainThread() || entry == mCategoryEntries.end())
        return;
    ShowTreeOrText_();
    entry->controller->OnProgressItemRemoved(item);
}

} // namespace zylui::utility
