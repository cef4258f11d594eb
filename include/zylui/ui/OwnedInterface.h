#pragma once

#include <memory>

namespace zylui::datatransfer {

struct ReleaseInterface {
    template <class Interface> void operator()(Interface* object) const { object->Release(); }
};

// One counted reference to an object of the system's kind.
template <class Interface> using OwnedInterface = std::unique_ptr<Interface, ReleaseInterface>;

} // namespace zylui::datatransfer
