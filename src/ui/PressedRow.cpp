#include "PressedRow.h"

#include "CaptureKeeper.h"
#include "Routing.h"
#include "TypingKeeper.h"
#include "zylui/controls/UI_Button.h"
#include "zylui/ui/InputCapture.h"
#include "zylui/ui/RowsView.h"

#include <typeinfo>

namespace zylui::ui {

using controls::UI_Button;
using zylcore::utility::HoldIfCounted;

namespace {

UI_Node* FindLeaf(UI_Node& view, PointT<float> point)
{
    auto const [isHit, leaf] =
        view.GetChildHit(/*recursive=*/true, /*skipNativeChildren=*/false, &point);
    return isHit ? leaf->get() : nullptr;
}

// Where people press a row, and null elsewhere. A list may lie in a row of a tree, and owners who
// are asked what a row says may take all away.
boost::intrusive_ptr<UI_Node> KnowRows(UI_Node& view, PointT<float> const& point)
{
    boost::intrusive_ptr<UI_Node> innermost;
    PointT<float> const onScreen = view.UI_LocalToGlobalF(point);
    for (auto node = HoldIfCounted(FindLeaf(view, point)); node;
         node = HoldIfCounted(node->UI_GetParentNode())) {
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

// What people typed elsewhere is a result before they choose a row.
bool PressedRow::Press(UI_Node& view, PointT<float>& point)
{
    auto const rows = KnowRows(view, point);
    mRows = rows.get();
    mPoint = point;
    mView = &view;
    TypingKeeper::Get().TellBefore(rows ? *rows : *view.UI_GetRootNode());
    if (!rows)
        return true;
    if (GoAfter(view, point))
        return true;
    rows->UI_GainKeyboardFocus(kFocusMouse);
    return false;
}

bool PressedRow::GoAfter(UI_Node& view, PointT<float>& point)
{
    auto const rows = HoldIfCounted(mRows.Get());
    auto const way = rows ? dynamic_cast<RowsView&>(*rows).FollowPressedRow() : std::nullopt;
    if (way && *way != PointT<float>()) {
        PointT<float> const inRows = rows->UI_GlobalToLocalF(view.UI_LocalToGlobalF(point));
        PointT<float> const now = view.UI_GlobalToLocalF(rows->UI_LocalToGlobalF(inRows + *way));
        mWay += now - point;
        mPoint += now - point;
        point = now;
    }
    return way.has_value();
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
    auto const button = HoldIfCounted(dynamic_cast<UI_Button*>(FindLeaf(view, mPoint)));
    if (button && button == FindLeaf(view, point) && typeid(*button) == typeid(gone))
        button->PerformAction(!button->GetDownState(), release.GetModKey(), /*interactive=*/true);
}

} // namespace zylui::ui
