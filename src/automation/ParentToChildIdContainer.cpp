#include "zylui/automation/ParentToChildIdContainer.h"

#include "HoldNode.h"
#include "NumberedKeys.h"
#include "ui/RootWindows.h"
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

// What is known of the steps to a node: on a doubtful one only its ID was right. The smaller text
// is the better way, since an early doubt leads to another panel.
using Doubts = std::string;
constexpr char kNoDoubt = '0';
constexpr char kDoubt = '1';

using Reached = std::unordered_map<UI_Node*, Doubts>;

void Add(Reached& reached, UI_Node* node, Doubts const& doubts)
{
    auto const [entry, isNew] = reached.emplace(node, doubts);
    if (!isNew)
        entry->second = std::min(entry->second, doubts);
}

std::vector<OS_Window*> FindWindows(UTF8String const& id)
{
    std::vector<OS_Window*> windows;
    for (HWND const window : ui::FindRootWindows()) {
        OS_Window* const node = OS_Window::UI_GetWindow(window);
        if (node->UI_GetNodeID() == id)
            windows.push_back(node);
    }
    return windows;
}

void AddWindows(Reached& reached, UTF8String const& id, Doubts const& doubts)
{
    for (OS_Window* const window : FindWindows(id))
        Add(reached, window, doubts);
}

void AddChildren(Reached& reached, UI_Node const& parent, Doubts const& doubts,
    ChildIdentifier const& step, ParentToChildIdContainer::IndexEnforcement enforcement)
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
            Add(reached, twin, doubts + kNoDoubt);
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
            Add(reached, twin.second, doubts + kNoDoubt);
        else if (enforcement == ParentToChildIdContainer::kPreferIdIndex)
            Add(reached, twin.second, doubts + kDoubt);
    }
}

// Step by step, to each node once, whatever loops a script describes. Adds the best of those that
// the rest of a way leads to.
using Step = std::deque<ChildIdentifier>::const_iterator;
void Follow(Reached reached, Step step, Step end,
    ParentToChildIdContainer::IndexEnforcement enforcement,
    std::vector<intrusive_ptr<UI_Node>>& nodes)
{
    for (; step != end && !reached.empty(); ++step) {
        Reached next;
        for (auto const& [node, doubts] : reached) {
            if (step->GetChildType() == ChildIdentifier::kChildOfPrevious)
                AddChildren(next, *node, doubts, *step, enforcement);
            else if (step->GetChildType() == ChildIdentifier::kDialogOfPrevious)
                AddWindows(next, step->GetID(), doubts + kNoDoubt);
            else if (step->GetChildType() == ChildIdentifier::kParentOfPrevious
                && node->UI_GetParentNode())
                Add(next, node->UI_GetParentNode(), doubts + kNoDoubt);
        }
        reached = std::move(next);
    }

    auto const isBetter = [](auto const& a, auto const& b) { return a.second < b.second; };
    auto const best = std::min_element(reached.begin(), reached.end(), isBetter);
    for (auto const& [node, doubts] : reached) {
        if (doubts == best->second)
            nodes.push_back(HoldNode(*node));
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
    while (node && node != stopNode)
        node = InsertUniqueIDForSingleNode(node);
}

intrusive_ptr<UI_Node> ParentToChildIdContainer::InsertUniqueIDForSingleNode(
    intrusive_ptr<UI_Node> node)
{
    UI_Node* above = node->UI_GetParentNode();
    auto type = ChildIdentifier::kChildOfPrevious;
    Long32 index = ChildIdentifier::kNoIdIndex;
    if (above) {
        index = ChildIdentifier::DetermineIdIndexForNode(node);
    } else {
        auto const* const dialog = dynamic_cast<ui::OS_Dialog const*>(node.get());
        above = dialog ? dialog->GetDialogParent() : nullptr;
        type = above ? ChildIdentifier::kDialogOfPrevious : ChildIdentifier::kTopLevelWindow;
    }
    mIdentifiers.emplace_front(type, node->UI_GetNodeID(), index);
    return above ? HoldNode(*above) : nullptr;
}

intrusive_ptr<UI_Node> ParentToChildIdContainer::GetNode(
    intrusive_ptr<UI_Node> startNode, IndexEnforcement enforcement) const
{
    std::vector<intrusive_ptr<UI_Node>> nodes;
    GetAllMatchingNodes(nodes, startNode, enforcement);
    // Of several alike, such as the pages behind tabs, people used the one in view.
    if (nodes.size() > 1) {
        auto const isHidden = [](auto const& node) { return !node->UI_AreAllParentsVisible(); };
        nodes.erase(std::remove_if(nodes.begin(), nodes.end(), isHidden), nodes.end());
    }
    return nodes.size() == 1 ? nodes.front() : nullptr;
}

void ParentToChildIdContainer::GetAllMatchingNodes(std::vector<intrusive_ptr<UI_Node>>& nodes,
    intrusive_ptr<UI_Node> startNode, IndexEnforcement enforcement) const
{
    nodes.clear();
    if (startNode)
        return GetAllMatchingNodesRecursive(startNode, nodes, mIdentifiers.begin(), enforcement);
    std::vector<intrusive_ptr<UI_Node>> windows;
    GetRootNodes(windows);
    Reached reached;
    for (auto const& window : windows)
        reached.emplace(window.get(), Doubts());
    if (!windows.empty())
        Follow(reached, mIdentifiers.begin() + 1, mIdentifiers.end(), enforcement, nodes);
}

void ParentToChildIdContainer::GetAllMatchingNodesRecursive(intrusive_ptr<UI_Node> node,
    std::vector<intrusive_ptr<UI_Node>>& results, Step_ step, IndexEnforcement enforcement) const
{
    if (node)
        Follow({{node.get(), Doubts()}}, step, mIdentifiers.end(), enforcement, results);
}

void ParentToChildIdContainer::GetRootNodes(std::vector<intrusive_ptr<UI_Node>>& windows) const
{
    if (IsEmpty())
        return;
    for (OS_Window* const window : FindWindows(mIdentifiers.front().GetID()))
        windows.push_back(HoldNode<UI_Node>(*window));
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
