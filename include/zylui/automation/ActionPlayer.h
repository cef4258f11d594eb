#pragma once

#include "zylui/automation/Action.h"
#include "zylui/ui/OS_Window.h"
#include "zylui/utility/OS_Time.h"

#include <deque>

namespace zylui::automateui {

// Plays actions in the rhythm of their times, also while a dialog or a menu is open:
//
//     ActionPlayer::GetInstance().LoadActionsFromFile(path);
//     ActionPlayer::GetInstance().StartPlaying();
//
// An action that cannot be played, such as one on a control that is gone, is traced and passed
// over. The player ends with its last action: take a fresh GetInstance() for each run.
//
// It lives in a window of its own, which nobody sees. A host may derive players of its own; one at
// a time plays.
class ZYLUI_API ActionPlayer : private ui::OS_Window {
public:
    using Actions = std::deque<boost::intrusive_ptr<Action>>;
    using ChangedFunction = boost::shared_ptr<boost::function<void()>>;

    ~ActionPlayer() override;

    static ActionPlayer& GetInstance(); // made at the first call
    void ShutDown(); // ends a run, too

    // Told of each start and of each end
    static void NotifyWhenChanged(ChangedFunction function);
    static bool IsPlaying();

    // In place of all that waits. What can be read of a broken script is played.
    void LoadActionsFromFile(UTF16String const& path);

    // Times count from now. The actions that wait come after the last of the new ones, whose times
    // become those of this run.
    void InsertActions(Actions const& actions);

    // Times count from the last action that waits.
    void AppendActions(Actions const& actions);

    // Stopped in the middle, the rest stays and its times count from the next start. To drop it,
    // end playing.
    void StartPlaying();
    void StopPlaying();
    void EndPlaying();

    // The popup menu that people, or actions, choose from just now; null for none
    static void SetCurrentContextMenu(HMENU menu);
    static HMENU GetCurrentContextMenu();

protected:
    ActionPlayer();

    // Plays the first action that waits, whether its time has come or not.
    void PlayNextAction();
    bool ProcessAction(boost::intrusive_ptr<Action> action); // false for null, too

    // While it plays, a timer leads to the next action. A pause removes it.
    void ScheduleTriggerForNextAction();
    void RemoveTriggerForNextAction() { UI_RemoveTimer(mTimerID); }
    double GetNextActionWaitTime() const;
    double GetCurrentPlayTime() const; // 0 while it doesn't play

    void SendStateChangedMessage();

    // UI_Node
    bool UI_DoTimerNotify(Long32 id) override;

private:
    // Where an action comes from, for those who look for it in their script
    struct Origin_ {
        int number = 0; // of its event; 0 for none
        double time = 0;
    };
    struct Step_ {
        boost::intrusive_ptr<Action> action;
        Origin_ origin;
    };

    bool IsPlayingItself_() const;
    void Play_(Step_ const& step);
    void GoOn_(); // or end with the last action

    utility::OS_Time mStartTime;
    Long32 const mTimerID;
    std::deque<Step_> mSteps;
    Origin_ mPlayed; // of the action that is played just now
};

} // namespace zylui::automateui
