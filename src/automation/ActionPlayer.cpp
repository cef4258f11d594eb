#include "zylui/automation/ActionPlayer.h"

#include "NumberedKeys.h"
#include "PlayNext.h"
#include "ui/InputHooks.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylcore/objects/ScAtEnd.h"
#include "zylcore/tracing/Trace.h"
#include "zylui/automation/ActionSerializer.h"
#include "zylui/ui/UI_NodeManager.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <iterator>
#include <utility>
#include <vector>

namespace zylui::automateui {

using zylcore::utility::HoldIfCounted;
using zylcore::utility::ScAtEnd;

namespace {

struct PlayerState {
    boost::intrusive_ptr<ui::OS_Window> instance; // an ActionPlayer
    ActionPlayer* playing = nullptr; // this one, or one of a host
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

void Delay(boost::intrusive_ptr<Action> const& action, double seconds)
{
    if (action)
        action->SetTimestamp(GetTime(action) + seconds);
}

// As scripts write it
UTF8String ToText(double number)
{
    char text[32];
    return {text, std::to_chars(text, std::end(text), number).ptr};
}

UTF8String GetWay(Action const& action)
{
    UTF8String way;
    for (ChildIdentifier const& step : action.GetNodeIdentifier().GetIdentifiers())
        way += "/" + step.GetID();
    return way;
}

} // namespace

ActionPlayer::ActionPlayer()
    : mTimerID(ui::UI_NodeManager::Get()->GetUniqueTimerID())
{
    UI_SetNodeID("OS_ActionPlayerWindow"); // or scripts take it for a window of the host
    UI_CreateWindow(L"OS_ActionPlayerWindow", nullptr, {0, 0, 0, 0}, /*style=*/0,
        WS_EX_NOACTIVATE | WS_EX_NOPARENTNOTIFY);
}

ActionPlayer::~ActionPlayer()
{
    if (IsPlayingItself_())
        StopPlaying();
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
    if (IsPlayingItself_())
        EndPlaying();
    else
        GetPlayerState().instance = nullptr;
}

void ActionPlayer::EndPlaying()
{
    auto const keepAlive = HoldIfCounted<OS_Window>(this);
    mSteps.clear();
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
    return GetPlayerState().playing != nullptr;
}

bool ActionPlayer::IsPlayingItself_() const
{
    return GetPlayerState().playing == this;
}

void ActionPlayer::SendStateChangedMessage()
{
    GetPlayerState().changedFunctions.Tell();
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
    mSteps.clear();
    Actions actions;
    ActionSerializer().Deserialize(path, actions);
    for (auto const& action : actions)
        mSteps.push_back({action, {static_cast<int>(mSteps.size()) + 1, GetTime(action)}});
}

void ActionPlayer::InsertActions(Actions const& actions)
{
    // They play in the order of the list, whatever their times are.
    double const length = actions.empty() ? 0 : GetTime(actions.back());
    for (Step_ const& step : mSteps)
        Delay(step.action, length);
    std::vector<Step_> steps;
    for (auto const& action : actions) {
        Delay(action, GetCurrentPlayTime());
        steps.push_back({action, mPlayed});
    }
    mSteps.insert(mSteps.begin(), steps.begin(), steps.end());
    if (!mSteps.empty())
        ScheduleTriggerForNextAction();
}

void ActionPlayer::AppendActions(Actions const& actions)
{
    double const begin = mSteps.empty() ? GetCurrentPlayTime() : GetTime(mSteps.back().action);
    for (auto const& action : actions) {
        Delay(action, begin);
        mSteps.push_back({action, mPlayed});
    }
}

void PlayNext(ActionPlayer::Actions const& actions)
{
    constexpr double kInterval = 0.1;

    double time = 0;
    for (auto const& action : actions)
        action->SetTimestamp(time += kInterval);
    ActionPlayer* const playing = GetPlayerState().playing;
    ActionPlayer& player = playing ? *playing : ActionPlayer::GetInstance();
    player.InsertActions(actions);
    if (!playing)
        player.StartPlaying();
}

// Playing

void ActionPlayer::StartPlaying()
{
    auto const keepAlive = HoldIfCounted<OS_Window>(this);
    if (IsPlaying())
        StopPlaying();
    mStartTime = utility::CurrentTime();
    GetPlayerState().playing = this;
    SendStateChangedMessage();
    GoOn_();
}

void ActionPlayer::StopPlaying()
{
    auto const keepAlive = HoldIfCounted<OS_Window>(this);
    RemoveTriggerForNextAction();
    ReleaseHeldInput();
    GetPlayerState().playing = nullptr;
    SendStateChangedMessage();
}

double ActionPlayer::GetCurrentPlayTime() const
{
    return IsPlayingItself_() ? std::max(utility::CurrentTime() - mStartTime, 0.) : 0;
}

double ActionPlayer::GetNextActionWaitTime() const
{
    return mSteps.empty() ? 0 : std::max(GetTime(mSteps.front().action) - GetCurrentPlayTime(), 0.);
}

void ActionPlayer::ScheduleTriggerForNextAction()
{
    constexpr double kLongest = 3600; // no timer holds months

    if (IsPlayingItself_())
        UI_InstallTimer(static_cast<float>(std::min(GetNextActionWaitTime(), kLongest)), mTimerID);
}

void ActionPlayer::GoOn_()
{
    if (IsPlayingItself_() && mSteps.empty())
        EndPlaying();
    else
        ScheduleTriggerForNextAction();
}

bool ActionPlayer::UI_DoTimerNotify(Long32 id)
{
    constexpr double kTick = 0.001;

    if (id != mTimerID)
        return OS_Window::UI_DoTimerNotify(id);
    if (!IsPlayingItself_())
        return false;
    RemoveTriggerForNextAction(); // it would go on by itself
    if (GetNextActionWaitTime() > kTick)
        ScheduleTriggerForNextAction();
    else
        PlayNextAction();
    return true;
}

void ActionPlayer::PlayNextAction()
{
    auto const keepAlive = HoldIfCounted<OS_Window>(this);
    if (!mSteps.empty()) {
        Step_ const step = mSteps.front();
        mSteps.pop_front();

        // The next one is due even while this one waits for an answer. What this one puts in front
        // of it plays first.
        if (!mSteps.empty())
            ScheduleTriggerForNextAction();
        if (step.action)
            zylcore::config::ErrorManager::Get().Run([&] { Play_(step); });
    }
    GoOn_();
}

bool ActionPlayer::ProcessAction(boost::intrusive_ptr<Action> action)
{
    return action && action->Play();
}

void ActionPlayer::Play_(Step_ const& step)
{
    ScAtEnd const played([this, outer = std::exchange(mPlayed, step.origin)] { mPlayed = outer; });
    if (ProcessAction(step.action))
        return;
    auto const [number, time] = step.origin;
    UTF8String const name =
        number ? GetNumberedKey("Event-", number, 3) + " at " + ToText(time) + " s" : "An action";
    UTF8String const way = GetWay(*step.action);
    zylcore::debug::DebugTrace(
        name + " had no effect" + (way.empty() ? way : " on " + way) + ".\n");
}

} // namespace zylui::automateui
