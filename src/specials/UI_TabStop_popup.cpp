#include "UI_TabStop_popup.h"

#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/ui/MouseEvent.h"
#include "zylui/ui/OS_MonitorInfo.h"

namespace zylui::controls {

using ui::UI_Node;
using zylcore::geom::PixelRounding;

namespace {

constexpr Long32 kWatchTimer = 18; // while it is open
constexpr float kSecondsPerLook = 0.1f;

constexpr TabStopInfo kChoices[] = {
    {TabStopInfo::kJustifyLeft, 8},
    {TabStopInfo::kJustifyCenter, 24},
    {TabStopInfo::kJustifyRight, 40},
};

TabStopInfo::JustificationType GetChoiceAt(float x)
{
    return x < kChoices[1].position ? TabStopInfo::kJustifyLeft
        : x < kChoices[2].position  ? TabStopInfo::kJustifyCenter
                                    : TabStopInfo::kJustifyRight;
}

} // namespace

// The choices

bool UI_TabStop::UI_InnerJustifySelectionView::UI_DoMouseEvent(
    UI_Node*, ui::MouseEvent const& event)
{
    TabStopInfo::JustificationType const choice = GetChoiceAt(event.GetPosition().x);
    if (event.IsLeftButtonSingleDown() && mRuler)
        mRuler->Justify_(choice);
    else if (event.IsAction(ui::PointerEvent::kActionMove))
        SetCurrent(choice);
    return true;
}

void UI_TabStop::UI_InnerJustifySelectionView::UI_Draw(drawbot::Drawbot* drawbot) const
{
    RectT<float> const bounds = UI_GetLocalRectF(false);
    float const width = bounds.Width() / 3;
    utils::DrawRect(drawbot, bounds, GetThemeColor(ui::kColorRuler));
    utils::DrawRect(drawbot, {static_cast<float>(mCurrent) * width, 0, width, bounds.Height()},
        GetThemeColor(ui::kColorListHighlight));
    for (TabStopInfo const& choice : kChoices)
        DrawMarker_(drawbot, choice, /*zoom=*/1, /*top=*/3,
            GetThemeColor(choice.justification == mCurrent ? ui::kColorListTextHighlighted
                                                           : ui::kColorRulerMark));
}

// The window

UI_TabStop::UI_JustifySelectionPopup::UI_JustifySelectionPopup(UI_TabStop* ruler)
    : OS_PopupWindow(ruler->GetMeasuringSupplier_())
    , mRuler(ruler)
    , mContainer(new ui::OS_ViewContainer(/*doubleBuffered=*/true))
    , mView(new UI_InnerJustifySelectionView(ruler))
    , mDismissal(*this, ruler, [ruler](Dismissal::Reason) { ruler->HideJustificationPopup(); })
{
    mContainer->UI_Show(true);
    ChildPushBack(mContainer);
    mView->UI_SetLocalRectF({{0, 0}, kSize});
    mView->UI_Show(true);
    mContainer->ChildPushBack(mView);
    Place({{0, 0}, kSize}); // for hosts who leave room for it
}

void UI_TabStop::UI_JustifySelectionPopup::Place(RectT<float> const& frame)
{
    RectT<Long32> window =
        RectToWholePixels(mRuler->UI_LocalToGlobalF(frame), PixelRounding::kNearest);
    utility::OS_MonitorInfo const monitors(/*useFullMonitorArea=*/false);
    if (RectT<Long32> const monitor = monitors.GetMonitorRectFromRect(window); !monitor.IsEmpty())
        window = utility::MoveInto(window, monitor);
    UI_SetGlobalStructureRect(window);
    mContainer->UI_SetLocalRect({{0, 0}, window.GetSize()});
    mView->UI_SetMatrix({{0, 0}, UI_GetSelfToRootMatrix(*mRuler.Get()).GetScale()});
}

void UI_TabStop::UI_JustifySelectionPopup::Open(
    RectT<float> const& frame, TabStopInfo::JustificationType current)
{
    mView->SetCurrent(current);
    Place(frame);
    mDismissal.Open();
    UI_InstallTimer(kSecondsPerLook, kWatchTimer);
}

// Timers of the ruler would end with its window.
bool UI_TabStop::UI_JustifySelectionPopup::UI_DoTimerNotify(Long32 id)
{
    return id == kWatchTimer ? mRuler && mRuler->KeepJustificationPopup_()
                             : OS_PopupWindow::UI_DoTimerNotify(id);
}

} // namespace zylui::controls
