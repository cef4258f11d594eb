#include "skins/ShadeFace.h"
#include "zylui/controls/DrawButtonFace.h"
#include "zylui/controls/DrawButtonParameters.h"
#include "zylui/controls/UI_Button.h"
#include "zylui/ui/OS_Dialog.h"

namespace zylui::controls {

using namespace drawbot;

DrawButtonParameters::DrawButtonParameters(UI_Button const* button)
    : DrawParameters(button)
{
    if (!button)
        return;
    mLook.defaultAppearance = button->GetDefaultAppearance();
    auto const [normalStroke, defaultStroke] = button->GetStrokeSizes();
    mLook.strokeSize = mLook.defaultAppearance ? defaultStroke : normalStroke;
    mLook.cornerRadius = button->GetCornerRadius();
    mLook.offset = button->GetContentOffset();
    mLook.drawOutline = !button->ShouldDisplayBorderNever();
    mLook.drawContainer = !button->ShouldDisplayContainerNever();
    mLook.drawInnerBevelOutline = button->ShouldDrawInnerBevelOutline();
    mLook.drawOuterBevelOutline = button->ShouldDrawOuterBevelOutline();
    mLook.drawInnerGradient = button->ShouldDrawInnerGradient();
    mLook.insetUndrawnSpace = button->ShouldInsetUndrawnSpace();
}

void DrawButtonParameters::SetDefaults()
{
    mLook = Look();
}

namespace {

using Params = DrawButtonParameters;

// Colours have one number on ordinary buttons and another on custom controls.
struct ColorPair {
    ui::UI_Color normal, custom;

    ColorRGBA const& In(Params const& params) const
    {
        return params.GetColor(params.GetIsCustomControl() ? custom : normal);
    }
};

ui::UI_Color GetRingColor(Params const& params)
{
    return params.IsFocused() ? 18 : params.IsDisabled() ? 309 : 19;
}

ColorPair GetOutlineColor(Params const& params)
{
    bool const down = params.IsDown();
    if (params.GetSelectedAppearance())
        return params.IsDisabled() ? ColorPair{357, 357} : ColorPair{356, 10006};
    if (params.IsDisabled())
        return down ? ColorPair{24, 24} : ColorPair{47, 47};
    if (params.IsRollover())
        return down ? ColorPair{23, 10006} : ColorPair{22, 10006};
    return down ? ColorPair{21, 10006} : ColorPair{20, 10021};
}

struct FaceGradient {
    ColorPair first, last;
    bool upwards;
    float middle;
};

FaceGradient const& GetFaceGradient(Params const& params)
{
    static constexpr FaceGradient kSelected[] = {
        {{347, 347}, {348, 348}, true, 0.6293f}, // disabled
        {{343, 10029}, {344, 10030}, true, 0.6293f}, // rollover
        {{345, 10031}, {346, 10032}, true, 0.6293f}, // down
        {{341, 10033}, {342, 10034}, true, 0.6293f},
    };
    static constexpr FaceGradient kNormal[] = {
        {{39, 39}, {40, 40}, false, 0.6293f}, // disabled and down
        {{37, 37}, {38, 38}, false, 0.7582f}, // disabled
        {{35, 10035}, {36, 10036}, false, 0.6293f}, // rollover and down
        {{33, 10037}, {34, 10038}, true, 0.4011f}, // rollover
        {{31, 10039}, {32, 10040}, false, 0.7582f}, // down
        {{29, 10041}, {30, 10042}, true, 0.4011f},
    };

    if (params.GetSelectedAppearance())
        return kSelected[params.IsDisabled() ? 0
                : params.IsRollover()        ? 1
                : params.IsDown()            ? 2
                                             : 3];
    int const state = params.IsDisabled() ? 0 : params.IsRollover() ? 2 : 4;
    return kNormal[params.IsDown() ? state : state + 1];
}

void DrawFace(RectT<float> const& rect, Params const& params, Drawbot* drawbot)
{
    FaceGradient const& face = GetFaceGradient(params);
    PathP path(drawbot->GetSupplier());
    utils::FormRect(path, rect);
    ShadeFace(drawbot, rect, path, face.first.In(params), face.last.In(params), face.middle,
        face.upwards ? 90 : -90);
}

// The ring, the outline and the face lie in each other. Where one is not drawn, the next either
// keeps its distance or takes the room.
void DrawButtonBody(Params const& params, Drawbot* drawbot)
{
    auto const [rect, unit] = utils::FitToPixels(drawbot->GetSurface(), params.GetRectF());
    bool const keepsDistance = params.ShouldInsetUndrawnSpace();
    RectT<float> outline = InsetRect(rect, keepsDistance ? unit : 0);
    RectT<float> face = InsetRect(rect, keepsDistance ? 2 * unit : 0);

    if (params.GetDrawContainer()) {
        utils::FourEdgeTupleT<bool> const corners{!params.GetSemiRounded(), true, true, true};
        if (params.IsFocused() || params.GetDefaultAppearance()) {
            utils::DrawOutline(drawbot, rect, params.GetColor(GetRingColor(params)), 0, corners, 2);
            if (!keepsDistance) {
                outline.InsetUniform(unit);
                face.InsetUniform(unit);
            }
        }
        if (params.GetDrawOutline()) {
            utils::DrawOutline(drawbot, outline, GetOutlineColor(params).In(params), 0, corners, 1);
            if (!keepsDistance)
                face.InsetUniform(unit);
        }
        if (params.ShouldDrawInnerGradient() && !face.IsEmpty())
            DrawFace(face, params, drawbot);
    }

    if (DrawButtonFace const* const content = params.GetDrawButtonFace()) {
        ScSaveSurfaceState const saved(drawbot->GetSurface());
        ui::UI_Node::UI_ClipToRect(params.GetDrawContainer() ? face : rect, drawbot);
        content->Draw(params.GetControlState(), params.GetRectF(), params.GetOffset(), drawbot,
            params.GetTheme(), params.GetColorChangeMap());
    }
}

} // namespace

void UI_Button::ShowFocusInDialog(DrawButtonParameters& params) const
{
    if (!UI_HasKeyboardFocus(true) || !ui::FindParentNodeOfType<ui::OS_Dialog const>(this, true))
        return;
    params.SetDefaultAppearance(true);
    params.SetStrokeSize(mStrokeSizes.second);
}

void UI_Button::Draw(DrawButtonParameters const& params, Drawbot* drawbot)
{
    ScSaveSurfaceState const saved(drawbot->GetSurface());
    drawbot->GetSurface()->SetAntiAliasPolicy(kAntiAliasNormal);
    UI_ClipToRect(params.GetRectF(), drawbot);
    if (!InsetRect(params.GetRectF(), params.GetStrokeSize() / 2).IsEmpty())
        DrawButtonBody(params, drawbot);
}

void UI_Button::DrawWithFace(
    DrawButtonParameters const& params, DrawButtonFace const& face, Drawbot* drawbot)
{
    // The record may outlive the face.
    struct ScTakeBack {
        ~ScTakeBack() { params.SetDrawButtonFace(nullptr); }
        DrawButtonParameters const& params;
    } const takeBack{params};
    params.SetDrawButtonFace(&face);
    Draw(params, drawbot);
}

} // namespace zylui::controls
