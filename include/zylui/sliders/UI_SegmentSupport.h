#pragma once

#include "zylui/Export.h"

#include <utility>
#include <vector>

namespace zylui::controls {

template <class T> struct NumberSegmentT {
    T percent; // of the way along the track, from 0 to 1
    T value;
};

// Lets a control spread its values unevenly: between the points that its owner gives, the value
// rises or falls in a straight line. With fewer than two points all of the extent does.
template <class T> class ZYLUI_API UI_SegmentSupport {
public:
    // In any order. A point that does not fit the extent or the others raises std::logic_error.
    void AddSliderSegment(NumberSegmentT<T> const& point);

protected:
    friend class UI_SliderHotTextNumber; // has labels at the ends

    UI_SegmentSupport() = default;
    virtual ~UI_SegmentSupport() = default;

    virtual std::pair<T, T> GetExtent() const = 0;

    // Positions beyond the first and the last point go on in the same direction. Values beyond them
    // stay at the end.
    T SliderValueToModelValue(T percent) const;
    T ModelValueToSliderValue(T value) const;

    bool HasSegments_() const { return mSegments.size() >= 2; }
    bool HasMostAtStart_() const // of the track, as a fader has
    {
        return HasSegments_() && mSegments.front().value > mSegments.back().value;
    }
    void ClearSegments_() { mSegments.clear(); }

private:
    std::vector<NumberSegmentT<T>> mSegments; // by percent
};

extern template class UI_SegmentSupport<float>;
extern template class UI_SegmentSupport<double>;

} // namespace zylui::controls
