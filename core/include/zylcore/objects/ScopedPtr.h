#pragma once

#include <memory>

namespace zylcore::utility {

// Owns an object alone.
template <class T> class ScopedPtr {
public:
    explicit ScopedPtr(T* object = nullptr)
        : mObject(object)
    {
    }
    virtual ~ScopedPtr() = default;

    T* Get() const { return mObject.get(); }
    T* operator->() const { return Get(); }
    T& operator*() const { return *mObject; }
    explicit operator bool() const { return Get() != nullptr; }

    // The old object is deleted once the new one is in its place.
    void Reset(T* object = nullptr)
    {
        if (object != Get())
            mObject.reset(object);
    }

private:
    std::unique_ptr<T> mObject;
};

} // namespace zylcore::utility
