#pragma once

#include "zylui/platform/ole/references.h"
#include "zylui/platform/platform.h"

#include <atomic>

namespace zylui::utility {

// An object of the system's kind that can be asked for the known interfaces. It belongs to whoever
// made it, unless it goes with its last holder by ReleaseOrDelete_().
template <class Interface, IID const&... kKnown> class CountedInterface : public Interface {
public:
    // IUnknown
    HRESULT STDMETHODCALLTYPE QueryInterface(REFIID iid, void** object) override
    {
        if (!object)
            return E_POINTER;
        *object = nullptr;
        if (iid != IID_IUnknown && ((iid != kKnown) && ...))
            return E_NOINTERFACE;
        AddRef();
        *object = static_cast<Interface*>(this);
        return S_OK;
    }
    ULONG STDMETHODCALLTYPE AddRef() override { return ++mReferences; }
    ULONG STDMETHODCALLTYPE Release() override { return --mReferences; }

protected:
    virtual ~CountedInterface() = default;

    ULONG ReleaseOrDelete_()
    {
        ULONG const left = --mReferences;
        if (left == 0)
            delete this;
        return left;
    }

private:
    std::atomic<ULONG> mReferences{1};
};

} // namespace zylui::utility
