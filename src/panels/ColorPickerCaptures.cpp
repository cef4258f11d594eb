#include "zylui/panels/ColorPickerCaptures.h"

#include "ui/ArrowKeys.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylui/panels/UI_ColorPickerControlsContainer.h"

namespace zylui::sharedui {

using ui::PointerEvent;

ColorPickerCapture_::ColorPickerCapture_(ColorPickerGradientView* view, ui::MouseEvent const& press)
    : ChangeCapture(view, press)
    , mPanel(ui::FindParentNodeOfType<UI_ColorPickerControlsContainer>(view, false))
    , mBefore(mPanel->GetConstModel())
    , mPoint(view->GetMarker_())
{
}

ColorPickerCapture_::~ColorPickerCapture_() = default;

ColorPickerGradientView& ColorPickerCapture_::GetView_() const
{
    return static_cast<ColorPickerGradientView&>(*GetNode());
}

void ColorPickerCapture_::RestoreValue_()
{
    mPanel->RestoreColor_(mBefore);
}

bool ColorPickerCapture_::DoCursor(PointT<float> const& point, Flags<unsigned char> modifiers)
{
    return GetView_().UI_DoCursor(&GetView_(), point, modifiers) || GetView_().ShowCursor_();
}

void ColorPickerCapture_::Pick_(PointT<float> const& point, Flags<unsigned char> modifiers)
{
    mHasPicked = true;
    mPoint = GetView_().Confine_(point);
    GetView_().SetViewCoords(mPoint);
    if (GetView_().IsChanging_()) // else an owner who heard of the colour has ended it
        GetView_().ContinueInteractiveChange(modifiers);
}

// A press alone picks nothing; a release picks where the pointer never moved.
bool ColorPickerCapture_::DoMouseEvent(ui::MouseEvent const& event)
{
    if (event.IsAction(PointerEvent::kActionMouseOver))
        return true;
    bool const isRelease = event.IsEndDragEvent(GetInitialMouseEvent());
    if (!isRelease && !event.IsAction(PointerEvent::kActionMove))
        return false;
    bool const hasMoved = GetView_().Confine_(event.GetPosition())
        != GetView_().Confine_(GetPreviousMouseEvent().GetPosition());
    if (isRelease && (hasMoved || !mHasPicked))
        mRelease = event;
    else if (hasMoved)
        Pick_(event.GetPosition(), event.GetModKey());
    return !isRelease;
}

// The button is up before the owner hears of the last pick, and may do as it likes.
void ColorPickerCapture_::End()
{
    if (mRelease) {
        zylcore::config::ErrorManager::Get().Run(
            [this] { Pick_(mRelease->GetPosition(), mRelease->GetModKey()); });
    }
    ChangeCapture::End();
}

bool ColorPickerCapture_::DoKeyboardEvent(ui::KeyboardEvent const& event)
{
    PointT<float> const way = ui::GetArrowWay(event);
    if (way == PointT<float>())
        return false;
    Flags<unsigned char> const modifiers = event.GetModKey();
    float const step = modifiers.IsSet(ui::kModKeyShift) ? 10
        : modifiers.IsSet(ui::kModKeyControl)            ? 0.1f
                                                         : 1;
    PointT<float> const point = mPoint + PointT<float>(way.x * step, way.y * step);
    mHasPicked = true; // also at the edge: the release leaves the marker where it is
    if (GetView_().Confine_(point) != GetView_().Confine_(mPoint))
        Pick_(point, modifiers);
    return true;
}

} // namespace zylui::sharedui
