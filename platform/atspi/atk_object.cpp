// The objects of ATK behind which the nodes stand

#include "platform/accessibility/window_object.h"
#include "platform/atspi/node.h"
#include "platform/atspi/pieces.h"
#include "platform/base/rects.h"
#include "platform/base/text.h"
#include "zylui/platform/desktop/settings.h"
#include "zylui/platform/user/constants.h"
#include "zylui/platform/user/user.h"

#include <algorithm>
#include <cmath>
#include <cwctype>
#include <map>
#include <tuple>

namespace platform {
namespace {

// Shows ATK each Node as a GObject, whose class and interface functions turn ATK's questions into
// calls on the node. GetType registers a type for a role when it is first needed, with the
// interfaces that GetInterfaces names for it, and MakeAtkObject makes the object and ties the node
// to it. Answers go through Get, which first has the node read what its object says in this round.
// Texts and places are worked out here from the node's wide text and screen rectangles. There is
// one reference count for both, that of the GObject, and Finalize deletes the node with it.
struct Shell {
    // Has to stay first: ATK's pointer to the object and the one to the Shell are the same
    // address, and the casts rely on that.
    AtkObject base;
    // Owned, though set only after g_object_new has returned. Finalize deletes it.
    Node* node;
};

// Neither reads the node nor marks it as used, which Finalize and Node::From need. The pointer
// must be to an object from MakeAtkObject, for nothing checks it.
Node* GetNode(void* object)
{
    return static_cast<Shell*>(object)->node;
}

// After PrepareAnswer the node has its facts, which its getters dereference without a check.
// Within one round it reads once, so calling this several times in one answer is cheap.
Node& Get(void* object) // as it is now, for somebody who asks
{
    auto* const node = GetNode(object);
    node->PrepareAnswer();
    return *node;
}

// The Ref gives up its own count when the caller is done with it, so the reader needs one more.
// Null stays null, which ATK takes for nothing there.
AtkObject* Give(Ref<Node> const& node) // a new reference, as most callers want it
{
    return node ? ATK_OBJECT(g_object_ref(node->GetAtk())) : nullptr;
}

// What ATK does not free lives as long as the object.
char const* Keep(void* object, char const* name, std::string const& text)
{
    // Setting the same name again frees the string before it, so a pointer given out holds until
    // the next call with that name. Different answers need different names.
    g_object_set_data_full(G_OBJECT(object), name, g_strdup(text.c_str()), g_free);
    return text.empty() ? nullptr : static_cast<char*>(g_object_get_data(G_OBJECT(object), name));
}

// Of the whole

gpointer parentClass = nullptr;

void Finalize(GObject* object)
{
    // When this runs the last Ref<Node> is gone too, as those count on this object. The pointer is
    // fetched before the parent class takes the object apart. Deleting the node takes it out of
    // the tables by which Node::Find would still find it.
    auto const* const node = GetNode(object);
    G_OBJECT_CLASS(parentClass)->finalize(object);
    delete node;
}

AtkStateSet* GiveStates(AtkObject* object)
{
    auto* const set = atk_state_set_new();
    auto const& states = Get(object).GetStates();
    // Bit n stands for the AtkStateType of value n, so the position is the state.
    for (std::size_t state = 0; state < states.size(); ++state)
        if (states[state])
            atk_state_set_add_state(set, static_cast<AtkStateType>(state));
    return set;
}

// In the punctuation of the user's language, with a unit behind it
double ToNumber(std::wstring text)
{
    // "75,5 %" becomes "75.5 %", of which g_ascii_strtod reads 75.5 and stops at the space. It
    // wants a point whatever the locale is. Text without a digit, sign or point gives 0.
    std::replace(text.begin(), text.end(), L',', L'.');
    auto const start = text.find_first_of(L"-.0123456789");
    return start < text.size() ? g_ascii_strtod(ToUtf8(text.substr(start)).c_str(), nullptr) : 0;
}

// What readers say of a control's value, in place of a bare number
AtkAttributeSet* GiveAttributes(AtkObject* object)
{
    auto const& text = Get(object).GetText();
    // Controls with the text interface already show their contents there.
    if (text.empty() || ATK_IS_TEXT(object))
        return nullptr;
    auto* const attribute = g_new(AtkAttribute, 1);
    // The system counts levels from 0, readers from 1: a value of "0" is told as level 1, "2" as
    // level 3.
    bool const isRow = Get(object).GetRole() == ATK_ROLE_TREE_ITEM; // whose value is its level
    *attribute = isRow ? AtkAttribute{g_strdup("level"),
                     g_strdup_printf("%d", static_cast<int>(ToNumber(text)) + 1)}
                       : AtkAttribute{g_strdup("valuetext"), g_strdup(ToUtf8(text).c_str())};
    // The caller frees the list with the attribute and both strings, so all of them are allocated
    // anew with GLib.
    return g_slist_append(nullptr, attribute);
}

void FillClass(void* type, void*)
{
    // Runs once for each role's type. All of these derive directly from ATK_TYPE_OBJECT, so each
    // run stores the same pointer and one variable is enough.
    parentClass = g_type_class_peek_parent(type);
    G_OBJECT_CLASS(type)->finalize = Finalize;
    auto& object = *ATK_OBJECT_CLASS(type);
    // The pointer leads into the node's facts and is not for the caller to free. It holds until a
    // later read replaces them.
    object.get_name = [](AtkObject* self) { return Get(self).GetName().c_str(); };
    object.get_description = [](AtkObject* self) { return Get(self).GetDescription().c_str(); };
    object.get_role = [](AtkObject* self) { return Get(self).GetRole(); };
    // Not with Give: ATK takes no reference from this function, so one added here would never be
    // released.
    object.get_parent = [](AtkObject* self) {
        auto const parent = Get(self).GetParent();
        return parent ? parent->GetAtk() : nullptr;
    };
    object.get_index_in_parent = [](AtkObject* self) { return Get(self).GetIndex(); };
    object.get_n_children = [](AtkObject* self) { return Get(self).CountChildren(); };
    object.ref_child = [](AtkObject* self, int index) { return Give(Get(self).GetChild(index)); };
    object.ref_state_set = GiveStates;
    object.get_attributes = GiveAttributes;
}

// Places and focus

RECT GetPlace(AtkObject* object, AtkCoordType type)
{
    // For a window at (100, 50), a panel in it at (110, 80) and a button in that at (115, 90), the
    // button is at (115, 90) on the screen, (5, 10) in its parent and (15, 40) in its window.
    auto const place = Get(object).GetPlace();
    if (type == ATK_XY_SCREEN)
        return place;
    auto const program = Node::GetProgram();
    auto around = Get(object).GetParent();
    // With no parent there is nothing to measure from, and a window's parent is the program, so
    // both keep their place on the screen.
    if (!around || (around == program && type == ATK_XY_PARENT))
        return place;
    // Climbs to the ancestor right below the program, which is the window, or to the topmost one
    // if the program is not above it.
    while (type == ATK_XY_WINDOW && around->GetParent() && around->GetParent() != program)
        around = around->GetParent();
    if (around == program) // it is a window itself
        return MakeRect({0, 0}, GetSize(place));
    auto const origin = GetOrigin(around->GetPlace());
    return place + POINT{-origin.x, -origin.y};
}

// What is to be added to a place on the screen
POINT GetOffset(void* self, AtkCoordType from)
{
    // For the button at (115, 90) in a window at (100, 50) this is (15, 40) - (115, 90) = (-100,
    // -50). Adding it leads from the screen to what the reader uses, subtracting it leads back.
    return GetOrigin(GetPlace(ATK_OBJECT(self), from)) - GetOrigin(Get(self).GetPlace());
}

void FillComponent(void* type, void*)
{
    auto& component = *static_cast<AtkComponentIface*>(type);
    component.get_extents = [](AtkComponent* self, int* x, int* y, int* width, int* height,
                                AtkCoordType from) {
        auto const place = GetPlace(ATK_OBJECT(self), from);
        *x = place.left;
        *y = place.top;
        *width = GetWidth(place);
        *height = GetHeight(place);
    };
    component.ref_accessible_at_point = [](AtkComponent* self, int x, int y, AtkCoordType from) {
        constexpr int kFarthest = 1'000'000; // that anything is, though readers may ask for more
        // Limited before the subtraction below, in which numbers near the ends of int would
        // overflow.
        POINT const point = {
            std::clamp(x, -kFarthest, kFarthest), std::clamp(y, -kFarthest, kFarthest)};
        return Give(Get(self).FindAt(point - GetOffset(self, from)));
    };
    component.grab_focus = [](AtkComponent* self) -> gboolean {
        Get(self).Select(SELFLAG_TAKEFOCUS | SELFLAG_TAKESELECTION);
        // Select waits for the program's next message, so whether the focus really came is not
        // known yet. The answer is whether it can.
        return Get(self).GetStates()[ATK_STATE_FOCUSABLE];
    };
}

// What a press does

char const* GetActionName(AtkAction* self, int index) // there is one at most
{
    // An empty answer becomes null in Keep, and by that get_n_actions and do_action know that
    // there is nothing to press.
    return index == 0 ? Keep(self, "action", Get(self).Ask(&IAccessible::get_accDefaultAction))
                      : nullptr;
}

void FillAction(void* type, void*)
{
    auto& action = *static_cast<AtkActionIface*>(type);
    action.get_n_actions = [](AtkAction* self) { return GetActionName(self, 0) ? 1 : 0; };
    action.get_name = action.get_localized_name = GetActionName;
    action.get_keybinding = [](AtkAction* self, int) {
        return Keep(self, "shortcut", Get(self).Ask(&IAccessible::get_accKeyboardShortcut));
    };
    action.do_action = [](AtkAction* self, int index) -> gboolean {
        bool const acts = GetActionName(self, index);
        if (acts)
            Get(self).Act();
        // Says that there was something to do, not that it is done: Act waits for the next
        // message.
        return acts;
    };
}

// Values

void FillValue(void* type, void*)
{
    auto& value = *static_cast<AtkValueIface*>(type);
    value.get_value_and_text = [](AtkValue* self, double* number, char** text) {
        *number = ToNumber(Get(self).GetText());
        if (text)
            *text = g_strdup(ToUtf8(Get(self).GetText()).c_str());
    };
    value.get_range = [](AtkValue* self) { // of others nobody tells
        auto const role = Get(self).GetRole();
        bool const isPercent = role == ATK_ROLE_PROGRESS_BAR || role == ATK_ROLE_SCROLL_BAR
            || role == ATK_ROLE_SEPARATOR;
        // A scroll bar gets 0 to 100, a slider 0 to 0.
        return atk_range_new(0, isPercent ? 100 : 0, nullptr);
    };
    value.set_value = [](AtkValue* self, double number) {
        // Infinity and NaN would be written into the control as words.
        if (!std::isfinite(number))
            return;
        char text[G_ASCII_DTOSTR_BUF_SIZE];
        // Formatted with a point in any locale, which is then exchanged for the user's sign: 0.5
        // is typed as "0,5" where that is a comma. With 15 digits 0.1 stays "0.1", while 17 would
        // show 0.10000000000000001.
        auto written = FromUtf8(g_ascii_formatd(text, sizeof text, "%.15g", number));
        std::replace(written.begin(), written.end(), L'.', GetSystemSettings().decimalPoint);
        Get(self).SetText(written);
    };
}

// Choices

void FillSelection(void* type, void*)
{
    auto& selection = *static_cast<AtkSelectionIface*>(type);
    selection.get_selection_count = [](AtkSelection* self) { return Get(self).CountSelected(); };
    selection.ref_selection = [](AtkSelection* self, int index) {
        return Give(Get(self).GetSelected(index));
    };
    selection.is_child_selected = [](AtkSelection* self, int index) -> gboolean {
        auto const child = Get(self).GetChild(index);
        // Through Get, not from the child directly: a row that nobody has asked yet has no facts,
        // and GetStates would dereference null.
        return child && Get(child->GetAtk()).GetStates()[ATK_STATE_SELECTED];
    };
    selection.add_selection = [](AtkSelection* self, int index) -> gboolean {
        // Where several can be chosen the child joins the others, elsewhere it takes their place.
        bool const several = Get(self).GetStates()[ATK_STATE_MULTISELECTABLE];
        auto const child = Get(self).GetChild(index);
        if (child)
            child->Select(several ? SELFLAG_ADDSELECTION : SELFLAG_TAKESELECTION);
        return child != nullptr;
    };
    // Here the index counts the selected ones, not the children as in add_selection: with rows 3
    // and 7 selected, 1 means the second of these two.
    selection.remove_selection = [](AtkSelection* self, int index) -> gboolean {
        auto const selected = Get(self).GetSelected(index);
        if (selected)
            selected->Select(SELFLAG_REMOVESELECTION);
        return selected != nullptr;
    };
}

// Texts

std::wstring const& GetText(void* self)
{
    return Get(self).GetText();
}

// Places count characters of the wide text, so it is cut before it becomes UTF-8, where one may
// take several bytes. The start must not lie behind the text, or substr throws. The caller frees
// the copy.
char* Copy(AtkText* self, Piece piece)
{
    return g_strdup(ToUtf8(GetText(self).substr(piece.start, piece.end - piece.start)).c_str());
}

// A negative place means the end.
std::size_t ToPlace(AtkText* self, int offset)
{
    // The result is from 0 to the length, so it is fit for Copy. In "hello", -1 and 99 both give
    // 5, and 3 stays 3.
    auto const length = GetText(self).size();
    return offset < 0 ? length : std::min(static_cast<std::size_t>(offset), length);
}

// Of places in a row, all behind the first for which it is true are like that. It is the end where
// none is.
template <class Is> std::size_t FindFirst(Piece places, Is const& is)
{
    // All before start are false, and all from end on are true or out of range. In {0, 8} with 5
    // as the first true one it asks for 4, 6 and 5. The end itself is never asked for, and few
    // questions matter, as each may be a message to an edit.
    while (places.start < places.end) {
        auto const middle = (places.start + places.end) / 2;
        if (is(middle))
            places.end = middle;
        else
            places.start = middle + 1;
    }
    return places.start;
}

Piece FindPiece(AtkText* self, std::size_t place, PieceKind kind)
{
    auto const piece = platform::FindPiece(GetText(self), place, kind);
    auto* const edit = Get(self).GetEdit();
    if (kind != PieceKind::Line || !edit)
        return piece;
    // Where people type, long lines are broken.
    auto const getLine = [&](std::size_t at) { return SendMessageW(edit, EM_LINEFROMCHAR, at, 0); };
    auto const line = getLine(place);
    return {FindFirst({piece.start, place}, [&](std::size_t at) { return getLine(at) >= line; }),
        FindFirst({place, piece.end}, [&](std::size_t at) { return getLine(at) > line; })};
}

// Starts and ends of words or sentences make no difference here: both give the same whole piece.
// What is left, such as the line boundaries, is a line.
PieceKind ToKind(AtkTextBoundary boundary)
{
    switch (boundary) {
    case ATK_TEXT_BOUNDARY_CHAR:
        return PieceKind::Character;
    case ATK_TEXT_BOUNDARY_WORD_START:
    case ATK_TEXT_BOUNDARY_WORD_END:
        return PieceKind::Word;
    case ATK_TEXT_BOUNDARY_SENTENCE_START:
    case ATK_TEXT_BOUNDARY_SENTENCE_END:
        return PieceKind::Sentence;
    default:
        return PieceKind::Line;
    }
}

char* Give(AtkText* self, Piece piece, int* start, int* end)
{
    *start = static_cast<int>(piece.start);
    *end = static_cast<int>(piece.end);
    return Copy(self, piece);
}

// The caller works out the offset once, since that climbs through the parents, while a search
// calls this for many characters.
AtkTextRectangle GetTextPlace(AtkText* self, Piece piece, POINT offset)
{
    auto const place = Get(self).GetTextPlace(piece.start, piece.end) + offset;
    return {place.left, place.top, GetWidth(place), GetHeight(place)};
}

// The lines that an area reaches. Without this and the place of a range, ATK asks for that of each
// character, up to the end that a reader names, however far that is.
AtkTextRange** GetRanges(AtkText* self, AtkTextRectangle const& area, POINT offset)
{
    // Searches by halves, which needs characters further on in the text never to be higher up on
    // the screen.
    auto const findFirst = [&](auto const& isBelow) {
        return FindFirst({0, GetText(self).size()}, [&](std::size_t at) {
            return isBelow(GetTextPlace(self, {at, at + 1}, offset));
        });
    };
    // Wider than int, since a reader's area may reach so far that the sum would overflow.
    auto const top = static_cast<long long>(area.y), bottom = top + area.height;
    // With lines of 20 at 0, 20, 40 and 60 and an area from 30 to 50, it starts with the line at
    // 20, the first to end below 30, and stops before the one at 60. Left and right do not count.
    Piece const piece = {findFirst([&](auto const& place) { return place.y + place.height > top; }),
        findFirst([&](auto const& place) { return place.y >= bottom; })};
    // Zeroed, so the null behind the range ends the array, and an area without text gives an empty
    // one rather than null.
    auto** const ranges = g_new0(AtkTextRange*, 2); // with an end
    if (piece.start < piece.end) {
        ranges[0] = g_new(AtkTextRange, 1);
        *ranges[0] = {GetTextPlace(self, piece, offset), static_cast<int>(piece.start),
            static_cast<int>(piece.end), Copy(self, piece)};
    }
    return ranges;
}

void FillText(void* type, void*)
{
    auto& text = *static_cast<AtkTextIface*>(type);
    text.get_text = [](AtkText* self, int start, int end) {
        auto const last = ToPlace(self, end);
        // A start behind the end gives an empty text: 5 to 2 becomes {2, 2}. Otherwise the length
        // in Copy would wrap around.
        return Copy(self, {std::min(ToPlace(self, start), last), last});
    };
    text.get_character_count = [](AtkText* self) { return static_cast<int>(GetText(self).size()); };
    text.get_character_at_offset = [](AtkText* self, int offset) {
        // At the end this is the terminating zero of c_str, so no check is needed.
        return static_cast<gunichar>(GetText(self).c_str()[ToPlace(self, offset)]);
    };
    text.get_string_at_offset = [](AtkText* self, int offset, AtkTextGranularity granularity,
                                    int* start, int* end) {
        // In the order of AtkTextGranularity, which is the index. A paragraph is answered like a
        // line, and larger values are held to the last entry.
        PieceKind const kinds[] = {PieceKind::Character, PieceKind::Word, PieceKind::Sentence,
            PieceKind::Line, PieceKind::Line};
        auto const kind = std::min<std::size_t>(granularity, std::size(kinds) - 1);
        return Give(self, FindPiece(self, ToPlace(self, offset), kinds[kind]), start, end);
    };
    text.get_text_at_offset = [](AtkText* self, int offset, AtkTextBoundary boundary, int* start,
                                  int* end) {
        return Give(self, FindPiece(self, ToPlace(self, offset), ToKind(boundary)), start, end);
    };
    text.get_text_before_offset = [](AtkText* self, int offset, AtkTextBoundary boundary,
                                      int* start, int* end) {
        auto const kind = ToKind(boundary);
        auto const here = FindPiece(self, ToPlace(self, offset), kind).start;
        // One before the start is the last character of the piece before: from 50 in a line of 40
        // to 80 it looks at 39. At 0 there is none, and subtracting would wrap around.
        return Give(self, here ? FindPiece(self, here - 1, kind) : Piece{0, 0}, start, end);
    };
    text.get_text_after_offset = [](AtkText* self, int offset, AtkTextBoundary boundary, int* start,
                                     int* end) {
        auto const kind = ToKind(boundary);
        auto const next = FindPiece(self, ToPlace(self, offset), kind).end;
        bool const isLast = next == GetText(self).size();
        // Behind the last piece comes an empty one at the end of the text, not the last one again.
        return Give(self, isLast ? Piece{next, next} : FindPiece(self, next, kind), start, end);
    };
    text.get_run_attributes = [](AtkText* self, int, int* start, int* end) -> AtkAttributeSet* {
        *start = 0; // all looks the same
        *end = static_cast<int>(GetText(self).size());
        return nullptr;
    };
    text.get_character_extents = [](AtkText* self, int offset, int* x, int* y, int* width,
                                     int* height, AtkCoordType from) {
        auto const place = ToPlace(self, offset);
        auto const found = GetTextPlace(self, {place, place + 1}, GetOffset(self, from));
        std::tie(*x, *y, *width, *height) = std::tuple(found.x, found.y, found.width, found.height);
    };
    text.get_bounded_ranges = [](AtkText* self, AtkTextRectangle* area, AtkCoordType from,
                                  AtkTextClipType, AtkTextClipType) {
        return GetRanges(self, *area, GetOffset(self, from));
    };
    text.get_range_extents = [](AtkText* self, int start, int end, AtkCoordType from,
                                 AtkTextRectangle* found) {
        // At least one character wide, so that an empty or reversed range has a place too: 5 to 5
        // asks for {5, 6}.
        auto const first = ToPlace(self, start);
        *found = GetTextPlace(
            self, {first, std::max(ToPlace(self, end), first + 1)}, GetOffset(self, from));
    };
    text.get_caret_offset = [](AtkText* self) { return static_cast<int>(Get(self).GetCaret()); };
    text.get_n_selections = [](AtkText* self) {
        // A caret alone has the same start and end and is no selection.
        return Get(self).GetStart() == Get(self).GetEnd() ? 0 : 1;
    };
    text.get_selection = [](AtkText* self, int, int* start, int* end) {
        return Give(self, {Get(self).GetStart(), Get(self).GetEnd()}, start, end);
    };
    text.set_caret_offset = [](AtkText* self, int offset) -> gboolean {
        // An empty selection is a caret. It is set later, so the answer tells only whether there
        // is an edit to take it.
        Get(self).SelectText(ToPlace(self, offset), ToPlace(self, offset));
        return Get(self).GetEdit() != nullptr;
    };
    text.add_selection = [](AtkText* self, int start, int end) -> gboolean {
        Get(self).SelectText(ToPlace(self, start), ToPlace(self, end));
        return Get(self).GetEdit() != nullptr;
    };
    text.set_selection = [](AtkText* self, int, int start, int end) {
        // There is one selection at most, so its number is ignored and setting it is the same as
        // adding one.
        return atk_text_add_selection(self, start, end);
    };
    text.remove_selection = [](AtkText* self, int) {
        // Putting the caret where it already is leaves nothing selected.
        return atk_text_set_caret_offset(self, static_cast<int>(Get(self).GetCaret()));
    };
}

void FillEditableText(void* type, void*)
{
    auto& editable = *static_cast<AtkEditableTextIface*>(type);
    editable.set_text_contents = [](AtkEditableText* self, char const* text) {
        Get(self).SetText(FromUtf8(text));
    };
    editable.insert_text = [](AtkEditableText* self, char const* added, int length, int* place) {
        auto const at = ToPlace(ATK_TEXT(self), *place);
        // Some give -1 for all of it, or more than there is.
        auto const characters =
            FromUtf8(std::string(added).substr(0, static_cast<std::size_t>(length)));
        // The length counts bytes and was applied before decoding, but the place moves by
        // characters: an "é" of two bytes moves it by 1. It is reckoned, not read back, since the
        // change waits.
        Get(self).ReplaceText(at, at, characters);
        *place = static_cast<int>(at + characters.size());
    };
    editable.delete_text = [](AtkEditableText* self, int start, int end) {
        auto const first = ToPlace(ATK_TEXT(self), start);
        // An end before the start deletes nothing, and a negative one deletes up to the end of the
        // text.
        Get(self).ReplaceText(first, std::max(ToPlace(ATK_TEXT(self), end), first), L"");
    };
}

// Readers take an interface for a promise, so each role has only its own.
struct Interface {
    GType type;
    GInterfaceInfo info;
    // Roles of the system, not of ATK, compared with the number that MakeAtkObject is given.
    std::vector<LONG> roles; // none: all
};

// A role may be in several: a spin button is a value and an editable text, a combo box a selection
// and a text that cannot be edited through ATK. The window interface has nothing to fill, as it
// brings only signals.
std::vector<Interface> const& GetInterfaces()
{
    static std::vector<Interface> const interfaces = {
        {ATK_TYPE_COMPONENT, {FillComponent, nullptr, nullptr}, {}},
        {ATK_TYPE_ACTION, {FillAction, nullptr, nullptr}, {}},
        {ATK_TYPE_VALUE, {FillValue, nullptr, nullptr},
            {ROLE_SYSTEM_SLIDER, ROLE_SYSTEM_SCROLLBAR, ROLE_SYSTEM_DIAL, ROLE_SYSTEM_SPINBUTTON,
                ROLE_SYSTEM_PROGRESSBAR, ROLE_SYSTEM_SEPARATOR}},
        {ATK_TYPE_SELECTION, {FillSelection, nullptr, nullptr},
            {ROLE_SYSTEM_LIST, ROLE_SYSTEM_OUTLINE, ROLE_SYSTEM_COMBOBOX, ROLE_SYSTEM_PAGETABLIST}},
        {ATK_TYPE_TEXT, {FillText, nullptr, nullptr},
            {ROLE_SYSTEM_TEXT, ROLE_SYSTEM_SPINBUTTON, ROLE_SYSTEM_COMBOBOX}},
        {ATK_TYPE_EDITABLE_TEXT, {FillEditableText, nullptr, nullptr},
            {ROLE_SYSTEM_TEXT, ROLE_SYSTEM_SPINBUTTON}},
        {ATK_TYPE_WINDOW, {nullptr, nullptr, nullptr},
            {ROLE_SYSTEM_CLIENT, ROLE_SYSTEM_DIALOG, ROLE_SYSTEM_MENUPOPUP}},
    };
    return interfaces;
}

GType GetType(LONG role)
{
    static std::map<LONG, GType> types;
    // A new entry is 0, which no registered type has. Types last as long as the program and their
    // names must be unique, so each role is registered once, with its number in the name.
    auto& type = types[role];
    if (type)
        return type;
    type =
        g_type_register_static_simple(ATK_TYPE_OBJECT, ("ZyluiNode" + std::to_string(role)).c_str(),
            sizeof(AtkObjectClass), FillClass, sizeof(Shell), nullptr, GTypeFlags(0));
    // Before the first object of the type is made, as its class has to know its interfaces by
    // then. That is why a node keeps its role for good.
    for (auto const& [interface, info, roles] : GetInterfaces())
        if (roles.empty() || std::find(roles.begin(), roles.end(), role) != roles.end())
            g_type_add_interface_static(type, interface, &info);
    return type;
}

} // namespace

AtkObject* MakeAtkObject(Node& node, LONG role)
{
    // Called while the node is still being constructed, so this stores its address and asks it
    // nothing. The first reference goes to the caller, and Node::Find takes it over without adding
    // another.
    auto* const shell = static_cast<Shell*>(g_object_new(GetType(role), nullptr));
    shell->node = &node;
    return &shell->base;
}

// Reads nothing and does not count as a question from a reader, unlike Get. The object has to come
// from MakeAtkObject.
Ref<Node> Node::From(AtkObject* object)
{
    return GetNode(object);
}

} // namespace platform
