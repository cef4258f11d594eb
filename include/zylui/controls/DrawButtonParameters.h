#pragma once

#include "zylui/controls/DrawParameters.h"

namespace zylui::controls {

class DrawButtonFace;
class UI_Button;

// A button as UI_Button::Draw paints it: the ring of the focus, a container, which is an outline
// and a face with a gradient, and what the face drawer puts on it.
class ZYLUI_API DrawButtonParameters : public DrawParameters {
public:
    DrawButtonParameters() = default;
    explicit DrawButtonParameters(UI_Button const* button);

    // Of what the class itself adds, as in all its subclasses
    virtual void SetDefaults() { mLook = {}; }

    bool GetDrawContainer() const { return mLook.drawContainer; } // false: no more than the ring
    void SetDrawContainer(bool draw) { mLook.drawContainer = draw; }
    bool GetDrawOutline() const { return mLook.drawOutline; }
    void SetDrawOutline(bool draw) { mLook.drawOutline = draw; }
    bool GetDefaultAppearance() const { return mLook.defaultAppearance; }
    void SetDefaultAppearance(bool isDefault) { mLook.defaultAppearance = isDefault; }
    bool GetRotatedGradient() const { return mLook.rotatedGradient; } // for painters of hosts
    void SetRotatedGradient(bool rotated) { mLook.rotatedGradient = rotated; }
    bool GetSemiRounded() const { return mLook.semiRounded; } // on the right side only
    void SetSemiRounded(bool semiRounded) { mLook.semiRounded = semiRounded; }
    bool GetSelectedAppearance() const { return mLook.selectedAppearance; }
    void SetSelectedAppearance(bool selected) { mLook.selectedAppearance = selected; }
    float GetStrokeSize() const { return mLook.strokeSize; }
    void SetStrokeSize(float size) { mLook.strokeSize = size; }
    float GetCornerRadius() const { return mLook.cornerRadius; }
    void SetCornerRadius(float radius) { mLook.cornerRadius = radius; }
    PointT<float> const& GetOffset() const { return mLook.offset; } // of what is on the face
    void SetOffset(PointT<float> const& offset) { mLook.offset = offset; }

    // The drawer is borrowed. Painters set their own for the time of a paint.
    DrawButtonFace const* GetDrawButtonFace() const { return mLook.face; }
    void SetDrawButtonFace(DrawButtonFace const* face) const { mLook.face = face; }

    // Buttons have no bevels any more; what hosts set is only kept.
    bool ShouldDrawInnerBevelOutline() const { return false; }
    void SetDrawInnerBevelOutline(bool draw) { mLook.drawInnerBevelOutline = draw; }
    bool ShouldDrawOuterBevelOutline() const { return false; }
    void SetDrawOuterBevelOutline(bool draw) { mLook.drawOuterBevelOutline = draw; }

    bool ShouldDrawInnerGradient() const { return mLook.drawInnerGradient; }
    void SetDrawInnerGradient(bool draw) { mLook.drawInnerGradient = draw; }

    // Whether the face keeps its place when the rings around it are not drawn
    bool ShouldInsetUndrawnSpace() const { return mLook.insetUndrawnSpace; }
    void SetInsetUndrawnSpace(bool inset) { mLook.insetUndrawnSpace = inset; }

    bool GetIsCustomControl() const { return mLook.isCustomControl; } // has colours of its own
    void SetIsCustomControl(bool isCustom) { mLook.isCustomControl = isCustom; }

private:
    struct {
        bool drawContainer = true;
        bool drawOutline = true;
        bool defaultAppearance = false;
        bool rotatedGradient = false;
        bool semiRounded = false;
        bool selectedAppearance = false;
        float strokeSize = 1;
        float cornerRadius = 0;
        PointT<float> offset;
        mutable DrawButtonFace const* face = nullptr;
        bool drawInnerBevelOutline = true;
        bool drawOuterBevelOutline = true;
        bool drawInnerGradient = true;
        bool insetUndrawnSpace = true;
        bool isCustomControl = false;
    } mLook;
};

} // namespace zylui::controls
