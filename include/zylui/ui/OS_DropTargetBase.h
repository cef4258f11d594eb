#pragma once

#include "zylui/ui/UI_Node.h"

namespace zylui::datatransfer {

// Finds the node of a window that wants what is dragged over it, and tells it of the drag's way.
// Points come in screen coordinates and leave in those of the handler.
class ZYLUI_API OS_DropTargetBase {
public:
    virtual ~OS_DropTargetBase() = default;

    virtual void RevokeFromWindow() = 0;

    // Gets the drag where no node wants it, in screen coordinates.
    void SetFallbackHandler(boost::shared_ptr<ui::UI_DragDropHandler> const& handler);

protected:
    bool BaseDragEnter(
        OS_ReceiveData& data, PointT<float>& point, ui::UI_Node* root, Long32& effect);
    bool BaseDragOver(
        OS_ReceiveData& data, PointT<float>& point, ui::UI_Node* root, Long32& effect);
    void BaseDragLeave(OS_ReceiveData& data);
    bool BaseDrop(OS_ReceiveData& data, PointT<float>& point, ui::UI_Node* root, Long32& effect);

private:
    using Handler_ = boost::shared_ptr<ui::UI_DragDropHandler>;

    ui::UI_DragDropHandler* FindDragDropHandler(PointT<float>& point, ui::UI_Node* root) const;
    Handler_ Hold_(ui::UI_DragDropHandler* found) const;

    Handler_ mHandler; // that the drag is over; keeps a node alive
    Handler_ mFallbackHandler;
};

} // namespace zylui::datatransfer
