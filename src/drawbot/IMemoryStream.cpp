/*
 * Serves a private copy of some bytes as a COM stream that can be read, sought and asked for its
 * size.
 */
#include "zylui/drawbot/IMemoryStream.h"

#include <algorithm>

namespace zylui::drawbot {

IMemoryStream::IMemoryStream(unsigned char const* data, std::size_t size)
    : mData(data, data + size)
{
}

HRESULT IMemoryStream::Read(void* buffer, ULONG count, ULONG* read)
{
    // Set before the checks, so that it holds 0 on each early return.
    if (read)
        *read = 0;
    if (!buffer)
        return E_POINTER;
    if (mData.empty())
        return E_UNEXPECTED;
    if (count == 0 || mPosition >= mData.size())
        return S_FALSE;

    // A short read still succeeds: at position 8 of 10 bytes, asking for 4 gives 2, and the next
    // call returns S_FALSE.
    auto const available =
        static_cast<ULONG>(std::min<unsigned long long>(count, mData.size() - mPosition));
    std::copy_n(mData.data() + mPosition, available, static_cast<unsigned char*>(buffer));
    mPosition += available;
    if (read)
        *read = available;
    return S_OK;
}

HRESULT IMemoryStream::Seek(LARGE_INTEGER offset, DWORD origin, ULARGE_INTEGER* position)
{
    // Unsigned sums wrap, and reading from what lies outside finds nothing.
    auto const distance = static_cast<unsigned long long>(offset.QuadPart);
    // Negative offsets work through the wrapping: -4 from the end of 10 bytes gives 6.
    if (origin == STREAM_SEEK_SET)
        mPosition = distance;
    else if (origin == STREAM_SEEK_CUR)
        mPosition += distance;
    else if (origin == STREAM_SEEK_END)
        mPosition = mData.size() + distance;
    if (position)
        position->QuadPart = mPosition;
    return S_OK;
}

HRESULT IMemoryStream::Stat(STATSTG* stat, DWORD)
{
    *stat = {};
    stat->cbSize.QuadPart = mData.size();
    return S_OK;
}

} // namespace zylui::drawbot
