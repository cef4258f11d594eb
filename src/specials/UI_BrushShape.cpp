#include "zylui/specials/UI_BrushShape.h"

#include "ui/ArrowKeys.h"
#include "zylcore/numbers/Numbers.h"
#include "zylui/utility/StringUtils.h"

#include <cmath>

namespace zylui::controls {

using ui::PointerEvent;

namespace {

constexpr double kDegrees = 57.29577951308232;

} // namespace

// Drags

BrushShapeCapture::BrushShapeCapture(
    UI_BrushShape* shape, ui::MouseEvent const& press, bool changesRoundness)
    : ChangeCapture(shape, press)
    , mChangesRoundness(changesRoundness)
    , mAngle(shape->mAngle)
    , mRoundness(shape->mRoundness)
{
}

boost::intrusive_ptr<UI_BrushShape> BrushShapeCapture::GetBrushShape() const
{
    return zylcore::utility::CheckedDynamicCast<UI_BrushShape>(GetNode().get());
}

// A press beside the handles turns the arrow there first.
void BrushShapeCapture::Begin()
{
    ui::MouseEvent const& press = GetInitialMouseEvent();
    auto const shape = GetBrushShape();
    if (BeginChange_() && !mChangesRoundness && shape->TurnTo_(press))
        shape->ContinueInteractiveChange(press.GetModKey());
}

bool BrushShapeCapture::DoMouseEvent(ui::MouseEvent const& event)
{
    if (!event.IsAction(PointerEvent::kActionMove))
        return false;
    auto const shape = GetBrushShape();
    mChangesRoundness ? shape->MoveHandleTo_(event) : void(shape->TurnTo_(event));
    shape->ContinueInteractiveChange(event.GetModKey());
    return true;
}

void BrushShapeCapture::RestoreValue_()
{
    auto const shape = GetBrushShape();
    mChangesRoundness ? shape->ChangeBrushShapeProperty(mRoundness, shape->mRoundness)
                      : shape->ChangeBrushShapeProperty(mAngle, shape->mAngle);
}

UI_BrushShape::UI_BrushShape()
{
    UI_SetNodeID("UI_BrushShape");
    UI_SetClipToSelfEnabled(true);
    SetAccessibleRole(accessibility::kRoleDial);
}

// Values

bool UI_BrushShape::ChangeBrushShapeProperty(Value_ const& value, Value_& member)
{
    bool const isSame = value.number == member.number && value.isKnown == member.isKnown;
    if (isSame || std::isnan(value.number))
        return false;
    member = value;
    UI_InvalidateAll();
    return true;
}

bool UI_BrushShape::SetAngle(double degrees)
{
    return ChangeBrushShapeProperty({std::clamp(degrees, -180., 180.), true}, mAngle);
}

bool UI_BrushShape::SetRoundness(double percent)
{
    return ChangeBrushShapeProperty({std::clamp(percent, 0., 100.), true}, mRoundness);
}

// Geometry

// An odd size, so that the centre lies on the middle of a unit
PointT<float> UI_BrushShape::GetUsedSize_() const
{
    auto const toOdd = [](float size) {
        float const whole = std::floor(size);
        return std::max(0.f, std::fmod(whole, 2.f) == 0 ? whole - 1 : whole);
    };
    PointT<float> const size = UI_GetLocalRectF(false).GetSize();
    return {toOdd(size.x), toOdd(size.y)};
}

double UI_BrushShape::GetDiameter_() const
{
    PointT<float> const size = GetUsedSize_();
    return std::min(size.x, size.y);
}

double UI_BrushShape::GetShortAxis_() const
{
    return std::floor(mRoundness.number * std::floor(GetRadius() * 8) / 100 + 0.5);
}

// The handles lie opposite each other, and are pressed on whole units.
bool UI_BrushShape::IsOnHandle_(PointT<float> const& point) const
{
    constexpr float kSize = 7;

    auto const getLength = [this](double part) { return std::floor(part * GetShortAxis_() + 0.5); };
    double const direction = mAngle.number / kDegrees;
    PointT<float> const way(
        static_cast<float>(std::floor((getLength(-std::sin(direction)) + 4) / 8)),
        static_cast<float>(std::floor(-(getLength(std::cos(direction)) + 4) / 8)));
    auto const isOn = [&point](PointT<float> const& handle) {
        return RectT<float>(handle.x - 3, handle.y - 3, kSize, kSize).ContainsHalfOpen(point);
    };
    return isOn(GetCenter() + way) || isOn(GetCenter() - way);
}

// Mouse

bool UI_BrushShape::UI_DoMouseEvent(ui::UI_Node*, ui::MouseEvent const& event)
{
    if (IsDisabled())
        return false;
    SendHover(event);
    if (!event.IsAction(PointerEvent::kActionDown) || !event.IsButton(ui::kLeftButton))
        return false;

    UI_GainKeyboardFocus(ui::kFocusMouse);
    if (IsDisabled())
        return true; // by what followed from the loss of the focus elsewhere
    ui::UI_NodeManager::Get()->BeginInputCapture(
        new BrushShapeCapture(this, event, IsOnHandle_(event.GetPosition())));
    return true;
}

bool UI_BrushShape::TurnTo_(ui::MouseEvent const& event)
{
    PointT<float> const way = event.GetPosition() - GetCenter();
    double const angle = std::atan2(-way.y, way.x) * kDegrees;
    bool const snaps = event.GetModKey().IsSet(ui::kModKeyShift);
    return SetAngle(snaps ? std::floor((angle + 7) / 15) * 15 : angle);
}

// The ellipse grows as wide as the pointer is away from its long axis.
void UI_BrushShape::MoveHandleTo_(ui::MouseEvent const& event)
{
    PointT<float> const way = event.GetPosition() - GetCenter();
    double const angle = mAngle.number / kDegrees;
    double const distance = std::abs(std::sin(angle) * way.x + std::cos(angle) * way.y);
    double const roundness = distance / GetRadius() * 100;
    bool const snaps = event.GetModKey().IsSet(ui::kModKeyShift);
    SetRoundness(snaps ? std::floor((roundness + 5) / 10) * 10 : roundness);
}

// Keys

bool UI_BrushShape::UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event)
{
    PointT<float> const way = ui::GetArrowWay(event);
    bool const isShortcut = !event.GetModKey().IsClear(ui::kModKeyControl | ui::kModKeyAlt);
    if (IsDisabled() || way == PointT<float>() || isShortcut)
        return UI_InteractiveControlView::UI_DoKeyboardEvent(target, event);
    bool const isFar = event.GetModKey().IsSet(ui::kModKeyShift);
    ChangeInOneStep_(
        [&] {
            return way.x != 0 ? SetAngle(
                       std::remainder(mAngle.number + way.x * (isFar ? 15 : 1), 360)) // all round
                              : SetRoundness(mRoundness.number - way.y * (isFar ? 10 : 1));
        },
        event.GetModKey());
    return true;
}

// Reading aloud

bool UI_BrushShape::Acc_GetValue(UTF16String& value) const
{
    auto const read = [](Value_ const& shown, UTF16String const& unit) {
        return shown.isKnown
            ? zylcore::utility::NumberToString(shown.number, 0, 0, Flags<unsigned short>()) + unit
            : L"?";
    };
    value = read(mAngle, utility::GetDegreeSymbol()) + L" " + read(mRoundness, L"%");
    return true;
}

} // namespace zylui::controls
