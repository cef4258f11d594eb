#pragma once

#include "zylui/controls/CustomIconMenuItem.h"
#include "zylui/controls/PopupToggler.h"
#include "zylui/controls/UI_Button.h"
#include "zylui/controls/UI_NumberData.h"
#include "zylui/controls/UI_TextControlBase.h"
#include "zylui/popups/PopupItemDescriptor.h"

#include <map>
#include <memory>
#include <optional>
#include <set>
#include <utility>
#include <vector>

namespace zylui::utility {
class DrawbotImageResourceCache;
class ResourceManager;
} // namespace zylui::utility

namespace zylui::controls {

class DrawPopupParameters;
class PopupChoice;
class UI_PictureSupplyMessage;
class UI_TextEdit;

enum PopupType : int {
    kPopupType_Default = 0, // a menu
    kPopupType_AllowCustom = 1, // people may also type a text that is no item
    kPopupType_ExclusiveAndSearchable = 2, // typing looks for an item
};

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

// A list of which one item shows. People choose another from a menu, with the arrow keys or with
// the wheel, and in editable popups by typing.
//
//     mSize = new UI_Popup;
//     mSize->SetItems({L"Small", L"Large"});
//     mSize->SetValue(0);
//     mSize->NotifyWhenChanged(Callback([this] { SetSize(mSize->GetValue()); })); // the index
//
// A choice from the menu is an interactive change around a changed value; a menu that is dismissed
// cancels it. The owner's own changes notify nobody.
class ZYLUI_API UI_Popup : public UI_Button, public UI_TextControlBase {
public:
    using MenuFunction = boost::function<void(UI_Popup& popup)>;
    using ClickFunction = boost::shared_ptr<boost::function<void()>>;
    using CreateEditFunction = boost::shared_ptr<boost::function<UI_TextEdit*(UI_Popup* popup)>>;
    using RemoveEditFunction =
        boost::shared_ptr<boost::function<void(UI_Popup* popup, UI_TextEdit* edit)>>;

    explicit UI_Popup(
        PopupType type = kPopupType_Default, bool isNumeric = false, bool isCustomControl = false);
    ~UI_Popup() override;

    class PopupItemAccHelper;

    // The value: the index of the current item, -1 for none. Editable popups may have a text of
    // their own in its place.
    long long GetValue() const;
    void SetValue(long long index);
    UTF16String GetValueString() const; // that text, else the item's
    void SetValueString(UTF16String const& text, bool lookUp); // else the text as it is
    UTF16String GetValueIcon() const { return GetItem(GetValue()).iconName; }
    bool GetValueIcon(UTF8String& name) const; // for the theme; true: the owner supplies it
    bool GetValueColor(drawbot::ColorRGBA& color) const; // false: the item has none
    drawbot::ImageInterface const* GetItemSelectedImage() const; // borrowed; null without one
    void SelectedImageMessageFunction(UI_PictureSupplyMessage* message) const; // supplies that

    // The items. An index outside the list reads as an item without a text.
    std::size_t Size() const { return mItems.size(); }
    bool Empty() const { return mItems.empty(); }
    std::vector<PopupItemDescriptor> const& GetItems() const { return mItems; }
    std::vector<UTF16String> GetTextItems() const;

    // Keeps the value and the marks. A list with the same texts is not taken over.
    void SetItems(std::vector<PopupItemDescriptor> const& items);

    // At the end or before another item. AddItem() answers how many items there were, the other one
    // the index of the new item. Marks and the value keep their indices.
    long long AddItem(UTF16String const& text, int index = -1) { return InsertItem_(text, index); }
    long long AddItem(UTF16String const& text, UTF16String const& iconName, int index = -1)
    {
        return InsertItem_({text, iconName}, index);
    }
    long long AddItem(UTF16String const& text, drawbot::ColorRGBA const& color, int index = -1)
    {
        return InsertItem_({text, color}, index);
    }
    long long AddItemWithCustomIcon(UTF16String const& text, int index = -1);

