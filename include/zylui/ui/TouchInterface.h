#pragma once

#include "zylui/Export.h"
#include "zylui/platform/platform.h"

namespace zylui::ui {

// A way of the system to report touches. Windows get them only after they were registered.
class ZYLUI_API TouchInterface {
public:
    virtual ~TouchInterface() = default;

    virtual bool RegisterTouchForInterface(HWND window) = 0;
    virtual bool DeregisterTouchForInterface(HWND window) = 0;
    virtual bool IsInterfaceAvailable() = 0;
    virtual void ShutDown() = 0;
};

class ZYLUI_API TouchInterface_WIN : public TouchInterface {
public:
    static TouchInterface_WIN& GetInstance();

    // TouchInterface
    bool RegisterTouchForInterface(HWND window) override;
    bool DeregisterTouchForInterface(HWND window) override;
    bool IsInterfaceAvailable() override;
    void ShutDown() override;
};

} // namespace zylui::ui
