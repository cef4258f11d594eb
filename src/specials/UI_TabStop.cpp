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
#include <optional>
#include <utility>

namespace zylui::controls {

using ui::PointerEvent;
using ui::UI_NodeManager;
using zylcore::utility::HoldIfCounted;

namespace {

constexpr Long32 kPopupTimer = 17;

} // namespace

// A press on a stop, or where it sets one, and the drag that follows
class UI_TabStop::TabInputCapture : public ui::InputCapture {
public:
    TabInputCapture(UI_TabStop* ruler, ui::MouseEvent const& press)
        : InputCapture(ruler, press)
        , mRuler(*ruler)
    {
        SetEndsInPlace_(true); // the client may make its ruler anew for each step that it hears
    }

    // PointerCapture
    void Begin() override
    {
        auto const client = mRuler.mClient; // it may take itself away
        float const x = GetInitialMouseEvent().GetPosition().x;
        mRuler.HideJustificationPopup();
        mRuler.mHoverIndex = mRuler.FindTabStopAt_(x);
        if (IsOnStop())
            mStopAtPress = client->GetTabStop(mRuler.mHoverIndex);
        else
            mRuler.AddATabStop(x / mRuler.GetZoom(), mRuler.mJustificationTool);
        mRuler.UI_InvalidateAll();
    }
    void End() override
    {
        if (HasBeenCancelled())
            GiveTabStopBack();
        else if (!mRuler.UI_IsMouseOver(false))
            mRuler.SetHoverIndex_(-1); // unless it has the focus
    }

    // InputCapture
    bool DoMouseEvent(ui::MouseEvent const& event) override
    {
        bool const isUp = event.IsAction(PointerEvent::kActionUp);
        if (!isUp && !event.IsAction(PointerEvent::kActionMove)
            && !event.IsAction(PointerEvent::kActionMouseOver))
            return false;
        boost::intrusive_ptr<UI_TabStop> const ruler(&mRuler); // the client may remove it
        PointT<float> const point = event.GetPosition();
        bool const isInside = ruler->UI_GetLocalRectF(false).Contains(point);
        mHasMoved = mHasMoved || !isInside || point.x != GetInitialMouseEvent().GetPosition().x;
        if (mHasMoved && (!isUp || mRemovedJustification))
            Drag(point.x / ruler->GetZoom(), isInside);
        if (!isUp)
            return true;
        bool const isClick = !mHasMoved;
        if (UI_NodeManager::Get()->GetInputCapture() == this)
            UI_NodeManager::Get()->EndInputCapture(/*cancel=*/false);
        if (isClick)
            ruler->ShowJustificationPopup();
        return true;
    }

private:
    // One that was dragged out is none, though another may be marked with the focus by then.
    bool IsOnStop() const
    {
        return !mRemovedJustification && mRuler.HasTabStop_(mRuler.mHoverIndex);
    }

    void Drag(float position, bool isInside)
    {
        auto const client = mRuler.mClient;
        if (!isInside && IsOnStop()) {
            mRemovedJustification = client->GetTabStop(mRuler.mHoverIndex).justification;
            client->RemoveTabStop(std::exchange(mRuler.mHoverIndex, -1));
        } else if (isInside && client && mRemovedJustification) {
            mRuler.AddATabStop(position, *std::exchange(mRemovedJustification, std::nullopt));
        } else if (isInside && IsOnStop()) {
            mRuler.PutTabStop_(mRuler.mHoverIndex,
                {client->GetTabStop(mRuler.mHoverIndex).justification, position});
        }
        mRuler.UI_InvalidateAll();
    }

    // After a cancelled press all is as it was before.
    void GiveTabStopBack()
    {
        auto const client = mRuler.mClient;
        if (IsOnStop() && mStopAtPress)
            mRuler.PutTabStop_(mRuler.mHoverIndex, *mStopAtPress);
        else if (IsOnStop())
            client->RemoveTabStop(mRuler.mHoverIndex);
        else if (client && mStopAtPress && mRemovedJustification)
            mRuler.AddATabStop(mStopAtPress->position, mStopAtPress->justification);
        mRuler.mHoverIndex = -1;
        mRuler.UI_InvalidateAll();
    }

