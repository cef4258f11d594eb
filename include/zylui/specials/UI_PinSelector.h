#pragma once

#include "zylui/controls/UI_ControlView.h"
#include "zylui/specials/UI_Pin.h"

#include <vector>

namespace zylui::controls {

enum PinSelectorType : int {
    kNinePins = 0, // corners, middles of the edges and centre
    kFourPins = 1, // corners
};

// The index of a pin, row by row from the upper left. The number after the last pin is none.
enum PinSelectorValueType : int {
    kNoneOfFourPins = 4,
    kNoneOfNinePins = 9,
};

// Lets people choose one pin of a small square frame, such as the point that a picture is scaled
// around. A press takes the nearest one and goes on to the parents; with the focus, the arrow keys
// go from pin to pin. Unknown, no pin is chosen. SetSelectionChangedCallback() tells of choices.
class ZYLUI_API UI_PinSelector : public UI_ControlView {
public:
    using SelectionChangedCallback = boost::function<void(PinSelectorValueType)>;

    static constexpr float kRecommendedSize = 19;

    explicit UI_PinSelector(PinSelectorType type = kNinePins);

    PinSelectorType GetPinSelectorType() const { return mType; }
    PinSelectorValueType GetSelection() const { return mSelection; }
    void SetSelection(PinSelectorValueType selection); // std::out_of_range without such a pin
    PinSelectorValueType ConvertToValueType(Long32 index) const
    {
        return static_cast<PinSelectorValueType>(index);
    }

    // Hears of every press, also on the pin that is chosen.
    SelectionChangedCallback GetSelectionChangedCallback() const { return mSelectionChanged; }
    void SetSelectionChangedCallback(SelectionChangedCallback callback);

    // UI_Node
    void UI_SetLocalRectF(RectT<float> const& frame) override;
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
    bool UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event) override;

    // AccessibleObject
    bool Acc_GetValue(UTF16String& value) const override;

protected:
    // UI_Node
    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;

    // UI_ControlView
    void KnownValueStateChanged() override;

private:
    PinSelectorValueType GetNoSelection_() const;
    void MarkSelection_(PinSelectorValueType selection);
    void ChooseByUser_(Long32 index);

    PinSelectorType mType;
    std::vector<boost::intrusive_ptr<UI_Pin>> mPins;
    PinSelectorValueType mSelection;
    SelectionChangedCallback mSelectionChanged;
};

} // namespace zylui::controls
