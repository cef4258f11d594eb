#include "zylui/specials/UI_TabStop.h"

#include "TabStopName.h"
#include "UI_TabStop_popup.h"
#include "ui/ArrowKeys.h"
#include "zylcore/numbers/Numbers.h"
#include "zylui/ui/InputCapture.h"
#include "zylui/ui/OS_Input.h"
#include "zylui/ui/UI_ToolTipManager.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace zylui::controls {

using ui::PointerEvent;
using ui::UI_NodeManager;
using zylcore::utility::HoldIfCounted;

namespace {

constexpr Long32 kPopupTimer = 17;

} // namespace

class UI_TabStop::TabInputCapture : public ui::InputCapture {
public:
    TabInputCapture(UI_TabStop* ruler, ui::MouseEvent const& press)
        : InputCapture(ruler, press)
        , mRuler(ruler)
    {
    }

    bool DoMouseEvent(ui::MouseEvent const& event) override
    {
        boost::intrusive_ptr<UI_TabStop> const keepAlive(mRuler); // the client may remove it
        if (event.IsAction(PointerEvent::kActionUp)) {
            mRuler->MouseButtonUp(event);
            if (UI_NodeManager::Get()->GetInputCapture() == this)
                UI_NodeManager::Get()->EndInputCapture(/*cancel=*/false);
            return true;
        }
        if (!event.IsAction(PointerEvent::kActionMove)
            && !event.IsAction(PointerEvent::kActionMouseOver))
            return false;
        mRuler->MouseMove(event);
        return true;
    }
    void End() override
    {
        if (std::exchange(mRuler->mPressed, false) && HasBeenCancelled())
            mRuler->GiveTabStopBack();
        mRuler->mRemovedJustification.reset();
    }

private:
    UI_TabStop* mRuler; // which the base holds
};

UI_TabStop::UI_TabStop(boost::intrusive_ptr<TabStopClientInterface> client)
    : mClient(client)
{
    UI_SetNodeID("UI_TabStop");
    SetRole(accessibility::kRoleSlider);
}

UI_TabStop::~UI_TabStop()
{
    if (mPopup)
        mPopup->ForgetRuler(); // others may hold it
}

// The stops

void UI_TabStop::SetClientInterface(boost::intrusive_ptr<TabStopClientInterface> client)
{
    mClient = client;
}

float UI_TabStop::GetZoom() const
{
    constexpr float kLeast = 1e-6f;

    float const zoom = mClient ? mClient->GetZoom() : 1;
    return std::isfinite(zoom) && zoom > 0 ? std::max(zoom, kLeast) : 1;
}

bool UI_TabStop::HasTabStop(int index) const
{
    return mClient && index >= 0 && index < mClient->GetTabStopCount();
}

int UI_TabStop::IndexNearestPosition(float position) const
{
    int nearest = -1;
    float least = 0;
    for (int i = 0; HasTabStop(i); ++i) {
        float const stop = mClient->GetTabStop(i).position;
        float const distance = std::abs(stop - position);
        if (stop >= 0 && (nearest < 0 || distance < least)) {
            nearest = i;
            least = distance;
        }
    }
    return nearest;
}

int UI_TabStop::FindTabStopAt(float x) const
{
    constexpr float kReach = 8;

    float const zoom = GetZoom();
    int const nearest = IndexNearestPosition(x / zoom);
    bool const isNear =
        nearest >= 0 && std::abs(mClient->GetTabStop(nearest).position * zoom - x) < kReach;
    return isNear ? nearest : -1;
}

// In the order of the eye, which need not be the client's
int UI_TabStop::FindNextTabStop(bool forward) const
{
    auto const getPlace = [&](int index) {
        float const position = mClient->GetTabStop(index).position;
        return forward ? std::pair(position, index) : std::pair(-position, -index);
    };
    int next = -1;
    for (int i = 0; HasTabStop(i); ++i)
        if (mClient->GetTabStop(i).position >= 0
            && (!HasTabStop(mHoverIndex) || getPlace(i) > getPlace(mHoverIndex))
            && (next < 0 || getPlace(i) < getPlace(next)))
            next = i;
    return next;
}

