#pragma once

#include "entry/InPlaceEditor.h"
#include "zylui/popups/UI_Popup.h"

#include <boost/noncopyable.hpp>

#include <cstddef>
#include <utility>

namespace zylui::controls {

class PopupChoice;

// The field in which people type over the text of an editable UI_Popup. It becomes a child of the
// popup when they begin. What it says is shown as the popup's choice at each step, and told to the
// owner.
class PopupEdit : private boost::noncopyable {
public:
    // As the owner sets them at the popup, whose header says what they mean
    struct Options {
        UI_Popup::CreateEditFunction create;
        UI_Popup::RemoveEditFunction remove;
        Flags<ULong32> flags;
        ULong32 maximumCharacters = 0;
        std::size_t decimalPlaces = 0;
        bool losesFocusOnPreMouse = false;
        bool scrubs = false;
    };

    PopupEdit(UI_Popup& popup, PopupChoice& choice, bool isNumeric);

    Options& GetOptions() { return mOptions; } // which count from the next opening on
    boost::intrusive_ptr<UI_NumberData> const& GetNumber() const { return mNumber; } // null: texts

    // The child of its name, which a subclass may put in itself. Else null or an error
    UI_TextEdit* Get(bool allowNull) const;
    bool IsOpen() const;
    void Open(ui::FocusChangeReason reason);
    void Remove(bool removeTimer);
    bool DoTimer(Long32 id); // which removes it soon after its end
    RectT<float> GetRect() const; // in the popup

    // From the field to the choice
    void HandleChange(UI_InteractiveControlChangedMessage* message);
    bool HasNewText() const;
    bool HasTyped() const; // or made steps; false once something else is set or chosen
    void ShowTypedChoice(); // the text itself, or the item that it finds
    void ShowTypedText();
    void Search(UTF16String const& text); // shows the item that begins most like it
    bool IsSame(UTF16String const& a, UTF16String const& b) const; // text or number
    long long FindItem(UTF16String const& text) const; // that is the same, or -1

    // From the choice to the field
    void ShowChoice(SetBy by = SetBy::kPeople);
    void SelectText(); // ready for the next typing
    void HandleSetByOwner() { mEditor.HandleSetByOwner(); }

private:
    boost::intrusive_ptr<UI_TextEdit> Make() const;
    void Know(UI_TextEdit& edit);
    void Close(UI_TextEdit& edit);
    void ShowChoiceIn(UI_TextEdit& edit, SetBy by) const;
    bool HasNumberOfItem(UI_TextEdit const& edit) const; // of the present choice
    void LeaveGoneItem();
    Flags<unsigned short> GetPunctuation() const;
    double ReadNumber(UTF16String const& text) const; // equals nothing when it is none

    UI_Popup& mPopup;
    PopupChoice& mChoice;
    Options mOptions;
    boost::intrusive_ptr<UI_NumberData> const mNumber;
    InPlaceEditor mEditor;

    using Place = std::pair<UTF16String, std::pair<std::size_t, std::size_t>>; // and the selection
    Place mLeft; // where people were last
    Place mShown; // by the owner since then
};

} // namespace zylui::controls
