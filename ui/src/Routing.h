#pragma once

#include "zylui/ui/UI_Node.h"

// What pointer, cursor and keyboard routing have in common.
namespace zylui::ui {

// Calls the functions until one sets stop, and answers what that one answered.
template <class Functions, class Event>
bool CallEventFunctions(Functions const& functions, UI_Node* node, Event const& event, bool& stop)
{
    bool answer = false;
    functions.VisitUntil([&](auto const& function) {
        bool const result = function(node, event, stop);
        answer = stop && result;
        return stop;
    });
    return answer;
}

// A node that is scaled to nothing has all points at its origin.
inline PointT<float> ConvertPoint(PointT<float> point, UI_Node const& from, UI_Node const& to)
{
    if (&from == &to)
        return point;
    UI_Node::UI_GetSelfToRootMatrix(from).Transform(point);
    ScaleMatrixT<float> matrix = UI_Node::UI_GetSelfToRootMatrix(to);
    matrix.Invert(false);
    matrix.Transform(point);
    return point;
}

// False for a node that was taken out, or lies in one that was.
inline bool IsInATree(UI_Node& node)
{
    UI_Node const* const root = node.UI_GetRootNode();
    return root->UI_ReceivesEventsFromOS() || root->UI_GetParentContainer();
}

} // namespace zylui::ui
