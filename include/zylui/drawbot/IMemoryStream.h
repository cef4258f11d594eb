#pragma once

#include "zylui/Export.h"
#include "zylui/utility/ComReferences.h"

#include <cstddef>
#include <vector>

namespace zylui::drawbot {

// A stream that can only be read, over its own copy of the bytes. Its owner deletes it, not its
// reference count.
class ZYLUI_API IMemoryStream
    : public utility::CountedInterface<IStream, IID_ISequentialStream, IID_IStream> {
public:
    IMemoryStream(unsigned char const* data, std::size_t size);

    // ISequentialStream
    HRESULT STDMETHODCALLTYPE Read(void* buffer, ULONG count, ULONG* read) override;
    HRESULT STDMETHODCALLTYPE Write(void const*, ULONG, ULONG*) override { return E_NOTIMPL; }

    // IStream
    HRESULT STDMETHODCALLTYPE Seek(
        LARGE_INTEGER offset, DWORD origin, ULARGE_INTEGER* position) override;
    HRESULT STDMETHODCALLTYPE SetSize(ULARGE_INTEGER) override { return E_NOTIMPL; }
    HRESULT STDMETHODCALLTYPE CopyTo(
        IStream*, ULARGE_INTEGER, ULARGE_INTEGER*, ULARGE_INTEGER*) override
    {
        return E_NOTIMPL;
    }
    HRESULT STDMETHODCALLTYPE Commit(DWORD) override { return E_NOTIMPL; }
    HRESULT STDMETHODCALLTYPE Revert() override { return E_NOTIMPL; }
    HRESULT STDMETHODCALLTYPE LockRegion(ULARGE_INTEGER, ULARGE_INTEGER, DWORD) override
    {
        return E_NOTIMPL;
    }
    HRESULT STDMETHODCALLTYPE UnlockRegion(ULARGE_INTEGER, ULARGE_INTEGER, DWORD) override
    {
        return E_NOTIMPL;
    }
    HRESULT STDMETHODCALLTYPE Stat(STATSTG* stat, DWORD flag) override;
    HRESULT STDMETHODCALLTYPE Clone(IStream**) override { return E_NOTIMPL; }

private:
    std::vector<unsigned char> mData;
    unsigned long long mPosition = 0;
};

} // namespace zylui::drawbot
