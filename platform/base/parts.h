#pragma once

namespace platform {

// Some parts of the layer are libraries of their own in a folder beside this one, since they take
// longer to load than all that every program needs. They come with the first call of a function in
// them, and stay. Null where a part cannot be loaded.
void* FindInPart(char const* part, char const* function);

template <class Function> Function* LoadFunction(char const* part, char const* name)
{
    return reinterpret_cast<Function*>(FindInPart(part, name));
}

} // namespace platform
