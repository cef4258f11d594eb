#pragma once

#include "zylui/ui/UI_SubView.h"

namespace zylui::ui {

// Fits its children to their content when it is told to: those that want more room grow, those that
// follow are pushed on, and the view grows with them. Nothing ever shrinks. Take it for panels that
// are laid out by hand and translated. The settings are a sub-view's layout flags, so that any
// sub-view can take part.
class ZYLUI_API UI_LayoutView : public UI_SubView {
public:
    enum SubViewLayoutFlag : unsigned char {
        kAutoLayout = 1,
        kAutoLayoutHorizontal = 2, // children stand side by side, else below each other
        kAutoLayoutMaintainMargins = 4, // else the view ends with its children
        kAutoLayoutScaleChildren = 8, // all are as thick as the thickest
    };

    UI_LayoutView();

    // 0 is horizontal, all else is vertical and reads as 1.
    ULong32 GetLayoutMode() const { return HasFlag_(kAutoLayoutHorizontal) ? 0 : 1; }
    void SetLayoutMode(ULong32 mode) { SetFlag_(kAutoLayoutHorizontal, mode == 0); }
    bool GetScaleChildren() const { return HasFlag_(kAutoLayoutScaleChildren); }
    void SetScaleChildren(bool scale) { SetFlag_(kAutoLayoutScaleChildren, scale); }
    bool GetLayoutEnabled() const { return HasFlag_(kAutoLayout); }
    void SetLayoutEnabled(bool enabled) { SetFlag_(kAutoLayout, enabled); }
    bool GetMaintainMargins() const { return HasFlag_(kAutoLayoutMaintainMargins); }
    void SetMaintainMargins(bool maintain) { SetFlag_(kAutoLayoutMaintainMargins, maintain); }

    virtual void AutoLayout(drawbot::Drawbot* drawbot); // which the children measure with

private:
    bool HasFlag_(SubViewLayoutFlag flag) const { return UI_GetSubViewLayoutFlags().IsSet(flag); }
    void SetFlag_(SubViewLayoutFlag flag, bool on);
};

// The same for any view, if its layout flags say so.
ZYLUI_API void AutoLayoutSubView(boost::intrusive_ptr<UI_SubView> view, drawbot::Drawbot* drawbot);

} // namespace zylui::ui
