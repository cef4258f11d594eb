#pragma once

#include "zylui/controls/UI_RadioButton.h"

#include <map>
#include <vector>

namespace zylui::controls {

class UI_ControlChangedMessage;

// A press on one of the radio buttons among its children turns the others off, as SetIndex() does.
// NotifyWhenChanged() gets a UI_ButtonChangedMessage from the group for each press. For Tab its
// radio buttons are one stop; the arrow keys move the choice. The focus of the group is that of
// this button. Subclasses see each key of the window first, in UI_DoPreKeyboardEvent().
class ZYLUI_API UI_RadioGroup : public UI_ControlView {
public:
    explicit UI_RadioGroup(bool drawBorder);

    void SetDrawBorder(bool drawBorder) { mDrawBorder = drawBorder; }

    // Lets the arrow keys reach a button that is no child, behind those that are there by now.
    void AssociateRadioButton(boost::intrusive_ptr<UI_RadioButton> const& button);
    boost::intrusive_ptr<UI_RadioButton> GetSelectedRadioButton() const; // null without one

    // By the index among all children; without a button that is on, their number.
    long long GetIndex() const;
    void SetIndex(long long index);

    // Whether Tab stops at this button: at the one with the focus, else at the chosen one, else at
    // the first. True for any that the arrow keys do not reach.
    bool IsTabStop_(UI_RadioButton const& button) const;

    // A button that people turn on does so before anyone hears of it.
    void TurnOffOthers_(UI_RadioButton const& chosen);

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
    bool UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event) override;
    bool UI_WantsKeyboardFocusFromAdvance() const override { return false; } // its buttons do
    bool UI_GainKeyboardFocus(ui::FocusChangeReason reason) override;

    // UI_ControlView
    void SetValueUnknown() override;

    // AccessibleObject
    bool Acc_ProvidesNameForSelf() const override { return true; }
    bool Acc_GetName(UTF16String& name) const override;

protected:
    // UI_Container
    void ChildAdded(boost::intrusive_ptr<ui::UI_Node> child) override;
    void ChildRemoved(boost::intrusive_ptr<ui::UI_Node> child) override;
    void ChildOrderChanged() override;

private:
    using Buttons_ = std::vector<boost::intrusive_ptr<UI_RadioButton>>;

    void RadioChanged(UI_ControlChangedMessage* message);
    void Choose_(UI_RadioButton& chosen, Flags<unsigned char> modifiers);
    void OrderChildren_();
    UI_RadioButton* GetNeighbour_(UI_RadioButton const& button, bool forward) const;

    std::map<ui::UI_Node const*, Connections> mHeard; // of each child
    Buttons_ mButtons; // in the order of the arrow keys
    bool mDrawBorder;
};

} // namespace zylui::controls
