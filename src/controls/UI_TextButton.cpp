#include "zylui/controls/UI_TextButton.h"

#include "BaselineGuide.h"
#include "drawbot/Surroundings.h"
#include "zylui/drawbot/Drawbot.h"
#include "zylui/themes/DefaultTheme.h"

#include <algorithm>

namespace zylui::controls {

using zylcore::geom::RoundToInt;

namespace {

constexpr float kPaddingX = 10; // on each side of the label
constexpr float kPaddingY = 4;

float GetHeight(float fontSize)
{
    return 2 * kPaddingY + fontSize + 1;
}

float GetWidth(float textWidth)
{
    return static_cast<float>(RoundToInt(2 * kPaddingX + textWidth));
}

PointT<float> GetSize(drawbot::SupplierInterface const* supplier, UTF16String const& fontName,
    UTF16String const& text, float fontSize)
{
    float textWidth = 0;
    if (!text.empty() && fontSize != 0) {
        drawbot::FontP const font(GivenOrOwn(supplier), fontName.c_str(), nullptr, fontSize);
        textWidth = font->MeasureStringWidth(text.c_str(), -1);
    }
    return {GetWidth(textWidth), GetHeight(fontSize)};
}

} // namespace

UI_TextButton::UI_TextButton()
    : UI_TextControlBase(Flags<unsigned char>(35))
{
    UI_SetNodeID("UI_TextButton");
    SetSupportLegacyWindowsKeyboardActivation(true);
}

void UI_TextButton::SetText(UTF16String const& text)
{
    mNames.Replace(text);
    SetLook_(text, mText);
}

void UI_TextButton::InsertModifiedName(Flags<unsigned char> modifiers, UTF16String const& name)
{
    mNames.Insert(modifiers, name);
    SetModifierKeyCallbackEnabled(true);
}

void UI_TextButton::ModKeyChanged(Flags<unsigned char> modifiers)
{
    if (!mNames.IsEmpty())
        SetLook_(mNames.Get(modifiers), mText);
    UI_Button::ModKeyChanged(modifiers);
}

// Size

PointT<float> UI_TextButton::UI_GetRecommendedSize(
    drawbot::SupplierInterface const* supplier, UTF16String const& text, float fontSize)
{
    return GetSize(supplier, ui::GetFontName(0), text, fontSize);
}

PointT<float> UI_TextButton::UI_GetRecommendedSize(drawbot::Drawbot* drawbot) const
{
    float const fontSize = GetFontSize();
    if (mText.empty() || fontSize == 0)
        return {0, 0};
    drawbot::FontP const font(
        drawbot->GetSupplier(), GetThemeFontName(0).c_str(), nullptr, fontSize);
    float const height = std::max(UI_GetLocalRectF(false).Height(), GetHeight(fontSize));
    return {GetWidth(drawbot->GetSurface()->MeasureStringWidth(font, mText.c_str(), -1)),
        static_cast<float>(RoundToInt(height))};
}

void UI_TextButton::measure(orrivan::extents_t& extents)
{
    PointT<float> const size =
        GetSize(GetMeasuringSupplier_(), GetThemeFontName(0), mText, GetFontSize());
    extents.width() = static_cast<Long32>(size.x);
    extents.height() = static_cast<Long32>(size.y);
    SetBaselineGuide(extents, *this, GetMeasuringSupplier_());
}

// UI_TextControlBase

void UI_TextButton::SetLabelText(UTF16String const& text)
{
    SetText(text);
    Acc_GetAccessibilityHandler().NotifyAccessibleEvent(accessibility::kAccEventNameChange);
}

void UI_TextButton::SetTextAlignment(drawbot::TextAlignment alignment)
{
    SetLook_(alignment, mTextAlignment);
}

} // namespace zylui::controls
