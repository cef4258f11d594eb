/*
 * Sets texts, measures them and draws them into coverage masks, keeping the results per thread.
 * Find looks a text up by its hash and sets it when it is new, first as a simple row of letters
 * and else on the one shared layout. Measure needs just that, while Draw adds the masks on first
 * use and then hands out the same lines. SetInRow keeps rows of short labels in a store of its
 * own.
 */
#include "platform/gdiplus/typesetter.h"

#include "platform/base/parts.h"

#include <utility>

namespace Gdiplus {
namespace {

bool operator==(TextLook const& a, TextLook const& b)
{
    return a.family == b.family && a.style == b.style && a.size == b.size
        && a.wrapWidth == b.wrapWidth && a.smooth == b.smooth && a.proportional == b.proportional
        && a.beginsAtRight == b.beginsAtRight && a.text == b.text;
}

// Different looks may share a hash, so whoever finds a place by it must still compare the look.
// Style and the two flags are packed into one number: style 1, smooth and not proportional gives
// 6.
std::size_t GetHash(TextLook const& look)
{
    auto hash = std::hash<std::wstring_view>()(look.text);
    auto const family = reinterpret_cast<std::size_t>(look.family);
    for (auto const value : {family, std::size_t(look.size), std::size_t(look.wrapWidth),
             std::size_t(look.style * 4 + look.smooth * 2 + look.proportional),
             std::hash<std::optional<bool>>()(look.beginsAtRight)})
        hash = (hash ^ value) * 0x9E3779B97F4A7C15;
    return hash;
}

template <class Show> Coverage Cover(RECT const& ink, Show const& show)
{
    auto const width = platform::GetWidth(ink), height = platform::GetHeight(ink);
    if (width <= 0 || height <= 0)
        return {};
    PixmanPtr mask(pixman_image_create_bits(PIXMAN_a8, width, height, nullptr, 0));
    auto const surface = ToCairo(mask.get());
    ContextPtr const context(cairo_create(surface.get()));
    // Adding is the one operation that is fast on coverage.
    cairo_set_operator(context.get(), CAIRO_OPERATOR_ADD);
    // Moves the ink's corner to the mask's first pixel. With ink from -1, -12 the baseline starts
    // at 1, 12 in the mask, and the returned corner undoes this when the mask is placed.
    cairo_translate(context.get(), -ink.left, -ink.top);
    cairo_move_to(context.get(), 0, 0);
    show(context.get());
    return {std::move(mask), ink.left, ink.top};
}

} // namespace

Typesetter& Typesetter::OfThread()
{
    thread_local Typesetter typesetter;
    return typesetter;
}

// The font made first goes when a 33rd is needed, however lately it was used. Use the reference
// before the next call, since adding or erasing can move the fonts.
RowFont& Typesetter::FindRowFont(TextLook const& look)
{
    constexpr std::size_t kMostFonts = 32;

    auto const found = std::find_if(
        mRowFonts.begin(), mRowFonts.end(), [&](RowFont const& font) { return font.IsFor(look); });
    if (found != mRowFonts.end())
        return *found;
    if (mRowFonts.size() == kMostFonts)
        mRowFonts.erase(mRowFonts.begin());
    return mRowFonts.emplace_back(look);
}

TextLayout* Typesetter::LayOut(KeptText& kept)
{
    // Noted before the work, so that Find sets the text again next time if no file could be opened
    // now.
    kept.lacksFiles = !platform::HasFileHandle();
    static platform::PartFunction<decltype(MakePangoLayout)> make{
        "libplatform_texts.so", "MakePangoLayout"};
    if (!mLayout && make)
        mLayout.reset(make());
    if (mLayout && std::exchange(mLaidOut, &kept) != &kept)
        mLayout->Set(kept.look);
    return mLayout.get();
}

Typesetter::KeptText& Typesetter::Find(TextLook const& look)
{
    auto& kept = mKept[GetHash(look)];
    if (!(kept.look == look) || kept.lacksFiles) {
        kept = {};
        kept.text = look.text;
        kept.look = look;
        // The caller's characters may be gone by the next call, so the look must point to the
        // copy.
        kept.look.text = kept.text;
        mLaidOut = nullptr; // an older text may have had this place
        if (!kept.text.empty()) {
            bool const isRow = look.wrapWidth == 0 && !look.beginsAtRight.value_or(false);
            if (isRow && (kept.row = FindRowFont(look).Set(look.text)))
                kept.lines.push_back({kept.row->width, kept.row->blanks, look.text.size()});
            else if (auto const* const layout = LayOut(kept))
                kept.lines = layout->Measure();
        }
        // Empty texts and those without a layout still get one line, which callers count on.
        // Marked as drawn, they never reach the part of Draw that needs a layout.
        if (kept.lines.empty()) {
            kept.lines.push_back({0, 0, look.text.size()});
            kept.drawn = true;
        }
        constexpr std::size_t kBytesOfLetter = sizeof(wchar_t) + sizeof(PlacedLetter);
        mKept.AddWeight(kept, sizeof kept + look.text.size() * kBytesOfLetter);
    }
    return kept;
}

std::optional<LetterRow> Typesetter::SetInRow(TextLook const& look)
{
    constexpr std::size_t kLongestLabel = 100;

    if (look.text.size() > kLongestLabel)
        return FindRowFont(look).Set(look.text);
    auto& kept = mRows[GetHash(look)];
    if (!kept.weight) // also of a text that takes more than a row
        mRows.AddWeight(
            kept, sizeof kept + look.text.size() * (sizeof(wchar_t) + sizeof(PlacedLetter)));
    if (!kept.row.font || !(kept.look == look)) {
        // Clearing the font first marks the place as empty if the text does not fit a row. The
        // next call then tries again instead of returning the older row.
        kept.row.font = nullptr;
        auto row = FindRowFont(look).Set(look.text);
        if (!row)
            return {};
        kept.row = std::move(*row);
        kept.text = look.text;
        kept.look = look;
        kept.look.text = kept.text;
    }
    return kept.row;
}

std::vector<SetLine> const& Typesetter::Measure(TextLook const& look)
{
    return Find(look).lines;
}

std::vector<SetLine> const& Typesetter::Draw(TextLook const& look)
{
    auto& kept = Find(look);
    if (std::exchange(kept.drawn, true))
        return kept.lines;
    // The letters are given up here, as the mask replaces them. A row has exactly one line.
    if (auto const row = std::exchange(kept.row, {})) {
        auto const* const letters = row->letters.data();
        kept.lines.front().coverage = row->font->Draw(letters, letters + row->letters.size());
    } else {
        // Another text may have used the layout since this one was measured, so it is asked for
        // again. It is not null, because lines without a row came from it.
        auto const* const layout = LayOut(kept);
        for (std::size_t i = 0; i < kept.lines.size(); ++i) {
            kept.lines[i].coverage =
                Cover(layout->GetInk(i), [&](cairo_t* context) { layout->Show(i, context); });
        }
    }
    // Masks count on top of the weight from Find, by their padded rows: 30 pixels by 12 take 32 *
    // 12 = 384 bytes.
    for (auto const& line : kept.lines) {
        if (auto* const mask = line.coverage.mask.get())
            mKept.AddWeight(
                kept, std::size_t(pixman_image_get_stride(mask)) * pixman_image_get_height(mask));
    }
    return kept.lines;
}

// The layout is shared, so what it returns shows this text just until another one is laid out.
TextLayout* Typesetter::LayOut(TextLook const& look)
{
    return LayOut(Find(look));
}

} // namespace Gdiplus
