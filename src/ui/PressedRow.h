#pragma once

#include "RowInUse.h"
#include "zylui/ui/MouseEvent.h"

namespace zylui::controls {

class UI_Button;

} // namespace zylui::controls

namespace zylui::ui {

// The row of a list or tree that people press. Its owner may make all rows anew by a timer, or when
// he hears of the press, such as where typing ends by that. Then the press goes after its row,
// wherever this lies now, with what belongs to it: a check box or another button that people hold
// there, what they do until they let go, and the second press of a double click.
//
// All points are those of the view that gets the events.
class PressedRow {
public:
    static PressedRow& Get(); // as long as the process lasts

    // The next event is a press there, and others hear first that it has activated the window.
    void Expect(UI_Node& window);
    // Before the press is offered to anybody. False when the row goes by that.
    bool Press(UI_Node& view, PointT<float>& point);
    // Since then. What lay in it may still be there until the next paint.
    bool IsElsewhere() const;
    // A native view in the row had the press. When it has gone, what lies there now gets it.
    void PressAgain(UI_Node& view, OS_Event const& press);
    // False when the row has gone, or none was pressed
    bool GoAfter(UI_Node& view, PointT<float>& point, bool bringsIntoView = true);

    bool Follow(UI_Node& view, MouseEvent& event); // true when that lets go of a button made anew
    PointT<float> GetWay(UI_Node const& node) const; // that the row has gone since then, there

    RowInUse const& GetRow() const { return mRow; }
    bool IsOnControl() const { return mIsOnControl; } // such as a check box in it
    // Where a button that has gone may be again, if people were holding it in a row; else null
    UI_Node* GetRows(UI_Node const* gone) const;

private:
    void Know(UI_Node& view, PointT<float> const& point);
    bool IsRowAt(UI_Node& view, PointT<float> const& point) const; // and people see it
    void LetGo(UI_Node& view, controls::UI_Button& gone, MouseEvent const& release);

    RowInUse& mRow = RowInUse::Get(RowInUse::kPressed);
    bool mIsOnControl = false;
    bool mIsExpected = false; // and its row is known
    WeakNode<UI_Node> mView; // which got the press
    PointT<float> mPoint; // of that
    PointT<float> mWay; // that the row has gone since then
};

} // namespace zylui::ui
