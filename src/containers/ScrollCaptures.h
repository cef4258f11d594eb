#pragma once

#include "zylui/containers/UI_ScrollView.h"
#include "zylui/controls/ChangeCapture.h"

namespace zylui::controls {

// Drags the content of a scroll view.
class PanScrollCapture : public ChangeCapture {
public:
    PanScrollCapture(UI_ScrollView* view, ui::MouseEvent const& press);

    // PointerCapture
    void Begin() override;
    void End() override;
    bool DoCursor(PointT<float> const& position, Flags<unsigned char> modifiers) override;

    // InputCapture
    bool DoMouseEvent(ui::MouseEvent const& event) override;

private:
    // ChangeCapture
    void RestoreValue_() override;

    UI_ScrollView& mView; // the capture's node
    std::pair<float, float> mStartX;
    std::pair<float, float> mStartY;
};

// Turns of the wheel with less than half a second between them, the first one included, and with
// the same keys held: with others they may zoom the content, say.
class WheelScrollCapture : public ui::InputCapture {
public:
    WheelScrollCapture(UI_ScrollView* view, ui::MouseEvent const& wheel);

    bool Turn(ui::MouseEvent const& event); // also beside the view, when a host hands it on

    // PointerCapture
    void Begin() override;
    void End() override;
    bool DoTimerNotify(Long32 timerID) override;

    // InputCapture
    bool DoMouseEvent(ui::MouseEvent const& event) override;

private:
    UI_ScrollView& mView; // the capture's node
    Long32 mTimerID = 0; // while it goes on
    bool mScrolled = false;
    ui::MouseEvent mLastScroll; // at the mouse's present place
};

} // namespace zylui::controls
