#pragma once

#include <cstddef>
#include <list>
#include <new>

namespace zylcore::utility {

// Memory for many small objects. The runtime's own heap serves them well.
class SmallBlockAllocator {
public:
    template <class T> using list = std::list<T>;

    // Null when there is no memory left.
    static void* Allocate(std::size_t size) { return ::operator new(size, std::nothrow); }
    static void Dispose(void* block, std::size_t) { ::operator delete(block); }
};

// Objects of a class T that derives from this come from there.
template <class T> class Allocated {
public:
    static void* operator new(std::size_t size)
    {
        if (void* const block = SmallBlockAllocator::Allocate(size))
            return block;
        throw std::bad_alloc();
    }
    static void operator delete(void* block, std::size_t size)
    {
        SmallBlockAllocator::Dispose(block, size);
    }
};

} // namespace zylcore::utility
