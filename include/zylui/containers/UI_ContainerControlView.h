#pragma once

#include "zylui/containers/UI_ControlsContainer.h"

namespace zylui::controls {

// A control that is filled by a controls container.
class ZYLUI_API UI_ContainerControlView : public UI_ControlView {
public:
    UI_ContainerControlView();

    UI_ControlsContainer* GetControlsContainer()
    {
        return ChildGetAs<UI_ControlsContainer>(0, /*plain=*/false);
    }
    UI_ControlsContainer const* GetControlsContainer() const
    {
        return ChildGetAs<UI_ControlsContainer>(0, /*plain=*/false);
    }

protected:
    // UI_Node
    void UI_SizeChanged(RectT<float> const& bounds) override;
};

} // namespace zylui::controls
