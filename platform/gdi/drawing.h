#pragma once

// What the layer's own windows are drawn with: frames, menus, tips and text fields.

#include "platform/gdi/dc_internal.h"

#include <memory>
#include <optional>
#include <string_view>
#include <utility>
#include <vector>

namespace platform {

int ToPixels(int units); // at the scale of the interface
int GetLineWidth(); // of one unit, but sharp and always in sight
constexpr int kFontSize = 12; // of the system's own texts, in units
LOGFONTW GetSystemFont();

constexpr DWORD ToRgb(COLORREF bgr) // 0xRRGGBB
{
    return (bgr & 0xFF) << 16 | (bgr & 0xFF00) | (bgr >> 16 & 0xFF);
}

struct Colour {
    double red, green, blue;

    constexpr Colour(unsigned rgb) // 0xRRGGBB
        : red((rgb >> 16 & 0xFF) / 255.0)
        , green((rgb >> 8 & 0xFF) / 255.0)
        , blue((rgb & 0xFF) / 255.0)
    {
    }
};

constexpr Colour Mix(Colour const& from, Colour const& to, double share)
{
    Colour mixed = from;
    mixed.red += (to.red - from.red) * share;
    mixed.green += (to.green - from.green) * share;
    mixed.blue += (to.blue - from.blue) * share;
    return mixed;
}

// What belongs to a window, such as its frame and its menus, lies on the ground of its content.
struct FrameLook {
    bool isDark;
    Colour ground, text;

    Colour GetShade(double share) const { return Mix(ground, text, share); }
    Colour GetPaper() const { return Mix(ground, 0xFFFFFF, isDark ? 0.04 : 0.7); } // of menus, tips
};

Cairo OpenCairo(HDC dc); // in the DC's coordinates, cut to what it may change
void SetColour(cairo_t* cairo, Colour const& colour);
void FillRect(cairo_t* cairo, RECT const& rect, Colour const& colour);
void FillPaper(cairo_t* cairo, RECT const& area, FrameLook const& look); // with a line around it

// Where a caret stands: between two characters and beside one of them. These are apart where a line
// is broken, or where Hebrew meets English. A line's start is beside neither of them where it has a
// word of the other direction.
struct Gap {
    enum Side { BehindLast, BeforeNext, AtStart };

    std::size_t place;
    Side side;
};

// A short text, in the system's font unless another one is given. Places count its characters.
class Label {
public:
    struct Line {
        std::size_t start, end;
        int width;
    };

    virtual ~Label() = default;

    virtual void SetWidth(int width) = 0; // broken into lines, or
    virtual void Shorten(int width) = 0; // cut off with three dots
    virtual void Underline(std::wstring_view before) = 0; // the character behind that part
    virtual SIZE GetSize() const = 0;
    virtual bool FitsInto(int height) const = 0; // with all of its letters, such as high accents
    virtual std::vector<Line> GetLines() const = 0;
    virtual void Draw(cairo_t* cairo, POINT position, Colour const& colour) const = 0;

    // What follows is about the first line, unless another is chosen. Then its places count from
    // where that begins, and its size and picture are those of that line alone.
    virtual void Choose(std::size_t line) = 0;
    virtual int GetX(Gap const& gap) const = 0;
    virtual std::size_t FindCharacter(int x) const = 0; // the nearest to it
    virtual Gap GetGap(std::size_t place) const = 0; // beside what runs like the line
    // What a caret comes to, or nothing where it leaves the line
    virtual std::optional<std::size_t> FindBeside(std::size_t place, bool right) const = 0;
    // What a part of the text covers: several places where it is written in both directions.
    virtual std::vector<std::pair<int, int>> GetReach(std::size_t start, std::size_t end) const = 0;
};
// At which side a text begins: as its first letter does, or as the text of which it is a part
enum class Writing { ByFirstLetter, FromLeft, FromRight };
std::unique_ptr<Label> MakeLabel(
    std::wstring_view text, HFONT font = nullptr, Writing writing = Writing::ByFirstLetter);
// Those of this thread that may lack letters, since no file could be opened for them
unsigned CountIncompleteLabels();

// This one lies in a library of its own.
extern "C" Label* MakePangoLabel(std::wstring_view text, LOGFONTW const& font, Writing writing);

} // namespace platform
