/*
 * Wraps single controls as layout nodes and finds their initial size by asking the control itself.
 * Each constructor first gives the control a local rectangle, then measures it on a temporary
 * drawing surface and stores the result in mInitialSize. Button layouts also remember the text
 * they measured, so that they can measure again when it has changed.
 */
#include "zylui/layout/ControlLayouts.h"

#include "zylui/controls/UI_Checkbox.h"
#include "zylui/controls/UI_HotTextButton.h"
#include "zylui/controls/UI_RadioButton.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/drawbot/Drawbot.h"
#include "zylui/drawbot/SurfaceP.h"

#include <algorithm>
#include <cmath>

namespace zylui::layout {
namespace {

using boost::intrusive_ptr;

PointT<float> RoundUp(PointT<float> const& size)
{
    return {std::ceil(size.x), std::ceil(size.y)};
}

// Measures with a throw-away drawing context, or answers the size given if there is none.
template <class Measure>
PointT<float> MeasureWith(
    drawbot::SupplierInterface const* supplier, PointT<float> const& given, Measure measure)
{
    // One pixel will do, as the surface is only there to measure on and is gone when this returns.
    drawbot::SurfaceP surface(supplier, 1, 1, true);
    if (!surface.GetImpl())
        return given;
    drawbot::Drawbot drawbot(supplier, surface.GetMutableImpl());
    return RoundUp(measure(&drawbot));
}

// Measures both ways and leaves the control in the mode that it needs. If one line is 14 high and
// the multiline height is 28, then 28 > 21 and it stays multiline; 20 would still count as a
// single line. The result is 2 wider and 1 higher than measured.
PointT<float> MeasureText(controls::UI_StaticText& text, drawbot::Drawbot* drawbot)
{
    text.SetIsMultiline(true);
    PointT<float> const lines = text.UI_GetMinimumRecommendedSize(drawbot);
    text.SetIsMultiline(false);
    PointT<float> const line = text.UI_GetMinimumRecommendedSize(drawbot);
    bool const needsLines = lines.y > 1.5f * line.y;
    text.SetIsMultiline(needsLines);
    return (needsLines ? lines : line) + PointT<float>(2, 1);
}

} // namespace

UI_TextLayout::UI_TextLayout(intrusive_ptr<controls::UI_StaticText> text, PointT<float> const& size,
    drawbot::SupplierInterface const* supplier)
    : UI_NodeLayout(text, size)
{
    text->UI_SetLocalRectF({0, 0, size.x, 0});
    mInitialSize = MeasureWith(
        supplier, size, [&](drawbot::Drawbot* drawbot) { return MeasureText(*text, drawbot); });
}

template <class Toggle>
ToggleLayoutT<Toggle>::ToggleLayoutT(intrusive_ptr<Toggle> toggle, PointT<float> const& size,
    drawbot::SupplierInterface const* supplier)
    : UI_NodeLayout(toggle, size)
{
    toggle->UI_SetLocalRectF({{0, 0}, size});
    mInitialSize = MeasureWith(supplier, size,
        [&](drawbot::Drawbot* drawbot) { return toggle->UI_GetRecommendedSize(drawbot); });
}

template <class Button>
TextButtonLayoutT<Button>::TextButtonLayoutT(intrusive_ptr<Button> button,
    PointT<float> const& size, drawbot::SupplierInterface const* supplier)
    : UI_NodeLayout(button, size)
    , mMinimumSize(size)
    , mMeasuredText(button->GetText())
    , mSupplier(supplier)
{
    button->UI_SetLocalRectF({{0, 0}, size});
    mInitialSize = GetButtonSize();
}

// The size given to the constructor is a lower limit for each axis. With a minimum of 80 by 20 and
// a recommended size of 90.2 by 18 the result is 95.2 by 20, rounded up to 96 by 20.
template <class Button> PointT<float> TextButtonLayoutT<Button>::GetButtonSize()
{
    auto const* const button = dynamic_cast<Button const*>(GetNode().get());
    if (!button)
        return mMinimumSize;
    return MeasureWith(mSupplier, mMinimumSize, [&](drawbot::Drawbot* drawbot) {
        PointT<float> const size = button->UI_GetRecommendedSize(drawbot);
        return PointT<float>(
            std::max(mMinimumSize.x, size.x + 5), std::max(mMinimumSize.y, size.y));
    });
}

// Measuring needs a drawing surface, so it is repeated only when the text differs from the one
// last measured. A change of anything else about the button goes unnoticed here.
template <class Button> PointT<float> TextButtonLayoutT<Button>::GetInitialSize()
{
    auto const* const button = dynamic_cast<Button const*>(GetNode().get());
    if (button && button->GetText() != mMeasuredText) {
        mMeasuredText = button->GetText();
        mInitialSize = GetButtonSize();
    }
    return mInitialSize;
}

// The template bodies are in this source file, so another control type needs its own line here
// before other sources can link with it.
template class ZYLUI_API ToggleLayoutT<controls::UI_Checkbox>;
template class ZYLUI_API ToggleLayoutT<controls::UI_RadioButton>;
template class ZYLUI_API TextButtonLayoutT<controls::UI_TextButton>;
template class ZYLUI_API TextButtonLayoutT<controls::UI_HotTextButton>;

} // namespace zylui::layout
