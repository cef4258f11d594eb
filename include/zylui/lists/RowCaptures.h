#pragma once

#include "zylui/lists/UI_MultiColumnTreeRow.h"
#include "zylui/ui/InputCapture.h"

#include <memory>

namespace zylui::controls {

class UI_MultiColumnTreeInnerView;

// Draws a frame from the press to the mouse, and scrolls after it, also while it rests beyond the
// edge. What the frame touches is selected. Cancelling gives the selection before the press back.
class ZYLUI_API MarqueeSelectCapture : public ui::InputCapture {
public:
    MarqueeSelectCapture(UI_MultiColumnTreeInnerView* view, ui::MouseEvent const& press);
    ~MarqueeSelectCapture() override;

    // InputCapture
    void Begin() override;
    void End() override;
    bool DoKeyboardEvent(ui::KeyboardEvent const&) override { return false; }
    bool DoCursor(PointT<float> const& point, Flags<unsigned char> modifiers) override;
    bool DoMouseEvent(ui::MouseEvent const& event) override;
    bool DoTimerNotify(Long32 id) override;

    virtual boost::intrusive_ptr<UI_MultiColumnTreeInnerView> GetInnerView();

private:
    struct Places_;

    void Follow_(UI_MultiColumnTree& tree);

    std::unique_ptr<Places_> const mPlaces;
    Long32 mTimerID = 0;
};

// A press on a row until it ends as a click, or goes on as a drag of the selected rows
class ZYLUI_API RowDragCapture : public ui::InputCapture {
public:
    RowDragCapture(UI_MultiColumnTreeInnerView* view, ui::MouseEvent const& press);

    // InputCapture
    void End() override;
    bool DoKeyboardEvent(ui::KeyboardEvent const&) override { return false; }
    bool DoCursor(PointT<float> const& point, Flags<unsigned char> modifiers) override;
    bool DoMouseEvent(ui::MouseEvent const& event) override;

    virtual boost::intrusive_ptr<UI_MultiColumnTreeInnerView> GetInnerView();

private:
    PointT<float> mStart; // in the view, whatever scrolls since then
    bool mDragStarted = false;
};

} // namespace zylui::controls
