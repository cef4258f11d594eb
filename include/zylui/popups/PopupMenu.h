#pragma once

#include "zylui/controls/CustomIconMenuItem.h"
#include "zylui/popups/PopupItemDescriptor.h"
#include "zylui/ui/UI_NodeManager.h"

#include <boost/noncopyable.hpp>

namespace zylui::utility {
class DrawbotImageResourceCache;
class OS_Menu;
class ResourceManager;
} // namespace zylui::utility

namespace zylui::controls {

class BasicFlyoutMenuItem;
class IconFlyoutMenuChangedMessage;
class UI_IconFlyoutMenu;
class UI_Popup;

// How custom-drawn menus look: a column for the check mark, one for the icon, then the text.
enum PopupIconMenuParameter : int {
    kPopupIconMenuParameter_SelectionColumnWidth = 0, // Long32
    kPopupIconMenuParameter_IconColumnWidth = 1, // Long32, also of the popup itself
    kPopupIconMenuParameter_ItemHeight = 2, // Long32
    kPopupIconMenuParameter_StoredValue = 3, // Long32, of no effect
    kPopupIconMenuParameter_CheckMarkIconName = 4, // UTF16String
    kPopupIconMenuParameter_CheckMarkIconNameDark = 5, // UTF16String
    kPopupIconMenuParameter_VerticalSeparator = 6, // bool
};

// The menu of a UI_Popup, which says what the options mean. It is one of the system, or a
// custom-drawn one that stays open when Open() returns.
class PopupMenu : private boost::noncopyable {
public:
    using Function = boost::function<void(UI_Popup& popup)>;

    explicit PopupMenu(UI_Popup& popup);
    ~PopupMenu();

    void Open(Flags<unsigned char> modifiers);

    // A custom-drawn menu is still at work when it has closed, and goes soon after.
    bool IsReleaseTimer(Long32 id) const { return id == mReleaseTimerID; }
    void Release();

    // Of the system. Its IDs begin with 1, and an empty text is a separator.
    static boost::intrusive_ptr<utility::OS_Menu> Make(std::vector<UTF16String> const& texts);

    Function beforeOpening;
    Function afterClosing;
    bool marksWithRadio = false;
    bool isCustomDrawn = false;
    bool liesOnPopup = false;
    bool hasScrollBars = true;
    bool givesFocusBack = true;
    short maxHeight = 0;
    Long32 selectionColumnWidth = 18;
    Long32 iconColumnWidth = 18;
    Long32 itemHeight = 22;
    UTF16String checkMarkIconName{L"SP_SelectedToolFlyout_Xs_N"};
    UTF16String checkMarkIconNameDark{L"SP_SelectedToolFlyout_Xs_N_D"};
    bool hasVerticalSeparator = true;
    CustomIconMenuItem::ImageFunction customIconFunction;
    utility::ResourceManager const* resources = ui::UI_NodeManager::Get()->GetResourceManager();
    utility::DrawbotImageResourceCache const* images =
        ui::UI_NodeManager::Get()->GetDrawbotImageResourceCache();

private:
    void OpenSystemMenu(Flags<unsigned char> modifiers);
    void OpenDrawnMenu();
    boost::intrusive_ptr<BasicFlyoutMenuItem> MakeRow(Long32 index) const;
    void DrawnMenuChanged(IconFlyoutMenuChangedMessage* message);
    void End(long long row, Flags<unsigned char> modifiers, bool takesFocus);
    void TakeChoice(long long row, Flags<unsigned char> modifiers);

    UI_Popup& mPopup;
    boost::intrusive_ptr<UI_IconFlyoutMenu> mDrawnMenu; // the open or the last one
    Connections mHeard; // which may live longer
    Long32 const mReleaseTimerID = ui::UI_NodeManager::Get()->GetUniqueTimerID();
};

} // namespace zylui::controls
