#pragma once

#include "zylui/Types.h"

#include <boost/function.hpp>
#include <boost/smart_ptr/intrusive_ptr.hpp>

namespace zylui::controls {

enum NumberEditUnit : int;
class UI_Slider;

// Any combo slider with this kind of field, whatever its track. Without the field, what is about it
// does nothing.
template <class Field> class UI_ComboBaseSliderInterfaceT {
public:
    virtual boost::intrusive_ptr<UI_Slider> GetSlider() = 0;
    virtual void ShowEditBox() = 0;
    virtual void SetDecimalPlaces(int places) = 0;
    virtual void SetDigits(int const& digits) = 0; // that there is room for
    virtual void SetLeftMiniLabelText(UTF16String const& text) = 0;
    virtual void SetRightMiniLabelText(UTF16String const& text) = 0;
    virtual void SetCenterMiniLabelText(UTF16String const& text) = 0;
    virtual void SetFormatFlags(Flags<unsigned short> flags) = 0; // as for NumberToString
    virtual void SetIncrement(double increment) = 0;
    virtual void NotifyStateChange(boost::function<void()> function) = 0; // enabled or disabled
    virtual float GetFontSize() const = 0; // of the field
    virtual void SetUnits(NumberEditUnit unit) = 0;
    virtual void SetBaseUnits(NumberEditUnit unit) = 0;
    virtual void SetShowUnits(bool show) = 0;
    virtual void SetEditBoxMinMax(double minimum, double maximum) = 0;
    virtual void GetEditBoxMinMax(double& minimum, double& maximum) = 0;
    virtual void SetEditSuffix(UTF16String const& suffix) = 0; // behind hot text only

protected:
    ~UI_ComboBaseSliderInterfaceT() = default;
};

} // namespace zylui::controls
