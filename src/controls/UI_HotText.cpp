#include "zylui/controls/UI_HotText.h"
#include "zylui/themes/DefaultTheme.h"

#include "BaselineGuide.h"
#include "ui/Cursor.h"
#include "zylui/controls/ControlAlignment.h"
#include "zylui/drawbot/Drawbot.h"
#include "zylui/themes/Theme.h"
#include "zylui/ui/KeyState.h"

namespace zylui::controls {

namespace {

constexpr float kMargin = 2; // on both sides

wchar_t const* NullIfEmpty(UTF16String const& text)
{
    return text.empty() ? nullptr : text.c_str();
}

} // namespace

UI_HotText::UI_HotText()
    : UI_TextControlBase(Flags<unsigned char>(11))
{
    UI_SetNodeID("UI_HotText");
    SetAccessibleRole(accessibility::kRoleSpinButton);
}

// Text and options

void UI_HotText::SetText(wchar_t const* text, bool makeValueKnown)
{
    if (makeValueKnown)
        SetKnownValue_(UTF16String(text), mText);
    else
        SetLook_(UTF16String(text), mText);
}

// Layout

void UI_HotText::measure(orrivan::extents_t& extents)
{
    UI_InteractiveControlView::measure(extents);
    SetBaselineGuide(extents, *this, GetMeasuringSupplier_());
}

RectT<float> UI_HotText::UI_TextRectStatic(RectT<float> const& bounds, ControlAlignment alignment,
    wchar_t const* text, wchar_t const* label, float fontSize,
    drawbot::SupplierInterface const* supplier, boost::intrusive_ptr<ui::Theme> theme,
    RectT<float>* textRect, RectT<float>* labelRect, wchar_t const* fontStyle, float labelSpacing)
{
    RectT<float> all, textPart, labelPart;
    if (text && supplier && fontSize > 0) {
        drawbot::FontP const font(
            supplier, ui::ThemeOrDefault(theme).GetFontName(0).c_str(), fontStyle, fontSize);
        float const textWidth = font->MeasureStringWidth(text, -1);
        float const labelWidth = label ? font->MeasureStringWidth(label, -1) : 0;
        float const gap = labelSpacing != 0 ? labelSpacing : labelWidth != 0 ? fontSize / 4 : 0;

        RectT<float> room = bounds;
        room.Inset(kMargin, 0);
        float const height = room.Height();
        all = AlignRectInBounds(alignment, room, textWidth + gap + labelWidth, height);
        textPart = AlignRectInBounds(kAlignStart, all, textWidth, height);
        labelPart = AlignRectInBounds(kAlignEnd, all, labelWidth, height);
    }
    if (textRect)
        *textRect = textPart;
    if (labelRect)
        *labelRect = labelPart;
    return all;
}

RectT<float> UI_HotText::GetTextRect_(drawbot::SupplierInterface const* supplier,
    RectT<float>* textRect, RectT<float>* labelRect) const
{
    return UI_TextRectStatic(GetTextDrawableRect(), mAlignment, mText.c_str(), NullIfEmpty(mLabel),
        GetFontSize(), supplier, UI_GetCurrentTheme(), textRect, labelRect, NullIfEmpty(mFontStyle),
        /*labelSpacing=*/0);
}

RectT<float> UI_HotText::UI_TextRect(RectT<float>* textRect, RectT<float>* labelRect) const
{
    return GetTextRect_(UI_GetDrawSupplier(), textRect, labelRect);
}

PointT<float> UI_HotText::UI_GetRecommendedSize(drawbot::Drawbot* drawbot) const
{
    return GetTextRect_(drawbot->GetSupplier(), nullptr, nullptr).GetBottomRight();
}

// The mouse

bool UI_HotText::UI_HitTest(PointT<float> const& point) const
{
    if (!UI_InteractiveControlView::UI_HitTest(point))
        return false;
    RectT<float> const text = UI_TextRect(nullptr, nullptr);
    return text.IsEmpty() || text.ContainsHalfOpen(point);
}

bool UI_HotText::UI_DoCursor(ui::UI_Node* target, PointT<float> const& point, Flags<unsigned char>)
{
    if (target != this || IsDisabled() || utility::GetCurrentMouseButtonState() != 0
        || !UI_TextRect(nullptr, nullptr).ContainsHalfOpen(point))
        return false;
    return ui::DisplayCursor(ui::kScrubCursor);
}

// Accessibility

bool UI_HotText::Acc_GetValue(UTF16String& value) const
{
    value = mText;
    return true;
}

} // namespace zylui::controls
