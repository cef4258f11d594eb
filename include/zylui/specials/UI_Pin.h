/*
 * Keeps the index, selected flag and rectangle of one pin as plain state that its holder sets,
 * while the colours come in anew with each DrawPin() call.
 */
#pragma once

#include "zylcore/objects/RefCountedObject.h"
#include "zylui/Export.h"
#include "zylui/Types.h"
#include "zylui/drawbot/ColorRGBA.h"

namespace zylui::drawbot {
class Drawbot;
}

namespace zylui::controls {

// One of the small squares that a UI_PinSelector offers, at its place in the selector
class ZYLUI_API UI_Pin : public zylcore::utility::RefCountedObject {
public:
    struct DrawPinParameters {
        drawbot::ColorRGBA mFillColor{0, 1};
        drawbot::ColorRGBA mSelectedFillColor{0, 1};
        drawbot::ColorRGBA mFrameColor{0, 1};
    };

    explicit UI_Pin(Long32 index = 0)
        : mIndex(index)
    {
    }

    Long32 GetIndex() const { return mIndex; } // row by row
    bool IsPinSelected() const { return mSelected; }
    // Changes this flag alone: the pin that was selected before stays so until the caller clears
    // it, and nothing here asks for a repaint.
    void SetPinSelected(bool selected) { mSelected = selected; }
    RectT<float> const& GetLocalRectF() const { return mRect; }
    void SetLocalRectF(RectT<float> const& rect) { mRect = rect; }

    void DrawPin(DrawPinParameters const& params, drawbot::Drawbot* drawbot) const;

private:
    // Has no setter, so pins made without an argument all answer 0.
    Long32 mIndex;
    bool mSelected = false;
    RectT<float> mRect;
};

} // namespace zylui::controls
