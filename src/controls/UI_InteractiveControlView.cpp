#include "zylui/controls/UI_InteractiveControlView.h"

#include "ui/AnsweringPeople.h"
#include "ui/TypingKeeper.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylcore/numbers/Numbers.h"
#include "zylcore/objects/ScAtEnd.h"
#include "zylcore/objects/ScIncDec.h"
#include "zylui/controls/ControlMessages.h"

#include <cmath>
#include <utility>

namespace zylui::controls {

using Message = UI_InteractiveControlChangedMessage;
using zylcore::utility::HoldIfCounted;

UI_InteractiveControlView::UI_InteractiveControlView()
{
    UI_SetNodeID("UI_InteractiveControlView");
}

UI_InteractiveControlView::~UI_InteractiveControlView() = default; // here like PointerEvent's

void UI_InteractiveControlView::NotifyWhenChangedInteractively(ui::MessageCallback callback)
{
    mInteractiveCallbacks.Add(callback);
}

SetBy UI_InteractiveControlView::GetSetter_() const
{
    if (mTellingStep > 0 || ui::IsAnsweringStep())
        return SetBy::kAnswer;
    return ui::IsAnsweringAs(*this) ? SetBy::kPeople : SetBy::kOwner;
}

void UI_InteractiveControlView::BeginInteractiveChange()
{
    if (std::exchange(mPhase, kChanging_) == kChanging_)
        return;
    mHasStepped = false;
    // One who fails as it begins or ends keeps it from nobody: all hear of both.
    auto const keepAlive = HoldIfCounted(this);
    Message message(Message::kBeginChange, Flags<unsigned char>(), *this);
    mInteractiveCallbacks.Tell(&message);
}

void UI_InteractiveControlView::ContinueInteractiveChange(Flags<unsigned char> modifiers)
{
    Message message(Message::kContinueChange, modifiers, *this);
    ContinueInteractiveChange(&message);
}

void UI_InteractiveControlView::ContinueInteractiveChange(Message* message)
{
    auto const keepAlive = HoldIfCounted(this);
    zylcore::utility::ScIncDec<int> const telling(&mTellingStep);
    ScMessageOf const own(*this, *message);
    if (!AcceptStep_(*message))
        return;
    ui::ScTellingStep const answeredLater;
    mHasStepped = true;
    mInteractiveCallbacks.Call(message);
}

void UI_InteractiveControlView::FinishWithNewValue_()
{
    auto const keepAlive = HoldIfCounted(this);
    FinishInteractiveChange();
    FinishedUserChange();
}

void UI_InteractiveControlView::EndInteractiveChange_(bool cancelled)
{
    if (mPhase != kChanging_)
        return;
    auto const keepAlive = HoldIfCounted(this);
    mPhase = kEnding_;
    Message message(
        cancelled ? Message::kCancelChange : Message::kFinishChange, Flags<unsigned char>(), *this);
    mInteractiveCallbacks.Tell(&message);
    if (mPhase == kEnding_) // else someone has begun the next one
        mPhase = kNoChange_;
}

void UI_InteractiveControlView::ChangeInOneStep_(
    SetNewValue_ const& set, Flags<unsigned char> modifiers)
{
    Message step(Message::kContinueChange, modifiers, *this);
    ChangeInOneStep_(set, step);
}

// Whatever its listeners do or throw, the change begins and ends once.
void UI_InteractiveControlView::ChangeInOneStep_(SetNewValue_ const& set, Message& step)
{
    auto const keepAlive = HoldIfCounted(this);
    bool isNew = false;
    auto const setValue = [&] { isNew = set(); };
    if (IsChanging_()) {
        SetByPeople_(setValue);
        if (isNew && !mIsSetting) // else it is a part of a step
            ContinueInteractiveChange(&step);
        return;
    }
    if (!ui::TypingKeeper::Get().TellBefore(*this)) // when the wheel turns it, say
        return;
    auto const run = [](auto const& tell) { zylcore::config::ErrorManager::Get().Run(tell); };
    BeginInteractiveChange();
    run([&] { SetByPeople_(setValue); });
    if (!isNew)
        return CancelInteractiveChange();
    run([&] { FinishedUserChange(); });
    run([&] {
        if (IsChanging_()) // the owner may have ended it
            ContinueInteractiveChange(&step);
    });
    FinishInteractiveChange();
}

void UI_InteractiveControlView::SetByPeople_(std::function<void()> const& set)
{
    auto const keepAlive = HoldIfCounted(this);
    zylcore::utility::ScAtEnd const done(
        [this, before = std::exchange(mIsSetting, true)] { mIsSetting = before; });
    set();
}

bool UI_InteractiveControlView::PutNumber_(
    UTF16String const& text, std::function<bool(double)> const& set)
{
    double const number = zylcore::utility::StringToNumber(text, Flags<unsigned short>());
    if (IsDisabled() || std::isnan(number))
        return false;
    ChangeInOneStep_([&] { return set(number); });
    return true;
}

void UI_InteractiveControlView::FinishedUserChange()
{
    auto const keepAlive = HoldIfCounted(this);
    ui::ScAnswering const owners(nullptr);
    SendValueChangedMessage();
    Acc_GetAccessibilityHandler().NotifyAccessibleEvent(accessibility::kAccEventValueChange);
}

void UI_InteractiveControlView::PassOn_(Message& message)
{
    auto const keepAlive = HoldIfCounted(this);
    switch (message.GetChangeMessage()) {
    case Message::kBeginChange:
        return BeginInteractiveChange();
    case Message::kContinueChange:
        return ContinueInteractiveChange(&message);
    case Message::kFinishChange:
        return FinishInteractiveChange();
    case Message::kCancelChange:
        return CancelInteractiveChange();
    }
}

void UI_InteractiveControlView::ForwardInteractiveControlMessageFromChild(Message* message)
{
    auto const keepAlive = HoldIfCounted(this);
    PassOn_(*message);
    if (message->GetChangeMessage() == Message::kFinishChange)
        FinishedUserChange();
}

void UI_InteractiveControlView::FollowPart_(
    UI_InteractiveControlView& part, Connections& heard, AcceptChange_ const& accept)
{
    part.NotifyWhenChangedInteractively(heard.Add([this, accept](Message* message) {
        auto const keepAlive = HoldIfCounted(this);
        if (accept(*message))
            PassOn_(*message);
    }));
    part.NotifyWhenChanged(heard.Add([this, &part, accept] {
        auto const keepAlive = HoldIfCounted(this);
        Message step(Message::kContinueChange, Flags<unsigned char>(), part);
        if (part.IsChanging_()) // a change in one step, which it tells next
            accept(step);
        FinishedUserChange();
    }));
}

// The scope of a change

using ScChange = UI_InteractiveControlView::ScBeginAndEndInteractiveChange;

ScChange::ScBeginAndEndInteractiveChange(UI_InteractiveControlView* control)
    : mControl(control)
    , mKeepAlive(HoldIfCounted(control))
{
    control->BeginInteractiveChange();
}

ScChange::~ScBeginAndEndInteractiveChange()
{
    if (!mFinished)
        mControl->CancelInteractiveChange();
}

void ScChange::Finish()
{
    if (mFinished)
        return;
    mFinished = true;
    mControl->FinishInteractiveChange();
}

} // namespace zylui::controls
