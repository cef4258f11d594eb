#include "zylui/archives/PictureAdapters.h"

#include "zylui/archives/ViewAdapters.h"

namespace zylui::ui {

using namespace controls;

UI_DividerAdapter const* GetUI_DividerAdapter()
{
    static UI_DividerAdapter const adapter(
        L"zylui::controls::UI_Divider", GetUI_ControlViewAdapter(), true, false, {120, 2});
    return &adapter;
}

UI_StaticImageAdapter const* GetUI_StaticImageAdapter()
{
    static UI_StaticImageAdapter const adapter(L"zylui::controls::UI_StaticImage",
        GetUI_ControlViewAdapter(), true, false, {80, 19},
        PropertyTable<UI_StaticImage>().Value("imageName", &UI_StaticImage::GetImageName,
            &UI_StaticImage::SetImageName, UTF8String()));
    return &adapter;
}

UI_LevelMeterAdapter const* GetUI_LevelMeterAdapter()
{
    static UI_LevelMeterAdapter const adapter(L"zylui::controls::UI_LevelMeter",
        GetUI_ControlViewAdapter(), true, false, {10, 150},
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
                &UI_LevelMeter::SetWarningThreshold, 0.9375f));
    return &adapter;
}

UI_ProgressBarAdapter const* GetUI_ProgressBarAdapter()
{
    static UI_ProgressBarAdapter const adapter(L"zylui::controls::UI_ProgressBar",
        GetUI_ControlViewAdapter(), true, false, {80, 19},
        PropertyTable<UI_ProgressBar>()
            .Value(
                "amount", &UI_ProgressBar::GetAmount,
                [](auto& bar, ULong32 amount) { bar.SetProgress(amount, bar.GetTotal()); },
                ULong32(0))
            .ReadLast()
            .Value(
                "total", &UI_ProgressBar::GetTotal,
                [](auto& bar, ULong32 total) { bar.SetProgress(bar.GetAmount(), total); },
                ULong32(0)));
    return &adapter;
}

UI_TabStopAdapter const* GetUI_TabStopAdapter()
{
    static UI_TabStopAdapter const adapter(
        L"zylui::controls::UI_TabStop", GetUI_ControlViewAdapter(), true, false);
    return &adapter;
}

UI_PathBarAdapter const* GetUI_PathBarAdapter()
{
    static UI_PathBarAdapter const adapter(
        L"zylui::controls::UI_PathBar", GetUI_SubViewAdapter(), true, false);
    return &adapter;
}

} // namespace zylui::ui
