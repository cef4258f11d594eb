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

    virtual boost::intrusive_ptr<UI_MultiColumnTreeHeaderRow> GetCapturedHeaderRow() const;

private:
    void Drag(UI_MultiColumnTreeHeaderRow& header, float x);
    void Click(UI_MultiColumnTreeHeaderRow& header, PointT<float> const& point);
    void Drop(UI_MultiColumnTreeHeaderRow& header, float x);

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

    virtual boost::intrusive_ptr<UI_MultiColumnTreeHeaderRow> GetCapturedHeaderRow() const;

private:
    ULong32 mColumnID;
    float mStartWidth;
    std::map<ULong32, float> mAllStartWidths; // by column ID: others may have made room
};

} // namespace zylui::controls
