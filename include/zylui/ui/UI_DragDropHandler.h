#pragma once

#include "zylui/Export.h"
#include "zylui/Types.h"

namespace zylui::datatransfer {
class OS_ReceiveData;
}

namespace zylui::ui {

// Takes what is dragged over it. The point is in the handler's own coordinates; the effect that it
// would have (datatransfer::DropEffect) is handed back with a true answer.
class ZYLUI_API UI_DragDropHandler {
public:
    virtual bool UI_WantsDragDropEvents() const { return false; }
    virtual bool UI_HandleDragEnter(
        PointT<float> point, datatransfer::OS_ReceiveData& data, Long32& effect);
    virtual bool UI_HandleDragOver(
        PointT<float> point, datatransfer::OS_ReceiveData& data, Long32& effect);
    virtual void UI_HandleDragLeave(datatransfer::OS_ReceiveData& data);
    virtual bool UI_HandleDrop(
        PointT<float> point, datatransfer::OS_ReceiveData& data, Long32& effect);

protected:
    ~UI_DragDropHandler() = default;
};

} // namespace zylui::ui
