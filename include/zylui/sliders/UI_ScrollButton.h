#pragma once

#include "zylui/controls/DrawButtonFace.h"
#include "zylui/controls/UI_Button.h"

namespace zylui::controls {

// An arrow at the end of a scroll bar, up or left for the first one. Idle, it shows its arrow
// alone.
class ZYLUI_API UI_ScrollButton : public UI_Button {
public:
    UI_ScrollButton(bool isUpOrLeft, bool isVertical, bool arrowsTogether);

    static void Draw(Flags<ULong32> state, bool defaultAppearance, float strokeSize,
        float cornerRadius, RectT<float> const& rect, PointT<float> const& contentOffset,
        bool isUpOrLeft, bool isVertical, DrawButtonFace const& face,
        ColorChangeMap const* colorChangeMap, drawbot::Drawbot* drawbot,
        boost::intrusive_ptr<ui::Theme> theme, bool arrowsTogether);

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;

protected:
    // UI_Node
    void UI_MouseOverChanged() override;

private:
    bool mIsUpOrLeft;
    bool mIsVertical;
};

class ZYLUI_API DrawScrollButton : public DrawButtonFace {
public:
    DrawScrollButton(bool isUpOrLeft, bool isVertical)
        : mIsUpOrLeft(isUpOrLeft)
        , mIsVertical(isVertical)
    {
    }

    void Draw(Flags<ULong32> state, RectT<float> const& rect, PointT<float> const& offset,
        drawbot::Drawbot* drawbot, boost::intrusive_ptr<ui::Theme> theme,
        ColorChangeMap const* colorChangeMap) const override;

private:
    bool mIsUpOrLeft;
    bool mIsVertical;
};

} // namespace zylui::controls
