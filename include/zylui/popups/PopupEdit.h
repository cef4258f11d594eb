#pragma once

#include "zylui/controls/UI_NumberData.h"
#include "zylui/ui/UI_Node.h"

#include <boost/noncopyable.hpp>

#include <memory>
#include <utility>

namespace zylui::controls {

class InPlaceEditor;
class UI_InteractiveControlChangedMessage;
class UI_Popup;
class UI_TextEdit;

// The field in which people type over the text of an editable UI_Popup, which says what the options
// mean. It becomes a child of the popup when they begin, and what it says becomes the value.
class ZYLUI_API PopupEdit : private boost::noncopyable {
public:
    using CreateFunction = boost::shared_ptr<boost::function<UI_TextEdit*(UI_Popup* popup)>>;
    using RemoveFunction =
        boost::shared_ptr<boost::function<void(UI_Popup* popup, UI_TextEdit* edit)>>;

    PopupEdit(UI_Popup& popup, bool isNumeric);
    ~PopupEdit();

    UI_TextEdit* Get(bool allowNull) const; // without one null if that is allowed, else an error
    bool IsOpen() const;
    void Open(ui::FocusChangeReason reason);
    void Remove(bool removeTimer);
    bool DoTimer(Long32 id);
    RectT<float> GetRect() const; // in the popup

    // From the field to the value
    void Follow(UI_InteractiveControlChangedMessage* message);
    bool HasTyped() const; // whether people have
    void TakeText();
    void Search(UTF16String const& text); // for an item that begins with it
    bool IsSame(UTF16String const& a, UTF16String const& b) const; // text or number
    long long FindItem(UTF16String const& text) const; // that is the same, or -1

    // From the value to the field
    void ShowValue() { ShowValueIn(*Get(false)); }
    void ShowValueIn(UI_TextEdit& edit) const;
    void SelectText(); // ready for the next typing

    CreateFunction create;
    RemoveFunction remove;
    Flags<ULong32> flags;
    ULong32 maximumCharacters = 0;
    bool losesFocusOnPreMouse = false;
    bool isManagedByClient = false;
    bool allowsEmpty = false;
    boost::intrusive_ptr<UI_NumberData> const number; // null for texts
    std::size_t decimalPlaces = 0;
    bool scrubs = false;

private:
    boost::intrusive_ptr<UI_TextEdit> Make() const;
    void Close(UI_TextEdit& edit);
    Flags<unsigned short> GetPunctuation() const;
    double ReadNumber(UTF16String const& text) const; // equals nothing when it is none

    UI_Popup& mPopup;
    std::unique_ptr<InPlaceEditor> const mEditor;
};

} // namespace zylui::controls
