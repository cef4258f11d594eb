/*
 * Builds a page of text fields in two columns, a field of many lines and two search boxes. A
 * placer sets each labelled field below the one before and ties it to a shared line of text, where
 * the field's notices show. The search boxes are tied to that line as well, and each also has a
 * result text of its own, filled by matching its value against a fixed list of names. The message
 * line must exist before the placer, and a column must be started before fields are added to it.
 */
#include "Gallery.h"
#include "zylcore/text/Text.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/controls/UI_StaticImage.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/entry/ShortcutField.h"
#include "zylui/entry/UI_ClearButtonTextEdit.h"
#include "zylui/entry/UI_HotTextEdit.h"
#include "zylui/entry/UI_SearchBox.h"
#include "zylui/entry/UI_URLEdit.h"

namespace gallery {

using namespace zylui::controls;
using zylui::Flags;
using zylui::ULong32;
using zylui::UTF16String;

namespace {

using Text = boost::intrusive_ptr<UI_StaticText>; // listeners may live longer than the page

constexpr float kFieldHeight = 19;

// A field with its name before it. What its owner is told shows in the last line of the page.
class FieldPlacer {
public:
    FieldPlacer(zylui::ui::UI_SubView& page, Text lastMessage)
        : mPage(page)
        , mLastMessage(lastMessage)
    {
    }

    // Sets where the next field goes; those added after it follow downwards from there.
    void StartColumn(float x, float y)
    {
        mX = x;
        mY = y;
    }

    // Arguments after the name go on unchanged to the constructor of the field, so one function
    // places fields of different types.
    template <class Field, class... Arguments>
    Field& Add(wchar_t const* name, Arguments&&... arguments)
    {
        auto& label = Place<UI_StaticText>(mPage, {mX, mY + 1, 100, 16});
        label.SetValue(name + UTF16String(L":"));
        // The label takes 100 of the 106 before the field, which leaves a gap of 6. In the column
        // that starts at 24 the fields begin at 130.
        auto& field = Place<Field>(
            mPage, {mX + 106, mY, 158, kFieldHeight}, std::forward<Arguments>(arguments)...);
        // With a height of 19, a step of 27 leaves 8 between fields: a column begun at 50 has them
        // at 50, 77 and 104.
        mY += 27;
        // The type of the field picks the overload here: UI_URLEdit has its own, which listens to
        // changes of value alone.
        Follow(field, name);
        return field;
    }

    void Follow(UI_InteractiveControlView& field, UTF16String name)
    {
        // Name and pointer are copied into the listener, so it needs neither the placer nor the
        // caller's string later on.
        field.NotifyWhenChangedInteractively(
            Callback([name, line = mLastMessage](UI_InteractiveControlChangedMessage* message) {
                // The message gives the index, so these words must keep the order of its values
                // from 0, and a further value would need a word here.
                wchar_t const* const steps[] = {L"begin", L"continue", L"finish", L"cancel"};
                line->SetValue(name + L": " + steps[message->GetChangeMessage()]);
            }));
        FollowValue(field, name);
    }
    void Follow(UI_URLEdit& field, UTF16String name) { FollowValue(field, name); }

private:
    // A template, because it is called with two types of field that are each asked for
    // NotifyWhenChanged directly.
    template <class Field> void FollowValue(Field& field, UTF16String name)
    {
        field.NotifyWhenChanged(
            Callback([name, line = mLastMessage] { line->SetValue(name + L": value changed"); }));
    }

