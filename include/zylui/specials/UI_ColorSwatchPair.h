#pragma once

#include "zylui/controls/UI_PictureButton.h"
#include "zylui/controls/UI_Swatch.h"

namespace zylui::controls {

// Two colours, the first one in front, with a button to swap them and one for their defaults.
// Clicks change nothing by themselves: the owner hears of them and sets the colours.
class ZYLUI_API UI_ColorSwatchPair : public UI_ControlView {
public:
    using SwatchColor = UI_Swatch::SwatchColor;

    UI_ColorSwatchPair();

    SwatchColor GetFirstValue() const { return mFirstSwatch->GetValue(); }
    void SetFirstValue(SwatchColor color) { mFirstSwatch->SetValue(color); }
    SwatchColor GetSecondValue() const { return mSecondSwatch->GetValue(); }
    void SetSecondValue(SwatchColor color) { mSecondSwatch->SetValue(color); }

    // Inverted defaults are answered crosswise.
    SwatchColor GetDefaultFirstValue() const { return mDefaults[mInvertDefaults ? 1 : 0]; }
    void SetDefaultFirstValue(SwatchColor color) { mDefaults[0] = color; }
    SwatchColor GetDefaultSecondValue() const { return mDefaults[mInvertDefaults ? 0 : 1]; }
    void SetDefaultSecondValue(SwatchColor color) { mDefaults[1] = color; }
    void SetInvertDefaults(bool invert);

    // Shows from the next UI_SetLocalRectF() on
    void SetSmallMode(bool isSmall) { SetLook_(isSmall, mSmallMode); }

    void SetFirstTooltip(UTF16String const& text) { SetTip_(*mFirstSwatch, text); }
    void SetSecondTooltip(UTF16String const& text) { SetTip_(*mSecondSwatch, text); }
    void SetSwapButtonTooltip(UTF16String const& text) { SetTip_(*mSwapButton, text); }
    void SetDefaultsButtonTooltip(UTF16String const& text) { SetTip_(*mDefaultsButton, text); }

    // Each gets a UI_ControlChangedMessage from the part that was clicked.
    void NotifyFirstSwatchClick(ui::MessageCallback callback)
    {
        mFirstSwatch->NotifyWhenChanged(callback);
    }
    void NotifySecondSwatchClick(ui::MessageCallback callback)
    {
        mSecondSwatch->NotifyWhenChanged(callback);
    }
    void NotifySwapButtonClick(ui::MessageCallback callback)
    {
        mSwapButton->NotifyWhenChanged(callback);
    }
    void NotifyDefaultsButtonClick(ui::MessageCallback callback)
    {
        mDefaultsButton->NotifyWhenChanged(callback);
    }

    // UI_Node
    void UI_SetLocalRectF(RectT<float> const& frame) override;
    PointT<float> UI_GetRecommendedSize(drawbot::Drawbot* drawbot) const override;

    // UI_ControlView. The focus is for its parts.
    bool UI_WantsKeyboardFocus() const override { return false; }
    void SetWantsKeyboardFocus(bool wants) override;

private:
    static void SetTip_(ui::UI_Node& part, UTF16String const& text) { part.UI_SetToolTip(text); }

    boost::intrusive_ptr<UI_Swatch> mFirstSwatch;
    boost::intrusive_ptr<UI_Swatch> mSecondSwatch;
    SwatchColor mDefaults[2];
    boost::intrusive_ptr<UI_PictureButton> mSwapButton;
    boost::intrusive_ptr<UI_PictureButton> mDefaultsButton;
    bool mInvertDefaults = false;
    bool mSmallMode = false;
};

} // namespace zylui::controls
