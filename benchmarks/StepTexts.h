#pragma once

#include <cmath>
#include <cstddef>
#include <string>

// What Steps_benchmark.cpp and OneByOne_benchmark.cpp show alike with their namesakes for Qt
namespace benchmarks {

constexpr int kStepWidth = 1200;
constexpr int kStepHeight = 900;
constexpr int kButtons = 1000;
constexpr int kButtonsInRow = 25;
constexpr int kLines = 8000;
constexpr int kClips = 10000;
constexpr int kMenuItems = 30;
constexpr int kStrips = 24; // of a mixing desk, with two meters each
constexpr int kStripWidth = 60;
constexpr int kStripHeight = 500;

inline std::wstring GetLines(long long count = kLines)
{
    std::wstring text;
    for (long long i = 0; i < count; ++i)
        text += L"00:01:" + std::to_wstring(i) + L" The title stands too long\n";
    return text;
}

// In no order
inline std::wstring GetClipName(int number)
{
    return L"Clip " + std::to_wstring(100'000 + number * 7919LL % 899'981);
}

// The amplitude of a meter in one of 30 pictures in a second
inline float GetBeat(std::size_t meter, int picture)
{
    double const beat =
        std::fmod(picture / 30.0 * double(1 + meter % 4) + 0.13 * static_cast<double>(meter), 1.0);
    return static_cast<float>(std::exp(-beat * 4));
}

} // namespace benchmarks
