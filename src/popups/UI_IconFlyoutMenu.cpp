#include "zylui/popups/UI_IconFlyoutMenu.h"

#include "Dismissal.h"
#include "containers/StackedRowsView.h"
#include "ui/AddShown.h"
#include "zylui/containers/UI_ScrollView.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/controls/UI_Divider.h"
#include "zylui/popups/IconFlyoutMenuChangedMessage.h"
#include "zylui/popups/IconFlyoutMenuItemContainer.h"
#include "zylui/popups/UI_PopupScrollerButton.h"

#include <algorithm>
#include <cmath>

namespace zylui::controls {

using ui::UI_Node;
using ui::UI_NodeManager;
using zylcore::utility::HoldIfCounted;

namespace {

constexpr float kScrollerHeight = 15;

// The line beside the check marks lies over the rows, which get the mouse all the same.
class VerticalSeparator : public UI_Divider {
public:
    bool UI_HitTest(PointT<float> const&) const override { return false; }
    bool Acc_IsAccessible() const override { return false; }
};

} // namespace

UI_IconFlyoutMenu::UI_IconFlyoutMenu(ui::MessageCallback callback,
    drawbot::SupplierInterface const* drawSupplier, boost::intrusive_ptr<UI_Node> owner,
    bool useScrollBars)
    : OS_PopupWindow(drawSupplier)
    , mKeyboardFilter(UI_NodeManager::Get(), this)
    , mDismissal(new Dismissal(*this, owner.get(), [this](Dismissal::Reason) { SelectItem(-1); }))
    , mItemContainer(new IconFlyoutMenuItemContainer)
    , mContentView(new StackedRowsView)
    , mUseScrollBars(useScrollBars)
{
    UI_SetNodeID("UI_IconFlyoutMenu");
    ShouldIgnoreFirstOutsideClick(true);
    SetPlacements_({{zylcore::geom::kBottomLeft, zylcore::geom::kTopLeft},
        {zylcore::geom::kTopLeft, zylcore::geom::kBottomLeft},
        {zylcore::geom::kBottomRight, zylcore::geom::kTopRight},
        {zylcore::geom::kTopRight, zylcore::geom::kBottomRight}});
    mCallbacks.Add(callback);
    ui::AddShown(*this, mItemContainer.get());

    Flags<ULong32> options(kScrollViewNoPan | kScrollViewPassEventsThrough);
    if (mUseScrollBars) {
        options.Set(kScrollViewNoHorizontalScrollBar);
    } else {
        options.Set(kScrollViewPanWithLeftButton); // which has no scroll bars
        auto const addScroller = [this](DrawStepper::StepperDirection direction, auto press) {
            boost::intrusive_ptr<UI_PopupScrollerButton> const scroller(
                new UI_PopupScrollerButton(direction));
            scroller->NotifyWhenChangedInteractively(mHeard.Add(
                [=](UI_InteractiveControlChangedMessage* message) { (this->*press)(message); }));
            mItemContainer->ChildPushBack(scroller);
            return scroller;
        };
        mUpScroller = addScroller(DrawStepper::kStepperUp, &UI_IconFlyoutMenu::UpButtonPressed);
        mDownScroller =
            addScroller(DrawStepper::kStepperDown, &UI_IconFlyoutMenu::DownButtonPressed);
    }
    mScrollView = ui::AddShown(*mItemContainer, new UI_ScrollView(options, mContentView));
}

UI_IconFlyoutMenu::~UI_IconFlyoutMenu()
{
    mDismissal->Forget();
    mContentView->DeleteChildren(); // else each view around the rows tells them all of its end
}

void UI_IconFlyoutMenu::ShouldIgnoreFirstOutsideClick(bool ignore)
{
    mDismissal->StopPresses(ignore);
}

boost::intrusive_ptr<ui::OS_ViewContainer> UI_IconFlyoutMenu::GetViewContainer() const
{
    return mItemContainer;
}

ui::UI_Container const* UI_IconFlyoutMenu::GetIconFlyoutMenuItemContainer() const
{
    return mContentView.get();
}

// Layout

void UI_IconFlyoutMenu::AddButtons(Rows& rows)
{
    auto const keepAlive = HoldIfCounted(this);
    mDismissal->UseOpenersTheme();
    ui::UI_Container& container = *GetIconFlyoutMenuItemContainer();
    container.DeleteChildren();
    mHighlighted = nullptr;

    Long32 width = mMinWidth;
    Long32 height = 0;
    Long32 selectionColumn = 0;
    Long32 index = 0;
    for (auto const& row : rows) {
        row->SetVerticalSeparator(mHasVerticalSeparator);
        row->SetIndex(index++);
        container.ChildPushBack(row);
        width = std::max(width, row->GetMinimumWidth());
        height += row->GetHeight();
        selectionColumn = std::max(selectionColumn, row->GetSelectionColumnWidth());
    }
    if (mHasVerticalSeparator)
        ui::AddShown(container, new VerticalSeparator,
            {float(selectionColumn) - 1, 2, 2, float(height) - 4});

    // The rows end with the last whole pixel.
    mContentSize = {static_cast<float>(width), static_cast<float>(height)};
    mRowWidth = static_cast<float>(GetWindowSize_(mContentSize.y).x)
        / mItemContainer->UI_GetScaleMatrix().GetScaleX();
    LayOutRows_(mRowWidth);
    SetContentSize(mContentSize);
}

void UI_IconFlyoutMenu::LayOutRows_(float width)
{
    float y = 0;
    for (Long32 i = 0; BasicFlyoutMenuItem* const row = FindRow_(i); ++i) {
        float const height = static_cast<float>(row->GetHeight());
        row->UI_SetLocalRectF({0, y, width, height});
        row->UI_Show(true);
        y += height;
    }
}

void UI_IconFlyoutMenu::SetContentSize(PointT<float> const& size)
{
    mContentSize = size;
    mScrollView->SetContentRectF({{0, 0}, size});
    if (mDismissal->IsOpen()) {
        PlaceWindow_();
        return;
    }
    RectT<Long32> const pixels({0, 0}, GetWindowSize_(size.y));
    UI_SetLocalRect(pixels);
    mItemContainer->UI_SetLocalRect(pixels);
    mScrollView->Update();
}

void UI_IconFlyoutMenu::UI_SizeChanged(RectT<float> const& bounds)
{
    LayOutParts_(bounds);
    OS_PopupWindow::UI_SizeChanged(bounds);
}

void UI_IconFlyoutMenu::LayOutParts_(RectT<float> const& bounds)
{
    mItemContainer->UI_SetLocalRectF(bounds);
    RectT<float> inner = bounds;
    mItemContainer->UI_GetInverseScaleMatrix().Transform(inner);
    bool const hasScrollers = mUpScroller && mScrolling;
    if (!mScrolling)
        inner.SetHeight(std::ceil(inner.Height())); // a trace less would cut the last row
    if (mUpScroller) {
        RectT<float> const up(0, 0, inner.Width(), kScrollerHeight);
        mUpScroller->UI_SetLocalRectF(up);
        mDownScroller->UI_SetLocalRectF(
            RectT<float>(up).Offset(0, inner.Height() - kScrollerHeight));
        mUpScroller->UI_Show(hasScrollers);
        mDownScroller->UI_Show(hasScrollers);
    }
    if (hasScrollers)
        inner.InsetByEdges(0, kScrollerHeight, 0, kScrollerHeight);
    mScrollView->UI_SetLocalRectF(inner);
    mScrollView->Update();
    UpdateButtonsVisibility();
}

// Choosing

BasicFlyoutMenuItem* UI_IconFlyoutMenu::FindRow_(Long32 index) const
{
    ui::UI_Container const& container = *GetIconFlyoutMenuItemContainer();
    auto const position = static_cast<std::size_t>(index);
    return index >= 0 && position < container.ChildSize()
        ? container.ChildGetAs<BasicFlyoutMenuItem>(position, /*plain=*/true)
        : nullptr;
}

void UI_IconFlyoutMenu::SelectItem(Long32 index)
{
    BasicFlyoutMenuItem const* const row = FindRow_(index);
    if (!mDismissal->IsOpen() || (row && !row->IsItemHighlightable()))
        return;

    auto const keepAlive = HoldIfCounted(this);
    for (auto const& scroller : {mUpScroller, mDownScroller}) {
        if (scroller)
            scroller->StopScrolling_();
    }
    mDismissal->Close();
    IconFlyoutMenuChangedMessage message(*this, index);
    mCallbacks.Call(&message);
}

void UI_IconFlyoutMenu::ReSetMenuItems(Long32 index)
{
    Long32 const previous = FindPreviousSelectedItem();
    if (index == previous)
        return;
    auto const mark = [this](Long32 position, bool selected) {
        if (BasicFlyoutMenuItem* const row = FindRow_(position)) {
            row->SetItemSelected(selected);
            row->SetCheckMarker();
        }
    };
    mark(index, true);
    mark(previous, false);
}

} // namespace zylui::controls
