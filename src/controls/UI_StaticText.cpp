#include "zylui/controls/UI_StaticText.h"

#include "zylcore/text/Text.h"
#include "zylui/controls/ControlAlignment.h"
#include "zylui/drawbot/Drawbot.h"
#include "zylui/drawbot/ShapeHelpers.h"
#include "zylui/themes/DefaultTheme.h"
#include "zylui/themes/Theme.h"

#include <algorithm>
#include <cmath>

namespace zylui::controls {

using drawbot::FontP;

namespace {

Long32 RoundUp(float length)
{
    return zylcore::geom::RoundToInt(length, zylcore::geom::Rounding::kUp);
}

// As it is painted
FontP MakeFont(UI_StaticText const& label, drawbot::SupplierInterface const* supplier)
{
    return {supplier, label.GetThemeFontName(0).c_str(), label.GetFontStyleName().c_str(),
        label.GetFontSize()};
}

} // namespace

UI_StaticText::UI_StaticText()
    : UI_TextControlBase(Flags<unsigned char>(59))
{
    UI_SetNodeID("UI_StaticText");
    SetAccessibleRole(accessibility::kRoleStaticText);
}

// Text and options

void UI_StaticText::SetValue(UTF16String const& text)
{
    auto const keepAlive = zylcore::utility::HoldIfCounted(this);
    SetKnownValue_(text, mValue);
    if (mMultiline)
        zylcore::utility::ConvertLineEndings(0, mValue);
    Acc_GetAccessibilityHandler().NotifyAccessibleEvent(accessibility::kAccEventValueChange);
}

void UI_StaticText::SetIsMultiline(bool multiline)
{
    if (SetLook_(multiline, mMultiline) && multiline)
        zylcore::utility::ConvertLineEndings(0, mValue);
}

drawbot::ColorRGBA const& UI_StaticText::GetTextColor() const
{
    return GetThemeColor(IsDisabled() ? ui::kColorTextDisabled : ui::kColorText);
}

drawbot::ColorRGBA const& UI_StaticText::GetTextShadowColor() const
{
    return GetThemeColor(IsDisabled() ? ui::kColorTextShadowDisabled : ui::kColorTextShadow);
}

void UI_StaticText::SetCustomTextColor(drawbot::ColorRGBA const& color, bool whileDisabled)
{
    SetCustomThemeColor(whileDisabled ? ui::kColorTextDisabled : ui::kColorText, color);
}

void UI_StaticText::ClearCustomTextColor(bool whileDisabled)
{
    ClearCustomThemeColor(whileDisabled ? ui::kColorTextDisabled : ui::kColorText);
}

void UI_StaticText::RegisterMnemonicForDisplay(std::size_t location)
{
    if (!AllowMnemonics() || location == UTF16String::npos)
        return;
    SetMnemonicLocation(location);
    FilterKeyboardEvents_();
}

// The mouse

bool UI_StaticText::UI_HitTest(PointT<float> const& point) const
{
    if (!UI_ControlView::UI_HitTest(point))
        return false;
    float const width = GetTextWidth();
    if (width == 0)
        return true;
    RectT<float> const bounds = UI_GetLocalRectF(false);
    return AlignRectInBounds(mAlignment, bounds, width, bounds.Height()).Contains(point);
}

bool UI_StaticText::UI_DoMouseEvent(ui::UI_Node*, ui::MouseEvent const& event)
{
    return SendHoverOrPress_(event);
}

// Size

float UI_StaticText::GetTextWidth() const
{
    drawbot::SupplierInterface const* const supplier = UI_GetDrawSupplier();
    if (mValue.empty() || GetFontSize() == 0 || !supplier)
        return 0;
    return MakeFont(*this, supplier)->MeasureStringWidth(mValue.c_str(), -1);
}

PointT<float> UI_StaticText::UI_GetRecommendedSize(drawbot::Drawbot* drawbot) const
{
    return GetRecommendedSize_Helper(drawbot, UI_GetCurrentTheme(), /*minimum=*/false);
}

PointT<float> UI_StaticText::UI_GetMinimumRecommendedSize(drawbot::Drawbot* drawbot) const
{
    return GetRecommendedSize_Helper(drawbot, UI_GetCurrentTheme(), /*minimum=*/true);
}

PointT<float> UI_StaticText::GetRecommendedSize_Helper(
    drawbot::Drawbot* drawbot, boost::intrusive_ptr<ui::Theme> theme, bool minimum) const
{
    float const fontSize = GetFontSize();
    if (mValue.empty() || fontSize == 0)
        return {0, 0};
    drawbot::SurfaceInterface const* const surface = drawbot->GetSurface();
    FontP const font(drawbot->GetSupplier(), ui::ThemeOrDefault(theme).GetFontName(0).c_str(),
        GetFontStyleName().c_str(), fontSize);
    if (!mMultiline)
        return {surface->MeasureStringWidth(font, mValue.c_str(), -1),
            font->GetAscent() + font->GetDescent()};

    float width = UI_GetLocalRectF(false).Width();
    if (minimum) {
        float const room = std::floor(1.5f * fontSize);
        width = std::min(width, surface->MeasureMaximumMultiLineStringWidth(font, mValue) + room);
    }
    if (width == 0)
        return {0, 0};
    return {width, font->MeasureMultiLineStringHeight(mValue.c_str(), width, -1)};
}

void UI_StaticText::measure(orrivan::extents_t& extents)
{
    if (mValue.empty() || GetFontSize() == 0)
        return;
    SetIsMultiline(false);
    FontP const font = MakeFont(*this, GetMeasuringSupplier_());
    extents.width() = RoundUp(font->MeasureStringWidth(mValue.c_str(), -1));
    extents.height() = RoundUp(font->GetAscent() + font->GetDescent() + 1);
    RectT<float> const label(RectT<Long32>(0, 0, extents.width(), extents.height()));
    extents.vertical_slice().guide_set.push_back(RoundUp(GetFontBaseline(font, label)));
    if (mEmitLabelGuide)
        extents.horizontal_slice().guide_set.push_back(extents.width());
}

void UI_StaticText::measure_vertical(orrivan::extents_t&, orrivan::place_data_t const&) { }

// Accessibility

bool UI_StaticText::Acc_GetName(UTF16String& name) const
{
    name = GetLabelText();
    return true;
}

} // namespace zylui::controls
