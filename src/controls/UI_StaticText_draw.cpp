#include "zylui/controls/ControlAlignment.h"
#include "zylui/controls/DrawStaticTextParameters.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/drawbot/ShapeHelpers.h"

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

void DrawStaticTextParameters::SetDefaults()
{
    mLabel = Label();
}

void UI_StaticText::UI_Invalidate(RectT<Long32> const* rect, Flags<ULong32> flags)
{
    UI_ControlView::UI_Invalidate(rect, flags);
    ui::UI_Node* const parent = UI_GetParentNode();
    if (rect || !parent || !UI_IsShown())
        return;
    RectT<float> reach = InsetRect(UI_GetLocalRectF(false), -kOverhang);
    UI_GetSelfToParentMatrix().Transform(reach);
    RectT<Long32> const area = RectToWholePixels(reach, zylcore::geom::PixelRounding::kOutward);
    parent->UI_Invalidate(&area, flags);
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
    UI_ClipToRect(InsetRect(rect, -kOverhang), drawbot);

    FontP const font(supplier, params.GetTheme()->GetFontName(0).c_str(),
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
        drawAt(params.GetTheme()->GetTextShadowOffset(), params.GetTextShadowColor());
    drawAt(0, params.GetTextColor());
}

} // namespace zylui::controls
