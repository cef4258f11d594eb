#pragma once

#include "platform/gdiplus/letters.h"

#include <optional>
#include <string_view>
#include <vector>

namespace Gdiplus {

struct TextLook;

// Letters side by side, seen from the baseline's start, and what draws them
struct LetterRow {
    std::vector<PlacedLetter> letters;
    int width; // without the blanks at its end
    int blanks;
    std::shared_ptr<Letters> font;
    bool hasOneForEach; // character
    std::vector<int> places; // of characters that share letters, unless only Pango knows them
};

// A font of one size that sets simple texts without a layout, which takes a part of the time.
class RowFont {
public:
    explicit RowFont(TextLook const& look);

    bool IsFor(TextLook const& look) const;
    // None for a text that takes more than letters of this font in a row
    std::optional<LetterRow> Set(std::wstring_view text);

private:
    std::vector<int> FindPlaces(std::size_t length) const;

    GpFontFamily const* mFamily;
    int mStyle;
    int mSize;
    bool mSmooth;
    bool mProportional;
    std::shared_ptr<Letters> mFont; // null: the letters have to be changed before they are drawn
    std::unique_ptr<hb_font_t, Releaser<hb_font_destroy>> mShapes;
    std::unique_ptr<hb_buffer_t, Releaser<hb_buffer_destroy>> mBuffer;
};

} // namespace Gdiplus
