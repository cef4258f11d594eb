#include "AnsweringPeople.h"

#include "PostedTouches.h"
#include "zylcore/objects/ScIncDec.h"
#include "zylcore/threads/Threads.h"

#include <memory>
#include <utility>

namespace zylui::ui {

namespace {

ScAnswering::Cause cause;

ScAnswering::Cause FindCause(MSG const& message)
{
    UINT const id = message.message;
    bool const isChoice = id == WM_COMMAND && !message.lParam; // from a menu
    bool const isKey = id >= WM_KEYFIRST && id <= WM_KEYLAST;
    bool const isPointer = (id >= WM_LBUTTONDOWN && id <= WM_MBUTTONDBLCLK) || id == WM_MOUSEWHEEL
        || id == WM_MOUSEHWHEEL || id == WM_TOUCH || id == kTouchEventMessage;
    if (isChoice || isKey || isPointer)
        return {true, isPointer, zylcore::threads::CountRunningCalls()};
    if (id == WM_TIMER || id == WM_MOUSEMOVE)
        return {};
    return cause; // others are mostly part of something
}

} // namespace

bool IsAnsweringPeople()
{
    return cause.isPeople && cause.runningCalls == zylcore::threads::CountRunningCalls();
}

bool IsAnsweringPointer()
{
    return IsAnsweringPeople() && cause.isPointer;
}

namespace {

int stepsToAnswer = 0;

} // namespace

bool IsAnsweringStep()
{
    return stepsToAnswer > 0 && zylcore::threads::CountRunningCalls() > 0;
}

void ExpectAnswersToStep()
{
    using Expected = zylcore::utility::ScIncDec<int>;
    auto const expected = std::make_shared<Expected>(&stepsToAnswer); // also dies without running
    zylcore::threads::AsyncCallFromMainThread([expected] {});
}

ScAnswering::ScAnswering()
    : mOuter(
        std::exchange(cause, {true, /*isPointer=*/false, zylcore::threads::CountRunningCalls()}))
{
}

ScAnswering::ScAnswering(Cause const& next)
    : mOuter(std::exchange(cause, next))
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
