#pragma once

#include "zylui/lists/UI_MultiColumnTreeHeaderRow.h"
#include "zylui/ui/InputCapture.h"

namespace zylui::controls {

// A press on a title: a click sorts, a drag moves the column when it ends.
class ColumnCapture : public ui::InputCapture {
public:
    ColumnCapture(
        UI_MultiColumnTreeHeaderRow* header, ui::MouseEvent const& press, ULong32 columnID);

    // PointerCapture
    void End() override;
    bool DoCursor(PointT<float> const& point, Flags<unsigned char> modifiers) override;

    // InputCapture
    bool DoMouseEvent(ui::MouseEvent const& event) override;

private:
    void Drag(float x);
    void Click(PointT<float> const& point);
    void Drop(float x);

    UI_MultiColumnTreeHeaderRow* mHeader; // the capture's node
    ULong32 mColumnID;
    bool mDragging = false;
};

// A press on the line behind a title, which resizes the column. Cancelling gives all widths back.
class ColumnSeparatorCapture : public ui::InputCapture {
public:
    ColumnSeparatorCapture(
        UI_MultiColumnTreeHeaderRow* header, ui::MouseEvent const& press, ULong32 columnID);

    // PointerCapture
    void End() override;
    bool DoCursor(PointT<float> const& point, Flags<unsigned char> modifiers) override;

    // InputCapture
    bool DoMouseEvent(ui::MouseEvent const& event) override;

private:
    UI_MultiColumnTreeHeaderRow* mHeader; // the capture's node
    ULong32 mColumnID;
    std::map<ULong32, float> mStartWidths; // of all, by column ID: others may have made room
};

} // namespace zylui::controls
