#pragma once

using XDisplay = struct _XDisplay;
union SDL_Event;

namespace platform {

// SDL tells when it read an event of the X server. From here on each is given the time at which it
// was made instead, by the clock of that server, or 0 where nobody knows.
void KeepEventTimes(XDisplay* display);
void SetEventTime(SDL_Event& event); // once SDL has made it

} // namespace platform
