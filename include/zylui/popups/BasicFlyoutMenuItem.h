#pragma once

#include "zylcore/objects/SharedFunctions.h"
#include "zylui/popups/AlignSizeInRect.h"
#include "zylui/ui/MessageT.h"
#include "zylui/ui/UI_SubView.h"

namespace zylui::drawbot {
class ImageInterface;
}
namespace zylui::utility {
class DrawbotImageResourceCache;
class ResourceManager;
} // namespace zylui::utility

namespace zylui::controls {

class BasicMenuItem;
class UI_Divider;
class UI_IconFlyoutMenu;
class UI_PictureSupplyMessage;
class UI_StaticImage;
class UI_StaticText;

// One row of a UI_IconFlyoutMenu: a column for the check mark, the text and the shortcut. A row
// made without a record is a separator. The widths and heights are node units.
class ZYLUI_API BasicFlyoutMenuItem : public ui::UI_SubView {
public:
    BasicFlyoutMenuItem(utility::ResourceManager const& resources,
        utility::DrawbotImageResourceCache const& images); // a separator
    BasicFlyoutMenuItem(bool selected, utility::ResourceManager const& resources,
        utility::DrawbotImageResourceCache const& images);
    ~BasicFlyoutMenuItem() override;

    static Long32 GetMenuItemAdditionalSpacing() { return 22; } // in the width of each row

    Long32 GetHeight() const { return IsItemASeparator() ? 5 : mItemHeight; }
    void SetItemHeight(Long32 height) { mItemHeight = height; }
    Long32 GetSelectionColumnWidth() const { return mSelectionColumnWidth; }
    void SetSelectionColumnWidth(Long32 width) { mSelectionColumnWidth = width; }

    bool IsItemASeparator() const { return mDivider != nullptr; }
    bool IsItemHighlightable() const { return !IsItemASeparator() && UI_IsEnabled(); }
    bool IsItemEnabled() const { return !mItemDisabled; }
    bool IsItemDisabled() const { return mItemDisabled; }

    // The check mark follows with SetCheckMarker().
    bool IsSelected() const { return mSelected; }
    void SetItemSelected(bool selected) { mSelected = selected; }
    void SetCheckMarker();
    void SetCheckMarkIconNameNormal(UTF16String const& name) { mCheckMarkNormal = name; }
    void SetCheckMarkIconNameDark(UTF16String const& name) { mCheckMarkDark = name; }
    void SetRectAsCheckStyle(bool rect); // a small square as the check mark; false does nothing

    void SetTextLabelFontSize(Long32 size);
    void SetItemTextFont(UTF16String const& style); // such as "Bold"

    // For the menu
    void SetIndex(Long32 index) { mIndex = index; }
    void SetVerticalSeparator(bool hasSeparator) { mVerticalSeparator = hasSeparator; }

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;
    bool UI_InvalidateOnMouseOverChange(bool) const override { return true; }
    bool UI_InvalidateOnKeyboardFocusChange(bool) const override { return true; }

    // AccessibleObject. As an item of a menu, without the parts that it draws.
    bool Acc_IsAccessible() const override { return true; }
    bool Acc_ProvidesNameForSelf() const override { return true; }
    bool Acc_GetChildCount(ULong32& count) const override;
    bool Acc_GetChildFromIndex(ULong32 index, AccessibleObject** child) override;
    bool Acc_GetName(UTF16String& name) const override;
    bool Acc_GetKeyboardShortcut(UTF16String& shortcut) const override;
    bool Acc_GetRole(accessibility::Role& role) const override;
    bool Acc_GetState(Flags<ULong32>& state) const override;
    bool Acc_IsFocused(bool& focused) const override;
    bool Acc_GetDefaultActionDescription(UTF16String& description) const override;
    bool Acc_DoDefaultAction() override;

    virtual Long32 GetMinimumWidth() const; // texts have a width once the row is in its menu
    virtual void SetItemEnabled(bool enabled);

protected:
    friend class UI_IconFlyoutMenu;

    void InitializeDefaultLayoutParameters();
    UI_IconFlyoutMenu* GetIconFlyoutMenu(); // an error outside a menu
    UI_IconFlyoutMenu const* GetIconFlyoutMenu() const;
    void GetItemSelectedImage(UI_PictureSupplyMessage* message);

    virtual Long32 GetTextIndent_() const { return 0; } // behind the column of the check mark

    // For subclasses with a record
    void ShowTexts_(BasicMenuItem const& record);
    void LayOut_(RectT<float> const& bounds); // the check mark and the texts, or the line

    // Of a picture of the library; null when there is none
    drawbot::ImageInterface const* GetImage_(UTF16String const& name) const;
    bool HasDarkTheme_() const;
    Long32 GetItemHeight_() const { return mItemHeight; }

    Connections mHeard; // of the pictures, which others may hold for longer

private:
    PointT<float> GetCheckMarkSize_() const;
    bool IsChosenBy_(ui::MouseEvent const& event, UI_IconFlyoutMenu& menu) const;

    bool mHighlighted = false;
    boost::intrusive_ptr<UI_StaticImage> mCheckImage; // these three are null in separators
    boost::intrusive_ptr<UI_StaticText> mTextLabel;
    boost::intrusive_ptr<UI_StaticText> mShortcutLabel;
    boost::intrusive_ptr<UI_Divider> mDivider; // in separators only
    utility::ResourceManager const* mResources;
    utility::DrawbotImageResourceCache const* mImages;
    bool mSelected = false;
    bool mItemDisabled = false;
    bool mVerticalSeparator = false;
    Long32 mSelectionColumnWidth = 20;
    Long32 mItemHeight = 24;
    UTF16String mCheckMarkNormal;
    UTF16String mCheckMarkDark;
    Long32 mIndex = 0;
};

} // namespace zylui::controls
