#include "zylui/themes/KeyframeThemeEditor.h"

#include "zylui/drawbot/HSBColor.h"
#include "zylui/themes/DefaultTheme.h"

#include <algorithm>
#include <cmath>

namespace zylui::ui {

using drawbot::ColorRGBA;

KeyframeThemeEditor::KeyframeThemeEditor(
    unsigned long long colorCount, unsigned long long fontCount)
    : Theme(colorCount, fontCount)
{
}

KeyframeThemeEditor::ColorTrack const& KeyframeThemeEditor::GetColorTrack(UI_Color colorID) const
{
    return mColorTracks[colorID];
}

void KeyframeThemeEditor::SetColorTrack(UI_Color colorID, ColorTrack const& track)
{
    mColorTracks[colorID] = track;
}

void KeyframeThemeEditor::SetColorKeyValue(UI_Color colorID, float position, KeyValue const& value)
{
    mColorTracks[colorID][position] = value;
}

void KeyframeThemeEditor::ClearColorKeyValue(UI_Color colorID)
{
    mColorTracks[colorID].clear();
}

bool KeyframeThemeEditor::GetIndependent(UI_Color colorID) const
{
    auto const found = mIndependentColors.find(colorID);
    return found != mIndependentColors.end() && found->second;
}

void KeyframeThemeEditor::SetIndependent(UI_Color colorID, bool independent)
{
    mIndependentColors[colorID] = independent;
}

KeyframeThemeEditor::FontSizeTrack const& KeyframeThemeEditor::GetFontSizeTrack(
    unsigned long long fontID) const
{
    return mFontSizeTracks[fontID];
}

void KeyframeThemeEditor::SetFontSizeTrack(unsigned long long fontID, FontSizeTrack const& track)
{
    mFontSizeTracks[fontID] = track;
}

void KeyframeThemeEditor::SetFontSizeSchemeValue(
    unsigned long long fontID, unsigned long long scheme, float size)
{
    mFontSizeTracks[fontID][scheme] = size;
}

void KeyframeThemeEditor::ClearFontSizeSchemeValue(unsigned long long fontID)
{
    mFontSizeTracks[fontID].clear();
}

float KeyframeThemeEditor::GetSourceBrightness(UI_Color colorID, ColorRGBA const& color) const
{
    auto const found = mColorTracks.find(colorID);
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

boost::intrusive_ptr<Theme> KeyframeThemeEditor::Clone() const
{
    return new KeyframeThemeEditor(*this);
}

void KeyframeThemeEditor::InterpolateColor(UI_Color colorID, float position, ColorRGBA& color) const
{
    auto const found = mColorTracks.find(colorID);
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
