#pragma once

#include "zylcore/Export.h"
#include "zylcore/Types.h"

#include <atomic>
#include <map>
#include <memory>
#include <mutex>

// How often pieces of code run, and for how long:
//
//     static auto* const log = CodeProfilerManager::Get().CreateNewProfileDataLog("Tiles", 3);
//     CodeProfiler const measured(log); // until the end of the scope
//
// Any thread may measure.
namespace zylcore::debug {

struct ProfileData {
    ULong32 callCount = 0;
    double total = 0; // in seconds, like the others
    double average = 0;
    double maximum = 0;
    double minimum = 0;
};

class ZYLCORE_API ProfileDataLog {
public:
    ProfileDataLog(UTF8String const& id, Long32 volume)
        : mID(id)
        , mVolume(volume)
    {
    }

    UTF8String const& GetID() const { return mID; }
    Long32 GetVolume() const { return mVolume; }

    ProfileData GetProfileData() const;
    void AddRun(double seconds);
    void ClearAllData();

private:
    UTF8String const mID;
    Long32 const mVolume;
    mutable std::mutex mMutex;
    ProfileData mData; // without the average
};

class ZYLCORE_API CodeProfilerManager {
public:
    static CodeProfilerManager& Get();

    // Off, unless the debug key "CodeProfiler_AutoStart" is set when somebody first asks
    bool IsConditionalProfiling() const { return mIsProfiling; }
    void SetIsConditionalProfiling(bool profiles) { mIsProfiling = profiles; }

    // From 1 to 10. Logs of a higher one measure nothing.
    Long32 GetProfilingVolume() const { return mVolume; }
    void SetProfilingVolume(Long32 volume) { mVolume = volume; }

    // A log lives until the process ends. The same name gives the same log.
    ProfileDataLog* CreateNewProfileDataLog(UTF8String const& id, Long32 volume);
    std::map<UTF8String, ProfileDataLog*> GetAllProfileDataLogs() const;

private:
    CodeProfilerManager();

    std::atomic<bool> mIsProfiling;
    std::atomic<Long32> mVolume{1};
    mutable std::mutex mMutex;
    std::map<UTF8String, std::unique_ptr<ProfileDataLog>> mLogs;
};

class ZYLCORE_API CodeProfiler {
public:
    explicit CodeProfiler(ProfileDataLog* log); // null measures nothing
    ~CodeProfiler();
    CodeProfiler(CodeProfiler const&) = delete;
    CodeProfiler& operator=(CodeProfiler const&) = delete;

private:
    ProfileDataLog* mLog; // null while it is turned off
    long long mStart = 0;
};

} // namespace zylcore::debug
