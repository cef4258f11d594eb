#pragma once

#include "zylui/themes/Theme.h"

#include <map>

namespace zylui::ui {

// A theme whose colours follow its brightness and whose font sizes follow its font-size scheme.
// Changed tracks show after the next SetBrightness(), Update() or SetFontSizeScheme().
class ZYLUI_API KeyframeThemeEditor : public Theme {
public:
    struct KeyValue {
        KeyValue() = default;
        KeyValue(float hue, float saturation, float value, float alpha, bool holds)
            : h(hue)
            , s(saturation)
            , v(value)
            , a(alpha)
            , hold(holds)
        {
        }

        float h = 0; // degrees
        float s = 0;
        float v = 0;
        float a = 1;
        bool hold = false; // up to the next key, instead of blending towards it
    };
    using ColorTrack = std::map<float, KeyValue>; // by brightness
    using FontSizeTrack = std::map<unsigned long long, float>; // by scheme

    explicit KeyframeThemeEditor(
        unsigned long long colorCount = kThemeColorCount, unsigned long long fontCount = 3)
        : Theme(colorCount, fontCount)
    {
    }

    // The getters of tracks add an empty one where there is none, and an emptied one stays.
    bool HasColorTrack(UI_Color id) const { return mColorTracks.count(id); }
    ColorTrack& GetColorTrack(UI_Color id) { return mColorTracks[id]; }
    ColorTrack const& GetColorTrack(UI_Color id) const { return mColorTracks[id]; }
    void SetColorTrack(UI_Color id, ColorTrack const& track) { mColorTracks[id] = track; }
    void SetColorKeyValue(UI_Color id, float position, KeyValue const& value)
    {
        mColorTracks[id][position] = value;
    }
    void ClearColorKeyValue(UI_Color id) { mColorTracks[id].clear(); }
    void ClearColorKeyValues() { mColorTracks.clear(); }

    // An independent colour keeps its default at every brightness.
    bool GetIndependent(UI_Color id) const;
    void SetIndependent(UI_Color id, bool independent) { mIndependentColors[id] = independent; }

    using FontID = unsigned long long;
    bool HasFontSizeTrack(FontID id) const { return mFontSizeTracks.count(id); }
    FontSizeTrack& GetFontSizeTrack(FontID id) { return mFontSizeTracks[id]; }
    FontSizeTrack const& GetFontSizeTrack(FontID id) const { return mFontSizeTracks[id]; }
    void SetFontSizeTrack(FontID id, FontSizeTrack const& track) { mFontSizeTracks[id] = track; }
    void SetFontSizeSchemeValue(FontID id, unsigned long long scheme, float size)
    {
        mFontSizeTracks[id][scheme] = size;
    }
    void ClearFontSizeSchemeValue(FontID id) { mFontSizeTracks[id].clear(); }
    void ClearFontSizeSchemeValues() { mFontSizeTracks.clear(); }

    void SetStrictMode(bool strict) { mStrictMode = strict; } // kept for hosts

    // The brightness at which the colour's track is as light as the given colour
    float GetSourceBrightness(UI_Color id, drawbot::ColorRGBA const& color) const;

    // Theme
    boost::intrusive_ptr<Theme> Clone() const override { return new KeyframeThemeEditor(*this); }
    bool HasColor(UI_Color id) const override { return HasColorTrack(id); }

protected:
    // Leaves the colour alone when there are no keys.
    void InterpolateColor(UI_Color id, float position, drawbot::ColorRGBA& color) const;

    // Theme
    void DoSetBrightness(float brightness) override;
    void DoSetTinting(drawbot::ColorRGBA tint) override;
    void DoSetFontSizeScheme(unsigned long long scheme) override;

private:
    mutable std::map<UI_Color, ColorTrack> mColorTracks;
    std::map<UI_Color, bool> mIndependentColors;
    mutable std::map<FontID, FontSizeTrack> mFontSizeTracks;
    bool mStrictMode = false;
};

} // namespace zylui::ui
