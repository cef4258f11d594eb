#include "zylui/sliders/UI_SegmentSupport.h"

#include <algorithm>
#include <stdexcept>

namespace zylui::controls {

namespace {

template <class T> T LinInterp(T x1, T y1, T x2, T y2, T x)
{
    return (y2 - y1) / (x2 - x1) * (x - x1) + y1;
}

} // namespace

template <class T> void UI_SegmentSupport<T>::AddSliderSegment(NumberSegmentT<T> const& point)
{
    auto const [lowest, highest] = GetExtent();
    if (!(point.value >= lowest && point.value <= highest))
        throw std::logic_error(" segment's value must be between slider's min_value and max_value");
    if (!(point.percent >= 0 && point.percent <= 1))
        throw std::logic_error(" segment's percent must be between 0 and 1");

    auto const next = std::find_if(mSegments.begin(), mSegments.end(),
        [&](auto const& other) { return other.percent >= point.percent; });
    if (next != mSegments.end() && next->percent == point.percent) {
        if (next->value != point.value)
            throw std::logic_error(" two percents cannot have different values");
        return;
    }

    auto segments = mSegments;
    segments.insert(segments.begin() + (next - mSegments.begin()), point);
    auto const rises = [](auto const& a, auto const& b) { return a.value < b.value; };
    if (!std::is_sorted(segments.begin(), segments.end(), rises)
        && !std::is_sorted(segments.rbegin(), segments.rend(), rises))
        throw std::logic_error(" Values must be in the same order as percents");
    mSegments.swap(segments);
}

template <class T> T UI_SegmentSupport<T>::SliderValueToModelValue(T percent) const
{
    if (!HasSegments_()) {
        auto const [lowest, highest] = GetExtent();
        return LinInterp<T>(0, lowest, 1, highest, percent);
    }
    auto const end = std::find_if(mSegments.begin() + 1, mSegments.end() - 1,
        [&](auto const& point) { return percent < point.percent; });
    auto const start = end - 1;
    return LinInterp(start->percent, start->value, end->percent, end->value, percent);
}

template <class T> T UI_SegmentSupport<T>::ModelValueToSliderValue(T value) const
{
    if (!HasSegments_()) {
        auto const [lowest, highest] = GetExtent();
        return lowest < highest ? std::clamp<T>((value - lowest) / (highest - lowest), 0, 1) : 0;
    }
    bool const ascending = mSegments.front().value <= mSegments.back().value;
    auto const end = std::find_if(mSegments.begin(), mSegments.end(),
        [&](auto const& point) { return ascending ? value < point.value : value > point.value; });
    if (end == mSegments.begin())
        return end->percent;
    auto const start = end - 1;
    if (end == mSegments.end())
        return start->percent;
    return LinInterp(start->value, start->percent, end->value, end->percent, value);
}

template class UI_SegmentSupport<float>;
template class UI_SegmentSupport<double>;

} // namespace zylui::controls
