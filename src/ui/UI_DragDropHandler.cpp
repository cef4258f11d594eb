#include "zylui/ui/UI_DragDropHandler.h"

#include "zylui/ui/DataTypes.h"

namespace zylui::ui {

bool UI_DragDropHandler::UI_HandleDragEnter(
    PointT<float>, datatransfer::OS_ReceiveData&, Long32& effect)
{
    effect = datatransfer::kDropEffectNone;
    return false;
}

bool UI_DragDropHandler::UI_HandleDragOver(
    PointT<float>, datatransfer::OS_ReceiveData&, Long32& effect)
{
    effect = datatransfer::kDropEffectNone;
    return false;
}

void UI_DragDropHandler::UI_HandleDragLeave(datatransfer::OS_ReceiveData&) { }

bool UI_DragDropHandler::UI_HandleDrop(PointT<float>, datatransfer::OS_ReceiveData&, Long32& effect)
{
    effect = datatransfer::kDropEffectNone;
    return false;
}

} // namespace zylui::ui
