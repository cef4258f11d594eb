#pragma once

#include "zylui/ui/UI_SubView.h"

namespace zylui::controls {

// A strip of nodes side by side, all as thick as the strip. It grows with each of them. One that is
// taken out leaves a gap, so a strip with fewer nodes is made anew.
class ZYLUI_API UI_PlacardView : public ui::UI_SubView {
public:
    enum PlacardOrientation : int {
        kPlacardHorizontal = 0,
        kPlacardVertical = 1,
    };

    static constexpr auto kNoBackground = static_cast<ui::UI_Color>(-1);

    // The gap stands before, between and after the children.
    UI_PlacardView(
        PlacardOrientation orientation, float gap, ui::UI_Color backgroundColor, float thickness);

    void AddChildToPlacard(boost::intrusive_ptr<ui::UI_Node> child, float length);
    void AddGapToPlacard(float gap);

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;

private:
    float mThickness;
    float mGap;
    ui::UI_Color mBackgroundColor;
    PlacardOrientation mOrientation;
};

} // namespace zylui::controls