void UI_TabStop::AddATabStop(float position, TabStopInfo::JustificationType justification)
{
    PutTabStop(mClient->GetTabStopCount(), {justification, position});
}

// A client may keep its stops in order, so it is looked up where it is by then.
void UI_TabStop::PutTabStop(int index, TabStopInfo const& stop)
{
    mClient->SetTabStop(index, stop);
    auto const isIt = [&](int i) {
        return HasTabStop(i) && mClient->GetTabStop(i).position == stop.position
            && mClient->GetTabStop(i).justification == stop.justification;
    };
    for (int i = 0; !isIt(index) && HasTabStop(i); ++i)
        index = isIt(i) ? i : index;
    mHoverIndex = index;
}

// With the focus, one stays marked.
void UI_TabStop::SetHoverIndex(int index)
{
    if (index >= 0 || !UI_HasKeyboardFocus(true))
        SetLook(index, mHoverIndex);
}

// The mouse

bool UI_TabStop::UI_DoMouseEvent(ui::UI_Node*, ui::MouseEvent const& event)
{
    SendHover(event);
    bool const isButton =
        event.IsAction(PointerEvent::kActionDown) || event.IsAction(PointerEvent::kActionUp);
    if (isButton && !event.IsButton(ui::kLeftButton))
        return false;
    if (event.IsAction(PointerEvent::kActionDown)) {
        UI_GainKeyboardFocus(ui::kFocusMouse);
        if (IsDisabled())
            return true; // by what followed from the loss of the focus elsewhere
        UI_NodeManager::Get()->BeginInputCapture(new TabInputCapture(this, event));
        MouseButtonDown(event);
    } else if (event.IsAction(PointerEvent::kActionUp)) {
        MouseButtonUp(event);
    } else if (event.IsAction(PointerEvent::kActionMove)) {
        MouseMove(event);
    } else {
        return false;
    }
    return true;
}

void UI_TabStop::MouseButtonDown(ui::MouseEvent const& event)
{
    auto const client = mClient; // it may take itself away
    PointT<float> const point = event.GetPosition();
    mRemovedJustification.reset();
    if (!client || !GetRulerTopBounds().Contains(point))
        return;
    mPressed = true;
    mPressPoint = point;
    mMoved = false;
    HideJustificationPopup();
    int const stop = FindTabStopAt(point.x);
    mStopAtPress = stop >= 0 ? std::optional(client->GetTabStop(stop)) : std::nullopt;
    mHoverIndex = stop;
    if (!mStopAtPress)
        AddATabStop(point.x / GetZoom(), mJustificationTool);
    UI_InvalidateAll();
}

void UI_TabStop::MouseMove(ui::MouseEvent const& event)
{
    auto const client = mClient;
    if (!client)
        return;
    PointT<float> const point = event.GetPosition();
    mMoved = mMoved || point.x != mPressPoint.x || !UI_GetLocalRectF(false).Contains(point);
    if (!mPressed)
        Hover(point);
    else if (mMoved)
        Drag(point);
}

void UI_TabStop::Hover(PointT<float> const& point)
{
    if (!GetRulerTopBounds().Contains(point))
        return;
    int const stop = FindTabStopAt(point.x);
    bool const isOpen = JustificationPopupIsShown();
    if (stop != mHoverIndex) {
        HideJustificationPopup();
        SetHoverIndex(stop);
        if (isOpen)
            ShowJustificationPopup();
    }
    if (stop >= 0 && !JustificationPopupIsShown())
        UI_InstallTimer(UI_NodeManager::Get()->GetToolTipManager()->GetDisplayDelay(), kPopupTimer);
}

