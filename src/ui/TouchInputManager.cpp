#include "zylui/ui/TouchInputManager.h"

#include "zylui/ui/TouchInterface.h"

#include <cstdlib>

namespace zylui::ui {

TouchInterface_WIN& TouchInterface_WIN::GetInstance()
{
    static TouchInterface_WIN instance;
    return instance;
}

bool TouchInterface_WIN::IsInterfaceAvailable()
{
    constexpr int kReadyScreen = NID_READY | NID_INTEGRATED_TOUCH;
    return (GetSystemMetrics(SM_DIGITIZER) & kReadyScreen) == kReadyScreen;
}

bool TouchInterface_WIN::RegisterTouchForInterface(HWND window)
{
    return window && IsInterfaceAvailable()
        && (IsTouchWindow(window, nullptr) || RegisterTouchWindow(window, 0));
}

bool TouchInterface_WIN::DeregisterTouchForInterface(HWND window)
{
    return !IsTouchWindow(window, nullptr) || UnregisterTouchWindow(window);
}

void TouchInterface_WIN::ShutDown() { }

TouchInputManager& TouchInputManager::GetInstance()
{
    static TouchInputManager instance;
    return instance;
}

bool TouchInputManager::IsInterfaceAvailable(Interfaces kind) const
{
    bool const isWindows = kind == kInterfaceDefault || kind == kInterfaceWindows;
    if (isWindows && TouchInterface_WIN::GetInstance().IsInterfaceAvailable())
        return true;
    char const* const simulated = std::getenv("SIMULATE_TOUCH");
    return simulated && std::strtol(simulated, nullptr, 10) > 0;
}

// The host registers each of its windows.
TouchInputManager::Interfaces TouchInputManager::RegisterTouch(HWND window, Interfaces kind)
{
    bool const isWindows = kind == kInterfaceDefault || kind == kInterfaceWindows;
    if (!isWindows)
        DeRegisterTouch(window);
    else if (TouchInterface_WIN::GetInstance().RegisterTouchForInterface(window))
        mActiveInterface = kInterfaceWindows;
    else
        mActiveInterface = kInterfaceDefault;
    return mActiveInterface;
}

bool TouchInputManager::DeRegisterTouch(HWND window)
{
    if (TouchInterface_WIN::GetInstance().DeregisterTouchForInterface(window))
        mActiveInterface = kInterfaceDefault;
    return mActiveInterface == kInterfaceDefault;
}

void TouchInputManager::ShutDown()
{
    mActiveInterface = kInterfaceDefault;
    TouchInterface_WIN::GetInstance().ShutDown();
}

} // namespace zylui::ui
