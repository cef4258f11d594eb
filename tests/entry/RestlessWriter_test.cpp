/*
 * Drives a multiline field through seeded sessions of keys, mouse, scrolling and changes by its
 * owner, and compares it with a string and two positions. Deeds of people change the field and the
 * string side by side, and the positions are then read from the field. Appending, resizing and the
 * like run inside Check(), which notes what was in view before and looks for it afterwards. After
 * a step the text and the selection have to agree with the model.
 */
#include "support/FieldTest.h"
#include "support/RandomSeed.h"
#include "zylui/controls/OS_EditTextItem_WIN.h"

#include <algorithm>
#include <functional>
#include <random>

namespace zylui::controls {

// Somebody writes, pastes, selects and scrolls without any aim, while the owner changes other
// lines, adds some, and gives the field another size or font. The text and the caret are then where
// a plain model has them, and people see their caret, or what they read before. Another text begins
// at its top.
class RestlessWriterTest : public FieldTest {
protected:
    using Place = std::size_t;

    // Whatever the owner does. Who sees all of a short text may see any part of it afterwards, but
    // goes on reading at the end when more comes there.
    void Check(std::function<void()> const& perform)
    {
        bool const sawCaret = hasKeys && !isReadOnly && IsCaretInView();
        bool const sawEnd = IsInView(text.size());
        // The first place of the topmost row that starts in view, and the first place of the row
        // after it. Both are members because ChangeOtherLine() has to move them along with the
        // text.
        first = FindBelow(0);
        second = FindBelow(GetY(first) + 1);
        bool const sawAll = sawEnd && first == 0;
        auto const before = text;
        perform();
        desk.Run();
        bool const isAppended = text != before && text.compare(0, before.size(), before) == 0;
        // Who saw the caret must see it still. Otherwise, who saw the end must see the new end,
        // unless the whole text was in view and nothing was appended. For the rest, the row they
        // read at the top has to touch what shows now.
        bool const isThere = sawCaret ? IsCaretInView()
            : sawEnd && (!sawAll || isAppended)
            ? IsInView(text.size())
            : sawAll || (second >= FindBelow(0) && first <= FindBelow(GetArea().bottom));
        EXPECT_TRUE(isThere) << (sawCaret ? "where people write" : "what they read");
    }

    void Open()
    {
        ULong32 flags = kEditTextFlag_Multiline | kEditTextFlag_VerticalScrollBar;
        isReadOnly = Pick(4) == 0;
        if (isReadOnly)
            flags |= kEditTextFlag_ReadOnly;
        if (Pick(4) == 0)
            flags |= kEditTextFlag_HorizontalScrollBar;
        text.clear();
        for (int count = Pick(60); count > 0; --count)
            text += GetLine();
        field = Show(new UI_TextEdit(Flags<ULong32>(flags)), {10, 10, 300, 150});
        field->SetValue(text);
        anchor = caret = 0;
        // Three of four sessions have the keyboard. In the others the caret stays at 0, and Live()
        // turns the deeds with keys into scrolling.
        hasKeys = Pick(4);
        if (hasKeys) {
            ClickText(*field);
            FindCaret();
        }
        desk.Advance(1000);
    }

    int Pick(std::size_t below) { return static_cast<int>(random() % below); }
    template <class Things> auto const& PickOne(Things const& things)
    {
        return things[static_cast<std::size_t>(Pick(std::size(things)))];
    }
    POINT GetPoint() // in the text
    {
        auto const area = GetArea();
        POINT point = {Pick(std::size_t(area.right)), Pick(std::size_t(area.bottom))};
        ClientToScreen(GetEdit(), &point);
        return point;
    }
    UTF16String GetPart()
    {
        // Right-to-left letters, ideographs, a character of two UTF-16 units and a long word
        // without blanks make rows break in different ways. Places count UTF-16 units, as the
        // string does.
        static constexpr wchar_t const* kParts[] = {L"a", L" ", L"some words ", L"25 ", L"(",
            L"\u05E9\u05DC\u05D5\u05DD ", L"\u4E2D\u6587", L"\U0001F44D",
            L"alongwordwithoutblanks"};
        return PickOne(kParts);
    }
    static constexpr wchar_t kSigns = L'\u5000';
    UTF16String GetLine() // which begins like no other
    {
        // Runs from U+5000 to U+770F and starts over after 10000 lines. ChangeOtherLine() knows
        // whole lines by this sign.
        UTF16String line(1, static_cast<wchar_t>(kSigns + lines++ % 10000));
        for (int count = Pick(6); count > 0; --count)
            line += GetPart();
        return line + L"\r\n";
    }

