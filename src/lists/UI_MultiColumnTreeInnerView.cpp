#include "zylui/lists/UI_MultiColumnTreeInnerView.h"

#include "KnownRow.h"
#include "zylcore/objects/ScIncDec.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/lists/CellView.h"
#include "zylui/lists/IterateOpenedRows.h"
#include "zylui/lists/UI_MultiColumnTree.h"

namespace zylui::controls {

using zylcore::utility::HoldIfCounted;
using zylcore::utility::ScIncDec;

// Lies beside the cells of a row, or below them. Readers find it in the row.
template <class View> class UI_MultiColumnTreeInnerView::PartOfRow_ : public View {
public:
    bool Acc_IsAccessible() const override { return true; }
    bool Acc_GetParent(accessibility::AccessibleObject** parent) override
    {
        *parent = nullptr;
        ULong32 index = 0;
        auto const* const tree = ui::FindParentNodeOfType<UI_MultiColumnTree const>(this, true);
        if (!tree)
            return false;
        for (TreeRowP const& row : tree->mVisibleRows)
            if (row->Acc_GetIndexOfChild(this, index))
                *parent = row.get();
        return *parent != nullptr;
    }
};

// The owner may fill the tree anew at any time, so the row opens as soon as people let go.
class UI_MultiColumnTreeInnerView::RowTriangle_ : public PartOfRow_<UI_DisclosureTriangleButton> {
protected:
    void SendButtonChangedMessage(Flags<unsigned char> modifiers) override
    {
        TellBeforeTwirl_(modifiers);
    }
};

UI_MultiColumnTreeInnerView::UI_MultiColumnTreeInnerView(UI_MultiColumnTree* tree)
    : mTree(tree)
    , mSpinnerCallback(
          mHeard.Add([this](UI_ControlChangedMessage* message) { OnSpinButtonChanged(message); }))
{
    UI_SetNodeID("UI_MultiColumnTreeInnerView");
}

UI_MultiColumnTree* UI_MultiColumnTreeInnerView::GetColumnTree() const
{
    return mTree.Get();
}

// Painting

void UI_MultiColumnTreeInnerView::UI_Invalidate(RectT<Long32> const* rect, Flags<ULong32> flags)
{
    if (mUpdatingViews == 0)
        UI_SubView::UI_Invalidate(rect, flags);
}

void UI_MultiColumnTreeInnerView::UI_Draw(drawbot::Drawbot* drawbot) const
{
    auto& self = const_cast<UI_MultiColumnTreeInnerView&>(*this);
    UI_MultiColumnTree* const tree = self.GetColumnTree();
    if (!tree)
        return;
    tree->mHasNewRows = false;
    tree->KnowPaintedRows_();
    tree->RecallDropPlace_();
    drawbot::ScSaveSurfaceState const saved(drawbot->GetSurface());
    // The rows that come into view get their children now.
    IterateOpenedRows{&self, drawbot};
    UI_Node::UI_Draw(drawbot);
    if (mMarqueeRect)
        DrawMarqueeRect(drawbot);
}

void UI_MultiColumnTreeInnerView::DrawMarqueeRect(drawbot::Drawbot* drawbot) const
{
    constexpr float kFrame = 3;

    drawbot::ColorRGBA const& color = GetColumnTree()->GetMappedColor_(ui::kColorTreeMarquee);
    utils::DrawRect(drawbot, *mMarqueeRect, color);
    utils::DrawOutline(drawbot, InsetRect(*mMarqueeRect, -kFrame / 2), color, /*radius=*/0,
        utils::kAllEdges, kFrame);
}

bool UI_MultiColumnTreeInnerView::OnContextMenu(PointT<float> const& point, UI_Node&)
{
    UI_MultiColumnTree* const tree = GetColumnTree();
    if (!tree)
        return false;
    auto const keepAlive = HoldIfCounted(tree);
    IterateOpenedRows const hit(this, point);
    PointT<float> const inTree = tree->UI_GlobalToLocalF(UI_LocalToGlobalF(point));
    return tree->NotifyOfRowContextMenu(
        hit.GetMouseHitRow(), inTree, *tree, hit.GetMouseHitCellIdx());
}

// Disclosure triangles

UI_MultiColumnTreeInnerView::SpinnerMap UI_MultiColumnTreeInnerView::GetRowToSpinnerMap() const
{
    UI_MultiColumnTree const* const tree = GetColumnTree();
    SpinnerMap spinners;
    for (auto const& row : tree ? tree->GetVisibleRows() : TreeRowList()) {
        if (row->mSpinner)
            spinners.emplace(row, row->mSpinner);
    }
    return spinners;
}

void UI_MultiColumnTreeInnerView::SetDisclosureTrianglesWantsFocus(bool wants)
{
    for (auto const& [row, spinner] : GetRowToSpinnerMap())
        spinner->SetWantsKeyboardFocus(wants);
}

void UI_MultiColumnTreeInnerView::SetDisclosureTriangleDisabled(TreeRowP const& row, bool disabled)
{
    if (!row)
        return;
    row->mSpinnerDisabled = disabled; // also when it comes into view again
    if (row->mSpinner)
        row->mSpinner->SetDisabled(disabled);
}

// A triangle stays as long as its row is in view, since it may be pressed or turning.
void UI_MultiColumnTreeInnerView::UpdateSpinner_(
    UI_MultiColumnTreeRow& row, unsigned long long tabOrderWeight)
{
    constexpr float kGap = 2;
    constexpr auto kDrawCachePolicy = kDrawCacheAutomaticAlternate;

    UI_MultiColumnTree const& tree = *GetColumnTree();
    ULong32 const column = tree.mDrawSpinnerBeforeColumn;
    bool const fits = tree.GetRowHierarchyIndent(&row) <= tree.GetColumnWidth(column);
    if (!row.HasChild() || row.mCellViews.empty() || !fits) {
        RemoveSpinner_(row);
        return;
    }
    RectT<float> const cellRect = row.GetCellRect(column);
    auto& spinner = row.mSpinner;
    boost::intrusive_ptr<UI_DisclosureTriangleButton> added;
    if (!spinner) {
        spinner = added = new RowTriangle_;
        spinner->UI_SetDrawCachePolicy(kDrawCachePolicy);
        spinner->NotifyWhenChanged(mSpinnerCallback);
        spinner->SetWantsKeyboardFocus(tree.mDisclosureTrianglesWantFocus);
        spinner->SetDisabled(row.mSpinnerDisabled);
        spinner->UI_Show(true);
    }
    PointT<float> const size = RectT<float>(spinner->GetImageRect()).GetSize();
    float const top = tree.mSpinnerAlignment == UI_MultiColumnTree::kSpinnerAlignCenter
        ? (cellRect.Height() - size.y) / 2
        : kGap;
    spinner->UI_SetLocalRectF(
        {{cellRect.Left() - tree.mDefaultHierarchyIndent + kGap, cellRect.Top() + top}, size});
    ButtonValue const value = row.IsOpen() ? kButtonOn : kButtonOff;
    if (spinner->IsValueUnknown() || spinner->GetValue() != value)
        spinner->SetValue(value);
    spinner->UI_SetTabOrderWeight(tabOrderWeight);
    if (added)
        ChildPushBack(added);
}

void UI_MultiColumnTreeInnerView::RemoveSpinner_(UI_MultiColumnTreeRow& row)
{
    if (auto const spinner = std::exchange(row.mSpinner, nullptr))
        ChildRemove(spinner);
}

bool UI_MultiColumnTreeInnerView::RemoveRowChildrensSpinners(TreeRowP const& row)
{
    bool removed = false;
    for (auto const& [shownRow, spinner] : GetRowToSpinnerMap()) {
        if (!row->IsADescendent(shownRow))
            continue;
        RemoveSpinner_(*shownRow);
        removed = true;
    }
    return removed;
}

void UI_MultiColumnTreeInnerView::OnSpinButtonChanged(UI_ControlChangedMessage* message)
{
    UI_MultiColumnTree* const tree = GetColumnTree();
    auto const keepAlive = HoldIfCounted(tree);
    auto const spinners = GetRowToSpinnerMap(); // empty without a tree
    auto const found = std::find_if(spinners.begin(), spinners.end(),
        [message](auto const& entry) { return entry.second == message->GetSubject(); });
    if (found == spinners.end())
        return;
    auto const& [row, spinner] = *found;
    bool const open = spinner->GetValue() == kButtonOn;
    tree->StayAt_(row);
    auto const* const click = dynamic_cast<UI_ButtonChangedMessage*>(message);
    if (tree->mAllowOpenCloseAllViaOptionKey && click
        && click->GetModKeys().IsSet(ui::kModKeyAlt)) {
        tree->SetAllTopLevelRowsOpen_(open, /*byUser=*/true);
        return;
    }
    UI_MultiColumnTree::KnownRow_ const known = tree->Know_(row);
    tree->SetRowOpen_(row, open);
    TreeRowP const now = tree->Find_(known); // whoever heard of that may have made all anew
    CallFunction(tree->mHooks->triangleClicked, now ? now : row, open);
}

// Cells

void UI_MultiColumnTreeInnerView::AddCellViews_(UI_MultiColumnTreeRow& row)
{
    ScIncDec<int> const updating(&mUpdatingViews);
    std::vector<boost::intrusive_ptr<CellView>> added;
    for (ULong32 column = 0; column < GetColumnTree()->GetNumberOfColumns(); ++column) {
        if (row.FindCellView_(column))
            continue;
        added.emplace_back(new CellView(&row));
        added.back()->UI_Show(true);
        row.SetCellView(column, added.back());
    }
    PlaceViews_(row);
    for (auto const& view : added) {
        ChildPushBack(view);
        if (!view->GetTreeRow()) // the row has left the view meanwhile
            ChildRemove(view);
    }
}

// The row first lets go of them: an edit ends with its cell, and its owner may show the row again.
void UI_MultiColumnTreeInnerView::RemoveViews_(UI_MultiColumnTreeRow& row)
{
    ScIncDec<int> const updating(&mUpdatingViews);
    std::vector<boost::intrusive_ptr<UI_SubView>> views{row.mCustomChild};
    row.SetCustomChild(nullptr);
    while (!row.mCellViews.empty())
        views.push_back(row.PopCellView(static_cast<ULong32>(row.mCellViews.size() - 1)));
    RemoveSpinner_(row);
    for (auto const& view : views)
        ChildRemove(view);
}

void UI_MultiColumnTreeInnerView::UpdateCustomChild_(UI_MultiColumnTreeRow& row)
{
    bool const shows = row.HasCustomChild() && !row.mCellViews.empty();
    auto view = row.mCustomChild;
    if (shows == (view != nullptr))
        return;
    ScIncDec<int> const updating(&mUpdatingViews);
    if (shows) {
        view = new PartOfRow_<UI_SubView>;
        view->UI_SetClipToSelfEnabled(true); // hosts slide it open
        view->UI_SetLocalRectF({0, 0, UI_GetLocalRectF(false).Width(), 0});
        view->UI_Show(row.IsOpen());
    }
    row.SetCustomChild(shows ? view : nullptr);
    PlaceViews_(row);
    if (shows)
        ChildPushBack(view);
    if (row.mCustomChild != view) // or the row has left the view meanwhile
        ChildRemove(view);
}

bool UI_MultiColumnTreeInnerView::HasFocusIn_(UI_MultiColumnTreeRow const& row) const
{
    auto const hasFocus = [](auto const& view) { return view && view->UI_HasKeyboardFocus(false); };
    return hasFocus(row.mSpinner) || hasFocus(row.mCustomChild)
        || std::any_of(row.mCellViews.begin(), row.mCellViews.end(), hasFocus);
}

// Tab goes from row to row, and in each from left to right: a triangle comes before its column.
void UI_MultiColumnTreeInnerView::PlaceViews_(UI_MultiColumnTreeRow& row)
{
    UI_MultiColumnTree const& tree = *GetColumnTree();
    std::size_t const place = tree.mOpenedRows.Find(&row);
    if (place == OpenedRows::kNone)
        return;
    ScIncDec<int> const updating(&mUpdatingViews);
    ULong32 const columns = tree.GetNumberOfColumns();
    auto const getWeight = [first = place * 2 * (columns + 1)](
                               ULong32 column) { return first + 2 * column + 1; };
    UpdateSpinner_(row, getWeight(tree.mDrawSpinnerBeforeColumn) - 1);
    for (ULong32 column = 0; column < columns; ++column) {
        if (auto const view = row.FindCellView_(column)) {
            view->UI_SetTabOrderWeight(getWeight(column));
            row.SetCellRect(column, row.GetCellRect(column));
        }
    }
    if (auto const view = row.mCustomChild) {
        float const top = tree.mOpenedRows.GetTop(place, tree.GetRowStep_());
        view->UI_SetTabOrderWeight(getWeight(columns));
        view->UI_SetLocalRectF({0, top + tree.GetRowHeight(), view->UI_GetLocalRectF(true).Width(),
            row.GetCustomChildHeight()});
    }
}

} // namespace zylui::controls