    zylui::ui::UI_SubView& mPage;
    Text mLastMessage;
    float mX = 0;
    float mY = 0;
};

// Lists the names that contain the wanted text, whatever the case of the letters: "gr" gives
// "Green, Grey" and "BL" gives "Black, Blue". An empty text is found in every string, so it lists
// all six.
void ShowMatches(UTF16String const& wanted, UI_StaticText& result)
{
    UTF16String found;
    for (UTF16String const name : {L"Amber", L"Black", L"Blue", L"Brown", L"Green", L"Grey"}) {
        if (zylcore::utility::LowerCase(name).find(zylcore::utility::LowerCase(wanted))
            != UTF16String::npos)
            found += (found.empty() ? L"" : L", ") + name;
    }
    result.SetValue(found.empty() ? L"Nothing found" : found);
}

void PlaceSearches(zylui::ui::UI_SubView& page, FieldPlacer& fields)
{
    // Both offer the same terms. A host stores them for the next time.
    auto const recent = boost::make_shared<std::list<UTF16String>>(
        std::list<UTF16String>{L"Green", L"Blue", L"Gr"});
    // Both boxes get the same two pointers, so they share one list and one set. The list keeps the
    // order given above; the set sorts its terms and holds each once.
    auto const saved = boost::make_shared<std::set<UTF16String>>(std::set<UTF16String>{L"Black"});
    // The return type is spelled out because a lambda would otherwise return the box by value.
    auto const addSearch = [&](wchar_t const* name) -> UI_SearchBox& {
        auto& field = fields.Add<UI_SearchBox>(name, /*isDropDown=*/true, /*hasHistory=*/true);
        field.SetSearchHistory(recent);
        field.SetSavedSearch(saved);
        field.SetAllowDeleteSearches(true);
        return field;
    };
    auto const addResult = [&](UI_SearchBox& field) -> Text {
        // The result is set beside a box that has its place already: one that begins at 130 and is
        // 158 wide ends at 288, so its text begins at 300.
        auto const frame = field.UI_GetLocalRectF(true);
        auto& result = Place<UI_StaticText>(page, {frame.Right() + 12, frame.Top() + 1, 260, 16});
        // Shows all names at first, as an empty search does.
        ShowMatches(L"", result);
        return &result;
    };

    // Each key is a step of the interactive change. What people pick from the list and the clear
    // button are told as a changed value.
    auto& typing = addSearch(L"Search as you type");
    // The parameter is a generic pointer, so this one lambda serves both kinds of notice, whatever
    // message each brings. It shares ownership of the result but holds the box by reference.
    auto const searchNow = [&typing, result = addResult(typing)](
                               auto*) { ShowMatches(typing.GetValue(), *result); };
    typing.NotifyWhenChangedInteractively(Callback(searchNow));
    typing.NotifyWhenChanged(Callback(searchNow));

    // The value changes with Enter or when people go elsewhere.
    auto& entered = addSearch(L"Search on Enter");
    entered.NotifyWhenChanged(Callback(
        [&entered, result = addResult(entered)] { ShowMatches(entered.GetValue(), *result); }));
}

} // namespace

void FillFieldPage(zylui::ui::UI_SubView& page)
{
    PlaceCaption(page, 16, L"One line");
    // Placed before the fields, since each listener takes a copy of this pointer as its field is
    // added.
    Text const lastMessage(&Place<UI_StaticText>(page, {24, 492, 552, 16}));
    lastMessage->SetValue(L"What the owner of a field is told shows here.");
    FieldPlacer fields(page, lastMessage);

    fields.StartColumn(24, 50);
    fields.Add<UI_TextEdit>(L"Plain").SetValue(L"Untitled");
    // The empty flags are there only to reach the alignment, which comes after them.
    fields.Add<UI_TextEdit>(L"Centred", Flags<ULong32>(), kEditTextAlignment_Center)
        .SetValue(L"Part one");
    fields.Add<UI_TextEdit>(L"Password", Flags<ULong32>(kEditTextFlag_Password))
        .SetValue(L"secret");
    fields.Add<UI_TextEdit>(L"Read-only", Flags<ULong32>(kEditTextFlag_ReadOnly))
        .SetValue(L"1920 x 1080");
    auto& disabled = fields.Add<UI_TextEdit>(L"Disabled");
    disabled.SetValue(L"Off");
    disabled.SetDisabled(true);
    auto& wrong = fields.Add<UI_TextEdit>(L"Wrong entry");
    wrong.SetValue(L"25:61");
    wrong.SetErrorState(true);

    fields.StartColumn(312, 50);
    fields.Add<UI_TextEdit>(L"Unknown value").SetValueUnknown();
    // Made by hand and not through Place, as it belongs inside a field and not on the page; frame
    // and visibility are therefore set here.
    boost::intrusive_ptr<UI_StaticImage> const icon(new UI_StaticImage);
    icon->SetImageSupplyFunction(host::GetPicture("SP_Play_Xs_N"));
    icon->UI_SetLocalRectF({2, 1, 16, 13});
    icon->UI_Show(true);
    auto& withIcon = fields.Add<UI_TextEdit>(L"With an icon");
    withIcon.SetupAddonViews(icon, /*addonIsToLeft=*/true, nullptr);
    withIcon.SetValue(L"Opening");
    fields.Add<UI_ClearButtonTextEdit>(L"Clear button").SetValue(L"Draft");
    auto& address = fields.Add<UI_URLEdit>(L"Web address");
    address.SetValue(L"www.example.com");
    address.SetButtonWantsKeyboardFocus(true);
    fields.Add<UI_HotTextEdit>(L"Hot text").SetText(L"Scene 12", /*makeValueKnown=*/true);
    fields.Add<ShortcutField>(L"Shortcut")
        .SetKeyboardCode(zylui::ui::kKeyCodeF5, Flags<unsigned char>(zylui::ui::kModKeyControl));

    PlaceCaption(page, 226, L"Many lines");
    auto& notes = Place<UI_TextEdit>(page, {24, 260, 552, 110},
        Flags<ULong32>(kEditTextFlag_Multiline | kEditTextFlag_HorizontalScrollBar
            | kEditTextFlag_VerticalScrollBar));
    notes.SetValue(L"Return begins a new line here, and Enter on the keypad ends the editing.\n\n"
                   L"00:00:12  The title stands too long\n"
                   L"00:01:40  Check the colours of the second camera against those of the first,"
                   L" which was set for daylight and stood in the shade\n"
                   L"00:02:05  Better without music\n"
                   L"00:03:30  Credits\n"
                   L"00:03:58  End");
    notes.UI_SetLayoutBinding(Flags<unsigned char>(notes.kBindRightEdge));
    // This field has its own size and a caption for a label, so it goes round Add and has to be
    // tied to the message line by hand.
    fields.Follow(notes, L"Many lines");

    PlaceCaption(page, 388, L"Searching");
    // Puts the two search boxes at 422 and 449.
    fields.StartColumn(24, 422);
    PlaceSearches(page, fields);
}

} // namespace gallery
