// What an object says of itself

#include "platform/accessibility/window_object.h"
#include "platform/atspi/accessible.h"
#include "platform/atspi/node.h"
#include "platform/base/text.h"
#include "platform/user/window_internal.h"

#include <algorithm>
#include <map>
#include <tuple>

namespace platform {
namespace {

// Asks an object through IAccessible, or its window or edit, and turns the answers into what ATK
// knows: a role, a place and a Facts record. ReadFacts gathers the record in a fixed order,
// because the states look for line breaks in the text and the selection is cut to its length. The
// facts from before go in as well, since only the edit that has the keys can tell the selection
// and whether there are several lines. GetRole and GetPlace ask anew on each call.
AtkRole ToAtkRole(LONG role)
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
    auto const found = roles.find(role);
    // A role without an entry becomes unknown. Roles that also depend on a state or a window are
    // decided in GetRole before it comes here.
    return found == roles.end() ? ATK_ROLE_UNKNOWN : found->second;
}

std::wstring ReadEdit(HWND edit)
{
    std::wstring text(static_cast<std::size_t>(SendMessageW(edit, WM_GETTEXTLENGTH, 0, 0)), 0);
    // The count includes the closing null, which lands on the one that the string already keeps
    // behind its last character. An empty text thus passes a count of 1.
    SendMessageW(edit, WM_GETTEXT, text.size() + 1, reinterpret_cast<LPARAM>(text.data()));
    return text;
}

} // namespace

LONG Node::AskNumber(HRESULT (IAccessible::*question)(VARIANT, VARIANT*)) const
{
    VARIANT answer = {};
    // Without an object, or with any answer but S_OK, the result is 0, which callers read as a
    // state with no flag set.
    return mObject && (mObject.get()->*question)(MakeID(mChild), &answer) == S_OK ? answer.lVal : 0;
}

std::string Node::Ask(HRESULT (IAccessible::*question)(VARIANT, BSTR*)) const
{
    BSTR answer = nullptr;
    // An answer of S_OK with a null string counts as empty, too.
    if (!mObject || (mObject.get()->*question)(MakeID(mChild), &answer) != S_OK || !answer)
        return {};
    auto text = ToUtf8(answer);
    // The string belongs to the caller, so it is freed once its UTF-8 copy is made.
    SysFreeString(answer);
    return text;
}

bool Node::IsAlive() const
{
    VARIANT answer = {};
    if (IsGone())
        return false;
    // The program's own node has no object and counts as alive. For others one answer is enough,
    // either the role or the state.
    return !mObject || mObject->get_accRole(MakeID(mChild), &answer) == S_OK
        || mObject->get_accState(MakeID(mChild), &answer) == S_OK;
}

bool Node::HasKeys()
{
    if (AskNumber(&IAccessible::get_accState) & STATE_SYSTEM_FOCUSED)
        return true;
    // Climbs while each parent is a list, a row or a group. A check box in a row of a focused list
    // has the keys because its row has them, and the row because the list does.
    auto const parent = GetParent();
    bool const isPart = parent
        && (parent->IsManagingChildren() || parent->IsRow()
            || parent->mRole == ROLE_SYSTEM_GROUPING);
    return isPart && !IsEmpty(GetPlace()) && parent->HasKeys(); // without a place it was taken out
}

AtkRole Node::GetRole() const
{
    if (!mObject)
        return ATK_ROLE_APPLICATION;
    auto const window = FindWindow(mWindow);
    // Windows are decided first, by their styles alone. One without a caption is a plain window
    // even if it has an owner, and one with a caption is a dialog only if it has an owner.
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
    // An item that isn't checked stays a plain menu item, and ReadStates calls it checkable by the
    // same rule.
    if (mRole == ROLE_SYSTEM_MENUITEM && state & STATE_SYSTEM_CHECKED)
        return ATK_ROLE_CHECK_MENU_ITEM;
    if (mRole == ROLE_SYSTEM_PUSHBUTTON && state & STATE_SYSTEM_SELECTABLE) // it stays down
        return ATK_ROLE_TOGGLE_BUTTON;
    if (mRole == ROLE_SYSTEM_LISTITEM && HasCheckBox()) // else nobody says that people check it
        return ATK_ROLE_CHECK_BOX;
    return ToAtkRole(mRole);
}

RECT Node::GetPlace() const
{
    RECT place = {};
    // accLocation gives a size instead of the far corner, so left 10 and width 30 become right 40.
    LONG width = 0, height = 0;
    if (mWindow)
        GetWindowRect(mWindow, &place);
    else if (mObject
        && mObject->accLocation(&place.left, &place.top, &width, &height, MakeID(mChild)) == S_OK)
        place = MakeRect(GetOrigin(place), {width, height});
    return place;
}

// What readers are told of when it changes

bool Node::Facts::operator==(Facts const& other) const
{
    // A field that is missing from this list could change without the comparison noticing.
    auto const all = [](Facts const& facts) {
        return std::tie(facts.name, facts.description, facts.text, facts.start, facts.end,
            facts.caret, facts.states, facts.children);
    };
    return all(*this) == all(other);
}

