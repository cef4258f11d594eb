#pragma once

#include "zylui/Mutable.h"
#include "zylui/controls/UI_ControlView.h"

namespace zylui::controls {

class UI_ControlsContainer;

// A control that is filled by a controls container.
class ZYLUI_API UI_ContainerControlView : public UI_ControlView {
public:
    UI_ContainerControlView();

    UI_ControlsContainer* GetControlsContainer()
    {
        return Mutable(std::as_const(*this).GetControlsContainer());
    }
    UI_ControlsContainer const* GetControlsContainer() const;

protected:
    // UI_Node
    void UI_SizeChanged(RectT<float> const& bounds) override;
};

} // namespace zylui::controls