void UI_TabStop::Drag(PointT<float> const& point)
{
    float const position = point.x / GetZoom();
    if (!UI_GetLocalRectF(false).Contains(point)) {
        if (!HasTabStop(mHoverIndex))
            return;
        mRemovedJustification = mClient->GetTabStop(mHoverIndex).justification;
        mClient->RemoveTabStop(std::exchange(mHoverIndex, -1));
    } else if (auto const removed = std::exchange(mRemovedJustification, std::nullopt)) {
        AddATabStop(position, *removed);
    } else if (HasTabStop(mHoverIndex)) {
        PutTabStop(mHoverIndex, {mClient->GetTabStop(mHoverIndex).justification, position});
    }
    UI_InvalidateAll();
}

// After a cancelled press all is as it was before.
void UI_TabStop::GiveTabStopBack()
{
    auto const client = mClient;
    if (mRemovedJustification && client && mStopAtPress)
        AddATabStop(mStopAtPress->position, mStopAtPress->justification);
    else if (!mRemovedJustification && HasTabStop(mHoverIndex) && mStopAtPress)
        PutTabStop(mHoverIndex, *mStopAtPress);
    else if (!mRemovedJustification && HasTabStop(mHoverIndex))
        client->RemoveTabStop(mHoverIndex);
    mHoverIndex = -1;
    UI_InvalidateAll();
}

void UI_TabStop::MouseButtonUp(ui::MouseEvent const& event)
{
    auto const client = mClient;
    if (!std::exchange(mPressed, false) || !client)
        return;
    PointT<float> const point = event.GetPosition();
    if (mRemovedJustification && UI_GetLocalRectF(false).Contains(point))
        Drag(point);
    if (!mMoved && HasTabStop(mHoverIndex))
        ShowJustificationPopup();
}

void UI_TabStop::UI_MouseOverChanged()
{
    UI_ControlView::UI_MouseOverChanged();
    if (UI_IsMouseOver(false) || mPressed || JustificationPopupIsShown())
        return;
    UI_RemoveTimer(kPopupTimer);
    SetHoverIndex(-1);
}

// The keys

void UI_TabStop::UI_FocusChanged(ui::FocusChangeReason reason)
{
    UI_ControlView::UI_FocusChanged(reason);
    if (!UI_HasKeyboardFocus(true))
        SetHoverIndex(-1);
    else if (!HasTabStop(mHoverIndex))
        SetHoverIndex(FindNextTabStop(/*forward=*/true));
}

bool UI_TabStop::UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event)
{
    auto const client = mClient; // it may take itself away
    if (!client || IsDisabled() || !event.IsActionKeyDown() || !ChangeByKey(event))
        return UI_ControlView::UI_DoKeyboardEvent(target, event);
    HideJustificationPopup();
    UI_InvalidateAll();
    Acc_GetAccessibilityHandler().NotifyAccessibleEvent(accessibility::kAccEventValueChange);
    return true;
}

bool UI_TabStop::ChangeByKey(ui::KeyboardEvent const& event)
{
    constexpr float kFar = 10;

    float const end = UI_GetLocalRectF(false).Width() / GetZoom();
    PointT<float> const way = ui::GetArrowWay(event);
    auto const held = event.GetModKey().Clear(ui::kModKeyCapsLock);
    bool const isFar = way.x != 0 && held == Flags<unsigned char>(ui::kModKeyShift);
    if (!held.IsEmpty() && !isFar)
        return false; // a shortcut of the host
    bool const isMarked = HasTabStop(mHoverIndex);
    TabStopInfo stop =
        isMarked ? mClient->GetTabStop(mHoverIndex) : TabStopInfo{mJustificationTool, 0};
    auto const move = [&](float distance) {
        stop.position = std::clamp(stop.position + distance, 0.f, std::max(end, stop.position));
    };
    if (event.CompareCode(ui::kKeyCodeIns)) {
        move(isMarked ? kFar : 0);
        AddATabStop(stop.position, mJustificationTool);
    } else if (way.y != 0 || (way.x != 0 && !isMarked)) {
        SetHoverIndex(FindNextTabStop(/*forward=*/way.y >= 0));
    } else if (!isMarked) {
        return false;
    } else if (way.x != 0) {
        move(way.x * (isFar ? kFar : 1));
        PutTabStop(mHoverIndex, stop);
    } else if (event.CompareCode(ui::kKeyCodeDel)) {
        mClient->RemoveTabStop(mHoverIndex);
        mHoverIndex = IndexNearestPosition(stop.position);
    } else if (UI_NodeManager::GetConst()->CompareControlActivateShortcut(event)) {
        stop.justification = TabStopInfo::JustificationType((stop.justification + 1) % 3);
        PutTabStop(mHoverIndex, stop);
    } else {
        return false;
    }
    return true;
}

