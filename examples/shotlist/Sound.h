#pragma once

#include <deque>
#include <string>

namespace shotlist {

constexpr int kLevelsPerSecond = 25;

// How loud the sound in a WAV file is from one moment to the next, from 0 to 1. Files of any other
// kind have none.
std::deque<float> ReadLevels(std::wstring const& path);

} // namespace shotlist
