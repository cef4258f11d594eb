#include "platform/base/parts.h"
#include "platform/gdi/drawing.h"
#include "platform/gdiplus/gdiplus_internal.h"
#include "platform/gdiplus/typesetter.h"

#include <algorithm>
#include <cstdlib>

namespace platform {
namespace {

thread_local unsigned incompleteLabels = 0;

std::optional<Gdiplus::LetterRow> SetInRow(std::wstring_view text, LOGFONTW const& font)
{
    Gdiplus::GpFontFamily* family = nullptr;
    Gdiplus::DllExports::GdipCreateFontFamilyFromName(font.lfFaceName, nullptr, &family);
    if (!family)
        return {};
    int const style = (font.lfWeight >= FW_BOLD ? Gdiplus::FontStyleBold : 0)
        | (font.lfItalic ? Gdiplus::FontStyleItalic : 0);
    int const size = std::abs(font.lfHeight) * Gdiplus::kUnitsInPixel;
    auto row =
        Gdiplus::Typesetter::OfThread().SetInRow({text, family, style, size, 0, true, false});
    if (row && row->font->IsForStripes())
        return {};
    return row;
}

// Sets a simple text itself. Pango comes when it takes more. Where that part is missing, the text
// stays as it is, or out.
class RowLabel : public Label {
public:
    RowLabel(std::wstring_view text, LOGFONTW const& font, Writing writing)
        : mText(text)
        , mFont(font)
        , mWriting(writing)
        , mRow(writing == Writing::FromRight ? std::nullopt : SetInRow(text, font))
    {
        if (!mRow) {
            CallPango();
            return;
        }
        mAscent = mRow->font->GetAscent();
        mHeight = mAscent + mRow->font->GetDescent();
    }

    void SetWidth(int width) override
    {
        if (NeedsPango(width))
            mPango->SetWidth(width);
    }

    void Shorten(int width) override
    {
        if (NeedsPango(width))
            mPango->Shorten(width);
    }

    void Underline(std::wstring_view before) override
    {
        if (CallPango())
            mPango->Underline(before);
    }

    SIZE GetSize() const override
    {
        if (mPango)
            return mPango->GetSize();
        return {GetWidth(), mHeight};
    }

    bool FitsInto(int height) const override
    {
        if (mPango)
            return mPango->FitsInto(height);
        if (!mRow)
            return true;
        auto const& letters = mRow->letters;
        auto const ink = mRow->font->GetInk(letters.data(), letters.data() + letters.size());
        return IsEmpty(ink) || (ink.top >= -mAscent && ink.bottom <= height - mAscent);
    }

    std::vector<Line> GetLines() const override
    {
        if (mPango)
            return mPango->GetLines();
        return {{0, mText.size(), GetWidth()}};
    }

    void Choose(std::size_t line) override
    {
        if (mPango)
            mPango->Choose(line);
    }

    int GetX(Gap const& gap) const override
    {
        return MustAskForPlaces() ? mPango->GetX(gap) : GetX(gap.place);
    }

    std::size_t FindCharacter(int x) const override
    {
        if (MustAskForPlaces())
            return mPango->FindCharacter(x);
        std::size_t place = 0;
        while (place + 1 < mText.size() && x >= GetX(place + 1))
            ++place;
        return place;
    }

    Gap GetGap(std::size_t place) const override
    {
        if (MustAskForPlaces())
            return mPango->GetGap(place);
        return {place, Gap::BeforeNext};
    }

    std::optional<std::size_t> FindBeside(std::size_t place, bool right) const override
    {
        if (MustAskForPlaces())
            return mPango->FindBeside(place, right);
        if (place == (right ? mText.size() : 0))
            return {};
        return right ? place + 1 : place - 1;
    }

    std::vector<std::pair<int, int>> GetReach(std::size_t start, std::size_t end) const override
    {
        if (MustAskForPlaces())
            return mPango->GetReach(start, end);
        return {{GetX(start), GetX(end)}};
    }

    void Draw(cairo_t* cairo, POINT position, Colour const& colour) const override
    {
        if (mPango)
            return mPango->Draw(cairo, position, colour);
        if (!mRow)
            return;
        auto const [first, end] = FindLettersInSight(cairo, position.x);
        auto const coverage = mRow->font->Draw(first, end);
        if (!coverage.mask)
            return;
        SetColour(cairo, colour);
        cairo_mask_surface(cairo, Gdiplus::ToCairo(coverage.mask.get()).get(),
            position.x + coverage.left, position.y + mAscent + coverage.top);
    }

private:
    int GetWidth() const { return mRow ? mRow->width + mRow->blanks : 0; }
    int GetX(std::size_t place) const
    {
        if (mRow && mRow->hasOneForEach && place < mRow->letters.size())
            return mRow->letters[place].x;
        return mRow && place < mRow->places.size() ? mRow->places[place] : GetWidth();
    }
    bool KnowsPlaces() const { return mRow->hasOneForEach || !mRow->places.empty(); }

    // A line of an edit field may be a million letters long.
    std::pair<Gdiplus::PlacedLetter const*, Gdiplus::PlacedLetter const*> FindLettersInSight(
        cairo_t* cairo, int start) const
    {
        double left, top, right, bottom;
        cairo_clip_extents(cairo, &left, &top, &right, &bottom);
        auto const reach = 2 * mHeight; // of a letter with all its accents
        auto const isBefore = [&](double x) {
            return [=](auto const& letter) { return start + letter.x < x; };
        };
        auto const* const first = mRow->letters.data();
        auto const* const end = first + mRow->letters.size();
        return {std::partition_point(first, end, isBefore(left - reach)),
            std::partition_point(first, end, isBefore(right + reach))};
    }

    // Several letters may be drawn as one.
    bool MustAskForPlaces() const { return mPango || (mRow && !KnowsPlaces() && CallPango()); }

    bool NeedsPango(int width) { return (mPango || GetSize().cx > width) && CallPango(); }

    bool CallPango() const
    {
        static PartFunction<decltype(MakePangoLabel)> make{
            "libplatform_texts.so", "MakePangoLabel"};
        if (mPango)
            return true;
        if (!HasFileHandle())
            ++incompleteLabels;
        if (make)
            mPango.reset(make(mText, mFont, mWriting));
        return mPango != nullptr;
    }

    std::wstring mText;
    LOGFONTW mFont;
    Writing mWriting;
    std::optional<Gdiplus::LetterRow> mRow;
    int mAscent = 0;
    int mHeight = kFontSize;
    mutable std::unique_ptr<Label> mPango;
};

} // namespace

unsigned CountIncompleteLabels()
{
    return incompleteLabels;
}

std::unique_ptr<Label> MakeLabel(std::wstring_view text, HFONT handle, Writing writing)
{
    auto const object = Find<FontObject>(handle);
    auto font = object ? object->description : GetSystemFont();
    if (!font.lfHeight)
        font.lfHeight = kFontSize;
    // Of larger letters a screen shows no more than a part.
    constexpr LONG kLargestFont = 2000;
    font.lfHeight = std::clamp(font.lfHeight, -kLargestFont, kLargestFont);
    return std::make_unique<RowLabel>(text, font, writing);
}

} // namespace platform
