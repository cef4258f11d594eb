#include "platform/base/releaser.h"
#include "platform/base/text.h"
#include "zylui/platform/kernel/kernel.h"

#include <csignal>
#include <cstdio>
#include <memory>

BOOL IsDebuggerPresent()
{
    std::unique_ptr<std::FILE, platform::Releaser<std::fclose>> const status(
        std::fopen("/proc/self/status", "re"));
    char line[256];
    int tracer = 0;
    while (status && std::fgets(line, sizeof line, status.get()) && !tracer)
        std::sscanf(line, "TracerPid: %d", &tracer);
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
