#include "zylui/popups/UI_IconFlyoutMenu.h"

#include "Dismissal.h"
#include "ui/AddShown.h"
#include "zylui/containers/UI_ScrollView.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/controls/UI_Divider.h"
#include "zylui/popups/IconFlyoutMenuChangedMessage.h"
#include "zylui/popups/IconFlyoutMenuItemContainer.h"
#include "zylui/popups/UI_PopupScrollerButton.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <utility>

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
    , mContentView(new ui::UI_SubView)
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

// The rows

void UI_IconFlyoutMenu::RemoveRows_()
{
    mHighlighted = nullptr;
    ui::UI_Container& container = *GetIconFlyoutMenuItemContainer();
    std::vector<boost::intrusive_ptr<UI_Node>> ours;
    std::copy_if(container.ChildBegin(), container.ChildEnd(), std::back_inserter(ours),
        [](auto const& child) {
            return dynamic_cast<BasicFlyoutMenuItem const*>(child.get())
                || dynamic_cast<VerticalSeparator const*>(child.get());
        });
    std::for_each(
        ours.rbegin(), ours.rend(), [&](auto const& child) { container.ChildRemove(child); });
}

void UI_IconFlyoutMenu::AddButtons(Rows& rows)
{
    auto const keepAlive = HoldIfCounted(this);
    mDismissal->UseOpenersTheme();
    RemoveRows_();

    ui::UI_Container& container = *GetIconFlyoutMenuItemContainer();
    Long32 width = mMinWidth;
    Long32 selectionColumn = 0;
    Long32 index = 0;
    for (auto const& row : rows) {
        row->SetVerticalSeparator(mHasVerticalSeparator);
        row->SetIndex(index++);
        container.ChildPushBack(row);
        width = std::max(width, row->GetMinimumWidth());
        selectionColumn = std::max(selectionColumn, row->GetSelectionColumnWidth());
    }
    mRowWidth = mFittedRowWidth = static_cast<float>(width);
    float y = 0;
    for (auto const& row : rows) {
        auto const height = static_cast<float>(row->GetHeight());
        row->UI_SetLocalRectF({0, y, mRowWidth, height});
        row->UI_Show(true);
        y += height;
    }
    if (mHasVerticalSeparator)
        ui::AddShown(container, new VerticalSeparator, {float(selectionColumn) - 1, 2, 2, y - 4});

    mScrollView->SetContentRectF({0, 0, mRowWidth, y});
    SetContentSize({mRowWidth, y});
    mRowWidth = GetWindowSize_().x; // They end with the last whole pixel.
    FitRows_(mRowWidth);
    if (mDismissal->IsOpen())
        PlaceWindow_();
}

void UI_IconFlyoutMenu::FitRows_(float width)
{
    float const before = std::exchange(mFittedRowWidth, width);
    if (width == before)
        return;
    ui::UI_Container& container = *GetIconFlyoutMenuItemContainer();
    std::for_each(container.ChildBegin(), container.ChildEnd(), [=](auto const& child) {
        RectT<float> frame = child->UI_GetLocalRectF(true);
        if (!dynamic_cast<BasicFlyoutMenuItem*>(child.get()) || frame.Width() != before)
            return;
        frame.SetWidth(width);
        child->UI_SetLocalRectF(frame);
    });
}

// The window

PointT<Long32> UI_IconFlyoutMenu::GetFullSize_() const
{
    PointT<Long32> const size = UI_GetLocalRect(false).GetSize();
    return size == mFittedSize ? mFullSize : size;
}

PointT<float> UI_IconFlyoutMenu::GetWindowSize_() const
{
    RectT<float> rect({0, 0}, PointT<float>(GetFullSize_()));
    mItemContainer->UI_GetInverseScaleMatrix().Transform(rect);
    return rect.GetSize();
}

PointT<float> UI_IconFlyoutMenu::GetListSize_() const
{
    PointT<float> const window = GetWindowSize_();
    return {window.x, std::max(window.y, mScrollView->GetContentRectF().Height())};
}

void UI_IconFlyoutMenu::Widen_(float width)
{
    RectT<float> list = mScrollView->GetContentRectF();
    mScrollView->SetContentRectF(list.SetWidth(list.Width() + width));
    PointT<float> const window = GetWindowSize_();
    SetWindowSize_({window.x + width, window.y});
}

void UI_IconFlyoutMenu::SetContentSize(PointT<float> const& size)
{
    SetWindowSize_(size);
}

void UI_IconFlyoutMenu::SetWindowSize_(PointT<float> const& size)
{
    constexpr float kNoise = 0.01f; // of widths that came from whole pixels

    RectT<float> rect({0, 0}, size);
    mItemContainer->UI_GetScaleMatrix().Transform(rect);
    rect.InsetByEdges(0, 0, kNoise, kNoise);
    mFittedSize = {};
    SetSize_(RectToWholePixels(rect, zylcore::geom::PixelRounding::kOutward).GetSize());
    if (mDismissal->IsOpen())
        PlaceWindow_();
}

void UI_IconFlyoutMenu::SetSize_(PointT<Long32> const& size)
{
    UI_SetLocalRect({UI_GetGlobalStructureRect().GetOrigin(), size});
    mItemContainer->UI_SetLocalRect({{0, 0}, size});
}

void UI_IconFlyoutMenu::UI_SizeChanged(RectT<float> const& bounds)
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
    OS_PopupWindow::UI_SizeChanged(bounds);
}

// Choosing

// Rows are children in their order. What its owner has put in between them is none.
BasicFlyoutMenuItem* UI_IconFlyoutMenu::FindRow_(Long32 index) const
{
    ui::UI_Container const& container = *GetIconFlyoutMenuItemContainer();
    auto const getRow = [&](std::size_t place) -> BasicFlyoutMenuItem* {
        auto* const row = place < container.ChildSize()
            ? container.ChildGetAs<BasicFlyoutMenuItem>(place, /*plain=*/true)
            : nullptr;
        return row && row->mIndex == index ? row : nullptr;
    };
    if (index < 0)
        return nullptr;
    BasicFlyoutMenuItem* row = getRow(static_cast<std::size_t>(index));
    for (std::size_t i = 0; !row && i < container.ChildSize(); ++i)
        row = getRow(i);
    return row;
}

void UI_IconFlyoutMenu::SelectItem(Long32 index)
{
    BasicFlyoutMenuItem const* const row = FindRow_(index);
    if (!mDismissal->IsOpen() || (row && row->IsItemASeparator()))
        return;

    auto const keepAlive = HoldIfCounted(this);
    for (auto const& scroller : {mUpScroller, mDownScroller}) {
        if (scroller)
            scroller->StopScrolling_();
    }
    mDismissal->Close();
    ClearHighlight(/*repaint=*/true); // or it would open with that again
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
