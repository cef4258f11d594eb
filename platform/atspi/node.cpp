#include "platform/atspi/node.h"

#include "platform/accessibility/window_object.h"
#include "platform/base/text.h"
#include "platform/user/window_internal.h"

#include <algorithm>
#include <map>
#include <tuple>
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

std::unordered_map<Key, Node*, HashKey>& GetNodes()
{
    static auto& nodes = *new std::unordered_map<Key, Node*, HashKey>;
    return nodes;
}

// In the order in which they were found, which is mostly that in the tree: who asks each for its
// name finds its neighbours soonest so.
std::map<unsigned long long, Node*>& GetOrder()
{
    static auto& nodes = *new std::map<unsigned long long, Node*>;
    return nodes;
}

// They take turns, so that none waits for ever in a program that never rests.
unsigned long long lastCompared = 0;
std::size_t toCompare = 0;

// What answers came upon. The bridge may be walking through it, or name it in its answer, though it
// let go of it.
std::vector<Ref<Node>>& GetMet()
{
    static auto& nodes = *new std::vector<Ref<Node>>;
    return nodes;
}

VARIANT MakeID(LONG number)
{
    VARIANT id = {};
    id.vt = VT_I4;
    id.lVal = number;
    return id;
}

Ref<IAccessible> AsAccessible(Ref<IUnknown> const& object)
{
    IAccessible* found = nullptr;
    if (object)
        object->QueryInterface(IID_IAccessible, reinterpret_cast<void**>(&found));
    return found ? Adopt(found) : nullptr;
}

Ref<IAccessible> AskWindow(HWND window, LONG id)
{
    IAccessible* found = nullptr;
    AccessibleObjectFromWindow(
        window, static_cast<DWORD>(id), IID_IAccessible, reinterpret_cast<void**>(&found));
    return found ? Adopt(found) : nullptr;
}

// Readers need no windows inside of others: what is in one stands in its place.
Ref<IAccessible> TakeFromFrame(Ref<IAccessible> const& object)
{
    VARIANT role = {};
    IDispatch* content = nullptr;
    if (!object || object->get_accRole(MakeID(CHILDID_SELF), &role) != S_OK
        || role.lVal != ROLE_SYSTEM_WINDOW || object->get_accChild(MakeID(1), &content) != S_OK)
        return object;
    auto const inner = AsAccessible(Adopt(content));
    return inner ? inner : object;
}

// The field of a popup is none of its children, which are the items. So the popup stands for it.
Ref<IAccessible> TakeFromPopup(Ref<IAccessible> const& object)
{
    VARIANT role = {};
    IDispatch* around = nullptr;
    if (!object || object->get_accParent(&around) != S_OK)
        return object;
    auto const popup = AsAccessible(Adopt(around));
    bool const isField = popup && popup->get_accRole(MakeID(CHILDID_SELF), &role) == S_OK
        && role.lVal == ROLE_SYSTEM_COMBOBOX;
    return isField ? popup : object;
}

// Null where the child has no object of its own
Ref<IAccessible> AskChild(IAccessible& object, int index)
{
    IDispatch* found = nullptr;
    bool const isObject = object.get_accChild(MakeID(index + 1), &found) == S_OK && found;
    return isObject ? TakeFromFrame(AsAccessible(Adopt(found))) : nullptr;
}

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

bool IsEdit(Window const& window)
{
    return window.type && window.type->procedure == EditProcedure;
}

std::wstring ReadEdit(HWND edit)
{
    std::wstring text(static_cast<std::size_t>(SendMessageW(edit, WM_GETTEXTLENGTH, 0, 0)), 0);
    SendMessageW(edit, WM_GETTEXT, text.size() + 1, reinterpret_cast<LPARAM>(text.data()));
    return text;
}

