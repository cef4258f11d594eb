#include "zylui/controls/ControlAlignment.h"
#include "zylui/controls/DrawStaticTextParameters.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/drawbot/ShapeHelpers.h"
#include "zylui/themes/DefaultTheme.h"

namespace zylui::controls {

using namespace drawbot;

DrawStaticTextParameters::DrawStaticTextParameters(UI_StaticText const* label)
    : DrawParameters(label)
    , DrawTextControlBaseParameters(label)
{
    if (!label)
        return;
    mLabel.text = label->GetValue();
    mLabel.color = label->GetTextColor();
    mLabel.hasShadow = label->GetTextHasShadow();
    mLabel.shadowColor = label->GetTextShadowColor();
    mLabel.multiline = label->GetIsMultiline();
    mLabel.alignment = label->GetAlignment();
}

RectT<Long32> UI_StaticText::GetPaintedRect_() const
{
    RectT<Long32> rect = UI_GetLocalRect(false);
    return rect.IsEmpty() ? rect : rect.Inset(-kOverhang_, -kOverhang_);
}

void UI_StaticText::UI_Draw(Drawbot* drawbot) const
{
    if (!mValue.empty())
        Draw(DrawStaticTextParameters(this), drawbot);
    UI_Node::UI_Draw(drawbot);
}

void UI_StaticText::Draw(DrawStaticTextParameters const& params, Drawbot* drawbot)
{
    wchar_t const* const text = params.GetTextString().c_str();
    if (!*text || params.GetFontSize() == 0)
        return;
    SupplierInterface const* const supplier = drawbot->GetSupplier();
    SurfaceInterface* const surface = drawbot->GetSurface();
    ScSaveSurfaceState const saved(surface);
    surface->SetAntiAliasPolicy(kAntiAliasNormal);
    RectT<float> const& rect = params.GetRectF();
    UI_ClipToRect(RectT<float>(rect).Inset(-kOverhang_, -kOverhang_), drawbot);

    FontP const font(supplier, ui::ThemeOrDefault(params.GetTheme()).GetFontName(0).c_str(),
        params.GetFontStyleName().c_str(), params.GetFontSize());
    PointT<float> anchor;
    TextAlignment const alignment =
        UI_GetDrawbotTextAlignment(params.GetControlAlignment(), rect, &anchor);
    float const baseline = GetFontBaseline(font, rect);
    PenP const pen(supplier, params.GetTextColor(), 1);

    auto const drawAt = [&](float offset, ColorRGBA const& color) {
        BrushP const brush(supplier, color);
        if (params.GetIsMultiline()) {
            RectT<float> area = rect;
            area.SetTop(rect.Top() + offset);
            surface->DrawMultiLineString(brush, font, text, area, alignment);
            return;
        }
        bool const underlines = ui::UI_NodeManager::GetConst()->IsMnemonicEnabled();
        utils::DrawStringWithOptionalUnderline(drawbot, brush, font, pen, text,
            {anchor.x, baseline + offset}, alignment, params.GetTextTruncation(), rect.Width(),
            underlines && params.GetDisplayMnemonics(), params.GetMnemonicLocation());
    };
    if (params.GetHasShadow())
        drawAt(ui::ThemeOrDefault(params.GetTheme()).GetTextShadowOffset(),
            params.GetTextShadowColor());
    drawAt(0, params.GetTextColor());
}

} // namespace zylui::controls
