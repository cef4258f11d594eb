#pragma once

#include "zylui/layout/SmartLayout.h"

namespace zylui::controls {
class UI_Checkbox;
class UI_HotTextButton;
class UI_RadioButton;
class UI_StaticText;
class UI_TextButton;
} // namespace zylui::controls
namespace zylui::drawbot {
class SupplierInterface;
}

// Leaves that measure their control. Without a supplier to measure with, the size given holds.
namespace zylui::layout {

// Breaks a text into lines of the width given if that makes it more than half as high again.
class ZYLUI_API UI_TextLayout : public UI_NodeLayout {
public:
    UI_TextLayout(boost::intrusive_ptr<controls::UI_StaticText> text, PointT<float> const& size,
        drawbot::SupplierInterface const* supplier);
};

template <class Toggle> class ZYLUI_API ToggleLayoutT : public UI_NodeLayout {
public:
    ToggleLayoutT(boost::intrusive_ptr<Toggle> toggle, PointT<float> const& size,
        drawbot::SupplierInterface const* supplier);
};

using UI_CheckboxLayout = ToggleLayoutT<controls::UI_Checkbox>;
using UI_RadioButtonLayout = ToggleLayoutT<controls::UI_RadioButton>;

// A button follows its text, but is never smaller than the size given. The supplier must outlive
// it.
template <class Button> class ZYLUI_API TextButtonLayoutT : public UI_NodeLayout {
public:
    TextButtonLayoutT(boost::intrusive_ptr<Button> button, PointT<float> const& size,
        drawbot::SupplierInterface const* supplier);

    PointT<float> GetInitialSize() override;

protected:
    PointT<float> GetButtonSize();

private:
    PointT<float> mMinimumSize;
    UTF16String mMeasuredText;
    drawbot::SupplierInterface const* mSupplier;
};

using UI_TextButtonLayout = TextButtonLayoutT<controls::UI_TextButton>;
using UI_HotTextButtonLayout = TextButtonLayoutT<controls::UI_HotTextButton>;

} // namespace zylui::layout