// What lies between the same beginning and the same end
struct Change {
    template <class List> Change(List const& before, List const& after)
    {
        auto const both = std::min(before.size(), after.size());
        while (start < both && before[start] == after[start])
            ++start;
        std::size_t end = 0;
        while (
            end < both - start && before[before.size() - end - 1] == after[after.size() - end - 1])
            ++end;
        removed = before.size() - end - start;
        added = after.size() - end - start;
    }
    std::size_t start = 0, removed, added;
};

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
    Forget();
}

void Node::Forget()
{
    GetOrder().erase(mNumber);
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
    GetMet().push_back(node);
    if (!node->IsRow()) {
        node->Read();
        if (!node->IsGone())
            node->mSelf = node;
    }
    return node;
}

Ref<Node> Node::Find(HWND window, LONG id, LONG child)
{
    auto const object = TakeFromPopup(TakeFromFrame(AskWindow(window, id)));
    return object ? Find(object, child) : nullptr;
}

Ref<Node> Node::GetProgram()
{
    return Find(nullptr);
}

Ref<Node> Node::FindFocused()
{
    auto object = TakeFromFrame(AskWindow(GetFocus(), OBJID_CLIENT));
    VARIANT inner = {};
    while (object && object->get_accFocus(&inner) == S_OK && inner.vt == VT_DISPATCH)
        object = TakeFromFrame(AsAccessible(Adopt(inner.punkVal)));
    object = TakeFromPopup(object);
    return object ? Find(object, inner.vt == VT_I4 ? inner.lVal : CHILDID_SELF) : nullptr;
}

// Asking

LONG Node::AskNumber(HRESULT (IAccessible::*question)(VARIANT, VARIANT*)) const
{
    VARIANT answer = {};
    return mObject && (mObject.get()->*question)(MakeID(mChild), &answer) == S_OK ? answer.lVal : 0;
}

std::string Node::Ask(HRESULT (IAccessible::*question)(VARIANT, BSTR*)) const
{
    BSTR answer = nullptr;
    if (!mObject || (mObject.get()->*question)(MakeID(mChild), &answer) != S_OK || !answer)
        return {};
    auto text = ToUtf8(answer);
    SysFreeString(answer);
    return text;
}

bool Node::IsAlive() const
{
    VARIANT answer = {};
    if (IsGone())
        return false;
    return !mObject || mObject->get_accRole(MakeID(mChild), &answer) == S_OK
        || mObject->get_accState(MakeID(mChild), &answer) == S_OK;
}

bool Node::HasKeys()
{
    if (AskNumber(&IAccessible::get_accState) & STATE_SYSTEM_FOCUSED)
        return true;
    auto const parent = GetParent();
    bool const isPart = parent
        && (parent->IsManagingChildren() || parent->IsRow()
            || parent->mRole == ROLE_SYSTEM_GROUPING);
    return isPart && !IsEmpty(GetPlace()) && parent->HasKeys(); // without a place it was taken out
}

