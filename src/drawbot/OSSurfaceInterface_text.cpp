#include "GdiplusText.h"
#include "ScDrawingSpace.h"
#include "Surroundings.h"

#include "zylcore/system/System.h"
#include "zylui/drawbot/GdiplusConversions.h"
#include "zylui/drawbot/OSBrushInterface.h"
#include "zylui/drawbot/OSFontInterface.h"
#include "zylui/drawbot/OSSurfaceInterface.h"

#include <cmath>

namespace zylui::drawbot {

namespace {

// Seen from the point that the text is aligned to
float GetLeftEdge(float width, TextAlignment alignment)
{
    if (alignment == kTextCenter)
        return -width / 2;
    return alignment == kTextRight ? -width : 0;
}

class AlignedFormat : public Gdiplus::StringFormat {
public:
    AlignedFormat(StringFormat const* base, TextAlignment alignment)
        : StringFormat(base)
    {
        // Both count left, centre and right.
        SetAlignment(static_cast<Gdiplus::StringAlignment>(alignment));
    }
};

} // namespace

bool OSSurfaceInterface::UsesClearType_() const
{
    State_ const& state = mStates.back();
    return state.textDisplay == kTextAsSystem && state.antiAlias != kAntiAliasNone
        && IsClearTypeOn();
}

float OSSurfaceInterface::MeasureStringWidth(
    FontInterface const& font, wchar_t const* text, Long32 count) const
{
    return CheckedDowncast<OSFontInterface const>(&font)->MeasureWidth(
        text, count, GetExactTextWidths());
}

float OSSurfaceInterface::MeasureMultiLineStringHeight(
    FontInterface const& font, wchar_t const* text, float width, Long32 count) const
{
    return font.MeasureMultiLineStringHeight(text, width, count);
}

void OSSurfaceInterface::DrawStringImpl(BrushInterface const& brush, FontInterface const& font,
    wchar_t const* text, PointT<float> const& point, TextAlignment alignment)
{
    if (!text || !*text)
        return;
    SharedFont const& gdiplusFont = CheckedDowncast<OSFontInterface const>(&font)->GetFont();
    bool const isExact = GetExactTextWidths();
    bool const isClearType = UsesClearType_();

    float const overhang = isExact ? gdiplusFont.overhang : 0;
    float const room = isClearType ? kEndless : 0;
    float left = overhang + GetLeftEdge(room + 2 * overhang, alignment);
    if (isExact && IsDerived_()) { // it may measure texts its own way
        float const drawn = OSSurfaceInterface::MeasureStringWidth(font, text, -1);
        left += GetLeftEdge(MeasureStringWidth(font, text, -1) - drawn, alignment);
    }
    float top = -gdiplusFont.ascent;
    // Since Windows 8, ClearType sets texts a pixel higher than before.
    if (isExact && isClearType && zylcore::utility::IsRunningWindows8OrAbove())
        top += 1;

    AlignedFormat format(AlignedFormat::GenericTypographic(), alignment); // no free space around
    if (isExact)
        format.SetFormatFlags(kExactFormatFlags);
    DrawLayout_(brush, gdiplusFont, text, point, {left, top, room, room}, &format);
}

void OSSurfaceInterface::DrawMultiLineStringImpl(BrushInterface const& brush,
    FontInterface const& font, wchar_t const* text, RectT<float> const& rect,
    TextAlignment alignment)
{
    if (!text || !*text)
        return;
    SharedFont const& gdiplusFont = CheckedDowncast<OSFontInterface const>(&font)->GetFont();
    AlignedFormat const format(AlignedFormat::GenericDefault(), alignment); // as it is measured
    DrawLayout_(
        brush, gdiplusFont, text, rect.GetOrigin(), {0, 0, rect.Width(), kEndless}, &format);
}

void OSSurfaceInterface::DrawLayout_(BrushInterface const& brush, SharedFont const& font,
    std::wstring_view text, PointT<float> const& origin, Gdiplus::RectF const& layout,
    Gdiplus::StringFormat const* format)
{
    constexpr float kNoise = 0.001f;

    auto const* const osBrush = CheckedDowncast<OSBrushInterface const>(&brush);
    ScSaveSurfaceState const saved(this);
    // Texts are measured for the scale of the interface. In a zoomed view they only come out as
    // wide when their letters are not fitted to its pixels.
    MatrixT<float> transform(false);
    GetTransform(&transform);
    bool const isZoomed = std::abs(transform[0][0] - Surroundings::Get().GetScale().x) > kNoise;
    if (isZoomed && mStates.back().antiAlias != kAntiAliasNone)
        CheckDrawingStatus(mGraphics->SetTextRenderingHint(Gdiplus::TextRenderingHintAntiAlias));
    ScDrawingSpace const space(*this);
    // Far along a scrolled content, sums of coordinates would lose parts of a pixel.
    if (mGraphics->TranslateTransform(origin.x, origin.y) != Gdiplus::Ok)
        return; // no place at all
    CheckDrawingStatus(mGraphics->SetCompositingQuality(Gdiplus::CompositingQualityGammaCorrected));
    if (!UsesClearType_())
        CheckDrawingStatus(mGraphics->SetTextContrast(0));
    CheckDrawingStatus(mGraphics->DrawString(text.data(), static_cast<INT>(text.size()), &font.font,
        layout, format, osBrush->GetBrush()));
    mDirty = true;
}

} // namespace zylui::drawbot
