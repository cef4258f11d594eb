// Memory blocks that programs hand each other. The handle of a fixed block is its address; a
// moveable one has to be locked to get at its bytes.

#include "platform/base/handles.h"
#include "zylui/platform/kernel/kernel.h"

#include <cstdlib>
#include <mutex>
#include <unordered_map>

namespace platform {
namespace {

struct FreeBytes {
    void operator()(void* bytes) const { std::free(bytes); }
};
using Bytes = std::unique_ptr<void, FreeBytes>;

struct MoveableBlock : HandleObject {
    Bytes bytes;
    SIZE_T size;

    MoveableBlock(Bytes allocated, SIZE_T wanted)
        : bytes(std::move(allocated))
        , size(wanted)
    {
    }
};

// By address, with their sizes.
struct FixedBlocks {
    std::mutex mutex;
    std::unordered_map<void const*, SIZE_T> sizes;
};

FixedBlocks& GetFixedBlocks()
{
    static auto& blocks = *new FixedBlocks;
    return blocks;
}

} // namespace
} // namespace platform

using namespace platform;

HGLOBAL GlobalAlloc(UINT flags, SIZE_T size)
{
    Bytes bytes(
        flags & GMEM_ZEROINIT ? std::calloc(1, size ? size : 1) : std::malloc(size ? size : 1));
    if (!bytes)
        return nullptr;
    if (flags & GMEM_MOVEABLE)
        return AddHandle(std::make_shared<MoveableBlock>(std::move(bytes), size));
    auto& fixed = GetFixedBlocks();
    std::lock_guard const lock(fixed.mutex);
    fixed.sizes[bytes.get()] = size;
    return bytes.release();
}

LPVOID GlobalLock(HGLOBAL memory)
{
    if (auto const block = Find<MoveableBlock>(memory))
        return block->size ? block->bytes.get() : nullptr;
    auto& fixed = GetFixedBlocks();
    std::lock_guard const lock(fixed.mutex);
    return fixed.sizes.count(memory) ? memory : nullptr;
}

// Blocks never move, so there is nothing to undo.
BOOL GlobalUnlock(HGLOBAL)
{
    return FALSE;
}

SIZE_T GlobalSize(HGLOBAL memory)
{
    if (auto const block = Find<MoveableBlock>(memory))
        return block->size;
    auto& fixed = GetFixedBlocks();
    std::lock_guard const lock(fixed.mutex);
    auto const found = fixed.sizes.find(memory);
    return found == fixed.sizes.end() ? 0 : found->second;
}

HGLOBAL GlobalFree(HGLOBAL memory)
{
    if (Find<MoveableBlock>(memory)) {
        RemoveHandle(memory);
        return nullptr;
    }
    auto& fixed = GetFixedBlocks();
    std::lock_guard const lock(fixed.mutex);
    if (!fixed.sizes.erase(memory))
        return memory;
    std::free(memory);
    return nullptr;
}