AtkRole Node::GetRole() const
{
    static std::map<LONG, AtkRole> const roles = {
        {ROLE_SYSTEM_MENUBAR, ATK_ROLE_MENU_BAR},
        {ROLE_SYSTEM_SCROLLBAR, ATK_ROLE_SCROLL_BAR},
        {ROLE_SYSTEM_CLIENT, ATK_ROLE_PANEL},
        {ROLE_SYSTEM_MENUPOPUP, ATK_ROLE_MENU},
        {ROLE_SYSTEM_MENUITEM, ATK_ROLE_MENU_ITEM},
        {ROLE_SYSTEM_PANE, ATK_ROLE_PANEL},
        {ROLE_SYSTEM_DIALOG, ATK_ROLE_DIALOG},
        {ROLE_SYSTEM_GROUPING, ATK_ROLE_GROUPING},
        {ROLE_SYSTEM_SEPARATOR, ATK_ROLE_SEPARATOR},
        {ROLE_SYSTEM_COLUMNHEADER, ATK_ROLE_COLUMN_HEADER},
        {ROLE_SYSTEM_LINK, ATK_ROLE_LINK},
        {ROLE_SYSTEM_LIST, ATK_ROLE_LIST_BOX},
        {ROLE_SYSTEM_LISTITEM, ATK_ROLE_LIST_ITEM},
        {ROLE_SYSTEM_OUTLINE, ATK_ROLE_TREE},
        {ROLE_SYSTEM_OUTLINEITEM, ATK_ROLE_TREE_ITEM},
        {ROLE_SYSTEM_PAGETAB, ATK_ROLE_PAGE_TAB},
        {ROLE_SYSTEM_PROPERTYPAGE, ATK_ROLE_PANEL},
        {ROLE_SYSTEM_INDICATOR, ATK_ROLE_LEVEL_BAR},
        {ROLE_SYSTEM_GRAPHIC, ATK_ROLE_IMAGE},
        {ROLE_SYSTEM_STATICTEXT, ATK_ROLE_LABEL},
        {ROLE_SYSTEM_TEXT, ATK_ROLE_ENTRY},
        {ROLE_SYSTEM_PUSHBUTTON, ATK_ROLE_PUSH_BUTTON},
        {ROLE_SYSTEM_CHECKBUTTON, ATK_ROLE_CHECK_BOX},
        {ROLE_SYSTEM_RADIOBUTTON, ATK_ROLE_RADIO_BUTTON},
        {ROLE_SYSTEM_COMBOBOX, ATK_ROLE_COMBO_BOX},
        {ROLE_SYSTEM_PROGRESSBAR, ATK_ROLE_PROGRESS_BAR},
        {ROLE_SYSTEM_DIAL, ATK_ROLE_DIAL},
        {ROLE_SYSTEM_SLIDER, ATK_ROLE_SLIDER},
        {ROLE_SYSTEM_SPINBUTTON, ATK_ROLE_SPIN_BUTTON},
        {ROLE_SYSTEM_PAGETABLIST, ATK_ROLE_PAGE_TAB_LIST},
    };
    if (!mObject)
        return ATK_ROLE_APPLICATION;
    auto const window = FindWindow(mWindow);
    if (window && mRole == ROLE_SYSTEM_CLIENT) {
        if (window->IsEx(WS_EX_NOACTIVATE | WS_EX_TRANSPARENT))
            return ATK_ROLE_TOOL_TIP;
        return !window->Is(WS_CAPTION) ? ATK_ROLE_WINDOW
            : window->owner            ? ATK_ROLE_DIALOG
                                       : ATK_ROLE_FRAME;
    }
    auto const state = AskNumber(&IAccessible::get_accState);
    if (mRole == ROLE_SYSTEM_TEXT && state & STATE_SYSTEM_PROTECTED)
        return ATK_ROLE_PASSWORD_TEXT;
    if (mRole == ROLE_SYSTEM_MENUITEM && state & STATE_SYSTEM_CHECKED)
        return ATK_ROLE_CHECK_MENU_ITEM;
    if (mRole == ROLE_SYSTEM_PUSHBUTTON && state & STATE_SYSTEM_SELECTABLE) // it stays down
        return ATK_ROLE_TOGGLE_BUTTON;
    if (mRole == ROLE_SYSTEM_LISTITEM && HasCheckBox()) // else nobody says that people check it
        return ATK_ROLE_CHECK_BOX;
    auto const found = roles.find(mRole);
    return found == roles.end() ? ATK_ROLE_UNKNOWN : found->second;
}

RECT Node::GetPlace() const
{
    RECT place = {};
    LONG width = 0, height = 0;
    if (mWindow)
        GetWindowRect(mWindow, &place);
    else if (mObject
        && mObject->accLocation(&place.left, &place.top, &width, &height, MakeID(mChild)) == S_OK)
        place = MakeRect(GetOrigin(place), {width, height});
    return place;
}

