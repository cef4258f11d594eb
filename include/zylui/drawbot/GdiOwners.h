#pragma once

#include "zylui/platform/platform.h"

#include <utility>

namespace zylui::drawbot {

// Owns a handle of the system, which Release gives back.
template <class Handle, auto Release> class ScOwnedHandle {
public:
    explicit ScOwnedHandle(Handle handle = nullptr)
        : mHandle(handle)
    {
    }
    ~ScOwnedHandle() { Reset(nullptr); }
    ScOwnedHandle(ScOwnedHandle const&) = delete;
    ScOwnedHandle& operator=(ScOwnedHandle const&) = delete;

    Handle Get() const { return mHandle; }
    void Reset(Handle handle)
    {
        // The last messages of a window may ask for it.
        if (auto const old = std::exchange(mHandle, nullptr))
            Release(old);
        mHandle = handle;
    }

private:
    Handle mHandle;
};

using ScOwnedHDC = ScOwnedHandle<HDC, DeleteDC>; // of a memory device context

// A bitmap, font, region or other object
template <class Handle> using ScOwnedGdiObject = ScOwnedHandle<Handle, DeleteObject>;

} // namespace zylui::drawbot
