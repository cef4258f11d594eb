#pragma once

#include "zylui/controls/UI_InteractiveControlView.h"
#include "zylui/sliders/SliderCaptures.h"
#include "zylui/sliders/UI_SegmentSupport.h"

namespace zylui::controls {

// What a press on the track beside the thumb does
enum SliderBackgroundClickBehavior : int {
    kSliderBackgroundClick_Page = 0, // goes towards the pointer, page by page while it is held
    kSliderBackgroundClick_JumpToClick = 1, // brings the thumb under the pointer and drags it
    kSliderBackgroundClick_None = 2, // nothing; for the right button, not on the thumb either
};

// The base of sliders and scroll bars. A thumb on a track shows which part of the extent the value
// range takes; for a slider, which has one value, both ends are the same.
//
// Each drag, held press or turn of the wheel is one change, of which owners hear as of those of any
// UI_InteractiveControlView. So is each key, also when it repeats because people hold it. A
// cancelled change gives back the value it began with.
//
// Subclasses install the thumb in their constructor.
template <class T>
class ZYLUI_API UI_SliderT : public UI_InteractiveControlView, public UI_SegmentSupport<T> {
public:
    using Range_ = std::pair<T, T>;
    using SnapFunction = boost::shared_ptr<boost::function<bool(Flags<unsigned char> modifiers)>>;

    explicit UI_SliderT(bool horizontal);

    bool IsHorizontal() const { return mHorizontal; }
    bool IsVertical() const { return !mHorizontal; }

    // Taken as they are. Only what the user does is kept within the extent and snaps.
    Range_ GetValueRange() const { return mValueRange; }
    void SetValueRange(Range_ range);
    Range_ GetExtent() const override { return mExtent; }
    virtual void SetExtent(Range_ extent); // drops the segments
    void AddSliderSegment(NumberSegmentT<T> const& point); // see UI_SegmentSupport

    // 0 stands for the default: a page is the length of the value range, or a fifth of the extent
    // when that is 0, and a line is a tenth of a page.
    T GetPageSize() const { return mPageSize; }
    void SetPageSize(T size) { mPageSize = size; }
    T GetLineSize() const { return mLineSize; }
    void SetLineSize(T size) { mLineSize = size; }
    T GetEffectivePageSize() const { return GetScrollSize(true); }
    T GetEffectiveLineSize() const { return GetScrollSize(false); }
    T GetDefaultPageSize() const { return GetDefaultScrollSize(true); }
    T GetDefaultLineSize() const { return GetDefaultScrollSize(false); }

    SliderBackgroundClickBehavior GetLeftClickBackgroundClickBehavior() const
    {
        return mLeftClickBehavior;
    }
    void SetLeftClickBackgroundClickBehavior(SliderBackgroundClickBehavior behavior)
    {
        mLeftClickBehavior = behavior;
    }
    SliderBackgroundClickBehavior GetRightClickBackgroundClickBehavior() const
    {
        return mRightClickBehavior;
    }
    void SetRightClickBackgroundClickBehavior(SliderBackgroundClickBehavior behavior)
    {
        mRightClickBehavior = behavior;
    }
    bool GetTreatAltLeftClickBackgroundClickAsARightClick() const { return mAltIsRightClick; }
    void SetTreatAltLeftClickBackgroundClickAsARightClick(bool treat) { mAltIsRightClick = treat; }

    // Ticks are parts of the track from 0 to 1, in ascending order. Dragging the thumb ends on the
    // nearest one, unless the function says no for the modifier keys that are held.
    std::vector<float> const& GetTicks() const { return mTicks; }
    void SetTicks(std::vector<float> const& ticks);
    bool GetSnapOnTicks() const { return mSnapOnTicks; }
    void SetSnapOnTicks(bool snap);
    void SetDoSnapToTicksCallback(SnapFunction const& function) { mDoSnapToTicks = function; }
    bool GetCenterTick() const { return mCenterTick; } // for painters
    void SetCenterTick(bool centerTick) { mCenterTick = centerTick; }

    // Whole numbers only, whose least step is 1. This and ticks end each other.
    bool GetSnapToIntegralValues() const { return mSnapToIntegralValues; }
    void SetSnapToIntegralValues(bool snap);
    bool GetSnapLinesOnThumbScroll() const { return mSnapLinesOnThumbScroll; }
    void SetSnapLinesOnThumbScroll(bool snap) { mSnapLinesOnThumbScroll = snap; }

    // Turns the direction of the arrow keys and the wheel round.
    bool GetKeyboardAlternateIncrement() const { return mKeyboardAlternateIncrement; }
    void SetKeyboardAlternateIncrement(bool alternate) { mKeyboardAlternateIncrement = alternate; }

    // The ends of the track that the thumb hangs over, as a part of its length
    float GetSlideableDrawInsetPercent() const { return mSlideableDrawInsetPercent; }
    void SetSlideableDrawInsetPercent(float percent) { mSlideableDrawInsetPercent = percent; }
    bool GetIgnoreThumbOverhangAreaWhenClickingOnSlider() const { return mIgnoreOverhangClicks; }
    void SetIgnoreThumbOverhangAreaWhenClickingOnSlider(bool ignore)
    {
        mIgnoreOverhangClicks = ignore;
    }

