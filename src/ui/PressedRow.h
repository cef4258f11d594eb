#pragma once

#include "zylui/ui/MouseEvent.h"
#include "zylui/ui/WeakNode.h"

namespace zylui::ui {

// Who hears that people press a row may make all rows anew, such as where typing ends by the press.
// Then that goes after its row, wherever this lies now, and so does what belongs to the press: what
// people do until they let go, and the second press of a double click.
//
// All points are those of the view that gets the events.
class PressedRow {
public:
    static PressedRow& Get(); // as long as the process lasts

    void Follow(MouseEvent& event);
    bool Press(UI_Node& view, PointT<float>& point); // false when the row goes by that
    bool GoAfter(
        UI_Node& view, PointT<float>& point); // false when it has gone, or none was pressed

private:
    WeakNode<UI_Node> mRows; // in which it lies
    PointT<float> mWay; // that it has gone meanwhile
};

} // namespace zylui::ui
