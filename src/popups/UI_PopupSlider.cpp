#include "zylui/popups/UI_PopupSlider.h"

#include "DropDown.h"
#include "DropDownPlace.h"
#include "zylui/sliders/UI_Slider.h"
#include "zylui/ui/MouseEvent.h"

#include <cmath>
#include <limits>

namespace zylui::controls {

using ui::PointerEvent;
using zylcore::utility::HoldIfCounted;

// Those who follow the slider hear of the value that comes back like of any other change.
class UI_PopupSlider::InnerSlider_ : public UI_Slider {
public:
    InnerSlider_()
        : UI_Slider(kSliderPointsUp, /*hasBorder=*/false)
    {
        SetExtent({0, 100});
        SetValue(50);
    }

    // Fields without limits have the last numbers that there are.
    bool HasLimits() const
    {
        auto const isLimit = [](double value) {
            return std::abs(value) < std::numeric_limits<double>::max();
        };
        return isLimit(GetExtent().first) && isLimit(GetExtent().second);
    }

    void KeepValue() { mKept = GetState_(); }
    bool HasNewValue() const { return GetState_() != mKept; }
    void RestoreValue()
    {
        if (!HasNewValue())
            return;
        ChangeInOneStep_([this] {
            GoBackTo_(mKept);
            return true;
        });
    }

private:
    State_ mKept;
};

UI_PopupSlider::UI_PopupSlider(int popupWidth, int popupHeight)
    : mSlider(new InnerSlider_)
    , mPopupWidth(popupWidth)
    , mPopupHeight(popupHeight)
    , mDropDown(new DropDown(*this, [this] {
        return new DropDownWindow(
            UI_GetDrawSupplier(), *this, "UI_SliderPopupWindow", *mSlider,
            [this](bool cancelled) { PopupWindowClosing(cancelled); }, /*hasFrame=*/true);
    }))
{
    UI_SetNodeID("UI_PopupSlider");
    SetAllowMouseScroll(false); // the wheel is for what is around the button
}

UI_PopupSlider::~UI_PopupSlider() = default;

boost::intrusive_ptr<UI_Slider> UI_PopupSlider::GetSlider() const
{
    return mSlider;
}

double UI_PopupSlider::GetValue() const
{
    return mSlider->GetValue();
}

void UI_PopupSlider::DoPopupMenu(Flags<unsigned char>)
{
    if (mDropDown->IsOpen() || IsClickThatClosed_())
        return;
    auto const keepAlive = HoldIfCounted(this);
    CallFunction(mPreCallback);
    if (!CanOpen_() || mDropDown->IsOpen() || !mSlider->HasLimits())
        return;

    mSlider->KeepValue();
    mSlider->SetWantsKeyboardFocus(true);
    mSlider->UI_Show(true);
    PointT<float> const size{float(mPopupWidth), float(mPopupHeight)};
    mDropDown->Open(FindDropDownPlace(*this, {size, /*isAbove=*/false, /*isAtRight=*/true}),
        /*takesFocus=*/true);
}

void UI_PopupSlider::PopupWindowClosing(bool cancelled)
{
    if (!mDropDown->IsOpen())
        return;
    auto const keepAlive = HoldIfCounted(this);
    mSlider->UI_Show(false); // which ends a drag
    if (cancelled)
        mSlider->RestoreValue();
    bool const changesNothing = !mSlider->HasNewValue() && !GetAlwaysNotify();
    mDropDown->Close(cancelled || changesNothing, /*takesFocus=*/true);
}

bool UI_PopupSlider::Acc_GetValue(UTF16String& value) const
{
    return GetSlider()->Acc_GetValue(value);
}

void UI_PopupSlider::ItemHandledMouseEventFunction(ui::MouseEvent const& event)
{
    if (event.IsAction(PointerEvent::kActionDown) || event.IsAction(PointerEvent::kActionUp))
        PopupWindowClosing(/*cancelled=*/false);
}

} // namespace zylui::controls
