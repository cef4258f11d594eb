#pragma once

#include "platform/base/recent.h"
#include "platform/gdiplus/pixels.h"
#include "platform/gdiplus/row_font.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Gdiplus {

struct GpFontFamily;

constexpr int kUnitsInPixel = 1024; // in which texts are set

// All that decides how a text looks apart from its colour. Sizes are those of the target's pixels.
struct TextLook {
    std::wstring_view text;
    GpFontFamily const* family;
    int style;
    int size; // of the em, in those units
    int wrapWidth; // in pixels, 0 for lines as long as they like
    bool smooth;
    // Whether letters keep the distances of their font instead of taking whole pixels each. Then a
    // text has the same share of the picture at every size.
    bool proportional;
    // Known for the lines of a longer text. Else the first letter decides.
    std::optional<bool> beginsAtRight{};
};

struct SetLine {
    int width; // without the blanks at its end
    int blanks; // how wide those are
    std::size_t length; // how many characters it has
    bool hasColors = false; // of its own, such as emoji; masks do not show them
    bool beginsAtRight = false;
    Coverage coverage{}; // once the text was drawn
};

// Sets what takes more than letters of one font in a row, such as several lines or other scripts.
class TextLayout {
public:
    virtual ~TextLayout() = default;

    virtual void Set(TextLook const& look) = 0; // in place of the text before
    virtual std::vector<SetLine> Measure() const = 0;
    virtual RECT GetInk(std::size_t line) const = 0; // in pixels, seen from the baseline's start
    virtual void Show(std::size_t line, cairo_t* context) const = 0; // from the current point
};
extern "C" TextLayout* MakePangoLayout(); // lies in a library of its own

// Sets texts and keeps the latest ones of its thread, since labels are measured and drawn again and
// again. Unless a look is proportional, all positions are whole pixels, so that letters never
// change their distances.
class Typesetter {
public:
    static Typesetter& OfThread();

    // Valid until another text is asked for.
    std::vector<SetLine> const& Measure(TextLook const& look);
    std::vector<SetLine> const& Draw(TextLook const& look);
    // None for a text that takes more.
    std::optional<LetterRow> SetInRow(TextLook const& look);
    TextLayout* LayOut(TextLook const& look); // null where the part that does it is missing

private:
    struct KeptText {
        TextLook look; // its text lies in the next member
        std::wstring text;
        std::optional<LetterRow> row{}; // of a simple text, until drawn
        std::vector<SetLine> lines;
        bool drawn = false;
        bool lacksFiles = false; // such as fonts, which could not be opened: it is set again
        std::size_t weight = 0; // in bytes, roughly
    };

    struct KeptRow {
        TextLook look{};
        std::wstring text{};
        LetterRow row{};
        std::size_t weight = 0;
    };

    KeptText& Find(TextLook const& look);
    TextLayout* LayOut(KeptText& kept);

    RowFont& FindRowFont(TextLook const& look);

    std::unique_ptr<TextLayout> mLayout; // made when first needed
    KeptText const* mLaidOut = nullptr; // on it at present
    std::vector<RowFont> mRowFonts;
    // In each half, room for about two thousand drawn labels
    platform::Recent<std::size_t, KeptText, 4 << 20> mKept;
    platform::Recent<std::size_t, KeptRow, 1 << 18>
        mRows; // of labels that others draw, as in menus
};

} // namespace Gdiplus
