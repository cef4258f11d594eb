/*
 * Checks a text field from the side of its owner and of the people who type in it. A listener
 * writes each message into one list: "begin", then "continue" with each new text, then "finish" or
 * "cancel", then "changed" if the result differs; another adds how the editing ended. The tests
 * drive the field with keys, clicks and calls by the owner, and compare that list, the value, the
 * selection and what is in view. Many listeners remove the field, move the focus or open dialogs
 * in the midst of a message, and the editing must still end in order. Since the list is shared,
 * tests empty it before the step they look at.
 */
#include "zylui/entry/UI_TextEdit.h"

#include "support/FieldTest.h"
#include "zylcore/threads/Threads.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/drawbot/FontP.h"
#include "zylui/ui/AccessibilityProxy.h"
#include "zylui/ui/KeyboardFocus.h"
#include "zylui/ui/OS_Dialog.h"

#include <algorithm>

namespace zylui::controls {

namespace {

using ::testing::ElementsAre;
using ::testing::IsEmpty;
using Heard = std::vector<std::string>;

class TextEditTest : public FieldTest {
protected:
    // Listen writes the messages with their text, and ListenToEnd the words that start with "by".
    // An earlier field is not taken out here, so loops remove theirs at the end of each round.
    UI_TextEdit& Create(ULong32 flags = 0)
    {
        field = Show(new UI_TextEdit(Flags<ULong32>(flags)), {20, 20, 200, 22});
        Listen(*field);
        ListenToEnd(*field);
        return *field;
    }

