#include "zylui/controls/UI_Button.h"

namespace zylui::controls {

using datatransfer::OS_ReceiveData;

bool UI_Button::UI_WantsDragDropEvents() const
{
    return mWantsDragDropEvents && HasDragSupport_();
}

bool UI_Button::UI_HandleDragEnter(PointT<float> point, OS_ReceiveData& data, Long32& effect)
{
    bool const accepted = CallDragSupport_(kDropEnter, data, &effect)
        || UI_DragDropHandler::UI_HandleDragEnter(point, data, effect);
    if (accepted) {
        mDownBeforeDrag = GetDownState();
        SetDownState(true);
    }
    return accepted;
}

bool UI_Button::UI_HandleDragOver(PointT<float> point, OS_ReceiveData& data, Long32& effect)
{
    return CallDragSupport_(kDropOver, data, &effect)
        || UI_DragDropHandler::UI_HandleDragOver(point, data, effect);
}

void UI_Button::UI_HandleDragLeave(OS_ReceiveData& data)
{
    RestoreDownStateAfterDrag_();
    CallDragSupport_(kDropLeave, data, nullptr);
}

bool UI_Button::UI_HandleDrop(PointT<float> point, OS_ReceiveData& data, Long32& effect)
{
    RestoreDownStateAfterDrag_();
    return CallDragSupport_(kDropDrop, data, &effect)
        || UI_DragDropHandler::UI_HandleDrop(point, data, effect);
}

bool UI_Button::CallDragSupport_(DropAction action, OS_ReceiveData& data, Long32* effect) const
{
    DropSupportData support{&data, effect};
    return CallFunction(mDragSupport, action, &support);
}

void UI_Button::RestoreDownStateAfterDrag_()
{
    if (auto const down = std::exchange(mDownBeforeDrag, std::nullopt))
        SetDownState(*down);
}

} // namespace zylui::controls
