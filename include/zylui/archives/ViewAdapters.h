#pragma once

#include "zylui/archives/NodeAdapterT.h"
#include "zylui/controls/UI_InteractiveControlView.h"

namespace zylui::ui {

// The classes that every archived node ends with

// A section without "visible" hides its node.
using UI_NodeAdapter = NodeAdapterT<UI_Node>;
ZYLUI_API UI_NodeAdapter const* GetUI_NodeAdapter();

class ZYLUI_API UI_SubViewAdapter : public NodeAdapterT<UI_SubView> {
public:
    using NodeAdapterT::NodeAdapterT;
    bool AutoLayout(drawbot::Drawbot* drawbot, NodePtr node, NodePtr parent) const override;
};
ZYLUI_API UI_SubViewAdapter const* GetUI_SubViewAdapter();

// The root of archived dialogs, a plain view
class ZYLUI_API UI_TransformSubViewAdapter : public NodeAdapterT<UI_SubView> {
public:
    UI_TransformSubViewAdapter(
        UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren)
        : NodeAdapterT(L"zylui::ui::UI_TransformSubView", baseAdapter, canCreate, canHaveChildren,
            {100, 100}, PropertyTable<UI_SubView>([](UI_Node const*) { return false; }))
    {
    }
};
ZYLUI_API UI_TransformSubViewAdapter const* GetUI_TransformSubViewAdapter();

// A section without "enabled" disables its control.
using UI_ControlViewAdapter = NodeAdapterT<controls::UI_ControlView>;
ZYLUI_API UI_ControlViewAdapter const* GetUI_ControlViewAdapter();

using UI_InteractiveControlViewAdapter = NodeAdapterT<controls::UI_InteractiveControlView>;
ZYLUI_API UI_InteractiveControlViewAdapter const* GetUI_InteractiveControlViewAdapter();

} // namespace zylui::ui
