#pragma once

#include "zylui/containers/UI_ControlsContainer.h"

namespace zylui::controls {

// A control that is filled by a controls container.
class ZYLUI_API UI_ContainerControlView : public UI_ControlView {
public:
    UI_ContainerControlView();

    UI_ControlsContainer* GetControlsContainer() { return mContainer.get(); }
    UI_ControlsContainer const* GetControlsContainer() const { return mContainer.get(); }

protected:
    // UI_Node
    void UI_SizeChanged(RectT<float> const& bounds) override;

private:
    boost::intrusive_ptr<UI_ControlsContainer> mContainer;
};

} // namespace zylui::controls
