#pragma once

#include "platform/user/edit_view.h"

#include <optional>
#include <string_view>

namespace platform {

// The text entry control: what keys, pointer and messages do to its text and its caret
// (edit.cpp), the messages themselves (edit_messages.cpp) and its painting (edit_paint.cpp). The
// text lies in EditText, its lines in EditLines, and what is seen of them in EditView.
class Edit {
public:
    explicit Edit(Window& window)
        : mWindow(window)
    {
    }

    LRESULT Handle(UINT message, WPARAM wParam, LPARAM lParam);
    void HideCaret(int times);
    std::size_t GetCaretPlace() const { return mText.GetCaret(); }
    POINT GetCaretPosition() const { return mView.GetPosition(GetCaret()); }
    std::optional<POINT> GetWritingPlace() const;

private:
    static constexpr std::size_t kMostText = 0x7FFFFFFE;
    static constexpr UINT_PTR kBlink = 1, kDragOn = 2; // timers

    bool HasFocus() const { return GetFocus() == mWindow.handle; }
    bool IsStatic() const { return mWindow.style & (ES_READONLY | WS_DISABLED); }
    LRESULT HandleEditMessage(UINT message, WPARAM wParam, LPARAM lParam);
    LRESULT Notify(UINT code) const;

    void SetText(wchar_t const* text);
    enum class By { People, Program };
    void Replace(std::wstring_view text, By by = By::People);
    void Type(std::wstring_view text);
    void Delete(std::size_t from, std::size_t to);
    void Undo();
    void Copy() const;
    void Cut();
    void Paste();
    EditText::Replaced Change(std::wstring_view text, std::size_t limit, By by);
    void ShowChange(EditText::Replaced const& change, By by);
    void Tell(EditText::Replaced const& change) const; // which may be the end of this window
    void ShowWriting();
    std::optional<Gap> GetTheirCaret() const;

    Gap GetCaret() const;
    void Select(std::size_t anchor, std::size_t caret); // leaving the view alone
    void PutCaret(Gap const& gap, bool extend); // by the mouse, leaving the view alone, too
    void MoveCaret(Gap const& gap, bool extend);
    void MoveCaret(std::size_t place, bool extend) { MoveCaret(mLines.GetGap(place), extend); }
    void MoveByLines(int count, bool extend);
    void TurnPage(bool down, bool extend);
    void MoveSideways(bool right, bool byWords, bool extend);
    std::size_t GetEndOfSelection(bool right) const;
    void HandleKey(WPARAM key);
    void HandleCharacter(wchar_t character);

    Piece FindUnit(Gap const& gap) const;
    void SelectUnits(Gap const& gap);
    void HandlePress(POINT point, int count);
    void HandleMove(POINT point);
    void EndDrag();
    void DragOn();
    void TurnWheel(int turn, bool isVertical);
    void OpenMenu(POINT screenPoint, bool byKey);

    void Paint();
    void ShowDraft();
    void PaintLines(
        cairo_t* cairo, Region const& visible, Colour const& colour, Piece const& draft) const;
    void PaintRun(cairo_t* cairo, EditLines::Run const& run, POINT origin, Colour const& colour,
        Piece const& draft) const;
    void MarkChanges(Piece const& draft);
    void MovePainted(int down);
    void Describe(int line, std::initializer_list<Piece> marked, std::wstring& look) const;
    RECT GetPlace(std::size_t row, bool hasHighLetters = false) const;
    bool HasHighLetters(int line) const;
    bool ShowsSelection() const { return HasFocus() || mWindow.Is(ES_NOHIDESEL); }
    class ScDraft;

    Window& mWindow;
    EditText mText;
    EditLines mLines{mText};
    EditView mView{mWindow, mLines};
    std::size_t mLimit = kMostText;
    bool mIsPassword = false;
    std::optional<int> mColumn; // that the caret keeps to on its way up and down
    std::optional<Gap::Side> mCaretSide; // where it matters and is known
    bool mIsBlank = false; // the caret, as it blinks
    int mCaretHidden = 0;
    POINT mWritingPlace = {0, 0}; // as last painted

    // By which the next paint knows what looks otherwise
    using Colours = std::pair<DWORD, DWORD>; // of the ground and the text
    struct Row {
        std::wstring look; // all that its picture depends on
        bool hasHighLetters = false; // which reach into the rows beside it
    };
    struct Painted {
        int firstLine = 0;
        std::vector<Row> rows;
        RECT caret = {0, 0, 0, 0}, thumbs[2] = {};
        Colours colours;
    };
    Painted mPainted;
    std::wstring mLook; // of the row that is compared

    struct Scrolling {
        ScrollBar bar;
        POINT start;
    };
    std::optional<Scrolling> mScrolling; // while a thumb is dragged

    int mTurned = 0; // by the wheel, beyond the last whole line

    int mPresses = 0; // in a row: a drag then selects characters, words or lines
    LONG mLastPressTime = 0;
    POINT mLastPress = {0, 0};
    Piece mFirstUnit = {0, 0}; // which stays selected
};

} // namespace platform
