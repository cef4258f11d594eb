#include "ColorPickerCapture.h"

#include "zylcore/errors/ErrorManager.h"
#include "zylui/panels/UI_ColorPickerControlsContainer.h"
#include "zylui/ui/KeyboardEvent.h"

namespace zylui::sharedui {

using ui::PointerEvent;

ColorPickerCapture::ColorPickerCapture(ColorPickerGradientView* view,
    UI_ColorPickerControlsContainer& panel, ui::MouseEvent const& press)
    : ChangeCapture(view, press)
    , mPanel(&panel)
    , mBefore(panel.GetConstModel())
    , mPoint(view->GetMarker())
{
    SetEndsInPlace(); // the owner may close the picker with the first colour that it hears
}

ColorPickerCapture::~ColorPickerCapture() = default;

ColorPickerGradientView& ColorPickerCapture::GetView() const
{
    return static_cast<ColorPickerGradientView&>(*GetNode());
}

void ColorPickerCapture::Pick(PointT<float> const& point, Flags<unsigned char> modifiers)
{
    mHasPicked = true;
    mPoint = GetView().Confine(point);
    GetView().SetViewCoords(mPoint);
    if (GetView().IsChanging()) // else an owner who heard of the colour has ended it
        GetView().ContinueInteractiveChange(modifiers);
}

// A press alone picks nothing; a release picks where the pointer never moved.
bool ColorPickerCapture::DoMouseEvent(ui::MouseEvent const& event)
{
    if (event.IsAction(PointerEvent::kActionMouseOver))
        return true;
    bool const isRelease = event.IsEndDragEvent(GetInitialMouseEvent());
    if (!isRelease && !event.IsAction(PointerEvent::kActionMove))
        return false;
    bool const hasMoved = GetView().Confine(event.GetPosition())
        != GetView().Confine(GetPreviousMouseEvent().GetPosition());
    if (isRelease && (hasMoved || !mHasPicked))
        mRelease = event;
    else if (hasMoved)
        Pick(event.GetPosition(), event.GetModKey());
    return !isRelease;
}

// The button is up before the owner hears of the last pick, and may do as it likes.
void ColorPickerCapture::End()
{
    if (mRelease) {
        zylcore::config::ErrorManager::Get().Run(
            [this] { Pick(mRelease->GetPosition(), mRelease->GetModKey()); });
    }
    ChangeCapture::End();
}

bool ColorPickerCapture::DoKeyboardEvent(ui::KeyboardEvent const& event)
{
    static constexpr std::pair<ui::KeyboardCode, PointT<float>> kDirections[] = {
        {ui::kKeyCodeLeftArrow, {-1, 0}},
        {ui::kKeyCodeRightArrow, {1, 0}},
        {ui::kKeyCodeUpArrow, {0, -1}},
        {ui::kKeyCodeDownArrow, {0, 1}},
    };

    if (!event.IsActionKeyDown())
        return false;
    Flags<unsigned char> const modifiers = event.GetModKey();
    float const step = modifiers.IsSet(ui::kModKeyShift) ? 10
        : modifiers.IsSet(ui::kModKeyControl)            ? 0.1f
                                                         : 1;
    for (auto const& [key, direction] : kDirections) {
        if (event.CompareCode(key)) {
            PointT<float> const point =
                mPoint + PointT<float>(direction.x * step, direction.y * step);
            mHasPicked = true; // also at the edge: the release leaves the marker where it is
            if (GetView().Confine(point) != GetView().Confine(mPoint))
                Pick(point, modifiers);
            return true;
        }
    }
    return false;
}

bool ColorPickerCapture::DoCursor(PointT<float> const&, Flags<unsigned char>)
{
    return GetView().ShowCursor();
}

void ColorPickerCapture::GiveValueBack()
{
    if (mHasPicked) // else a colour that the host has set meanwhile stays
        mPanel->RestoreColor(mBefore);
}

} // namespace zylui::sharedui
