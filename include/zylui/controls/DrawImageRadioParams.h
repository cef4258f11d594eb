#pragma once

#include "zylui/controls/DrawRadioButtonParams.h"

namespace zylui::drawbot {
class ImageInterface;
}

namespace zylui::controls {

class UI_ImageRadioButton;

// The pictures are borrowed.
class ZYLUI_API DrawImageRadioParams : public DrawRadioButtonParams {
public:
    DrawImageRadioParams() = default;
    explicit DrawImageRadioParams(UI_ImageRadioButton const* button);

    // DrawButtonParameters
    void SetDefaults() override;

    drawbot::ImageInterface const* GetWellImage() const { return mWellImage; }
    void SetWellImage(drawbot::ImageInterface const* image) { mWellImage = image; }
    drawbot::ImageInterface const* GetCheckImage() const { return mCheckImage; }
    void SetCheckImage(drawbot::ImageInterface const* image) { mCheckImage = image; }

private:
    drawbot::ImageInterface const* mWellImage = nullptr;
    drawbot::ImageInterface const* mCheckImage = nullptr;
};

} // namespace zylui::controls
