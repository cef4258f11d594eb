#include "zylui/ui/UI_ToolTip.h"

#include "zylcore/errors/Error.h"
#include "zylui/ui/OS_Input.h"
#include "zylui/ui/OS_ToolTip_WIN.h"
#include "zylui/ui/UI_Node.h"

namespace zylui::ui {

UI_ToolTip::UI_ToolTip(UTF16String const& text, UI_Node const* owner, Long32 width)
    : mText(text)
    , mWidth(width)
    , mOwner(owner)
{
    AdjustTrackOffset();
}

UI_ToolTip::UI_ToolTip(
    UTF16String const& text, UI_Node const* owner, PointT<float> const& location, Long32 width)
    : UI_ToolTip(text, owner, width)
{
    mLocation = location;
}

void UI_ToolTip::SetLocation(PointT<float> const& location)
{
    mLocation = location;
}

void UI_ToolTip::AdjustTrackOffset()
{
    if (!mOwner || !mOwner->UI_GetToolTipAvoidsBounds())
        return;
    RectT<Long32> const bounds =
        RectToWholePixels(mOwner->UI_LocalToGlobalF(mOwner->UI_GetLocalRectF(false)),
            zylcore::geom::PixelRounding::kNearest);
    PointT<Long32> const pointer = GetGlobalMousePosition();
    PointT<Long32> const tip = pointer + mTrackingOffset;
    if (!bounds.ContainsHalfOpen(tip))
        return;
    if (bounds.Right() - tip.x >= bounds.Bottom() - tip.y)
        mTrackingOffset.y = bounds.Bottom() - pointer.y;
    else
        mTrackingOffset.x = bounds.Right() - pointer.x;
}

void UI_ToolTip::ThrowGenericToolTipError()
{
    zylcore::config::ThrowError(zylcore::config::ErrorLevel::kError,
        "$$$/zylui/ui/Error/UnknownToolTipError=Unknown tool tip error.", 103, 6, true);
}

boost::intrusive_ptr<UI_ToolTip> CreateUI_ToolTip(
    UTF16String const& text, UI_Node const* owner, Long32 width)
{
    return new OS_ToolTip_WIN(text, owner, width);
}

boost::intrusive_ptr<UI_ToolTip> CreateUI_ToolTip(
    UTF16String const& text, UI_Node const* owner, PointT<float> const& location, Long32 width)
{
    return new OS_ToolTip_WIN(text, owner, location, width);
}

} // namespace zylui::ui