    // Removing an item moves the marks of those behind it, and clears a value from there on.
    bool RemoveItem(long long index);
    void DeleteItem(long long const& index) { RemoveItem(index); }
    void DeleteAllItems();

    UTF16String GetItemString(long long index) const { return GetItem(index).text; }
    bool SetItemString(long long index, UTF16String const& text);
    bool SetItemIconName(int index, UTF16String const& name);
    UTF16String GetItemFontStyle(int index) const { return GetItem(index).fontStyle; }
    void SetItemFontStyle(int index, UTF16String const& style);

    // Marks. Separators always count as disabled.
    bool IsItemDisabled(long long index) const;
    void DisableItem(long long index, bool disable) { Mark_(mDisabledItems, index, disable); }
    void EnableAllItems() { mDisabledItems.clear(); }
    bool IsItemChecked(long long index) const { return mCheckedItems.count(index) > 0; }
    void CheckItem(long long index, bool check) { Mark_(mCheckedItems, index, check); }
    void UncheckAllItems() { mCheckedItems.clear(); }
    void SetItemIncrementable(long long index, bool incrementable) // by keys, wheel and typing
    {
        Mark_(mSkippedItems, index, !incrementable);
    }
    void AllowIncrementingAllItems() { mSkippedItems.clear(); }

    // -1 for none. The others answer the item that has the longest beginning in common with the
    // text, the next one after the current item first, and how long that is.
    long long FindStringExact(UTF16String const& text) const;
    long long FindStringCaseInsensitive(UTF16String const& text, unsigned long long& length) const;
    long long FindNextStringCaseInsensitive(
        UTF16String const& text, unsigned long long& length) const;

    PopupType GetPopupType() const { return mType; }
    void SetPopupType(PopupType type) { SetLook_(type, mType); }
    bool IsEditable() const { return mType != kPopupType_Default; }

    // Tell the owner also when people choose the current item once more.
    bool GetAlwaysNotify() const { return mAlwaysNotify; }
    void SetAlwaysNotify(bool always) { mAlwaysNotify = always; }

    // The menu is one of the system, unless an item has an icon or a colour or the owner wants the
    // custom-drawn one.
    bool GetShouldUseCustomDrawnMenu() const { return mIsMenuCustomDrawn; }
    void SetShouldUseCustomDrawnMenu(bool use) { mIsMenuCustomDrawn = use; }
    bool GetItemCheckStyle() const;
    void SetItemCheckStyle(bool isRadio);
    static bool GetDefaultItemCheckStyle() { return sDefaultItemCheckStyleIsRadio; }
    static void SetDefaultItemCheckStyle(bool isRadio) { sDefaultItemCheckStyleIsRadio = isRadio; }

    // Before a menu opens, and after one of the system closed
    void SetPreShowMenuCallback(MenuFunction const& function) { mBeforeMenu = function; }
    void SetPostShowMenuCallback(MenuFunction const& function) { mAfterMenu = function; }
    void SetOnClickCallback(ClickFunction const& function) { mOnClick = function; } // at each press

    // Custom-drawn menus
    void ShouldPositionSelectedItemOnPopup(bool position);
    void SetUseScrollBarsInCustomFlyout(bool use);
    short GetMaxFlyoutMenuHeight() const;
    void SetMaxFlyoutMenuHeight(short height); // 0: no limit
    bool GetWantsFocusOnFlyoutDismiss() const { return mWantsFocusAfterMenu; }
    void SetWantsFocusOnFlyoutDismiss(bool wants) { mWantsFocusAfterMenu = wants; }
    void SetIconMenuParameter(PopupIconMenuParameter parameter, void const* value);
    Long32 GetIconColumnWidth() const;
    void SetIconColumnWidth(Long32 width);
    void SetCustomIconMenuItemImageFunction(CustomIconMenuItem::ImageFunction const& function);
    void BindResourceManager(utility::ResourceManager const* resourceManager,
        utility::DrawbotImageResourceCache const* imageCache); // where the icons come from

