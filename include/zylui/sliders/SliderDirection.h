#pragma once

namespace zylui::controls {

// Which way the thumb of a slider points
enum SliderDirection : int {
    kSliderPointsUp = 0,
    kSliderPointsDown = 1,
    kSliderPointsUpAndDown = 2,
    kSliderPointsLeft = 3,
    kSliderPointsRight = 4,
    kSliderPointsLeftAndRight = 5,
};

constexpr bool IsHorizontalSliderDirection(SliderDirection direction)
{
    return direction < kSliderPointsLeft;
}

constexpr bool IsDoubleSliderDirection(SliderDirection direction) // a tip at both ends
{
    return direction == kSliderPointsUpAndDown || direction == kSliderPointsLeftAndRight;
}

} // namespace zylui::controls
