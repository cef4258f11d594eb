#include "skins/ShadeFace.h"
#include "zylcore/objects/ScAtEnd.h"
#include "zylui/controls/DrawButtonFace.h"
#include "zylui/controls/DrawButtonParameters.h"
#include "zylui/controls/UI_Button.h"
#include "zylui/ui/OS_Dialog.h"

namespace zylui::controls {

using namespace drawbot;

DrawButtonParameters::DrawButtonParameters(UI_Button const* button)
    : DrawParameters(button, button)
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

namespace {

using Params = DrawButtonParameters;

// Colours have one number on ordinary buttons and another on custom controls.
struct ColorPair {
    ui::UI_Color normal, custom = normal;

    ui::UI_Color In(Params const& params) const
    {
        return params.GetIsCustomControl() ? custom : normal;
    }
};

ui::UI_Color GetRingColor(Params const& params)
{
    return params.IsFocused() ? ui::kColorFocusRing
        : params.IsDisabled() ? ui::kColorStrongOutlineDisabled
                              : ui::kColorStrongOutline;
}

ColorPair GetOutlineColor(Params const& params)
{
    bool const down = params.IsDown();
    if (params.GetSelectedAppearance())
        return params.IsDisabled() ? ColorPair{ui::kColorChosenOutlineDisabled}
                                   : ColorPair{ui::kColorChosenOutline, ui::kColorCustomOutline};
    if (params.IsDisabled())
        return {down ? ui::kColorButtonOutlineDisabledDown : ui::kColorButtonOutlineDisabled};
    if (params.IsRollover())
        return {down ? ui::kColorButtonOutlineRolloverDown : ui::kColorButtonOutlineRollover,
            ui::kColorCustomOutline};
    return down ? ColorPair{ui::kColorButtonOutlineDown, ui::kColorCustomOutline}
                : ColorPair{ui::kColorButtonOutline, ui::kColorCustomButtonOutline};
}

struct FaceGradient {
    ColorPair first; // of two
    bool upwards;
    float middle;
};

FaceGradient const& GetFaceGradient(Params const& params)
{
    static constexpr FaceGradient kSelected[] = {
        {{ui::kColorChosenFaceDisabled}, true, 0.6293f},
        {{ui::kColorChosenFaceRollover, ui::kColorCustomChosenFaceRollover}, true, 0.6293f},
        {{ui::kColorChosenFaceDown, ui::kColorCustomChosenFaceDown}, true, 0.6293f},
        {{ui::kColorChosenFace, ui::kColorCustomChosenFace}, true, 0.6293f},
    };
    static constexpr FaceGradient kNormal[] = {
        {{ui::kColorButtonFaceDisabledDown}, false, 0.6293f},
        {{ui::kColorButtonFaceDisabled}, false, 0.7582f},
        {{ui::kColorButtonFaceRolloverDown, ui::kColorCustomFaceRolloverDown}, false, 0.6293f},
        {{ui::kColorButtonFaceRollover, ui::kColorCustomFaceRollover}, true, 0.4011f},
        {{ui::kColorButtonFaceDown, ui::kColorCustomFaceDown}, false, 0.7582f},
        {{ui::kColorButtonFace, ui::kColorCustomFace}, true, 0.4011f},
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
    ui::UI_Color const first = face.first.In(params);
    ShadeFace(drawbot, rect, path, params.GetColor(first), params.GetColor(first + 1), face.middle,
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

    utils::FourEdgeTupleT<bool> const corners{!params.GetSemiRounded(), true, true, true};
    // Also people at a button without a frame see where the keys go.
    if (params.IsFocused() || (params.GetDrawContainer() && params.GetDefaultAppearance())) {
        utils::DrawOutline(drawbot, rect, params.GetColor(GetRingColor(params)), 0, corners, 2);
        if (!keepsDistance) {
            outline.InsetUniform(unit);
            face.InsetUniform(unit);
        }
    }
    if (params.GetDrawContainer()) {
        if (params.GetDrawOutline()) {
            utils::DrawOutline(drawbot, outline,
                params.GetColor(GetOutlineColor(params).In(params)), 0, corners, 1);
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

void UI_Button::ShowFocusInDialog_(DrawButtonParameters& params) const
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

void UI_Button::DrawWithFace_(
    DrawButtonParameters const& params, DrawButtonFace const& face, Drawbot* drawbot)
{
    // The record may outlive the face.
    zylcore::utility::ScAtEnd const takeBack([&] { params.SetDrawButtonFace(nullptr); });
    params.SetDrawButtonFace(&face);
    Draw(params, drawbot);
}

} // namespace zylui::controls
