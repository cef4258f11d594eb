/*
 * Turns caught exceptions into trace lines and can hold these back for a while. Paints and
 * DeferredErrorReporter raise a count of holders, and lines gather as long as it is above 0. When
 * the last holder leaves, the lines go out in their order. Count and lines belong to the thread,
 * so a holder must be released on the thread that took it.
 */
#include "zylcore/errors/ErrorManager.h"

#include "zylcore/tracing/Trace.h"

#include <utility>
#include <vector>

namespace zylcore::config {
namespace {

struct HeldReports {
    int holders = 0;
    std::vector<UTF8String> lines;
};

thread_local HeldReports tHeld;

void Report(UTF8String const& line)
{
    if (tHeld.holders > 0)
        tHeld.lines.push_back(line);
    else
        debug::DebugTrace(line);
}

UTF8String Describe(Error const& error)
{
    return UTF8String(error.what()) + " (level "
        + std::to_string(static_cast<int>(error.GetLevel())) + ", category "
        + std::to_string(error.GetCategory()) + ", code " + std::to_string(error.GetCode()) + ")\n";
}

void Release() noexcept
{
    if (--tHeld.holders > 0)
        return;
    // The lines are taken out first, so the list is empty for the next holder. The count is 0 now,
    // so Report() passes them on to the trace. One that fails does not keep back the rest.
    for (auto const& line : std::exchange(tHeld.lines, {})) {
        try {
            Report(line);
        } catch (...) {
        }
    }
}

} // namespace

ErrorManager& ErrorManager::Get(bool)
{
    static auto& manager = *new ErrorManager; // used until the process ends
    return manager;
}

// A report that fails itself is lost: nothing may leave the guard.
void ErrorManager::ReportException() noexcept
try {
    try {
        // Must run inside a catch block: without a current exception, this ends the process. Error
        // is caught before std::exception, from which it derives.
        throw;
    } catch (Error const& error) {
        if (error.ShouldReport())
            Report(Describe(error));
    } catch (std::exception const& exception) {
        Report(UTF8String("Unexpected exception: ") + exception.what() + "\n");
    } catch (...) {
        Report("Unexpected exception of an unknown type\n");
    }
} catch (...) {
}

void ErrorManager::EnterPaint()
{
    ++tHeld.holders;
}

void ErrorManager::LeavePaint() noexcept
{
    Release();
}

bool ErrorManager::FreeMemory(unsigned long long bytes)
{
    // Without a memory source the answer is false.
    return mMemorySource && mMemorySource(bytes);
}

void ErrorManager::SetMemorySource(boost::function<bool(unsigned long long)> source)
{
    mMemorySource = std::move(source);
}

// Remembers how many lines were held before. These belong to outer holders and must outlast this
// one.
DeferredErrorReporter::DeferredErrorReporter(ErrorManager&)
    : mFirst(tHeld.lines.size())
{
    ++tHeld.holders;
}

DeferredErrorReporter::~DeferredErrorReporter()
{
    // With 2 lines at the start and 5 now, the last 3 are dropped. This has to come before
    // Release(), which may send out what is left.
    if (!mReport)
        tHeld.lines.resize(mFirst);
    Release();
}

} // namespace zylcore::config
