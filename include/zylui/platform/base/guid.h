/*
 * Holds identifiers of 16 bytes and compares them as raw memory.
 */
#pragma once

#include "zylui/platform/base/types.h"

#include <cstring>

struct GUID {
    DWORD Data1;
    WORD Data2;
    WORD Data3;
    BYTE Data4[8];
};
/* 4 + 2 + 2 + 8 bytes leave no room for padding, whose stray values memcmp would compare too. */
static_assert(sizeof(GUID) == 16);

inline bool operator==(GUID const& a, GUID const& b)
{
    return !std::memcmp(&a, &b, sizeof(GUID));
}
inline bool operator!=(GUID const& a, GUID const& b)
{
    return !(a == b);
}

using IID = GUID;
using CLSID = GUID;
using REFIID = IID const&;
using REFCLSID = CLSID const&;

inline constexpr GUID GUID_NULL{};
