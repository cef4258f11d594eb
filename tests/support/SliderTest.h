#pragma once

#include "support/ControlTest.h"
#include "zylui/sliders/UI_SliderT.h"

#include <sstream>

namespace zylui::controls {

class SliderTest : public ControlTest {
protected:
    // Writes each message of the slider with its value, such as "continue 10-30".
    template <class T> void Listen(UI_SliderT<T>& slider)
    {
        auto const write = [this, &slider](std::string const& what) {
            std::ostringstream text;
            auto const [first, second] = slider.GetValueRange();
            text << what << ' ' << first << '-' << second;
            heard.push_back(text.str());
        };
        slider.NotifyWhenChanged(Callback([=] { write("changed"); }));
        slider.NotifyWhenChangedInteractively(
            Callback([=](UI_InteractiveControlChangedMessage* message) {
                char const* const names[] = {"begin", "continue", "finish", "cancel"};
                write(names[message->GetChangeMessage()]);
            }));
    }

    // Presses the left button and moves on with it held.
    void HoldAt(ui::UI_Node const& control, PointT<float> const& point)
    {
        MoveTo(control, point);
        desk.Hold(VK_LBUTTON);
    }
};

} // namespace zylui::controls
