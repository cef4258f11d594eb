/*
 * Plays short sounds through the Windows API, without waiting for them to end.
 */
#include "zylui/utility/Sounds.h"

#include "zylui/platform/platform.h"

namespace zylui::utility {

void Beep()
{
    MessageBeep(1);
}

bool PlayBeepSoundFileAsync(UTF16String const& path)
{
    // With SND_NOSTOP a sound that is still playing is not cut off; the call returns false
    // instead.
    constexpr auto flags = SND_FILENAME | SND_ASYNC | SND_NODEFAULT | SND_NOSTOP;
    return PlaySoundW(path.c_str(), nullptr, flags) != FALSE;
}

} // namespace zylui::utility
