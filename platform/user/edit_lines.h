#pragma once

#include "platform/gdi/drawing.h"

#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace platform {

// The lines of an edit control's text. There is always one. Lines are laid out when somebody first
// asks for them, in runs of some hundred characters at most, and after a change only the runs
// around it anew. So a key costs the same in a long line and in a long text. Where it moves all
// breaks behind it, as without blanks, these stay rough until they are settled, and so does what
// lies far behind the first lines.
class EditLines {
public:
    enum class Breaks { None, AtEnds, AtWords };

    // A part of a line that is measured and drawn on its own.
    struct Run {
        std::size_t start, end; // without the line's end
        int line;
        int x, width; // in the line
        bool isRough = false; // it may not end where it should
    };

    explicit EditLines(std::wstring const& text) // borrowed
        : mText(text)
    {
    }

    void SetFont(HFONT font);
    void SetMask(wchar_t mask); // stands for each character, 0 for none
    void SetBreaks(Breaks breaks, int width);
    void LayOutAnew();
    void NoteChange(std::size_t place, std::size_t removed, std::size_t added);

    void Settle(int firstLine, int lastLine) const;
    void Settle() const;

    int GetLineHeight() const;
    int GetCount() const { return GetRuns().back().line + 1; }
    int GetWidth() const; // of the widest
    int GetWidth(int line) const;
    int Find(std::size_t place) const { return FindRun(place)->line; }
    std::pair<std::size_t, std::size_t> GetRange(int line) const; // without the line's end

    int GetX(std::size_t place) const; // in its line
    std::size_t FindPlace(int line, int x) const; // the gap nearest to it

    Run const* FindRunOfLine(int line) const; // the first
    Run const* FindNext(Run const* run) const; // in the same line, or null
    std::unique_ptr<Label> MakeLabel(Run const& run) const { return MakeLabel(run.start, run.end); }
    std::unique_ptr<Label> MakeLabel(std::wstring text) const; // of a text that is not among them

private:
    using Runs = std::vector<Run>;

    Runs const& GetRuns() const;
    Runs::const_iterator FindRun(std::size_t place) const;
    std::unique_ptr<Label> MakeLabel(std::size_t start, std::size_t end) const
    {
        return MakeLabel(mText.substr(start, end - start));
    }

    bool IsLineEnd(std::size_t place) const;
    std::size_t FindLineEnd(std::size_t start, std::size_t limit) const;
    std::size_t GetNextStart(std::size_t end) const;
    Runs Measure(std::size_t start, std::size_t wantedEnd) const;
    Runs BreakAtWords(std::size_t start) const;
    Runs GetRoughLine(std::size_t start) const;
    void LayOut(std::size_t first, std::size_t next) const;
    void Place(Run& run, Run const& before) const;

    std::wstring const& mText;
    HFONT mFont = nullptr;
    wchar_t mMask = 0;
    Breaks mBreaks = Breaks::None;
    int mBreakWidth = 0;

    // Filled on demand.
    mutable Runs mRuns;
    mutable std::optional<int> mWidest;
    mutable int mLineHeight = 0;
};

} // namespace platform
