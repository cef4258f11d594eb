#include "PopupParts.h"
#include "zylui/ui/KeyState.h"

#include <stdexcept>
#include <type_traits>

namespace zylui::controls {

// Opening it

void UI_Popup::DoPopupMenu(Flags<unsigned char> modifiers)
{
    auto const keepAlive = zylcore::utility::HoldIfCounted(this);
    mParts->choice.BeginToOpen();
    CallPreShowMenuCallback_();
    if (mParts->menu.IsDrawnMenuOpen())
        return;
    bool const opens = !Empty() && mParts->choice.CanOpen();
    if (opens && !mToggler.DoPopup()) // by the click that closed it, or as soon after
        return;
    if (opens && UsesCustomDrawnMenu_())
        return mParts->menu.OpenDrawnMenu();
    if (opens)
        mParts->menu.OpenSystemMenu(modifiers);
    CallFunction(mAfterMenu, *this);
}

bool UI_Popup::IsClickThatClosed_() const
{
    return utility::GetRecentEventMouseButtonState() != 0 && !mToggler.DoPopup();
}

void UI_Popup::CallPreShowMenuCallback_()
{
    CallFunction(mBeforeMenu, *this);
}

// How it looks

bool UI_Popup::GetItemCheckStyle() const
{
    return mParts->menu.GetOptions().marksWithRadio;
}

void UI_Popup::SetItemCheckStyle(bool isRadio)
{
    mParts->menu.GetOptions().marksWithRadio = isRadio;
}

void UI_Popup::ShouldPositionSelectedItemOnPopup(bool position)
{
    mParts->menu.GetOptions().liesOnPopup = position;
}

void UI_Popup::SetUseScrollBarsInCustomFlyout(bool use)
{
    mParts->menu.GetOptions().hasScrollBars = use;
}

short UI_Popup::GetMaxFlyoutMenuHeight() const
{
    return mParts->menu.GetOptions().maxHeight;
}

void UI_Popup::SetMaxFlyoutMenuHeight(short height)
{
    mParts->menu.GetOptions().maxHeight = height;
}

Long32 UI_Popup::GetIconColumnWidth() const
{
    return mParts->menu.GetOptions().iconColumnWidth;
}

void UI_Popup::SetIconColumnWidth(Long32 width)
{
    SetLook_(width, mParts->menu.GetOptions().iconColumnWidth);
}

void UI_Popup::SetIconMenuParameter(PopupIconMenuParameter parameter, void const* value)
{
    auto const read = [&](auto& member) {
        SetLook_(*static_cast<std::decay_t<decltype(member)> const*>(value), member);
    };
    auto& options = mParts->menu.GetOptions();
    switch (parameter) {
    case kPopupIconMenuParameter_SelectionColumnWidth:
        return read(options.selectionColumnWidth);
    case kPopupIconMenuParameter_IconColumnWidth:
        return read(options.iconColumnWidth);
    case kPopupIconMenuParameter_ItemHeight:
        return read(options.itemHeight);
    case kPopupIconMenuParameter_StoredValue:
        return;
    case kPopupIconMenuParameter_CheckMarkIconName:
        return read(options.checkMarkIconName);
    case kPopupIconMenuParameter_CheckMarkIconNameDark:
        return read(options.checkMarkIconNameDark);
    case kPopupIconMenuParameter_VerticalSeparator:
        return read(options.hasVerticalSeparator);
    }
}

void UI_Popup::SetCustomIconMenuItemImageFunction(CustomIconMenuItem::ImageFunction const& function)
{
    mParts->menu.GetOptions().customIconFunction = function;
}

void UI_Popup::BindResourceManager(utility::ResourceManager const* resourceManager,
    utility::DrawbotImageResourceCache const* imageCache)
{
    if (!resourceManager || !imageCache)
        throw std::invalid_argument("Invalid Arguments");
    auto& options = mParts->menu.GetOptions();
    options.resources = resourceManager;
    options.images = imageCache;
}

} // namespace zylui::controls
