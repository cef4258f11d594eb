#include "zylui/numbers/UI_NumberSupport.h"

#include <cmath>
#include <limits>

namespace zylui::controls {

void UI_NumberSupport::StepNumber_(
    double count, Flags<unsigned char> modifiers, bool raiseDecimalPlaces)
{
    bool const isNamed = GetValueAsSpecial() != -1;
    double const start = count < 0 ? mNumber.GetMaxValue() : mNumber.GetMinValue();
    if (isNamed && std::abs(start) != std::numeric_limits<double>::max())
        mNumber.SetValue(start);
    else if (std::isnan(mNumber.GetValue()))
        mNumber.SetValue(0);
    mNumber.IncrementValue(count, modifiers, raiseDecimalPlaces);
    SendSpecialStateChange_(-1);
}

} // namespace zylui::controls
