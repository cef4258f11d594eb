#pragma once

#include "zylui/drawbot/DrawbotTypes.h"
#include "zylui/drawbot/PathInterface.h"
#include "zylui/platform/platform.h"

namespace zylui::drawbot {

class ZYLUI_API OSPathInterface : public PathInterface {
public:
    OSPathInterface();

    // True while only the whole-number operations were used.
    bool IsIntegral() const { return mIntegral; }
    Gdiplus::GraphicsPath const* GetPath(FillType type) const;

    // PathInterface
    void MoveTo(PointT<Long32> const& point) override;
    void MoveTo(PointT<float> const& point) override;
    void LineTo(PointT<Long32> const& point) override;
    void LineTo(PointT<float> const& point) override;
    void BezierTo(PointT<Long32> const& control1, PointT<Long32> const& control2,
        PointT<Long32> const& end) override;
    void BezierTo(PointT<float> const& control1, PointT<float> const& control2,
        PointT<float> const& end) override;
    void AddRect(RectT<Long32> const& rect) override;
    void AddRect(RectT<float> const& rect) override;
    void AddArc(
        PointT<float> const& center, float radius, float startAngle, float sweepAngle) override;
    void ClosePath() override;

private:
    // For whole numbers, which take nothing from a path that has no others
    template <class Add> void KeepIntegral_(Add const& add);

    bool mIntegral = true;
    bool mJustMoved = false;
    PointT<float> mFigureStart;
    PointT<float> mCurrentPoint;
    mutable Gdiplus::GraphicsPath mPath; // drawing sets its fill mode
};

} // namespace zylui::drawbot
