#include "zylui/automation/ParentToChildIdContainer.h"

#include "HoldNode.h"
#include "NumberedKeys.h"
#include "zylui/ui/OS_Dialog.h"

#include <algorithm>
#include <tuple>
#include <unordered_map>

namespace zylui::automateui {

using boost::intrusive_ptr;
using ui::OS_Window;
using ui::UI_Node;
using zylcore::proplist::PropList;

namespace {

constexpr int kMostSteps = 1000; // no tree is that deep

// From top to bottom, then from left to right
auto GetOrder(UI_Node const& node)
{
    RectT<float> const frame = node.UI_GetLocalRectF(true);
    return std::tuple(frame.Top(), frame.Left(), frame.Width(), frame.Height());
}

// Nodes that a way has reached, each with the number of steps on which only its ID was right
using Reached = std::unordered_map<UI_Node*, int>;

void Add(Reached& reached, UI_Node* node, int doubts)
{
    auto const [entry, isNew] = reached.emplace(node, doubts);
    if (!isNew)
        entry->second = std::min(entry->second, doubts);
}

void AddWindows(Reached& reached, UTF8String const& id, int doubts)
{
    std::vector<OS_Window*> windows;
    OS_Window::UI_FindAllWindowsMatchingID(id, windows);
    for (OS_Window* const window : windows)
        Add(reached, window, doubts);
}

void AddChildren(Reached& reached, UI_Node const& parent, int doubts, ChildIdentifier const& step,
    ParentToChildIdContainer::IndexEnforcement enforcement)
{
    UTF8String const id = step.GetID();
    std::vector<UI_Node*> twins;
    std::for_each(parent.ChildBegin(), parent.ChildEnd(), [&](auto const& child) {
        if (child->UI_GetNodeID() == id)
            twins.push_back(child.get());
    });
    if (step.GetIdIndex() == ChildIdentifier::kNoIdIndex
        || enforcement == ParentToChildIdContainer::kIgnoreIdIndex) {
        for (UI_Node* const twin : twins)
            Add(reached, twin, doubts);
        return;
    }

    // The index of a twin is the number of those before it, and one more.
    std::vector<std::pair<decltype(GetOrder(parent)), UI_Node*>> ordered;
    for (UI_Node* const twin : twins)
        ordered.emplace_back(GetOrder(*twin), twin);
    auto const isBefore = [](auto const& a, auto const& b) { return a.first < b.first; };
    std::sort(ordered.begin(), ordered.end(), isBefore);
    for (auto const& twin : ordered) {
        auto const first = std::lower_bound(ordered.begin(), ordered.end(), twin, isBefore);
        auto const index = twins.size() == 1 ? 0 : first - ordered.begin() + 1;
        if (index == step.GetIdIndex())
            Add(reached, twin.second, doubts);
        else if (enforcement == ParentToChildIdContainer::kPreferIdIndex)
            Add(reached, twin.second, doubts + 1);
    }
}

} // namespace

Long32 ChildIdentifier::DetermineIdIndexForNode(intrusive_ptr<UI_Node> node)
{
    ui::UI_Container const* const parent = node->UI_GetParentContainer();
    if (!parent)
        return 0;
    UTF8String const id = node->UI_GetNodeID();
    auto const order = GetOrder(*node);
    Long32 index = 1;
    bool hasTwin = false;
    std::for_each(parent->ChildBegin(), parent->ChildEnd(), [&](auto const& child) {
        if (child == node || child->UI_GetNodeID() != id)
            return;
        hasTwin = true;
        index += GetOrder(*child) < order;
    });
    return hasTwin ? index : 0;
}

void ParentToChildIdContainer::Initialize(
    intrusive_ptr<UI_Node> node, intrusive_ptr<UI_Node> stopNode)
{
    mIdentifiers.clear();
    for (UI_Node* current = node.get(); current && current != stopNode.get();) {
        UI_Node* above = current->UI_GetParentNode();
        auto type = ChildIdentifier::kChildOfPrevious;
        Long32 index = ChildIdentifier::kNoIdIndex;
        if (above) {
            index = ChildIdentifier::DetermineIdIndexForNode(current);
        } else {
            auto const* const dialog = dynamic_cast<ui::OS_Dialog const*>(current);
            above = dialog ? dialog->GetDialogParent() : nullptr;
            type = above ? ChildIdentifier::kDialogOfPrevious : ChildIdentifier::kTopLevelWindow;
        }
        mIdentifiers.emplace_front(type, current->UI_GetNodeID(), index);
        current = above;
    }
}

// Step by step, to each node once, whatever loops a script describes.
intrusive_ptr<UI_Node> ParentToChildIdContainer::GetNode(
    intrusive_ptr<UI_Node> startNode, IndexEnforcement enforcement) const
{
    Reached reached;
    auto step = mIdentifiers.begin();
    if (startNode)
        reached.emplace(startNode.get(), 0);
    else if (step != mIdentifiers.end())
        AddWindows(reached, step++->GetID(), 0);

    for (; step != mIdentifiers.end() && !reached.empty(); ++step) {
        Reached next;
        for (auto const& [node, doubts] : reached) {
            if (step->GetChildType() == ChildIdentifier::kChildOfPrevious)
                AddChildren(next, *node, doubts, *step, enforcement);
            else if (step->GetChildType() == ChildIdentifier::kDialogOfPrevious)
                AddWindows(next, step->GetID(), doubts);
            else if (step->GetChildType() == ChildIdentifier::kParentOfPrevious
                && node->UI_GetParentNode())
                Add(next, node->UI_GetParentNode(), doubts);
        }
        reached = std::move(next);
    }

    auto const hasFewerDoubts = [](auto const& a, auto const& b) { return a.second < b.second; };
    auto const best = std::min_element(reached.begin(), reached.end(), hasFewerDoubts);
    std::vector<UI_Node*> found;
    for (auto const& [node, doubts] : reached) {
        if (doubts == best->second)
            found.push_back(node);
    }
    // Of several alike, such as the pages behind tabs, people used the one in view.
    if (found.size() > 1) {
        auto const isHidden = [](UI_Node const* node) { return !node->UI_AreAllParentsVisible(); };
        found.erase(std::remove_if(found.begin(), found.end(), isHidden), found.end());
    }
    return found.size() == 1 ? HoldNode(*found.front()) : nullptr;
}

bool ParentToChildIdContainer::Serialize(PropList& list) const
{
    int number = 0;
    for (ChildIdentifier const& step : mIdentifiers) {
        PropList& entry = list.NewSubList(GetNumberedKey("Node-", ++number, 2));
        entry.SetValue("Relationship", Long32{step.GetChildType()});
        entry.SetValue("ID", step.GetID());
        entry.SetValue("IdIndex", step.GetIdIndex());
    }
    return true;
}

bool ParentToChildIdContainer::Deserialize(PropList const& list)
{
    mIdentifiers.clear();
    for (int number = 1;
         auto const* const entry = list.GetSubList(GetNumberedKey("Node-", number, 2)); ++number) {
        Long32 type = 0;
        UTF8String id;
        Long32 index = ChildIdentifier::kNoIdIndex;
        entry->GetValue("IdIndex", index);
        if (!entry->GetValue("Relationship", type) || !entry->GetValue("ID", id)
            || type < ChildIdentifier::kTopLevelWindow || type > ChildIdentifier::kParentOfPrevious
            || number > kMostSteps)
            return false;
        mIdentifiers.emplace_back(static_cast<ChildIdentifier::ChildType>(type), id, index);
    }
    return true;
}

} // namespace zylui::automateui