Ref<Node> Node::FindAt(POINT point)
{
    VARIANT hit = {};
    if (!mObject || mChild || mObject->accHitTest(point.x, point.y, &hit) != S_OK)
        return this;
    if (hit.vt == VT_I4)
        return hit.lVal ? Find(mObject, hit.lVal) : this;
    auto const inner = TakeFromPopup(TakeFromFrame(AsAccessible(Adopt(hit.punkVal))));
    return !inner || inner == mObject ? this : Find(inner)->FindAt(point);
}

std::string Node::ReadName() const
{
    if (!mObject)
        return g_get_prgname() ? g_get_prgname() : "";
    auto const window = FindWindow(mWindow);
    return window && !window->text.empty() ? ToUtf8(window->text) : Ask(&IAccessible::get_accName);
}

// Of a password only its length, while people type.
std::wstring Node::ReadText() const
{
    auto* const edit = GetEdit();
    bool const isHidden =
        ATK_IS_TEXT(mAtk) && (AskNumber(&IAccessible::get_accState) & STATE_SYSTEM_PROTECTED);
    if (!edit)
        return isHidden ? std::wstring() : FromUtf8(Ask(&IAccessible::get_accValue));
    auto const text = ReadEdit(edit);
    return isHidden ? std::wstring(text.size(), L'\u2022') : text;
}

bool Node::HasCheckBox() const
{
    LONG count = 0;
    if (!IsRow() || mChild || mObject->get_accChildCount(&count) != S_OK)
        return false;
    for (LONG i = 1; i <= count; ++i) {
        VARIANT role = {};
        if (mObject->get_accRole(MakeID(i), &role) == S_OK && role.lVal == ROLE_SYSTEM_CHECKBUTTON)
            return true;
    }
    return false;
}

