#include "skins/ShadeFace.h"
#include "ui/CustomSetting.h"
#include "utility/Axis.h"
#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/sliders/DrawSliderParameters.h"
#include "zylui/sliders/DrawSliderThumbParameters.h"
#include "zylui/sliders/UI_Slider.h"
#include "zylui/sliders/UI_SliderThumb.h"

#include <cmath>

namespace zylui::controls {

using namespace drawbot;

DrawSliderParameters::DrawSliderParameters(UI_Slider const* slider)
    : DrawParameters(slider, slider)
    , mShowTicks(slider->GetShowTicks())
    , mThumbSize(slider->GetMinThumbSize())
    , mTicks(slider->GetTicks())
    , mShowCenterTick(slider->GetCenterTick())
    , mDrawSliderBorder(slider->HasBorder())
    , mSliderDirection(slider->GetDirection())
    , mSlideableRect(slider->GetSlideableDrawRect(slider->GetSlideableDrawInsetPercent()))
{
    if (mShowCenterTick) {
        mThumbRects.push_back(slider->GetCalculatedThumbRect(0.5));
        return;
    }
    mThumbRects.reserve(mTicks.size());
    for (float const tick : mTicks)
        mThumbRects.push_back(slider->GetCalculatedThumbRect(tick));
}

DrawSliderThumbParameters::DrawSliderThumbParameters(UI_SliderThumb const* thumb)
    : DrawButtonParameters(thumb)
    , mSliderDirection(thumb->GetDirection())
    , mSliderHasBorder(thumb->HasBorder())
{
}

void UI_Slider::UI_Draw(Drawbot* drawbot) const
{
    DrawSlider(DrawSliderParameters(this), drawbot);
    UI_Node::UI_Draw(drawbot);
}

namespace {

// The room of the thumb across the track, within the frame if there is one
RectT<float> GetContentRect(RectT<float> rect, SliderDirection direction, bool hasBorder)
{
    static constexpr struct {
        float left, top, right, bottom;
    } kFrames[] = {
        {0, 2, 0, 7},
        {0, 4, 0, 5},
        {0, 0, 0, 2},
        {4, 0, 8, 0},
        {8, 0, 4, 0},
        {2.5f, 0, 2.5f, 0},
    };
    rect.InsetByEdges(1, 1, 1, 2);
    if (hasBorder) {
        auto const& frame = kFrames[direction];
        rect.InsetByEdges(frame.left, frame.top, frame.right, frame.bottom);
    }
    return rect;
}

utility::Axis GetTrackAxis(SliderDirection direction)
{
    return utility::Axis(!IsHorizontalSliderDirection(direction));
}

bool PointsBack(SliderDirection direction)
{
    return direction == kSliderPointsUp || direction == kSliderPointsLeft;
}

// The track lies in the middle, or beside it where a single point touches it.
RectT<float> GetTrackRect(DrawSliderParameters const& params)
{
    constexpr float kThickness = 4;

    SliderDirection const direction = params.GetSliderDirection();
    utility::Axis const thickness = GetTrackAxis(direction).GetOther();
    float const across = thickness.GetLength(
        GetContentRect(params.GetRectF(), direction, params.GetDrawSliderBorder()).GetCenter());
    float const start = IsDoubleSliderDirection(direction)
        ? zylcore::geom::RoundToInt(across) - kThickness / 2
        : PointsBack(direction) ? std::floor(across)
                                : std::ceil(across) - kThickness;
    return thickness.Place(params.GetSlideableRectFR(), start, kThickness);
}

bool IsDimmed(DrawSliderParameters const& params)
{
    return params.IsDisabled() || params.GetValueUnknown();
}

void DrawBorder(DrawSliderParameters const& params, Drawbot* drawbot)
{
    constexpr float kMiddle = 0.4121f;

    bool const dimmed = IsDimmed(params);
    auto const [rect, unit] = utils::FitToPixels(drawbot->GetSurface(), params.GetRectF());
    RectT<float> const frame = RectT<float>(rect).InsetByEdges(2 * unit, 0, 2 * unit, 2 * unit);
    if (!dimmed) {
        drawbot->GetSurface()->PaintRect(params.GetColor(ui::kColorSliderFrameLight),
            RectT<float>(rect).InsetByEdges(0, unit, 0, 0));
        drawbot->GetSurface()->PaintRect(
            params.GetColor(ui::kColorSliderFrameInnerLight), InsetRect(rect, unit));
        utils::DrawGradient(drawbot, frame, params.GetColor(ui::kColorSliderFrameRim),
            params.GetColor(ui::kColorSliderFrameRim + 1), kMiddle, -90);
    }
    ui::UI_Color const line = dimmed ? ui::kColorSliderFrameDimmed : ui::kColorSliderFrame;
    utils::DrawGradient(drawbot, InsetRect(frame, unit), params.GetColor(line),
        params.GetColor(line + 1), kMiddle, -90);
    drawbot->GetSurface()->PaintRect(
        params.GetColor(ui::kColorSliderWell), InsetRect(frame, 2 * unit));
}

void DrawTrack(RectT<float> const& place, DrawSliderParameters const& params, Drawbot* drawbot)
{
    auto const [track, unit] = utils::FitToPixels(drawbot->GetSurface(), place);
    if (GetTrackAxis(params.GetSliderDirection()).GetLength(track) <= 2 * unit)
        return; // the thumb takes all the room
    bool const dimmed = IsDimmed(params);
    bool const horizontal = IsHorizontalSliderDirection(params.GetSliderDirection());
    RectT<float> const inside = InsetRect(track, unit);
    ui::UI_Color const rim = dimmed ? ui::kColorSliderTrackRimDimmed : ui::kColorSliderTrackRim;
    utils::DrawGradient(drawbot, RectT<float>(track).InsetByEdges(-unit, 0, -unit, -unit),
        params.GetColor(rim), params.GetColor(rim + 1), 0.6667f, horizontal ? 0 : 90);
    drawbot->GetSurface()->PaintRect(
        params.GetColor(dimmed ? ui::kColorSliderTrackEdgeDimmed : ui::kColorSliderTrackEdge),
        track);
    utils::DrawRoundedFill(drawbot, inside,
        params.GetColor(dimmed ? ui::kColorSliderTrackDimmed : ui::kColorSliderTrack), 1,
        utils::kAllEdges);
    utils::FillRoundedBar(drawbot, horizontal ? inside.GetBottomRight() : inside.GetTopRight(), 1,
        horizontal ? inside.Width() : inside.Height(), !horizontal, /*mirrored=*/true,
        params.GetColor(dimmed ? ui::kColorSliderTrackShadeDimmed : ui::kColorSliderTrackShade));
}

float GetTickLength()
{
    return static_cast<float>(ui::GetCustomSetting(ui::SET_CENTERTICK_SIZE_TICK_HEIGHT, 12));
}

float GetTickGap() // between tick and track
{
    return static_cast<float>(ui::GetCustomSetting(ui::SET_CENTERTICK_SIZE_TICK_GAP, 0));
}

void DrawTicks(RectT<float> const& track, DrawSliderParameters const& params, Drawbot* drawbot)
{
    if (params.GetThumbRectFR().empty())
        return;

    float const length = GetTickLength();
    bool const themed = ui::GetCustomSetting(ui::SET_GRAY_COLOR_FOR_CENTERTICK, false);
    ColorRGBA const color = params.GetColor(!themed ? ui::kColorRulerMark
            : IsDimmed(params)                      ? ui::kColorSliderTrackEdgeDimmed
                                                    : ui::kColorSliderTrackEdge);

    PathP path(drawbot->GetSupplier());
    float const half = params.GetThumbSize() / 2;
    utility::Axis const axis = GetTrackAxis(params.GetSliderDirection());
    float const end = axis.GetOther().GetSpan(track).first - GetTickGap();
    for (RectT<float> const& thumb : params.GetThumbRectFR()) {
        float const along = axis.GetSpan(thumb).first + half;
        path->MoveTo(axis.GetPoint(along, end - length));
        path->LineTo(axis.GetPoint(along, end));
    }
    ScSaveSurfaceState const saved(drawbot->GetSurface());
    drawbot->GetSurface()->SetAntiAliasPolicy(kAntiAliasNone);
    drawbot->GetSurface()->StrokePath(PenP(drawbot->GetSupplier(), color, 1), path);
}

// A block whose far half narrows to a point, or that is pointed at both ends
void AddPointer(PathP& path, RectT<float> const& rect, SliderDirection direction)
{
    utility::Axis const axis = GetTrackAxis(direction).GetOther();
    bool const backward = PointsBack(direction);
    float const length = axis.GetLength(rect);
    float const breadth = axis.GetOther().GetLength(rect);
    auto const at = [&](float forward, float aside) {
        return rect.GetOrigin() + axis.GetPoint(backward ? length - forward : forward, aside);
    };

    bool const isDouble = IsDoubleSliderDirection(direction);
    float const shoulder = isDouble ? length * 2 / 3 : std::ceil(length / 2);
    path->MoveTo(at(length, breadth / 2 - 0.5f));
    path->LineTo(at(length, breadth / 2 + 0.5f));
    path->LineTo(at(shoulder, breadth));
    if (isDouble) {
        path->LineTo(at(length / 3, breadth));
        path->LineTo(at(0, breadth / 2 + 0.5f));
        path->LineTo(at(0, breadth / 2 - 0.5f));
        path->LineTo(at(length / 3, 0));
    } else {
        path->LineTo(at(0, breadth));
        path->LineTo(at(0, 0));
    }
    path->LineTo(at(shoulder, 0));
    path->ClosePath();
}

struct ThumbColors {
    ui::UI_Color outlineStart, outlineEnd;
    ui::UI_Color faceStart, faceEnd;
    float faceMiddle;
    ui::UI_Color highlight, shadow, innerShadow;
};

ThumbColors GetThumbColors(DrawSliderThumbParameters const& params)
{
    int const disabled = params.IsDisabled() ? 1 : 0;
    bool const down = params.IsDown() && !disabled;
    int const place = disabled ? 1 : down ? 2 : params.IsRollover() ? 3 : 0; // as the theme's
    ui::UI_Color const outline = ui::kColorSliderThumbOutline + 2 * disabled;
    ui::UI_Color const face = ui::kColorSliderThumbFace + 2 * place;
    return {outline, outline + 1, down ? face : face + 1, down ? face + 1 : face,
        down ? 0.6293f : 0.5989f, ui::kColorSliderThumbHighlight + place,
        ui::kColorSliderThumbShadow + place, ui::kColorSliderThumbInnerShadow + disabled};
}

} // namespace

void UI_Slider::DrawSlider(DrawSliderParameters const& params, Drawbot* drawbot)
{
    ScSaveSurfaceState const saved(drawbot->GetSurface());
    drawbot->GetSurface()->SetAntiAliasPolicy(kAntiAliasNormal);
    RectT<float> const track = GetTrackRect(params);
    if (params.GetDrawSliderBorder())
        DrawBorder(params, drawbot);
    DrawTrack(track, params, drawbot);
    if (params.GetShowTicks())
        DrawTicks(track, params, drawbot);
    if (params.IsFocused() && params.GetValueUnknown()) // without a thumb that shows it
        utils::DrawOutline(drawbot, track, params.GetColor(ui::kColorSliderThumbFocus),
            /*radius=*/0, utils::kAllEdges, /*width=*/1);
}

void UI_Slider::DrawThumb(DrawSliderThumbParameters const& params, Drawbot* drawbot)
{
    ScSaveSurfaceState const saved(drawbot->GetSurface());
    drawbot->GetSurface()->SetAntiAliasPolicy(kAntiAliasNormal);
    UI_ClipToRect(params.GetRectF(), drawbot);

    SliderDirection const direction = params.GetSliderDirection();
    ThumbColors const colors = GetThumbColors(params);
    auto const form = [&](RectT<float> const& rect) {
        PathP path(drawbot->GetSupplier());
        AddPointer(path, rect, direction);
        return path;
    };
    auto const fill = [&](PathP const& path, ui::UI_Color color) {
        drawbot->GetSurface()->FillPath(
            BrushP(drawbot->GetSupplier(), params.GetColor(color)), path, kFillEvenOdd);
    };
    auto const shade = [&](RectT<float> const& rect, PathP const& path, ui::UI_Color start,
                           ui::UI_Color end, float middle) {
        int const fromTip = direction == kSliderPointsLeft ? 0
            : direction == kSliderPointsRight              ? 180
                                                           : -90;
        ShadeFace(
            drawbot, rect, path, params.GetColor(start), params.GetColor(end), middle, fromTip);
    };

    // The shadow falls downward. The focus takes the place of its inner part.
    RectT<float> const body =
        GetContentRect(params.GetRectF(), direction, params.GetSliderHasBorder());
    float const beside = IsHorizontalSliderDirection(direction) ? 1 : 0;
    fill(form(RectT<float>(body).InsetByEdges(-beside, 2, -beside, -2)), colors.shadow);
    if (params.IsFocused())
        fill(form(InsetRect(body, -1.f)), ui::kColorSliderThumbFocus);
    else
        fill(form(RectT<float>(body).Offset(0, 1)), colors.innerShadow);

    RectT<float> const face = InsetRect(body, 1.f);
    shade(body, form(body), colors.outlineStart, colors.outlineEnd, 0.4121f);
    PathP path = form(face);
    shade(face, path, colors.faceStart, colors.faceEnd, colors.faceMiddle);
    // The highlight is what one that begins lower leaves of the face.
    AddPointer(path, RectT<float>(face).InsetByEdges(0, 1, 0, 0), direction);
    fill(path, colors.highlight);
}

RectT<Long32> UI_Slider::GetPaintedRect_() const
{
    RectT<Long32> rect = UI_SliderT::GetPaintedRect_();
    if (!mShowTicks || rect.IsEmpty())
        return rect;
    auto const reach = static_cast<Long32>(std::ceil(GetTickLength() + GetTickGap()));
    return IsHorizontal() ? rect.InsetByEdges(0, -reach, 0, 0) : rect.InsetByEdges(-reach, 0, 0, 0);
}

} // namespace zylui::controls
