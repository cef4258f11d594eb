#pragma once

#include "zylcore/objects/RefCountedObject.h"
#include "zylcore/objects/SharedFunctions.h"
#include "zylcore/text/Convert.h"
#include "zylcore/threads/Threads.h"
#include "zylui/Export.h"
#include "zylui/Types.h"
#include "zylui/utility/OS_Time.h"

#include <boost/function.hpp>

#include <optional>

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
    float GetValue() const { return Read_(mValue); }
    float GetMaxValue() const { return Read_(mMaximum); }
    UTF16String GetStatusMessage() const { return Read_(mStatusMessage); }
    UTF16String GetMessageToShow_() const; // while people pause the job, what it says of that
    OS_Time GetStartTime() const { return Read_(mStartTime); } // not valid before SetProgress()
    bool IsComplete() const; // when the value is the maximum, not beyond it

    ProgressState GetProgressState() const { return Read_(mState); }
    void SetProgressState(ProgressState state); // tells nobody: report afterwards

    void SetProgressItemChangedNotificationFxn(ChangedFunction const& function); // one more
    void SetProgressItemCancelationNotificationFxn(CancelationFunction function)
    {
        Replace_(mCancelationFunction, std::move(function));
    }
    void SetProgressItemPauseResumeNotificationFxn(PauseResumeFunction function)
    {
        Replace_(mPauseResumeFunction, std::move(function));
    }
    bool SupportsCancelation() const { return Read_(mCancelationFunction) != nullptr; }
    bool SupportsPauseAndResume() const { return Read_(mPauseResumeFunction) != nullptr; }

    // Ask the job, on the main thread alone. One that can't be asked lets its item go. While people
    // pause a job, they see only what it says by SetStatusMessage() from then on.
    bool DoCancelProgress();
    void DoPauseOrResumeProgress(ProgressState& state);

private:
    using Lock_ = std::lock_guard<zylcore::threads::RecursiveMutex>;

    template <class T> T Read_(T const& member) const
    {
        Lock_ const lock(mMutex);
        return member;
    }

    void PostReport_();

    // What the old function holds dies on the main thread, outside the lock.
    template <class Function>
    void Replace_(boost::shared_ptr<Function>& member, Function const& function)
    {
        auto replaced = function ? boost::make_shared<Function>(function) : nullptr;
        {
            Lock_ const lock(mMutex);
            member.swap(replaced);
        }
        zylcore::threads::DestroyOnMainThread(std::move(replaced));
    }

    zylcore::threads::RecursiveMutex mutable mMutex; // for all but the title and the listeners
    UTF16String const mTitle;
    UTF16String mStatusMessage;
    std::optional<UTF16String> mPauseMessage; // set by itself since people asked the job to pause
    float mMaximum = 0;
    float mValue = 0;
    ProgressState mState = kProgressStateNone;
    OS_Time mStartTime;
    zylcore::utility::SharedFunctions<ChangedFunction> mChangedFunctions; // main thread
    boost::shared_ptr<CancelationFunction> mCancelationFunction; // null for none
    boost::shared_ptr<PauseResumeFunction> mPauseResumeFunction;
};

} // namespace zylui::utility
