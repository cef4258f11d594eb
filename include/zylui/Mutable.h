#pragma once

namespace zylui {

// For the twin of a const getter, which has the same answer for those who may change it:
//     Bar* GetBar() { return Mutable(std::as_const(*this).GetBar()); }
template <class T> T* Mutable(T const* object)
{
    return const_cast<T*>(object);
}

} // namespace zylui
