#include "PressedRow.h"

#include "AnsweringPeople.h"
#include "CaptureKeeper.h"
#include "FocusKeeper.h"
#include "GetNativeWindow.h"
#include "Routing.h"
#include "TypingKeeper.h"
#include "zylcore/threads/Threads.h"
#include "zylui/controls/OS_EditText.h"
#include "zylui/controls/UI_Button.h"
#include "zylui/ui/InputCapture.h"
#include "zylui/ui/OS_Input.h"
#include "zylui/ui/RowsView.h"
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

// The part of the same kind that lies at that place, also beside its text
boost::intrusive_ptr<UI_Node> FindPart(
    UI_Node& around, PointT<float> const& onScreen, std::type_info const& kind)
{
    for (std::size_t i = around.ChildSize(); i-- > 0;) {
        auto const child = around.ChildGet(i);
        if (!child->UI_IsShown()
            || !child->UI_GetLocalRectF(false).Contains(child->UI_GlobalToLocalF(onScreen)))
            continue;
        if (typeid(*child) == kind)
            return child;
        if (auto const part = FindPart(*child, onScreen, kind))
            return part;
    }
    return nullptr;
}

// Where people press a row, and null elsewhere. A list may lie in a row of a tree, and owners who
// are asked what a row says may take all away.
boost::intrusive_ptr<UI_Node> KnowRows(
    boost::intrusive_ptr<UI_Node> node, PointT<float> const& onScreen)
{
    boost::intrusive_ptr<UI_Node> innermost;
    for (; node; node = HoldIfCounted(node->UI_GetParentNode())) {
        auto* const rows = dynamic_cast<RowsView*>(node.get());
        if (rows && rows->KnowPressedRow(node->UI_GlobalToLocalF(onScreen)) && !innermost)
            innermost = node;
    }
    return innermost;
}

} // namespace

PressedRow& PressedRow::Get()
{
    static auto& row = *new PressedRow;
    return row;
}

// What people typed elsewhere is a result before they choose a row. A text field in one takes the
// keys, and the result is told by that.
bool PressedRow::Press(UI_Node& view, PointT<float>& point)
{
    auto const rows = KnowRows(FindLeaf(view, point), view.UI_LocalToGlobalF(point));
    bool const isChosen = rows && !view.UI_IsChildOf(*rows);
    mRows = rows.get();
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
    auto const rows = HoldIfCounted(mRows.Get());
    auto const way = FollowRow(rows); // paints a tree without what has gone
    if (!way || IsInATree(view))
        return;
    PointT<float> const onScreen = PointT<float>(GetGlobalMousePosition()) + *way;
    HWND const window = GetNativeWindow(*FindLeaf(*rows, rows->UI_GlobalToLocalF(onScreen)));
    auto const point = utility::GlobalToLocal(window, PointToWholePixels(onScreen));
    SendMessageW(window, press.GetMsg(), press.GetWParam(), MAKELPARAM(point.x, point.y));
}

bool PressedRow::HasGone() const
{
    UI_Node const* const rows = mRows.Get();
    UI_Node const* const view = mView.Get();
    return rows && view && !view->UI_IsChildOf(*rows)
        && dynamic_cast<RowsView const&>(*rows).HasPressedRowGone();
}

bool PressedRow::GoAfter(UI_Node& view, PointT<float>& point)
{
    auto const onScreen = FollowRow(HoldIfCounted(mRows.Get()));
    if (!onScreen)
        return false;
    PointT<float> const way =
        view.UI_GlobalToLocalF(*onScreen) - view.UI_GlobalToLocalF(PointT<float>());
    mWay += way;
    mPoint += way;
    point += way;
    return true;
}

std::optional<PointT<float>> PressedRow::FollowRow(
    boost::intrusive_ptr<UI_Node> const& rows, bool bringsIntoView)
{
    auto const way = rows && IsInATree(*rows)
        ? dynamic_cast<RowsView&>(*rows).FollowPressedRow(bringsIntoView)
        : std::nullopt;
    if (!way)
        return std::nullopt;
    return rows->UI_LocalToGlobalF(*way) - rows->UI_LocalToGlobalF(PointT<float>());
}

