#include "zylui/controls/UI_DisclosureTriangleButton.h"

#include "zylcore/objects/ScIncDec.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/drawbot/Drawbot.h"
#include "zylui/ui/KeyboardEvent.h"
#include "zylui/ui/MouseEvent.h"

#include <algorithm>

namespace zylui::controls {

namespace {

constexpr int kPictureSize = 14;

} // namespace

UI_DisclosureTriangleButton::UI_DisclosureTriangleButton()
    : mTimerID(ui::UI_NodeManager::Get()->GetUniqueTimerID())
{
    UI_SetNodeID("UI_DisclosureTriangleButton");
    SetImageSupplyFunction(
        Callback([this](UI_PictureSupplyMessage* message) { GetPictureButtonImage(message); }));
    SetDisplayBorderNever(true);
    SetSpringLoaded(false);
}

void UI_DisclosureTriangleButton::GetPictureButtonImage(UI_PictureSupplyMessage* message)
{
    if (!mPictureSurface.GetImpl()) {
        mPictureSurface.Init(message->GetDrawSupplier(), kPictureSize, kPictureSize, true);
        if (mPictureSurface.GetImpl())
            mPictureImage.SetImpl(mPictureSurface->GetSurfaceImage().get());
    }
    message->SetImage(mPictureImage.GetImpl());
}

RectT<Long32> UI_DisclosureTriangleButton::GetImageRect() const
{
    return {0, 0, kPictureSize, kPictureSize};
}

// The twirl

void UI_DisclosureTriangleButton::SendButtonChangedMessage(Flags<unsigned char> modifiers)
{
    mPendingModifiers = modifiers;
    SetTellsLater_(true);
    BeginTwirl_();
}

void UI_DisclosureTriangleButton::TellBeforeTwirl_(Flags<unsigned char> modifiers)
{
    auto const keepAlive = zylcore::utility::HoldIfCounted(this);
    BeginTwirl_();
    Tell_(modifiers);
}

void UI_DisclosureTriangleButton::BeginTwirl_()
{
    mTwirlStart = utility::CurrentTime();
    if (IsInWindow_())
        UI_InstallTimer(
            static_cast<float>(std::max(0., mTwirlDuration) / DrawTrianglePicture::kTurnSteps_),
            mTimerID);
    else
        FinishTwirl_();
}

double UI_DisclosureTriangleButton::GetAnimationTime() const
{
    if (!mTwirlStart.IsValid())
        return -1;
    double const elapsed = utility::CurrentTime() - mTwirlStart;
    return elapsed < mTwirlDuration ? elapsed : -1;
}

bool UI_DisclosureTriangleButton::UI_DoTimerNotify(Long32 id)
{
    if (id != mTimerID)
        return UI_PictureTextButton::UI_DoTimerNotify(id);
    if (GetAnimationTime() < 0) {
        FinishTwirl_();
    } else {
        UI_InvalidateAll();
        UI_UpdateNow(Flags<ULong32>(kUpdateWindowNow));
    }
    return true;
}

void UI_DisclosureTriangleButton::FinishTwirl_()
{
    // A listener may press the button again or remove it.
    auto const keepAlive = zylcore::utility::HoldIfCounted(this);
    UI_RemoveTimer(mTimerID);
    mTwirlStart = {};
    UI_InvalidateAll(); // the last picture of the twirl was not yet there
    if (TellsLater_())
        Tell_(mPendingModifiers);
}

// While people hold the triangle it looks like what their press will make of it, which is not what
// the last one has.
bool UI_DisclosureTriangleButton::FinishBeforePress_()
{
    if (!mTwirlStart.IsValid())
        return true;
    FinishTwirl_();
    return IsInWindow_();
}

bool UI_DisclosureTriangleButton::UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event)
{
    auto const keepAlive = zylcore::utility::HoldIfCounted(this);
    bool const isPress =
        event.IsAction(ui::PointerEvent::kActionDown) && event.IsButton(ui::kLeftButton);
    if (isPress && !FinishBeforePress_())
        return true;
    return UI_PictureTextButton::UI_DoMouseEvent(target, event);
}

bool UI_DisclosureTriangleButton::HandleControlActivateViaKeyboard(ui::KeyboardEvent const& event)
{
    auto const keepAlive = zylcore::utility::HoldIfCounted(this);
    if (event.IsActionKeyDown() && !FinishBeforePress_())
        return true;
    return UI_PictureTextButton::HandleControlActivateViaKeyboard(event);
}

void UI_DisclosureTriangleButton::Tell_(Flags<unsigned char> modifiers)
{
    SetTellsLater_(false);
    zylcore::utility::ScIncDec<int> const sending(&mSendingCount);
    UI_Button::SendButtonChangedMessage(modifiers);
}

// Accessibility

bool UI_DisclosureTriangleButton::Acc_GetName(UTF16String& name) const
{
    name = mAccessibilityName.empty() ? GetLabelText() : mAccessibilityName;
    return !name.empty() || UI_InteractiveControlView::Acc_GetName(name);
}

bool UI_DisclosureTriangleButton::Acc_GetState(Flags<ULong32>& state) const
{
    bool const isOpen = GetValue() == kButtonOn;
    state.Set(accessibility::kAccStateExpanded, isOpen);
    state.Set(accessibility::kAccStateCollapsed, !isOpen);
    return UI_InteractiveControlView::Acc_GetState(state);
}

} // namespace zylui::controls
