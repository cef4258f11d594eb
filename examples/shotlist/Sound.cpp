#include "Sound.h"

#include "zylcore/text/Convert.h"

#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <filesystem>
#include <fstream>

namespace shotlist {
namespace {

// As they stand in the file, which is a row of named chunks
struct Chunk {
    char name[4];
    std::uint32_t size;
};
struct Format {
    std::uint16_t kind, channels;
    std::uint32_t rate, bytesPerSecond;
    std::uint16_t bytesAtATime, bits;
};

template <class T> T Read(std::istream& file)
{
    T value{};
    file.read(reinterpret_cast<char*>(&value), sizeof value);
    return value;
}

// Of each sample only the highest 16 bits count.
float GetLoudest(std::vector<char> const& bytes, std::size_t bytesPerSample)
{
    int loudest = 0;
    for (std::size_t end = bytesPerSample; end <= bytes.size(); end += bytesPerSample)
        loudest = std::max(loudest,
            std::abs(static_cast<signed char>(bytes[end - 1]) * 256
                + static_cast<unsigned char>(bytes[end - 2])));
    return static_cast<float>(loudest) / 32768;
}

} // namespace

std::vector<float> ReadLevels(std::wstring const& path)
{
    constexpr std::uint32_t kMostBytesPerSecond = 192000 * 4 * 32;

    std::ifstream file(std::filesystem::u8path(zylcore::utility::UTF16to8(path)), std::ios::binary);
    std::vector<float> levels;
    std::vector<char> bytes; // from one level to the next, once the format is known
    int bytesPerSample = 0;
    file.ignore(12); // what every such file begins with
    for (Chunk chunk = Read<Chunk>(file); file; chunk = Read<Chunk>(file)) {
        auto const end = file.tellg() + std::streamoff(chunk.size + chunk.size % 2);
        if (std::string(chunk.name, 4) == "fmt ") {
            auto const format = Read<Format>(file);
            bytesPerSample = format.bits / 8;
            if (bytesPerSample >= 2 && format.bytesPerSecond <= kMostBytesPerSecond)
                bytes.resize(
                    format.bytesPerSecond / kLevelsPerSecond / bytesPerSample * bytesPerSample);
        } else if (std::string(chunk.name, 4) == "data" && !bytes.empty()) {
            while (file.tellg() < end && file.read(bytes.data(), std::streamsize(bytes.size())))
                levels.push_back(GetLoudest(bytes, std::size_t(bytesPerSample)));
            return levels;
        }
        file.seekg(end);
    }
    return levels;
}

} // namespace shotlist
