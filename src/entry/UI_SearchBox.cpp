#include "zylui/entry/UI_SearchBox.h"

#include "controls/SuppliedPicture.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/themes/DefaultTheme.h"
#include "zylui/ui/KeyboardEvent.h"
#include "zylui/ui/KeyboardFocus.h"
#include "zylui/ui/MouseEvent.h"
#include "zylui/utility/StringUtils.h"

namespace zylui::controls {

UI_SearchBox::UI_SearchBox(
    Flags<ULong32> editFlags, EditTextAlignment alignment, bool isDropDown, bool hasHistory)
    : UI_ClearButtonTextEdit(editFlags, alignment)
    , mIsDropDown(isDropDown)
    , mHasHistory(hasHistory)
{
    UI_SetNodeID("UI_SearchBox");
    SetAddonSubviewWidth(GetDefaultClearButtonSize());
    SetClearButtonDownOffset({0, 0});

    ui::InstallThemeChangedFunction(mHeard.Add([this] { UpdateArrow_(); }));
    UpdateArrow_();
    mPopup->SetUseRecommendedPopupSize(true);
    mPopup->SetAllowMouseScroll(false); // it has no term of its own
    mPopup->SetImageSupplyFunction(
        mHeard.Add([this](UI_PictureSupplyMessage* message) { GetMagnifyingGlassImage(message); }));
    ChildPushBack(mPopup);
    mPopup->UI_Show(true);
    if (!mIsDropDown) {
        mPopup->SetDisplayBorderNever(true);
        return;
    }
    mPopup->SetPopupHeight(300);
    mPopup->SetDrawPopupArrow(true);
    NotifyWhenChangedInteractively(Callback([this](UI_InteractiveControlChangedMessage* message) {
        EditTextChangedInteractively(message);
    }));
    if (!mHasHistory)
        return;
    UI_ListBox& list = *mPopup->GetPopupList();
    list.SetItemSelectedCallback(
        mHeard.Add([this](Flags<unsigned char> modifiers) { CB_SearchPopupClicked(modifiers); }));
    list.SetItemHandledMouseEventCallback(
        mHeard.Add([this](ui::MouseEvent const& event) { CB_SearchPopupMouseEvent(event); }));
}

UI_SearchBox::UI_SearchBox(bool isDropDown, bool hasHistory)
    : UI_SearchBox(
        Flags<ULong32>(kEditTextFlag_TabToParent), kEditTextAlignment_Left, isDropDown, hasHistory)
{
}

// Look

void UI_SearchBox::UI_SetLocalRectF(RectT<float> const& frame)
{
    bool const keepsSize = frame.GetSize() == UI_GetLocalRectF(true).GetSize();
    UI_ClearButtonTextEdit::UI_SetLocalRectF(frame);
    if (keepsSize)
        UpdateAddonViews();
}

void UI_SearchBox::UI_SizeChanged(RectT<float> const& bounds)
{
    RectT<float> const button =
        mIsDropDown ? RectT<float>(1, 0, 32, 19) : RectT<float>(4, 2, 19, 15);
    mPopup->UI_SetLocalRectF(button);
    mPopup->SetPopupWidth(mPopupWidth == -1 ? static_cast<int>(bounds.Width()) : mPopupWidth);
    SetTextInset_({button.Width() - 1, 1});
    UI_ClearButtonTextEdit::UI_SizeChanged(bounds);
    PlaceClearButton_({0, 1, GetClearButtonSize_(), GetClearButtonSize_()});
}

void UI_SearchBox::GetClearButtonImage(UI_PictureSupplyMessage* message)
{
    GetSearchImage("SP_SearchStop_14x14_N", message);
}

void UI_SearchBox::UpdateArrow_()
{
    mPopup->SetAlwaysLightTheme(UI_GetCurrentTheme()->GetIconType() == ui::kIconsForLightTheme);
}

void UI_SearchBox::UI_ThemeUpdated(Flags<ULong32> flags)
{
    UpdateArrow_();
    UI_ClearButtonTextEdit::UI_ThemeUpdated(flags);
}

void UI_SearchBox::GetMagnifyingGlassImage(UI_PictureSupplyMessage* message)
{
    GetSearchImage(
        mPopup->Empty() ? "SP_SearchMagnify_Wi_N" : "SP_SearchMagnifyDropDown_Wi_N", message);
}

// These icons suit each theme. What is the dark look of others is the one for the mouse.
void UI_SearchBox::GetSearchImage(UTF8String const& name, UI_PictureSupplyMessage* message) const
{
    bool const isHot = message->GetStateFlags().IsSet(kControlStateDown | kControlStateRollover);
    message->SetImage(GetIcon(
        UI_GetDrawSupplier(), name, isHot ? ui::kIconsForDarkTheme : ui::kIconsForLightTheme));
}

void UI_SearchBox::SetMagnifyingGlassToolTip(char const* key)
{
    mPopup->UI_SetToolTip(utility::LocalizeString(key));
}

// Focus and mouse

void UI_SearchBox::UI_FocusChanged(ui::FocusChangeReason reason)
{
    if (reason == ui::kFocusFromChild || !UI_HasKeyboardFocus(false))
        mPopup->HidePopup();
    UI_ClearButtonTextEdit::UI_FocusChanged(reason);
}

// People go on typing after a click in the list.
bool UI_SearchBox::UI_DoPreMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event)
{
    bool const isInList = target && target->UI_IsChildOf(*mPopup->GetPopupList());
    return !isInList && UI_ClearButtonTextEdit::UI_DoPreMouseEvent(target, event);
}

