#pragma once

#include "zylcore/objects/RefCountedObject.h"
#include "zylcore/objects/SharedFunctions.h"
#include "zylcore/text/ImmutableString.h"
#include "zylui/Export.h"
#include "zylui/Types.h"
#include "zylui/drawbot/ColorRGBA.h"
#include "zylui/themes/ThemeColors.h"

#include <boost/function.hpp>
#include <boost/intrusive_ptr.hpp>
#include <boost/shared_ptr.hpp>

#include <map>
#include <vector>

namespace zylui::ui {

enum IconType : int {
    kIconsForLightTheme = 1,
    kIconsForDarkTheme = 2,
};

// The look that painters share: colours and fonts by number, a brightness and a tint. Themes are
// registered by name, and nodes pick theirs through their theme owner. After changing one, a host
// calls NotifyThemeChanged(), which lets no node show an old drawing, and repaints its windows.
//
// A program is dark when the colours of its default theme are: icons, menus and the frames of
// windows follow the colour of text. The default colours are the same at every brightness. Another
// look may come at any time:
//
//     boost::intrusive_ptr<KeyframeThemeEditor> const dark(new KeyframeThemeEditor);
//     zylcore::xml::GetParser(boost::make_shared<KeyframeThemeParser>(*dark))->Parse(colors);
//     Theme::Initialize(dark);
//     dark->NotifyThemeChanged();
//     window->UI_ThemeUpdated(Flags<ULong32>(kThemeLookChanged | kThemeUpdateChildren));
//
// Panels that are light in it, such as a welcome screen, take a copy at another brightness. Colours
// that have no key for that stay dark there.
class ZYLUI_API Theme : public zylcore::utility::RefCountedObject {
public:
    using ThemeRegistry = std::map<zylcore::utility::ImmutableString, boost::intrusive_ptr<Theme>>;
    using ThemeChangedFunction = boost::shared_ptr<boost::function<void()>>;

    Theme(unsigned long long colorCount, unsigned long long fontCount);
    ~Theme() override;
    Theme(Theme const& other); // its own listeners and change count
    Theme& operator=(Theme const&) = delete;

    // Forgets all registered themes. The listeners of a default theme move on to its successor.
    static void Initialize(boost::intrusive_ptr<Theme> defaultTheme);
    static void Terminate();

    // False when the name is taken; the theme under it stays.
    static bool RegisterTheme(
        zylcore::utility::ImmutableString const& name, boost::intrusive_ptr<Theme> theme);
    static boost::intrusive_ptr<Theme> GetTheme( // null when there is none of that name
        zylcore::utility::ImmutableString const& name, bool = false);
    static zylcore::utility::ImmutableString GetThemeName(
        boost::intrusive_ptr<Theme> theme, bool = false);
    static ThemeRegistry::const_iterator ThemeRegistryBegin();
    static ThemeRegistry::const_iterator ThemeRegistryEnd();
    static Theme& Get(); // the default theme

    virtual boost::intrusive_ptr<Theme> Clone() const { return new Theme(*this); }
    boost::intrusive_ptr<Theme> CloneAt_(float brightness); // whatever class this is

    virtual bool HasColor(UI_Color id) const;
    // Painters hold several at once, so a subclass that works them out keeps each in its own place.
    virtual drawbot::ColorRGBA const& GetColor(UI_Color id) const;
    void SetColor(UI_Color id, drawbot::ColorRGBA const& color);

    // Fonts that a theme lacks look like font 0 and cannot be set.
    virtual UTF16String const& GetFontName(unsigned long long id) const;
    void SetFontName(unsigned long long id, UTF16String const& name);
    virtual float GetFontSize(unsigned long long id) const;
    void SetFontSize(unsigned long long id, float size);

    // Each setter writes the theme's own colours and sizes again.
    float GetBrightness() const { return DoGetBrightness(); }
    void SetBrightness(float brightness) { DoSetBrightness(brightness); }
    void SetTinting(drawbot::ColorRGBA tint) { DoSetTinting(tint); }
    unsigned long long GetFontSizeScheme() const { return mFontSizeScheme; }
    void SetFontSizeScheme(unsigned long long scheme) { DoSetFontSizeScheme(scheme); }
    void Update() { SetBrightness(GetBrightness()); }

    void InstallThemeChangedFunction(ThemeChangedFunction function);
    void NotifyThemeChanged() const;
    unsigned long long GetThemeChangeCount() const { return mChangeCount; }

    IconType GetIconType() const; // by the colour of text
    float GetTextShadowOffset() const // below dark texts, above light ones
    {
        return GetIconType() == kIconsForLightTheme ? 1.f : -1.f;
    }

protected:
    virtual float DoGetBrightness() const { return mBrightness; }
    virtual void DoSetBrightness(float brightness);
    virtual void DoSetTinting(drawbot::ColorRGBA tint) { mTint = tint; }
    virtual void DoSetFontSizeScheme(unsigned long long scheme) { mFontSizeScheme = scheme; }

private:
    void DoSetFontNames();

    std::vector<UTF16String> mFontNames;
    std::vector<float> mFontSizes;
    zylcore::utility::SharedFunctions<ThemeChangedFunction> mChangedFunctions;
    std::vector<drawbot::ColorRGBA> mColors; // those of the default table, by place
    std::map<UI_Color, drawbot::ColorRGBA> mOtherColors; // the host's own numbers
    float mBrightness;
    drawbot::ColorRGBA mTint;
    unsigned long long mFontSizeScheme;
    mutable unsigned long long mChangeCount = 0;
};

} // namespace zylui::ui
