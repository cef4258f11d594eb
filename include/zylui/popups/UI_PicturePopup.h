#pragma once

#include "zylui/controls/DrawButtonFace.h"
#include "zylui/popups/UI_Popup.h"

namespace zylui::controls {

class DrawPicturePoppupParameters;

// A popup that shows a picture in place of a text. It asks its owner for the picture whenever it
// is drawn.
class ZYLUI_API UI_PicturePopup : public UI_Popup {
public:
    UI_PicturePopup();

    void SetImageSupplyFunction(ui::ConstMessageCallback const& function) // UI_PictureSupplyMessage
    {
        SetLook_(function, mImageSupply);
    }
    drawbot::ImageInterface const* GetImage() const; // null without one
    RectT<Long32> GetImageRect() const;

    PointT<float> const& GetScale() const { return mScale; }
    void SetScale(PointT<float> const& scale) { SetLook_(scale, mScale); }

    // The arrow comes and goes with the divider. One without the other is set afterwards.
    bool ShouldDrawPopupArrow() const { return mDrawArrow; }
    void SetDrawPopupArrow(bool draw) { SetLook_(draw, mDrawArrow); }

    // For popups that lie on something light in every theme
    bool GetAlwaysLightTheme() const { return mAlwaysLightTheme; }
    void SetAlwaysLightTheme(bool always) { SetLook_(always, mAlwaysLightTheme); }

    static void Draw(DrawPicturePoppupParameters const& params, drawbot::Drawbot* drawbot);

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
    PointT<float> UI_GetRecommendedSize(drawbot::Drawbot*) const override { return {0, 0}; } // none
    void measure(orrivan::extents_t& extents) override { UI_Button::measure(extents); }

    // UI_Popup
    void SetDrawDivider(bool draw) override;

    // A picture is never edited.
    virtual bool IsEditable() const { return false; }
    virtual bool IsEditingInPlace() const { return false; }
    virtual bool HasTextControl() const { return false; }

private:
    bool mDrawArrow = false;
    PointT<float> mScale{1, 1};
    ui::ConstMessageCallback mImageSupply;
    bool mAlwaysLightTheme = false;
};

// What a picture popup shows on its face. For one paint: the image is borrowed.
class ZYLUI_API DrawPicturePopup : public DrawButtonFace {
public:
    DrawPicturePopup(bool valueUnknown, bool drawDivider, bool drawArrow, bool alwaysLightTheme,
        PointT<float> const& scale, drawbot::ImageInterface const* image, float arrowWidth);

    // DrawButtonFace
    void Draw(Flags<ULong32> state, RectT<float> const& rect, PointT<float> const& offset,
        drawbot::Drawbot* drawbot, boost::intrusive_ptr<ui::Theme> theme,
        ColorChangeMap const* colorChangeMap) const override;

private:
    void DrawArrow_(RectT<float> rect, Flags<ULong32> state, drawbot::Drawbot* drawbot,
        ui::Theme const& theme) const;

    bool mDrawDivider;
    bool mDrawArrow;
    bool mAlwaysLightTheme;
    PointT<float> mScale;
    drawbot::ImageInterface const* mImage;
    float mArrowWidth;
};

} // namespace zylui::controls
