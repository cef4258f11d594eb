#pragma once

#include "zylui/controls/UI_ControlView.h"

namespace zylui::controls {

class DrawOutlineBoxParameters;

// An etched frame around a group of controls. A header, such as a title or a check box, may stand
// on the frame, which leaves it out. It is a sibling of the box or a child.
class ZYLUI_API UI_OutlineBox : public UI_ControlView {
public:
    UI_OutlineBox()
    {
        UI_SetNodeID("UI_OutlineBox");
        SetAccessibleRole(accessibility::kRoleGrouping);
    }

    // Makes room for the header where it is now; call it again when the header or the box has
    // moved. False when the header is neither sibling nor child, or does not touch the box.
    bool SetClipRectForHeaderView(boost::intrusive_ptr<ui::UI_SubView> header);
    // Gives the header the mouse where the box covers it.
    void SetHeaderViewForMouseEvents(boost::intrusive_ptr<ui::UI_SubView> header);

    // The room itself, in coordinates of the box or of its parent
    RectT<float> const& GetLocalClipRect() const { return mClipRect; }
    void SetLocalClipRect(RectT<float> rect) { SetLook_(rect, mClipRect); }
    RectT<float> GetClipRect() const;
    void SetClipRect(RectT<float> rect);

    float GetCornerRadius() const { return mCornerRadius; }
    void SetCornerRadius(float radius) { SetLook_(radius, mCornerRadius); }

    // How far the frame lies within the box; shows at the next paint
    void SetInset(float const& left, float const& top, float const& right, float const& bottom);
    void SetInset(float const& horizontal, float const& vertical);
    void SetInset(float const& all) { SetInset(all, all); }

    static void Draw(DrawOutlineBoxParameters const& params, drawbot::Drawbot* drawbot);

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
    bool UI_HitTest(PointT<float> const& point) const override;
    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;

    // AccessibleObject
    bool Acc_ProvidesNameForSelf() const override { return true; }
    bool Acc_GetName(UTF16String& name) const override;

private:
    friend class DrawOutlineBoxParameters;

    float mCornerRadius = 0;
    RectT<float> mClipRect;
    float mLeftInset = 0;
    float mTopInset = 0;
    float mRightInset = 0;
    float mBottomInset = 0;
    boost::intrusive_ptr<ui::UI_SubView> mHeaderForMouse;
};

} // namespace zylui::controls
