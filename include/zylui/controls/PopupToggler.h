#pragma once

#include "zylui/utility/OS_Time.h"

namespace zylui::controls {

// Keeps the click that closed a popup from opening it again.
class PopupToggler {
public:
    bool DoPopup() const { return !mEnd.IsValid() || utility::CurrentTime() - mEnd > 0.1; }
    void EndPopup() { mEnd = utility::CurrentTime(); }

private:
    utility::OS_Time mEnd;
};

} // namespace zylui::controls
