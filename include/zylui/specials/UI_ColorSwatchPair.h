#pragma once

#include "zylui/controls/UI_PictureButton.h"
#include "zylui/controls/UI_Swatch.h"

namespace zylui::controls {

// Two colours, the first one in front, with a button to swap them and one for their defaults.
// Clicks change nothing by themselves: the owner hears of them and sets the colours.
class ZYLUI_API UI_ColorSwatchPair : public UI_ControlView {
public:
    using Color = UI_Swatch::Color;

    UI_ColorSwatchPair();

    Color GetFirstValue() const { return mFirstSwatch->GetValue(); }
    void SetFirstValue(Color color) { mFirstSwatch->SetValue(color); }
    Color GetSecondValue() const { return mSecondSwatch->GetValue(); }
    void SetSecondValue(Color color) { mSecondSwatch->SetValue(color); }

    // Inverted defaults are answered crosswise.
    Color GetDefaultFirstValue() const { return mDefaults[mInvertDefaults ? 1 : 0]; }
    void SetDefaultFirstValue(Color color) { mDefaults[0] = color; }
    Color GetDefaultSecondValue() const { return mDefaults[mInvertDefaults ? 0 : 1]; }
    void SetDefaultSecondValue(Color color) { mDefaults[1] = color; }
    void SetInvertDefaults(bool invert);

    // Shows from the next UI_SetLocalRectF() on
    void SetSmallMode(bool isSmall) { SetLook(isSmall, mSmallMode); }

    void SetFirstTooltip(UTF16String const& text) { SetTip(*mFirstSwatch, text); }
    void SetSecondTooltip(UTF16String const& text) { SetTip(*mSecondSwatch, text); }
    void SetSwapButtonTooltip(UTF16String const& text) { SetTip(*mSwapButton, text); }
    void SetDefaultsButtonTooltip(UTF16String const& text) { SetTip(*mDefaultsButton, text); }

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
    static void SetTip(ui::UI_Node& part, UTF16String const& text) { part.UI_SetToolTip(text); }

    boost::intrusive_ptr<UI_Swatch> mFirstSwatch;
    boost::intrusive_ptr<UI_Swatch> mSecondSwatch;
    Color mDefaults[2];
    boost::intrusive_ptr<UI_PictureButton> mSwapButton;
    boost::intrusive_ptr<UI_PictureButton> mDefaultsButton;
    bool mInvertDefaults = false;
    bool mSmallMode = false;
};

} // namespace zylui::controls
