#pragma once

#include "zylui/ui/UI_SubView.h"

#include <functional>
#include <vector>

namespace gallery {

// A frame that shows how far its content may go
class Panel : public zylui::ui::UI_SubView {
public:
    Panel() { UI_SetClipToSelfEnabled(true); }

    std::function<void(zylui::PointT<float> const& size)> layOut; // what is in it, at each new size
    float leastWidth = 0; // for the slider

private:
    void UI_Draw(zylui::drawbot::Drawbot* drawbot) const override;
    void UI_SizeChanged(zylui::RectT<float> const& bounds) override;
};

// A slider that makes the panels narrower, down to a part of their width
void PlaceWidthSlider(zylui::ui::UI_SubView& page, std::vector<Panel*> panels, float narrowest);

} // namespace gallery
