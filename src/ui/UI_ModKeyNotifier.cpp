#include "zylui/ui/UI_ModKeyNotifier.h"

#include "zylui/ui/KeyState.h"
#include "zylui/ui/UI_NodeManager.h"

#include <boost/make_shared.hpp>

namespace zylui::ui {

UI_ModKeyNotifier& UI_ModKeyNotifier::Get()
{
    static UI_ModKeyNotifier notifier;

    // Held by no one else, it went with an earlier node manager.
    UI_NodeManager* const manager = UI_NodeManager::Get();
    if (manager && notifier.mActivationFunction.unique())
        manager->InstallApplicationActivationChangedFunction(notifier.mActivationFunction);
    return notifier;
}

UI_ModKeyNotifier::UI_ModKeyNotifier()
    : mActivationFunction(Callback([this](bool active) { AppChanged(active); }))
{
}

UI_ModKeyNotifier::~UI_ModKeyNotifier()
{
    mActivationFunction->clear();
}

void UI_ModKeyNotifier::InstallModKeyChangedFunction(ModKeyChangedFunction function)
{
    mChangedFunctions.Add(function);
}

void UI_ModKeyNotifier::DispatchModKeyEvent(Flags<unsigned char> modifiers)
{
    if (modifiers == mLastModifiers)
        return;
    mLastModifiers = modifiers;
    mChangedFunctions.Tell(modifiers);
}

void UI_ModKeyNotifier::AppChanged(bool active)
{
    DispatchModKeyEvent(active ? utility::GetCurrentModKeys() : Flags<unsigned char>());
}

} // namespace zylui::ui
