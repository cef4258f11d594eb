#include "zylui/controls/UI_ControlView.h"

#include "drawbot/Surroundings.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/controls/UI_InteractiveControlView.h"
#include "zylui/themes/DefaultTheme.h"
#include "zylui/ui/InputCapture.h"

namespace zylui::controls {

using zylcore::utility::HoldIfCounted;

namespace {

bool IsRow(accessibility::AccessibleObject const& object)
{
    accessibility::Role role = accessibility::kRoleNone;
    return object.Acc_GetRole(role)
        && (role == accessibility::kRoleListItem || role == accessibility::kRoleOutlineItem);
}

// The larger control or the row that it is a part of. In a row it may be alone in a cell.
accessibility::AccessibleObject* FindWhole(accessibility::AccessibleObject& control)
{
    accessibility::AccessibleObject* whole = nullptr;
    accessibility::AccessibleObject* row = nullptr;
    ULong32 count = 0;
    if (!control.Acc_GetParent(&whole) || !whole)
        return nullptr;
    if (IsRow(*whole) || dynamic_cast<UI_InteractiveControlView*>(whole))
        return whole;
    bool const isAlone = whole->Acc_GetChildCount(count) && count == 1;
    return isAlone && whole->Acc_GetParent(&row) && row && IsRow(*row) ? row : nullptr;
}

} // namespace

UI_ControlView::UI_ControlView()
{
    UI_SetNodeID("UI_ControlView");
}

float UI_ControlView::DefaultTextSize()
{
    return ui::GetFontSize(DefaultTextSizeId());
}

// Without a name a label gives one.
bool UI_ControlView::Acc_GetName(UTF16String& name) const
{
    name.clear();
    if (auto* const whole = FindWhole(const_cast<UI_ControlView&>(*this)))
        accessibility::FindNameForAccessibleObject(whole, name);
    return true;
}

bool UI_ControlView::Acc_GetRole(accessibility::Role& role) const
{
    role = mRole;
    return true;
}

drawbot::SupplierInterface const* UI_ControlView::GetMeasuringSupplier_() const
{
    return drawbot::GivenOrOwn(UI_GetDrawSupplier());
}

void UI_ControlView::measure(orrivan::extents_t& extents)
{
    using zylcore::geom::Rounding;
    using zylcore::geom::RoundToInt;

    PointT<float> const size = GetOwnSize_();
    extents.width() = RoundToInt(size.x, Rounding::kUp);
    extents.height() = RoundToInt(size.y, Rounding::kUp);
}

void UI_ControlView::place(orrivan::place_data_t const& placement)
{
    auto const keepAlive = HoldIfCounted(this);
    mOwnSize = GetOwnSize_();
    UI_SubView::place(placement);
    mPlacedSize = UI_GetLocalRectF(false).GetSize();
}

PointT<float> UI_ControlView::GetOwnSize_() const
{
    PointT<float> const size = UI_GetLocalRectF(false).GetSize();
    return size == mPlacedSize ? mOwnSize : size;
}

// State

Flags<ULong32> UI_ControlView::GetControlState(bool forDrawing) const
{
    bool rollover = UI_IsMouseOver(false);
    bool focused = UI_HasKeyboardFocus(false);
    if (forDrawing) {
        rollover = rollover && !IsDisabled(); // the mouse repaints no disabled control
        ui::UI_NodeManager const* const manager = ui::UI_NodeManager::GetConst();
        auto const capture = rollover ? manager->GetInputCapture() : nullptr;
        if (capture && !capture->IsMouseWheelCapture())
            rollover = DoDrawRollover(capture);
        focused = focused && !mSuppressFocusDrawing;
    }
    return Flags<ULong32>()
        .Set(kControlStateDown, mDown)
        .Set(kControlStateRollover, rollover)
        .Set(kControlStateDisabled, IsDisabled())
        .Set(kControlStateFocused, focused);
}

bool UI_ControlView::DoDrawRollover(boost::intrusive_ptr<ui::InputCapture> capture) const
{
    ui::UI_Node const* const node = capture->GetNode().get();
    return node && (node == this || node->UI_IsChildOf(*this));
}

void UI_ControlView::SetValueKnown()
{
    if (SetLook_(false, mValueUnknown))
        KnownValueStateChanged();
}

void UI_ControlView::SetValueUnknown()
{
    if (SetLook_(true, mValueUnknown))
        KnownValueStateChanged();
}

void UI_ControlView::KnownValueStateChanged()
{
    auto const keepAlive = HoldIfCounted(this);
    CallFunction(mUnknownStateNotifier, this);
}

// Focus

bool UI_ControlView::UI_GainKeyboardFocus(ui::FocusChangeReason reason)
{
    return reason != ui::kFocusLost && UI_SubView::UI_GainKeyboardFocus(reason);
}

// Messages

void UI_ControlView::NotifyWhenUnknownStateChanged(UnknownStateNotifier notifier)
{
    mUnknownStateNotifier = notifier;
}

void UI_ControlView::SendControlMessage(
    ui::MessageCallback const& callback, ui::MessageT<ui::UI_Node>* message)
{
    auto const keepAlive = HoldIfCounted(message->GetSubject());
    CallFunction(callback, message);
}

void UI_ControlView::SendControlMessage(
    ui::ConstMessageCallback const& callback, ui::MessageT<ui::UI_Node const>* message)
{
    auto const keepAlive = HoldIfCounted(message->GetSubject());
    CallFunction(callback, message);
}

void UI_ControlView::SendValueChangedMessage()
{
    UI_ControlChangedMessage message(*this);
    SendControlMessages(mChangedCallbacks, &message);
}

void UI_ControlView::SendHover(ui::MouseEvent const& event)
{
    bool const moved = event.IsAction(ui::PointerEvent::kActionMouseOver)
        || event.IsAction(ui::PointerEvent::kActionMove);
    if (!moved || mHoverCallbacks.empty())
        return;
    UI_HoverMessage message(*this, event);
    SendControlMessages(mHoverCallbacks, &message);
}

bool UI_ControlView::SendHoverOrPress_(ui::MouseEvent const& event)
{
    if (IsDisabled())
        return false;
    SendHover(event);
    if (mChangedCallbacks.empty() || !event.IsAction(ui::PointerEvent::kActionDown))
        return false;
    UI_ControlChangedMessage message(*this); // no new value, of which subclasses would hear
    SendControlMessages(mChangedCallbacks, &message);
    return true;
}

drawbot::ImageInterface const* UI_ControlView::GetSuppliedImage_(
    ui::ConstMessageCallback const& supply) const
{
    if (!supply)
        return nullptr;
    UI_PictureSupplyMessage message(
        GetControlState(true), *this, Flags<unsigned char>(), /*supplier=*/nullptr);
    SendControlMessage(supply, &message);
    return message.GetImage();
}

void UI_ControlView::ForwardControlMessageFromChild(UI_ControlChangedMessage* message)
{
    ScMessageOf const own(*this, *message);
    SendControlMessages(mChangedCallbacks, message);
}

} // namespace zylui::controls
