#include "zylcore/text/Text.h"
#include "zylui/drawbot/Drawbot.h"
#include "zylui/entry/UI_TextCrawl.h"

#include <limits>

namespace zylui::controls {

using drawbot::FontP;

namespace {

constexpr wchar_t kParagraphEnd = L'\r';

struct ParagraphLook {
    bool bold = false;
    bool italic = false;
    float size;
    float spacing;

    wchar_t const* GetStyle() const
    {
        return bold && italic ? L"Bold Italic" : bold ? L"Bold" : italic ? L"Italic" : nullptr;
    }
};

// Reads the tags at the place, which moves behind them, and adds their gaps to the height.
ParagraphLook ReadTags(
    UTF16String const& text, std::size_t& place, float size, float spacing, float& height)
{
    ParagraphLook look{false, false, size, spacing};
    while (place < text.size() && text[place] == L'<') {
        std::size_t const end = text.find_first_of(L"> \r", place);
        if (end == UTF16String::npos || text[end] != L'>')
            break;
        std::size_t const digits = text[place + 2] == L'-' ? place + 3 : place + 2;
        auto number = static_cast<float>(
            digits < end ? zylcore::utility::ReadUnsigned(text.substr(digits, end - digits)) : 0);
        if (text[place + 2] == L'-')
            number = -number;
        switch (text[place + 1]) {
        case L'B':
            look.bold = true;
            break;
        case L'I':
            look.italic = true;
            break;
        case L'P':
            height += number;
            break;
        case L'S':
            look.size = std::max(1.f, look.size + number);
            break;
        case L'L':
            look.spacing += number;
            break;
        default:
            return look; // no tag of ours
        }
        place = end + 1;
    }
    return look;
}

} // namespace

void UI_TextCrawl::ReflowText(drawbot::Drawbot* drawbot) const
{
    float const width = UI_GetLocalRectF(false).Width();
    if (mText && mText->width == width)
        return;
    float const room = width > 0 ? width : std::numeric_limits<float>::infinity();
    UTF16String const& text = mCrawlText;
    std::vector<TextCrawlLine> lines;
    float height = 0;

    ParagraphLook look{};
    FontP font;
    std::size_t start = 0; // of the line
    std::size_t lastBlank = 0; // where the line can end, if behind the start
    bool isNewParagraph = true;
    auto const endLine = [&](std::size_t end, std::size_t next) {
        height += look.spacing;
        lines.push_back({text.substr(start, end - start), height, font});
        start = lastBlank = std::min(next, text.size());
    };
    for (std::size_t place = 0; start < text.size();) {
        if (isNewParagraph) {
            look = ReadTags(text, place, mFontSize, mLineSpacing, height);
            font = FontP(
                drawbot->GetSupplier(), GetThemeFontName(0).c_str(), look.GetStyle(), look.size);
            start = lastBlank = place;
            isNewParagraph = false;
        }
        place = std::min(text.find_first_of(L" \r", place), text.size());
        bool const isBlank = place < text.size() && text[place] != kParagraphEnd;
        bool const fits =
            font->MeasureStringWidth(text.c_str() + start, static_cast<Long32>(place - start))
            < room;
        if (!fits && lastBlank > start) {
            std::size_t const next = text.find_first_not_of(L' ', lastBlank);
            endLine(lastBlank, next);
            place = start;
        } else if (fits && isBlank) {
            lastBlank = place;
            place = std::min(text.find_first_not_of(L' ', place), text.size());
        } else {
            // After a word that is wider than the view the paragraph goes on in any case.
            endLine(place, place + 1);
            place = start;
            isNewParagraph = fits;
        }
    }
    auto const set = DrawTextCrawlParameters::MakeText_(std::move(lines));
    set->height = set->lines.empty() ? 0 : height + font->GetDescent();
    set->width = width;
    mText = set;
}

// The text alone, whichever way it is set
bool UI_TextCrawl::Acc_GetName(UTF16String& name) const
{
    name.clear();
    float height = 0;
    for (std::size_t place = 0; place < mCrawlText.size();) {
        ReadTags(mCrawlText, place, mFontSize, mLineSpacing, height);
        std::size_t const next =
            std::min(mCrawlText.find(kParagraphEnd, place), mCrawlText.size() - 1) + 1;
        name.append(mCrawlText, place, next - place);
        place = next;
    }
    return true;
}

PointT<float> UI_TextCrawl::UI_GetRecommendedSize(drawbot::Drawbot* drawbot) const
{
    ReflowText(drawbot);
    auto const& lines = mText->lines;
    return {lines.size() == 1 ? lines[0].font->MeasureStringWidth(lines[0].text.c_str(), -1)
                              : UI_GetLocalRectF(false).Width(),
        mText->height};
}

} // namespace zylui::controls
