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

} // namespace zylui::controls
