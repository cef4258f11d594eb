// Which objects readers know, for how long, and when each is compared with what it says now

#include "platform/atspi/node.h"

#include "platform/atspi/accessible.h"
#include "platform/user/window_internal.h"

#include <map>
#include <unordered_map>

namespace platform {
namespace {

using Key = std::pair<IAccessible*, LONG>;

struct HashKey {
    std::size_t operator()(Key const& key) const
    {
        return std::hash<IAccessible*>()(key.first) * 31 + static_cast<std::size_t>(key.second);
    }
};

// All that readers may know, by what it stands for
std::unordered_map<Key, Node*, HashKey>& GetNodes()
{
    static auto& nodes = *new std::unordered_map<Key, Node*, HashKey>;
    return nodes;
}

// Those that were read, by their numbers. They are compared in turn, so that none waits for ever in
// a program that never rests, and in the order in which they were found. That is mostly the one in
// the tree: who asks each for its name finds its neighbours soonest so.
std::map<unsigned long long, Node*>& GetCompared()
{
    static auto& nodes = *new std::map<unsigned long long, Node*>;
    return nodes;
}

unsigned long long lastCompared = 0;
std::size_t leftInRound = 0;

// What was found, or found different, since readers were told last. It lives until then: the bridge
// may be walking through it, or name it in its answer, though it let go of it.
std::vector<Ref<Node>>& GetUntold()
{
    static auto& nodes = *new std::vector<Ref<Node>>;
    return nodes;
}

} // namespace

Node::Node(Ref<IAccessible> object, LONG child)
    : mObject(std::move(object))
    , mChild(child)
    , mRole(AskNumber(&IAccessible::get_accRole))
    , mAtk(MakeAtkObject(*this, mRole))
{
}

Node::~Node()
{
    Unregister();
}

void Node::Unregister()
{
    GetCompared().erase(mNumber);
    auto const known = GetNodes().find({mObject.get(), mChild});
    if (known != GetNodes().end() && known->second == this)
        GetNodes().erase(known);
}

Ref<Node> Node::Find(Ref<IAccessible> const& object, LONG child)
{
    auto& known = GetNodes()[{object.get(), child}];
    if (known)
        return known;
    Ref<Node> const node(known = new Node(object, child), /*add_ref=*/false);
    GetUntold().push_back(node);
    if (!node->IsRow()) {
        node->Read();
        if (!node->IsGone())
            node->mSelf = node;
    }
    return node;
}

Ref<Node> Node::Find(HWND window, LONG id, LONG child)
{
    auto const object = SkipField(SkipFrame(AskWindow(window, id)));
    return object ? Find(object, child) : nullptr;
}

Ref<Node> Node::FindWithKeys(HWND window, LONG id, LONG child)
{
    auto const object = SkipField(SkipFrame(AskWindow(window, id)));
    if (!object)
        return nullptr;
    // The one with the keys would be read again.
    if (focused && child == CHILDID_SELF && GetNodes().count({object.get(), child}) == 0)
        focused->GoOn();
    return Find(object, child);
}

// Owners fill their lists, tabs and bars anew with the same things. What readers hold of them goes
// on in those.
void Node::GoOn()
{
    auto* const parent = mAtk->accessible_parent;
    if (IsGone() || !parent || mIndex < 0)
        return;
    auto const around = From(parent);
    around->ReadOnce(); // which may go on itself, and finds what is in it now
    if (around->IsManagingChildren() && !around->IsGone() && CountSiblings() == mSiblings)
        GoOnIn(AskChild(*around->mObject, mIndex));
}

// Another one may have its name, but not its place among as many.
void Node::GoOnIn(Ref<IAccessible> const& object)
{
    if (!object || !mFacts || IsGone() || GetNodes().count({object.get(), mChild}) > 0
        || !IsEmpty(GetPlace()))
        return;
    auto const before = std::exchange(mObject, object);
    bool const isSame = AskNumber(&IAccessible::get_accRole) == mRole && ReadName() == mFacts->name
        && Ask(&IAccessible::get_accDescription) == mFacts->description;
    if (!isSame) {
        mObject = before;
        return;
    }
    GetNodes().erase({before.get(), mChild});
    GetNodes()[{object.get(), mChild}] = this;
}

LONG Node::CountSiblings() const
{
    auto* const parent = mAtk->accessible_parent;
    LONG count = 0;
    if (parent && From(parent)->mObject)
        From(parent)->mObject->get_accChildCount(&count);
    return count;
}

Ref<Node> Node::GetProgram()
{
    return Find(nullptr);
}

Ref<Node> Node::FindFocused()
{
    auto object = SkipFrame(AskWindow(GetFocus(), OBJID_CLIENT));
    VARIANT inner = {};
    while (object && object->get_accFocus(&inner) == S_OK && inner.vt == VT_DISPATCH)
        object = SkipFrame(AsAccessible(Adopt(inner.punkVal)));
    object = SkipField(object);
    return object ? Find(object, inner.vt == VT_I4 ? inner.lVal : CHILDID_SELF) : nullptr;
}

// Compared with what its object says now

void Node::BeginRound()
{
    leftInRound = GetCompared().size();
    ++sRound;
}

bool Node::IsRoundOver()
{
    return leftInRound == 0;
}

void Node::CompareSome()
{
    constexpr int kAtOnce = 500;

    auto& nodes = GetCompared();
    for (int i = 0; leftInRound > 0 && i < kAtOnce; ++i) {
        auto next = nodes.upper_bound(lastCompared);
        if (next == nodes.end())
            next = nodes.begin(); // the program, which is always there
        --leftInRound;
        lastCompared = next->first;
        Ref<Node> const node = next->second;
        node->ReadOnce();
        TellDifferences();
        if (node->IsLongUnasked())
            node->LeaveRounds();
    }
}

void Node::Compare()
{
    Read();
    TellDifferences();
}

void Node::TellDifferences()
{
    while (!GetUntold().empty())
        for (auto const& node : std::exchange(GetUntold(), {}))
            node->Tell();
}

void Node::PrepareAnswer()
{
    mUsed = Clock::now();
    ReadOnce();
}

void Node::ReadOnce()
{
    if (!mFacts || mRound != sRound)
        Read();
}

void Node::Read()
{
    mRound = sRound;
    mSelected.reset();
    if (IsGone())
        return;
    static Facts const none;
    auto now = std::make_unique<Facts>(ReadFacts(mFacts ? *mFacts : none));
    if (!mFacts)
        JoinRounds(*now);
    if (*now == *mFacts)
        return;
    auto before = std::exchange(mFacts, std::move(now));
    if (mTold) // what was so still earlier
        return;
    mTold = std::move(before);
    GetUntold().emplace_back(this);
}

// Readers hear of what changes from now on, and of where the keys are.
void Node::JoinRounds(Facts const& now)
{
    static unsigned long long last = 0;
    mNumber = ++last; // of no other ever, since one that is gone may still be held
    GetCompared().emplace_hint(GetCompared().end(), mNumber, this);
    if (!IsRoundOver())
        ++leftInRound; // behind the others
    mUsed = Clock::now();
    mFacts = std::make_unique<Facts>(now);
    mFacts->states.reset(ATK_STATE_FOCUSED);
}

// As if nobody had ever asked what it says. What is in it held itself, and the row.
void Node::LeaveRounds()
{
    if (!mFacts || IsGone() || focused == this)
        return;
    GetCompared().erase(mNumber);
    mSelf.reset();
    mTold.reset();
    auto const facts = std::move(mFacts);
    if (facts->children)
        for (auto const& part : *facts->children)
            part->LeaveRounds();
}

// A row out of view, such as after a search through a long list, or what is in one, which people
// may have pointed at. Others may hold it for as long as they like, and ask it again.
bool Node::IsLongUnasked()
{
    constexpr std::chrono::seconds kPatience{15}; // for which the bridge holds rows for readers
    return !mFacts->states[ATK_STATE_SHOWING] && Clock::now() - mUsed > kPatience && IsInRow();
}

} // namespace platform
