#pragma once

#include "zylcore/objects/RefCountedObject.h"
#include "zylcore/objects/SharedFunctions.h"
#include "zylcore/text/Convert.h"
#include "zylcore/threads/Threads.h"
#include "zylui/Export.h"
#include "zylui/Types.h"
#include "zylui/utility/OS_Time.h"

#include <boost/function.hpp>

namespace zylui::utility {

// A job in the background, as people see it. Any thread tells how far it is, as often as it likes:
//
//     auto const item = ProgressCategoryContainer::GetInstance()
//                           .GetOrCreateProgressCategory(L"Rendering")
//                           ->CreateProgressItem(L"Scene 1");
//     item->SetProgressItemCancelationNotificationFxn([&](auto) { return StopRendering(); });
//     item->SetProgress(frame, frameCount, L"Frame " + std::to_wstring(frame));
//
// A job that ends before its maximum calls SetProgressState(kProgressStateStopped) and then
// SetStatusMessage(), or it would count as running.
//
// Whoever listens, and whoever is asked to cancel or pause, is called on the main thread.
class ZYLUI_API ProgressItem : public zylcore::utility::RefCountedObject {
public:
    enum ProgressState : int {
        kProgressStateNone = 0, // like a running one
        kProgressStatePaused = 1,
        kProgressStateRunning = 2,
        kProgressStateStopped = 3, // counts as complete, and says so without a status message
    };

    // Empty a changed function on the main thread to hear no more.
    using ChangedFunction = boost::shared_ptr<
        boost::function<void(boost::intrusive_ptr<ProgressItem> const, UTF16String const status)>>;
    // Answers whether the item may go.
    using CancelationFunction = boost::function<bool(boost::intrusive_ptr<ProgressItem> const)>;
    // May change the state that people asked for, and so refuse.
    using PauseResumeFunction =
        boost::function<void(boost::intrusive_ptr<ProgressItem> const, ProgressState&)>;

    explicit ProgressItem(UTF8String const& title)
        : ProgressItem(zylcore::utility::UTF8to16(title))
    {
    }
    explicit ProgressItem(UTF16String const& title)
        : mTitle(title)
    {
    }
    ~ProgressItem() override; // on any thread; what its functions hold dies on the main thread

    UTF16String GetTitle() const { return mTitle; }

    // A maximum of -1 keeps the one before. Listeners hear of each report with its own message.
    void SetProgress(float value, float maximum, UTF16String const& statusMessage);
    void SetStatusMessage(UTF16String const& statusMessage);
    float GetValue() const { return Read(mValue); }
    float GetMaxValue() const { return Read(mMaximum); }
    UTF16String GetStatusMessage() const { return Read(mStatusMessage); }
    OS_Time GetStartTime() const { return Read(mStartTime); } // not valid before SetProgress()
    bool IsComplete() const; // when the value is the maximum, not beyond it

    ProgressState GetProgressState() const { return Read(mState); }
    void SetProgressState(ProgressState state); // tells nobody: report afterwards

    void SetProgressItemChangedNotificationFxn(ChangedFunction const& function); // one more
    void SetProgressItemCancelationNotificationFxn(CancelationFunction function)
    {
        Replace(mCancelationFunction, std::move(function));
    }
    void SetProgressItemPauseResumeNotificationFxn(PauseResumeFunction function)
    {
        Replace(mPauseResumeFunction, std::move(function));
    }
    bool SupportsCancelation() const { return IsSet(mCancelationFunction); }
    bool SupportsPauseAndResume() const { return IsSet(mPauseResumeFunction); }

    // Ask the job, on the main thread alone. One that can't be asked lets its item go. A job that
    // pauses loses its status message, unless it sets a new one.
    bool DoCancelProgress();
    void DoPauseOrResumeProgress(ProgressState& state);

private:
    using Lock = std::lock_guard<zylcore::threads::RecursiveMutex>;

    template <class T> T Read(T const& member) const
    {
        Lock const lock(mMutex);
        return member;
    }

    template <class Function> bool IsSet(Function const& member) const
    {
        Lock const lock(mMutex);
        return !member.empty();
    }

    // What the old function holds dies on the main thread, outside the lock.
    template <class Function> void Replace(Function& member, Function function)
    {
        {
            Lock const lock(mMutex);
            member.swap(function);
        }
        zylcore::threads::DestroyOnMainThread(std::move(function));
    }

    zylcore::threads::RecursiveMutex mutable mMutex; // for all but the title and the listeners
    UTF16String const mTitle;
    UTF16String mStatusMessage;
    float mMaximum = 0;
    float mValue = 0;
    ProgressState mState = kProgressStateNone;
    OS_Time mStartTime;
    zylcore::utility::SharedFunctions<ChangedFunction> mChangedFunctions; // main thread
    CancelationFunction mCancelationFunction;
    PauseResumeFunction mPauseResumeFunction;
};

} // namespace zylui::utility