    // What people see

    std::pair<Place, Place> GetAnchorAndCaret() const
    {
        // The edit item with the focus tells which end of the selection is the caret. Without it
        // the field's own selection has to do.
        auto const* const edit =
            dynamic_cast<OS_EditTextItem_WIN*>(ui::UI_Node::UI_GetKeyboardFocusLeafNode());
        return edit ? edit->GetAnchorAndCaret_() : field->GetSelection();
    }

    HWND GetEdit() const
    {
        HWND edit = nullptr;
        field->Acc_GetPlatformWindow(edit);
        return edit;
    }
    RECT GetArea() const
    {
        RECT area = {};
        SendMessageW(GetEdit(), EM_GETRECT, 0, reinterpret_cast<LPARAM>(&area));
        return area;
    }
    int GetY(Place place) const
    {
        // The macro keeps the sign, so rows scrolled out above have a negative y. FindBelow() and
        // IsInView() depend on that.
        return GET_Y_LPARAM(SendMessageW(GetEdit(), EM_POSFROMCHAR, place, 0));
    }
    bool IsInView(Place place) const { return IsInView(POINT{GetArea().left, GetY(place)}); }
    bool IsCaretInView() const
    {
        POINT position = {};
        GetCaretPos(&position); // a place where a line is broken is in both
        return IsInView(position);
    }
    bool IsInView(POINT const& position) const
    {
        auto const area = GetArea();
        auto const count = static_cast<int>(SendMessageW(GetEdit(), EM_GETLINECOUNT, 0, 0));
        // The height of a row comes from the distance between the first and the last: 11 rows from
        // 0 to 160 give 16. A single row has no distance to measure and counts as 1.
        int const height = count > 1 ? (GetY(text.size()) - GetY(0)) / (count - 1) : 1;
        // The whole row has to fit, so with a height of 16 and a bottom of 140 a row at 128 is not
        // in view. A row at the very top counts even if the field is lower than the row.
        return position.x >= area.left && position.x < area.right && position.y >= 0
            && (position.y == 0 || position.y + height <= area.bottom);
    }
    // Halves the range, which works because y does not fall along the text. With rows of ten
    // places at -16, 0 and 16, it finds 10 for y = 0 and 20 for y = 1. If nothing lies that low,
    // it gives the end of the text.
    Place FindBelow(int y) const
    {
        Place found = 0;
        for (Place next = text.size(); found < next;) {
            auto const middle = (found + next) / 2;
            GetY(middle) < y ? found = middle + 1 : next = middle;
        }
        return found;
    }

    // What people do. Where keys lead that go by what shows is for others to test.

    void FindCaret() { std::tie(anchor, caret) = GetAnchorAndCaret(); }
    void Type(UTF16String const& part)
    {
        desk.Type(part);
        Replace(part);
    }
    void Press(int key, UTF16String const& typed = {})
    {
        desk.Press(key);
        if (anchor != caret || !typed.empty())
            return Replace(typed);
        bool const isBack = key == VK_BACK;
        if (isReadOnly || caret == (isBack ? 0 : text.size()))
            return;
        auto const from = isBack ? caret - 1 : caret;
        // A line break is two characters but goes with one key. In "a\r\nb" Backspace at 3 makes
        // the range 1 to 3, and so does Delete at 1.
        bool const isPair = text[from] == (isBack ? L'\n' : L'\r');
        anchor = from - (isPair && isBack);
        caret = from + 1 + (isPair && !isBack);
        Replace({});
    }
    void Replace(UTF16String const& with)
    {
        if (isReadOnly)
            return;
        // std::minmax returns references, so start and end are anchor and caret themselves. They
        // must not be read again once those two have changed.
        auto const [start, end] = std::minmax(anchor, caret);
        text.replace(start, end - start, with);
        anchor = caret = start + with.size();
    }

