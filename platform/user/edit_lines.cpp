#include "platform/user/edit_lines.h"

#include <algorithm>
#include <utility>

namespace platform {
namespace {

std::vector<std::wstring_view> Split(std::wstring_view text, EditLines::Breaks breaks)
{
    constexpr std::wstring_view kEnd = L"\r\n";
    std::vector<std::wstring_view> parts;
    auto end = breaks == EditLines::Breaks::None ? text.npos : text.find(kEnd);
    for (; end != text.npos; end = text.find(kEnd)) {
        parts.push_back(text.substr(0, end));
        text.remove_prefix(end + kEnd.size());
    }
    parts.push_back(text);
    return parts;
}

} // namespace

void EditLines::LayOut(std::wstring_view text, HFONT font, Breaks breaks, int width)
{
    width = breaks == Breaks::AtWords ? std::max(width, 1) : 0;
    if (std::exchange(mFont, font) != font || std::exchange(mWidth, width) != width)
        mParagraphs.clear();

    // A change touches few paragraphs. Those before and behind it are known.
    auto const parts = Split(text, breaks);
    auto const isSame = [](std::wstring_view part, Paragraph const& known) {
        return part == known.text;
    };
    auto known = std::exchange(mParagraphs, {});
    auto const head = std::mismatch(parts.begin(), parts.end(), known.begin(), known.end(), isSame);
    auto const tail = std::mismatch(parts.rbegin(), std::make_reverse_iterator(head.first),
        known.rbegin(), std::make_reverse_iterator(head.second), isSame);

    std::move(known.begin(), head.second, std::back_inserter(mParagraphs));
    std::for_each(head.first, tail.first.base(), [&](std::wstring_view part) {
        Label label(part, font);
        if (width)
            label.SetWidth(width);
        mParagraphs.push_back({std::wstring(part), label.GetLines()});
    });
    std::move(tail.second.base(), known.end(), std::back_inserter(mParagraphs));

    mLines.clear();
    std::size_t start = 0;
    for (auto const& [content, lines] : mParagraphs) {
        for (auto const& line : lines)
            mLines.push_back({start + line.start, start + line.end, line.width});
        start += content.size() + 2;
    }
}

std::size_t EditLines::Find(std::size_t place) const
{
    auto const next = std::upper_bound(mLines.begin(), mLines.end(), place,
        [](std::size_t wanted, EditLine const& line) { return wanted < line.start; });
    return static_cast<std::size_t>(next - mLines.begin()) - 1;
}

int EditLines::GetWidth() const
{
    auto const isNarrower = [](EditLine const& a, EditLine const& b) { return a.width < b.width; };
    return std::max_element(mLines.begin(), mLines.end(), isNarrower)->width;
}

} // namespace platform
