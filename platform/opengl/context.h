#pragma once

#include "platform/base/handles.h"
#include "platform/gdi/dc_internal.h"

namespace platform {

// A context of OpenGL that draws into memory
class OpenGlContext : public HandleObject {
public:
    virtual bool MakeCurrent(SIZE size) = 0; // with a buffer of that size
    virtual void Leave() = 0; // what was current before any of these is it again
    virtual Pixels Read() const = 0; // what the buffer holds, while this context is the current one
};

// These lie in a library of their own.
extern "C" bool HasOpenGl();
extern "C" OpenGlContext* MakeOpenGlContext(); // null when there can be none

} // namespace platform
