#pragma once

#include "zylui/controls/Draft.h"
#include "zylui/controls/UI_ControlView.h"

#include <boost/noncopyable.hpp>

#include <functional>

namespace zylui::controls {

template <class Field> class LinkedNumberT;
class UI_InteractiveControlChangedMessage;

// The base of controls with a value that people change, by a drag or in one step.
// NotifyWhenChangedInteractively() gets a UI_InteractiveControlChangedMessage for each step, from
// the beginning to the end; NotifyWhenChanged() gets the result, and nothing of a change that was
// cancelled.
//
// What people drag is theirs until they let go. Owners may refresh at any time, but only their
// answer to a step shows then. For that a control of the host's own begins its SetValue() with
//
//     if (IsChanging_() && GetSetter_() == SetBy::kOwner)
//         return;
//
// The result of a drag or of what people type comes after the end. A change in one step, such as by
// a key, the wheel or a choice, tells its result before that step.
class ZYLUI_API UI_InteractiveControlView : public UI_ControlView {
public:
    class ScBeginAndEndInteractiveChange;

    UI_InteractiveControlView();
    ~UI_InteractiveControlView() override;

    void NotifyWhenChangedInteractively(ui::MessageCallback callback);

    // Who calls a setter for owners just now. Inside, that is handed on as an argument.
    SetBy GetSetter_() const;

protected:
    friend class ChangeCapture;
    template <class Field> friend class LinkedNumberT;
    friend class UI_TestingSupport;

    std::size_t InteractiveCallbackSize() const { return mInteractiveCallbacks.size(); }
    bool IsChangePending() const { return mPhase != kNoChange_; } // until all have heard the end
    bool IsChanging_() const { return mPhase == kChanging_; } // until the first hears the end

    // Whether the present change, or else the last, has gone on since its beginning
    bool HasStepped_() const { return mHasStepped; }

    // Each change begins and ends once, also when a child that fails or goes tells of it again.
    void BeginInteractiveChange();
    void ContinueInteractiveChange(Flags<unsigned char> modifiers);
    void ContinueInteractiveChange(UI_InteractiveControlChangedMessage* message); // a child's too
    // Takes over what people have done before their owner hears of the step. False if they have
    // made no value of an unknown one, of which he hears nothing.
    virtual bool AcceptStep_(UI_InteractiveControlChangedMessage& /*step*/) { return true; }
    void FinishInteractiveChange() { EndInteractiveChange_(/*cancelled=*/false); }
    void CancelInteractiveChange() { EndInteractiveChange_(/*cancelled=*/true); }
    void FinishWithNewValue_(); // and tells of that

    // A change in one step, such as by a key, or a part of the one that is under way. The function
    // only sets the value, and answers whether it is a new one:
    //     ChangeInOneStep_([&] { return SetPage(page); }, event.GetModKey());
    using SetNewValue_ = std::function<bool()>;
    void ChangeInOneStep_(
        SetNewValue_ const& set, Flags<unsigned char> modifiers = Flags<unsigned char>());
    void ChangeInOneStep_(SetNewValue_ const& set, UI_InteractiveControlChangedMessage& step);

    // What people choose goes through the setter that hosts override, as they may round it or keep
    // something else. The function calls that, and the control tells of the step afterwards.
    void SetByPeople_(std::function<void()> const& set);
    bool IsSetByPeople_() const { return mIsSetting; }

    // For Acc_PutValue(): the number in the text, which the function sets. It answers whether that
    // is a new value.
    bool PutNumber_(UTF16String const& text, std::function<bool(double)> const& set);

    // After a change by the user: tells the owners and assistive programs of the new value.
    void FinishedUserChange();

    // Makes the changes of a part those of this control. First the function takes the value over,
    // and answers whether there is something to tell.
    using AcceptChange_ = std::function<bool(UI_InteractiveControlChangedMessage& message)>;
    void FollowPart_(
        UI_InteractiveControlView& part, Connections& heard, AcceptChange_ const& accept);
    void PassOn_(UI_InteractiveControlChangedMessage& message);

    // Likewise for a child that tells nothing of its results: each change that it finishes is one.
    void ForwardInteractiveControlMessageFromChild(UI_InteractiveControlChangedMessage* message);

private:
    enum Phase_ : unsigned char { kNoChange_, kChanging_, kEnding_ };

    void EndInteractiveChange_(bool cancelled);

    MessageCallbacks_ mInteractiveCallbacks;
    Phase_ mPhase = kNoChange_;
    bool mHasStepped = false;
    bool mIsSetting = false; // for people, and the step is told next
    int mTellingStep = 0;
};

// A change made in one step. It is cancelled when the scope ends without Finish().
class ZYLUI_API UI_InteractiveControlView::ScBeginAndEndInteractiveChange
    : private boost::noncopyable {
public:
    explicit ScBeginAndEndInteractiveChange(UI_InteractiveControlView* control);
    ~ScBeginAndEndInteractiveChange();

    void Finish();

private:
    bool mFinished = false;
    UI_InteractiveControlView* mControl;
    boost::intrusive_ptr<UI_InteractiveControlView> mKeepAlive;
};

} // namespace zylui::controls
