/*
 * Holds an object through a ScopedPtr that only derived classes can replace, with Reset_; copying
 * is deleted so that two holders never own the same object.
 */
#pragma once

#include "zylcore/objects/ScopedPtr.h"

namespace zylui::utility {

// Owns one object alone.
template <class T> class PImpl {
public:
    explicit PImpl(T* impl = nullptr)
        : mImpl(impl)
    {
    }
    virtual ~PImpl() = default;
    PImpl(PImpl const&) = delete;
    PImpl& operator=(PImpl const&) = delete;

    T* Get() const { return mImpl.Get(); }

protected:
    void Reset_(T* impl) { mImpl.Reset(impl); }

private:
    zylcore::utility::ScopedPtr<T> mImpl;
};

} // namespace zylui::utility
