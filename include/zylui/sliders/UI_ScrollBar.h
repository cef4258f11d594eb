#pragma once

#include "zylui/Mutable.h"
#include "zylui/controls/UI_Button.h"
#include "zylui/sliders/UI_SliderT.h"

namespace zylui::drawbot {
class Drawbot;
}

namespace zylui::controls {

class UI_InteractiveControlChangedMessage;
class UI_ScrollThumb;

enum ScrollBarFlag : ULong32 {
    kScrollBarHorizontal = 2,
    kScrollBarVertical = 4,
    kScrollBarNoArrows = 8,
};

// Whether new scroll bars have both arrows at their end, which is a custom setting
ZYLUI_API bool IsScrollBarArrowPositionTogether();

// Shows and moves the part of a longer content that is visible. The value is that part, the extent
// the whole content. Owners hear of scrolling as of a slider.
class ZYLUI_API UI_ScrollBar : public UI_SliderT<float> {
public:
    explicit UI_ScrollBar(Flags<ULong32> flags); // one direction of ScrollBarFlag

    static float GetDefaultSize() { return 13; } // across

    std::pair<float, float> GetValue() const { return GetValueRange(); }
    void SetValue(std::pair<float, float> value) { SetValueRange(value); }
    bool IsScrollable() const { return IsSlideable(); }

    Flags<ULong32> GetFlags() const { return mFlags; }
    bool GetScrollButtonsTogether() const { return mScrollButtonsTogether; }
    void SetScrollButtonsTogether(bool together);

    // In place of the last ones, of which one may stay
    void InstallScrollButtons(UI_Button* first, UI_Button* second);
    RectT<float> GetScrollThumbRect() const { return GetThumbRect(); }

    static void Draw(Flags<ULong32> state, Flags<ULong32> flags, bool valueUnknown,
        RectT<float> const& firstArrowRect, RectT<float> const& secondArrowRect,
        RectT<float> const& bounds, drawbot::Drawbot* drawbot,
        boost::intrusive_ptr<ui::Theme> theme, bool arrowsTogether);

    // UI_SliderT
    RectT<float> GetSlideableRect() const override;

    // AccessibleObject
    bool Acc_GetValue(UTF16String& value) const override; // in percent

protected:
    void ScrollButtonChanged(UI_InteractiveControlChangedMessage* message);
    UI_Button* GetScrollButton(bool first)
    {
        return Mutable(std::as_const(*this).GetScrollButton(first));
    }
    UI_Button const* GetScrollButton(bool first) const
    {
        return ChildGetAs<UI_Button>(first ? 1 : 2, /*plain=*/false);
    }
    UI_ScrollThumb* GetScrollThumb() { return Mutable(std::as_const(*this).GetScrollThumb()); }
    UI_ScrollThumb const* GetScrollThumb() const;

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
    bool UI_InvalidateOnMouseOverChange(bool) const override { return !IsDisabled(); }
    void UI_SizeChanged(RectT<float> const& bounds) override;

    // UI_SliderT
    void UpdateThumb() override;
    Range_ KeepWithinContent_(Range_ range) const override;

    // UI_InteractiveControlView
    bool AcceptStep_(UI_InteractiveControlChangedMessage& step) override;

private:
    bool HasArrows_() const { return mFlags.IsClear(kScrollBarNoArrows); }
    void UpdateChildPositions();

    Flags<ULong32> mFlags;
    bool mScrollButtonsTogether;
    Connections mArrowFunctions;
    State_ mReached; // while people hold an arrow
};

} // namespace zylui::controls
