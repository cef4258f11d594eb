#include "Dismissal.h"
#include "zylui/containers/UI_ScrollView.h"
#include "zylui/popups/IconFlyoutMenuItemContainer.h"
#include "zylui/popups/UI_IconFlyoutMenu.h"
#include "zylui/ui/OS_MonitorInfo.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

namespace zylui::controls {

using zylcore::geom::Clamp;
using zylcore::geom::PixelRounding;
using zylcore::geom::RectCorner;

namespace {

bool IsLeft(RectCorner corner)
{
    return corner == zylcore::geom::kTopLeft || corner == zylcore::geom::kBottomLeft;
}

bool IsTop(RectCorner corner)
{
    return corner == zylcore::geom::kTopLeft || corner == zylcore::geom::kTopRight;
}

PointT<Long32> GetCorner(RectT<Long32> const& rect, RectCorner corner)
{
    return {
        IsLeft(corner) ? rect.Left() : rect.Right(), IsTop(corner) ? rect.Top() : rect.Bottom()};
}

// How far the stretch leaves the other one at its worse end; 0 when it only touches the end.
Long32 GetOverflow(Long32 start, Long32 end, Long32 least, Long32 most)
{
    return std::max({least - start, end - most, Long32(0)});
}

// A menu that touches the right or the lower edge would look cut off.
bool Fits(RectT<Long32> const& rect, RectT<Long32> const& monitor)
{
    return rect.Left() >= monitor.Left() && rect.Top() >= monitor.Top()
        && rect.Right() < monitor.Right() && rect.Bottom() < monitor.Bottom();
}

// What shows of the rect on the monitor. Where that is next to nothing, the rect moves there.
RectT<Long32> CutToHeight(RectT<Long32> const& rect, RectT<Long32> const& monitor)
{
    Long32 const top = std::max(rect.Top(), monitor.Top());
    Long32 const height = std::min(rect.Bottom(), monitor.Bottom()) - top;
    if (height >= std::min(rect.Height(), monitor.Height() / 4))
        return {rect.Left(), top, rect.Width(), height};
    return utility::MoveInto(rect, {rect.Left(), monitor.Top(), rect.Width(), monitor.Height()});
}

} // namespace

// The last lines of rows of the same height lie on that of the anchor, or the first ones.
void UI_IconFlyoutMenu::AdjustPosition(
    RectCorner const& anchorCorner, RectCorner const& menuCorner, RectT<Long32>& anchor) const
{
    BasicFlyoutMenuItem const* const selected = mAdjustsPosition ? FindSelectedRow_() : nullptr;
    if (!selected || selected->IsItemASeparator())
        return;
    if (IsLeft(anchorCorner) != IsLeft(menuCorner) || IsTop(anchorCorner) == IsTop(menuCorner))
        return; // it opens beside the anchor
    RectT<float> const row = selected->UI_GetLocalRectF(true);
    float const distance =
        IsTop(menuCorner) ? -row.Bottom() : mScrollView->GetContentRectF().Height() - row.Top();
    anchor.Offset(0,
        static_cast<Long32>(
            std::lround(distance * mItemContainer->UI_GetScaleMatrix().GetScaleY())));
}

// Takes the first placement that fits, else the one that loses the least. Sideways a menu can make
// way without loss, so the height that is missing counts first.
UI_IconFlyoutMenu::Place_ UI_IconFlyoutMenu::FindPlace_(
    RectT<Long32> const& anchor, PointT<Long32> const& size) const
{
    utility::OS_MonitorInfo const monitors(/*useFullMonitorArea=*/false);
    RectT<Long32> const monitor = monitors.GetMonitorRectFromRect(anchor);
    Place_ best{{{0, 0}, size}, monitor, /*isAtRight=*/false};
    std::pair<Long32, Long32> least(std::numeric_limits<Long32>::max(), 0);
    for (auto const& [anchorCorner, menuCorner] : mPlacements) {
        RectT<Long32> moved = anchor;
        AdjustPosition(anchorCorner, menuCorner, moved);
        RectT<Long32> const rect(
            GetCorner(moved, anchorCorner) - GetCorner({{0, 0}, size}, menuCorner), size);
        RectT<Long32> const nearest = monitors.GetMonitorRectFromRect(rect);
        if (Fits(rect, nearest))
            return {rect, nearest, !IsLeft(menuCorner)};

        std::pair<Long32, Long32> const missing(
            GetOverflow(rect.Top(), rect.Bottom(), monitor.Top(), monitor.Bottom()),
            GetOverflow(rect.Left(), rect.Right(), monitor.Left(), monitor.Right()));
        if (missing < least) {
            least = missing;
            best = {rect, monitor, !IsLeft(menuCorner)};
        }
    }
    return best;
}

UI_IconFlyoutMenu::Position_ UI_IconFlyoutMenu::FindPosition_(RectT<Long32> const& anchor) const
{
    PointT<Long32> const full = GetFullSize_();
    PointT<float> const scale = mItemContainer->UI_GetScaleMatrix().GetScale();
    auto const getWidth = [&](Long32 height) { // with room for a scroll bar
        float const bar =
            mUseScrollBars && height < full.y ? mScrollView->GetScrollBarSize() * scale.x : 0;
        return full.x + static_cast<Long32>(std::ceil(bar));
    };
    BasicFlyoutMenuItem const* const selected = mAdjustsPosition ? FindSelectedRow_() : nullptr;
    bool const adjusts = selected && !selected->IsItemASeparator();
    Long32 const allowed = mMaxHeight > 0
        ? std::min(full.y, static_cast<Long32>(float(mMaxHeight) * scale.y))
        : full.y;
    Long32 const height = adjusts ? full.y : allowed;
    Place_ const place = FindPlace_(anchor, {getWidth(height), height});
    RectT<Long32> const& monitor = place.monitor;
    if (monitor.IsEmpty()) // there is none
        return {place.rect, /*isCut=*/false, /*hiddenAbove=*/0};
    RectT<Long32> window = CutToHeight(place.rect, monitor);
    bool const isCut = window.Height() < std::min(place.rect.Height(), allowed);
    if (window.Height() > allowed) { // keep the part around the anchor
        Long32 const top = anchor.GetCenter().y - allowed / 2;
        window.SetTop(Clamp(window.Top(), top, window.Bottom() - allowed));
        window.SetHeight(allowed);
    }

    // A scroll bar may have become necessary.
    Long32 const width = std::min(getWidth(window.Height()), monitor.Width());
    Long32 const left = place.isAtRight ? window.Right() - width : window.Left();
    window.Set(
        Clamp(monitor.Left(), left, monitor.Right() - width), window.Top(), width, window.Height());
    return {window, isCut, adjusts ? window.Top() - place.rect.Top() : 0};
}

void UI_IconFlyoutMenu::DoFlyout(RectT<float> const& anchor)
{
    if (mDismissal->IsOpen())
        return;
    auto const keepAlive = zylcore::utility::HoldIfCounted(this);
    mPressSeen = false;
    mAnchor = RectToWholePixels(anchor, PixelRounding::kNearest);
    PlaceWindow_();

    mDismissal->Open();
    UI_Activate();
    if (mDismissal->IsOpen())
        UI_GainKeyboardFocus(ui::kFocusRestored);
}

void UI_IconFlyoutMenu::PlaceWindow_()
{
    Position_ const position = FindPosition_(mAnchor);
    PointT<Long32> const size = position.window.GetSize();
    mFullSize = GetFullSize_();
    mFittedSize = size;
    mScrolling = position.isCut;
    SetSize_(size);
    UI_SizeChanged(UI_GetLocalRectF(false));
    float const scale = mItemContainer->UI_GetScaleMatrix().GetScaleX();
    FitRows_(mRowWidth - float(std::max(mFullSize.x - size.x, 0)) / scale);
    ScrollToSelectedItem_(position);
    UI_Move(position.window.GetOrigin());
}

void UI_IconFlyoutMenu::ScrollToSelectedItem_(Position_ const& position)
{
    auto const scroll = [this](float distance) {
        mScrollView->OffsetScroll({0, distance}, nullptr, nullptr, /*updateNow=*/false);
    };
    scroll(mScrollView->GetContentRectF().Height());
    if (mAdjustsPosition) {
        // The arrow at the upper edge takes the place of rows.
        float const scale = mItemContainer->UI_GetScaleMatrix().GetScaleY();
        scroll(-float(position.hiddenAbove) / scale - mScrollView->UI_GetLocalRectF(true).Top());
    }
    ScrollFirstSelectedItemIntoView(/*alignTop=*/!mAdjustsPosition, /*updateNow=*/false);
}

} // namespace zylui::controls
