#include "PopupParts.h"

namespace zylui::controls {

using accessibility::AccessibleObject;

// One item as assistive programs see it
class UI_Popup::PopupItemAccHelper : public AccessibleObject {
public:
    PopupItemAccHelper(UI_Popup& popup, long long index)
        : mPopup(popup)
        , mIndex(index)
    {
    }

    bool Acc_GetParent(AccessibleObject** parent) override
    {
        *parent = &mPopup;
        return true;
    }
    bool Acc_GetName(UTF16String& name) const override
    {
        PopupItemDescriptor const* const item = mPopup.FindItem_(mIndex);
        if (item)
            name = item->text;
        return item != nullptr;
    }
    bool Acc_GetRole(accessibility::Role& role) const override
    {
        role = accessibility::kRoleListItem;
        return true;
    }
    bool Acc_GetState(Flags<ULong32>& state) const override
    {
        bool selected = false;
        Acc_IsSelected(selected);
        state = Flags<ULong32>()
                    .Set(accessibility::kAccStateSelectable, !mPopup.IsItemDisabled(mIndex))
                    .Set(accessibility::kAccStateSelected, selected);
        return true;
    }
    bool Acc_IsSelected(bool& selected) const override
    {
        UTF16String const& text = mPopup.mParts->choice.GetText();
        bool const isValue = text.empty()
            ? mIndex == mPopup.GetValue()
            : mPopup.GetItem(mIndex).text == text && mIndex == mPopup.FindStringExact(text);
        selected = isValue && mPopup.IsValueKnown();
        return true;
    }
    bool Acc_Select(Flags<ULong32> selection) override
    {
        auto const keepAlive = zylcore::utility::HoldIfCounted(&mPopup);
        if (selection.IsSet(accessibility::kAccSelectTakeSelection)) {
            if (mPopup.IsDisabled() || mPopup.IsItemDisabled(mIndex))
                return false;
            mPopup.mParts->choice.Choose(mIndex);
            mPopup.FinishedUserChange();
        }
        if (selection.IsSet(accessibility::kAccSelectTakeFocus))
            keepAlive->UI_GainKeyboardFocus(ui::kFocusAdvance);
        return true;
    }

private:
    UI_Popup& mPopup;
    long long const mIndex;
};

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
    *child = nullptr;
    if (index >= items.size())
        return false;
    auto& helper = mItemAccHelpers[items[index]];
    if (!helper)
        helper = boost::make_shared<PopupItemAccHelper>(*this, items[index]);
    *child = helper.get();
    return true;
}

} // namespace zylui::controls
