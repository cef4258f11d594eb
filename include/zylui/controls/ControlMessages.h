#pragma once

#include "zylcore/objects/CheckedDynamicCast.h"
#include "zylui/controls/ControlTypes.h"
#include "zylui/ui/MessageT.h"
#include "zylui/ui/MouseEvent.h"

#include <type_traits>

namespace zylui::drawbot {
class ImageInterface;
class SupplierInterface;
} // namespace zylui::drawbot

// What controls tell their owners. A control whose child sends a message may pass it on as its own;
// then it is the control that the message names.
namespace zylui::controls {

class UI_ControlView;

class ZYLUI_API UI_ControlMessage : public ui::MessageT<ui::UI_Node> {
public:
    explicit UI_ControlMessage(UI_ControlView& control);

    // A subject of another class, or none, is an error.
    UI_ControlView* GetControl() const;
    template <class Control> Control* GetControlAs() const
    {
        return zylcore::utility::CheckedDynamicCast<Control>(GetSubject());
    }
    void SetControl(UI_ControlView* control);
};

// Passes a child's message on as that of a control. The child's other listeners hear it next.
class ScMessageOf {
public:
    ScMessageOf(UI_ControlView& control, UI_ControlMessage& message)
        : mMessage(message)
        , mChild(message.GetSubject())
    {
        message.SetControl(&control);
    }
    ~ScMessageOf() { mMessage.SetSubject(mChild); }
    ScMessageOf(ScMessageOf const&) = delete;
    ScMessageOf& operator=(ScMessageOf const&) = delete;

private:
    UI_ControlMessage& mMessage;
    ui::UI_Node* const mChild;
};

class ZYLUI_API UI_ConstControlMessage : public ui::MessageT<ui::UI_Node const> {
public:
    explicit UI_ConstControlMessage(UI_ControlView const& control);

    UI_ControlView const* GetControl() const;
};

// The value changed, or the control was pressed.
class ZYLUI_API UI_ControlChangedMessage : public UI_ControlMessage {
public:
    using UI_ControlMessage::UI_ControlMessage;
};

class ZYLUI_API UI_ButtonChangedMessage : public UI_ControlChangedMessage {
public:
    UI_ButtonChangedMessage(Flags<unsigned char> modifiers, UI_ControlView& control)
        : UI_ControlChangedMessage(control)
        , mModifiers(modifiers)
    {
    }

    Flags<unsigned char> GetModKeys() const { return mModifiers; }

private:
    Flags<unsigned char> mModifiers;
};

// A step of a change that lasts: one begin, any number of continues, then one finish or cancel.
class ZYLUI_API UI_InteractiveControlChangedMessage : public UI_ControlMessage {
public:
    enum ChangeMessage : int {
        kBeginChange = 0,
        kContinueChange = 1,
        kFinishChange = 2,
        kCancelChange = 3,
    };

    UI_InteractiveControlChangedMessage(
        ChangeMessage change, Flags<unsigned char> modifiers, UI_ControlView& control)
        : UI_ControlMessage(control)
        , mChange(change)
        , mModifiers(modifiers)
    {
    }

    ChangeMessage GetChangeMessage() const { return mChange; }
    Flags<unsigned char> GetModKeys() const { return mModifiers; }

private:
    ChangeMessage mChange;
    Flags<unsigned char> mModifiers;
};

class ZYLUI_API UI_InteractiveNumberEditControlChangedMessage
    : public UI_InteractiveControlChangedMessage {
public:
    enum ChangeType : int {
        kChangeStepped = 0, // by arrow keys, a drag or the unit
        kChangeCommitted = 1, // by an edit or new limits
        kChangeWheel = 2,
    };

    UI_InteractiveNumberEditControlChangedMessage(ChangeMessage change,
        Flags<unsigned char> modifiers, UI_ControlView& control, ChangeType type)
        : UI_InteractiveControlChangedMessage(change, modifiers, control)
        , mType(type)
    {
    }

    ChangeType GetChangeType() const { return mType; }

private:
    ChangeType mType;
};

// Asks the owner for the picture to draw now. The owner keeps the image.
class ZYLUI_API UI_PictureSupplyMessage : public UI_ConstControlMessage {
public:
    UI_PictureSupplyMessage(Flags<ULong32> state, UI_ControlView const& control,
        Flags<unsigned char> modifiers, drawbot::SupplierInterface const* supplier)
        : UI_ConstControlMessage(control)
        , mState(state)
        , mModifiers(modifiers)
        , mSupplier(supplier)
    {
    }

    Flags<ULong32> GetStateFlags() const { return mState; } // ControlState
    void SetStateFlags(Flags<ULong32> state) { mState = state; }
    drawbot::ImageInterface const* GetImage() const { return mImage; }
    void SetImage(drawbot::ImageInterface const* image) { mImage = image; }
    Flags<unsigned char> GetModKeys() const { return mModifiers; }
    drawbot::SupplierInterface const* GetDrawSupplier() const; // the control's own if none is given

private:
    Flags<ULong32> mState;
    drawbot::ImageInterface const* mImage = nullptr;
    Flags<unsigned char> mModifiers;
    drawbot::SupplierInterface const* mSupplier;
};

class ZYLUI_API UI_HoverMessage : public UI_ControlMessage {
public:
    UI_HoverMessage(UI_ControlView& control, ui::MouseEvent const& event)
        : UI_ControlMessage(control)
        , mEvent(event)
    {
    }

    bool IsAction(ui::PointerEvent::Action action) const { return mEvent.IsAction(action); }

private:
    ui::MouseEvent mEvent;
};

} // namespace zylui::controls
