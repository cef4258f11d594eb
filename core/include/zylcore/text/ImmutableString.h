#pragma once

#include "zylcore/Export.h"
#include "zylcore/Types.h"

namespace zylcore::utility {

// A name that is compared by one pointer: equal texts share one copy, kept as long as the process.
// Constants may be made while libraries load.
class ZYLCORE_API ImmutableString {
public:
    ImmutableString() = default;
    static ImmutableString CreateStatic(char const* text);
    static ImmutableString CreateDynamic(char const* text) { return CreateStatic(text); }

    bool IsEmpty() const { return !mText; }

    friend bool operator==(ImmutableString a, ImmutableString b) { return a.mText == b.mText; }
    friend bool operator!=(ImmutableString a, ImmutableString b) { return a.mText != b.mText; }
    // By text, so that ordered maps are walked by name.
    friend ZYLCORE_API bool operator<(ImmutableString a, ImmutableString b);

private:
    UTF8String const* mText = nullptr;
};

} // namespace zylcore::utility
