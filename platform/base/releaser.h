#pragma once

namespace platform {

// Lets a std::unique_ptr own what a C library made: std::unique_ptr<cairo_t,
// Releaser<cairo_destroy>>.
template <auto Release> struct Releaser {
    template <class Object> void operator()(Object* object) const { Release(object); }
};

} // namespace platform