void PressedRow::KnowKeys(UI_Node& leaf, FocusChangeReason reason)
{
    if (reason == kFocusFromChild
        && Concerns(mKeys.control.Get(), &leaf, /*includeDescendants=*/true))
        return; // it only stands in for that
    mKeys = {};
    UI_Node& control = GetWholeControl(leaf);
    if (!dynamic_cast<controls::UI_ControlView*>(&control))
        return; // a list looks after the keys of a row itself
    auto const keepAlive = HoldIfCounted(&control);
    PointT<float> const onScreen =
        control.UI_LocalToGlobalF(control.UI_GetLocalRectF(false).GetCenter());
    boost::intrusive_ptr<UI_Node> rows;
    if (!IsAnsweringPointer())
        rows = KnowRows(HoldIfCounted(control.UI_GetParentNode()), onScreen);
    else if (mRows && control.UI_IsChildOf(*mRows.Get()))
        rows = mRows.Get(); // where people press, and the row is known
    bool const isTyping =
        FindParentNodeOfType<controls::OS_EditText>(&leaf, /*allowNull=*/true) != nullptr;
    mKeys = {rows.get(), &control, &typeid(control), onScreen, isTyping};
}

void PressedRow::EndKeys(UI_Node const& part)
{
    UI_Node const* const control = mKeys.control.Get();
    if (control && Concerns(&part, control, /*includeDescendants=*/true))
        mKeys.haveEnded = true;
}

// Once, or an owner who hears of it and makes all anew would go round in circles. The next key
// looks for them again.
void PressedRow::RecallKeysLater()
{
    if (mKeys.rows && !mKeys.areBack)
        zylcore::threads::AsyncCallFromMainThread([this] { RecallKeys(/*bringsIntoView=*/false); });
}

void PressedRow::RecallKeys(bool bringsIntoView)
{
    auto const* const held = CaptureKeeper::Get().Find<InputCapture>(CaptureKeeper::kMouse);
    auto const rows = HoldIfCounted(mKeys.rows.Get());
    if (!rows || (held && !held->IsMouseWheelCapture()) || !MayHaveFocus(*rows)
        || GetOutermostWindow(GetRootWindow(*rows)) != GetActiveWindow()
        || !dynamic_cast<RowsView&>(*rows).HasPressedRowGone())
        return;
    rows->UI_UpdateNow(Flags<ULong32>(UI_Node::kUpdateWindowNow)); // what lay in it goes, too
    auto const way = FollowRow(rows, bringsIntoView);
    if (!way && !mKeys.haveEnded)
        return;
    // Who typed may have given the row another name.
    auto const node = FindPart(*rows, mKeys.onScreen + way.value_or(PointT<float>()), *mKeys.kind);
    if (!node)
        return;
    if (mKeys.haveEnded) {
        FocusKeeper::Get().SetGap(nullptr, 0); // Tab goes on from there
        FocusKeeper::Get().SetPrevious(node.get());
    } else {
        node->UI_GainKeyboardFocus(mKeys.isTyping ? kFocusAdvance : kFocusMouse);
        mKeys.areBack = true;
    }
}

UI_Node* PressedRow::GetRows(UI_Node const* gone) const
{
    return dynamic_cast<UI_Button const*>(gone) ? mRows.Get() : nullptr;
}

bool PressedRow::Follow(UI_Node& view, MouseEvent& event)
{
    bool const isPress = event.IsAction(PointerEvent::kActionDown);
    bool const isRelease = event.IsAction(PointerEvent::kActionUp);
    if (isPress && event.GetClickCount() < 2)
        mWay = {};
    if (&view == mView.Get()
        && (isPress || isRelease
            || (event.IsAction(PointerEvent::kActionMove) && event.GetButton() != 0)))
        event.SetPosition(event.GetPosition() + mWay);

    if (!isRelease || !event.IsButton(kLeftButton))
        return false;
    auto const* const capture =
        CaptureKeeper::Get().FindActive<InputCapture>(CaptureKeeper::kMouse);
    auto const held = HoldIfCounted(capture ? capture->GetNode().get() : nullptr);
    bool const isMadeAnew = GetRows(held.get()) && !IsInATree(*held);
    if (isMadeAnew)
        LetGo(view, static_cast<UI_Button&>(*held), event);
    return isMadeAnew;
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
