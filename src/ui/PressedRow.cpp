#include "PressedRow.h"

#include "TypingKeeper.h"
#include "zylui/ui/RowsView.h"

namespace zylui::ui {

using zylcore::utility::HoldIfCounted;

namespace {

UI_Node* FindRows(UI_Node& view, PointT<float> point)
{
    auto const [isHit, leaf] =
        view.GetChildHit(/*recursive=*/true, /*skipNativeChildren=*/false, &point);
    UI_Node* node = isHit ? leaf->get() : nullptr;
    while (node && !dynamic_cast<RowsView*>(node))
        node = node == &view ? nullptr : node->UI_GetParentNode();
    return node;
}

} // namespace

PressedRow& PressedRow::Get()
{
    static auto& row = *new PressedRow;
    return row;
}

void PressedRow::Follow(MouseEvent& event)
{
    bool const isPress = event.IsAction(PointerEvent::kActionDown);
    if (isPress && event.GetClickCount() < 2)
        mWay = {};
    else if (isPress || event.IsAction(PointerEvent::kActionUp)
        || (event.IsAction(PointerEvent::kActionMove) && event.GetButton() != 0))
        event.SetPosition(event.GetPosition() + mWay);
}

// What people typed elsewhere is a result before they choose a row.
bool PressedRow::Press(UI_Node& view, PointT<float>& point)
{
    auto const rows = HoldIfCounted(FindRows(view, point));
    mRows = rows.get();
    if (!rows
        || !dynamic_cast<RowsView&>(*rows).KnowPressedRow(
            rows->UI_GlobalToLocalF(view.UI_LocalToGlobalF(point))))
        return true;
    TypingKeeper::Get().TellBefore(*rows);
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
        point = now;
    }
    return way.has_value();
}

} // namespace zylui::ui
