#pragma once

#include "zylui/lists/UI_MultiColumnTreeInnerView.h"
#include "zylui/ui/InputCapture.h"

namespace zylui::controls {

// Draws a frame from a press on empty space to the mouse, and scrolls after it. What the frame
// touches is selected. Cancelling gives the selection before the press back.
class MarqueeSelectCapture : public ui::InputCapture {
public:
    MarqueeSelectCapture(UI_MultiColumnTreeInnerView* view, ui::MouseEvent const& press,
        TreeRowList const& selectedBefore);

    // PointerCapture
    void End() override;
    bool DoCursor(PointT<float> const& point, Flags<unsigned char> modifiers) override;

    // InputCapture
    bool DoMouseEvent(ui::MouseEvent const& event) override;

private:
    UI_MultiColumnTreeInnerView* mView; // the capture's node
    TreeRowList mSelectedBefore;

    // After a way back to the press, the next move does not go off again.
    bool mVerticalScrollHold = false;
    bool mHorizontalScrollHold = false;
};

// A press on a row until it ends as a click, or goes on as a drag of the selected rows.
class RowDragCapture : public ui::InputCapture {
public:
    RowDragCapture(UI_MultiColumnTreeInnerView* view, ui::MouseEvent const& press,
        PointT<float> const& start); // in the view, whatever has scrolled since

    // PointerCapture
    void End() override;
    bool DoCursor(PointT<float> const& point, Flags<unsigned char> modifiers) override;

    // InputCapture
    bool DoMouseEvent(ui::MouseEvent const& event) override;

private:
    UI_MultiColumnTreeInnerView* mView; // the capture's node
    PointT<float> mStart;
    bool mDragStarted = false;
};

} // namespace zylui::controls