    // Keys and wheel
    bool GetAllowMouseScroll() const { return mAllowMouseScroll; }
    void SetAllowMouseScroll(bool allow) { mAllowMouseScroll = allow; }
    bool GetKeyboardSearchableWhenNotEditable() const { return mKeyboardSearchable; }
    void SetKeyboardSearchableWhenNotEditable(bool searchable) { mKeyboardSearchable = searchable; }
    bool GetScrollFromStartAfterUnknown() const { return mScrollFromStartAfterUnknown; }
    void SetScrollFromStartAfterUnknown(bool fromStart)
    {
        mScrollFromStartAfterUnknown = fromStart;
    }

    // The look
    bool GetDrawDivider() const { return mDrawDivider; }
    bool GetTightMargins() const { return mTightMargins; }
    float GetArrowWidth() const { return mArrowWidth; }
    void SetArrowWidth(float width) { SetLook_(width, mArrowWidth); }
    void SetArrowDirectionRight(bool right) { SetLook_(right, mArrowDirectionRight); }
    unsigned long long GetPopupMaximumWidth() const { return mMaximumWidth; }
    void SetPopupMaximumWidth(unsigned long long width) { mMaximumWidth = width; } // 0: no limit

    // Editing. The field lies over the text while people type, as the child "UI_PopupTextEdit".
    // What they type stays when the owner fills the list again and sets the value that he knows.
    void BeginInPlaceEdit(ui::FocusChangeReason reason);
    bool IsEditingInPlace() const; // until the owner has heard the end
    void HandleRefused_(); // what people have typed there, who are back
    UTF16String GetEditString() const; // as typed so far
    void EditSelectAll();
    std::pair<std::size_t, std::size_t> GetTextSelection(); // start, end
    void SetTextSelection(std::pair<std::size_t, std::size_t> selection);
    void ReplaceTextSelection(wchar_t const* text);

    // What people type chooses no item: the owner gets it from GetEditString() and finds out what
    // it means.
    bool GetClientManagedEdit() const { return mIsEditClientManaged; }
    void SetClientManagedEdit(bool managed) { mIsEditClientManaged = managed; }
    bool GetEmptyStringsAllowed() const { return mAllowsEmptyStrings; } // else it is unknown
    void SetEmptyStringsAllowed(bool allowed);
    ULong32 GetMaximumCharacters() const;
    void SetMaximumCharacters(ULong32 count);
    Flags<ULong32> GetEditTextFlags() const; // EditTextFlag
    void SetEditTextFlags(Flags<ULong32> flags);
    bool GetLoseFocusOnPreMouseForEditControl() const;
    void SetLoseFocusOnPreMouseForEditControl(bool loses);

    // For a field of the owner's own, which becomes a child of the popup
    void InstallCreateInPlaceEditFunction(CreateEditFunction function);
    void InstallRemoveInPlaceEditFunction(RemoveEditFunction function);

    // Popups for numbers edit with a number field.
    bool IsNumeric() const;
    boost::intrusive_ptr<UI_NumberData> GetNumberData() const; // else null
    std::size_t GetDecimalPlaces() const;
    void SetDecimalPlaces(std::size_t count);
    bool GetModifiedScrubbing() const;
    void SetModifiedScrubbing(bool on);

    // The text's part and the arrow's
    static std::pair<RectT<float>, RectT<float>> GetPopupRectPair(
        RectT<float> const& rect, float arrowWidth);

    // The size for these items; the minimum width is kept, a maximum of 0 is none.
    static PointT<float> UI_GetRecommendedSize(drawbot::SupplierInterface const* supplier,
        std::vector<PopupItemDescriptor> const& items, float fontSize, float minimumWidth,
        float maximumWidth, float height, Long32 iconColumnWidth, PointT<float> origin,
        bool customDrawn, bool editable);

    static void Draw(DrawPopupParameters const& params, drawbot::Drawbot* drawbot);

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;
    bool UI_DoCursor(
        ui::UI_Node* target, PointT<float> const& point, Flags<unsigned char> modifiers) override;
    bool UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event) override;
    bool UI_GainKeyboardFocus(ui::FocusChangeReason reason) override; // opens an editable popup
    bool UI_DoTimerNotify(Long32 id) override;
    PointT<float> UI_GetRecommendedSize(drawbot::Drawbot* drawbot) const override;
    void measure(orrivan::extents_t& extents) override;

