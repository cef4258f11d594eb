#pragma once

#ifdef _WIN32
#include <unknwn.h>
#else
#include "zylui/platform/ole/ole.h"
#endif

#include <boost/intrusive_ptr.hpp>

// The system's objects are held as our own are.
inline void intrusive_ptr_add_ref(IUnknown* object)
{
    object->AddRef();
}
inline void intrusive_ptr_release(IUnknown* object)
{
    object->Release();
}
