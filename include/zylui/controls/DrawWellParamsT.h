#pragma once

namespace zylui::drawbot {
class ImageInterface;
}

namespace zylui::controls {

// The record of a check box or radio button, and the pictures that its image version shows. They
// are borrowed.
template <class Record> class DrawWellParamsT : public Record {
public:
    using Record::Record;

    // DrawButtonParameters
    void SetDefaults() override
    {
        mWellImage = nullptr;
        mCheckImage = nullptr;
    }

    drawbot::ImageInterface const* GetWellImage() const { return mWellImage; }
    void SetWellImage(drawbot::ImageInterface const* image) { mWellImage = image; }
    drawbot::ImageInterface const* GetCheckImage() const { return mCheckImage; }
    void SetCheckImage(drawbot::ImageInterface const* image) { mCheckImage = image; }

private:
    drawbot::ImageInterface const* mWellImage = nullptr;
    drawbot::ImageInterface const* mCheckImage = nullptr;
};

} // namespace zylui::controls
