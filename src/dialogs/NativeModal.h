#pragma once

#include "platform/platform.h"
#include "zylcore/system/System.h"
#include "zylui/ui/UI_NodeManager.h"

#include <vector>

namespace zylui::dialogs {

struct WindowEnabledState {
    HWND window;
    BOOL enabled;
};

// The window around the node, else the other one, is the owner of a native dialog and can't be used
// while that is open, nor can the windows that it owns. Null when there is none.
HWND DisableParentWindowsForModalDialog(
    ui::UI_Node* node, std::vector<WindowEnabledState>& list, HWND otherwise);
void RestoreParentWindowsAfterModalDialog(std::vector<WindowEnabledState>& list);

// For the time that the system runs one of its dialogs. Whatever happens in there, the windows come
// back to life.
class ScNativeModal {
public:
    explicit ScNativeModal(ui::UI_Node* parent, HWND otherwise = GetActiveWindow());
    ~ScNativeModal();
    ScNativeModal(ScNativeModal const&) = delete;
    ScNativeModal& operator=(ScNativeModal const&) = delete;

    HWND GetOwner() const { return mOwner; }

private:
    boost::intrusive_ptr<ui::UI_Node> mKeepAlive;
    ui::UI_NodeManager::SetModalWindow mNoModalWindow;
    HWND mActiveWindow;
    std::vector<WindowEnabledState> mDisabledWindows;
    HWND mOwner;
};

inline bool IsWindowsVistaOrLater()
{
    return zylcore::utility::IsWindowsVersionOrLater(6, 0);
}
inline bool IsWindows7OrLater()
{
    return zylcore::utility::IsWindowsVersionOrLater(6, 1);
}

} // namespace zylui::dialogs
