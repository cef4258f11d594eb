#pragma once

#include "zylui/archives/NodeAdapterT.h"
#include "zylui/numbers/UI_HotTextNumber.h"
#include "zylui/numbers/UI_Knob.h"
#include "zylui/numbers/UI_NumberEdit.h"
#include "zylui/numbers/UI_SliderHotTextNumber.h"
#include "zylui/sliders/UI_ScrollBar.h"
#include "zylui/sliders/UI_Slider.h"

namespace zylui::ui {

using UI_NumberEditAdapter = NodeAdapterT<controls::UI_NumberEdit>;
ZYLUI_API UI_NumberEditAdapter const* GetUI_NumberEditAdapter();

using UI_HotTextNumberAdapter = NodeAdapterT<controls::UI_HotTextNumber>;
ZYLUI_API UI_HotTextNumberAdapter const* GetUI_HotTextNumberAdapter();

using UI_AnglePickerAdapter = NodeAdapterT<controls::UI_AnglePicker>;
ZYLUI_API UI_AnglePickerAdapter const* GetUI_AnglePickerAdapter();

using UI_KnobAdapter = NodeAdapterT<controls::UI_Knob>;
ZYLUI_API UI_KnobAdapter const* GetUI_KnobAdapter();

// Sliders and scroll bars have this section, but nothing in it.
class ZYLUI_API UI_SliderTAdapter : public UI_NodeAdapterBase {
public:
    UI_SliderTAdapter(UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren)
        : UI_NodeAdapterBase(
            L"zylui::controls::UI_SliderT", baseAdapter, canCreate, canHaveChildren)
    {
    }
};
ZYLUI_API UI_SliderTAdapter const* GetUI_SliderTAdapter();

class ZYLUI_API UI_ScrollBarAdapter : public NodeAdapterT<controls::UI_ScrollBar> {
public:
    UI_ScrollBarAdapter(UTF16String const& name, UI_NodeAdapterBase const* baseAdapter,
        bool canCreate, bool canHaveChildren, PointT<float> const& defaultSize = {80, 19},
        controls::ScrollBarFlag direction = controls::kScrollBarHorizontal);
};
ZYLUI_API UI_ScrollBarAdapter const* GetUI_ScrollBarAdapter();

// Those of one direction
template <controls::ScrollBarFlag kDirection>
class ZYLUI_API DirectedScrollBarAdapterT : public UI_ScrollBarAdapter {
public:
    DirectedScrollBarAdapterT(
        UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren);
    bool DoesWorkWithNode(NodePtr node) const override;
};

using UI_ScrollBarVerticalAdapter = DirectedScrollBarAdapterT<controls::kScrollBarVertical>;
ZYLUI_API UI_ScrollBarVerticalAdapter const* GetUI_ScrollBarVerticalAdapter();

using UI_ScrollBarHorizontalAdapter = DirectedScrollBarAdapterT<controls::kScrollBarHorizontal>;
ZYLUI_API UI_ScrollBarHorizontalAdapter const* GetUI_ScrollBarHorizontalAdapter();

using UI_SliderAdapter = NodeAdapterT<controls::UI_Slider>;
ZYLUI_API UI_SliderAdapter const* GetUI_SliderAdapter();

using UI_SliderHotTextNumberAdapter = ContainerAdapterT<controls::UI_SliderHotTextNumber>;
ZYLUI_API UI_SliderHotTextNumberAdapter const* GetUI_SliderHotTextNumberAdapter();

} // namespace zylui::ui
