#include "zylui/automation/ActionPlayer.h"

#include "PlayNext.h"
#include "ui/InputHooks.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylcore/tracing/Trace.h"
#include "zylui/automation/ActionSerializer.h"
#include "zylui/ui/UI_NodeManager.h"

#include <algorithm>
#include <cmath>

namespace zylui::automateui {

using zylcore::utility::HoldIfCounted;

namespace {

struct PlayerState {
    boost::intrusive_ptr<ui::OS_Window> instance; // an ActionPlayer
    bool isPlaying = false;
    zylcore::utility::SharedFunctions<ActionPlayer::ChangedFunction> changedFunctions;
};

// Never destroyed, since the library may be unloaded after all that a window needs.
PlayerState& GetPlayerState()
{
    static auto& state = *new PlayerState;
    return state;
}

// An action without a sensible time plays when its turn comes, and moves no other.
double GetTime(boost::intrusive_ptr<Action> const& action)
{
    double const time = action ? action->GetTimestamp() : 0;
    return std::isfinite(time) && time > 0 ? time : 0;
}

void Delay(ActionPlayer::Actions const& actions, double seconds)
{
    for (auto const& action : actions) {
        if (action)
            action->SetTimestamp(GetTime(action) + seconds);
    }
}

// In the order that they play in, which is that of the list
double GetLastTime(ActionPlayer::Actions const& actions)
{
    return actions.empty() ? 0 : GetTime(actions.back());
}

void ReportMissed(Action const& action)
{
    UTF8String way;
    for (ChildIdentifier const& step : action.GetNodeIdentifier().GetIdentifiers())
        way += "/" + step.GetID();
    zylcore::debug::DebugTrace(
        "An action of the script had no effect" + (way.empty() ? way : " on " + way) + ".\n");
}

} // namespace

ActionPlayer::ActionPlayer()
    : mTimerID(ui::UI_NodeManager::Get()->GetUniqueTimerID())
{
    UI_SetNodeID("OS_ActionPlayerWindow"); // or scripts take it for a window of the host
    UI_CreateWindow(L"OS_ActionPlayerWindow", nullptr, {0, 0, 0, 0}, /*style=*/0,
        WS_EX_NOACTIVATE | WS_EX_NOPARENTNOTIFY);
}

ActionPlayer& ActionPlayer::GetInstance()
{
    PlayerState& state = GetPlayerState();
    if (!state.instance)
        state.instance = new ActionPlayer;
    return static_cast<ActionPlayer&>(*state.instance);
}

void ActionPlayer::ShutDown()
{
    if (GetPlayerState().instance.get() != this)
        return; // the next run has a player of its own
    auto const keepAlive = HoldIfCounted<OS_Window>(this);
    mActions.clear();
    if (IsPlaying())
        StopPlaying();
    if (!IsPlaying() && GetPlayerState().instance.get() == this) // nobody has begun the next run
        GetPlayerState().instance = nullptr;
}

void ActionPlayer::NotifyWhenChanged(ChangedFunction function)
{
    GetPlayerState().changedFunctions.Add(function);
}

bool ActionPlayer::IsPlaying()
{
    return GetPlayerState().isPlaying;
}

void ActionPlayer::SetCurrentContextMenu(HMENU menu)
{
    ui::inputHooks.openPopupMenu = menu;
}

HMENU ActionPlayer::GetCurrentContextMenu()
{
    return ui::inputHooks.openPopupMenu;
}

// What waits

void ActionPlayer::LoadActionsFromFile(UTF16String const& path)
{
    if (IsPlaying())
        StopPlaying();
    ActionSerializer().Deserialize(path, mActions);
}

void ActionPlayer::InsertActions(Actions const& actions)
{
    double const length = GetLastTime(actions);
    Delay(actions, GetCurrentPlayTime());
    Delay(mActions, length);
    mActions.insert(mActions.begin(), actions.begin(), actions.end());
    if (IsPlaying() && !mActions.empty())
        ScheduleNextAction();
}

void ActionPlayer::AppendActions(Actions const& actions)
{
    Delay(actions, mActions.empty() ? GetCurrentPlayTime() : GetLastTime(mActions));
    mActions.insert(mActions.end(), actions.begin(), actions.end());
}

void PlayNext(ActionPlayer::Actions const& actions)
{
    constexpr double kInterval = 0.1;

    double time = 0;
    for (auto const& action : actions)
        action->SetTimestamp(time += kInterval);
    ActionPlayer& player = ActionPlayer::GetInstance();
    player.InsertActions(actions);
    if (!ActionPlayer::IsPlaying())
        player.StartPlaying();
}

// Playing

void ActionPlayer::StartPlaying()
{
    auto const keepAlive = HoldIfCounted<OS_Window>(this);
    if (IsPlaying())
        StopPlaying();
    mStartTime = utility::CurrentTime();
    GetPlayerState().isPlaying = true;
    GetPlayerState().changedFunctions.Tell();
    GoOn();
}

void ActionPlayer::StopPlaying()
{
    auto const keepAlive = HoldIfCounted<OS_Window>(this);
    UI_RemoveTimer(mTimerID);
    ReleaseHeldInput();
    GetPlayerState().isPlaying = false;
    GetPlayerState().changedFunctions.Tell();
}

double ActionPlayer::GetCurrentPlayTime() const
{
    return IsPlaying() ? std::max(utility::CurrentTime() - mStartTime, 0.) : 0;
}

double ActionPlayer::GetNextActionWaitTime() const
{
    return mActions.empty() ? 0 : std::max(GetTime(mActions.front()) - GetCurrentPlayTime(), 0.);
}

void ActionPlayer::ScheduleNextAction()
{
    constexpr double kLongest = 3600; // no timer holds months

    UI_InstallTimer(static_cast<float>(std::min(GetNextActionWaitTime(), kLongest)), mTimerID);
}

void ActionPlayer::GoOn()
{
    if (!IsPlaying())
        return;
    if (mActions.empty())
        ShutDown();
    else
        ScheduleNextAction();
}

bool ActionPlayer::UI_DoTimerNotify(Long32 id)
{
    constexpr double kTick = 0.001;

    if (id != mTimerID)
        return OS_Window::UI_DoTimerNotify(id);
    if (!IsPlaying())
        return false;
    UI_RemoveTimer(mTimerID); // it would go on by itself
    if (GetNextActionWaitTime() > kTick)
        ScheduleNextAction();
    else
        PlayNextAction();
    return true;
}

void ActionPlayer::PlayNextAction()
{
    auto const keepAlive = HoldIfCounted<OS_Window>(this);
    if (!mActions.empty()) {
        auto const action = mActions.front();
        mActions.pop_front();

        // The next one is due even while this one waits for an answer. What this one puts in front
        // of it plays first.
        if (!mActions.empty())
            ScheduleNextAction();
        if (action)
            zylcore::config::ErrorManager::Get().Run([&] {
                if (!action->Play())
                    ReportMissed(*action);
            });
    }
    GoOn();
}

} // namespace zylui::automateui
