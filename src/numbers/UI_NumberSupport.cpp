#include "zylui/numbers/UI_NumberSupport.h"

namespace zylui::controls {

void UI_NumberSupport::SetDecimalPlaces(Long32 places)
{
    if (places == GetDecimalPlaces())
        return;
    mNumber.SetDecimalPlaces(places);
    DecimalPlacesChanged();
    ShowValue();
}

void UI_NumberSupport::SetFormatFlags(Flags<unsigned short> flags)
{
    mNumber.SetFormatFlags(flags);
    ShowValue();
}

} // namespace zylui::controls
