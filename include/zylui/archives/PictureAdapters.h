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

class ZYLUI_API UI_DividerAdapter : public NodeAdapterT<controls::UI_Divider> {
public:
    UI_DividerAdapter(UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren);
};
ZYLUI_API UI_DividerAdapter const* GetUI_DividerAdapter();

class ZYLUI_API UI_StaticImageAdapter : public NodeAdapterT<controls::UI_StaticImage> {
public:
    UI_StaticImageAdapter(
        UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren);
};
ZYLUI_API UI_StaticImageAdapter const* GetUI_StaticImageAdapter();

class ZYLUI_API UI_LevelMeterAdapter : public NodeAdapterT<controls::UI_LevelMeter> {
public:
    UI_LevelMeterAdapter(
        UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren);
};
ZYLUI_API UI_LevelMeterAdapter const* GetUI_LevelMeterAdapter();

class ZYLUI_API UI_ProgressBarAdapter : public NodeAdapterT<controls::UI_ProgressBar> {
public:
    UI_ProgressBarAdapter(
        UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren);
};
ZYLUI_API UI_ProgressBarAdapter const* GetUI_ProgressBarAdapter();

class ZYLUI_API UI_TabStopAdapter : public NodeAdapterT<controls::UI_TabStop> {
public:
    UI_TabStopAdapter(UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren);
};
ZYLUI_API UI_TabStopAdapter const* GetUI_TabStopAdapter();

class ZYLUI_API UI_PathBarAdapter : public NodeAdapterT<controls::UI_PathBar> {
public:
    UI_PathBarAdapter(UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren);
};
ZYLUI_API UI_PathBarAdapter const* GetUI_PathBarAdapter();

} // namespace zylui::ui
