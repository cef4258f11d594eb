#pragma once

#include "zylui/controls/DrawButtonParameters.h"
#include "zylui/controls/DrawTextControlBaseParameters.h"
#include "zylui/drawbot/ColorRGBA.h"

namespace zylui::drawbot {
class ImageInterface;
}

namespace zylui::controls {

class UI_Popup;

class ZYLUI_API DrawPopupParameters : public DrawButtonParameters,
                                      public DrawTextControlBaseParameters {
public:
    DrawPopupParameters() = default;
    explicit DrawPopupParameters(UI_Popup const* popup); // without the text
    DrawPopupParameters(UI_Popup const* popup, drawbot::ImageInterface const* image);

    // DrawButtonParameters, DrawTextControlBaseParameters
    void SetDefaults() override;

    bool GetDrawDivider() const { return mFace.drawDivider; } // before the arrow
    void SetDrawDivider(bool draw) { mFace.drawDivider = draw; }
    drawbot::ImageInterface const* GetImage() const { return mFace.image; } // borrowed
    void SetImage(drawbot::ImageInterface const* image) { mFace.image = image; }
    UTF16String const& GetString() const { return mString; }
    void SetString(UTF16String const& text) { mString = text; }
    bool GetEditable() const { return mFace.editable; } // shows its text in a field
    void SetEditable(bool editable) { mFace.editable = editable; }
    Long32 GetIconColumnWidth() const { return mFace.iconColumnWidth; }
    void SetIconColumnWidth(Long32 width) { mFace.iconColumnWidth = width; }
    float GetArrowWidth() const { return mFace.arrowWidth; } // 0: no arrow
    void SetArrowWidth(float width) { mFace.arrowWidth = width; }
    bool GetArrowDirection() const { return mFace.arrowPointsRight; }
    void SetArrowDirection(bool right) { mFace.arrowPointsRight = right; }

    // A swatch takes the place of the image.
    bool GetItemHasColor() const { return mFace.itemHasColor; }
    void SetItemHasColor(bool hasColor) { mFace.itemHasColor = hasColor; }
    drawbot::ColorRGBA const& GetItemColor() const { return mItemColor; }
    void SetItemColor(drawbot::ColorRGBA const& color) { mItemColor = color; }
    PointT<float> const& GetItemColorSwatchSize() const { return mFace.swatchSize; }
    void SetItemColorSwatchSize(PointT<float> const& size) { mFace.swatchSize = size; }

    bool GetTightMargins() const { return mFace.tightMargins; }
    void SetTightMargins(bool tight) { mFace.tightMargins = tight; }

private:
    struct Face_ {
        bool drawDivider = true;
        drawbot::ImageInterface const* image = nullptr;
        bool editable = true;
        Long32 iconColumnWidth = 0;
        float arrowWidth = 0;
        bool arrowPointsRight = false;
        bool itemHasColor = false;
        PointT<float> swatchSize{12, 12};
        bool tightMargins = false;
    };

    Face_ mFace;
    UTF16String mString;
    drawbot::ColorRGBA mItemColor{0, 0, 0, 1};
};

} // namespace zylui::controls
