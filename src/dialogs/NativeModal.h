#pragma once

#include "zylcore/system/System.h"
#include "zylui/platform/platform.h"
#include "zylui/ui/UI_NodeManager.h"

#include <optional>
#include <vector>

namespace zylui::dialogs {

// For the time that the system runs one of its dialogs. The window around the parent, else the
// other one, is its owner and can't be used meanwhile. Whatever happens in there, that comes back
// to life.
class ScNativeModal {
public:
    explicit ScNativeModal(ui::UI_Node* parent, HWND otherwise = GetActiveWindow());
    ~ScNativeModal();
    ScNativeModal(ScNativeModal const&) = delete;
    ScNativeModal& operator=(ScNativeModal const&) = delete;

    HWND GetOwner() const { return mOwner; }

    // People may have answered the dialog before its loop ends. It may also open again.
    static ScNativeModal* Find(HWND owner); // the last one over that, or null
    void Begin(HWND dialog);
    void End();

private:
    boost::intrusive_ptr<ui::UI_Node> mKeepAlive;
    std::optional<ui::UI_NodeManager::SetModalWindow> mNoModalWindow; // from Begin() to End()
    HWND mOwner; // or null
    ScNativeModal* mOuter;
};

// Tells a recorder what people chose in one of these dialogs, or that they chose nothing.
void TellOfAnswer(std::vector<UTF16String> const& paths);

inline bool IsWindowsVistaOrLater()
{
    return zylcore::utility::IsWindowsVersionOrLater(6, 0);
}
inline bool IsWindows7OrLater()
{
    return zylcore::utility::IsWindowsVersionOrLater(6, 1);
}

} // namespace zylui::dialogs
