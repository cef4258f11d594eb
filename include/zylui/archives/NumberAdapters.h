#pragma once

#include "zylui/archives/NodeAdapterT.h"
#include "zylui/numbers/UI_HotTextNumber.h"
#include "zylui/numbers/UI_Knob.h"
#include "zylui/numbers/UI_NumberEdit.h"
#include "zylui/numbers/UI_SliderHotTextNumber.h"
#include "zylui/sliders/UI_ScrollBar.h"
#include "zylui/sliders/UI_Slider.h"

namespace zylui::ui {

class ZYLUI_API UI_NumberEditAdapter : public NodeAdapterT<controls::UI_NumberEdit> {
public:
    UI_NumberEditAdapter(
        UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren);
};
ZYLUI_API UI_NumberEditAdapter const* GetUI_NumberEditAdapter();

class ZYLUI_API UI_HotTextNumberAdapter : public NodeAdapterT<controls::UI_HotTextNumber> {
public:
    UI_HotTextNumberAdapter(
        UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren);
};
ZYLUI_API UI_HotTextNumberAdapter const* GetUI_HotTextNumberAdapter();

class ZYLUI_API UI_AnglePickerAdapter : public NodeAdapterT<controls::UI_AnglePicker> {
public:
    UI_AnglePickerAdapter(
        UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren);
};
ZYLUI_API UI_AnglePickerAdapter const* GetUI_AnglePickerAdapter();

class ZYLUI_API UI_KnobAdapter : public NodeAdapterT<controls::UI_Knob> {
public:
    UI_KnobAdapter(UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren);
};
ZYLUI_API UI_KnobAdapter const* GetUI_KnobAdapter();

// Sliders and scroll bars have this section, but nothing in it.
class ZYLUI_API UI_SliderTAdapter : public UI_NodeAdapterBase {
public:
    UI_SliderTAdapter(UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren);
};
ZYLUI_API UI_SliderTAdapter const* GetUI_SliderTAdapter();

class ZYLUI_API UI_ScrollBarAdapter : public NodeAdapterT<controls::UI_ScrollBar> {
public:
    UI_ScrollBarAdapter(UTF16String const& name, UI_NodeAdapterBase const* baseAdapter,
        bool canCreate, bool canHaveChildren, PointT<float> const& defaultSize = {80, 19});

protected:
    NodePtr CreateNode() const override;
};
ZYLUI_API UI_ScrollBarAdapter const* GetUI_ScrollBarAdapter();

class ZYLUI_API UI_ScrollBarVerticalAdapter : public UI_ScrollBarAdapter {
public:
    UI_ScrollBarVerticalAdapter(
        UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren);
    bool DoesWorkWithNode(NodePtr node) const override;

protected:
    NodePtr CreateNode() const override;
};
ZYLUI_API UI_ScrollBarVerticalAdapter const* GetUI_ScrollBarVerticalAdapter();

class ZYLUI_API UI_ScrollBarHorizontalAdapter : public UI_ScrollBarAdapter {
public:
    UI_ScrollBarHorizontalAdapter(
        UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren);
    bool DoesWorkWithNode(NodePtr node) const override;
};
ZYLUI_API UI_ScrollBarHorizontalAdapter const* GetUI_ScrollBarHorizontalAdapter();

class ZYLUI_API UI_SliderAdapter : public NodeAdapterT<controls::UI_Slider> {
public:
    UI_SliderAdapter(UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren);

protected:
    NodePtr CreateNode() const override;
};
ZYLUI_API UI_SliderAdapter const* GetUI_SliderAdapter();

class ZYLUI_API UI_SliderHotTextNumberAdapter
    : public ContainerAdapterT<controls::UI_SliderHotTextNumber> {
public:
    UI_SliderHotTextNumberAdapter(
        UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren);

protected:
    NodePtr CreateNode() const override;
};
ZYLUI_API UI_SliderHotTextNumberAdapter const* GetUI_SliderHotTextNumberAdapter();

} // namespace zylui::ui