Node::States Node::ReadStates(std::wstring const& text, States const& before)
{
    States states;
    auto const state = AskNumber(&IAccessible::get_accState);
    auto const is = [&](LONG wanted) { return (state & wanted) != 0; };
    auto const has = [&](std::initializer_list<LONG> wanted) {
        return std::find(wanted.begin(), wanted.end(), mRole) != wanted.end();
    };
    bool const isLong = has({ROLE_SYSTEM_SLIDER, ROLE_SYSTEM_SCROLLBAR, ROLE_SYSTEM_PROGRESSBAR});
    auto const size = isLong ? GetSize(GetPlace()) : SIZE{0, 0};
    auto const edit = FindWindow(GetEdit());
    bool const isText = edit || has({ROLE_SYSTEM_TEXT, ROLE_SYSTEM_SPINBUTTON});
    // Without an edit nobody knows, but it was so when people typed last.
    bool const hasLines = edit ? edit->Is(ES_MULTILINE)
                               : before[ATK_STATE_MULTI_LINE] || text.find(L'\n') < text.size();

    states[ATK_STATE_ENABLED] = states[ATK_STATE_SENSITIVE] = !is(STATE_SYSTEM_UNAVAILABLE);
    states[ATK_STATE_VISIBLE] = !is(STATE_SYSTEM_INVISIBLE);
    states[ATK_STATE_SHOWING] = !is(STATE_SYSTEM_INVISIBLE | STATE_SYSTEM_OFFSCREEN);
    states[ATK_STATE_ACTIVE] = mWindow && mWindow == GetActiveWindow();
    states[ATK_STATE_FOCUSABLE] = is(STATE_SYSTEM_FOCUSABLE);
    states[ATK_STATE_FOCUSED] = focused == this; // the system says it of all around it, too
    states[ATK_STATE_PRESSED] = is(STATE_SYSTEM_PRESSED);
    states[ATK_STATE_CHECKED] = is(STATE_SYSTEM_CHECKED);
    states[ATK_STATE_INDETERMINATE] = is(STATE_SYSTEM_MIXED);
    states[ATK_STATE_CHECKABLE] = has({ROLE_SYSTEM_CHECKBUTTON, ROLE_SYSTEM_RADIOBUTTON})
        || (mRole == ROLE_SYSTEM_MENUITEM && is(STATE_SYSTEM_CHECKED)) || HasCheckBox();
    states[ATK_STATE_SELECTABLE] = is(STATE_SYSTEM_SELECTABLE);
    states[ATK_STATE_SELECTED] = is(STATE_SYSTEM_SELECTED);
    states[ATK_STATE_MULTISELECTABLE] = is(STATE_SYSTEM_MULTISELECTABLE);
    states[ATK_STATE_EXPANDABLE] = is(STATE_SYSTEM_EXPANDED | STATE_SYSTEM_COLLAPSED);
    states[ATK_STATE_EXPANDED] = is(STATE_SYSTEM_EXPANDED);
    states[ATK_STATE_HAS_POPUP] = is(STATE_SYSTEM_HASPOPUP);
    states[ATK_STATE_READ_ONLY] = is(STATE_SYSTEM_READONLY);
    states[ATK_STATE_EDITABLE] = isText && !is(STATE_SYSTEM_READONLY | STATE_SYSTEM_UNAVAILABLE);
    states[ATK_STATE_SELECTABLE_TEXT] = isText;
    states[ATK_STATE_MULTI_LINE] = isText && hasLines;
    states[ATK_STATE_SINGLE_LINE] = isText && !hasLines;
    states[ATK_STATE_HORIZONTAL] = size.cx > size.cy;
    states[ATK_STATE_VERTICAL] = size.cx < size.cy;
    states[ATK_STATE_MANAGES_DESCENDANTS] = IsManagingChildren();
    states[ATK_STATE_TRANSIENT] = IsRow(); // then the bridge holds it for readers for a while
    // Else readers would hear of all that a dialog closes off, and again when that ends.
    if (is(STATE_SYSTEM_UNAVAILABLE) && IsBehindDialog())
        for (auto const usable :
            {ATK_STATE_ENABLED, ATK_STATE_SENSITIVE, ATK_STATE_FOCUSABLE, ATK_STATE_EDITABLE})
            states[usable] = before[usable];
    return states;
}

// The tree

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
    auto const parent = mChild ? Find(mObject) : Find(TakeFromFrame(AsAccessible(Adopt(found))));
    SetParent(*parent);
    return parent;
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

Ref<Node> Node::ReadChild(int index)
{
    auto const object = AskChild(*mObject, index);
    auto const child = object ? Find(object) : Find(mObject, index + 1);
    child->mIndex = index;
    child->SetParent(*this);
    return child;
}

std::vector<Ref<Node>> Node::ReadChildren(std::vector<Ref<Node>> const& before)
{
    std::vector<Ref<Node>> children;
    if (mObject) {
        LONG count = 0;
        if (!mChild)
            mObject->get_accChildCount(&count);
        for (int i = 0; i < count; ++i)
            children.push_back(ReadChild(i));
        return children;
    }
    // They stay in their order, whichever is in front.
    children = before;
    auto const isShown = [&](HWND handle) {
        auto const window = FindWindow(handle);
        return window && window->Is(WS_VISIBLE) && !IsEmpty(window->bounds);
    };
    children.erase(std::remove_if(children.begin(), children.end(),
                       [&](Ref<Node> const& child) { return !isShown(child->mWindow); }),
        children.end());
    for (auto* const window : std::vector<Window*>(GetRoot().children)) {
        auto const child = isShown(window->handle) ? Find(window->handle, OBJID_CLIENT) : nullptr;
        if (!child || std::find(children.begin(), children.end(), child) != children.end())
            continue;
        child->mWindow = window->handle;
        child->mFacts->name = child->ReadName();
        child->mFacts->states = child->ReadStates(child->mFacts->text, child->mFacts->states);
        child->SetParent(*this);
        children.push_back(child);
    }
    for (std::size_t i = 0; i < children.size(); ++i)
        children[i]->mIndex = static_cast<int>(i);
    return children;
}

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
    return isThere ? Find(TakeFromFrame(AsAccessible(Adopt(found.punkVal)))) : nullptr;
}

