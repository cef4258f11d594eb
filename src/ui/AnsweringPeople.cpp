#include "AnsweringPeople.h"

#include "PostedTouches.h"
#include "TypingKeeper.h"
#include "zylcore/threads/Threads.h"

#include <utility>

namespace zylui::ui {

namespace {

ScAnswering::Cause cause;

ScAnswering::Cause GetPeople(bool isKey)
{
    return {
        isKey ? ScAnswering::kKey : ScAnswering::kPeople, zylcore::threads::CountRunningCalls()};
}

ScAnswering::Cause FindCause(MSG const& message)
{
    UINT const id = message.message;
    bool const isChoice = id == WM_COMMAND && !message.lParam; // from a menu
    bool const isKey = id >= WM_KEYFIRST && id <= WM_KEYLAST;
    bool const isPointer = (id >= WM_LBUTTONDOWN && id <= WM_MBUTTONDBLCLK) || id == WM_MOUSEWHEEL
        || id == WM_MOUSEHWHEEL || id == WM_TOUCH || id == kTouchEventMessage;
    if (isChoice || isKey || isPointer)
        return GetPeople(isKey);
    if (id == WM_TIMER || id == WM_MOUSEMOVE)
        return {id == WM_TIMER ? ScAnswering::kNobody : ScAnswering::kMove};
    return cause; // others are mostly part of something
}

} // namespace

bool IsAnsweringPeople()
{
    return cause.who >= ScAnswering::kPeople
        && cause.runningCalls == zylcore::threads::CountRunningCalls();
}

bool IsAnsweringKey()
{
    return IsAnsweringPeople() && cause.who == ScAnswering::kKey;
}

bool IsAnsweringAs(UI_Node const& node)
{
    return IsAnsweringPeople() && cause.node == &node;
}

bool IsAnsweringMove()
{
    return cause.who == ScAnswering::kMove;
}

namespace {

int answeredSteps = 0;

} // namespace

bool IsAnsweringStep()
{
    return answeredSteps > 0 && zylcore::threads::IsRunningOwnCall();
}

ScTellingStep::ScTellingStep()
{
    if (TypingKeeper::Get().IsEmpty())
        return;
    mAnswers = std::make_shared<Answers>();
    zylcore::threads::AsyncCallFromMainThread(
        [answers = mAnswers] { answers->emplace(&answeredSteps); });
}

ScTellingStep::~ScTellingStep()
{
    if (mAnswers)
        zylcore::threads::AsyncCallFromMainThread([answers = mAnswers] { answers->reset(); });
}

ScAnswering::ScAnswering(bool isKey)
    : ScAnswering(GetPeople(isKey))
{
}

ScAnswering::ScAnswering(Cause const& next)
    : mOuter(std::exchange(cause, next))
{
}

ScAnswering::ScAnswering(UI_Node const* node)
    : ScAnswering(Cause{cause.who, cause.runningCalls, node})
{
}

ScAnswering::ScAnswering(MSG const& message)
    : ScAnswering(FindCause(message))
{
}

ScAnswering::~ScAnswering()
{
    cause = mOuter;
}

} // namespace zylui::ui
