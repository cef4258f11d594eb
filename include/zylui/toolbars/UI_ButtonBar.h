#pragma once

#include "zylui/controls/UI_Button.h"

namespace zylui::controls {

class UI_ButtonChangedMessage;

// A row of texts or pictures, each of which stands for a number. The chosen one is the value; it is
// unknown at first. With SetWantsKeyboardFocus(true) the arrow keys choose, too.
//
//     mSide = new UI_ButtonBar;
//     mSide->AddTextButton(L"Left", 0);
//     mSide->AddTextButton(L"Right", 1);
//     mSide->UI_SetLocalRectF({10, 10, mSide->GetButtonbarWidth(), mSide->GetButtonbarHeight()});
//     mSide->NotifyWhenChanged(Callback([this] { Align(mSide->GetValue()); }));
class ZYLUI_API UI_ButtonBar : public UI_ControlView, public UI_ColorChangeSupport {
public:
    UI_ButtonBar();

    double GetValue() const { return mValue; }

    // What the buttons need, as far as they are there
    float GetButtonbarWidth() const;
    float GetButtonbarHeight() const;

    void UI_SetEnabled(bool enabled); // all buttons as well

    // UI_Node
    bool UI_HitTest(PointT<float> const& point) const override;
    void UI_Draw(drawbot::Drawbot* drawbot) const override; // the buttons don't draw themselves
    void UI_Invalidate(RectT<Long32> const* rect, Flags<ULong32> flags) override; // the whole bar
    bool UI_InvalidateOnMouseOverChange(bool) const override { return !IsDisabled(); }
    bool UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event) override;
    bool UI_GainKeyboardFocus(ui::FocusChangeReason reason) override;

    // AccessibleObject
    bool Acc_GetName(UTF16String& name) const override; // the tool tip, else a label gives one
    bool Acc_GetValue(UTF16String& value) const override; // the name of the chosen button

    // UI_ControlView
    void SetValueUnknown() override;

    // Tells nobody. A value that no button has changes nothing.
    virtual void SetValue(double value);
    virtual void UI_SetButtonEnabled(double value, bool enabled);

    virtual boost::intrusive_ptr<UI_Button> AddTextButton(UTF16String const& text, double value);
    // The picture must be there already, for the button is as large as that.
    virtual boost::intrusive_ptr<UI_Button> AddImageButton(
        ui::ConstMessageCallback const& imageSupply, double value);

protected:
    // UI_Node
    void UI_SizeChanged(RectT<float> const& bounds) override;
    void UI_FocusChanged(ui::FocusChangeReason reason) override;

    void SelectionChanged(UI_ButtonChangedMessage* message);

private:
    struct Entry_ {
        boost::intrusive_ptr<UI_Button> button;
        double value;
    };
    using Entries_ = std::vector<Entry_>;

    void AddButton_(
        boost::intrusive_ptr<UI_Button> button, char const* kind, PointT<float> size, double value);
    Entries_::const_iterator FindValue_(double value) const;
    Entries_::const_iterator FindButton_(UI_Button const* button) const;
    void Select_(Entry_ entry);
    void SelectByUser_(Entry_ entry);
    void TellSelectedButton_() const;

    void DrawButton_(Entry_ const& entry, drawbot::Drawbot* drawbot) const;
    void DrawSeparators_(drawbot::Drawbot* drawbot) const;

    double mValue = 0;
    Entries_ mButtons;
    UI_Button* mSelectedButton = nullptr;
    float mNextButtonX = 2;
    Connections mHeard;
};

} // namespace zylui::controls
