#include "zylui/containers/UI_ManualScrollView.h"

namespace zylui::controls {

UI_ManualScrollView::UI_ManualScrollView(boost::intrusive_ptr<ui::UI_SubView> content)
    : UI_ScrollView(Flags<ULong32>(kScrollViewPassive), content)
{
    UI_SetNodeID("UI_ManualScrollView");
}

void UI_ManualScrollView::SetTransformMatrixFromScroll(bool)
{
    auto const keepAlive = zylcore::utility::HoldIfCounted(this);
    SetTransform_(-mScroll);
    UpdateAnimation();
}

void UI_ManualScrollView::DoOffsetScroll(PointT<float> const& delta, std::pair<float, float> const*,
    std::pair<float, float> const*, bool updateNow, bool)
{
    auto const keepAlive = zylcore::utility::HoldIfCounted(this);
    mScroll -= delta;
    SetTransform_(-mScroll);
    if (updateNow)
        UI_UpdateNow(Flags<ULong32>(kUpdateWindowNow));
}

} // namespace zylui::controls