void Node::TellSelection()
{
    auto const parent = IsRow() ? GetParent() : nullptr;
    auto* const list = parent ? parent->mAtk : mAtk;
    if (ATK_IS_SELECTION(list))
        g_signal_emit_by_name(list, "selection-changed");
}

// Changing

HWND Node::GetEdit() const
{
    auto* const target = focused == this ? GetFocus() : nullptr;
    auto const window = FindWindow(target);
    return window && IsEdit(*window) ? target : nullptr;
}

bool Node::IsBehindDialog()
{
    Ref<Node> node = this;
    while (node && !node->mWindow)
        node = node->GetParent();
    return node && !IsWindowEnabled(node->mWindow);
}

// Behind a modal dialog readers change as little as people do.
void Node::Do(std::function<void()> deed)
{
    Post([self = Ref<Node>(this), deed = std::move(deed)] {
        if (self->mObject && !self->IsBehindDialog())
            deed();
    });
}

void Node::Act()
{
    Do([this] { mObject->accDoDefaultAction(MakeID(mChild)); });
}

void Node::Select(LONG flags)
{
    Do([this, flags] { mObject->accSelect(flags, MakeID(mChild)); });
}

void Node::SetText(std::wstring const& text)
{
    Do([this, text] { mObject->put_accValue(MakeID(mChild), std::wstring(text).data()); });
}

void Node::SelectText(std::size_t start, std::size_t end)
{
    Do([this, start, end] { SendMessageW(GetEdit(), EM_SETSEL, start, static_cast<LPARAM>(end)); });
}

// Of a password nobody knows the rest, so it can only be changed where people would type.
void Node::ReplaceText(std::size_t start, std::size_t end, std::wstring const& text)
{
    Do([this, start, end, text] {
        auto const state = AskNumber(&IAccessible::get_accState);
        if (state & (STATE_SYSTEM_READONLY | STATE_SYSTEM_UNAVAILABLE))
            return;
        if (auto* const edit = GetEdit()) {
            SendMessageW(edit, EM_SETSEL, start, static_cast<LPARAM>(end));
            SendMessageW(edit, EM_REPLACESEL, TRUE, reinterpret_cast<LPARAM>(text.c_str()));
        } else if (!(state & STATE_SYSTEM_PROTECTED)) {
            auto whole = ReadText();
            whole.replace(std::min(start, whole.size()), end - start, text);
            mObject->put_accValue(MakeID(mChild), whole.data());
        }
    });
}

RECT Node::GetTextPlace(std::size_t start, std::size_t end) const
{
    auto* const edit = GetEdit();
    if (!edit)
        return GetPlace();
    auto const find = [&](std::size_t at) {
        auto const found = SendMessageW(edit, EM_POSFROMCHAR, at, 0);
        return POINT{GET_X_LPARAM(found), GET_Y_LPARAM(found)};
    };
    RECT area = {};
    SendMessageW(edit, EM_GETRECT, 0, reinterpret_cast<LPARAM>(&area));
    auto const length = static_cast<std::size_t>(SendMessageW(edit, WM_GETTEXTLENGTH, 0, 0));
    auto const lines = static_cast<int>(SendMessageW(edit, EM_LINEFROMCHAR, length, 0));
    int const height = lines > 0 ? (find(length).y - find(0).y) / lines : GetHeight(area);
    auto const first = find(start), last = find(end - 1), next = find(end);
    auto const [left, right] = std::minmax({first.x, next.y == last.y ? next.x : last.x}); // Hebrew
    RECT place = {left, first.y, right, last.y + height};
    if (last.y != first.y) { // over all of the lines
        place.left = area.left;
        place.right = area.right;
    }
    place.right = std::max(place.right, place.left + 1);
    MapWindowPoints(edit, nullptr, reinterpret_cast<POINT*>(&place), 2);
    return place;
}

