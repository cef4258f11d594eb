#pragma once

#include "zylui/utility/OS_Time.h"

namespace zylui::controls {

// Keeps the click that closed a popup from opening it again.
class PopupToggler {
public:
    bool DoPopup() const { return !mEnd.IsValid() || utility::CurrentTime() - mEnd > 0.1; }
    void EndPopup() { mEnd = utility::CurrentTime(); }

    // While it is open, however that ends
    class ScPopup {
    public:
        explicit ScPopup(PopupToggler& toggler)
            : mToggler(toggler)
        {
        }
        ~ScPopup() { mToggler.EndPopup(); }
        ScPopup(ScPopup const&) = delete;
        ScPopup& operator=(ScPopup const&) = delete;

    private:
        PopupToggler& mToggler;
    };

private:
    utility::OS_Time mEnd;
};

} // namespace zylui::controls