    UI_TabStop& mRuler; // which the base holds
    std::optional<TabStopInfo> mStopAtPress; // none when the press set it
    std::optional<TabStopInfo::JustificationType> mRemovedJustification; // of a stop dragged out
    bool mHasMoved = false;
};

UI_TabStop::UI_TabStop(boost::intrusive_ptr<TabStopClientInterface> client)
    : mClient(client)
{
    UI_SetNodeID("UI_TabStop");
    SetAccessibleRole(accessibility::kRoleSlider);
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

bool UI_TabStop::HasTabStop_(int index) const
{
    return mClient && index >= 0 && index < mClient->GetTabStopCount();
}

int UI_TabStop::IndexNearestPosition(float position) const
{
    int nearest = -1;
    float least = 0;
    for (int i = 0; HasTabStop_(i); ++i) {
        float const stop = mClient->GetTabStop(i).position;
        float const distance = std::abs(stop - position);
        if (stop >= 0 && (nearest < 0 || distance < least)) {
            nearest = i;
            least = distance;
        }
    }
    return nearest;
}

int UI_TabStop::FindTabStopAt_(float x) const
{
    constexpr float kReach = 8;

    float const zoom = GetZoom();
    int const nearest = IndexNearestPosition(x / zoom);
    bool const isNear =
        nearest >= 0 && std::abs(mClient->GetTabStop(nearest).position * zoom - x) < kReach;
    return isNear ? nearest : -1;
}

// In the order of the eye, which need not be the client's
int UI_TabStop::FindNextTabStop_(bool forward) const
{
    auto const getPlace = [&](int index) {
        float const position = mClient->GetTabStop(index).position;
        return forward ? std::pair(position, index) : std::pair(-position, -index);
    };
    int next = -1;
    for (int i = 0; HasTabStop_(i); ++i)
        if (mClient->GetTabStop(i).position >= 0
            && (!HasTabStop_(mHoverIndex) || getPlace(i) > getPlace(mHoverIndex))
            && (next < 0 || getPlace(i) < getPlace(next)))
            next = i;
    return next;
}

void UI_TabStop::AddATabStop(float position, TabStopInfo::JustificationType justification)
{
    PutTabStop_(mClient->GetTabStopCount(), {justification, position});
}

// A client may keep its stops in order, so it is looked up where it is by then.
void UI_TabStop::PutTabStop_(int index, TabStopInfo const& stop)
{
    mClient->SetTabStop(index, stop);
    auto const isIt = [&](int i) {
        return HasTabStop_(i) && mClient->GetTabStop(i).position == stop.position
            && mClient->GetTabStop(i).justification == stop.justification;
    };
    for (int i = 0; !isIt(index) && HasTabStop_(i); ++i)
        index = isIt(i) ? i : index;
    mHoverIndex = index;
}

// With the focus, one stays marked.
void UI_TabStop::SetHoverIndex_(int index)
{
    if (index >= 0 || !UI_HasKeyboardFocus(true))
        SetLook_(index, mHoverIndex);
}

// The mouse

bool UI_TabStop::UI_DoMouseEvent(ui::UI_Node*, ui::MouseEvent const& event)
{
    SendHover(event);
    bool const isMove = event.IsAction(PointerEvent::kActionMove);
    bool const isDown = event.IsAction(PointerEvent::kActionDown);
    bool const isButton = isDown || event.IsAction(PointerEvent::kActionUp);
    if (!isMove && (!isButton || !event.IsButton(ui::kLeftButton)))
        return false;
    if (isDown)
        UI_GainKeyboardFocus(ui::kFocusMouse);
    // What lost the focus elsewhere may have disabled the ruler.
    if (!mClient || IsDisabled() || !GetRulerTopBounds().Contains(event.GetPosition()))
        return true;
    if (isDown)
        UI_NodeManager::Get()->BeginInputCapture(new TabInputCapture(this, event));
    else if (isMove)
        Hover_(event.GetPosition().x);
    return true;
}

void UI_TabStop::Hover_(float x)
{
    int const stop = FindTabStopAt_(x);
    bool const isOpen = JustificationPopupIsShown();
    if (stop != mHoverIndex) {
        HideJustificationPopup();
        SetHoverIndex_(stop);
        if (isOpen)
            ShowJustificationPopup();
    }
    if (stop >= 0 && !JustificationPopupIsShown())
        UI_InstallTimer(UI_NodeManager::Get()->GetToolTipManager()->GetDisplayDelay(), kPopupTimer);
}

void UI_TabStop::UI_MouseOverChanged()
{
    UI_ControlView::UI_MouseOverChanged();
    if (UI_IsMouseOver(false) || UI_NodeManager::GetConst()->GetActiveInputCapture(this)
        || JustificationPopupIsShown())
        return;
    UI_RemoveTimer(kPopupTimer);
    SetHoverIndex_(-1);
}

// The keys

void UI_TabStop::UI_FocusChanged(ui::FocusChangeReason reason)
{
    UI_ControlView::UI_FocusChanged(reason);
    if (UI_NodeManager::GetConst()->GetActiveInputCapture(this))
        return; // the stop that people hold stays marked
    if (!UI_HasKeyboardFocus(true))
        SetHoverIndex_(-1);
    else if (!HasTabStop_(mHoverIndex))
        SetHoverIndex_(FindNextTabStop_(/*forward=*/true));
}

bool UI_TabStop::UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event)
{
    auto const client = mClient; // it may take itself away
    if (!client || IsDisabled() || !event.IsActionKeyDown() || !ChangeByKey_(event))
        return UI_ControlView::UI_DoKeyboardEvent(target, event);
    HideJustificationPopup();
    UI_InvalidateAll();
    Acc_GetAccessibilityHandler().NotifyAccessibleEvent(accessibility::kAccEventValueChange);
    return true;
}

bool UI_TabStop::ChangeByKey_(ui::KeyboardEvent const& event)
{
    constexpr float kFar = 10;

    float const end = UI_GetLocalRectF(false).Width() / GetZoom();
    PointT<float> const way = ui::GetArrowWay(event);
    auto const held = event.GetModKey().Clear(ui::kModKeyCapsLock);
    bool const isFar = way.x != 0 && held == Flags<unsigned char>(ui::kModKeyShift);
    if (!held.IsEmpty() && !isFar)
        return false; // a shortcut of the host
    bool const isMarked = HasTabStop_(mHoverIndex);
    TabStopInfo stop =
        isMarked ? mClient->GetTabStop(mHoverIndex) : TabStopInfo{mJustificationTool, 0};
    auto const move = [&](float distance) {
        stop.position = std::clamp(stop.position + distance, 0.f, std::max(end, stop.position));
    };
    if (event.CompareCode(ui::kKeyCodeIns)) {
        move(isMarked ? kFar : 0);
        AddATabStop(stop.position, mJustificationTool);
    } else if (way.y != 0 || (way.x != 0 && !isMarked)) {
        SetHoverIndex_(FindNextTabStop_(/*forward=*/way.y >= 0));
    } else if (!isMarked) {
        return false;
    } else if (way.x != 0) {
        move(way.x * (isFar ? kFar : 1));
        PutTabStop_(mHoverIndex, stop);
    } else if (event.CompareCode(ui::kKeyCodeDel)) {
        mClient->RemoveTabStop(mHoverIndex);
        mHoverIndex = IndexNearestPosition(stop.position);
    } else if (UI_NodeManager::GetConst()->CompareControlActivateShortcut(event)) {
        stop.justification = TabStopInfo::JustificationType((stop.justification + 1) % 3);
        PutTabStop_(mHoverIndex, stop);
    } else {
        return false;
    }
    return true;
}

bool UI_TabStop::Acc_GetValue(UTF16String& value) const
{
    value.clear();
    if (!HasTabStop_(mHoverIndex))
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
    if (UI_NodeManager::GetConst()->GetActiveInputCapture(this) || !HasTabStop_(mHoverIndex)
        || JustificationPopupIsShown())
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
        SetHoverIndex_(-1);
    UI_InvalidateAll();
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

// The mouse may go into the popup, also slowly.
bool UI_TabStop::KeepJustificationPopup_()
{
    RectT<Long32> reach = mPopup->UI_GetGlobalStructureRect();
    PointT<float> const corner = UI_LocalToGlobalF(UI_GetLocalRectF(false).GetOrigin());
    reach.SetBottom(std::max(reach.Bottom(), static_cast<Long32>(std::ceil(corner.y))));
    if (!UI_IsMouseOver(false) && !reach.Contains(ui::GetGlobalMousePosition()))
        HideJustificationPopup();
    return JustificationPopupIsShown();
}

void UI_TabStop::Justify_(TabStopInfo::JustificationType justification)
{
    auto const keepAlive = HoldIfCounted(this);
    auto const client = mClient;
    int const index = mHoverIndex;
    HideJustificationPopup();
    if (IsDisabled() || !HasTabStop_(index))
        return;
    TabStopInfo const stop = mClient->GetTabStop(index);
    if (stop.justification == justification)
        return;
    mClient->SetTabStop(index, {justification, stop.position});
    UI_InvalidateAll();
}

} // namespace zylui::controls
