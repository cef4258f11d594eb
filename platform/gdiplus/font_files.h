#pragma once

#include "platform/gdiplus/pixels.h"

#include <fontconfig/fontconfig.h>
#include <hb.h>

namespace Gdiplus {

struct GpFontFamily;

// The file that has a family, or what stands in for it, with all that the user's settings say about
// drawing it. The size of the em is given in pixels.
using FontFile = std::unique_ptr<FcPattern, Releaser<FcPatternDestroy>>;
FontFile FindFontFile(GpFontFamily const& family, int style, double size);
bool Has(FontFile const& file, char const* property, bool byDefault = false);
int GetStripes(FontFile const& file); // of the screen's pixels that letters shall suit: FC_RGBA_...

// What the file says of its letters. It stays. Empty while the file cannot be opened.
hb_face_t* GetFace(FontFile const& file);

} // namespace Gdiplus
