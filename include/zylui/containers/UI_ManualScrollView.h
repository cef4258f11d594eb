#pragma once

#include "zylui/containers/UI_ScrollView.h"

namespace zylui::controls {

// A scroll view without bars or limits: only the owner moves the content, by OffsetScroll() and as
// far as it likes.
class ZYLUI_API UI_ManualScrollView : public UI_ScrollView {
public:
    explicit UI_ManualScrollView(boost::intrusive_ptr<ui::UI_SubView> content = nullptr);

protected:
    // UI_ScrollView
    void SetTransformMatrixFromScroll(bool trackVelocity) override;

private:
    void DoOffsetScroll(PointT<float> const& delta, std::pair<float, float> const* startX,
        std::pair<float, float> const* startY, bool updateNow, bool trackVelocity) override;

    PointT<float> mScroll;
};

} // namespace zylui::controls
