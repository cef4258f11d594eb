#include "InputHooks.h"

#include "GetNativeWindow.h"

#include <algorithm>

namespace zylui::ui {

InputHooks inputHooks;

OS_Window const* FindSystemWindow(HWND window)
{
    auto const& all = inputHooks.systemWindows;
    for (; window && !all.empty(); window = GetParent(window)) {
        auto const found = std::find(all.begin(), all.end(), OS_Window::UI_GetWindow(window));
        if (found != all.end())
            return *found;
    }
    return nullptr;
}

OS_Window const* FindSystemWindow(UI_Node* node)
{
    bool const mayBe = node && !inputHooks.systemWindows.empty();
    return mayBe ? FindSystemWindow(GetRootWindow(*node)) : nullptr;
}

} // namespace zylui::ui
