#include "zylui/controls/PopupToggler.h"

namespace zylui::controls {

bool PopupToggler::DoPopup() const
{
    constexpr double kOneClick = 0.1;
    return !mEnd.IsValid() || utility::CurrentTime() - mEnd > kOneClick;
}

void PopupToggler::EndPopup()
{
    mEnd = utility::CurrentTime();
}

} // namespace zylui::controls
