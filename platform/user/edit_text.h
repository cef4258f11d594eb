#pragma once

#include "platform/user/characters.h"
#include "platform/user/gap_text.h"

#include <algorithm>
#include <string>
#include <string_view>

namespace platform {

// Some programs copy texts with signs of their own for that.
constexpr bool EndsLine(wchar_t c)
{
    return c == L'\r' || c == L'\n' || c == 0x2028 || c == 0x2029;
}

// The text of an edit control, its selection and one step of undo. Places count units of the text,
// of which a character may have several, such as its accents. Lines end in CR LF.
class EditText {
public:
    GapText const& Get() const { return mText; }
    void Set(std::wstring text);

    // The selection lies between an anchor and the caret.
    std::size_t GetCaret() const { return mCaret; }
    std::size_t GetStart() const { return std::min(mAnchor, mCaret); }
    std::size_t GetEnd() const { return std::max(mAnchor, mCaret); }
    Piece GetSelection() const { return {GetStart(), GetEnd()}; }
    bool HasSelection() const { return mAnchor != mCaret; }
    void HideWords(bool hide) { mHidesWords = hide; } // makes one of the whole text
    std::wstring GetSelected() const
    {
        return std::wstring(mText.GetPart(GetStart(), GetEnd() - GetStart()));
    }
    void Select(std::size_t anchor, std::size_t caret);
    void MoveCaret(std::size_t place, bool extend) { Select(extend ? mAnchor : place, place); }

    std::size_t GetNext(std::size_t place) const;
    std::size_t GetPrevious(std::size_t place) const;
    Piece GetCharacter(std::size_t place) const; // which has that place, or begins there
    std::size_t GetLastSign(std::size_t place) const; // of the character before
    std::size_t GetNextWord(std::size_t place) const; // where it starts
    std::size_t GetPreviousWord(std::size_t place) const;
    Piece FindWord(std::size_t place) const; // with the character there, or up to it

    struct Replaced {
        std::size_t place, removed, added;

        std::size_t Follow(std::size_t other) const // to where that is now
        {
            auto const end = place + removed;
            return other <= place ? other
                : other < end     ? std::min(other, place + added)
                                  : other - removed + added;
        }
    };
    // Whatever goes beyond the limit is left out.
    Replaced Replace(std::wstring_view text, std::size_t limit, bool mayUndo);
    bool CanUndo() const { return mChange.length || !mChange.before.empty(); }
    Replaced Undo(); // done twice, it brings the change back
    void ForgetUndo() { mChange = {}; }
    void EndStep() // what comes next is taken back by itself
    {
        if (mChange.state == kOpen)
            mChange.state = kOver;
    }

    // A draft stands in place of the selection for a moment. Both come back unchanged.
    Replaced PutDraft(std::wstring const& draft);
    Replaced RemoveDraft();

private:
    bool IsBehindLineEnd(std::size_t place) const;
    void Remember(std::size_t start, std::wstring const& removed, std::size_t added);
    void MoveChange(std::size_t start, std::size_t removed, std::wstring_view text);

    GapText mText;
    std::size_t mAnchor = 0, mCaret = 0;
    bool mHidesWords = false;

    enum State {
        kOver,
        kOpen, // to what people do next
        kTakenBack, // and what stood there before is the text that people wanted no more
    };
    struct Change {
        std::size_t start = 0, length = 0; // what stands there now
        std::wstring before;
        State state = kOver;
    };
    Change mChange;

    struct Covered {
        std::wstring text;
        std::size_t anchor, caret;
    };
    Covered mCovered = {{}, 0, 0}; // by a draft
};

} // namespace platform
