#pragma once

#include <string>

// The shortest JPEG file of a grey square of 8 x 8
inline std::string MakeJpeg()
{
    using namespace std::string_literals;
    std::string const onlyCodeZero = "\x01"s + std::string(15, '\0') + '\0';
    return "\xFF\xD8\xFF\xDB\0\x43\0"s + std::string(64, '\x01') // quantisation
        + "\xFF\xC0\0\x0B\x08\0\x08\0\x08\x01\x01\x11\0"s // size
        + "\xFF\xC4\0\x14\0"s + onlyCodeZero + "\xFF\xC4\0\x14\x10"s + onlyCodeZero
        + "\xFF\xDA\0\x08\x01\x01\0\0\x3F\0\x3F"s // pixels
        + "\xFF\xD9"s;
}
