#pragma once

#include "zylui/archives/NodeAdapterT.h"
#include "zylui/controls/UI_Divider.h"
#include "zylui/controls/UI_StaticImage.h"
#include "zylui/meters/UI_LevelMeter.h"
#include "zylui/meters/UI_ProgressBar.h"
#include "zylui/specials/UI_PathBar.h"
#include "zylui/specials/UI_TabStop.h"

namespace zylui::ui {

// Controls that show something without a text of their own

using UI_DividerAdapter = NodeAdapterT<controls::UI_Divider>;
ZYLUI_API UI_DividerAdapter const* GetUI_DividerAdapter();

using UI_StaticImageAdapter = NodeAdapterT<controls::UI_StaticImage>;
ZYLUI_API UI_StaticImageAdapter const* GetUI_StaticImageAdapter();

using UI_LevelMeterAdapter = NodeAdapterT<controls::UI_LevelMeter>;
ZYLUI_API UI_LevelMeterAdapter const* GetUI_LevelMeterAdapter();

using UI_ProgressBarAdapter = NodeAdapterT<controls::UI_ProgressBar>;
ZYLUI_API UI_ProgressBarAdapter const* GetUI_ProgressBarAdapter();

using UI_TabStopAdapter = NodeAdapterT<controls::UI_TabStop>;
ZYLUI_API UI_TabStopAdapter const* GetUI_TabStopAdapter();

using UI_PathBarAdapter = NodeAdapterT<controls::UI_PathBar>;
ZYLUI_API UI_PathBarAdapter const* GetUI_PathBarAdapter();

} // namespace zylui::ui
