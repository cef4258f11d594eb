#include "zylui/specials/UI_PickWhipButton.h"

#include "controls/SuppliedPicture.h"
#include "ui/Cursor.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylcore/objects/ScAtEnd.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/themes/Theme.h"
#include "zylui/ui/OS_SendDataBase.h"

namespace zylui::controls {

using namespace datatransfer;
using ui::UI_NodeManager;

UI_PickWhipButton::UI_PickWhipButton()
    : mTimerID(UI_NodeManager::Get()->GetUniqueTimerID())
{
    SetImageSupplyFunction(Callback([this](UI_PictureSupplyMessage* message) {
        message->SetImage(GetIcon(*this, GetMeasuringSupplier_(), "SP_Pickwhip_Xs_N"));
    }));
}

// The drag

bool UI_PickWhipButton::UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event)
{
    constexpr float kSecondsPerLine = 0.03f;
    constexpr Long32 kAllowedEffects = kDropEffectCopy | kDropEffectMove | kDropEffectLink;

    bool const isPress =
        event.IsAction(ui::PointerEvent::kActionDown) && event.IsButton(ui::kLeftButton);
    if (!isPress || target != this || IsDisabled())
        return false;

    UI_Button::UI_DoMouseEvent(target, event);
    if (IsDisabled() || !IsInWindow_())
        return true;
    ui::DisplayCursor(ui::kArrowCursor);
    mCurrentStart = UI_LocalToGlobalF(UI_GetLocalRectF(false).GetCenter());

    Long32 effect = kDropEffectNone;
    zylcore::utility::ScAtEnd const finished([&] {
        zylcore::config::ErrorManager::Get().Run([&] { FinishMouseEvent(effect, event); });
    });
    UI_InstallTimer(kSecondsPerLine, mTimerID);
    auto const sendData = NewClipboardSendData();
    mPutSendDataCallbacks.Call(boost::intrusive_ptr<UI_PickWhipButton>(this), sendData.get());
    SetActive(this);
    BeginFeedback();
    mFeedbackOn = true;
    sendData->DoDragAndDrop(kAllowedEffects, &effect);
    return true;
}

bool UI_PickWhipButton::UI_DoTimerNotify(Long32 id)
{
    if (id != mTimerID)
        return UI_PictureButton::UI_DoTimerNotify(id);
    ContinueFeedback();
    return true;
}

void UI_PickWhipButton::FinishMouseEvent(Long32 dropEffect, ui::MouseEvent const& event)
{
    UI_RemoveTimer(mTimerID);
    SuspendFeedback();
    if (dropEffect == kDropEffectNone)
        WhipBackAnimation(/*slow=*/event.GetModKey().IsSet(ui::kModKeyShift));
    SetActive(nullptr);
    EndFeedback();
    ui::DisplayCursor(ui::kArrowCursor);
}

} // namespace zylui::controls
