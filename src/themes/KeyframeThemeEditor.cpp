#include "zylui/themes/KeyframeThemeEditor.h"

#include "zylui/drawbot/HSBColor.h"
#include "zylui/themes/DefaultTheme.h"

#include <algorithm>
#include <cmath>

namespace zylui::ui {

using drawbot::ColorRGBA;

bool KeyframeThemeEditor::GetIndependent(UI_Color id) const
{
    auto const found = mIndependentColors.find(id);
    return found != mIndependentColors.end() && found->second;
}

float KeyframeThemeEditor::GetSourceBrightness(UI_Color id, ColorRGBA const& color) const
{
    auto const found = mColorTracks.find(id);
    if (found == mColorTracks.end() || found->second.empty())
        return GetDefaultBrightness();

    auto const& track = found->second;
    float const value = std::max({color.GetRed(), color.GetGreen(), color.GetBlue()});
    auto const next = std::find_if(
        track.begin(), track.end(), [=](auto const& key) { return key.second.v >= value; });
    if (next == track.end())
        return track.rbegin()->first;
    if (next == track.begin() || next->second.v - value <= 0.001f)
        return next->first;
    auto const& [position, key] = *std::prev(next);
    return position + (value - key.v) / (next->second.v - key.v) * (next->first - position);
}

void KeyframeThemeEditor::InterpolateColor(UI_Color id, float position, ColorRGBA& color) const
{
    auto const found = mColorTracks.find(id);
    if (found == mColorTracks.end() || found->second.empty())
        return;

    auto const& track = found->second;
    auto const next = track.upper_bound(position);
    auto const& [start, from] = next == track.begin() ? *next : *std::prev(next);
    KeyValue value = from;
    if (next != track.begin() && next != track.end() && !from.hold) {
        auto const blend = [length = next->first - start, origin = start](float x, float a,
                               float b) { return a + (x - origin) / length * (b - a); };
        auto const& to = next->second;
        value.v = blend(position, from.v, to.v);
        // Hue and saturation follow the lightness of the colour, not the brightness of the theme.
        value.h = blend(value.v, from.h, to.h);
        value.s = blend(value.v, from.s, to.s);
        value.a = blend(position, from.a, to.a);
    }

    float const saturation = std::clamp(value.s, 0.0f, 1.0f);
    float const hue = saturation > 0 ? std::fmod(std::trunc(value.h), 360.0f) : 0.0f;
    color = drawbot::HSBtoRGB(
        hue, saturation, std::clamp(value.v, 0.0f, 1.0f), std::clamp(value.a, 0.0f, 1.0f));
}

void KeyframeThemeEditor::DoSetBrightness(float brightness)
{
    Theme::DoSetBrightness(brightness);
    for (auto const& [id, track] : mColorTracks) {
        if (track.empty() || GetIndependent(id))
            continue;
        ColorRGBA color(0, 1);
        InterpolateColor(id, brightness, color);
        SetColor(id, color);
    }
}

void KeyframeThemeEditor::DoSetTinting(ColorRGBA tint)
{
    Theme::DoSetTinting(tint);
    DoSetBrightness(GetBrightness());
}

void KeyframeThemeEditor::DoSetFontSizeScheme(unsigned long long scheme)
{
    Theme::DoSetFontSizeScheme(scheme);
    for (auto const& [id, track] : mFontSizeTracks) {
        auto const size = track.find(scheme);
        if (size != track.end())
            SetFontSize(id, size->second);
    }
}

} // namespace zylui::ui
