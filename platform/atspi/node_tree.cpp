// What an object is in, what is in it, and what of that is selected

#include "platform/atspi/accessible.h"
#include "platform/atspi/node.h"
#include "platform/user/window_internal.h"

#include <algorithm>

namespace platform {
namespace {

// All that is in it. Nobody counts on when it is enough.
std::size_t CountAll(IAccessible& object, std::size_t enough)
{
    LONG count = 0;
    object.get_accChildCount(&count);
    auto all = static_cast<std::size_t>(count);
    for (int i = 0; i < count && all < enough; ++i)
        if (auto const child = AskChild(object, i))
            all += CountAll(*child, enough - all);
    return all;
}

} // namespace

// Where there may be thousands, nobody is told of each.
bool Node::IsManagingChildren() const
{
    return mRole == ROLE_SYSTEM_LIST || mRole == ROLE_SYSTEM_OUTLINE
        || mRole == ROLE_SYSTEM_COMBOBOX;
}

bool Node::Has(Node const& child)
{
    ReadOnce();
    if (IsGone() || IsManagingChildren())
        return !IsGone();
    auto const place = static_cast<std::size_t>(child.mIndex);
    auto const& children = mFacts->children;
    return children && place < children->size() && (*children)[place] == &child;
}

Ref<Node> Node::GetParent()
{
    if (!mObject)
        return nullptr;
    if (auto* const known = mAtk->accessible_parent; known && From(known)->Has(*this))
        return From(known);
    IDispatch* found = nullptr;
    if (!mChild && mObject->get_accParent(&found) != S_OK)
        return nullptr;
    auto const parent = mChild ? Find(mObject) : Find(SkipFrame(AsAccessible(Adopt(found))));
    SetParent(*parent);
    return parent;
}

bool Node::IsInRow()
{
    Ref<Node> node = this;
    while (node && !node->IsRow())
        node = node->GetParent();
    return node != nullptr;
}

// ATK would tell readers, which takes longer than all else that is done for a new row. They hear of
// it from the parent.
void Node::SetParent(Node& parent)
{
    auto*& known = mAtk->accessible_parent;
    if (known == parent.mAtk)
        return;
    if (auto* const before = std::exchange(known, ATK_OBJECT(g_object_ref(parent.mAtk))))
        g_object_unref(before);
}

int Node::GetIndex()
{
    auto const parent = GetParent();
    if (!parent || mChild)
        return mChild - 1;
    if (!parent->IsManagingChildren()) {
        parent->CountChildren(); // and each learns its place
        return parent->Has(*this) ? mIndex : -1;
    }

    // The search begins where it was last, and for one that only got the keys where the last search
    // ended, since readers go from one to the next.
    static int last = 0;
    int const count = parent->CountChildren();
    int const start = std::min(mIndex < 0 ? last : mIndex, count - 1);
    auto const isHere = [&](int index) {
        return index >= 0 && index < count && AskChild(*parent->mObject, index) == mObject;
    };
    for (int step = 0; step < count; ++step)
        for (int const index : {start + step, start - step})
            if (isHere(index))
                return last = mIndex = index;
    return -1;
}

int Node::CountChildren()
{
    if (!IsManagingChildren()) {
        ReadOnce();
        if (!mFacts->children)
            mFacts->children = ReadChildren({});
        return static_cast<int>(mFacts->children->size());
    }
    LONG count = 0;
    mObject->get_accChildCount(&count);
    return count;
}

bool Node::HasMoreThan(std::size_t most)
{
    auto const program = GetProgram();
    std::size_t all = 0;
    for (int i = 0; i < program->CountChildren(); ++i)
        all += CountAll(*program->GetChild(i)->mObject, most + 1);
    return all > most;
}

Ref<Node> Node::GetChild(int index)
{
    if (index < 0 || index >= CountChildren())
        return nullptr;
    return IsManagingChildren() ? ReadChild(index)
                                : (*mFacts->children)[static_cast<std::size_t>(index)];
}

Ref<Node> Node::ReadChild(int index, Node* before)
{
    auto const own = AskChild(*mObject, index);
    auto const& object = own ? own : mObject;
    LONG const part = own ? CHILDID_SELF : index + 1;
    if (before && before->mChild == part)
        before->GoOnIn(object);
    auto const child = Find(object, part);
    child->mIndex = index;
    child->SetParent(*this);
    return child;
}

std::vector<Ref<Node>> Node::ReadChildren(std::vector<Ref<Node>> const& before)
{
    if (!mObject)
        return ReadWindows(before);
    LONG count = 0;
    if (!mChild)
        mObject->get_accChildCount(&count);
    std::vector<Ref<Node>> children;
    bool const areAsMany = before.size() == static_cast<std::size_t>(count);
    for (int i = 0; i < count; ++i)
        children.push_back(
            ReadChild(i, areAsMany ? before[static_cast<std::size_t>(i)].get() : nullptr));
    return children;
}

// Those of the program stay in their order, whichever is in front.
std::vector<Ref<Node>> Node::ReadWindows(std::vector<Ref<Node>> known)
{
    auto const isShown = [&](HWND handle) {
        auto const window = FindWindow(handle);
        return window && window->Is(WS_VISIBLE) && !IsEmpty(window->bounds);
    };
    known.erase(std::remove_if(known.begin(), known.end(),
                    [&](Ref<Node> const& each) { return !isShown(each->mWindow); }),
        known.end());
    for (auto* const window : std::vector<Window*>(GetRoot().children)) {
        auto const found = isShown(window->handle) ? Find(window->handle, OBJID_CLIENT) : nullptr;
        if (!found || std::find(known.begin(), known.end(), found) != known.end())
            continue;
        found->mWindow = window->handle; // which says more than the object that was read
        found->mFacts->name = found->ReadName();
        found->mFacts->states = found->ReadStates(found->mFacts->text, found->mFacts->states);
        found->SetParent(*this);
        known.push_back(found);
    }
    for (std::size_t i = 0; i < known.size(); ++i)
        known[i]->mIndex = static_cast<int>(i);
    return known;
}

Ref<Node> Node::FindAt(POINT point)
{
    VARIANT hit = {};
    if (!mObject || mChild || mObject->accHitTest(point.x, point.y, &hit) != S_OK)
        return this;
    if (hit.vt == VT_I4)
        return hit.lVal ? Find(mObject, hit.lVal) : this;
    auto const inner = SkipField(SkipFrame(AsAccessible(Adopt(hit.punkVal))));
    return !inner || inner == mObject ? this : Find(inner)->FindAt(point);
}

// Selected

// Null without any. There may be thousands, which a reader asks for one after the other.
IEnumVARIANT* Node::ReadSelected()
{
    VARIANT answer = {};
    if (mSelected)
        mSelected->Reset();
    else if (mObject && !mChild && mRole != ROLE_SYSTEM_COMBOBOX
        && mObject->get_accSelection(&answer) == S_OK && answer.vt == VT_UNKNOWN)
        mSelected = Adopt(static_cast<IEnumVARIANT*>(answer.punkVal));
    return mSelected.get();
}

// Of a popup, whose items are no objects
Ref<Node> Node::FindChosenItem()
{
    int const count = mRole == ROLE_SYSTEM_COMBOBOX ? CountChildren() : 0;
    for (int i = 0; i < count; ++i) {
        VARIANT state = {};
        mObject->get_accState(MakeID(i + 1), &state);
        if (state.lVal & STATE_SYSTEM_SELECTED)
            return ReadChild(i);
    }
    return nullptr;
}

int Node::CountSelected()
{
    auto* const all = ReadSelected();
    if (!all)
        return FindChosenItem() ? 1 : 0;
    int count = 0;
    while (all->Skip(1) == S_OK)
        ++count;
    return count;
}

Ref<Node> Node::GetSelected(int index)
{
    auto* const all = ReadSelected();
    if (!all)
        return index == 0 ? FindChosenItem() : nullptr;
    VARIANT found;
    bool const isThere = index >= 0 && all->Skip(static_cast<ULONG>(index)) == S_OK
        && all->Next(1, &found, nullptr) == S_OK;
    return isThere ? Find(SkipFrame(AsAccessible(Adopt(found.punkVal)))) : nullptr;
}

} // namespace platform
