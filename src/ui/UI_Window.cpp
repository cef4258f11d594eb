#include "zylui/ui/UI_Window.h"

#include "FocusKeeper.h"

#include <algorithm>

namespace zylui::ui {

UI_Window::~UI_Window()
{
    SetOwner(nullptr);
    for (UI_Window* const owned : mOwned)
        owned->mOwner = nullptr;
}

UI_Window& UI_Window::operator=(UI_Window const& other)
{
    mLiveResizeConstrainsClientArea = other.mLiveResizeConstrainsClientArea;
    SetOwner(other.mOwner);
    return *this;
}

void UI_Window::SetOwner(UI_Window* owner)
{
    if (mOwner) {
        auto& siblings = mOwner->mOwned;
        siblings.erase(std::remove(siblings.begin(), siblings.end(), this), siblings.end());
    }
    mOwner = owner;
    if (owner)
        owner->mOwned.push_back(this);
}

bool UI_Window::OwnedByModalWindow() const
{
    UI_Window const* const modal = FocusKeeper::Get().GetModalWindow();
    UI_Window const* window = this;
    while (window && window != modal)
        window = window->mOwner;
    return window != nullptr && modal != nullptr;
}

PointT<Long32> UI_Window::UI_GetWindowChromeSize() const
{
    return UI_GetGlobalStructureRect().GetSize() - UI_GetLocalRect(false).GetSize();
}

} // namespace zylui::ui
