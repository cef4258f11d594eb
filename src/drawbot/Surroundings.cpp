#include "Surroundings.h"

namespace zylui::drawbot {

Surroundings const Surroundings::none;
Surroundings const* Surroundings::now = &none;

} // namespace zylui::drawbot
