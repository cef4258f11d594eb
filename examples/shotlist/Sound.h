#pragma once

#include <string>
#include <vector>

namespace shotlist {

constexpr int kLevelsPerSecond = 25;

// How loud the sound in a WAV file is from one moment to the next, from 0 to 1. Files of any other
// kind have none.
std::vector<float> ReadLevels(std::wstring const& path);

} // namespace shotlist
