#pragma once

#include "zylui/Export.h"
#include "zylui/Types.h"

// X11 has a macro of this name.
#pragma push_macro("CurrentTime")
#undef CurrentTime

namespace zylui::utility {

// A moment on the system's clocks. Stamps from CurrentTime() tell microseconds apart, those of
// messages only milliseconds; subtract stamps of one kind.
class ZYLUI_API OS_Time {
public:
    OS_Time() = default; // not valid

    // When the message being handled was made.
    static OS_Time GetLastMessageTime();

    bool IsValid() const { return mValid; }

private:
    friend ZYLUI_API OS_Time CurrentTime();
    friend ZYLUI_API double operator-(OS_Time const& later, OS_Time const& earlier);

    bool mValid = false;
    ULong32 mMilliseconds = 0;
    long long mFrequency = 0; // of the counter, per second; 0 without one
    long long mCounter = 0;
};

ZYLUI_API OS_Time CurrentTime();

// Seconds between the two.
ZYLUI_API double operator-(OS_Time const& later, OS_Time const& earlier);

inline bool IsTimeValid(OS_Time const& time)
{
    return time.IsValid();
}

} // namespace zylui::utility

#pragma pop_macro("CurrentTime")