Node::Facts Node::ReadFacts(Facts const& before)
{
    Facts facts;
    // GoOn gets one chance to revive the node, and only if it is still dead after that do the
    // facts say so.
    if (!IsAlive())
        GoOn();
    if (!IsAlive()) {
        // What is transient, too, the bridge never adds to its list again.
        facts.states.set(ATK_STATE_DEFUNCT).set(ATK_STATE_TRANSIENT);
        // The list is empty rather than missing, so CountChildren won't ask a dead object for its
        // children.
        facts.children.emplace();
        return facts;
    }
    if (IsRow())
        mSiblings = CountSiblings();
    facts.name = ReadName();
    facts.description = Ask(&IAccessible::get_accDescription);
    facts.text = ReadText();
    facts.states = ReadStates(facts.text, before.states);
    // Readers speak of no other value than texts and numbers, such as a colour.
    bool const isSilent = !ATK_IS_TEXT(mAtk) && !ATK_IS_VALUE(mAtk) && !IsRow();
    // A focusable button with the value "Red" and no description is described as "Red". A
    // description of its own comes first.
    if (isSilent && facts.states[ATK_STATE_FOCUSABLE] && facts.description.empty())
        facts.description = ToUtf8(facts.text);
    // Needs facts.text to be filled, because the old positions are cut to its length.
    ReadSelection(facts, before);
    // Children are read again only if they were read before, which CountChildren does when
    // somebody first asks. The old list lets ReadChild carry known nodes on.
    if (before.children)
        facts.children = ReadChildren(*before.children);
    return facts;
}

std::string Node::ReadName() const
{
    // GLib returns null while no program name is set, and a string can't be made from null.
    if (!mObject)
        return g_get_prgname() ? g_get_prgname() : "";
    auto const window = FindWindow(mWindow);
    // The window's own text comes first, and the object is asked only if that is empty.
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
    // One bullet for each character keeps the positions right. A third letter turns two bullets
    // into three, which TellText reports as one inserted at 2.
    return isHidden ? std::wstring(text.size(), L'\u2022') : text;
}

void Node::ReadSelection(Facts& facts, Facts const& before) const
{
    // It has them still when people come back, as far as its owner leaves the text.
    facts.start = std::min(before.start, facts.text.size());
    // An old selection from 5 to 8 becomes 5 to 6 when the text is now 6 long.
    facts.end = std::min(before.end, facts.text.size());
    facts.caret = std::min(before.caret, facts.text.size());
    auto* const edit = ATK_IS_TEXT(mAtk) ? GetEdit() : nullptr;
    if (!edit)
        return;
    DWORD start = 0, end = 0;
    // The bounds come back through the pointers, as the return value has only 16 bits for each.
    SendMessageW(edit, EM_GETSEL, reinterpret_cast<WPARAM>(&start), reinterpret_cast<LPARAM>(&end));
    facts.start = start;
    facts.end = end;
    // EM_GETSEL doesn't say at which end of the selection the caret is, so it is asked for
    // separately.
    facts.caret = GetCaretPlace(edit);
}

bool Node::HasCheckBox() const
{
    LONG count = 0;
    // Only a row that is an object itself can have parts to look through. One that is a numbered
    // part of its list has none.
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
    // True if at least one of the wanted flags is set, not only if all are.
    auto const is = [&](LONG wanted) { return (state & wanted) != 0; };
    auto const has = [&](std::initializer_list<LONG> wanted) {
        return std::find(wanted.begin(), wanted.end(), mRole) != wanted.end();
    };
    // Only these have a direction, so only these are asked for their place. The others keep a size
    // of zero, and like a square they are neither horizontal nor vertical.
    bool const isLong = has({ROLE_SYSTEM_SLIDER, ROLE_SYSTEM_SCROLLBAR, ROLE_SYSTEM_PROGRESSBAR});
    auto const size = isLong ? GetSize(GetPlace()) : SIZE{0, 0};
    auto const edit = FindWindow(GetEdit());
    // An edit that has the keys makes it a text whatever its role, as in a combo box that people
    // can type in.
    bool const isText = edit || has({ROLE_SYSTEM_TEXT, ROLE_SYSTEM_SPINBUTTON});
    // Without an edit nobody knows, but it was so when people typed last.
    bool const hasLines = edit ? edit->Is(ES_MULTILINE)
                               : before[ATK_STATE_MULTI_LINE] || text.find(L'\n') < text.size();

    states[ATK_STATE_ENABLED] = states[ATK_STATE_SENSITIVE] = !is(STATE_SYSTEM_UNAVAILABLE);
    states[ATK_STATE_VISIBLE] = !is(STATE_SYSTEM_INVISIBLE);
    states[ATK_STATE_SHOWING] = !is(STATE_SYSTEM_INVISIBLE | STATE_SYSTEM_OFFSCREEN);
    // Without the first check, a node that has no window would count as active while no window is,
    // since both are null.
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
    // Either flag shows that it can open, while EXPANDED alone tells whether it is open now.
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

} // namespace platform