    void Paste()
    {
        UTF16String pasted;
        for (int count = Pick(4); count > 0; --count)
            pasted += GetLine();
        pasted += GetPart();
        desk.SetClipboardText(pasted);
        desk.Press('V', {VK_CONTROL});
        Replace(pasted);
    }
    void Undo()
    {
        auto const undo = [this] {
            desk.Press('Z', {VK_CONTROL});
            return field->GetValue();
        };
        // A second undo has to bring the text back, and the third leaves it undone. The model
        // keeps no history, so it takes the text from the field. With nothing to undo the three
        // are equal and pass.
        auto const before = undo();
        EXPECT_EQ(undo(), text) << "done twice";
        text = undo();
        EXPECT_EQ(text, before);
        FindCaret();
    }

    // What the owner does

    void ShowAnother()
    {
        text.clear();
        for (int count = 1 + Pick(60); count > 0; --count)
            text += GetLine();
        field->SetValue(text);
        desk.Run();
        FindCaret();
        EXPECT_TRUE(IsInView(0)) << "another text";
        // Undo must not bring the former text back. The comparison in Live() after this step would
        // show it.
        desk.Press('Z', {VK_CONTROL});
    }
    void ChangeOtherLine()
    {
        std::vector<std::pair<Place, Place>> others;
        auto const [start, end] = std::minmax(anchor, caret);
        for (Place from = 0, to = 0; from < text.size(); from = to) {
            // Ends a line after its break. In the last line without one, find() gives npos, and
            // size - 2 is taken, which makes the end of the text.
            to = std::min(text.find(L"\r\n", from), text.size() - 2) + 2;
            bool const isHis = text[from] >= kSigns && text[from] < kSigns + 10000;
            // Takes lines that begin with a sign, lie outside the selection and are shorter than
            // half of the text, so that the greater part stays the same.
            if (isHis && (to <= start || from > end) && to - from < text.size() / 2)
                others.push_back({from, to});
        }
        if (others.empty())
            return;
        auto const [from, to] = PickOne(others);
        auto const removed = Pick(2) ? to - from : 0;
        UTF16String const news = Pick(4) ? GetLine() : UTF16String();
        if (!removed && news.empty())
            return;
        text.replace(from, removed, news);
        for (auto* const place : {&anchor, &caret, &first, &second}) {
            // Places behind the change move with it: if 30 characters at 20 give way to 10, then
            // 60 becomes 40. The unsigned difference wraps, but the sum comes out right. A place
            // at the start stays, and one within the removed line ends at the new one's end at the
            // latest.
            if (*place >= from + removed && *place > from)
                *place += news.size() - removed;
            else
                *place = std::min(*place, from + news.size());
        }
        field->SetValue(text);
    }
    void Append()
    {
        UTF16String news;
        for (int count = 1 + Pick(Pick(5) ? 2 : 20); count > 0; --count)
            news += GetLine();
        // Asked before the text grows. Both ends have to be at the end for the caret to go along,
        // while a selection that merely reaches it stays as it is.
        bool const isAtEnd = std::min(anchor, caret) == text.size();
        text += news;
        if (isAtEnd)
            anchor = caret = text.size();
        field->AppendText(news);
    }

