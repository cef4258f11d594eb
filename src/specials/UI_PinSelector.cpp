#include "zylui/specials/UI_PinSelector.h"

#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/ui/MouseEvent.h"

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
    std::size_t const count = GetPinsPerRow(mType) * GetPinsPerRow(mType);
    for (std::size_t i = 0; i < count; ++i)
        mPins.emplace_back(new UI_Pin(static_cast<Long32>(i)));
    mSelection = GetNoSelection();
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

PinSelectorValueType UI_PinSelector::GetNoSelection() const
{
    return ConvertToValueType(static_cast<Long32>(mPins.size()));
}

void UI_PinSelector::SetSelection(PinSelectorValueType selection)
{
    if (static_cast<std::size_t>(selection) > mPins.size())
        throw std::out_of_range("No pin has this index.");
    MarkSelection(selection);
    SetValueKnown();
}

void UI_PinSelector::MarkSelection(PinSelectorValueType selection)
{
    mSelection = selection;
    for (auto const& pin : mPins)
        pin->SetPinSelected(pin->GetIndex() == selection);
    UI_InvalidateAll();
}

void UI_PinSelector::KnownValueStateChanged()
{
    if (IsValueUnknown())
        MarkSelection(GetNoSelection());
}

void UI_PinSelector::SetSelectionChangedCallback(SelectionChangedCallback callback)
{
    mSelectionChanged = callback;
}

// Mouse

bool UI_PinSelector::UI_DoMouseEvent(ui::UI_Node*, ui::MouseEvent const& event)
{
    if (IsDisabled())
        return false;
    SendHover(event);
    if (!event.IsAction(ui::PointerEvent::kActionDown) || !event.IsButton(ui::kLeftButton))
        return false;
    UI_Pin const* const pin = FindNearestPin(event.GetPosition());
    if (!pin)
        return false;
    SetSelection(ConvertToValueType(pin->GetIndex()));
    SelectionChangedCallback const changed = mSelectionChanged; // may put another in its place
    if (changed)
        changed(mSelection);
    return false;
}

UI_Pin const* UI_PinSelector::FindNearestPin(PointT<float> const& point) const
{
    UI_Pin const* nearest = nullptr;
    float distance = kRecommendedSize * kRecommendedSize;
    for (auto const& pin : mPins) {
        float const own = Distance(point, pin->GetLocalRectF().GetCenter());
        if (own < distance) {
            nearest = pin.get();
            distance = own;
        }
    }
    return nearest;
}

// Look

// Lines join the pins along the frame.
void UI_PinSelector::UI_Draw(drawbot::Drawbot* drawbot) const
{
    ui::UI_Color const firstColor = IsDisabled() ? ui::kColorPinDisabled : ui::kColorPin;
    UI_Pin::DrawPinParameters const look{
        GetThemeColor(firstColor + 1), GetThemeColor(firstColor + 2), GetThemeColor(firstColor)};

    if (!mPins.empty()) {
        RectT<float> frame = mPins.front()->GetLocalRectF();
        frame.Union(mPins.back()->GetLocalRectF()).InsetUniform((kPinSize - 1) / 2);
        utils::DrawOutline(
            drawbot, frame, look.mFrameColor, /*radius=*/0, utils::kAllEdges, /*width=*/1);
    }
    for (auto const& pin : mPins)
        pin->DrawPin(look, drawbot);
}

} // namespace zylui::controls
