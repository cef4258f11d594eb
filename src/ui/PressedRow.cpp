#include "PressedRow.h"

#include "CaptureKeeper.h"
#include "GetNativeWindow.h"
#include "Presses.h"
#include "Routing.h"
#include "TypingKeeper.h"
#include "zylui/controls/OS_EditText.h"
#include "zylui/controls/UI_Button.h"
#include "zylui/ui/InputCapture.h"
#include "zylui/ui/OS_Input.h"
#include "zylui/utility/WinConversions.h"

namespace zylui::ui {

using controls::UI_Button;
using zylcore::utility::HoldIfCounted;

namespace {

boost::intrusive_ptr<UI_Node> FindLeaf(UI_Node& view, PointT<float> point)
{
    auto const [isHit, leaf] =
        view.GetChildHit(/*recursive=*/true, /*skipNativeChildren=*/false, &point);
    return isHit ? *leaf : HoldIfCounted(&view);
}

} // namespace

PressedRow& PressedRow::Get()
{
    static auto& row = *new PressedRow;
    return row;
}

void PressedRow::Know(UI_Node& view, PointT<float> const& point)
{
    auto part = FindLeaf(view, point);
    mRow = RowInUse(part, view.UI_LocalToGlobalF(point));
    while (part && !dynamic_cast<controls::UI_InteractiveControlView*>(part.get()))
        part = HoldIfCounted(part->UI_GetParentNode());
    mIsOnControl = part && mRow.Has(*part);
}

void PressedRow::Expect(UI_Node& window)
{
    Know(window, window.UI_GlobalToLocalF(PointT<float>(GetGlobalMousePosition())));
    mIsExpected = true;
}

// What people typed elsewhere is a result before they choose a row. A text field in one takes the
// keys, and the result is told by that.
bool PressedRow::Press(UI_Node& view, PointT<float>& point)
{
    if (!std::exchange(mIsExpected, false))
        Know(view, point);
    auto const rows = HoldIfCounted(mRow.GetRows());
    bool const isChosen = rows && !view.UI_IsChildOf(*rows);
    mPoint = point;
    mView = &view;
    TypingKeeper::Get().TellBefore(isChosen ? *rows : *view.UI_GetRootNode());
    if (!isChosen || GoAfter(view, point))
        return true;
    rows->UI_GainKeyboardFocus(kFocusMouse);
    return false;
}

void PressedRow::PressAgain(UI_Node& view, OS_Event const& press)
{
    auto const rows = HoldIfCounted(mRow.GetRows());
    auto const way = mRow.Follow(/*bringsIntoView=*/true); // paints a tree without what has gone
    if (!way || IsInATree(view))
        return;
    PointT<float> const onScreen = PointT<float>(GetGlobalMousePosition()) + *way;
    HWND const window = GetNativeWindow(*FindLeaf(*rows, rows->UI_GlobalToLocalF(onScreen)));
    auto const point = utility::GlobalToLocal(window, PointToWholePixels(onScreen));
    SendMessageW(window, press.GetMsg(), press.GetWParam(), MAKELPARAM(point.x, point.y));
}

bool PressedRow::IsElsewhere() const
{
    UI_Node const* const rows = mRow.GetRows();
    UI_Node const* const view = mView.Get();
    return rows && view && !view->UI_IsChildOf(*rows) && mRow.IsElsewhere();
}

bool PressedRow::GoAfter(UI_Node& view, PointT<float>& point, bool bringsIntoView)
{
    auto const onScreen = mRow.Follow(bringsIntoView);
    if (!onScreen)
        return false;
    PointT<float> const way =
        view.UI_GlobalToLocalF(*onScreen) - view.UI_GlobalToLocalF(PointT<float>());
    mWay += way;
    mPoint += way;
    point += way;
    return true;
}

PointT<float> PressedRow::GetWay(UI_Node const& node) const
{
    return ConvertPoint(mWay, *mView.Get(), node) - ConvertPoint({}, *mView.Get(), node);
}

UI_Node* PressedRow::GetRows(UI_Node const* gone) const
{
    return dynamic_cast<UI_Button const*>(gone) ? mRow.GetRows() : nullptr;
}

bool PressedRow::Follow(UI_Node& view, MouseEvent& event)
{
    bool const isPress = event.IsAction(PointerEvent::kActionDown);
    bool const isRelease = event.IsAction(PointerEvent::kActionUp);
    bool const isDrag = event.IsAction(PointerEvent::kActionMove) && event.GetButton() != 0;
    mIsExpected = mIsExpected && isPress; // else whoever heard of it has used it up
    if (isPress && event.GetClickCount() < 2)
        mWay = {};
    if (&view != mView.Get() || !(isPress || isRelease || isDrag))
        return false;

    auto const* const capture =
        CaptureKeeper::Get().FindActive<InputCapture>(CaptureKeeper::kMouse);
    auto const held = HoldIfCounted(capture ? capture->GetNode().get() : nullptr);
    bool const isMadeAnew = GetRows(held.get()) && !IsInATree(*held);
    if (isMadeAnew && isRelease && event.IsButton(kLeftButton)) {
        event.SetPosition(event.GetPosition() + mWay);
        LetGo(view, static_cast<UI_Button&>(*held), event);
        return true;
    }
    // What people hold in the row stays under their hand, and so does the row while that rests.
    PointT<float> point = event.GetPosition() + mWay;
    bool const rests = isRelease && !IsDrag(point - mPoint);
    if (rests || (!isPress && held && mRow.Has(*held)))
        GoAfter(view, point, /*bringsIntoView=*/false);
    if (!held && !isDrag && !IsRowAt(view, point)) {
        mWay = {};
        return false;
    }
    event.SetPosition(point);
    return false;
}

// Where a row has left the view, other controls lie.
bool PressedRow::IsRowAt(UI_Node& view, PointT<float> const& point) const
{
    PointT<float> const onScreen = view.UI_LocalToGlobalF(point);
    return mWay == PointT<float>()
        || RowInUse(FindLeaf(view, point), onScreen).GetRows() == mRow.GetRows();
}

void PressedRow::LetGo(UI_Node& view, UI_Button& gone, MouseEvent const& release)
{
    CaptureKeeper& captures = CaptureKeeper::Get();
    captures.End(captures.Find<InputCapture>(CaptureKeeper::kMouse), /*cancel=*/true);
    PointT<float> point = release.GetPosition();
    bool const isThere = GoAfter(view, point);
    mWay = {}; // people see now where it is
    if (!isThere)
        return;
    auto const button = HoldIfCounted(dynamic_cast<UI_Button*>(FindLeaf(view, mPoint).get()));
    if (button && button == FindLeaf(view, point) && typeid(*button) == typeid(gone))
        button->PerformAction(!button->GetDownState(), release.GetModKey(), /*interactive=*/true);
}

} // namespace zylui::ui
