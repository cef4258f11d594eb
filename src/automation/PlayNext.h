#pragma once

#include "zylui/automation/ActionPlayer.h"

namespace zylui::automateui {

// Before all that waits, a tenth of a second apart: by then the program has seen the one before.
void PlayNext(ActionPlayer::Actions const& actions);

// Whether this key types the character now, on the keyboard that people have and with what is held
bool IsTypedWith(short key, wchar_t character);

// For what no key gives, such as the texts of input methods
bool SendCharacter(wchar_t character);

// Lets go of the keys and buttons that were pressed by playing and never released.
void ReleaseHeldInput();

} // namespace zylui::automateui
