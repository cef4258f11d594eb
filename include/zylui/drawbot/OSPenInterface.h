/*
 * Wraps one GDI+ pen, which holds all the state: getters ask it directly, so there is no second
 * copy to keep in step. The inline setters pass the GDI+ status to CheckDrawingStatus.
 */
#pragma once

#include "zylui/drawbot/GdiplusConversions.h"
#include "zylui/drawbot/PenInterface.h"

namespace zylui::drawbot {

class ZYLUI_API OSPenInterface : public PenInterface {
public:
    OSPenInterface(ColorRGBA const& color, float width);

    // Valid only as long as this object.
    Gdiplus::Pen const* GetPen() const { return &mPen; }

    // PenInterface
    void SetWidth(float width) override { CheckDrawingStatus(mPen.SetWidth(width)); }
    float GetWidth() const override { return mPen.GetWidth(); }
    void SetMiterLimit(float limit) override { CheckDrawingStatus(mPen.SetMiterLimit(limit)); }
    float GetMiterLimit() const override { return mPen.GetMiterLimit(); }
    void SetLineJoin(LineJoinType join) override;
    LineJoinType GetLineJoin() const override;
    void SetLineCap(LineCapType cap) override;
    LineCapType GetLineCap() const override;
    void SetDashArray(float const* dashes, int count) override;
    void GetDashArray(int count, float* dashes) const override;
    // Ask this first to size the array that GetDashArray fills.
    int GetDashCount() const override { return mPen.GetDashPatternCount(); }

private:
    Gdiplus::Pen mPen;
};

} // namespace zylui::drawbot
