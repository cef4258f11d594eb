/*
 * Disables the owner of a system dialog while that runs, and reports the chosen paths to a
 * recorder. The living ScNativeModal objects form a stack, linked through mOuter from
 * innermostModal on, which Find() searches by owner. The constructor already begins the modal
 * state, so Begin() only has an effect after an End().
 */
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

ScNativeModal* innermostModal = nullptr;

} // namespace

// Only whether otherwise is null matters: the active window is fetched anew once mNoModalWindow is
// in place, which relies on the order of the members.
ScNativeModal::ScNativeModal(ui::UI_Node* parent, HWND otherwise)
    : mKeepAlive(zylcore::utility::HoldIfCounted(parent))
    , mNoModalWindow(std::in_place, ui::UI_NodeManager::Get(), nullptr)
    , mOwner(FindNativeOwner(parent, otherwise ? GetActiveWindow() : nullptr)) // no menu any more
    , mOuter(std::exchange(innermostModal, this))
{
    ui::DisableModalOwners(this, mOwner, nullptr, ui::DisabledLook::Unchanged);
}

ScNativeModal::~ScNativeModal()
{
    // This takes the right object off the stack only if the innermost one dies first, as nested
    // scopes ensure.
    innermostModal = mOuter;
    End();
}

ScNativeModal* ScNativeModal::Find(HWND owner)
{
    auto* found = innermostModal;
    while (found && found->mOwner != owner)
        found = found->mOuter;
    return found;
}

void ScNativeModal::Begin(HWND dialog)
{
    if (mNoModalWindow)
        return;
    mNoModalWindow.emplace(ui::UI_NodeManager::Get(), nullptr);
    ui::DisableModalOwners(this, mOwner, dialog, ui::DisabledLook::Unchanged);
}

void ScNativeModal::End()
{
    ui::RestoreModalOwners(this);
    mNoModalWindow.reset();
}

void TellOfAnswer(std::vector<UTF16String> const& paths)
{
    if (!ui::inputHooks.watcher)
        return;
    UTF16String typed;
    // A single path stands bare, several are each quoted with a space behind them, and none gives
    // an empty text.
    for (UTF16String const& path : paths)
        typed += paths.size() == 1 ? path : L'"' + path + L"\" ";
    ui::inputHooks.watcher->RecordDialogAnswer(typed);
}

} // namespace zylui::dialogs
