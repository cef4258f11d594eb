#pragma once

#include "zylui/Export.h"
#include "zylui/platform/platform.h"

namespace zylui::ui {

// Whether there is touch input, and which windows get it. There, too, a finger that no node takes
// is the mouse. The environment variable SIMULATE_TOUCH lets a machine without a touch screen say
// that it has one.
class ZYLUI_API TouchInputManager {
public:
    enum Interfaces : int {
        kInterfaceDefault = 0, // as an argument; as an answer: none
        kInterfaceWindows = 2,
    };

    static TouchInputManager& GetInstance();

    virtual ~TouchInputManager() = default;
    TouchInputManager(TouchInputManager const&) = delete;
    TouchInputManager& operator=(TouchInputManager const&) = delete;

    bool IsInterfaceAvailable(Interfaces kind) const;
    Interfaces RegisterTouch(HWND window, Interfaces kind);
    bool DeRegisterTouch(HWND window);
    Interfaces GetActiveInterface() const { return mActiveInterface; }
    void ShutDown();

private:
    TouchInputManager() = default;

    Interfaces mActiveInterface = kInterfaceDefault;
};

} // namespace zylui::ui
