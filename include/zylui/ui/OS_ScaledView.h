#pragma once

#include "zylui/ui/OS_Window.h"

namespace zylui::ui {

// A window whose sub-views are scaled with the whole interface, also when its scale changes. Its
// own rects are in pixels, theirs in node units. A sub-view that is to fill it gets these bounds:
//
//     RectT<float> bounds = container->UI_GetLocalRectF(false);
//     container->UI_GetInverseScaleMatrix().Transform(bounds);
class ZYLUI_API OS_ScaledView : public OS_Window {
public:
    bool GetIgnoreScale() const { return mIgnoreScale; }
    void SetIgnoreScale(bool ignore) { mIgnoreScale = ignore; }

    // UI_Container
    void ChildAdded(boost::intrusive_ptr<UI_Node> child) override;
    void ChildRemoved(boost::intrusive_ptr<UI_Node> child) override;

    // Between node units and window pixels
    virtual ScaleMatrixT<float> UI_GetScaleMatrix() const;
    virtual ScaleMatrixT<float> UI_GetInverseScaleMatrix() const;

protected:
    // UI_Node
    void UI_NodeChanged(NodeChange change) override;

private:
    void ScaleView_(UI_Node& child) const;

    bool mIgnoreScale = false;
    PointT<float> mGivenScale{1, 1}; // that the views in it have from here
};

} // namespace zylui::ui
