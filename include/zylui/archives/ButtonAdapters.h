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

using UI_ButtonAdapter = NodeAdapterT<controls::UI_Button>;
ZYLUI_API UI_ButtonAdapter const* GetUI_ButtonAdapter();

using UI_TextButtonAdapter = NodeAdapterT<controls::UI_TextButton>;
ZYLUI_API UI_TextButtonAdapter const* GetUI_TextButtonAdapter();

using UI_PictureButtonAdapter = NodeAdapterT<controls::UI_PictureButton>;
ZYLUI_API UI_PictureButtonAdapter const* GetUI_PictureButtonAdapter();

using UI_PictureTextButtonAdapter = NodeAdapterT<controls::UI_PictureTextButton>;
ZYLUI_API UI_PictureTextButtonAdapter const* GetUI_PictureTextButtonAdapter();

using UI_OwnerDrawButtonAdapter = NodeAdapterT<controls::UI_OwnerDrawButton>;
ZYLUI_API UI_OwnerDrawButtonAdapter const* GetUI_OwnerDrawButtonAdapter();

using UI_DisclosureTriangleButtonAdapter = NodeAdapterT<controls::UI_DisclosureTriangleButton>;
ZYLUI_API UI_DisclosureTriangleButtonAdapter const* GetUI_DisclosureTriangleButtonAdapter();

using UI_CheckboxAdapter = NodeAdapterT<controls::UI_Checkbox>;
ZYLUI_API UI_CheckboxAdapter const* GetUI_CheckboxAdapter();

using UI_RadioButtonAdapter = NodeAdapterT<controls::UI_RadioButton>;
ZYLUI_API UI_RadioButtonAdapter const* GetUI_RadioButtonAdapter();

using UI_LockButtonAdapter = NodeAdapterT<controls::UI_LockButton>;
ZYLUI_API UI_LockButtonAdapter const* GetUI_LockButtonAdapter();

using UI_LinkButtonAdapter = NodeAdapterT<controls::UI_LinkButton>;
ZYLUI_API UI_LinkButtonAdapter const* GetUI_LinkButtonAdapter();

using UI_PickWhipButtonAdapter = NodeAdapterT<controls::UI_PickWhipButton>;
ZYLUI_API UI_PickWhipButtonAdapter const* GetUI_PickWhipButtonAdapter();

} // namespace zylui::ui
