#include "PopupParts.h"

namespace zylui::controls {

using accessibility::AccessibleObject;

// Items

using Item = UI_Popup::PopupItemAccHelper;

bool Item::Acc_GetParent(AccessibleObject** parent)
{
    *parent = mPopup;
    return true;
}

bool Item::Acc_GetChildCount(ULong32& count) const
{
    count = 0;
    return true;
}

bool Item::Acc_GetName(UTF16String& name) const
{
    PopupItemDescriptor const* const item = mPopup->FindItem_(mIndex);
    if (item)
        name = item->text;
    return item != nullptr;
}

bool Item::Acc_GetRole(accessibility::Role& role) const
{
    role = accessibility::kRoleListItem;
    return true;
}

bool Item::Acc_GetState(Flags<ULong32>& state) const
{
    bool selected = false;
    Acc_IsSelected(selected);
    state = Flags<ULong32>()
                .Set(accessibility::kAccStateSelectable, !mPopup->IsItemDisabled(mIndex))
                .Set(accessibility::kAccStateSelected, selected);
    return true;
}

bool Item::Acc_IsSelected(bool& selected) const
{
    UTF16String const& text = mPopup->mParts->choice.GetText();
    bool const isValue = text.empty()
        ? mIndex == mPopup->GetValue()
        : mPopup->GetItem(mIndex).text == text && mIndex == mPopup->FindStringExact(text);
    selected = isValue && mPopup->IsValueKnown();
    return true;
}

bool Item::Acc_Select(Flags<ULong32> selection)
{
    auto const keepAlive = zylcore::utility::HoldIfCounted(mPopup);
    if (selection.IsSet(accessibility::kAccSelectTakeSelection)) {
        if (mPopup->IsDisabled() || mPopup->IsItemDisabled(mIndex))
            return false;
        mPopup->mParts->choice.Choose(mIndex);
        mPopup->FinishedUserChange();
    }
    if (selection.IsSet(accessibility::kAccSelectTakeFocus))
        keepAlive->UI_GainKeyboardFocus(ui::kFocusAdvance);
    return true;
}

// The popup

// Else a label gives one.
bool UI_Popup::Acc_GetName(UTF16String& name) const
{
    return UI_InteractiveControlView::Acc_GetName(name);
}

bool UI_Popup::Acc_GetValue(UTF16String& value) const
{
    value = IsValueKnown() ? GetValueString() : UTF16String();
    return true;
}

// Assistive programs ask for one after the other, of which there may be thousands.
std::vector<long long> const& UI_Popup::GetAccessibleItems_() const
{
    if (!mAccessibleItems) {
        mAccessibleItems.emplace();
        for (std::size_t i = 0; i < mItems.size(); ++i)
            if (!mItems[i].IsSeparator())
                mAccessibleItems->push_back(static_cast<long long>(i));
    }
    return *mAccessibleItems;
}

bool UI_Popup::Acc_GetChildCount(ULong32& count) const
{
    count = static_cast<ULong32>(GetAccessibleItems_().size());
    return true;
}

bool UI_Popup::Acc_GetChildFromIndex(ULong32 index, AccessibleObject** child)
{
    auto const& items = GetAccessibleItems_();
    ULong32 count = 0;
    Acc_GetChildCount(count);
    *child = nullptr;
    if (index >= count || index >= items.size())
        return false;
    auto& helper = mItemAccHelpers[items[index]];
    if (!helper)
        helper = boost::make_shared<PopupItemAccHelper>(
            this, static_cast<unsigned long long>(items[index]));
    *child = helper.get();
    return true;
}

} // namespace zylui::controls