// Telling

void Node::BeginRound()
{
    toCompare = GetOrder().size();
    ++sRound;
}

bool Node::IsRoundOver()
{
    return toCompare == 0;
}

void Node::CompareSome()
{
    constexpr int kAtOnce = 500;

    auto& nodes = GetOrder();
    for (int i = 0; toCompare > 0 && i < kAtOnce; ++i) {
        auto next = nodes.upper_bound(lastCompared);
        if (next == nodes.end())
            next = nodes.begin(); // the program, which is always there
        --toCompare;
        lastCompared = next->first;
        Ref<Node> const node = next->second;
        node->ReadOnce();
        TellDifferences();
        if (node->IsLeftAlone())
            node->Unread();
    }
}

// A row out of view, such as after a search through a long list. Whoever still holds it may ask it
// again.
bool Node::IsLeftAlone() const
{
    constexpr std::chrono::seconds kPatience{15}; // for which the bridge holds rows for readers
    return IsRow() && !IsGone() && !mFacts->states[ATK_STATE_SHOWING] && focused != this
        && Clock::now() - mUsed > kPatience;
}

// As if nobody had ever asked what it says, nor what is in it. That holds itself, and the row.
void Node::Unread()
{
    if (!mFacts || IsGone() || focused == this)
        return;
    GetOrder().erase(mNumber);
    mSelf.reset();
    mTold.reset();
    auto const facts = std::move(mFacts);
    if (facts->children)
        for (auto const& part : *facts->children)
            part->Unread();
}

void Node::TellDifferences()
{
    while (!GetMet().empty())
        for (auto const& node : std::exchange(GetMet(), {}))
            node->Tell();
}

void Node::Compare()
{
    Read();
    TellDifferences();
}

void Node::ReadOnce()
{
    if (!mFacts || mRound != sRound)
        Read();
}

void Node::PrepareAnswer()
{
    mUsed = Clock::now();
    ReadOnce();
}

bool Node::Facts::operator==(Facts const& other) const
{
    auto const all = [](Facts const& facts) {
        return std::tie(facts.name, facts.description, facts.text, facts.start, facts.end,
            facts.caret, facts.states, facts.children);
    };
    return all(*this) == all(other);
}

Node::Facts Node::ReadFacts(Facts const& before)
{
    Facts facts;
    if (!IsAlive()) {
        // What is transient, too, the bridge never adds to its list again.
        facts.states.set(ATK_STATE_DEFUNCT).set(ATK_STATE_TRANSIENT);
        facts.children.emplace();
        return facts;
    }
    facts.name = ReadName();
    facts.description = Ask(&IAccessible::get_accDescription);
    facts.text = ReadText();
    facts.states = ReadStates(facts.text, before.states);
    // Readers speak of no other value than texts and numbers, such as a colour.
    bool const isSilent = !ATK_IS_TEXT(mAtk) && !ATK_IS_VALUE(mAtk) && !IsRow();
    if (isSilent && facts.states[ATK_STATE_FOCUSABLE] && facts.description.empty())
        facts.description = ToUtf8(facts.text);
    ReadSelection(facts, before);
    if (before.children)
        facts.children = ReadChildren(*before.children);
    return facts;
}

void Node::ReadSelection(Facts& facts, Facts const& before) const
{
    // It has them still when people come back, as far as its owner leaves the text.
    facts.start = std::min(before.start, facts.text.size());
    facts.end = std::min(before.end, facts.text.size());
    facts.caret = std::min(before.caret, facts.text.size());
    auto* const edit = ATK_IS_TEXT(mAtk) ? GetEdit() : nullptr;
    if (!edit)
        return;
    DWORD start = 0, end = 0;
    SendMessageW(edit, EM_GETSEL, reinterpret_cast<WPARAM>(&start), reinterpret_cast<LPARAM>(&end));
    facts.start = start;
    facts.end = end;
    facts.caret = GetCaretPlace(edit);
}

