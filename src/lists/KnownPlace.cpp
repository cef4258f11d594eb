#include "KnownPlace.h"

#include "ui/AnsweringPeople.h"
#include "ui/PressedRow.h"

#include <algorithm>
#include <initializer_list>
#include <optional>

namespace zylui::controls {
namespace {

constexpr std::size_t kNear = 50; // neighbours on each side

// What several say tells nothing.
std::optional<std::size_t> FindOnly(std::vector<std::size_t> const& texts, std::size_t text)
{
    auto const found = std::find(texts.begin(), texts.end(), text);
    bool const isOnly =
        text != 0 && found != texts.end() && std::find(found + 1, texts.end(), text) == texts.end();
    return isOnly ? std::optional<std::size_t>(found - texts.begin()) : std::nullopt;
}

bool HaveUsedControlIn(ui::UI_Node const& rows)
{
    bool const isKey = ui::IsAnsweringKey();
    auto const& row = ui::RowInUse::Get(isKey ? ui::RowInUse::kHasKeys : ui::RowInUse::kPressed);
    return row.GetRows() == &rows && (isKey || ui::PressedRow::Get().IsOnControl());
}

} // namespace

std::size_t KnownPlace::GetMark(UTF16String const& text)
{
    return text.empty() ? 0 : std::hash<UTF16String>()(text);
}

// Places above the first one wrap, and lie past the end.
std::vector<std::size_t> KnownPlace::LookAround(GetText const& getText) const
{
    std::vector<std::size_t> texts(2 * kNear + 1);
    for (std::size_t i = 0; i < texts.size(); ++i)
        texts[i] = getText(place + i - kNear);
    return texts;
}

void KnownPlace::KnowNeighbours(GetText const& getText)
{
    around = LookAround(getText);
}

// As far as the next ones tell, since this is asked each time that all is painted
bool KnownPlace::IsUnchanged(
    std::size_t placeNow, std::size_t countNow, GetText const& getText) const
{
    bool isSame = placeNow == place && countNow == count;
    for (std::size_t i = kNear - 1; isSame && i <= kNear + 1; ++i)
        isSame = around[i] == getText(place + i - kNear);
    return isSame;
}

void KnownPlace::ExpectAnswer(ui::UI_Node const& rows)
{
    if (text != 0 && ui::IsAnsweringPeople() && !HaveUsedControlIn(rows))
        count = kNone;
}

void KnownPlace::ForgetNeighbours()
{
    if (!FindOnly(around, text))
        place = kNone;
    count = kNone;
    around.assign(around.size(), 0);
    around[kNear] = text;
}

std::size_t KnownPlace::Find(std::size_t countNow, std::size_t reach, GetText const& getText) const
{
    if (place >= count)
        return kNone;
    return around.empty() ? FindNearest(countNow, reach, getText)
                          : FindSame(countNow, reach, getText);
}

std::size_t KnownPlace::FindNearest(
    std::size_t countNow, std::size_t reach, GetText const& getText) const
{
    std::size_t const start = std::min(place, countNow); // there may be fewer
    for (std::size_t distance = 0; text != 0 && distance <= reach; ++distance) {
        for (std::size_t const each : {start + distance, start - distance}) {
            if (getText(each) == text)
                return each;
        }
    }
    return countNow == count ? place : kNone;
}

std::size_t KnownPlace::FindSame(
    std::size_t countNow, std::size_t reach, GetText const& getText) const
{
    auto const now = LookAround(getText);
    auto const getWay = [&](std::size_t i) -> std::optional<std::size_t> { // wraps upwards
        auto const found = FindOnly(around, around[i]) ? FindOnly(now, around[i]) : std::nullopt;
        return found ? std::optional(*found - i) : std::nullopt;
    };
    if (auto const way = getWay(kNear))
        return place + *way;

    std::vector<std::size_t> all(std::min(countNow, reach)); // others may have been filtered out
    for (std::size_t i = 0; i < all.size(); ++i)
        all[i] = getText(i);
    if (auto const found = FindOnly(around, text) ? FindOnly(all, text) : std::nullopt)
        return *found;

    std::optional<std::size_t> above, below;
    for (std::size_t i = 1; i <= kNear; ++i) {
        above = above ? above : getWay(kNear - i);
        below = below ? below : getWay(kNear + i);
    }
    std::size_t const between = place + above.value_or(0);
    if (between < countNow && between == place + below.value_or(countNow - count))
        return between;
    return FindOnly(all, typed).value_or(kNone);
}

} // namespace zylui::controls
