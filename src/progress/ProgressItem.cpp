#include "zylui/progress/ProgressItem.h"

#include <tuple>

namespace zylui::utility {

using zylcore::threads::AsyncCallFromMainThread;
using zylcore::threads::CurrentThreadIsMainThread;
using zylcore::threads::DestroyOnMainThread;

ProgressItem::~ProgressItem()
{
    std::vector<ChangedFunction> listeners(mChangedFunctions.begin(), mChangedFunctions.end());
    mChangedFunctions.Forget();
    DestroyOnMainThread(std::make_tuple(
        std::move(listeners), std::move(mCancelationFunction), std::move(mPauseResumeFunction)));
}

// Reports

void ProgressItem::SetProgress(float value, float maximum, UTF16String const& statusMessage)
{
    constexpr float kKeepMaximum = -1;

    Lock_ const lock(mMutex);
    mValue = value;
    if (maximum != kKeepMaximum)
        mMaximum = maximum;
    if (!mStartTime.IsValid())
        mStartTime = CurrentTime();
    mStatusMessage = statusMessage;
    PostReport_();
}

void ProgressItem::SetStatusMessage(UTF16String const& statusMessage)
{
    Lock_ const lock(mMutex);
    mStatusMessage = statusMessage;
    if (mPauseMessage)
        mPauseMessage = statusMessage;
    PostReport_();
}

// Under the lock, so that the last message heard is the last one set.
void ProgressItem::PostReport_()
{
    AsyncCallFromMainThread(
        [self = boost::intrusive_ptr<ProgressItem>(this), message = mStatusMessage] {
            self->mChangedFunctions.Tell(self, message);
        });
}

UTF16String ProgressItem::GetMessageToShow_() const
{
    Lock_ const lock(mMutex);
    return mState == kProgressStatePaused && mPauseMessage ? *mPauseMessage : mStatusMessage;
}

bool ProgressItem::IsComplete() const
{
    Lock_ const lock(mMutex);
    return mState == kProgressStateStopped || (mMaximum > 0 && mValue == mMaximum);
}

void ProgressItem::SetProgressState(ProgressState state)
{
    Lock_ const lock(mMutex);
    mState = state;
    if (state != kProgressStatePaused)
        mPauseMessage.reset();
}

// The host's functions

// The list belongs to the main thread, where listeners may add to it and leave it while they are
// called. A listener from another thread comes into it before the reports that follow.
void ProgressItem::SetProgressItemChangedNotificationFxn(ChangedFunction const& function)
{
    if (CurrentThreadIsMainThread())
        mChangedFunctions.Add(function);
    else
        AsyncCallFromMainThread([self = boost::intrusive_ptr<ProgressItem>(this), function] {
            self->mChangedFunctions.Add(function);
        });
}

bool ProgressItem::DoCancelProgress()
{
    if (!CurrentThreadIsMainThread())
        return true;
    auto const ask = Read_(mCancelationFunction);
    return !ask || CallFunction(ask, this);
}

void ProgressItem::DoPauseOrResumeProgress(ProgressState& state)
{
    if (!CurrentThreadIsMainThread() || state == kProgressStateNone)
        return;
    boost::shared_ptr<PauseResumeFunction> ask;
    ProgressState before;
    {
        Lock_ const lock(mMutex);
        before = mState;
        if (mState != state)
            ask = mPauseResumeFunction;
        if (ask)
            mPauseMessage.emplace();
    }
    if (!ask)
        return;
    CallFunction(ask, this, state);
    Lock_ const lock(mMutex);
    if (mState == kProgressStateStopped && before != kProgressStateStopped)
        state = kProgressStateStopped; // the job failed before the answer came
    SetProgressState(state);
    PostReport_(); // to all who show the job
}

} // namespace zylui::utility
