#pragma once

#include "zylui/archives/NodeAdapterT.h"
#include "zylui/controls/UI_InteractiveControlView.h"

namespace zylui::ui {

// The classes that every archived node ends with

// A section without "visible" hides its node.
class ZYLUI_API UI_NodeAdapter : public NodeAdapterT<UI_Node> {
public:
    UI_NodeAdapter(UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren);
};
ZYLUI_API UI_NodeAdapter const* GetUI_NodeAdapter();

class ZYLUI_API UI_SubViewAdapter : public NodeAdapterT<UI_SubView> {
public:
    UI_SubViewAdapter(UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren);

    bool AutoLayout(drawbot::Drawbot* drawbot, NodePtr node, NodePtr parent) const override;
};
ZYLUI_API UI_SubViewAdapter const* GetUI_SubViewAdapter();

// The root of archived dialogs, a plain view
class ZYLUI_API UI_TransformSubViewAdapter : public NodeAdapterT<UI_SubView> {
public:
    UI_TransformSubViewAdapter(
        UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren);

    bool DoesWorkWithNode(NodePtr) const override { return false; }
};
ZYLUI_API UI_TransformSubViewAdapter const* GetUI_TransformSubViewAdapter();

// A section without "enabled" disables its control.
class ZYLUI_API UI_ControlViewAdapter : public NodeAdapterT<controls::UI_ControlView> {
public:
    UI_ControlViewAdapter(
        UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren);
};
ZYLUI_API UI_ControlViewAdapter const* GetUI_ControlViewAdapter();

class ZYLUI_API UI_InteractiveControlViewAdapter
    : public NodeAdapterT<controls::UI_InteractiveControlView> {
public:
    UI_InteractiveControlViewAdapter(
        UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren);
};
ZYLUI_API UI_InteractiveControlViewAdapter const* GetUI_InteractiveControlViewAdapter();

} // namespace zylui::ui
