/*
 * Measures how long stretches of code take and gathers the results by id. A CodeProfiler notes the
 * tick count when constructed and, when destroyed, adds the elapsed seconds to its ProfileDataLog.
 * CodeProfilerManager owns the logs and hands out plain pointers to them.
 */
#include "zylcore/tracing/CodeProfiler.h"

#include "zylcore/system/HighPrecisionTime.h"
#include "zylcore/tracing/DebugDatabase.h"

#include <algorithm>

namespace zylcore::debug {

using utility::HighPrecisionTime;

ProfileData ProfileDataLog::GetProfileData() const
{
    std::lock_guard const lock(mMutex);
    ProfileData data = mData;
    // The average is worked out on the copy only, and not for zero runs, which would divide by
    // zero.
    if (data.callCount > 0)
        data.average = data.total / data.callCount;
    return data;
}

void ProfileDataLog::AddRun(double seconds)
{
    std::lock_guard const lock(mMutex);
    // The first run sets the minimum, or the initial value could stay below every run. Runs of 0.2
    // and 0.5 seconds give a total of 0.7.
    mData.minimum = mData.callCount == 0 ? seconds : std::min(mData.minimum, seconds);
    mData.maximum = std::max(mData.maximum, seconds);
    mData.total += seconds;
    ++mData.callCount;
}

void ProfileDataLog::ClearAllData()
{
    std::lock_guard const lock(mMutex);
    mData = {};
}

CodeProfilerManager& CodeProfilerManager::Get()
{
    static auto& manager = *new CodeProfilerManager; // used until the process ends
    return manager;
}

// The entry is read once, when the manager is first used, so it has to be set before. Whatever
// text it holds counts, even "0".
CodeProfilerManager::CodeProfilerManager()
    : mIsProfiling(!DebugDatabase::Instance().GetEntry("CodeProfiler_AutoStart").empty())
{
}

ProfileDataLog* CodeProfilerManager::CreateNewProfileDataLog(UTF8String const& id, Long32 volume)
{
    std::lock_guard const lock(mMutex);
    // A new id gets an empty slot here. For a known one the existing log is returned with its
    // first volume, and the one passed is ignored.
    auto& log = mLogs[id];
    if (!log)
        log = std::make_unique<ProfileDataLog>(id, volume);
    return log.get();
}

std::map<UTF8String, ProfileDataLog*> CodeProfilerManager::GetAllProfileDataLogs() const
{
    std::lock_guard const lock(mMutex);
    std::map<UTF8String, ProfileDataLog*> logs;
    for (auto const& [id, log] : mLogs)
        logs.emplace_hint(logs.end(), id, log.get());
    return logs;
}

CodeProfiler::CodeProfiler(ProfileDataLog* log)
    : mLog(log)
{
    auto const& manager = CodeProfilerManager::Get();
    // Decided once at the start: a null log tells the destructor to record nothing, and a run
    // under way still counts if profiling is switched off.
    if (log && manager.IsConditionalProfiling() && log->GetVolume() <= manager.GetProfilingVolume())
        mStart = HighPrecisionTime::GetTickCount();
    else
        mLog = nullptr;
}

CodeProfiler::~CodeProfiler()
{
    if (mLog)
        mLog->AddRun(
            HighPrecisionTime::GetElapsedMilliseconds(HighPrecisionTime::GetTickCount(), mStart)
            / 1000);
}

} // namespace zylcore::debug
