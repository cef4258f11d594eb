#include "zylui/archives/PictureAdapters.h"

#include "zylui/archives/ViewAdapters.h"

namespace zylui::ui {

using namespace controls;

UI_DividerAdapter::UI_DividerAdapter(
    UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren)
    : NodeAdapterT(
        L"zylui::controls::UI_Divider", baseAdapter, canCreate, canHaveChildren, {120, 2})
{
}

UI_DividerAdapter const* GetUI_DividerAdapter()
{
    static UI_DividerAdapter const adapter(GetUI_ControlViewAdapter(), true, false);
    return &adapter;
}

UI_StaticImageAdapter::UI_StaticImageAdapter(
    UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren)
    : NodeAdapterT(L"zylui::controls::UI_StaticImage", baseAdapter, canCreate, canHaveChildren,
        {80, 19},
        PropertyTable<UI_StaticImage>().Value("imageName", &UI_StaticImage::GetImageName,
            &UI_StaticImage::SetImageName, UTF8String()))
{
}

UI_StaticImageAdapter const* GetUI_StaticImageAdapter()
{
    static UI_StaticImageAdapter const adapter(GetUI_ControlViewAdapter(), true, false);
    return &adapter;
}

UI_LevelMeterAdapter::UI_LevelMeterAdapter(
    UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren)
    : NodeAdapterT(L"zylui::controls::UI_LevelMeter", baseAdapter, canCreate, canHaveChildren,
        {10, 150},
        PropertyTable<UI_LevelMeter>()
            .Value("isVertical", &UI_LevelMeter::IsOrientationVertical,
                &UI_LevelMeter::SetOrientation, true)
            .Value("showClipIndicator", &UI_LevelMeter::GetShowClipIndicator,
                &UI_LevelMeter::SetShowClipIndicator, true)
            .Value("clipIndicatorSize", &UI_LevelMeter::GetClipIndicatorSize,
                &UI_LevelMeter::SetClipIndicatorSize, ULong32(4))
            .Value("defaultLevel", &UI_LevelMeter::GetAmplitude, &UI_LevelMeter::SetLevel, 0.f)
            .Value("cautionThreshold", &UI_LevelMeter::GetCautionThreshold,
                &UI_LevelMeter::SetCautionThreshold, 0.625f)
            .Value("warningThreshold", &UI_LevelMeter::GetWarningThreshold,
                &UI_LevelMeter::SetWarningThreshold, 0.9375f))
{
}

UI_LevelMeterAdapter const* GetUI_LevelMeterAdapter()
{
    static UI_LevelMeterAdapter const adapter(GetUI_ControlViewAdapter(), true, false);
    return &adapter;
}

UI_ProgressBarAdapter::UI_ProgressBarAdapter(
    UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren)
    : NodeAdapterT(L"zylui::controls::UI_ProgressBar", baseAdapter, canCreate, canHaveChildren,
        {80, 19},
        PropertyTable<UI_ProgressBar>()
            .Value(
                "amount", &UI_ProgressBar::GetAmount,
                [](auto& bar, ULong32 amount) { bar.SetProgress(amount, bar.GetTotal()); },
                ULong32(0))
            .ReadLast()
            .Value(
                "total", &UI_ProgressBar::GetTotal,
                [](auto& bar, ULong32 total) { bar.SetProgress(bar.GetAmount(), total); },
                ULong32(0)))
{
}

UI_ProgressBarAdapter const* GetUI_ProgressBarAdapter()
{
    static UI_ProgressBarAdapter const adapter(GetUI_ControlViewAdapter(), true, false);
    return &adapter;
}

UI_TabStopAdapter::UI_TabStopAdapter(
    UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren)
    : NodeAdapterT(L"zylui::controls::UI_TabStop", baseAdapter, canCreate, canHaveChildren)
{
}

UI_TabStopAdapter const* GetUI_TabStopAdapter()
{
    static UI_TabStopAdapter const adapter(GetUI_ControlViewAdapter(), true, false);
    return &adapter;
}

UI_PathBarAdapter::UI_PathBarAdapter(
    UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren)
    : NodeAdapterT(L"zylui::controls::UI_PathBar", baseAdapter, canCreate, canHaveChildren)
{
}

UI_PathBarAdapter const* GetUI_PathBarAdapter()
{
    static UI_PathBarAdapter const adapter(GetUI_SubViewAdapter(), true, false);
    return &adapter;
}

} // namespace zylui::ui
