#include "DropDownWindow.h"

#include "zylui/drawbot/Drawbot.h"
#include "zylui/themes/DefaultTheme.h"
#include "zylui/ui/MouseEvent.h"
#include "zylui/ui/OS_MonitorInfo.h"
#include "zylui/ui/OS_PopupViewContainer.h"

namespace zylui::controls {

using ui::PointerEvent;
using ui::UI_Node;
using zylcore::geom::Clamp;

namespace {

class FramedContent : public ui::OS_PopupViewContainer {
public:
    void UI_Draw(drawbot::Drawbot* drawbot) const override
    {
        OS_PopupViewContainer::UI_Draw(drawbot);
        drawbot::PathP frame(drawbot->GetSupplier());
        frame->AddRect(InsetRect(UI_GetLocalRectF(false), 0.5f));
        drawbot->GetSurface()->StrokePath(
            drawbot::PenP(drawbot->GetSupplier(), ui::GetColor(ui::kColorFlyoutFrame), 1), frame);
    }
};

} // namespace

DropDownWindow::DropDownWindow(
    UI_Node& control, char const* id, UI_Node& shown, CloseFunction const& close, bool hasFrame)
    : OS_PopupWindow(control.UI_GetDrawSupplier())
    , mDismissal(*this, &control,
          [this, close](Dismissal::Reason reason) {
              if (reason != Dismissal::kLeft || !IsOpening())
                  close(reason == Dismissal::kEscape);
          })
    , mFrame(hasFrame ? 1 : 0)
    , mContent(hasFrame ? new FramedContent : new ui::OS_ViewContainer(/*doubleBuffered=*/true))
{
    UI_SetNodeID(id);
    mContent->ChildPushBack(&shown);
    mContent->UI_Show(true);
    ChildPushBack(mContent);
}

// Its place

namespace {

// Where it fits on neither side, the window is cut, unless next to nothing would be left of it.
bool IsAbove(bool prefersAbove, Long32 height, Long32 roomAbove, Long32 roomBelow, Long32 least)
{
    Long32 const room = prefersAbove ? roomAbove : roomBelow;
    Long32 const otherRoom = prefersAbove ? roomBelow : roomAbove;
    bool const changesSide =
        height > room && (height <= otherRoom || (room < least && room < otherRoom));
    return prefersAbove != changesSide;
}

RectT<Long32> FitToMonitor(RectT<Long32> const& control, PointT<Long32> size,
    DropDownPlace const& place, RectT<Long32> const& monitor)
{
    Long32 const roomAbove = control.Top() - monitor.Top();
    Long32 const roomBelow = monitor.Bottom() - control.Bottom();
    bool const isAbove =
        IsAbove(place.isAbove, size.y, roomAbove, roomBelow, /*least=*/monitor.Height() / 4);
    Long32 const room = Clamp<Long32>(0, isAbove ? roomAbove : roomBelow, monitor.Height());
    size = {Clamp<Long32>(0, size.x, monitor.Width()), Clamp<Long32>(0, size.y, room)};

    Long32 const left = place.isAtRight ? control.Right() - size.x : control.Left();
    Long32 const top = isAbove ? control.Top() - size.y : control.Bottom();
    return utility::MoveInto({left, top, size.x, size.y}, monitor);
}

} // namespace

RectT<Long32> FindDropDownPlace(UI_Node const& control, DropDownPlace const& place)
{
    using zylcore::geom::PixelRounding;

    RectT<Long32> const anchor = RectToWholePixels(
        control.UI_LocalToGlobalF(control.UI_GetLocalRectF(false)), PixelRounding::kNearest);
    RectT<float> size({0, 0}, place.size);
    ui::UI_NodeManager::GetConst()->GetScaleMatrix().Transform(size);
    utility::OS_MonitorInfo const monitors(/*useFullMonitorArea=*/false);
    return FitToMonitor(anchor, RectToWholePixels(size, PixelRounding::kOutward).GetSize(), place,
        monitors.GetMonitorRectFromRect(anchor));
}

void DropDownWindow::Open(RectT<Long32> const& place, bool takesFocus)
{
    auto const keepAlive = zylcore::utility::HoldIfCounted(this);
    zylcore::utility::ScIncDec<int> const opening(&mOpening);
    if (place != UI_GetGlobalStructureRect()) {
        UI_SetGlobalStructureRect(place);
        mContent->UI_SetLocalRect({{0, 0}, place.GetSize()});
        RectT<float> inner = InsetRect(mContent->UI_GetLocalRectF(false), mFrame);
        mContent->UI_GetInverseScaleMatrix().Transform(inner);
        mContent->ChildGet(0)->UI_SetLocalRectF(inner);
    }
    mDismissal.Open();
    if (takesFocus) {
        UI_Activate();
        mContent->ChildGet(0)->UI_GainKeyboardFocus(ui::kFocusRestored);
    }
}

// Beside what shows, which may leave a release that is not meant for the window, such as that of a
// cancelled drag.
bool DropDownWindow::UI_DoMouseEvent(UI_Node* target, ui::MouseEvent const& event)
{
    bool const isBeside = target == this || target == mContent;
    if (!isBeside
        || (!event.IsAction(PointerEvent::kActionDown) && !event.IsAction(PointerEvent::kActionUp)))
        return false;
    mDismissal.Ask(Dismissal::kPressedElsewhere);
    return true;
}

bool DropDownWindow::UI_DoKeyboardEvent(UI_Node*, ui::KeyboardEvent const& event)
{
    return mDismissal.HandleKey(event);
}

} // namespace zylui::controls
