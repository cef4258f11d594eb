#include "zylui/specials/UI_PinSelector.h"

#include "ui/ArrowKeys.h"
#include "zylui/controls/DrawParameters.h"
#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/ui/MouseEvent.h"
#include "zylui/utility/StringUtils.h"

#include <cmath>
#include <stdexcept>

namespace zylui::controls {

namespace {

constexpr float kPinSize = 5;

std::size_t GetPinsPerRow(PinSelectorType type)
{
    return type == kNinePins ? 3 : type == kFourPins ? 2 : 0;
}

} // namespace

UI_PinSelector::UI_PinSelector(PinSelectorType type)
    : mType(type)
{
    UI_SetNodeID("UI_PinSelector");
    UI_SetClipToSelfEnabled(true);
    SetAccessibleRole(accessibility::kRoleSlider);
    std::size_t const count = GetPinsPerRow(mType) * GetPinsPerRow(mType);
    for (std::size_t i = 0; i < count; ++i)
        mPins.emplace_back(new UI_Pin(static_cast<Long32>(i)));
    mSelection = GetNoSelection_();
}

void UI_PinSelector::UI_SetLocalRectF(RectT<float> const& frame)
{
    std::size_t const perRow = GetPinsPerRow(mType);
    auto const getPlace = [perRow](std::size_t place, float size) {
        float const step = std::max(0.f, size - kPinSize) / static_cast<float>(perRow - 1);
        return std::floor(static_cast<float>(place) * step);
    };
    for (std::size_t i = 0; i < mPins.size(); ++i)
        mPins[i]->SetLocalRectF({getPlace(i % perRow, frame.Width()),
            getPlace(i / perRow, frame.Height()), kPinSize, kPinSize});
    UI_ControlView::UI_SetLocalRectF(frame);
}

// Selection

PinSelectorValueType UI_PinSelector::GetNoSelection_() const
{
    return ConvertToValueType(static_cast<Long32>(mPins.size()));
}

void UI_PinSelector::SetSelection(PinSelectorValueType selection)
{
    if (static_cast<std::size_t>(selection) > mPins.size())
        throw std::out_of_range("No pin has this index.");
    MarkSelection_(selection);
    SetValueKnown();
}

void UI_PinSelector::MarkSelection_(PinSelectorValueType selection)
{
    mSelection = selection;
    for (auto const& pin : mPins)
        pin->SetPinSelected(pin->GetIndex() == selection);
    UI_InvalidateAll();
}

void UI_PinSelector::KnownValueStateChanged()
{
    if (IsValueUnknown())
        MarkSelection_(GetNoSelection_());
}

void UI_PinSelector::SetSelectionChangedCallback(SelectionChangedCallback callback)
{
    mSelectionChanged = callback;
}

void UI_PinSelector::ChooseByUser_(Long32 index)
{
    SetSelection(ConvertToValueType(index));
    Acc_GetAccessibilityHandler().NotifyAccessibleEvent(accessibility::kAccEventValueChange);
    CallFunction(mSelectionChanged, mSelection);
}

// Input

bool UI_PinSelector::UI_DoMouseEvent(ui::UI_Node*, ui::MouseEvent const& event)
{
    if (IsDisabled())
        return false;
    SendHover(event);
    if (!event.IsAction(ui::PointerEvent::kActionDown) || !event.IsButton(ui::kLeftButton))
        return false;
    UI_GainKeyboardFocus(ui::kFocusMouse);
    auto const getDistance = [&event](auto const& pin) {
        return Distance(event.GetPosition(), pin->GetLocalRectF().GetCenter());
    };
    auto const nearest = std::min_element(mPins.begin(), mPins.end(),
        [&](auto const& a, auto const& b) { return getDistance(a) < getDistance(b); });
    if (nearest != mPins.end() && IsEnabled()) // else by what followed from the loss of the focus
        ChooseByUser_((*nearest)->GetIndex());
    return false;
}

// Without a pin to start from, the first one is next.
bool UI_PinSelector::UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event)
{
    PointT<float> const way = ui::GetArrowWay(event);
    bool const isShortcut = !event.GetModKey().IsClear(ui::kModKeyControl | ui::kModKeyAlt);
    if (IsDisabled() || mPins.empty() || way == PointT<float>() || isShortcut)
        return UI_ControlView::UI_DoKeyboardEvent(target, event);
    auto const perRow = static_cast<Long32>(GetPinsPerRow(mType));
    auto const step = [perRow](Long32 place, float distance) {
        return std::clamp(place + static_cast<Long32>(distance), 0, perRow - 1);
    };
    Long32 const next = mSelection == GetNoSelection_()
        ? 0
        : step(mSelection / perRow, way.y) * perRow + step(mSelection % perRow, way.x);
    if (next != mSelection)
        ChooseByUser_(next);
    return true;
}

// Reading aloud

bool UI_PinSelector::Acc_GetValue(UTF16String& value) const
{
    static constexpr char const* kPlaces[3][3] = {
        {"$$$/zylui/controls/UI_PinSelector/TopLeft=Top left",
            "$$$/zylui/controls/UI_PinSelector/Top=Top",
            "$$$/zylui/controls/UI_PinSelector/TopRight=Top right"},
        {"$$$/zylui/controls/UI_PinSelector/Left=Left",
            "$$$/zylui/controls/UI_PinSelector/Center=Center",
            "$$$/zylui/controls/UI_PinSelector/Right=Right"},
        {"$$$/zylui/controls/UI_PinSelector/BottomLeft=Bottom left",
            "$$$/zylui/controls/UI_PinSelector/Bottom=Bottom",
            "$$$/zylui/controls/UI_PinSelector/BottomRight=Bottom right"},
    };

    value.clear();
    if (mSelection == GetNoSelection_())
        return true;
    std::size_t const perRow = GetPinsPerRow(mType);
    std::size_t const step = 2 / (perRow - 1); // four pins are the corners
    auto const pin = static_cast<std::size_t>(mSelection);
    value = utility::LocalizeString(kPlaces[pin / perRow * step][pin % perRow * step]);
    return true;
}

// Look

// Lines join the pins along the frame.
void UI_PinSelector::UI_Draw(drawbot::Drawbot* drawbot) const
{
    ui::UI_Color const firstColor = IsDisabled() ? ui::kColorPinDisabled : ui::kColorPin;
    ui::UI_Color const line = DrawParameters(this).IsFocused() ? ui::kColorFocusRing : firstColor;
    UI_Pin::DrawPinParameters const look{
        GetThemeColor(firstColor + 1), GetThemeColor(firstColor + 2), GetThemeColor(line)};

    if (!mPins.empty()) {
        RectT<float> frame = mPins.front()->GetLocalRectF();
        frame.Union(mPins.back()->GetLocalRectF()).InsetUniform((kPinSize - 1) / 2);
        utils::DrawOutline(drawbot, frame, look.mFrameColor);
    }
    for (auto const& pin : mPins)
        pin->DrawPin(look, drawbot);
}

} // namespace zylui::controls
