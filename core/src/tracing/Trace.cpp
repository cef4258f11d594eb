/*
 * Sends trace text to the installed handler, or to the debugger's output if there is none, and
 * keeps a volume for each category. DebugTrace doesn't look at the volumes, so callers have to ask
 * IsTraced themselves.
 */
#include "zylcore/tracing/Trace.h"

#include "zylcore/text/Convert.h"
#include "zylui/platform/platform.h"

#include <algorithm>
#include <atomic>
#include <map>
#include <mutex>

namespace zylcore::debug {
namespace {

// Not owned: a handler has to live for as long as it is installed.
std::atomic<TraceHandler*> gMasterHandler;

struct Volumes {
    std::mutex mutex;
    std::map<UTF8String, Long32> byCategory;
};

Volumes& GetVolumes()
{
    static auto& volumes = *new Volumes; // used until the process ends
    return volumes;
}

} // namespace

void DebugTrace(UTF8String const& text)
{
    // Read once into a local, so a removal in between can't turn the tested pointer null.
    if (auto* const handler = GetMasterTraceHandler())
        handler->Trace(text);
    else
        OutputDebugStringW(utility::UTF8to16(text).c_str());
}

TraceHandler* GetMasterTraceHandler()
{
    return gMasterHandler;
}

void InstallMasterTraceHandler(TraceHandler* handler)
{
    gMasterHandler = handler;
}

void RemoveMasterTraceHandler()
{
    gMasterHandler = nullptr;
}

bool IsTraced(UTF8String const& category, Long32 volume)
{
    auto& volumes = GetVolumes();
    std::lock_guard const lock(volumes.mutex);
    // Asking about a new category adds it with volume 0, which makes it appear in
    // GetTraceCategories.
    return volume <= volumes.byCategory[category];
}

void GetTraceCategories(std::list<UTF8String>& categories)
{
    auto& volumes = GetVolumes();
    std::lock_guard const lock(volumes.mutex);
    categories.clear();
    for (auto const& entry : volumes.byCategory)
        categories.push_back(entry.first);
}

Long32 GetTraceVolume(UTF8String const& category)
{
    auto& volumes = GetVolumes();
    std::lock_guard const lock(volumes.mutex);
    auto const found = volumes.byCategory.find(category);
    // Unlike IsTraced, this adds no category.
    return found == volumes.byCategory.end() ? 0 : found->second;
}

void SetTraceVolume(UTF8String const& category, Long32 volume)
{
    auto& volumes = GetVolumes();
    std::lock_guard const lock(volumes.mutex);
    // 15 becomes 10 and -3 becomes 0, so volume 0 always passes IsTraced and 11 never does.
    volumes.byCategory[category] = std::clamp(volume, Long32{0}, Long32{10});
}

} // namespace zylcore::debug
