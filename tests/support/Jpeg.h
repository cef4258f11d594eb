#pragma once

#include <string>
#include <vector>

// A short JPEG file: a square of 8 x 8 in one colour, which is grey or has several components. Each
// of them is up to 64 or from 192.
inline std::string MakeJpeg(std::vector<int> const& color = {192})
{
    using namespace std::string_literals;
    auto const makeSegment = [](char kind, std::string const& content) {
        return "\xFF"s + kind + '\0' + static_cast<char>(content.size() + 2) + content;
    };
    auto const makeOnlyCode = [](int bits, char meaning) {
        return std::string(bits - 1, '\0') + '\1' + std::string(16 - bits, '\0') + meaning;
    };
    std::string const count(1, static_cast<char>(color.size()));
    std::string sizes, codes, pixels;
    for (char number = 1; number <= count[0]; ++number) {
        int const level = color[number - 1];
        sizes += number + "\x11\0"s;
        codes += number + "\0"s;
        pixels += static_cast<char>(level >= 192 ? level - 128 : level - 1) + "\0"s;
    }
    return "\xFF\xD8"s + makeSegment('\xDB', '\0' + std::string(64, '\x08')) // quantisation
        + makeSegment('\xC0', "\x08\0\x08\0\x08"s + count + sizes)
        + makeSegment('\xC4', '\0' + makeOnlyCode(1, 7)) // seven bits follow: the level
        + makeSegment('\xC4', '\x10' + makeOnlyCode(8, 0)) // nothing else
        + makeSegment('\xDA', count + codes + "\0\x3F\0"s) + pixels + "\xFF\xD9"s;
}
