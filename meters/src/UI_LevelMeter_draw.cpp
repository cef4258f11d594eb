#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/meters/UI_LevelMeter.h"
#include "zylui/themes/DefaultTheme.h"

#include <cmath>

namespace zylui::controls {

using drawbot::Drawbot;
using ui::GetColor;

namespace {

struct MeterLook {
    RectT<float> bounds;
    bool vertical;
    float clipSize; // 0 without an indicator
    float cautionThreshold;
    float warningThreshold;
};

struct MeterZones {
    RectT<float> normal, caution, warning, clip;
};

RectT<float> GetBarRect(MeterLook const& look)
{
    return InsetRectByEdges(look.bounds, {2, 1, 2, 2});
}

MeterZones GetZones(MeterLook const& look)
{
    RectT<float> const bar = GetBarRect(look);
    float const whole = std::max(0.f, look.vertical ? bar.Height() : bar.Width());
    float const length = std::max(0.f, whole - look.clipSize);
    auto const getSpan = [length](float threshold, float room) {
        return std::clamp(std::floor(length * (1 - threshold) + 0.5f), 0.f, room);
    };
    float const warning = getSpan(look.warningThreshold, length);
    float const caution = getSpan(look.cautionThreshold, length);

    // Distances from the loud end
    auto const getZone = [&](float first, float last) {
        last = std::max(first, last);
        return look.vertical
            ? RectT<float>(bar.Left(), bar.Top() + first, bar.Width(), last - first)
            : RectT<float>(bar.Right() - last, bar.Top(), last - first, bar.Height());
    };
    float const clip = whole - length;
    return {getZone(clip + std::max(caution, warning), whole),
        getZone(clip + warning, clip + caution), getZone(clip, clip + warning), getZone(0, clip)};
}

// A pair of lines with a notch that points to the bar
void DrawClipSeparator(MeterLook const& look, Drawbot* drawbot)
{
    RectT<float> const bar = GetBarRect(look);
    float const length = look.vertical ? bar.Width() : bar.Height();
    float const middle = (length - 2) / 2;
    float const place =
        look.vertical ? bar.Top() + look.clipSize - 0.5f : bar.Right() - look.clipSize + 0.5f;
    auto const stroke = [&](float offset, drawbot::ColorRGBA const& color) {
        drawbot::PathP path(drawbot->GetSupplier());
        PointT<float> const corners[] = {
            {0, 0}, {middle, 0}, {middle + 1, 1}, {middle + 2, 0}, {length, 0}};
        for (PointT<float> const& corner : corners) {
            PointT<float> const point = look.vertical
                ? PointT<float>(bar.Left() + corner.x, place + offset + corner.y)
                : PointT<float>(place + offset - corner.y, bar.Top() + corner.x);
            if (corner.x == 0)
                path->MoveTo(point);
            else
                path->LineTo(point);
        }
        drawbot->GetSurface()->StrokePath(drawbot::PenP(drawbot->GetSupplier(), color, 1), path);
    };
    stroke(1, GetColor(260));
    stroke(0, GetColor(257));
}

void DrawMeter(MeterLook const& look, bool lit, Drawbot* drawbot)
{
    drawbot->GetSurface()->SetAntiAliasPolicy(drawbot::kAntiAliasNormal);
    utils::DrawGradient(drawbot, look.bounds, GetColor(14), GetColor(15), 0.42f, 90);
    utils::DrawGradient(drawbot, InsetRectByEdges(look.bounds, {1, 0, 1, 1}), GetColor(257),
        GetColor(258), look.vertical ? 0.21f : 0.42f, -90);
    utils::DrawRect(drawbot, GetBarRect(look), GetColor(259));
    if (lit) {
        int const angle = look.vertical ? 90 : 0;
        MeterZones const zones = GetZones(look);
        utils::DrawGradient(drawbot, zones.normal, GetColor(262), GetColor(263), 0.3f, angle);
        utils::DrawRect(drawbot, zones.caution, GetColor(266));
        for (RectT<float> const& zone : {zones.warning, zones.clip})
            utils::DrawGradient(drawbot, zone, GetColor(264), GetColor(265), 0.53f, angle);
    }
    if (look.clipSize > 0)
        DrawClipSeparator(look, drawbot);
}

} // namespace

void UI_LevelMeter::UI_Draw(Drawbot* drawbot) const
{
    RectT<float> const bounds = UI_GetLocalRectF(false);
    MeterLook const look{bounds, mVertical, GetClipSize(), mCautionThreshold, mWarningThreshold};
    auto const drawUnlit = [&look](Drawbot* picture) { DrawMeter(look, false, picture); };
    auto const drawLit = [&look](Drawbot* picture) { DrawMeter(look, true, picture); };

    RectT<float> unlit = bounds;
    RectT<float> lit = bounds;
    if (mVertical) {
        unlit.SetHeight(bounds.Height() - GetLitLength());
        lit.SetTop(unlit.Bottom());
    } else {
        lit.SetWidth(GetLitLength());
        unlit.SetLeft(lit.Right());
    }
    mUnlitImage.Draw(drawbot, bounds, unlit, drawUnlit);
    mLitImage.Draw(drawbot, bounds, lit, drawLit);
    if (mPeakClipped && mShowClipIndicator)
        mLitImage.Draw(drawbot, bounds, GetClipRect(), drawLit);
    UI_ControlView::UI_Draw(drawbot);
}

} // namespace zylui::controls
