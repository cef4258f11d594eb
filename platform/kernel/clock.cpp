#include "zylui/platform/desktop/desktop.h"
#include "zylui/platform/kernel/kernel.h"

using platform::Desktop;

DWORD GetTickCount()
{
    return Desktop::Get().Ticks();
}

BOOL QueryPerformanceCounter(LARGE_INTEGER* counter)
{
    counter->QuadPart = Desktop::Get().Counter();
    return TRUE;
}

BOOL QueryPerformanceFrequency(LARGE_INTEGER* frequency)
{
    frequency->QuadPart = 1'000'000'000;
    return TRUE;
}

void Sleep(DWORD milliseconds)
{
    Desktop::Get().Sleep(milliseconds);
}
