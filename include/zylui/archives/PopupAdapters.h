#pragma once

#include "zylui/archives/NodeAdapterT.h"
#include "zylui/popups/UI_PicturePopup.h"
#include "zylui/popups/UI_PopupListBox.h"

namespace zylui::ui {

// Popups come back with the texts of their items and nothing chosen.

class ZYLUI_API UI_PopupAdapterBase : public NodeAdapterT<controls::UI_Popup> {
public:
    UI_PopupAdapterBase(UTF16String const& name, UI_NodeAdapterBase const* baseAdapter,
        bool canCreate, bool canHaveChildren);
    void Localize(NodePtr node) const override;

protected:
    NodePtr CreateNode() const override = 0;
};

class ZYLUI_API UI_PopupAdapter : public UI_PopupAdapterBase {
public:
    UI_PopupAdapter(UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren)
        : UI_PopupAdapterBase(L"zylui::controls::UI_Popup", baseAdapter, canCreate, canHaveChildren)
    {
    }

protected:
    NodePtr CreateNode() const override { return new controls::UI_Popup; }
};
ZYLUI_API UI_PopupAdapter const* GetUI_PopupAdapter();

// A popup that people may also type into
class ZYLUI_API UI_PopupEditAdapter : public UI_PopupAdapterBase {
public:
    UI_PopupEditAdapter(UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren)
        : UI_PopupAdapterBase(
            L"zylui::controls::UI_Popup_Combo", baseAdapter, canCreate, canHaveChildren)
    {
    }
    bool DoesWorkWithNode(NodePtr node) const override;

protected:
    NodePtr CreateNode() const override
    {
        return new controls::UI_Popup(controls::kPopupType_ExclusiveAndSearchable);
    }
};
ZYLUI_API UI_PopupEditAdapter const* GetUI_PopupEditAdapter();

class ZYLUI_API UI_PopupListBoxAdapter : public NodeAdapterT<controls::UI_PopupListBox> {
public:
    using NodeAdapterT::NodeAdapterT;
    void Localize(NodePtr node) const override { GetUI_PopupAdapter()->Localize(node); }
};
ZYLUI_API UI_PopupListBoxAdapter const* GetUI_PopupListBoxAdapter();

class ZYLUI_API UI_PicturePopupAdapterBase : public NodeAdapterT<controls::UI_PicturePopup> {
public:
    UI_PicturePopupAdapterBase(UTF16String const& name, UI_NodeAdapterBase const* baseAdapter,
        bool canCreate, bool canHaveChildren);
    void Localize(NodePtr node) const override;

protected:
    NodePtr CreateNode() const override = 0;
};

class ZYLUI_API UI_PicturePopupAdapter : public UI_PicturePopupAdapterBase {
public:
    UI_PicturePopupAdapter(
        UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren)
        : UI_PicturePopupAdapterBase(
            L"zylui::controls::UI_PicturePopup", baseAdapter, canCreate, canHaveChildren)
    {
    }

protected:
    NodePtr CreateNode() const override { return new controls::UI_PicturePopup; }
};
ZYLUI_API UI_PicturePopupAdapter const* GetUI_PicturePopupAdapter();

} // namespace zylui::ui
