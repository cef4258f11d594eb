#pragma once

#include <atomic>

namespace platform {

// Whether a file can be opened just now. Fonts and libraries that could not be are tried again.
bool HasFileHandle();

// Some parts of the layer are libraries of their own in a folder beside this one, since they take
// longer to load than all that every program needs. They come with the first use of a function in
// them, and stay.
class PartEntry {
public:
    constexpr PartEntry(char const* part, char const* name)
        : mPart(part)
        , mName(name)
    {
    }

    // Null where the part cannot be loaded, or not yet for lack of a file handle
    void* Find()
    {
        void* const found = mFound;
        return found || mIsMissing ? found : Load();
    }

private:
    void* Load();

    char const* const mPart;
    char const* const mName;
    std::atomic<void*> mFound{nullptr};
    std::atomic<bool> mIsMissing{false};
};

// It is kept in a static object, which can be called like the function where there is one.
template <class Function> class PartFunction {
public:
    constexpr PartFunction(char const* part, char const* name)
        : mEntry(part, name)
    {
    }

    operator Function*() { return reinterpret_cast<Function*>(mEntry.Find()); }

private:
    PartEntry mEntry;
};

} // namespace platform
