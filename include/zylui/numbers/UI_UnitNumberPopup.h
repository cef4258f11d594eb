#pragma once

#include "zylui/popups/UI_Popup.h"

namespace zylui::controls {

// A button with a menu of texts, such as units or sizes, for hosts to place beside a field of their
// own. They fill the list, say where the menu opens, and hear what was chosen.
class ZYLUI_API UI_UnitNumberPopup : public UI_Popup {
public:
    using PopupFunction = boost::function<void(unsigned long item)>;
    using PrePopupFunction = boost::function<void()>;
    using MenuPlaceFunction = boost::function<void(ui::UI_Node*& anchor, RectT<float>& rect)>;

    UI_UnitNumberPopup(int popupWidth, int popupHeight);

    std::vector<UTF16String>& GetListItems() { return mListItems; } // an empty one is a separator

    // Items count from 1, separators too. 0: the menu was dismissed.
    void SetPopupCallback(PopupFunction function) { mPopupFunction = std::move(function); }

    // Before each opening, such as to fill the list
    void SetPrePopupCallback(PrePopupFunction function) { mPrePopupFunction = std::move(function); }

    // Gives the node beside which the menu opens, and the place in it. Without one there is no
    // menu.
    void SetGetPopupMenuParamCallback(MenuPlaceFunction function)
    {
        mMenuPlaceFunction = std::move(function);
    }

    // Kept for the owner
    int GetPopupWidth() const { return mPopupWidth; }
    void SetPopupWidth(int width) { mPopupWidth = width; }
    int GetPopupHeight() const { return mPopupHeight; }
    void SetPopupHeight(int height) { mPopupHeight = height; }

protected:
    // UI_Popup
    void DoPopupMenu(Flags<unsigned char> modifiers) override;

private:
    std::vector<UTF16String> mListItems;
    int mPopupWidth;
    int mPopupHeight;
    PopupFunction mPopupFunction;
    PrePopupFunction mPrePopupFunction;
    MenuPlaceFunction mMenuPlaceFunction;
};

} // namespace zylui::controls
