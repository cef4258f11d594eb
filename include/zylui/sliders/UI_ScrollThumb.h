#pragma once

#include "zylui/controls/DrawButtonFace.h"
#include "zylui/controls/UI_Button.h"

namespace zylui::controls {

// The part of a scroll bar that is dragged. It leaves that to the bar and shows the state.
class ZYLUI_API UI_ScrollThumb : public UI_Button {
public:
    UI_ScrollThumb(bool isVertical, bool arrowsTogether);

    static void Draw(Flags<ULong32> state, bool defaultAppearance, float strokeSize,
        float cornerRadius, RectT<float> const& rect, PointT<float> const& contentOffset,
        bool isVertical, DrawButtonFace const& face, ColorChangeMap const* colorChangeMap,
        drawbot::Drawbot* drawbot, boost::intrusive_ptr<ui::Theme> theme, bool arrowsTogether);

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;

    // UI_SubView
    RectT<Long32> GetPaintedRect_() const override; // with the shadow

private:
    bool mIsVertical;
};

// Scroll thumbs have a plain face.
class ZYLUI_API DrawScrollThumbButton : public DrawButtonFace {
public:
    void Draw(Flags<ULong32>, RectT<float> const&, PointT<float> const&, drawbot::Drawbot*,
        boost::intrusive_ptr<ui::Theme>, ColorChangeMap const*) const override
    {
    }
};

} // namespace zylui::controls