    // While the key is held, and if it is a factor, the wheel goes that many times as far. Cmd is
    // the Control key, Option the Alt key.
    T GetShiftModifierIncrement() const { return mShiftIncrement; }
    void SetShiftModifierIncrement(T increment) { mShiftIncrement = increment; }
    T GetCmdModifierIncrement() const { return mCmdIncrement; }
    void SetCmdModifierIncrement(T increment) { mCmdIncrement = increment; }
    T GetOptionModifierIncrement() const { return mOptionIncrement; }
    void SetOptionModifierIncrement(T increment) { mOptionIncrement = increment; }
    bool GetIsShiftModifierAFactor() const { return mShiftIsFactor; }
    void SetIsShiftModifierAFactor(bool isFactor) { mShiftIsFactor = isFactor; }
    bool GetIsCmdModifierAFactor() const { return mCmdIsFactor; }
    void SetIsCmdModifierAFactor(bool isFactor) { mCmdIsFactor = isFactor; }
    bool GetIsOptionModifierAFactor() const { return mOptionIsFactor; }
    void SetIsOptionModifierAFactor(bool isFactor) { mOptionIsFactor = isFactor; }

    void InstallSliderThumb(UI_ControlView* thumb); // in place of the last one
    void SetThumbSize(double width, double height); // no longer as long as the value range
    RectT<float> GetThumbRect() const;
    RectT<float> GetCalculatedThumbRect(T percent) const; // where it is at that part of its way
    virtual RectT<float> GetSlideableRect() const; // that the thumb moves in

    bool IsSlideable() const; // there is room to move
    bool IsSliderThumbCaptured(boost::intrusive_ptr<ui::InputCapture> capture) const;

    bool OffsetScroll(T delta); // by the program. Answers whether the value changed.
    void DoScroll(bool backward, bool page, T count); // as if by the user

    // UI_Node
    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;
    bool UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event) override;

protected:
    friend class SliderCapture_<T>;
    friend class SliderPagingCapture<T>;
    friend class SliderThumbCapture<T>;

    virtual void UpdateThumb();
    virtual float GetMinThumbSize() const;
    virtual void Scroll(bool backward, bool page, T count);

    // What people change, and whether it is unknown: it may become a known value in its place.
    using State_ = std::pair<Range_, bool>;
    State_ GetState_() const { return {mValueRange, IsValueUnknown()}; }
    void GoBackTo_(State_ const& state);

    // A range from before, as long as it is by now, since a view may get another size
    Range_ WithPresentLength_(Range_ range) const
    {
        return {range.first, range.first + GetLength_()};
    }
    virtual Range_ KeepWithinContent_(Range_ range) const { return range; } // which may change, too
    T GetLength_() const { return mValueRange.second - mValueRange.first; }
    Range_ MoveRange_(Range_ range, T delta) const; // within the extent

    // The thumb is dragged that far from where it had the start value.
    virtual void DoScrollThumb(
        PointT<float> const& offset, Flags<unsigned char> modifiers, Range_ startValue);
    void ScrollToMousePosition(PointT<float> const& position, Flags<unsigned char> modifiers);

    void SetHorizontal(bool horizontal) { mHorizontal = horizontal; }
    bool HasAutoThumbSize_() const { return mAutoThumbSize; } // until the host sets one
    UI_ControlView* GetSliderThumb() { return ChildGetAs<UI_ControlView>(0, /*plain=*/false); }
    UI_ControlView const* GetSliderThumb() const
    {
        return ChildGetAs<UI_ControlView>(0, /*plain=*/false);
    }
    T GetScrollSize(bool page) const;
    T GetDefaultScrollSize(bool page) const;

    // UI_Node
    void UI_SizeChanged(RectT<float> const& bounds) override;
    void UI_FocusChanged(ui::FocusChangeReason reason) override;

    // UI_ControlView
    void KnownValueStateChanged() override;

private:
    float AlongTrack_(PointT<float> const& point) const { return mHorizontal ? point.x : point.y; }
    T GetFreeLength_() const; // of the extent, beside the value range
    T GetThumbPercent_() const;
    T GetNearestTick_(T value) const;
    bool Press_(ui::UI_Node* target, ui::MouseEvent const& event);
    bool IsOnOverhang_(PointT<float> const& point) const;
    void TurnWheel_(ui::MouseEvent const& event);
    template <class Change> void ChangeByUser_(Change change);

    bool mHorizontal;
    bool mAutoThumbSize = true;
    Range_ mValueRange{0, 0};
    T mLengthByOwner = 0; // of that range, which people may change, too
    Range_ mExtent{0, 0};
    T mPageSize = 0;
    T mLineSize = 0;
    SliderBackgroundClickBehavior mLeftClickBehavior = kSliderBackgroundClick_Page;
    SliderBackgroundClickBehavior mRightClickBehavior = kSliderBackgroundClick_None;
    bool mAltIsRightClick = false;
    std::vector<float> mTicks;
    bool mSnapOnTicks = true;
    SnapFunction mDoSnapToTicks;
    bool mKeyboardAlternateIncrement = false;
    bool mSnapToIntegralValues = false;
    float mSlideableDrawInsetPercent = 0.5f;
    bool mIgnoreOverhangClicks = false;
    T mShiftIncrement = 10;
    T mCmdIncrement = 0.1f;
    T mOptionIncrement = 1;
    bool mShiftIsFactor = false;
    bool mCmdIsFactor = false;
    bool mOptionIsFactor = false;
    bool mCenterTick = false;
    bool mSnapLinesOnThumbScroll = false;
};

extern template class UI_SliderT<float>;
extern template class UI_SliderT<double>;

} // namespace zylui::controls
