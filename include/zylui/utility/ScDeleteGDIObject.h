#pragma once

#include "zylui/drawbot/GdiOwners.h"

namespace zylui::utility {

// Owns an object of GDI of any kind.
using ScDeleteGDIObject = drawbot::ScOwnedGdiObject<HGDIOBJ>;

} // namespace zylui::utility
