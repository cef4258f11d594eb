#pragma once

#include "zylcore/Export.h"
#include "zylcore/Types.h"
#include "zylcore/text/Convert.h"

#include <stdexcept>

namespace zylcore::config {

enum class ErrorLevel {
    kFault, // the program itself is wrong
    kError,
};

// A text put in place of "^0" to "^3" in an error's message.
class ReplacementValue {
public:
    ReplacementValue() = default;
    ReplacementValue(UTF8String const& text)
        : mText(utility::UTF8to16(text))
    {
    }
    ReplacementValue(UTF16String text)
        : mText(std::move(text))
    {
    }

    UTF16String const& GetText() const { return mText; }

private:
    UTF16String mText;
};

// The one exception type of the libraries. what() is the message in the user's language, in UTF-8.
class ZYLCORE_API Error : public std::runtime_error {
public:
    Error(ErrorLevel level, UTF8String const& key, ULong32 category, Long32 code, bool report,
        UTF8String const& message);

    ErrorLevel GetLevel() const { return mLevel; }
    UTF8String const& GetKey() const { return mKey; }
    ULong32 GetCategory() const { return mCategory; }
    Long32 GetCode() const { return mCode; }

    // Whether the guard around messages and posted calls reports it, or swallows it silently.
    bool ShouldReport() const { return mReport; }

private:
    UTF8String mKey;
    ErrorLevel mLevel;
    ULong32 mCategory;
    Long32 mCode;
    bool mReport;
};

[[noreturn]] ZYLCORE_API void ThrowError(ErrorLevel level, char const* key, ULong32 category,
    Long32 code, bool report, ReplacementValue const& r0 = {}, ReplacementValue const& r1 = {},
    ReplacementValue const& r2 = {}, ReplacementValue const& r3 = {});

} // namespace zylcore::config
