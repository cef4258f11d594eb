#pragma once

#include "zylui/controls/DrawButtonFace.h"
#include "zylui/popups/UI_Popup.h"

namespace zylui::controls {

// The arrow of popups as the face of any button
struct ZYLUI_API DrawButtonDownArrow : DrawButtonFace {
    // DrawButtonFace
    void Draw(Flags<ULong32> state, RectT<float> const& rect, PointT<float> const& offset,
        drawbot::Drawbot* drawbot, boost::intrusive_ptr<ui::Theme> theme,
        ColorChangeMap const* colorChangeMap) const override;
};

// A small button with an arrow that opens a menu of commands. It shows no current item, and tells
// of each choice as a UI_Popup does.
class ZYLUI_API UI_PopupButton : public UI_Popup {
public:
    // When it is framed like a button
    enum PopupButtonStyle : int {
        kPopupButtonStyle_Never = 0,
        kPopupButtonStyle_Always = 1,
        kPopupButtonStyle_OnRollover = 2,
    };

    UI_PopupButton();

    PopupButtonStyle GetDrawStyle() const { return mDrawStyle; }
    void SetDrawStyle(PopupButtonStyle style) { SetLook_(style, mDrawStyle); }

    static void Draw(DrawPopupParameters const& params, drawbot::Drawbot* drawbot);

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
    void measure(orrivan::extents_t& extents) override { UI_Button::measure(extents); }

    // UI_Popup. Only the menu gives commands, not the keys or the wheel over the closed button.
    bool IsItemIncrementable(long long) const override { return false; }

protected:
    // UI_Popup
    void DoPopupMenu(Flags<unsigned char> modifiers) override;

private:
    bool ShouldDrawLikeButton() const;

    PopupButtonStyle mDrawStyle = kPopupButtonStyle_Never;
};

} // namespace zylui::controls