    // UI_ControlView
    void SetValueUnknown() override;
    bool UI_AllowsSingleKeyMnemonic() const override;

    // UI_Button. Popups report through their value.
    void PerformAction(bool, Flags<unsigned char>, bool) override { }
    bool Acc_GetDefaultActionDescription(UTF16String&) const override { return false; }
    bool Acc_DoDefaultAction() override { return false; }

    // UI_TextControlBase
    UTF16String GetLabelText() const override { return GetValueString(); }
    RectT<float> GetLabelTextRect() const override { return UI_GetLocalRectF(false); }
    float GetFontSize() const override { return GetThemeFontSize(GetFontSizeId()); }
    void SetTextTruncation(drawbot::TextTruncation truncation) override
    {
        SetLook_(truncation, mTextTruncation);
    }
    drawbot::TextTruncation GetTextTruncation() const override { return mTextTruncation; }
    void SetTextAlignment(drawbot::TextAlignment alignment) override
    {
        SetLook_(alignment, mTextAlignment);
    }
    drawbot::TextAlignment GetTextAlignment() const override { return mTextAlignment; }
    void TextControlPropertyChanged() override { UI_InvalidateAll(); }

    // AccessibleObject. The items are children, separators are none.
    bool Acc_ProvidesNameForSelf() const override { return false; }
    bool Acc_GetChildCount(ULong32& count) const override;
    bool Acc_GetChildFromIndex(ULong32 index, AccessibleObject** child) override;
    bool Acc_GetName(UTF16String& name) const override;
    bool Acc_GetValue(UTF16String& value) const override;
    bool Acc_GetState(Flags<ULong32>& state) const override { return UI_Node::Acc_GetState(state); }

    using UI_Button::SetCustomFontSize;
    virtual void SetCustomFontSize(float size) { SetCustomFontSize(GetFontSizeId(), size); }
    virtual bool IsItemIncrementable(long long index) const;
    // Before the arrow
    virtual void SetDrawDivider(bool draw) { SetLook_(draw, mDrawDivider); }
    virtual void SetTightMargins(bool tight) { SetLook_(tight, mTightMargins); }

protected:
    // Lets people choose. Subclasses show something else than the menu.
    virtual void DoPopupMenu(Flags<unsigned char> modifiers);

    // For subclasses with a list in place of the menu: it follows each value that is set.
    virtual void ShowValueInList_() { }

    // For subclasses that open something else
    bool CanOpen_() const { return IsEnabled() && IsInWindow_() && UI_AreAllParentsVisible(); }
    bool IsClickThatClosed_() const; // and does not open it again, as a key does
    void StayClosed_() { mToggler.EndPopup(); } // for the click
    void CallPreShowMenuCallback_();
    void ChooseByStep_(SetNewValue_ const& choose); // at once, also in a field or an open list

    // Goes so many items on or back, past those that cannot be chosen, and tells the owner.
    void IncrementValue(long long step);

    std::set<long long> DeleteValueFromSet(std::set<long long> const& set, long long index) const;

    // The field. Without one the answer is null if that is allowed, else an error.
    UI_TextEdit* GetTextControl(bool allowNull) const;
    void RemovePreviousInPlaceEdit(bool removeTimer);
    void TextEditChanged(UI_InteractiveControlChangedMessage* message);
    void UpdateValueFromEdit();
    void SearchFromEdit(UTF16String const& text);
    void UpdateValueFromString(UTF16String const& text);
    void UpdateEditFromValue();
    void SelectText();

    // UI_Node
    void UI_SizeChanged(RectT<float> const& bounds) override;
    void UI_NodeChanged(NodeChange change) override;

    // UI_Button
    void SendButtonChangedMessage(Flags<unsigned char>) override { }

private:
    friend class DrawPopupParameters;
    friend class PopupChoice;

