#pragma once

// Lets boost::intrusive_ptr hold the system's objects.

#include "platform/platform.h"

#include <boost/intrusive_ptr.hpp>

inline void intrusive_ptr_add_ref(IUnknown* object)
{
    object->AddRef();
}
inline void intrusive_ptr_release(IUnknown* object)
{
    object->Release();
}