void Node::Read()
{
    mRound = sRound;
    mSelected.reset();
    if (IsGone())
        return;
    static Facts const none;
    auto facts = std::make_unique<Facts>(ReadFacts(mFacts ? *mFacts : none));
    if (!mFacts) {
        static unsigned long long last = 0;
        mNumber = ++last; // which no other ever has, also when this is gone and held yet
        GetOrder().emplace_hint(GetOrder().end(), mNumber, this);
        if (!IsRoundOver())
            ++toCompare; // behind the others
        mFacts = std::make_unique<Facts>(*facts); // nobody knew any, nor that it has the keys
        mFacts->states.reset(ATK_STATE_FOCUSED);
    }
    if (*facts == *mFacts)
        return;
    std::swap(facts, mFacts);
    if (mTold)
        return;
    mTold = std::move(facts);
    GetMet().emplace_back(this);
}

// Those who are told ask at once.
void Node::Tell()
{
    auto const before = std::move(mTold);
    if (!before)
        return;
    mUsed = Clock::now();
    if (mFacts->states[ATK_STATE_DEFUNCT]) {
        atk_object_notify_state_change(mAtk, ATK_STATE_DEFUNCT, TRUE);
        Forget();
        mSelf.reset();
        return;
    }
    if (before->name != mFacts->name)
        g_object_notify(G_OBJECT(mAtk), "accessible-name");
    if (before->description != mFacts->description)
        g_object_notify(G_OBJECT(mAtk), "accessible-description");
    TellStates(*before);
    TellText(*before);
    TellChildren(*before);
}

void Node::TellText(Facts const& before)
{
    auto const& now = mFacts->text;
    Change const change(before.text, now);
    if (ATK_IS_VALUE(mAtk) && before.text != now)
        g_object_notify(G_OBJECT(mAtk), "accessible-value");
    if (!ATK_IS_TEXT(mAtk))
        return;
    auto const tell = [&](char const* signal, std::wstring const& text, std::size_t length) {
        if (length)
            g_signal_emit_by_name(mAtk, signal, static_cast<int>(change.start),
                static_cast<int>(length), ToUtf8(text.substr(change.start, length)).c_str());
    };
    tell("text-remove", before.text, change.removed);
    tell("text-insert", now, change.added);
    if (before.start == mFacts->start && before.end == mFacts->end && before.caret == mFacts->caret)
        return;
    g_signal_emit_by_name(mAtk, "text-caret-moved", static_cast<int>(mFacts->caret));
    if (before.start != before.end || mFacts->start != mFacts->end)
        g_signal_emit_by_name(mAtk, "text-selection-changed");
}

void Node::TellStates(Facts const& before)
{
    auto const now = mFacts->states;
    auto const changed = before.states ^ now;
    for (std::size_t state = 0; changed.any() && state < changed.size(); ++state)
        if (changed[state])
            atk_object_notify_state_change(mAtk, state, now[state]);
}

void Node::TellChildren(Facts const& before)
{
    if (!before.children)
        return;
    auto const& now = *mFacts->children;
    Change const change(*before.children, now);
    auto const tell = [&](char const* signal, Ref<Node> const& child, std::size_t index) {
        g_signal_emit_by_name(mAtk, signal, static_cast<guint>(index), child->mAtk, nullptr);
    };
    for (auto i = change.start + change.removed; i-- > change.start;)
        tell("children-changed::remove", (*before.children)[i], i);
    for (auto i = change.start; i < change.start + change.added; ++i)
        tell("children-changed::add", now[i], i);
}

} // namespace platform
