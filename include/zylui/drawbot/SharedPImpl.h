#pragma once

#include "zylui/Export.h"

#include <boost/intrusive_ptr.hpp>

namespace zylui::utility {

[[noreturn]] ZYLUI_API void ThrowEmptyHandle();

// A value handle: copies share one counted object. The object is reached through the arrow, and
// drawing operations take the handle itself; both raise when it is empty.
template <class T> class SharedPImpl {
public:
    explicit SharedPImpl(T* impl = nullptr)
        : mImpl(impl)
    {
    }
    virtual ~SharedPImpl() = default;
    SharedPImpl(SharedPImpl const&) = default;
    SharedPImpl& operator=(SharedPImpl const&) = default;

    // Null when empty.
    T* GetImpl() const { return mImpl.get(); }
    T* GetMutableImpl() { return mImpl.get(); }
    void SetImpl(T* impl) { mImpl = impl; }

    T const* operator->() const { return Checked_(); }
    T* operator->() { return Checked_(); }
    operator T const&() const { return *Checked_(); }

private:
    T* Checked_() const
    {
        if (!mImpl)
            ThrowEmptyHandle();
        return mImpl.get();
    }

    boost::intrusive_ptr<T> mImpl;
};

} // namespace zylui::utility
