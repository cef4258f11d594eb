#pragma once

#include "zylui/ui/UI_SubView.h"

#include <utility>

namespace gallery {

using zylui::RectT;

// One page for each family of controls
void FillButtonPage(zylui::ui::UI_SubView& page);

constexpr struct {
    wchar_t const* name;
    void (*fill)(zylui::ui::UI_SubView& page);
} kPages[] = {
    {L"Buttons", FillButtonPage},
};

// A shown control in the parent. The parent keeps it.
template <class Control, class... Arguments>
Control& Place(zylui::ui::UI_Container& parent, RectT<float> const& frame, Arguments&&... arguments)
{
    boost::intrusive_ptr<Control> const control(new Control(std::forward<Arguments>(arguments)...));
    control->UI_SetLocalRectF(frame);
    control->UI_Show(true);
    parent.ChildPushBack(control);
    return *control;
}

} // namespace gallery