    PopupItemDescriptor const* FindItem_(long long index) const; // null outside the list
    PopupItemDescriptor const& GetItem(long long index) const; // a separator outside the list
    long long InsertItem_(PopupItemDescriptor const& item, int index); // how many there were
    void ForgetTexts_(); // what was found out about the items
    void SetHasIcons_(bool hasIcons);
    void PlaceField_(); // an open one
    std::vector<long long> const& GetAccessibleItems_() const; // all but separators
    static void Mark_(std::set<long long>& marks, long long index, bool on);
    bool CanChoose_(long long index) const; // by keys, wheel and typing
    long long FindBeginning_(UTF16String const& text, std::size_t first, std::size_t count,
        unsigned long long& length) const;
    float GetNeededWidth_(drawbot::SupplierInterface const* supplier, bool customDrawn) const;
    Long32 GetShownIconColumnWidth_() const { return mHasIcons ? GetIconColumnWidth() : 0; }
    bool UsesCustomDrawnMenu_() const { return mHasIcons || mIsMenuCustomDrawn; }

    bool Press_(ui::MouseEvent const& event);
    bool IsInTextArea_(PointT<float> const& point) const;
    bool SearchByKey_(ui::KeyboardEvent const& event);
    long long GetStepStart_() const;
    long long GetStep_(ui::KeyboardCode key) const; // 0 for other keys

    struct Parts_; // what is chosen, and where people choose
    std::unique_ptr<Parts_> const mParts;
    PopupToggler mToggler;
    ClickFunction mOnClick;
    PopupType mType;
    MenuFunction mBeforeMenu;
    MenuFunction mAfterMenu;
    bool mIsMenuCustomDrawn = false;
    bool mWantsFocusAfterMenu = true;
    bool mIsEditClientManaged = false;
    bool mAllowsEmptyStrings = false;

    std::vector<PopupItemDescriptor> mItems;
    std::set<long long> mDisabledItems;
    std::set<long long> mCheckedItems;
    std::set<long long> mSkippedItems; // not incrementable
    bool mHasIcons = false;
    std::map<long long, boost::shared_ptr<PopupItemAccHelper>> mItemAccHelpers;

    bool mAlwaysNotify = false;
    bool mAllowMouseScroll = true;
    bool mKeyboardSearchable;
    bool mScrollFromStartAfterUnknown = true;

    bool const mIsCustomControl;
    bool mDrawDivider;
    bool mTightMargins = false;
    bool mArrowDirectionRight = false;
    float mArrowWidth = 20;
    PointT<float> mSwatchSize{12, 12};
    drawbot::TextTruncation mTextTruncation = drawbot::kTruncateNone;
    drawbot::TextAlignment mTextAlignment = drawbot::kTextLeft;
    unsigned long long mMaximumWidth = 0;
    struct MeasuredText_ {
        UTF16String fontName;
        float fontSize;
        float width;
    };
    mutable std::optional<MeasuredText_> mWidestText; // until the items change
    mutable std::optional<std::vector<long long>> mAccessibleItems; // likewise

    static bool sDefaultItemCheckStyleIsRadio;
};

// One item as assistive programs see it. The popup has one for each that they asked for.
class ZYLUI_API UI_Popup::PopupItemAccHelper : public accessibility::AccessibleObject {
public:
    PopupItemAccHelper(UI_Popup* popup, unsigned long long index)
        : mPopup(popup)
        , mIndex(static_cast<long long>(index))
    {
    }

    // AccessibleObject
    bool Acc_GetParent(AccessibleObject** parent) override;
    bool Acc_GetChildCount(ULong32& count) const override;
    bool Acc_GetName(UTF16String& name) const override;
    bool Acc_GetRole(accessibility::Role& role) const override;
    bool Acc_GetState(Flags<ULong32>& state) const override;
    bool Acc_IsSelected(bool& selected) const override;
    bool Acc_Select(Flags<ULong32> selection) override;

private:
    UI_Popup* mPopup;
    long long mIndex;
};

} // namespace zylui::controls