void UI_SearchBox::ButtonChanged(UI_ButtonChangedMessage* message)
{
    auto const keepAlive = zylcore::utility::HoldIfCounted(this);
    UI_ClearButtonTextEdit::ButtonChanged(message);
    PopulateMRUPopup();
}

// Keys that the text leaves

bool UI_SearchBox::UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event)
{
    if (DoArrow_(event))
        return true;
    bool const isUsed = DoTab_(event) || UI_ClearButtonTextEdit::UI_DoKeyboardEvent(target, event);
    if (mIsDropDown && UI_HasKeyboardFocus(false))
        ShowListFor_(event, isUsed);
    return isUsed;
}

bool UI_SearchBox::DoTab_(ui::KeyboardEvent const& event)
{
    if (!event.CompareShortcut(ui::kKeyCodeTab, Flags<unsigned char>()))
        return false;
    if (event.IsActionKeyDown()) {
        UI_LoseKeyboardFocus();
        UI_Node const* const leaf = UI_GetKeyboardFocusLeafNode();
        bool const isFree = !leaf || UI_IsChildOf(*leaf); // and no listener has moved it on
        if (ui::UI_Container* const container = UI_GetParentContainer(); container && isFree)
            ui::UI_AdvanceFocus(/*forward=*/true, UI_GetIndex(), container);
    }
    return event.IsActionKeyDown() || event.IsActionKeyUp();
}

// Goes from term to term, and over the ends to none.
bool UI_SearchBox::DoArrow_(ui::KeyboardEvent const& event)
{
    bool const up = event.CompareCode(ui::kKeyCodeUpArrow);
    if (!mIsDropDown || !event.IsActionKeyDown()
        || (!up && !event.CompareCode(ui::kKeyCodeDownArrow)))
        return false;

    ShowListFor_(event, /*wasUsed=*/true); // where people choose
    UI_ListBox& list = *mPopup->GetPopupList();
    auto const& selected = list.GetSelectedItems();
    auto const step = static_cast<unsigned long long>(up ? -1 : 1);
    unsigned long long row = !selected.empty() ? *selected.begin() + step
        : up                                   ? list.CountItems() - 1
                                               : 0;
    while (list.GetItem(row) && !(mHasHistory ? IsTerm_(row) : list.GetItem(row)->IsSelectable()))
        row += step;
    if (!list.GetItem(row)) {
        list.DeselectAllItems();
        return true;
    }
    mPickBy = PickBy_::kKey;
    list.SelectItem(row, /*replace=*/true, /*select=*/true);
    mPickBy = PickBy_::kNone;
    return true;
}

// The list opens with each key that types something, and hides again when no more come.
void UI_SearchBox::ShowListFor_(ui::KeyboardEvent const& event, bool wasUsed)
{
    ui::KeyboardCode const code = event.GetCode();
    bool const isArrow =
        event.CompareCode(ui::kKeyCodeUpArrow) || event.CompareCode(ui::kKeyCodeDownArrow);
    bool const deletes =
        event.CompareCode(ui::kKeyCodeBackspace) || event.CompareCode(ui::kKeyCodeDel);
    bool types = false;
    if (!wasUsed && deletes) {
        if (event.IsActionKeyDown())
            ForgetHighlightedTerm_();
        types = true;
    } else if (!wasUsed && code.IsPrintable()) {
        unsigned char const modifiers = event.GetModKey().GetValue();
        types = modifiers != ui::kModKeyControl && modifiers != ui::kModKeyAlt
            && modifiers != ui::kModKeyCommand;
    }
    // A key that comes up only keeps the list open, as its modifiers may have come up before,
    // unless the text has used it to delete. Input methods send characters without keys.
    bool const mayOpen =
        mPopup->UI_GetParentNode() && (!event.IsActionKeyUp() || deletes || mPopup->IsPopupUp());
    if (types && !mPopup->IsPopupUp())
        mPopup->SetValue(-1); // people may choose the same again
    if ((types || isArrow) && mayOpen && !HasNothingToList_())
        mPopup->ShowPopup(/*autoHide=*/true, /*forceUpdate=*/!isArrow);
}

} // namespace zylui::controls
