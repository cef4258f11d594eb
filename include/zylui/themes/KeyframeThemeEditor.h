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
        unsigned long long colorCount = kThemeColorCount, unsigned long long fontCount = 3);

    // The getters of tracks add an empty one where there is none.
    bool HasColorTrack(UI_Color colorID) const { return mColorTracks.count(colorID); }
    ColorTrack& GetColorTrack(UI_Color colorID) { return mColorTracks[colorID]; }
    ColorTrack const& GetColorTrack(UI_Color colorID) const;
    void SetColorTrack(UI_Color colorID, ColorTrack const& track);
    void SetColorKeyValue(UI_Color colorID, float position, KeyValue const& value);
    void ClearColorKeyValue(UI_Color colorID); // an empty track stays
    void ClearColorKeyValues() { mColorTracks.clear(); }

    // An independent colour keeps its default at every brightness.
    bool GetIndependent(UI_Color colorID) const;
    void SetIndependent(UI_Color colorID, bool independent);

    bool HasFontSizeTrack(unsigned long long fontID) const { return mFontSizeTracks.count(fontID); }
    FontSizeTrack& GetFontSizeTrack(unsigned long long fontID) { return mFontSizeTracks[fontID]; }
    FontSizeTrack const& GetFontSizeTrack(unsigned long long fontID) const;
    void SetFontSizeTrack(unsigned long long fontID, FontSizeTrack const& track);
    void SetFontSizeSchemeValue(unsigned long long fontID, unsigned long long scheme, float size);
    void ClearFontSizeSchemeValue(unsigned long long fontID); // an empty track stays
    void ClearFontSizeSchemeValues() { mFontSizeTracks.clear(); }

    void SetStrictMode(bool strict) { mStrictMode = strict; } // kept for hosts

    // The brightness at which the colour's track is as light as the given colour
    float GetSourceBrightness(UI_Color colorID, drawbot::ColorRGBA const& color) const;

    // Theme
    boost::intrusive_ptr<Theme> Clone() const override;
    bool HasColor(UI_Color id) const override { return HasColorTrack(id); }

protected:
    // Leaves the colour alone when there are no keys.
    void InterpolateColor(UI_Color colorID, float position, drawbot::ColorRGBA& color) const;

    // Theme
    void DoSetBrightness(float brightness) override;
    void DoSetTinting(drawbot::ColorRGBA tint) override;
    void DoSetFontSizeScheme(unsigned long long scheme) override;

private:
    mutable std::map<UI_Color, ColorTrack> mColorTracks;
    std::map<UI_Color, bool> mIndependentColors;
    mutable std::map<unsigned long long, FontSizeTrack> mFontSizeTracks;
    bool mStrictMode = false;
};

} // namespace zylui::ui
