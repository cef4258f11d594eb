#pragma once

#include "zylui/popups/UI_Popup.h"
#include "zylui/ui/UI_NodeManager.h"

#include <boost/noncopyable.hpp>

namespace zylui::utility {
class OS_Menu;
}

namespace zylui::controls {

class BasicFlyoutMenuItem;
class IconFlyoutMenuChangedMessage;
class PopupChoice;
class UI_IconFlyoutMenu;

// The menu in which people choose an item of a UI_Popup: one of the system, or a custom-drawn one.
// What they choose there, or that they dismiss it, goes to PopupChoice.
class PopupMenu : private boost::noncopyable {
public:
    // As the owner sets them at the popup, whose header says what they mean. All but the first are
    // for custom-drawn menus.
    struct Options {
        bool marksWithRadio = false;
        bool liesOnPopup = false;
        bool hasScrollBars = true;
        bool hasVerticalSeparator = true;
        short maxHeight = 0;
        Long32 selectionColumnWidth = 18;
        Long32 iconColumnWidth = 18;
        Long32 itemHeight = 22;
        UTF16String checkMarkIconName{L"SP_SelectedToolFlyout_Xs_N"};
        UTF16String checkMarkIconNameDark{L"SP_SelectedToolFlyout_Xs_N_D"};
        CustomIconMenuItem::ImageFunction customIconFunction;
        utility::ResourceManager const* resources = ui::UI_NodeManager::Get()->GetResourceManager();
        utility::DrawbotImageResourceCache const* images =
            ui::UI_NodeManager::Get()->GetDrawbotImageResourceCache();
    };

    PopupMenu(UI_Popup& popup, PopupChoice& choice);
    ~PopupMenu();

    Options& GetOptions() { return mOptions; } // which count from the next opening on

    void OpenSystemMenu(Flags<unsigned char> modifiers); // and wait for its end
    void OpenDrawnMenu(); // and let it stay open
    bool IsDrawnMenuOpen() const;

    // A custom-drawn menu is still at work when it has closed, and goes soon after.
    bool IsReleaseTimer(Long32 id) const { return id == mReleaseTimerID; }
    void Release();

    // A menu of the system for any control. Its IDs begin with 1, and an empty text is a separator.
    static boost::intrusive_ptr<utility::OS_Menu> Make(std::vector<UTF16String> const& texts);

private:
    boost::intrusive_ptr<BasicFlyoutMenuItem> MakeRow(Long32 index) const;
    void HandleChange(IconFlyoutMenuChangedMessage* message);

    UI_Popup& mPopup;
    PopupChoice& mChoice;
    Options mOptions;
    boost::intrusive_ptr<UI_IconFlyoutMenu> mDrawnMenu; // the open or the last one
    Connections mHeard; // which may live longer
    Long32 const mReleaseTimerID = ui::UI_NodeManager::Get()->GetUniqueTimerID();
};

} // namespace zylui::controls
