#include "Sound.h"

#include "zylcore/text/Convert.h"

#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <filesystem>
#include <fstream>

namespace shotlist {
namespace {

// As they stand in the file, which is a row of named chunks.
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

std::vector<float> ReadSamples(std::istream& file, std::size_t count, std::size_t countPerLevel)
{
    std::vector<float> levels;
    std::vector<std::int16_t> samples(countPerLevel);
    for (; count > 0 && file; count -= samples.size()) {
        samples.resize(std::min(count, countPerLevel));
        file.read(reinterpret_cast<char*>(samples.data()), std::streamsize(2 * samples.size()));
        int loudest = 0;
        for (int const sample : samples)
            loudest = std::max(loudest, std::abs(sample));
        levels.push_back(float(loudest) / 32768);
    }
    return levels;
}

} // namespace

std::vector<float> ReadLevels(std::wstring const& path)
{
    constexpr int kMostChannels = 32;
    constexpr int kFastestRate = 192000;

    std::ifstream file(std::filesystem::u8path(zylcore::utility::UTF16to8(path)), std::ios::binary);
    std::size_t countPerLevel = 0; // known once the format is
    file.ignore(12); // what every such file begins with
    while (file) {
        auto const chunk = Read<Chunk>(file);
        std::string const name(chunk.name, 4);
        if (name == "data" && countPerLevel > 0)
            return ReadSamples(file, chunk.size / 2, countPerLevel);
        auto const next = file.tellg() + std::streamoff(chunk.size + chunk.size % 2);
        if (name == "fmt ") {
            auto const format = Read<Format>(file);
            if (format.kind == 1 && format.bits == 16 && format.channels <= kMostChannels
                && format.rate <= kFastestRate)
                countPerLevel = format.channels * format.rate / kLevelsPerSecond;
        }
        file.seekg(next);
    }
    return {};
}

} // namespace shotlist
