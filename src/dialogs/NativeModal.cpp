#include "dialogs/NativeModal.h"

#include "ui/GetNativeWindow.h"
#include "ui/InputHooks.h"
#include "ui/ModalOwners.h"

namespace zylui::dialogs {
namespace {

// The window around the node, else the other one
HWND FindNativeOwner(ui::UI_Node* node, HWND otherwise)
{
    HWND const around = node ? ui::GetRootWindow(*node) : nullptr;
    HWND const owner = around ? around : otherwise;
    return owner == GetDesktopWindow() ? nullptr : owner;
}

} // namespace

ScNativeModal::ScNativeModal(ui::UI_Node* parent, HWND otherwise)
    : mKeepAlive(zylcore::utility::HoldIfCounted(parent))
    , mNoModalWindow(ui::UI_NodeManager::Get(), nullptr)
    , mOwner(FindNativeOwner(parent, otherwise ? GetActiveWindow() : nullptr)) // no menu any more
{
    ui::DisableModalOwners(this, mOwner, nullptr, ui::DisabledLook::Unchanged);
}

ScNativeModal::~ScNativeModal()
{
    ui::RestoreModalOwners(this);
}

void TellOfAnswer(std::vector<UTF16String> const& paths)
{
    if (!ui::inputHooks.watcher)
        return;
    UTF16String typed;
    for (UTF16String const& path : paths)
        typed += paths.size() == 1 ? path : L'"' + path + L"\" ";
    ui::inputHooks.watcher->RecordDialogAnswer(typed);
}

} // namespace zylui::dialogs