    boost::intrusive_ptr<UI_TextEdit> field;
};

} // namespace

TEST_F(TextEditTest, OwnerHearsOfTheEditing)
{
    auto const other = Show(new UI_TextEdit, {20, 60, 200, 22});
    // Escape is heard as one more "continue" with the old text before "cancel". Typing "old" over
    // "old" ends with "finish" but without "changed", since the result is compared and not the
    // keys. A paste over selected text is heard twice with the same text.
    struct {
        char const* name;
        std::function<void()> work;
        Heard heard;
    } const cases[] = {
        {"type and press Enter",
            [&] {
                desk.Type(L"ab");
                desk.Press(VK_RETURN);
            },
            {"continue a", "continue ab", "finish ab", "changed ab", "by enter"}},
        {"type and press Escape",
            [&] {
                desk.Type(L"a");
                desk.Press(VK_ESCAPE);
            },
            {"continue a", "continue old", "cancel old", "by escape"}},
        {"type and press Tab",
            [&] {
                desk.Type(L"a");
                desk.Press(VK_TAB);
            },
            {"continue a", "finish a", "changed a", "by leaving"}},
        {"paste and click another field",
            [&] {
                desk.SetClipboardText(L"new");
                desk.Press('V', {VK_CONTROL});
                ClickText(*other);
            },
            {"continue new", "continue new", "finish new", "changed new", "by leaving"}},
        {"type the same text and click where no control is",
            [&] {
                desk.Type(L"old");
                Click(*content, {350, 280});
            },
            {"continue o", "continue ol", "continue old", "finish old", "by leaving"}},
        {"only look", [&] { desk.Press(VK_TAB, {VK_SHIFT}); }, {"finish old", "by leaving"}},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        Create().SetValue(L"old");
        // What the owner sets itself is not told back to it.
        EXPECT_THAT(PopHeard(), IsEmpty());
        // Focus that advances to the field selects its text, so the "a" of the cases replaces
        // "old" and does not follow it.
        field->UI_GainKeyboardFocus(ui::kFocusAdvance);
        EXPECT_THAT(PopHeard(), ElementsAre("begin old"));
        c.work();
        EXPECT_EQ(PopHeard(), c.heard);
        EXPECT_FALSE(field->UI_HasKeyboardFocus(false));
        content->ChildRemove(field);
    }
}

TEST_F(TextEditTest, AClickBeginsAnewAfterEachEnd)
{
    Create();
    for (int const key : {VK_RETURN, VK_ESCAPE}) {
        ClickText(*field);
        desk.Press(key);
        // Drops the words of the first end, so that the letter for nobody is looked at alone.
        heard.clear();
        desk.Type(L"a"); // for nobody
        EXPECT_THAT(PopHeard(), IsEmpty());
        ClickText(*field);
        EXPECT_THAT(PopHeard(), ElementsAre("begin"));
        desk.Press(key);
    }
}

TEST_F(TextEditTest, UnknownTextGivesWayToTheUsers)
{
    // An unknown value shows as "?", but people begin with an empty text. If it was not edited, or
    // if that was undone, the value stays unknown and leaving counts as "cancel". Typed and
    // deleted is different: the result is an empty text that is known, and so a change.
    struct {
        char const* name;
        wchar_t const* set; // after the value became unknown
        std::function<void()> work;
        Heard heard;
        bool known;
        wchar_t const* shown;
    } const cases[] = {
        {"left as it was", nullptr, [] {}, {"begin", "cancel ?", "by leaving"}, false, L"?"},
        {"typed and taken back", nullptr,
            [&] {
                desk.Type(L"a");
                desk.Press(VK_ESCAPE);
            },
            {"begin", "continue a", "continue", "cancel ?", "by escape"}, false, L"?"},
        {"typed and deleted", nullptr,
            [&] {
                desk.Type(L"a");
                desk.Press(VK_BACK);
            },
            {"begin", "continue a", "continue", "finish", "changed", "by leaving"}, true, L""},
        {"typed and undone", nullptr,
            [&] {
                desk.Type(L"a");
                desk.Press('Z', {VK_CONTROL});
            },
            {"begin", "continue a", "continue", "continue", "cancel ?", "by leaving"}, false, L"?"},
        {"keys that change nothing", nullptr,
            [&] {
                // Copy, cut and undo find nothing to work on in an empty text, so no "continue"
                // may come.
                for (int const key : {'C', 'X', 'Z'})
                    desk.Press(key, {VK_CONTROL});
            },
            {"begin", "cancel ?", "by leaving"}, false, L"?"},
        {"committed as it is", nullptr, [&] { desk.Press(VK_RETURN); },
            {"begin", "finish ?", "by enter"}, false, L"?"},
        {"a text set by the owner", L"set", [] {}, {"begin set", "finish set", "by leaving"}, true,
            L"set"},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        Create().SetValue(L"old");
        field->SetValueUnknown();
        EXPECT_EQ(field->GetValue(), L"?");
        // A text from the owner makes the value known again before anybody edits it.
        if (c.set)
            field->SetValue(c.set);
        ClickText(*field);
        c.work();
        // Ends the editing in the cases that have not done so. After Enter or Escape it adds
        // nothing to the list.
        Click(*content, {350, 280});
        EXPECT_EQ(PopHeard(), c.heard);
        EXPECT_EQ(field->IsValueKnown(), c.known);
        EXPECT_EQ(field->GetValue(), c.shown);
        content->ChildRemove(field);
    }
}

TEST_F(TextEditTest, EscapeGoesBackToWhatTheOwnerSet)
{
    // A text set during the editing becomes the one that Escape returns to: "seta" goes back to
    // "set", not to "old". If the owner makes the value unknown instead, Escape returns to that,
    // and a typed "a" replaces the "?".
    struct {
        char const* name;
        bool unknown;
        std::function<void()> work;
        Heard heard;
        bool known;
    } const cases[] = {
        {"an unknown value, Escape", true, [&] { desk.Press(VK_ESCAPE); },
            {"cancel set", "by escape"}, true},
        {"an unknown value, typed over", true,
            [&] {
                desk.Type(L"a");
                desk.Press(VK_ESCAPE);
            },
            {"continue seta", "continue set", "cancel set", "by escape"}, true},
        {"a known value, typed over", false,
            [&] {
                desk.Type(L"a");
                desk.Press(VK_ESCAPE);
            },
            {"continue seta", "continue set", "cancel set", "by escape"}, true},
        {"only looked at", false, [&] { desk.Press(VK_RETURN); }, {"finish set", "by enter"}, true},
        {"made unknown", false,
            [&] {
                field->SetValueUnknown();
                desk.Press(VK_RETURN);
            },
            {"finish ?", "by enter"}, false},
        {"made unknown, Escape", false,
            [&] {
                field->SetValueUnknown();
                desk.Press(VK_ESCAPE);
            },
            {"cancel ?", "by escape"}, false},
        {"made unknown, typed over", false,
            [&] {
                field->SetValueUnknown();
                desk.Type(L"a");
                desk.Press(VK_RETURN);
            },
            {"continue a", "finish a", "changed a", "by enter"}, true},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        Create().SetValue(L"old");
        if (c.unknown)
            field->SetValueUnknown();
        ClickText(*field);
        heard.clear();
        field->SetValue(L"set");
        // Puts the caret behind "set", so a typed "a" gives "seta".
        field->SetSelection({3, 3});
        c.work();
        EXPECT_EQ(PopHeard(), c.heard);
        EXPECT_EQ(field->IsValueKnown(), c.known);
        content->ChildRemove(field);
    }
}

TEST_F(TextEditTest, WhatTheOwnerAppendsStaysAndIsNoChange)
{
    // Text that the owner appends joins both the text in the field and the one that Escape returns
    // to. So "aold" goes back to "old new", while Enter without typing finishes with "old new" and
    // no "changed".
    struct {
        char const* name;
        ULong32 flags;
        wchar_t const* typed;
        int key;
        Heard heard;
        wchar_t const* text;
    } const cases[] = {
        {"read a log", kEditTextFlag_ReadOnly, L"", VK_ESCAPE, {"cancel old new", "by escape"},
            L"old new"},
        {"look at a text", 0, L"", VK_RETURN, {"finish old new", "by enter"}, L"old new"},
        {"take back what was typed", 0, L"a", VK_ESCAPE,
            {"continue aold", "continue old new", "cancel old new", "by escape"}, L"old new"},
        {"type", 0, L"a", VK_RETURN,
            {"continue aold", "finish aold new", "changed aold new", "by enter"}, L"aold new"},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        Create(c.flags).SetValue(L"old");
        ClickText(*field);
        // The caret goes to the front, so that what is typed and what is appended stand at
        // opposite ends: "aold new".
        desk.Press(VK_HOME);
        heard.clear();
        desk.Type(c.typed);
        auto const selection = field->GetSelection();
        field->AppendText(L" new");
        // The caret must not move to the end with the new text, or people would go on typing
        // there.
        EXPECT_EQ(field->GetSelection(), selection);
        desk.Press(c.key);
        EXPECT_EQ(PopHeard(), c.heard);
        EXPECT_EQ(field->GetValue(), c.text);
        content->ChildRemove(field);
    }
}

TEST_F(TextEditTest, NothingIsTakenBackThatPeopleDoNotEdit)
{
    Create().SetValue(L"old");
    ClickText(*field);
    desk.Press(VK_RETURN);
    field->SetValue(L"set");
    // Enter has ended the editing, so a late cancel has nothing to take back and must not bring
    // "old" over the newer text.
    field->CommitChangeTransaction(ui::UI_Node::kCommitChangeReason_Cancel);
    EXPECT_EQ(field->GetValue(), L"set");
}

TEST_F(TextEditTest, TheOwnerMayCorrectTheTextAsItIsTyped)
{
    // After a correction the caret has as many characters behind it as before. Typing 4 at place 1
    // of "123" gives "1423" with the caret at 2 and "23" behind it; in "1,423" that is place 3. If
    // nothing is left, it is at 0.
    struct {
        char const* name;
        wchar_t const* before;
        std::size_t caret;
        wchar_t typed;
        wchar_t const* corrected;
        std::size_t newCaret;
    } const cases[] = {
        {"capitals", L"AB", 2, L'c', L"ABC", 3},
        {"capitals in the middle", L"AB", 1, L'c', L"ACB", 2},
        {"all letters", L"ab", 1, L'c', L"ACB", 2},
        {"a mark between thousands", L"123", 3, L'4', L"1,234", 5},
        {"one before the caret", L"123", 1, L'4', L"1,423", 3},
        {"shorter", L"abcdef", 6, L'g', L"abc", 3},
        {"the same again", L"ab", 1, L'c', L"acb", 2},
        {"nothing is left", L"ab", 1, L'c', L"", 0},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        Create().SetValue(c.before);
        field->NotifyWhenChangedInteractively(
            Callback([&](UI_InteractiveControlChangedMessage* message) {
                // Corrects just what is typed, not the text at the begin or the end. SetValue
                // sends no message of its own, so the listener does not call itself.
                if (message->GetChangeMessage() == message->kContinueChange)
                    field->SetValue(c.corrected);
            }));
        ClickText(*field);
        field->SetSelection({c.caret, c.caret});
        desk.Type(UTF16String(1, c.typed));
        EXPECT_EQ(field->GetValue(), c.corrected);
        EXPECT_EQ(field->GetSelection(), std::pair(c.newCaret, c.newCaret));
        content->ChildRemove(field);
    }

    // What is selected when it is set anew gives way to what is typed.
    Create().SetValue(L"12");
    field->UI_GainKeyboardFocus(ui::kFocusAdvance);
    // All is selected since the focus came, and it has to stay so through both calls. Then 5
    // replaces the whole text, and undo brings back the last text set, "1121".
    field->SetValue(L"112");
    field->SetValue(L"1121");
    desk.Type(L"5");
    EXPECT_EQ(field->GetValue(), L"5");
    desk.Press('Z', {VK_CONTROL});
    EXPECT_EQ(field->GetValue(), L"1121");
}

TEST_F(TextEditTest, ALongTextStaysInViewWhenItIsCorrected)
{
    // Far wider than the field, so the text has to be scrolled for its end to show.
    Create().SetValue(UTF16String(200, L'm'));
    field->NotifyWhenChangedInteractively(Callback([&] {
        UTF16String text = field->GetValue();
        std::replace(text.begin(), text.end(), L'a', L'A');
        field->SetValue(text);
    }));
    ClickText(*field);
    desk.Press(VK_END);
    desk.Type(L"a");
    EXPECT_EQ(field->GetValue().back(), L'A');
    HWND edit = nullptr;
    field->Acc_GetPlatformWindow(edit);
    // The low word of the answer is the index of the character at that point, here the leftmost
    // one in view. Above 150 of some 200 means that the field still shows the end and did not jump
    // to the front.
    EXPECT_GT(LOWORD(SendMessageW(edit, EM_CHARFROMPOS, 0, MAKELPARAM(0, 2))), 150);
}

TEST_F(TextEditTest, StaysInViewWhenItBecomesNarrower)
{
    Create().SetValue(UTF16String(60, L'm'));
    ClickText(*field);
    desk.Press(VK_END);
    // The second width is narrower again, so the caret has to be brought back into view each time.
    for (float const width : {150.f, 60.f}) {
        field->UI_SetLocalRectF({10, 10, width, 22});
        // Lets the new size take effect before the caret is looked up.
        desk.Run();
        POINT caret = {};
        GetCaretPos(&caret);
        EXPECT_GE(caret.x, 0);
        EXPECT_LT(caret.x, width);
    }
}

// Two long texts side by side: a note that people write in and a log that they only read. Both
// start far longer than their fields, so each jump of the view shows in the place of the first
// character.
class LongTextTest : public FieldTest {
protected:
    boost::intrusive_ptr<UI_TextEdit> Add(float left, ULong32 flags)
    {
        auto const made = Show(new UI_TextEdit(Flags<ULong32>(kEditTextFlag_Multiline
                                   | kEditTextFlag_VerticalScrollBar | flags)),
            {left, 10, 180, 150});
        // The line begins with a number that an owner can replace, as some of the tests do.
        UTF16String text = L"0 words";
        for (int i = 0; i < 100; ++i)
            text += L"\r\nline " + std::to_wstring(i)
                + L" has many more words than the field has room for";
        made->SetValue(text);
        return made;
    }
    // Where the text begins, from the corner of the field
    static POINT GetStart(UI_TextEdit const& note)
    {
        HWND edit = nullptr;
        note.Acc_GetPlatformWindow(edit);
        // The place of character 0 goes above the field as the text is scrolled down. So a smaller
        // y means further down, and a smaller x further to the right.
        auto const position = SendMessageW(edit, EM_POSFROMCHAR, 0, 0);
        return {GET_X_LPARAM(position), GET_Y_LPARAM(position)};
    }

