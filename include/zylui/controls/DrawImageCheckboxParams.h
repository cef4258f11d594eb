#pragma once

#include "zylui/controls/DrawCheckBoxParams.h"

namespace zylui::drawbot {
class ImageInterface;
}

namespace zylui::controls {

class UI_ImageCheckbox;

// The pictures are borrowed.
class ZYLUI_API DrawImageCheckboxParams : public DrawCheckBoxParams {
public:
    DrawImageCheckboxParams() = default;
    explicit DrawImageCheckboxParams(UI_ImageCheckbox const* checkbox);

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
