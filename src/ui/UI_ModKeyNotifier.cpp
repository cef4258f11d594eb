#include "zylui/ui/UI_ModKeyNotifier.h"

namespace zylui::ui {

UI_ModKeyNotifier::~UI_ModKeyNotifier() = default;

UI_ModKeyNotifier& UI_ModKeyNotifier::Get()
{
    static UI_ModKeyNotifier notifier;
    return notifier;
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

} // namespace zylui::ui
