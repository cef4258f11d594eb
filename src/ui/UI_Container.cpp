#include "zylui/ui/UI_Container.h"

#include "CaptureKeeper.h"
#include "ChildPlaces.h"
#include "FocusKeeper.h"
#include "ForEachChild.h"
#include "TreeVersion.h"
#include "zylcore/errors/Contract.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylui/ui/UI_NodeManager.h"

#include <algorithm>
#include <limits>

namespace zylui::ui {

using zylcore::utility::HoldIfCounted;

namespace {

template <class List> auto Find(List& children, boost::intrusive_ptr<UI_Node> const& node)
{
    // UI_GetIndex() is right, except while the list changes.
    std::ptrdiff_t const index = node ? node->UI_GetIndex() : -1;
    if (0 <= index && index < children.end() - children.begin() && children.begin()[index] == node)
        return children.begin() + index;
    return std::find(children.begin(), children.end(), node);
}

// When a handler gives the node another parent while it leaves the first, it leaves that one, too.
void LeaveParents(boost::intrusive_ptr<UI_Node> const& node)
{
    for (int i = 0; i < 2; ++i) {
        if (UI_Container* const parent = node->UI_GetParentContainer())
            parent->ChildRemove(node);
    }
    ZYL_REQUIRE(!node->UI_GetParentContainer());
}

// A child that hears just now that it leaves, before its parent does
struct Leaving {
    UI_Container* parent; // null once it knows
    boost::intrusive_ptr<UI_Node> const& child;
    Leaving* const outer;
};
Leaving* latestLeaving = nullptr;

void LeaveCachedNodes(UI_Node& node)
{
    if (UI_NodeManager* const manager = UI_NodeManager::Get())
        manager->ReplaceInAllCachedNodes(&node, node.UI_GetParentNode(), true);
}

} // namespace

UI_Container::UI_Container() = default;

UI_Container::~UI_Container()
{
    // A drag in here ends while its listeners still find the nodes around it.
    if (CaptureKeeper::Get().HasAny())
        ForEachChild(*this, [&](UI_Node& child) { CaptureKeeper::Get().EndInDying(child); });
    DeleteChildren();
}

void UI_Container::SetThemeName(zylcore::utility::ImmutableString const& name, bool updateChildren)
{
    auto const keepAlive = HoldIfCounted(GetAsANode());
    auto* const client = dynamic_cast<ThemeClient*>(this);
    if (client)
        client->UI_SetThemeSupplier(GetSharedThemeSupplier());
    ThemeOwner::SetThemeName(name, false);

    Flags<ULong32> flags(kThemeLookChanged);
    flags.Set(kThemeUpdateChildren, updateChildren);
    if (client)
        client->UI_ThemeUpdated(flags);
    else if (updateChildren)
        ForEachChild(*this, [&](UI_Node& child) { child.UI_ThemeUpdated(flags); });
}

UI_Container::ChildList::iterator UI_Container::ChildFind(boost::intrusive_ptr<UI_Node> const& node)
{
    return Find(mChildren, node);
}

UI_Container::ChildList::const_iterator UI_Container::ChildFind(
    boost::intrusive_ptr<UI_Node> const& node) const
{
    return Find(mChildren, node);
}

boost::intrusive_ptr<UI_Node> UI_Container::ChildGet(std::size_t index) const
{
    ZYL_REQUIRE(index < mChildren.size());
    return mChildren[index];
}

void UI_Container::ChildPushBack(boost::intrusive_ptr<UI_Node> node)
{
    auto const keepAlive = HoldIfCounted(GetAsANode());
    if (AddChild_(std::numeric_limits<std::size_t>::max(), node))
        node->Acc_GetAccessibilityHandler().NotifyAccessibleEvent(accessibility::kAccEventCreate);
}

UI_Container::ChildList::iterator UI_Container::ChildInsert(
    std::size_t index, boost::intrusive_ptr<UI_Node> node)
{
    ZYL_REQUIRE(index <= mChildren.size());
    auto const keepAlive = HoldIfCounted(GetAsANode());
    AddChild_(index, node);
    return ChildFind(node);
}

UI_Container::ChildList::iterator UI_Container::ChildInsert(
    ChildList::iterator before, boost::intrusive_ptr<UI_Node> node)
{
    auto index = static_cast<std::size_t>(before - mChildren.begin());
    if (node && node->UI_GetParentContainer() == this && ChildFind(node) < before)
        --index; // it makes room
    return ChildInsert(index, std::move(node));
}

void UI_Container::ChildRemove(boost::intrusive_ptr<UI_Node> node)
{
    RemoveChild_(node);
}

boost::intrusive_ptr<UI_Node> UI_Container::ChildRemove(ChildList::iterator position)
{
    ZYL_REQUIRE(position != mChildren.end());
    boost::intrusive_ptr<UI_Node> const node = *position;
    RemoveChild_(node);
    return node;
}

bool UI_Container::ChildRequestRemove(boost::intrusive_ptr<UI_Node> node)
{
    return RemoveChild_(node);
}

bool UI_Container::CanAdopt_(UI_Node const* node) const
{
    UI_Node const* const self = GetAsANode();
    return node && node != self && !(self && self->UI_IsChildOf(*node));
}

// Answers false when the node was a child already, or when a handler moved it on.
bool UI_Container::AddChild_(std::size_t index, boost::intrusive_ptr<UI_Node> const& node)
{
    ZYL_REQUIRE(CanAdopt_(node.get()));
    TellParentLeft_(*node);
    if (node->UI_GetParentContainer() == this && ChildFind(node) != mChildren.end()) {
        ChildMove(
            static_cast<std::size_t>(node->UI_GetIndex()), std::min(index, mChildren.size() - 1));
        return false;
    }
    LeaveParents(node);
    ZYL_REQUIRE(CanAdopt_(node.get())); // still

    index = std::min(index, mChildren.size());
    mChildren.insert(mChildren.begin() + index, node);
    node->UI_SetIndex(static_cast<int>(index));
    ForgetOrderFrom_(index);
    ULong32 const move = node->mParentChanges + 1;
    auto const isHere = [&] { return node->mParentChanges == move; };
    try {
        node->UI_SetParent(this);
        if (isHere())
            ChildAdded(node);
    } catch (...) {
        if (isHere())
            RemoveChild_(node);
        throw;
    }
    if (isHere())
        FocusKeeper::Get().ComeBackTo(*node);
    return isHere();
}

bool UI_Container::RemoveChild_(boost::intrusive_ptr<UI_Node> const& node)
{
    if (!node || node->UI_GetParentContainer() != this)
        return false;
    auto const keepAlive = HoldIfCounted(GetAsANode());
    LetGo_(node);
    return true;
}

// Destructors call this, too: when a handler throws, the child leaves all the same.
void UI_Container::LetGo_(boost::intrusive_ptr<UI_Node> const& child)
{
    auto& guard = zylcore::config::ErrorManager::Get();
    if (child->UI_GetParentNode()) // else that is dying, and perhaps who would hear of it
        guard.Run([&] { UI_Node::UI_DispatchMouseExitedToTarget(child.get(), nullptr); });
    if (child->UI_GetParentContainer() == this)
        guard.Run([&] { LeaveCachedNodes(*child); });
    if (child->UI_GetParentContainer() != this)
        return; // handlers removed it themselves

    auto const position = ChildFind(child);
    if (position != mChildren.end()) {
        auto const index = static_cast<std::size_t>(position - mChildren.begin());
        mChildren.erase(position);
        ForgetOrderFrom_(index);
    }
    Leaving leaving{this, child, latestLeaving};
    latestLeaving = &leaving;
    guard.Run([&] { child->UI_SetParent(nullptr); });
    TellParentLeft_(*child);
    latestLeaving = leaving.outer;
}

// Once, and before anybody puts the child in again, here or elsewhere
void UI_Container::TellParentLeft_(UI_Node const& child)
{
    for (Leaving* leaving = latestLeaving; leaving; leaving = leaving->outer) {
        if (leaving->child != &child)
            continue;
        if (UI_Container* const parent = std::exchange(leaving->parent, nullptr))
            zylcore::config::ErrorManager::Get().Run([&] { parent->ChildRemoved(leaving->child); });
    }
}

void UI_Container::DeleteChildren()
{
    auto const keepAlive = HoldIfCounted(GetAsANode());
    while (!mChildren.empty()) {
        ChildList const children = std::exchange(mChildren, {});
        ForgetOrderFrom_(0);
        for (auto const& child : children) {
            if (child->UI_GetParentContainer() == this)
                LetGo_(child);
        }
    }
}

void UI_Container::ChildSwapOrder(std::size_t first, std::size_t second)
{
    ZYL_REQUIRE(first < mChildren.size() && second < mChildren.size());
    auto const keepAlive = HoldIfCounted(GetAsANode());
    std::swap(mChildren[first], mChildren[second]);
    mChildren[first]->UI_SetIndex(static_cast<int>(first));
    mChildren[second]->UI_SetIndex(static_cast<int>(second));
    for (std::size_t const place : {first, second})
        ChildPlaces::Forget(*mChildren[place]);
    mTabOrder.clear();
    ++treeVersion;
    ChildOrderChanged();
}

void UI_Container::ChildMove(std::size_t from, std::size_t to)
{
    ZYL_REQUIRE(from < mChildren.size() && to < mChildren.size());
    auto const keepAlive = HoldIfCounted(GetAsANode());
    auto const begin = mChildren.begin();
    auto const moved = begin + from;
    if (from < to)
        std::rotate(moved, moved + 1, begin + to + 1);
    else
        std::rotate(begin + to, moved, moved + 1);
    mChildren[to]->UI_SetIndex(static_cast<int>(to));
    ForgetOrderFrom_(std::min(from, to));
    ChildOrderChanged();
}

void UI_Container::UpdateIndicesToEnd(ChildList::iterator first)
{
    auto const begin = static_cast<std::size_t>(first - mChildren.begin());
    for (std::size_t index = begin; index < mChildren.size(); ++index)
        mChildren[index]->UI_SetIndex(static_cast<int>(index));
    ForgetOrderFrom_(begin);
}

UI_Node* UI_Container::GetAsANode()
{
    return IsANode() ? static_cast<UI_Node*>(this) : nullptr;
}

UI_Node const* UI_Container::GetAsANode() const
{
    return IsANode() ? static_cast<UI_Node const*>(this) : nullptr;
}

void UI_Container::ChildAdded(boost::intrusive_ptr<UI_Node>) { }
void UI_Container::ChildRemoved(boost::intrusive_ptr<UI_Node>) { }
void UI_Container::ChildOrderChanged() { }

void UI_Container::ForgetOrderFrom_(std::size_t index)
{
    if (mPlaces)
        mPlaces->ForgetFrom(index);
    mTabOrder.clear();
    ++treeVersion;
}

// Each change moves the others by one place at most. So it stands near the last one that it knows,
// or all are counted anew, which only many changes bring about. One that is leaving is not there.
void UI_Container::UpdateIndex_(UI_Node const& child) const
{
    constexpr int kNear = 500;

    int const count = static_cast<int>(mChildren.size());
    for (int distance = 0; distance < std::min(kNear, count); ++distance) {
        for (int const index : {child.mIndex - distance, child.mIndex + distance}) {
            if (0 <= index && index < count && mChildren[std::size_t(index)] == &child) {
                child.mIndex = index;
                return;
            }
        }
    }
    for (int index = 0; index < count; ++index)
        mChildren[std::size_t(index)]->mIndex = index;
}

} // namespace zylui::ui
