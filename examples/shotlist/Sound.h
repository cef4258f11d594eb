#pragma once

#include <string>
#include <vector>

namespace shotlist {

constexpr int kLevelsPerSecond = 25;

// How loud a sound is from one moment to the next, from 0 to 1. It comes from a WAV file with
// samples of 16 bits; none for any other file.
std::vector<float> ReadLevels(std::wstring const& path);

} // namespace shotlist
