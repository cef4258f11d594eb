#include "zylui/utility/OS_Time.h"

#include "zylui/platform/platform.h"

namespace zylui::utility {
namespace {

long long GetFrequency()
{
    static auto const frequency = [] {
        LARGE_INTEGER perSecond;
        return QueryPerformanceFrequency(&perSecond) && perSecond.QuadPart > 0 ? perSecond.QuadPart
                                                                               : 0;
    }();
    return frequency;
}

} // namespace

OS_Time OS_Time::GetLastMessageTime()
{
    OS_Time time;
    time.mMilliseconds = static_cast<ULong32>(GetMessageTime());
    time.mValid = true;
    return time;
}

OS_Time CurrentTime()
{
    OS_Time time;
    time.mMilliseconds = GetTickCount() - 4096;
    time.mFrequency = GetFrequency();
    time.mValid = true;
    if (time.mFrequency) {
        LARGE_INTEGER counter;
        QueryPerformanceCounter(&counter);
        time.mCounter = counter.QuadPart;
    }
    return time;
}

double operator-(OS_Time const& later, OS_Time const& earlier)
{
    if (later.mFrequency && earlier.mFrequency)
        return static_cast<double>(later.mCounter - earlier.mCounter)
            / static_cast<double>(later.mFrequency);
    return (later.mMilliseconds - earlier.mMilliseconds) * 0.001; // right when the clock wraps, too
}

} // namespace zylui::utility
