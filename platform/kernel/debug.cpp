#include "platform/base/text.h"
#include "zylui/platform/kernel/kernel.h"

#include <csignal>
#include <cstdio>
#include <fstream>
#include <string>

BOOL IsDebuggerPresent()
{
    std::ifstream status("/proc/self/status");
    std::string word;
    while (status >> word && word != "TracerPid:")
        continue;
    int tracer = 0;
    status >> tracer;
    return tracer != 0;
}

void DebugBreak()
{
    std::raise(SIGTRAP);
}

void OutputDebugStringW(LPCWSTR text)
{
    std::fputs(platform::ToUtf8(text).c_str(), stderr);
}
