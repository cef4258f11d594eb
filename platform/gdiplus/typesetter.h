#pragma once

#include "platform/gdiplus/pixels.h"
#include "platform/gdiplus/row_font.h"

#include <pango/pangocairo.h>

#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace Gdiplus {

struct GpFontFamily;

template <class Object> using ObjectPtr = std::unique_ptr<Object, Releaser<g_object_unref>>;
using FontOptions = std::unique_ptr<cairo_font_options_t, Releaser<cairo_font_options_destroy>>;
FontOptions MakeFontOptions(bool smooth, bool proportional);

// All that decides how a text looks apart from its colour. Sizes are those of the target's pixels.
struct TextLook {
    std::wstring_view text;
    GpFontFamily const* family;
    int style;
    int size; // of the em, in Pango's units
    int wrapWidth; // in pixels, 0 for lines as long as they like
    bool smooth;
    // Whether letters keep the distances of their font instead of taking whole pixels each. Then a
    // text has the same share of the picture at every size.
    bool proportional;
};

struct SetLine {
    int width; // without the blanks at its end
    int blanks; // how wide those are
    bool hasColors = false; // of its own, such as emoji; masks do not show them
    PixmanPtr mask{}; // how far the letters cover each pixel, once the text was drawn
    int left = 0; // of the mask, seen from the baseline's start
    int top = 0;
};

// Sets texts and keeps the latest ones of its thread, since labels are measured and drawn again and
// again. Unless a look is proportional, all positions are whole pixels, so that letters never
// change their distances.
class Typesetter {
public:
    static Typesetter& OfThread();

    // Valid until another text is asked for.
    std::vector<SetLine> const& Measure(TextLook const& look);
    std::vector<SetLine> const& Draw(TextLook const& look);
    PangoLayout* LayOut(TextLook const& look);

private:
    struct KeptText {
        TextLook look; // its text lies in the next member
        std::wstring text;
        std::optional<LetterRow> row{}; // of a simple text, until drawn
        std::vector<SetLine> lines;
        bool drawn = false;
        std::size_t bytes = 0; // roughly
    };
    using KeptTexts = std::unordered_map<std::size_t, KeptText>;

    KeptText& Find(TextLook const& look);
    PangoLayout* LayOut(KeptText const& kept);
    void Count(KeptText& kept, std::size_t bytes);

    RowFont& FindRowFont(TextLook const& look);

    PangoLayout* GetLayout(TextLook const& look);

    ObjectPtr<PangoLayout> mLayouts[2][2]; // with soft edges, with proportional distances
    KeptText const* mLaidOut = nullptr; // on one of the layouts at present
    std::vector<RowFont> mRowFonts;
    KeptTexts mLatest;
    KeptTexts mOlder;
    std::size_t mLatestBytes = 0;
};

} // namespace Gdiplus
