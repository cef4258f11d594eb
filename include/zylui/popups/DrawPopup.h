#pragma once

#include "zylui/controls/DrawButtonFace.h"
#include "zylui/drawbot/ColorRGBA.h"
#include "zylui/drawbot/DrawbotTypes.h"

namespace zylui::drawbot {
class ImageInterface;
}

namespace zylui::controls {

// What a popup shows on its face: the icon or colour and the text of the item, a divider and the
// arrow. For one paint: the text and the image are borrowed.
class ZYLUI_API DrawPopup : public DrawButtonFace {
public:
    DrawPopup(bool valueUnknown, bool editable, bool drawContainer, bool drawDivider,
        wchar_t const* text, drawbot::ImageInterface const* image, Long32 iconColumnWidth,
        float fontSize, drawbot::TextAlignment textAlignment,
        drawbot::TextTruncation textTruncation, bool arrowPointsRight, bool itemHasColor,
        bool isCustomControl, drawbot::ColorRGBA const& itemColor, PointT<float> const& swatchSize,
        bool tightMargins, float arrowWidth);

    // DrawButtonFace
    void Draw(Flags<ULong32> state, RectT<float> const& rect, PointT<float> const& offset,
        drawbot::Drawbot* drawbot, boost::intrusive_ptr<ui::Theme> theme,
        ColorChangeMap const* colorChangeMap) const override;

    // In the middle of the rect. Custom controls have colours of their own.
    static void DrawPopupArrow(RectT<float> const& rect, Flags<ULong32> state,
        drawbot::Drawbot* drawbot, boost::intrusive_ptr<ui::Theme> const& theme,
        ColorChangeMap const* colorChangeMap, bool pointsRight, bool isCustomControl);

private:
    struct Painter_;

    bool mValueUnknown;
    bool mEditable;
    bool mDrawContainer;
    bool mDrawDivider;
    wchar_t const* mText;
    drawbot::ImageInterface const* mImage;
    float mIconColumnWidth;
    float mFontSize;
    drawbot::TextAlignment mTextAlignment;
    drawbot::TextTruncation mTextTruncation;
    bool mArrowPointsRight;
    bool mItemHasColor;
    bool mIsCustomControl;
    drawbot::ColorRGBA mItemColor;
    PointT<float> mSwatchSize;
    bool mTightMargins;
    float mArrowWidth;
};

} // namespace zylui::controls