bool UI_TabStop::Acc_GetValue(UTF16String& value) const
{
    value.clear();
    if (!HasTabStop(mHoverIndex))
        return true;
    TabStopInfo const stop = mClient->GetTabStop(mHoverIndex);
    value = GetTabStopName(stop.justification) + L" "
        + zylcore::utility::NumberToString(stop.position, 0, 0, Flags<unsigned short>());
    return true;
}

bool UI_TabStop::Acc_GetDescription(UTF16String& description) const
{
    description = utility::LocalizeString("$$$/zylui/controls/UI_TabStop/TabStops=Tab Stops");
    return true;
}

// The popup

ui::UI_Window* UI_TabStop::GetJustificationPopupWindow()
{
    if (!mPopup)
        mPopup = new UI_JustifySelectionPopup(this);
    return mPopup.get();
}

bool UI_TabStop::JustificationPopupIsShown() const
{
    return mPopup && mPopup->IsOpen();
}

bool UI_TabStop::ShowJustificationPopup()
{
    if (mPressed || !HasTabStop(mHoverIndex) || JustificationPopupIsShown())
        return false;
    constexpr PointT<float> kSize = UI_JustifySelectionPopup::kSize;

    GetJustificationPopupWindow();
    TabStopInfo const stop = mClient->GetTabStop(mHoverIndex);
    mPopup->Open(
        {{stop.position * GetZoom() - kSize.x / 2, GetRulerTopBounds().Top() - kSize.y - 1}, kSize},
        stop.justification);
    UI_InvalidateAll();
    return true;
}

void UI_TabStop::HideJustificationPopup()
{
    if (!mPopup || !mPopup->Close())
        return;
    if (!UI_IsMouseOver(false)) // the popup kept the stop marked
        SetHoverIndex(-1);
    UI_InvalidateAll();
}

// The mouse may go into the popup, also slowly.
bool UI_TabStop::IsPopupInUse() const
{
    RectT<Long32> reach = mPopup->UI_GetGlobalStructureRect();
    PointT<float> const corner = UI_LocalToGlobalF(UI_GetLocalRectF(false).GetOrigin());
    reach.SetBottom(std::max(reach.Bottom(), static_cast<Long32>(std::ceil(corner.y))));
    return UI_IsMouseOver(false) || reach.Contains(ui::GetGlobalMousePosition());
}

bool UI_TabStop::UI_DoTimerNotify(Long32 id)
{
    if (id == kPopupTimer) {
        if (UI_IsMouseOver(false) && IsEnabled())
            ShowJustificationPopup();
        return false; // once
    }
    return UI_ControlView::UI_DoTimerNotify(id);
}

bool UI_TabStop::KeepJustificationPopup()
{
    if (!JustificationPopupIsShown())
        return false;
    if (IsPopupInUse())
        return true;
    HideJustificationPopup();
    SetHoverIndex(-1);
    return false;
}

void UI_TabStop::Justify(TabStopInfo::JustificationType justification)
{
    auto const keepAlive = HoldIfCounted(this);
    auto const client = mClient;
    int const index = mHoverIndex;
    HideJustificationPopup();
    if (IsDisabled() || !HasTabStop(index))
        return;
    TabStopInfo const stop = mClient->GetTabStop(index);
    if (stop.justification == justification)
        return;
    mClient->SetTabStop(index, {justification, stop.position});
    UI_InvalidateAll();
}

} // namespace zylui::controls
