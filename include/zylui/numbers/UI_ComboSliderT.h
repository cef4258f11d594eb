#pragma once

#include "zylui/numbers/UI_ComboBaseSliderT.h"

namespace zylui::controls {

// With a unit field: 0 is a slider, 1 a colour ramp.
template <int kind>
class ZYLUI_API UI_ComboSliderT
    : public UI_ComboBaseSliderT<std::conditional_t<kind == 0, UI_Slider, UI_ColorRamp>,
          UI_UnitNumberEdit> {
    static_assert(kind == 0 || kind == 1);

public:
    using UI_ComboSliderT::UI_ComboBaseSliderT::UI_ComboBaseSliderT;
};

extern template class UI_ComboSliderT<0>;
extern template class UI_ComboSliderT<1>;

} // namespace zylui::controls
