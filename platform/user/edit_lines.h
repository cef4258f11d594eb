#pragma once

#include "platform/gdi/drawing.h"

#include <string>
#include <vector>

namespace platform {

struct EditLine {
    std::size_t start, end; // without its CR LF
    int width;
};

// Where the lines of an edit control begin and end. There is always one.
class EditLines {
public:
    enum class Breaks { None, AtEnds, AtWords };

    void LayOut(std::wstring_view text, HFONT font, Breaks breaks, int width);

    std::vector<EditLine> const& Get() const { return mLines; }
    std::size_t Find(std::size_t place) const;
    int GetWidth() const; // of the widest

private:
    struct Paragraph {
        std::wstring text;
        std::vector<Label::Line> lines;
    };

    HFONT mFont = nullptr;
    int mWidth = 0;
    std::vector<Paragraph> mParagraphs; // stay as they are while their text does
    std::vector<EditLine> mLines;
};

} // namespace platform