    void Live(unsigned session, int steps)
    {
        random.seed(session);
        Open();
        static constexpr int kKeys[] = {
            VK_LEFT, VK_RIGHT, VK_UP, VK_DOWN, VK_HOME, VK_END, VK_PRIOR, VK_NEXT};
        std::pair<char const*, std::function<void()>> const withKeys[] = {
            {"type", [&] { Type(GetPart()); }},
            {"begin a line", [&] { Press(VK_RETURN, L"\r\n"); }},
            {"press Backspace", [&] { Press(VK_BACK); }},
            {"press Delete", [&] { Press(VK_DELETE); }},
            {"paste", [&] { Paste(); }},
            {"undo", [&] { Undo(); }},
            {"move", [&] { desk.Press(PickOne(kKeys)); }},
            {"move far", [&] { desk.Press(PickOne(kKeys), {VK_CONTROL}); }},
            {"select", [&] { desk.Press(PickOne(kKeys), {VK_SHIFT}); }},
        };
        std::pair<char const*, std::function<void()>> const withMouse[] = {
            {"click", [&] { desk.Click(GetPoint()); }},
            {"drag", [&] { desk.Drag(GetPoint(), GetPoint()); }},
        };
        std::pair<char const*, std::function<void()>> const ofOwner[] = {
            {"change another line", [&] { ChangeOtherLine(); }},
            {"append", [&] { Append(); }},
            {"resize",
                [&] {
                    field->UI_SetLocalRectF({10, 10, 60.f + Pick(330), 30.f + Pick(260)});
                }},
            {"font", [&] { field->SetCustomFontSize(8.f + Pick(12)); }},
        };
        std::string story;
        for (int i = 0; i < steps && !HasFailure(); ++i) {
            int const what = Pick(10);
            if (what < 5 && hasKeys) {
                bool const points = Pick(6) == 0;
                auto const& [name, perform] = points ? PickOne(withMouse) : PickOne(withKeys);
                story += std::string("\n") + name;
                auto const before = std::pair(text, caret);
                // The y of the first character shows how far the text is scrolled. A click or drag
                // must not change it, whereas after a key the caret has to be in view, unless
                // neither text nor caret has changed.
                int const y = GetY(0);
                perform();
                desk.Advance(1000); // or clicks would count as double
                bool const isInView = points ? GetY(0) == y : IsCaretInView();
                // After keys and mouse the model takes the positions from the field, so the
                // comparison of selections further down tells something about scrolling and the
                // owner's deeds.
                FindCaret();
                EXPECT_TRUE(before == std::pair(text, caret) || isInView)
                    << (points ? "what they see" : "the caret");
            } else if (what < 7) {
                story += "\nscroll";
                desk.MoveTo(OnScreen(*field, {20, 20}));
                desk.Wheel(Pick(9) - 4);
                desk.Run();
            } else if (text.size() > 100 && Pick(20) == 0) {
                story += "\nanother text";
                ShowAnother();
            } else {
                auto const& [name, perform] = PickOne(ofOwner);
                story += std::string("\n") + name;
                Check(perform);
            }
            story += " " + std::to_string(anchor) + "," + std::to_string(caret);
            EXPECT_EQ(field->GetValue(), text);
            EXPECT_EQ(GetAnchorAndCaret(), std::pair(anchor, caret));
        }
        EXPECT_FALSE(HasFailure()) << "session " << session << story;
        content->ChildRemove(field);
    }

    std::mt19937 random;
    // Goes on counting from one text to the next, so that another text begins its lines with other
    // signs than the one before.
    int lines = 0;
    bool isReadOnly = false, hasKeys = false;
    boost::intrusive_ptr<UI_TextEdit> field;
    UTF16String text;
    Place anchor = 0, caret = 0;
    Place first = 0, second = 0; // what people saw, from its start to that of the next row
};

TEST_F(RestlessWriterTest, PeopleKeepTheirPlace)
{
    constexpr unsigned kSessions = 3;
    // Sessions of neighbouring seeds do not overlap: seed 2 gives 6 to 8, and seed 3 goes on at 9.
    for (unsigned i = 0; i < kSessions && !HasFailure(); ++i)
        Live(GetRandomSeed() * kSessions + i, /*steps=*/400);
}

} // namespace zylui::controls
