#pragma once

#include "platform/base/recent.h"
#include "platform/gdi/drawing.h"
#include "platform/user/edit_text.h"

#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace platform {

// The lines of an edit control's text, which know where each character stands. There is always one.
// Lines are laid out when somebody first asks for them, in runs of some hundred characters at most,
// and after a change only the runs around it anew. So a key costs the same in a long line and in a
// long text. Where it moves all breaks behind it, as without blanks, these stay rough until they
// are refined, and so does what lies far behind the first lines that are new or have another width.
// Each paragraph begins at the side where its first letter does. A label knows the order of what it
// shows, so texts are parted only where that does not go by both sides. Labels stay for a while: a
// key shapes only what is new.
class EditLines {
public:
    enum class Breaks { None, AtEnds, AtWords };

    // A part of a line that is measured on its own.
    struct Run {
        std::size_t start, end; // without the line's end
        bool runsRight; // as its paragraph
        int line = 0;
        int x = 0, width = 0; // in the line, from where that begins
        bool isRough = false; // it may not end where it should
        int row = 0; // of a label that lines share, since their order goes by each other

        std::size_t FindPlace(std::size_t inText) const { return std::min(inText, end) - start; }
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
    bool HasLayout() const { return !mRuns.empty(); } // so that people may have seen it
    void Update(EditText::Replaced const& change);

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
    Gap FindGap(int line, int x) const; // the nearest to it, beside the character there
    Gap GetGap(std::size_t place) const; // beside what runs like the line
    Gap GetTypedGap(std::size_t place) const; // where the next letter is likely to come
    Gap GetEnd(int line) const;
    std::size_t GetBeside(Gap const& gap, bool right) const; // what the caret comes to
    bool RunsRight(std::size_t place) const { return FindRun(place)->runsRight; }

    struct Part { // of a line, with all runs from one to before another
        Run const *first, *next;
        Run const* begin() const { return first; }
        Run const* end() const { return next; }
    };
    Part FindPart(int line, int left, int right) const; // between two places in it
    struct PlacedLabel {
        Label const& label; // until the next one is asked for
        int x; // in its line
    };
    PlacedLabel GetLabel(Run const& run) const;
    void Describe(Run const& run, std::wstring& look) const; // by all that it looks like

private:
    using Runs = std::vector<Run>;

    static constexpr std::size_t kLettersAtOnce = 30000; // in about the time of a frame

    Label& KeepLabel(std::wstring shown, bool runsRight, bool isBroken = false,
        std::unique_ptr<Label> measured = nullptr) const;
    std::unique_ptr<Label> MakeLabel(std::wstring_view text, bool runsRight) const;
    std::wstring GetShown(Piece const& part) const;
    Runs const& GetRuns() const;
    Runs::const_iterator FindRun(std::size_t place) const;
    Runs::const_iterator FindRun(Gap const& gap) const;
    Part FindLine(int line) const;
    Part FindSharing(Run const& run) const; // its label
    bool GoesOn(std::size_t run) const; // the paragraph of the one before

    bool IsLineEnd(std::size_t place) const;
    std::size_t FindLineEnd(std::size_t start, std::size_t limit) const;
    std::size_t GetNextStart(std::size_t end) const;
    bool FindDirection(std::size_t paragraph) const;
    std::wstring_view GetNear(std::size_t place, std::size_t length) const;

    struct Start {
        std::size_t place;
        bool runsRight;
    };
    bool IsSeam(Start const& start, std::size_t end) const;
    Runs Measure(Start const& start, std::size_t wantedEnd) const;
    Runs BreakAtWords(Start const& start, std::size_t wantedEnd) const;
    std::size_t FindRunEnd(Start const& start, std::size_t wantedEnd) const;
    Run GetRoughLine(Start const& start, std::size_t length) const;
    bool GrowLine(EditText::Replaced const& change);
    bool KeepsEnds(std::size_t run, Piece const& added) const;
    bool BeginsAsBefore(std::size_t run, std::size_t change) const;
    bool BeginsAnew(std::size_t place) const;
    void MarkRough();
    std::pair<std::size_t, std::size_t> FindChanged(EditText::Replaced const& change) const;
    std::size_t FindTurning(std::size_t place) const;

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
    Fresh MeasureAnew(Start start, std::size_t next, std::size_t lettersAtOnce) const;
    Meeting FindMeeting(Runs const& fresh, std::size_t old, std::size_t reach) const;
    void Splice(std::size_t first, std::size_t next, Runs fresh);
    void Place(Runs& runs, Run const* before) const;
    void Place(Run& run, Run const& before) const;

    EditText const& mEditText;
    GapText const& mText;
    HFONT mFont = nullptr;
    wchar_t mMask = 0;
    Breaks mBreaks = Breaks::None;
    int mBreakWidth = 0;

    // Filled on demand.
    mutable Runs mRuns;
    mutable bool mMayRunLeft = false; // any letter
    mutable std::optional<int> mWidest;
    mutable int mLineHeight = 0;
    struct KeptLabel {
        std::unique_ptr<Label> label;
        std::size_t weight = 0; // in letters
    };
    mutable Recent<std::wstring, KeptLabel, 20000> mLabels; // by their texts, and how they run
    unsigned mIncompleteLabels = CountIncompleteLabels(); // as of which all is measured
};

} // namespace platform
