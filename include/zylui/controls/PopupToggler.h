#pragma once

#include "zylui/utility/OS_Time.h"

namespace zylui::controls {

// Keeps the click that closed a popup from opening it again.
class ZYLUI_API PopupToggler {
public:
    bool DoPopup() const;
    void EndPopup();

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
