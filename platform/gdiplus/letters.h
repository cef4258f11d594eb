#pragma once

#include "platform/gdiplus/font_files.h"

#include <unordered_map>
#include <vector>

namespace Gdiplus {

// How far letters cover each pixel. The mask lies as far from the baseline's start as the corner
// says.
struct Coverage {
    PixmanPtr mask;
    int left, top;
};

struct PlacedLetter {
    unsigned glyph;
    int x, y; // seen from the baseline's start
};

// The letters of one font and size, each drawn once.
class Letters {
public:
    Letters(FontFile const& file, double size, bool smooth);

    // Where letters are drawn onto colours, their edges shall have those of the stripes that the
    // screen's pixels have. Masks show the middle stripe.
    bool IsForStripes() const { return mIsForStripes; }
    int GetAscent() const { return mAscent; }
    int GetDescent() const { return mDescent; }

    RECT GetInk(PlacedLetter const* first, PlacedLetter const* end); // seen from the baseline
    // No mask where there is nothing but blanks
    Coverage Draw(PlacedLetter const* first, PlacedLetter const* end);

private:
    struct Letter {
        int left, top, width, height;
        std::vector<BYTE> coverage;
    };

    Letter const& Find(unsigned glyph);
    Letter Draw(unsigned glyph) const;

    hb_face_t* mFile;
    double mSize;
    int mFlags; // FreeType draws with them
    bool mIsForStripes;
    int mAscent = 0;
    int mDescent = 0;
    std::unordered_map<unsigned, Letter> mDrawn;
    std::size_t mBytes = 0;
};

} // namespace Gdiplus
