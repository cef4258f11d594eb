#pragma once

#include "zylui/controls/ControlTypes.h"
#include "zylui/controls/UI_ColorChangeSupport.h"
#include "zylui/themes/DefaultTheme.h"

namespace zylui::controls {

class UI_ControlView;

// All that a painter needs to know of a control. A record made from a control shows it as it is
// now; one that is filled by hand paints the same look anywhere. Null makes an empty record.
class ZYLUI_API DrawParameters {
public:
    DrawParameters();
    explicit DrawParameters(UI_ControlView const* control);
    // For a control that is known to have colours of its own, which are searched for otherwise
    DrawParameters(UI_ControlView const* control, UI_ColorChangeSupport const* colors);
    virtual ~DrawParameters() = default;

    void SetDefaults() { *this = DrawParameters(); }

    Flags<ULong32> GetControlState() const { return mControlState; } // ControlState
    void SetControlState(Flags<ULong32> state) { mControlState = state; }
    bool IsDown() const { return mControlState.IsSet(kControlStateDown); }
    bool IsRollover() const { return mControlState.IsSet(kControlStateRollover); }
    bool IsDisabled() const { return mControlState.IsSet(kControlStateDisabled); }
    bool IsFocused() const { return mControlState.IsSet(kControlStateFocused); }

    RectT<float> const& GetRectF() const { return mRect; }
    void SetRectF(RectT<float> const& rect) { mRect = rect; }

    ColorChangeMap const* GetColorChangeMap() const { return mColorChangeMap; }
    void SetColorChangeMap(ColorChangeMap const* map) { mColorChangeMap = map; }
    boost::intrusive_ptr<ui::Theme> const& GetTheme() const { return mTheme; }
    void SetTheme(boost::intrusive_ptr<ui::Theme> theme) { mTheme = theme; }

    // The theme's colour of that number, or of the one that the control has in its place
    drawbot::ColorRGBA const& GetColor(ui::UI_Color id) const
    {
        return ui::ThemeOrDefault(mTheme).GetColor(UI_GetColorFromChangeMap(id, mColorChangeMap));
    }

    bool GetAllowMnemonics() const { return mAllowMnemonics; }
    void SetAllowMnemonics(bool allow) { mAllowMnemonics = allow; }
    bool GetDisplayMnemonics() const { return mDisplayMnemonics; }
    void SetDisplayMnemonics(bool display) { mDisplayMnemonics = display; }
    std::size_t GetMnemonicLocation() const { return mMnemonicLocation; }
    void SetMnemonicLocation(std::size_t location) { mMnemonicLocation = location; }

    bool GetValueUnknown() const { return mValueUnknown; }
    void SetValueUnknown(bool unknown) { mValueUnknown = unknown; }

private:
    Flags<ULong32> mControlState;
    RectT<float> mRect;
    ColorChangeMap const* mColorChangeMap = nullptr; // the control's
    boost::intrusive_ptr<ui::Theme> mTheme;
    bool mAllowMnemonics = false;
    bool mDisplayMnemonics = false;
    std::size_t mMnemonicLocation = 0;
    bool mValueUnknown = false;
};

} // namespace zylui::controls
