#pragma once

namespace zylui::automateui {

// Lets go of the keys and buttons that were pressed here and never released.
void ReleaseHeldInput();

} // namespace zylui::automateui
