#include "Sound.h"

#include "zylcore/errors/Error.h"
#include "zylcore/files/PlatformByteStream.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <cstring>
#include <string>
#include <string_view>

namespace shotlist {
namespace {

using Bytes = std::string_view;

template <class T> T Get(Bytes bytes, std::size_t place)
{
    T value{};
    if (place + sizeof value <= bytes.size())
        std::memcpy(&value, &bytes[place], sizeof value);
    return value;
}

// The part of the file with that name, or nothing. Name and size stand before each part.
Bytes GetChunk(Bytes file, Bytes name)
{
    std::size_t size = 0;
    for (std::size_t place = 12; place < file.size(); place += 8 + size + size % 2) {
        size = Get<std::uint32_t>(file, place + 4);
        if (file.substr(place, 4) == name)
            return file.substr(std::min(place + 8, file.size()), size);
    }
    return {};
}

// Nothing when the file cannot be read.
std::string ReadBytes(std::wstring const& path)
try {
    return ReadWholeFile(zylcore::filesupport::File(path));
} catch (zylcore::config::Error const&) {
    return "";
}

} // namespace

std::deque<float> ReadLevels(std::wstring const& path)
{
    constexpr int kFloat = 3, kExtended = 0xFFFE;

    std::string const bytes = ReadBytes(path);
    Bytes const format = GetChunk(bytes, "fmt "), sound = GetChunk(bytes, "data");
    int const kind = Get<std::uint16_t>(format, 0);
    bool const isFloat = kFloat == (kind == kExtended ? Get<std::uint16_t>(format, 24) : kind);
    std::size_t const bytesPerSecond = Get<std::uint32_t>(format, 8);
    std::size_t const bytesPerSample = Get<std::uint16_t>(format, 14) / 8;
    if (bytesPerSecond == 0 || (isFloat ? bytesPerSample != 4 : bytesPerSample < 2))
        return {};

    std::deque<float> levels;
    for (std::size_t place = 0; place + bytesPerSample <= sound.size(); place += bytesPerSample) {
        // Of whole numbers the highest 16 bits are enough.
        float const sample = isFloat
            ? Get<float>(sound, place)
            : float(Get<std::int16_t>(sound, place + bytesPerSample - 2)) / 32768;
        if (levels.size() <= place * kLevelsPerSecond / bytesPerSecond)
            levels.push_back(0);
        levels.back() = std::max(levels.back(), std::abs(sample));
    }
    return levels;
}

} // namespace shotlist