    boost::intrusive_ptr<UI_TextEdit> note = Add(10, 0);
    boost::intrusive_ptr<UI_TextEdit> log =
        Add(200, kEditTextFlag_ReadOnly | kEditTextFlag_HorizontalScrollBar);
};

TEST_F(LongTextTest, TurnsUnderTheWheelWhereverPeopleWrite)
{
    // The note has the focus while the mouse is over the log. The wheel must turn what is under
    // the mouse, and the last check makes sure that the note did not move as well.
    ClickText(*note);
    POINT const before = GetStart(*note), start = GetStart(*log);
    MoveTo(*log, {50, 50});
    desk.Wheel(-2);
    EXPECT_LT(GetStart(*log).y, start.y);
    EXPECT_EQ(GetStart(*log).x, start.x);
    desk.Wheel(0, 1);
    auto const x = GetStart(*log).x;
    EXPECT_LT(x, start.x);
    // With Shift held, the ordinary wheel turns the text sideways.
    desk.Hold(VK_SHIFT);
    desk.Wheel(-1);
    desk.Release(VK_SHIFT);
    EXPECT_LT(GetStart(*log).x, x);
    EXPECT_EQ(GetStart(*note).y, before.y);
}

// Such as the number of words, anew after each key
TEST_F(LongTextTest, StaysWherePeopleWriteWhileItsOwnerChangesTheFirstLine)
{
    // Replaces all before the first blank with a new count. It does not ask for the kind of
    // message, so the number also grows when the editing begins. Each call sets the whole text
    // anew, which must neither scroll the view nor take the caret from the end.
    note->NotifyWhenChangedInteractively(Callback([&, words = 0]() mutable {
        UTF16String const text = note->GetValue();
        note->SetValue(std::to_wstring(++words) + text.substr(text.find(L' ')));
    }));
    ClickText(*note);
    desk.Press(VK_END, {VK_CONTROL});
    auto const start = GetStart(*note).y;
    desk.Type(L"ab");
    EXPECT_EQ(GetStart(*note).y, start);
    EXPECT_EQ(note->GetSelection().first, note->GetValue().size());
}

TEST_F(LongTextTest, IsWrittenOnThoughItsOwnerChangesTheFirstLineMeanwhile)
{
    ClickText(*note);
    desk.Press(VK_END, {VK_CONTROL});
    desk.Type(L"a");
    ClickText(*log);
    // Turns the leading 0 into 100 while nobody edits the note, so everything behind it moves by
    // two characters. The place to write on has to move along, or "b" would land before "a".
    note->SetValue(L"100" + note->GetValue().substr(1));
    note->UI_GainKeyboardFocus(ui::kFocusAdvance);
    desk.Type(L"b");
    UTF16String const text = note->GetValue();
    EXPECT_EQ(text.substr(text.size() - 2), L"ab");
}

// He takes all of it in his own way, such as without blanks at the ends of lines.
TEST_F(LongTextTest, StaysWherePeopleWriteWhenItsOwnerSavesIt)
{
    note->NotifyWhenChanged(Callback([&] {
        UTF16String text = note->GetValue();
        std::replace(text.begin(), text.end(), L'h', L'H');
        note->SetValue(text);
    }));
    ClickText(*note);
    desk.Press(VK_END, {VK_CONTROL});
    desk.Type(L"h");
    auto const start = GetStart(*note).y;
    // Tells the owner the result while people are still in the field, which calls the listener
    // above.
    note->TellResultSoFar_();
    desk.Run();
    // The capital shows that the listener did run; without it, the check of the view would prove
    // little.
    EXPECT_EQ(note->GetValue().back(), L'H');
    EXPECT_EQ(GetStart(*note).y, start);
}

TEST_F(LongTextTest, IsSelectedUpwardsWhileALineComes)
{
    POINT const from = OnScreen(*log, {100, 30}), to = OnScreen(*log, {40, 14});
    // This drag, with no line coming in between, gives the selection that the second one must
    // match.
    desk.Drag(from, to);
    auto const selection = log->GetSelection();
    // Waits, so that the next press is not taken for the second of a double click.
    desk.Advance(1000);
    desk.Click(from);
    desk.Advance(1000);
    desk.Hold(VK_LBUTTON);
    // The selection has begun before the line comes. The rest of the drag must go on from the same
    // starting character, and upwards.
    desk.MoveTo({from.x - 20, from.y});
    log->AppendText(L"\r\nanother line");
    desk.MoveTo(to);
    desk.Release(VK_LBUTTON);
    EXPECT_EQ(log->GetSelection(), selection);
}

TEST_F(LongTextTest, RunsOnAfterAClickIntoALog)
{
    log->ScrollToEnd();
    desk.MoveTo(OnScreen(*log, GetTextOf(*log)));
    // The line comes while the button is down, as it may during any click. Holding the view still
    // for the press must not last once the button is up.
    desk.Hold(VK_LBUTTON);
    log->AppendText(L"\r\na line meanwhile");
    desk.Run();
    desk.Release(VK_LBUTTON);
    auto const start = GetStart(*log).y;
    log->AppendText(L"\r\nanother line");
    desk.Run();
    EXPECT_LT(GetStart(*log).y, start);
}

TEST_F(LongTextTest, StaysWherePeopleTakeBackWhatTheyTyped)
{
    ClickText(*note);
    desk.Press(VK_END, {VK_CONTROL});
    // Takes the caret and the view away from the end, so a jump there would show.
    desk.Press(VK_PRIOR);
    UTF16String const before = note->GetValue();
    auto const selection = note->GetSelection();
    auto const start = GetStart(*note).y;
    desk.Type(L"ab");
    desk.Press(VK_ESCAPE);
    EXPECT_EQ(note->GetValue(), before);
    EXPECT_EQ(note->GetSelection(), selection);
    EXPECT_EQ(GetStart(*note).y, start);
    ClickText(*note);
    desk.Press('Z', {VK_CONTROL});
    // Escape is a step that can be undone like others: Ctrl+Z brings back the "ab" that it took
    // away, at the place where it was typed.
    EXPECT_EQ(note->GetValue(), UTF16String(before).insert(selection.first, L"ab"));
    EXPECT_EQ(GetStart(*note).y, start);
}

TEST_F(TextEditTest, ScrollsToASelectionFarDown)
{
    UTF16String lines;
    // More lines than the 65'535 that 16 bits can count, so a line number cut to that size would
    // lead to a place far up.
    for (int i = 0; i < 67'000; ++i)
        lines += L"x\r\n";
    Create(kEditTextFlag_Multiline).SetValue(lines);
    HWND edit = nullptr;
    field->Acc_GetPlatformWindow(edit);
    for (std::size_t const line : {66'000, 66'500}) {
        field->SetSelection({3 * line, 3 * line});
        field->ScrollToSelection();
        EXPECT_NEAR(SendMessageW(edit, EM_GETFIRSTVISIBLELINE, 0, 0), double(line), 10);
    }
}

// Lines of a long text are broken only where people get to.
TEST_F(TextEditTest, ASelectionIsInTheMiddleOfTheViewWhereverLinesEnd)
{
    UTF16String log;
    for (int i = 0; i < 3000; ++i)
        log += L"Frame " + std::to_wstring(i) + L" was rendered with all of its effects\r\n";
    Create(kEditTextFlag_Multiline).SetValue(log);
    HWND edit = nullptr;
    field->Acc_GetPlatformWindow(edit);
    // Narrower and then wider again, so the lines break at other places each time and what was
    // worked out for the last width no longer holds.
    for (float const width : {300.f, 80.f, 200.f}) {
        field->UI_SetLocalRectF({20, 20, width, 200});
        desk.Run();
        for (std::size_t const place : {log.size() / 3, log.size() / 2}) {
            // The selection reaches to the end of the text and has no room in the view, so its
            // first character is the one to be shown.
            field->SetSelection({place, log.size()});
            field->ScrollToSelection();
            desk.Run();
            // The field is 200 high, which makes 100 the middle.
            EXPECT_NEAR(GET_Y_LPARAM(SendMessageW(edit, EM_POSFROMCHAR, place, 0)), 100, 20);
            EXPECT_EQ(field->GetSelection(), std::pair(place, log.size()));
        }
    }
}

TEST_F(TextEditTest, ScreenReadersSeeTheFieldInPlaceOfItsWindows)
{
    // Stands to the left of the field in the same row. The field gets its spoken name from there.
    auto const label = Show(new UI_StaticText, {20, 20, 60, 22});
    label->SetValue(L"Password:");
    auto const secret =
        Show(new UI_TextEdit(Flags<ULong32>(kEditTextFlag_Password)), {90, 20, 200, 22});
    secret->SetValue(L"text");
    Listen(*secret);

    IAccessible* object = nullptr;
    HWND edit = nullptr;
    ASSERT_TRUE(secret->Acc_GetPlatformWindow(edit));
    ASSERT_EQ(AccessibleObjectFromWindow(edit, static_cast<DWORD>(OBJID_CLIENT), IID_IAccessible,
                  reinterpret_cast<void**>(&object)),
        S_OK);
    // The call has already counted a reference for its caller, so false takes that one over.
    // Counting another would keep the object alive.
    boost::intrusive_ptr<IAccessible> const seen(object, false);
    VARIANT self = {};
    // A VT_I4 of 0 means the object itself and not one of its children.
    self.vt = VT_I4;
    BSTR name = nullptr;
    EXPECT_EQ(seen->get_accName(self, &name), S_OK);
    EXPECT_STREQ(name, L"Password:");
    SysFreeString(name);
    VARIANT answer = {};
    EXPECT_EQ(seen->get_accRole(self, &answer), S_OK);
    EXPECT_EQ(answer.lVal, ROLE_SYSTEM_TEXT);
    EXPECT_EQ(seen->get_accState(self, &answer), S_OK);
    EXPECT_EQ(answer.lVal, STATE_SYSTEM_PROTECTED | STATE_SYSTEM_FOCUSABLE);
    LONG children = -1;
    EXPECT_EQ(seen->get_accChildCount(&children), S_OK);
    EXPECT_EQ(children, 0);

    BSTR shown = nullptr;
    EXPECT_EQ(seen->get_accValue(self, &shown), S_FALSE); // nor do other programs see passwords
    EXPECT_EQ(shown, nullptr);

    wchar_t value[] = L"new";
    EXPECT_EQ(seen->put_accValue(self, value), S_OK);
    // What a reader sets is told like an edit by people, from "begin" to "changed", and the old
    // text is replaced as a whole.
    EXPECT_THAT(PopHeard(), ElementsAre("begin text", "continue new", "finish new", "changed new"));
    secret->SetDisabled(true);
    // A disabled field has to refuse the text, and its owner must hear nothing of the attempt.
    EXPECT_NE(seen->put_accValue(self, value), S_OK);
    EXPECT_THAT(PopHeard(), IsEmpty());
}

TEST_F(TextEditTest, ASubclassHearsWhatAReaderSets)
{
    struct Field : UI_TextEdit {
        UTF16String last;
        // Keeps the text instead of passing it on, so the test sees that a reader's text takes
        // this way.
        void SetValueOverride(UTF16String const& text) override { last = text; }
    };
    auto const set = Show(new Field, {20, 20, 200, 22});
    set->Acc_PutValue(L"read out");
    EXPECT_EQ(set->last, L"read out");
}

TEST_F(TextEditTest, TypingIsAChangeOfItsOwnAfterAReadersTextThatBringsPeopleHere)
{
    Create();
    // The focus comes while the text of the reader is still being told. That edit has to be
    // finished first; the "begin a" of the people comes after it, so Escape later goes back to "a"
    // and not to the empty text.
    field->NotifyWhenChangedInteractively(
        Callback([&](UI_InteractiveControlChangedMessage* message) {
            if (message->GetChangeMessage() == message->kContinueChange)
                field->UI_GainKeyboardFocus(ui::kFocusAdvance);
        }));
    field->Acc_PutValue(L"a");
    EXPECT_THAT(PopHeard(), ElementsAre("begin", "continue a", "finish a", "changed a", "begin a"));
    desk.Type(L"b");
    desk.Press(VK_ESCAPE);
    EXPECT_EQ(field->GetValue(), L"a");
}

TEST_F(TextEditTest, TextAndAddonsShareTheWidth)
{
    using Frame = RectT<float>;
    // Frames are left, top, width and height. Alone, the text has 4 free on both sides: 100 - 8 =
    // 92. An addon of 16 takes 15 of that, as it stands closer to the edge, so 77 are left. At a
    // width of 66 both addons would leave the text 23, so they get empty frames and the text has
    // 66 - 8 = 58.
    struct {
        char const* name;
        float width, addon, secondary;
        bool addonIsToLeft;
        Frame text, addonFrame, secondaryFrame;
    } const cases[] = {
        {"text only", 100, 0, 0, false, {4, 4, 92, 14}, {}, {}},
        {"one to the right", 100, 16, 0, false, {4, 4, 77, 14}, {83, 2, 16, 18}, {}},
        {"one to the left", 100, 16, 0, true, {19, 4, 77, 14}, {2, 2, 16, 18}, {}},
        {"both", 100, 16, 20, false, {24, 4, 57, 14}, {83, 2, 16, 18}, {2, 2, 20, 18}},
        {"both, the first to the left", 100, 16, 20, true, {19, 4, 57, 14}, {2, 2, 16, 18},
            {78, 2, 20, 18}},
        {"too narrow", 66, 16, 20, true, {4, 4, 58, 14}, {}, {}},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        auto const view = [](float width) {
            // A width of 0 in the table stands for no addon at all.
            boost::intrusive_ptr<ui::UI_SubView> const made(
                width != 0 ? new ui::UI_SubView : nullptr);
            if (made)
                made->UI_SetLocalRectF({0, 0, width, 18});
            return made;
        };
        auto const narrow = Show(new UI_TextEdit, {20, 20, c.width, 22});
        narrow->SetupAddonViews(view(c.addon), c.addonIsToLeft, view(c.secondary));
        // The children keep their places, with the text first and then the two addons. They are
        // there, with empty frames, even if no addon was given.
        EXPECT_EQ(narrow->ChildGet(0)->UI_GetLocalRectF(true), c.text);
        EXPECT_EQ(narrow->ChildGet(1)->UI_GetLocalRectF(true), c.addonFrame);
        EXPECT_EQ(narrow->ChildGet(2)->UI_GetLocalRectF(true), c.secondaryFrame);
    }
}

TEST_F(TextEditTest, LargeLettersShowInFull)
{
    Create().UI_SetLocalRectF({20, 20, 200, 60});
    field->SetFont(field->GetFontName().c_str(), 36);
    drawbot::FontP const font(
        manager.GetOSDrawSupplier(), field->GetFontName().c_str(), nullptr, 36);
    // A line needs the room above and below its baseline; any less would cut off the letters.
    EXPECT_GE(field->ChildGet(0)->UI_GetLocalRectF(true).Height(),
        font->GetAscent() + font->GetDescent());
}

TEST_F(TextEditTest, WhatHasNoRoomIsNoChange)
{
    Create().SetMaximumCharacters(3);
    field->SetValue(L"abc");
    ClickText(*field);
    desk.Press(VK_END);
    PopHeard();
    // The text is already at its limit of three, so the key changes nothing and no "continue" may
    // tell of it.
    desk.Type(L"d");
    EXPECT_THAT(PopHeard(), IsEmpty());
}

TEST_F(TextEditTest, ManyLinesKeepReturnAndTheirEndings)
{
    field = Show(new UI_TextEdit(Flags<ULong32>(kEditTextFlag_Multiline)), {20, 20, 200, 100});
    field->SetValue(L"one\ntwo");
    // Line ends are turned into the two characters that the edit control of Windows uses. Owners
    // get them back that way, so what they read can differ from what they set.
    EXPECT_EQ(field->GetValue(), L"one\r\ntwo");
    // Behind the last letter: "one" and "two" with the line end between them make 8.
    field->SetSelection({8, 8});
    // The comparison has to be made after the line ends are converted, or the same text would look
    // new.
    field->SetValue(L"one\ntwo"); // the same, so the caret stays
    EXPECT_EQ(field->GetSelection().first, 8u);
    field->AppendText(L"\nthree");
    EXPECT_EQ(field->GetValue(), L"one\r\ntwo\r\nthree");

    Listen(*field);
    field->UI_GainKeyboardFocus(ui::kFocusMouse);
    field->SelectAll();
    // Return is a character here and replaces the selected lines. It does not end the editing, so
    // only "continue" follows.
    desk.Press(VK_RETURN);
    EXPECT_EQ(field->GetValue(), L"\r\n");
    EXPECT_THAT(PopHeard(), ElementsAre("begin one\r\ntwo\r\nthree", "continue \r\n"));
    field->CommitChangeTransaction(ui::UI_Node::kCommitChangeReason_Commit); // keypad Enter
    EXPECT_THAT(PopHeard(), ElementsAre("finish \r\n", "changed \r\n"));
}

TEST_F(TextEditTest, TheFrameIsForThePlaceOfTheTextBesideIt)
{
    // Both heights are in the frame above and below the letters. A press there has to work as it
    // would on the text at the same x.
    for (float const y : {1.f, 18.f}) {
        Create().SetValue(L"Scene twelve");
        field->UI_SetLocalRectF({20, 20, 200, 20});
        Click(*field, {150, y}); // behind the text
        desk.Type(L"X");
        EXPECT_EQ(field->GetValue(), L"Scene twelveX");
        // Without the wait, the press of the drag could count as the second click of a double
        // click.
        desk.Advance(1000);
        desk.Drag(OnScreen(*field, {150, y}), OnScreen(*field, {1, y}));
        auto const all = std::make_pair(std::size_t{0}, field->GetValue().size());
        EXPECT_EQ(field->GetSelection(), all);

        field->SetSelection({0, 0});
        // The menu takes the keys while it is open, so they are queued before the click that opens
        // it. Up goes round to the last entry.
        desk.Later([&] { // in its menu, at the end of which all can be selected
            desk.Press(VK_UP);
            desk.Press(VK_RETURN);
        });
        desk.Click(OnScreen(*field, {150, y}), 1, VK_RBUTTON);
        EXPECT_EQ(field->GetSelection(), all);
        content->ChildRemove(field);
    }
    Create(kEditTextFlag_Multiline).SetValue(L"one\ntwo\nthree");
    field->UI_SetLocalRectF({20, 20, 200, 100});
    // In the frame at the left, at the height of the second line, so the caret goes before "two".
    Click(*field, {1, 25});
    desk.Type(L"X");
    EXPECT_EQ(field->GetValue(), L"one\r\nXtwo\r\nthree");
}

// The icon takes no part in mouse events itself. Since it stands to the left, a press on it puts
// the caret before the first letter.
TEST_F(TextEditTest, APressOnAnIconBesideTheTextIsForTheText)
{
    boost::intrusive_ptr<ui::UI_SubView> const icon(new ui::UI_SubView);
    icon->UI_SetLocalRectF({0, 0, 16, 16});
    icon->UI_Show(true);
    Create().SetupAddonViews(icon, /*addonIsToLeft=*/true, nullptr);
    field->SetValue(L"Scene");
    Click(*icon);
    desk.Type(L"X");
    EXPECT_EQ(field->GetValue(), L"XScene");

    field->SelectAll(); // and stay where they are there
    // People are in the field already, so the press must leave the selection alone: "Y" replaces
    // all of the text.
    Click(*icon);
    desk.Type(L"Y");
    EXPECT_EQ(field->GetValue(), L"Y");
}

TEST_F(TextEditTest, AnIconBesideTheTextMayActWhenTheButtonComesUp)
{
    struct Star : ui::HeardView {
        using HeardView::HeardView;
        bool UI_DoMouseEvent(ui::UI_Node*, ui::MouseEvent const& event) override
        {
            // Answers just the release and lets the press go by. The field may use the press for
            // its text, but the release still has to arrive at the star.
            bool const isClicked = event.IsAction(ui::PointerEvent::kActionUp);
            if (isClicked)
                Write("clicked");
            return isClicked;
        }
    };
    boost::intrusive_ptr<Star> const star(new Star("star", heard));
    star->UI_SetLocalRectF({0, 0, 16, 16});
    star->UI_Show(true);
    Create().SetupAddonViews(star, /*addonIsToLeft=*/false, nullptr);
    // The first click also begins the editing, the second comes while it goes on. The star must
    // hear of both.
    for (int i = 0; i < 2; ++i) {
        PopHeard();
        Click(*star);
        EXPECT_THAT(PopHeard(), ::testing::Contains("clicked"));
    }
}

TEST_F(TextEditTest, AFieldBesideTheTextIsTypedInAfterAClick)
{
    boost::intrusive_ptr<UI_TextEdit> const unit(new UI_TextEdit);
    unit->UI_SetLocalRectF({0, 0, 60, 18});
    unit->UI_Show(true);
    Create().SetupAddonViews(unit, /*addonIsToLeft=*/false, nullptr);
    // The inner field has to get the focus itself; the press must not be taken for the text of the
    // field around it.
    ClickText(*unit);
    desk.Type(L"cm");
    EXPECT_EQ(unit->GetValue(), L"cm");
}

TEST_F(TextEditTest, PressesOnTheFieldItselfKeepItsFocus)
{
    boost::intrusive_ptr<UI_TextButton> const button(new UI_TextButton);
    button->UI_SetLocalRectF({0, 0, 20, 18});
    button->UI_Show(true);
    button->NotifyWhenChanged(OnMessage("pressed"));
    Create().SetupAddonViews(button, /*addonIsToLeft=*/false, nullptr);
    Click(*field, {2, 2}); // the frame
    EXPECT_THAT(PopHeard(), ElementsAre("begin"));
    // The editing goes on, so a second press on the frame must not begin it anew or select
    // something: the digits that follow are simply added.
    Click(*field, {2, 2});
    desk.Type(L"12");
    PopHeard();
    // A button that does not want the focus works while the editing goes on, so neither "finish"
    // nor "begin" is heard around its press.
    Click(*button);
    EXPECT_THAT(PopHeard(), ElementsAre("pressed"));
    EXPECT_TRUE(field->UI_HasKeyboardFocus(false));
    desk.Type(L"3");
    EXPECT_THAT(PopHeard(), ElementsAre("continue 123"));

    // Now the button takes the focus. The owner hears the result before the press, so the work of
    // the button can already use it.
    button->SetWantsKeyboardFocus(true);
    Click(*button);
    EXPECT_THAT(PopHeard(), ElementsAre("finish 123", "changed 123", "by leaving", "pressed"));
    EXPECT_TRUE(button->UI_HasKeyboardFocus(true));
}

// Enter and Escape leave the field without the keys, but its place is remembered. The fields are
// added as last, the one under test and next, so Tab has a neighbour to go to in both directions.
TEST_F(TextEditTest, TabGoesOnFromTheFieldThatEnded)
{
    auto const last = Show(new UI_TextEdit, {20, 100, 200, 22});
    Create();
    auto const next = Show(new UI_TextEdit, {20, 60, 200, 22});
    for (int const key : {VK_RETURN, VK_ESCAPE}) {
        ClickText(*field);
        desk.Press(key);
        desk.Press(VK_TAB);
        EXPECT_TRUE(next->UI_HasKeyboardFocus(false));
        ClickText(*field);
        desk.Press(key);
        desk.Press(VK_TAB, {VK_SHIFT});
        EXPECT_TRUE(last->UI_HasKeyboardFocus(false));
    }
}

namespace {

// Says that something is wrong until people press Return.
class Warning : public ui::OS_Dialog {
public:
    explicit Warning(HWND owner)
        : OS_Dialog(L"", {200, 150}, {120, 80}, false, owner, false, false, true, false, 0,
            Flags<ULong32>(), {})
    {
    }
    // Posts the close instead of closing at once, so the key is handled to its end before RunModal
    // returns.
    void OnReturnKey() override { PostClose(); }
};

} // namespace

TEST_F(TextEditTest, TheLastFieldMayWarnBeforeTheNextBegins)
{
    auto const last = Show(new UI_TextEdit, {20, 60, 200, 22});
    // Holds up the change of focus: the next field is to have it, but the dialog runs before that
    // field may tell its "begin". Return is queued first because RunModal comes back only when the
    // dialog is closed.
    last->NotifyWhenChanged(Callback([this] {
        Warning warning(window.GetPlatformWindow());
        desk.Later([this] { desk.Press(VK_RETURN); });
        warning.RunModal();
    }));
    Create().SetValue(L"some words here");
    for (bool const clicks : {false, true}) {
        ClickText(*last);
        desk.Type(L"x");
        heard.clear();
        if (clicks)
            Click(*field, {30, 11}); // the button comes up over the warning
        else
            desk.Press(VK_TAB);
        EXPECT_THAT(PopHeard(), ElementsAre("begin some words here"));
        EXPECT_TRUE(field->UI_HasKeyboardFocus(false));
        // The release went to the dialog. If the field still believed that the button was down,
        // moving the mouse would select text.
        auto const selection = field->GetSelection();
        MoveTo(*field, {80, 11}); // without a button
        EXPECT_EQ(field->GetSelection(), selection);
        // Ends the editing for the second round, with nothing typed and so no "changed".
        desk.Press(VK_ESCAPE);
        EXPECT_THAT(PopHeard(), ElementsAre("cancel some words here", "by escape"));
    }
}

TEST_F(TextEditTest, ListenersMayOpenADialogToTypeIn)
{
    struct {
        char const* name;
        std::function<void()> work;
        char const* heard; // opens the dialog
    } const cases[] = {
        {"when the editing begins", [] {}, "begin"},
        {"when the field goes with its text",
            [&] {
                desk.Type(L"a");
                content->ChildRemove(field);
            },
            "finish a"},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        Create();
        UTF16String answer;
        field->NotifyWhenChangedInteractively(Callback([&] {
            // Opens the dialog once, at the message of this case. The list already has that
            // message, because the listener from Create was added earlier.
            if (heard.back() != c.heard || !answer.empty())
                return;
            Warning question(window.GetPlatformWindow());
            ui::UI_Container& form = *question.ChildGet(0);
            auto const name = Add<UI_TextEdit>(form, {5, 5, 80, 22});
            auto const place = Add<UI_TextEdit>(form, {5, 40, 80, 22});
            // The steps are queued one by one and run within RunModal. Both ways into a field are
            // tried, a call by the owner and a click, while the outer field is still in the midst
            // of its message.
            desk.Later([&] { name->UI_GainKeyboardFocus(ui::kFocusAdvance); });
            desk.Later([&] { desk.Type(L"Ada"); });
            desk.Later([&] { ClickText(*place); });
            desk.Later([&] { desk.Type(L" London"); });
            desk.Later([&] {
                // Read before the dialog closes, as its fields go with it.
                answer = name->GetValue() + place->GetValue();
                question.PostClose();
            });
            question.RunModal();
        }));
        ClickText(*field);
        c.work();
        EXPECT_EQ(answer, L"Ada London");
    }
}

TEST_F(TextEditTest, TheFieldThatIsClickedMayGoWithTheChangeOfTheLast)
{
    auto const last = Show(new UI_TextEdit, {20, 60, 200, 22});
    Create();
    // Worked out beforehand, since the field is gone by the time the click is over.
    POINT const place = OnScreen(*field, {100, 11});
    last->NotifyWhenChanged(Callback([this] {
        content->ChildRemove(field);
        // Drops the reference of the fixture too, so nothing here keeps the field alive while the
        // click on it is still being handled.
        field.reset();
    }));
    ClickText(*last);
    desk.Type(L"x");
    testing::internal::CaptureStderr();
    desk.Click(place);
    EXPECT_EQ(testing::internal::GetCapturedStderr(), ""); // no error was reported
    EXPECT_FALSE(field);
}

TEST_F(TextEditTest, TheKeysStayWhereTheyAreWhenTheFieldThatIsClickedGoesWithItsWindow)
{
    boost::intrusive_ptr<ui::TestWindow> palette(new ui::TestWindow({500, 0, 200, 100}));
    boost::intrusive_ptr<TestContent> const panel = Add<TestContent>(*palette, {0, 0, 200, 100});
    auto const next = Add<UI_TextEdit>(*panel, {20, 20, 100, 22});
    palette->UI_Show(true);
    // The palette goes, with the field that was clicked, while that click is under way. The keys
    // must then stay with the window where people typed and not go to a window that no longer
    // exists.
    Create().NotifyWhenChanged(Callback([&] { palette.reset(); }));
    ClickText(*field);
    desk.Type(L"x");
    ClickText(*next);
    EXPECT_FALSE(palette);
    EXPECT_EQ(GetActiveWindow(), window.GetPlatformWindow());
}

TEST_F(TextEditTest, TheFocusGoesNotBackIntoAFieldThatWentMeanwhile)
{
    Create().UI_GainKeyboardFocus(ui::kFocusRestored);
    {
        // The field goes while the lock is held. At the end of this block there is nothing to give
        // the focus back to, and the content is left with it.
        utility::KeyFocusLock const lock;
        content->ChildRemove(field);
        field.reset();
    }
    EXPECT_EQ(ui::UI_Node::UI_GetKeyboardFocusLeafNode(), content.get());
}

// As an inspector does that shows other controls for another value
TEST_F(TextEditTest, APressIsForNoButtonThatTheEndOfTheEditingPutsThere)
{
    auto const last = Show(new UI_TextEdit, {200, 10, 100, 20});
    boost::intrusive_ptr<UI_TextButton> button;
    // Puts a new button at the same place, so the mouse is over it without having moved.
    auto const makeButton = [&](UTF16String const& text) {
        if (button)
            content->ChildRemove(button);
        button = Show(new UI_TextButton, {10, 10, 100, 24});
        button->SetText(text);
        button->NotifyWhenChanged(OnMessage("pressed"));
    };
    makeButton(L"Copy");
    // A new button with the same label must not be pressed either; what counts is that it was not
    // there when people pressed.
    for (auto const* const next : {L"Copy", L"Delete"}) {
        last->NotifyWhenChanged(Callback([&] { makeButton(next); }));
        ClickText(*last);
        desk.Type(L"a");
        Click(*button);
        EXPECT_THAT(PopHeard(), IsEmpty());
        // The other field is no longer edited, so no change replaces the button this time and the
        // click arrives.
        Click(*button);
        EXPECT_THAT(PopHeard(), ElementsAre("pressed")) << "as people click again";
    }
}

TEST_F(TextEditTest, TheHostMayTakeTheFocusFromWhoeverHasIt)
{
    Create();
    ClickText(*field);
    desk.Type(L"a");
    heard.clear();
    // The host need not know which field has the focus or which part of it; the innermost node
    // passes the wish on, and the editing ends as if people had left.
    ui::UI_Node::UI_GetKeyboardFocusLeafNode()->UI_LoseKeyboardFocus();
    EXPECT_THAT(PopHeard(), ElementsAre("finish a", "changed a", "by leaving"));
    EXPECT_FALSE(field->UI_HasKeyboardFocus(false));
}

TEST_F(TextEditTest, APasteIsTakenBackAlone)
{
    Create();
    ClickText(*field);
    desk.Type(L"An hour of writing. ");
    desk.SetClipboardText(L"The wrong thing");
    desk.Press('V', {VK_CONTROL});
    desk.Press('Z', {VK_CONTROL});
    // Undo takes back the paste as one step and leaves the typing before it, though both belong to
    // the same edit.
    EXPECT_EQ(field->GetValue(), L"An hour of writing. ");
}

TEST_F(TextEditTest, AListenerMayEndTheEditingWithWhatIsPasted)
{
    Create();
    field->NotifyWhenChangedInteractively(Callback([&] {
        // A paste can be heard twice, as "paste and click another field" shows. Here the listener
        // ends the editing at the first message, and no second "continue" may come after the end.
        if (heard.back() == "continue new")
            field->UI_LoseKeyboardFocus();
    }));
    ClickText(*field);
    desk.SetClipboardText(L"new");
    desk.Press('V', {VK_CONTROL});
    EXPECT_THAT(PopHeard(),
        ElementsAre("begin", "continue new", "finish new", "changed new", "by leaving"));
}

TEST_F(TextEditTest, AListenerToTheLastFieldMayTakeTheFocusFromTheNext)
{
    auto const last = Show(new UI_TextEdit, {20, 60, 200, 22});
    // When the last field tells its change, the focus is already in the next one, which has not
    // begun its edit. Losing the focus there must stay silent: a field without a "begin" has no
    // end to tell.
    last->NotifyWhenChanged(
        Callback([] { ui::UI_Node::UI_GetKeyboardFocusLeafNode()->UI_LoseKeyboardFocus(); }));
    Create();
    ClickText(*last);
    desk.Type(L"a");
    desk.Press(VK_TAB);
    EXPECT_FALSE(field->UI_HasKeyboardFocus(false));
    EXPECT_THAT(PopHeard(), IsEmpty());
}

TEST_F(TextEditTest, AHiddenFieldTakesNoKeys)
{
    Create();
    ClickText(*field);
    desk.Type(L"a");
    heard.clear();
    // Hides the view around the field, not the field itself. The editing ends with its result all
    // the same, and later keys have no effect.
    content->UI_Show(false);
    desk.Type(L"b");
    EXPECT_THAT(PopHeard(), ElementsAre("finish a", "changed a", "by leaving"));
    EXPECT_EQ(field->GetValue(), L"a");
}

// What it throws is reported, and the editing ends for all others.
TEST_F(TextEditTest, AListenerMayFail)
{
    Create();
    auto const fail = Callback([] { throw std::runtime_error("expected"); });
    // In the first round only "changed" throws. From the second on each message of the edit does,
    // from "begin" to "cancel", and the end must still be told and the focus given up.
    field->NotifyWhenChanged(fail);
    for (int const key : {VK_RETURN, VK_ESCAPE}) {
        ClickText(*field);
        desk.Type(L"a");
        heard.clear();
        desk.Press(key);
        EXPECT_EQ(heard.back(), key == VK_RETURN ? "by enter" : "by escape");
        EXPECT_FALSE(field->UI_HasKeyboardFocus(false));
        field->NotifyWhenChangedInteractively(fail);
    }
}

TEST_F(TextEditTest, ListenersMayRemoveTheField)
{
    struct {
        char const* name;
        // 0 to 3 are the kinds of the interactive message. 4 and 5 are numbers of this test for
        // the two other listeners, which match no kind.
        int message;
        int key;
        bool isFocusedByHost = false;
    } const cases[] = {{"begin", 0, 0}, {"begin by the host", 0, 0, true}, {"continue", 1, 'A'},
        {"finish", 2, VK_RETURN}, {"cancel", 3, VK_ESCAPE}, {"changed", 4, VK_RETURN},
        {"end", 5, VK_RETURN}};
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        // Also drops the reference of the fixture, so the field may be destroyed while it is still
        // calling the listener. The empty pointer later proves that the listener ran.
        auto const remove = [&, this] {
            content->ChildRemove(field);
            field.reset();
        };
        field = Show(new UI_TextEdit, {20, 20, 200, 22});
        field->NotifyWhenChangedInteractively(
            Callback([&](UI_InteractiveControlChangedMessage* message) {
                if (message->GetChangeMessage() == c.message)
                    remove();
            }));
        if (c.message == 4)
            field->NotifyWhenChanged(Callback(remove));
        if (c.message == 5)
            field->NotifyWhenEditEnds(
                Callback([&](TextEditSessionEnd, UI_TextEdit*) { remove(); }));
        if (c.isFocusedByHost)
            field->UI_GainKeyboardFocus(ui::kFocusRestored);
        else
            ClickText(*field);
        if (c.key)
            desk.Type(L"a");
        // In some cases the field has gone with the letter, and there is nobody left to press the
        // key for.
        if (c.key && field)
            desk.Press(c.key);
        EXPECT_FALSE(field);
        EXPECT_EQ(content->ChildSize(), 0u);
    }
}

// Such as the owner of a search bar, who has shown what he found
TEST_F(TextEditTest, WhoActsOnEnterHearsWhenPeopleLeaveTheFieldAsItWasBefore)
{
    // Enter now tells the owner the text "a" but does not end the editing. Deleting it gives the
    // empty text from the beginning, which still differs from what the owner heard last, so
    // "changed" has to come.
    Create().SetFinishesOnEnter(false);
    ClickText(*field);
    desk.Type(L"a");
    desk.Press(VK_RETURN);
    desk.Press(VK_BACK);
    heard.clear();
    Click(*content, {350, 280});
    EXPECT_THAT(PopHeard(), ElementsAre("finish", "changed", "by leaving"));
}

TEST_F(TextEditTest, AListenerMayKeepPeopleInTheField)
{
    Create();
    // Brings people back each time they leave with a new text. In the second round the old edit is
    // told to its very end, "by leaving", before the new one begins.
    field->NotifyWhenChanged(Callback([&] { field->UI_GainKeyboardFocus(ui::kFocusRestored); }));
    ClickText(*field);
    desk.Type(L"a");
    Click(*content, {350, 280});
    EXPECT_TRUE(field->UI_HasKeyboardFocus(false));
    heard.clear();
    desk.Type(L"b");
    Click(*content, {350, 280});
    EXPECT_THAT(PopHeard(),
        ElementsAre("continue ab", "finish ab", "changed ab", "by leaving", "begin ab"));
}

// He shows a note over nothing, beside which people may go on.
TEST_F(TextEditTest, PeopleTypeOnWhileTheOwnerIsBusyWithTheResult)
{
    Create();
    boost::intrusive_ptr<ui::OS_Dialog> note;
    field->NotifyWhenChanged(Callback([&] {
        // The second result comes while this listener is known already to have shown its note, and
        // must not open another.
        if (note)
            return;
        // Without an owner window the dialog disables nothing, so the field can be clicked while
        // RunModal is running.
        note = new Warning(nullptr);
        desk.Later([&] {
            ClickText(*field);
            desk.Type(L"b");
        });
        desk.Later([&] { note->PostClose(); });
        note->RunModal();
        heard.push_back("closed");
    }));
    ClickText(*field);
    desk.Type(L"a");
    PopHeard();
    desk.Press(VK_RETURN);
    desk.Type(L"c");
    desk.Press(VK_RETURN);
    // The end of the first edit, "by enter", comes after "closed" because the listener returns
    // only then. By that time the second edit has begun and has reached "ab"; it must neither be
    // ended by the first nor lose its text.
    EXPECT_THAT(PopHeard(),
        ElementsAre("finish a", "changed a", "begin a", "continue ab", "closed", "by enter",
            "continue abc", "finish abc", "changed abc", "by enter"));
}

TEST_F(TextEditTest, ANewTextIsToldAlsoToWhoKeepsPeopleInTheFieldAtTheEnd)
{
    Create();
    field->NotifyWhenChangedInteractively(
        Callback([&](UI_InteractiveControlChangedMessage* message) {
            // Asks for the focus one step earlier than "changed". The messages that are still due
            // have to come before the new "begin".
            if (message->GetChangeMessage() == message->kFinishChange)
                field->UI_GainKeyboardFocus(ui::kFocusRestored);
        }));
    ClickText(*field);
    desk.Type(L"a");
    heard.clear();
    Click(*content, {350, 280});
    EXPECT_THAT(PopHeard(), ElementsAre("finish a", "changed a", "by leaving", "begin a"));
}

// A cell of a table is edited in a field, which its owner takes away later unless people are back.
TEST_F(TextEditTest, WhoIsSentBackIsThereBeforeWhatTheOwnerDoesLaterAboutTheEnd)
{
    std::pair<char const*, std::function<void()>> const ways[] = {
        {"Enter", [&] { desk.Press(VK_RETURN); }},
        {"Tab", [&] { desk.Press(VK_TAB); }},
        {"a click",
            [&] {
                Click(*content, {350, 280});
            }},
    };
    Show(new UI_TextEdit, {10, 100, 100, 20}); // for Tab
    for (auto const& [name, leave] : ways) {
        Create();
        field->NotifyWhenChanged(Callback([&] { ui::UI_RestoreFocus(*field); }));
        field->NotifyWhenEditEnds(Callback([&](TextEditSessionEnd, UI_TextEdit*) {
            // Looks again later, as an owner does who removes the field then. By that time the
            // focus that the "changed" listener asked for must be there, whichever way people
            // left.
            zylcore::threads::AsyncCallFromMainThread(
                [&] { heard.push_back(field->IsEditing() ? "stays" : "goes"); });
        }));
        ClickText(*field);
        desk.Type(L"a");
        leave();
        EXPECT_EQ(PopHeard().back(), "stays") << name;
        content->ChildRemove(field);
        // Taking the field out ends its editing again and queues one more call. It runs here, so
        // it does not mix with the next round.
        desk.Run();
    }
}

TEST_F(TextEditTest, AnOwnerMayRefuseWhatIsTypedInAPageThatGoes)
{
    auto const page = Add(*content, {0, 0, 200, 100});
    field = Add<UI_TextEdit>(*page, {10, 10, 100, 20});
    field->NotifyWhenChanged(Callback([&] {
        heard.push_back("no");
        // The page is on its way out, so people cannot be sent back. The refusal must be heard
        // once and not start the editing, and with it the telling, all over again.
        ui::UI_RestoreFocus(*field);
    }));
    ClickText(*field);
    desk.Type(L"4");
    content->ChildRemove(page);
    EXPECT_THAT(PopHeard(), ElementsAre("no"));
}

// Who gives the keys back, such as after a message by a timer, refuses only what he has just heard.
TEST_F(TextEditTest, AnAcceptedResultIsNotToldAgain)
{
    field = Show(new UI_TextEdit, {10, 220, 100, 20});
    auto const next = Show(new UI_TextEdit, {10, 250, 100, 20});
    field->NotifyWhenChanged(Callback([&] { heard.push_back("changed"); }));
    ClickText(*field);
    desk.Type(L"4");
    ClickText(*next);
    EXPECT_THAT(PopHeard(), ElementsAre("changed"));

    ClickText(*field);
    // Gives the focus to the field that has it already, while its text is still the 4 that the
    // owner has accepted. This must not count as a refusal, or leaving would tell "changed" a
    // second time.
    zylcore::threads::AsyncCallFromMainThread([&] { ui::UI_RestoreFocus(*field); });
    desk.Run();
    ClickText(*next);
    EXPECT_THAT(PopHeard(), IsEmpty());
}

TEST_F(TextEditTest, AnyButtonBringsPeopleToAnotherField)
{
    auto const first = Show(new UI_TextEdit, {10, 220, 100, 20});
    auto const next = Show(new UI_TextEdit, {10, 250, 100, 20});
    ClickText(*first);
    // The middle button has to move the focus like the left one; otherwise the letter would go to
    // the first field.
    desk.Click(OnScreen(*next, GetTextOf(*next)), 1, VK_MBUTTON);
    desk.Type(L"a");
    EXPECT_EQ(next->GetValue(), L"a");
}

TEST_F(TextEditTest, ShowsTheColoursOfItsState)
{
    // The points are in the field's own units. Those with y 11 are in the middle of its height,
    // those with y 0 on its upper edge.
    auto const getPixel = [&](PointT<float> const& point) {
        auto const place = OnScreen(*field, point);
        return desk.GetScreenshot(window.GetPlatformWindow()).At(place.x, place.y);
    };
    Create();
    EXPECT_EQ(getPixel({100, 11}), ui::ToPixel(ui::GetColor(ui::kColorField)));
    ClickText(*field);
    EXPECT_EQ(getPixel({100, 0}), ui::ToPixel(ui::GetColor(ui::kColorFieldFocusRing)));
    field->SetErrorState(true);
    // The field still has the focus, so the colour of the error has to win over the focus ring.
    EXPECT_EQ(getPixel({100, 0}), ui::ToPixel(ui::GetColor(ui::kColorFieldError)));
    field->SetDisabled(true);
    EXPECT_EQ(getPixel({100, 11}), ui::ToPixel(ui::GetColor(ui::kColorFieldDisabled)));
    ClickText(*field);
    EXPECT_FALSE(field->UI_HasKeyboardFocus(false));
}

TEST_F(TextEditTest, TypingRepaintsNothingElse)
{
    auto const neighbour = Show(new ui::UI_SubView, {20, 50, 200, 22});
    neighbour->UI_SetCustomDrawFunction(Callback([this](ui::UI_Node const*, drawbot::Drawbot*) {
        heard.push_back("painted");
        return true;
    }));
    field = Show(new UI_TextEdit, {20, 20, 200, 22});
    ClickText(*field);
    // The neighbour is painted once when all is shown. Typing then has to repaint an area that
    // does not reach it, 8 units below the field.
    EXPECT_THAT(PopHeard(), ElementsAre("painted"));
    desk.Type(L"abc");
    EXPECT_THAT(PopHeard(), IsEmpty());
}

TEST_F(TextEditTest, TheTextIsAsLargeAsTheViewAroundIt)
{
    // Which letter stands at a place, in units of the field
    auto const getLetterAt = [&](float x, float scale) {
        HWND edit = nullptr;
        field->Acc_GetPlatformWindow(edit);
        auto const pixels = static_cast<int>(x * scale);
        // The low word is the index of the letter at that pixel.
        return LOWORD(SendMessageW(edit, EM_CHARFROMPOS, 0, MAKELPARAM(pixels, 2)));
    };
    Create().SetValue(L"MMMMMMMMMMMMMMMMMMMM");
    auto const letter = getLetterAt(100, 1);
    EXPECT_GT(letter, 5);
    content->ChildRemove(field);
    auto const view = Show(new ui::UI_SubView, {0, 0, 400, 300});
    view->ChildPushBack(field);
    // The view doubles all in it, so twice the pixels must lead to the same letter; the text has
    // to grow with the field.
    view->UI_SetMatrix({{0, 0}, {2, 2}});
    EXPECT_EQ(getLetterAt(100, 2), letter);
    // Letters twice as large put half as many before the same place, rounded down.
    field->SetCustomFontSize(2 * field->GetFontSize());
    EXPECT_EQ(getLetterAt(100, 2), letter / 2);
}

TEST_F(TextEditTest, LeavesEachTurnOfTheWheelToTheViewAroundIt)
{
    class Counter : public ui::UI_SubView {
    public:
        bool UI_DoMouseEvent(ui::UI_Node*, ui::MouseEvent const& event) override
        {
            // Counts the turn but returns false, so it does not claim to have used it.
            turns += event.IsAction(ui::PointerEvent::kActionWheel);
            return false;
        }
        int turns = 0;
    };
    auto const around = Show(new Counter, {0, 0, 300, 200});
    Create();
    around->ChildPushBack(field);
    Click(*field);
    // The first point is over the text, the second below the field but still within the view
    // around it.
    for (PointT<float> const& point : {PointT<float>(50, 10), PointT<float>(50, 100)}) {
        MoveTo(*field, point);
        desk.Wheel(1);
        // Exactly one: the field must neither keep the turn for itself nor let it arrive twice.
        // The exchange sets the count back for the next turn.
        EXPECT_EQ(std::exchange(around->turns, 0), 1);
        desk.Wheel(0, 1);
        EXPECT_EQ(std::exchange(around->turns, 0), 1);
    }
}

} // namespace zylui::controls
