#pragma once

#include "zylui/platform/base/types.h"

#include <memory>
#include <type_traits>
#include <typeinfo>
#include <utility>

namespace platform {

// What a handle stands for. Rooms derive their records from it: windows, menus, device contexts,
// regions, bitmaps, cursors.
class HandleObject {
public:
    HandleObject() = default;
    HandleObject(HandleObject const&) = delete;
    HandleObject& operator=(HandleObject const&) = delete;
    virtual ~HandleObject() = default;
};

// The one table behind all handles. A handle carries its entry's generation, so a handle whose
// object is gone is recognised, even when the entry serves another object by now. Any thread may
// call.
HANDLE AddHandle(std::shared_ptr<HandleObject> object);
std::shared_ptr<HandleObject> FindHandle(HANDLE handle);
std::shared_ptr<HandleObject> RemoveHandle(HANDLE handle);

template <class Handle> Handle MakeHandle(std::shared_ptr<HandleObject> object)
{
    return static_cast<Handle>(static_cast<void*>(AddHandle(std::move(object))));
}

// The object of a living handle of that kind, else null.
template <class Object> std::shared_ptr<Object> Find(void const* handle)
{
    static_assert(std::is_base_of_v<HandleObject, Object>);
    auto object = FindHandle(const_cast<void*>(handle));
    if (!object)
        return nullptr;
    auto const& known = *object;
    if (typeid(known) == typeid(Object)) // as nearly always, and found without a search
        return std::static_pointer_cast<Object>(std::move(object));
    return std::dynamic_pointer_cast<Object>(object);
}

} // namespace platform
