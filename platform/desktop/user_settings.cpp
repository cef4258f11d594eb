#include "platform/desktop/user_settings.h"

#include "platform/desktop/x11.h"
#include "zylui/platform/desktop/desktop.h"

#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <optional>
#include <string>
#include <string_view>

namespace platform {
namespace {

// In a list of names and values, each of which begins at a multiple of 4
std::optional<std::uint32_t> FindNumber(std::string_view list, std::string_view wanted)
{
    enum Type : char { kNumber, kText, kColor };
    constexpr std::size_t kHeadSize = 12, kColorSize = 8;

    bool const isHighestFirst = !list.empty() && list.front() == MSBFirst;
    auto const take = [&](std::size_t size) { // nothing lies behind the end
        auto const taken = list.substr(0, size);
        list.remove_prefix(std::min((taken.size() + 3) / 4 * 4, list.size()));
        return taken;
    };
    auto const read = [&](std::string_view bytes) {
        std::uint32_t number = 0;
        for (std::size_t i = 0; i < bytes.size(); ++i) {
            auto const byte = static_cast<unsigned char>(bytes[i]);
            number |= std::uint32_t{byte} << 8 * (isHighestFirst ? bytes.size() - 1 - i : i);
        }
        return number;
    };

    take(kHeadSize);
    while (list.size() > 4) {
        auto const head = take(4);
        auto const name = take(read(head.substr(2)));
        take(4); // when it was set
        if (head[0] != kNumber)
            take(head[0] == kText ? read(take(4)) : kColorSize);
        else if (auto const number = read(take(4)); name == wanted)
            return number;
    }
    return {};
}

} // namespace

int ReadResolution(Display* display)
{
    auto const* const set = XGetDefault(display, "Xft", "dpi");
    int const resolution = set ? std::atoi(set) : 0;
    return resolution > 0 ? resolution : Desktop::kOrdinaryResolution;
}

// A program of the desktop keeps it, if one does.
unsigned ReadDoubleClickTime(Display* display)
{
    auto const keeper = "_XSETTINGS_S" + std::to_string(DefaultScreen(display));
    auto const [selection, settings] =
        GetAtoms<2>(display, {keeper.c_str(), "_XSETTINGS_SETTINGS"});
    auto const owner = XGetSelectionOwner(display, selection);
    auto const set = owner
        ? FindNumber(ReadProperty(display, owner, settings).bytes, "Net/DoubleClickTime")
        : std::nullopt;
    return set && *set ? *set : Desktop::kOrdinaryDoubleClickTime;
}

} // namespace platform
