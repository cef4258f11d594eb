#pragma once

#include "platform/gdi/drawing.h"
#include "platform/user/edit_text.h"

#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace platform {

// Where a caret stands: between two characters and beside one of them. These are apart where a line
// is broken, or where Hebrew meets English.
struct Gap {
    enum Side { BehindLast, BeforeNext };

    std::size_t place;
    Side side;
};

// The lines of an edit control's text, which know where each character stands. There is always one.
// Lines are laid out when somebody first asks for them, in runs of some hundred characters at most,
// and after a change only the runs around it anew. So a key costs the same in a long line and in a
// long text. Where it moves all breaks behind it, as without blanks, these stay rough until they
// are refined, and so does what lies far behind the first lines that are new or have another width.
// A run has one direction of writing. Each paragraph begins at the side where its first letter
// does.
class EditLines {
public:
    enum class Breaks { None, AtEnds, AtWords };

    struct Direction {
        unsigned char level = 0, ofLine = 0; // odd ones run from right to left

        bool RunsRight() const { return level % 2 == 0; }
        bool LineRunsRight() const { return ofLine % 2 == 0; }
        bool IsOfLine() const { return RunsRight() == LineRunsRight(); }
        bool operator==(Direction const& other) const
        {
            return level == other.level && ofLine == other.ofLine;
        }
    };

    // A part of a line that is measured and drawn on its own.
    struct Run {
        std::size_t start, end; // without the line's end
        int line;
        int x, width; // in the line
        bool isRough = false; // it may not end where it should
        bool goesOn = false; // in the line of the one before, where directions change within a line
        Direction direction = {};
        int order = 0; // in its line, as seen from the left

        std::size_t GetEdge(bool right) const
        {
            return right == direction.RunsRight() ? end : start;
        }
    };

    explicit EditLines(EditText const& text) // borrowed
        : mEditText(text)
        , mText(text.Get())
    {
    }

    void SetFont(HFONT font);
    void SetMask(wchar_t mask); // stands for each character, 0 for none
    void SetBreaks(Breaks breaks, int width);
    void DiscardLayout();
    void Update(EditText::Replaced change);

    bool Refine(int firstLine, int lastLine); // whether any was rough
    void Refine();

    int GetLineHeight() const;
    int GetCount() const { return GetRuns().back().line + 1; }
    int GetWidth() const; // of the widest
    int GetWidth(int line) const;
    int Find(std::size_t place) const { return FindRun(place)->line; }
    std::pair<std::size_t, std::size_t> GetRange(int line) const; // without the line's end

    int Find(Gap const& gap) const { return FindRun(gap)->line; }
    int GetX(Gap const& gap) const; // in its line
    Gap GetWrittenFrom(
        Gap const& gap) const; // where the letters beside a caret begin, if elsewhere
    Gap FindGap(int line, int x) const; // the nearest to it, beside the character there
    Gap GetGap(std::size_t place) const; // beside what runs like the line
    Gap GetTypedGap(std::size_t place) const; // where the next letter is likely to come
    Gap GetEnd(int line) const;
    std::size_t GetBeside(Gap const& gap, bool right) const; // what the caret comes to
    bool RunsRight(std::size_t place) const { return FindRun(place)->direction.LineRunsRight(); }

    Run const* FindRunOfLine(int line) const; // the first
    Run const* FindNext(Run const* run) const; // in the same line, or null
    std::unique_ptr<Label> MakeLabel(Run const& run) const;

private:
    using Runs = std::vector<Run>;

    static constexpr std::size_t kLettersAtOnce = 30000; // in about the time of a frame

    std::unique_ptr<Label> MakeLabel(
        std::wstring text, Writing writing = Writing::ByFirstLetter) const;
    Runs const& GetRuns() const;
    Runs::const_iterator FindRun(std::size_t place) const;
    Runs::const_iterator FindRun(Gap const& gap) const;
    Run const* FindNeighbour(Run const& run, bool right) const; // in its line, or null
    bool StandsOutside(Gap const& gap, Run const& run) const;

    bool IsLineEnd(std::size_t place) const;
    std::size_t FindLineEnd(std::size_t start, std::size_t limit) const;
    std::size_t GetNextStart(std::size_t end) const;
    Run MeasureRun(std::size_t start, std::size_t end) const;
    Runs Measure(std::size_t start, std::size_t wantedEnd) const;
    Runs BreakAtWords(std::size_t start) const;
    void AddBrokenLine(std::size_t start, std::size_t end, Runs& runs) const;
    Run GetRoughLine(std::size_t start, std::size_t length) const;
    void MarkRough();
    void LayOutChange(std::size_t place, std::size_t removed, std::size_t added);

    struct Fresh {
        Runs runs;
        std::size_t next; // of the old runs, which stays behind them
    };
    struct Meeting { // of fresh runs with old ones
        std::size_t count; // of the fresh ones before it
        std::size_t old; // the first behind it
        bool isThere;
    };
    void LayOut(std::size_t first, std::size_t next, std::size_t lettersAtOnce = kLettersAtOnce);
    Fresh MeasureAnew(std::size_t start, std::size_t next, std::size_t lettersAtOnce) const;
    Meeting FindMeeting(Runs const& fresh, std::size_t old) const;
    void Splice(std::size_t first, std::size_t next, Runs fresh);
    void Place(Runs& runs, Run const* before) const;
    void Place(Run& run, Run const& before) const;

    std::vector<Direction> FindDirections(std::size_t start, std::size_t end) const;
    std::size_t FindTurn(std::size_t start, std::size_t end) const;
    EditText::Replaced UpdateDirections(EditText::Replaced const& change);

    EditText const& mEditText;
    std::wstring const& mText;
    HFONT mFont = nullptr;
    wchar_t mMask = 0;
    Breaks mBreaks = Breaks::None;
    int mBreakWidth = 0;

    // Filled on demand.
    mutable Runs mRuns;
    mutable std::vector<Direction> mDirections; // of each character, unless all run to the right
    mutable std::optional<int> mWidest;
    mutable int mLineHeight = 0;
    unsigned mIncompleteLabels = CountIncompleteLabels(); // as of which all is measured
};

} // namespace platform
