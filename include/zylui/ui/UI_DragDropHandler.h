#pragma once

#include "zylui/Export.h"
#include "zylui/Types.h"
#include "zylui/ui/DataTypes.h"

namespace zylui::datatransfer {
class OS_ReceiveData;
}

namespace zylui::ui {

// Takes what is dragged over it. The point is in the handler's own coordinates; the effect that it
// would have (datatransfer::DropEffect) is handed back with a true answer.
class ZYLUI_API UI_DragDropHandler {
public:
    virtual bool UI_WantsDragDropEvents() const { return false; }
    virtual bool UI_HandleDragEnter(PointT<float>, datatransfer::OS_ReceiveData&, Long32& effect)
    {
        return Refuse_(effect);
    }
    virtual bool UI_HandleDragOver(PointT<float>, datatransfer::OS_ReceiveData&, Long32& effect)
    {
        return Refuse_(effect);
    }
    virtual void UI_HandleDragLeave(datatransfer::OS_ReceiveData&) { }
    virtual bool UI_HandleDrop(PointT<float>, datatransfer::OS_ReceiveData&, Long32& effect)
    {
        return Refuse_(effect);
    }

protected:
    ~UI_DragDropHandler() = default;

private:
    static bool Refuse_(Long32& effect)
    {
        effect = datatransfer::kDropEffectNone;
        return false;
    }
};

} // namespace zylui::ui
