#pragma once

#include "zylui/archives/NodeAdapterT.h"
#include "zylui/controls/UI_Checkbox.h"
#include "zylui/controls/UI_DisclosureTriangleButton.h"
#include "zylui/controls/UI_LinkButton.h"
#include "zylui/controls/UI_LockButton.h"
#include "zylui/controls/UI_OwnerDrawButton.h"
#include "zylui/controls/UI_PictureButton.h"
#include "zylui/controls/UI_RadioButton.h"
#include "zylui/specials/UI_PickWhipButton.h"

namespace zylui::ui {

class ZYLUI_API UI_ButtonAdapter : public NodeAdapterT<controls::UI_Button> {
public:
    UI_ButtonAdapter(UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren);
};
ZYLUI_API UI_ButtonAdapter const* GetUI_ButtonAdapter();

class ZYLUI_API UI_TextButtonAdapter : public NodeAdapterT<controls::UI_TextButton> {
public:
    UI_TextButtonAdapter(
        UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren);
};
ZYLUI_API UI_TextButtonAdapter const* GetUI_TextButtonAdapter();

class ZYLUI_API UI_PictureButtonAdapter : public NodeAdapterT<controls::UI_PictureButton> {
public:
    UI_PictureButtonAdapter(
        UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren);
};
ZYLUI_API UI_PictureButtonAdapter const* GetUI_PictureButtonAdapter();

class ZYLUI_API UI_PictureTextButtonAdapter : public NodeAdapterT<controls::UI_PictureTextButton> {
public:
    UI_PictureTextButtonAdapter(
        UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren);
};
ZYLUI_API UI_PictureTextButtonAdapter const* GetUI_PictureTextButtonAdapter();

class ZYLUI_API UI_OwnerDrawButtonAdapter : public NodeAdapterT<controls::UI_OwnerDrawButton> {
public:
    UI_OwnerDrawButtonAdapter(
        UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren);
};
ZYLUI_API UI_OwnerDrawButtonAdapter const* GetUI_OwnerDrawButtonAdapter();

class ZYLUI_API UI_DisclosureTriangleButtonAdapter
    : public NodeAdapterT<controls::UI_DisclosureTriangleButton> {
public:
    UI_DisclosureTriangleButtonAdapter(
        UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren);
};
ZYLUI_API UI_DisclosureTriangleButtonAdapter const* GetUI_DisclosureTriangleButtonAdapter();

class ZYLUI_API UI_CheckboxAdapter : public NodeAdapterT<controls::UI_Checkbox> {
public:
    UI_CheckboxAdapter(UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren);
};
ZYLUI_API UI_CheckboxAdapter const* GetUI_CheckboxAdapter();

class ZYLUI_API UI_RadioButtonAdapter : public NodeAdapterT<controls::UI_RadioButton> {
public:
    UI_RadioButtonAdapter(
        UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren);
};
ZYLUI_API UI_RadioButtonAdapter const* GetUI_RadioButtonAdapter();

class ZYLUI_API UI_LockButtonAdapter : public NodeAdapterT<controls::UI_LockButton> {
public:
    UI_LockButtonAdapter(
        UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren);
};
ZYLUI_API UI_LockButtonAdapter const* GetUI_LockButtonAdapter();

class ZYLUI_API UI_LinkButtonAdapter : public NodeAdapterT<controls::UI_LinkButton> {
public:
    UI_LinkButtonAdapter(
        UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren);
};
ZYLUI_API UI_LinkButtonAdapter const* GetUI_LinkButtonAdapter();

class ZYLUI_API UI_PickWhipButtonAdapter : public NodeAdapterT<controls::UI_PickWhipButton> {
public:
    UI_PickWhipButtonAdapter(
        UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren);
};
ZYLUI_API UI_PickWhipButtonAdapter const* GetUI_PickWhipButtonAdapter();

} // namespace zylui::ui
