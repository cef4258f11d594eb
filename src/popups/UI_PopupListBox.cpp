#include "zylui/popups/UI_PopupListBox.h"

#include "DropDownList.h"
#include "ui/AddShown.h"
#include "zylcore/objects/CheckedDynamicCast.h"
#include "zylcore/objects/ScAtEnd.h"
#include "zylui/ui/MouseEvent.h"

namespace zylui::controls {

using zylcore::utility::HoldIfCounted;

namespace {

UTF8String const kLabelID = "UI_PopupListBoxStaticText";

} // namespace

UI_PopupListBox::UI_PopupListBox(int popupWidth, int popupHeight)
    : mPopupWidth(popupWidth)
    , mPopupHeight(popupHeight)
    , mList(DropDownList::Make(
          mHeard.Add([this](Flags<unsigned char> modifiers) { PopupSelChanged(modifiers); }),
          mHeard.Add(
              [this](ui::MouseEvent const& event) { ItemHandledMouseEventFunction(event); })))
    , mDropDown(new DropDownList(
          *this, *mList, [this] { return new UI_ListBoxPopupWindow(UI_GetDrawSupplier(), this); }))
{
    UI_SetNodeID("UI_PopupListBox");
}

UI_PopupListBox::~UI_PopupListBox() = default;

// The open list

UI_ListBoxPopupWindow::UI_ListBoxPopupWindow(
    drawbot::SupplierInterface const* drawSupplier, UI_PopupListBox* popup)
    : DropDownWindow(drawSupplier, *popup, "UI_ListBoxPopupWindow", *popup->GetPopupList(),
        [popup](bool cancelled) { popup->PopupWindowClosing(cancelled); })
    , mPopup(popup)
{
}

// The owner may turn to another window as he hears that people begin, such as to a preview.
void UI_ListBoxPopupWindow::UI_ActivationChanged(WindowActivation activation)
{
    if (activation == kWindowDeactivated && mPopup && mPopup->IsDebounce())
        OS_PopupWindow::UI_ActivationChanged(activation);
    else
        DropDownWindow::UI_ActivationChanged(activation);
}

bool UI_PopupListBox::PopupWindowIsUp() const
{
    return mDropDown->IsOpen();
}

void UI_PopupListBox::SyncListBoxFromPopup()
{
    auto const keepAlive = HoldIfCounted(this);
    mList->ClearItems();
    UI_ListBox::ItemSet rows;
    rows.reserve(Size());
    for (auto const& item : GetItems()) {
        auto const row = mList->CreateItem(item.text);
        if (!item.IsSeparator() && IsItemDisabled(static_cast<long long>(rows.size())))
            DropDownList::Disable(*row);
        rows.push_back(row);
    }
    mList->AppendItemSet(rows);
    mFirstRow = mList->GetItem(0);
    mFilledRows = mList->CountItems();
    mDropDown->KeepRows();
    mList->SelectItem(
        static_cast<unsigned long long>(GetValue()), /*replace=*/true, /*select=*/true);
}

long long UI_PopupListBox::GetChoice_(unsigned long long row) const
{
    auto const index = static_cast<long long>(row);
    return IsListOfOwner_() ? index : mDropDown->FindRow(index);
}

// Rows that its owner has put into the list stay there, also behind the popup's items.
void UI_PopupListBox::DoPopupMenu(Flags<unsigned char>)
{
    if (PopupWindowIsUp() || IsClickThatClosed_())
        return;
    auto const keepAlive = HoldIfCounted(this);
    bool const isOurs = !IsListOfOwner_() && mList->CountItems() == mFilledRows;
    if (isOurs || GetPopupType() == kPopupType_ExclusiveAndSearchable) {
        SyncListBoxFromPopup();
        mFilledRows = mList->CountItems(); // with those that a subclass adds
    } else if (!IsListOfOwner_()) {
        mDropDown->Follow();
    }
    mIsOpening = true;
    zylcore::utility::ScAtEnd const done([this] { mIsOpening = false; });
    if (mList->CountItems() > 0)
        mDropDown->Open(mDropDown->FindPlace(mPopupWidth, mPopupHeight), /*takesFocus=*/true);
}

// A closed list has only rows of the owner's to show it in: the popup's items come as it opens.
void UI_PopupListBox::ShowValueInList_()
{
    if (!IsValueKnown() || PopupWindowIsUp() == IsListOfOwner_())
        return;
    if (PopupWindowIsUp())
        mDropDown->Follow();
    else if (mDropDown->Select(GetValue()))
        RefreshCollapsedItem(false);
}

void UI_PopupListBox::PopupSelChanged(Flags<unsigned char>)
{
    auto const& selected = mList->GetSelectedItems();
    if (selected.empty() || !(PopupWindowIsUp() || IsListOfOwner_()))
        return;
    long long const choice = GetChoice_(*selected.begin());
    if (!PopupWindowIsUp())
        return mDropDown->ShowInPopup(choice);
    if (!IsListOfOwner_() && IsValueKnown() && choice == GetValue())
        return; // it follows the value
    if (choice < 0)
        return mDropDown->TakeOut(*selected.begin());
    if (GetPopupType() != kPopupType_ExclusiveAndSearchable)
        return RefreshCollapsedItem(false);
    auto const keepAlive = HoldIfCounted(this);
    mDropDown->ShowInPopup(choice);
    ContinueInteractiveChange(Flags<unsigned char>());
}

void UI_PopupListBox::ItemHandledMouseEventFunction(ui::MouseEvent const& event)
{
    if (PopupWindowIsUp() && DropDownList::IsChoice(event))
        PopupWindowClosing(false);
}

void UI_PopupListBox::PopupWindowClosing(bool cancelled)
{
    auto const keepAlive = HoldIfCounted(this);
    if (!cancelled && PopupWindowIsUp() && !IsListOfOwner_())
        RefreshCollapsedItem(/*skipFill=*/true); // the item may lie elsewhere by now
    mDropDown->Close(cancelled, /*takesFocus=*/true);
}

// A press on what shows in the closed popup is one on the popup.
bool UI_PopupListBox::UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event)
{
    return UI_Popup::UI_DoMouseEvent(IsEditingInPlace() ? target : this, event);
}

// The closed popup

void UI_PopupListBox::RefreshCollapsedItem(bool skipFill)
{
    auto const keepAlive = HoldIfCounted(this);
    if (auto const label = UI_ChildGetFromID(kLabelID))
        ChildRemove(label);
    auto const& selected = mList->GetSelectedItems();
    if (selected.empty())
        return;
    unsigned long long const row = *selected.begin();
    if (!skipFill)
        FillCollapsedItemSpace(GetCollapsedItemSpace_(), mList->GetItem(row));
    if (long long const choice = GetChoice_(row); choice >= 0)
        mDropDown->ShowInPopup(choice);
}

RectT<float> UI_PopupListBox::GetCollapsedItemSpace_() const
{
    RectT<float> const text = GetPopupRectPair(UI_GetLocalRectF(false), GetArrowWidth()).first;
    return InsetRectByEdges(text, {4, 2, 0, 2});
}

void UI_PopupListBox::FillCollapsedItemSpace(
    RectT<float> const& area, boost::intrusive_ptr<UI_ListBoxItem> item)
{
    if (!mFill || !*mFill)
        DefaultFillCollapsedItemSpaceBehaviour(area, item);
    else
        CallFunction(mFill, area, item);
}

void UI_PopupListBox::DefaultFillCollapsedItemSpaceBehaviour(
    RectT<float> const& area, boost::intrusive_ptr<UI_ListBoxItem> item)
{
    // A popup with items of its own draws the text itself.
    if (!Empty() || GetPopupType() == kPopupType_ExclusiveAndSearchable || !item->GetItemLabel())
        return;
    auto const label = ui::AddShown(*this, new UI_StaticText, area);
    label->UI_SetNodeID(kLabelID);
    label->SetValue(item->GetItemLabel()->GetValue());
}

// A mixed value shows none of its texts.
void UI_PopupListBox::PlaceLabel_()
{
    UI_StaticText* const label = GetStaticTextControl(/*allowNull=*/true);
    if (!label)
        return;
    label->UI_SetLocalRectF(GetCollapsedItemSpace_());
    label->UI_Show(IsValueKnown());
}

void UI_PopupListBox::UI_SizeChanged(RectT<float> const& bounds)
{
    PlaceLabel_();
    UI_Popup::UI_SizeChanged(bounds);
}

void UI_PopupListBox::KnownValueStateChanged()
{
    auto const keepAlive = HoldIfCounted(this);
    PlaceLabel_();
    UI_Popup::KnownValueStateChanged();
}

UI_StaticText* UI_PopupListBox::GetStaticTextControl(bool allowNull) const
{
    UI_Node* const label = UI_ChildGetFromID(kLabelID).get();
    return allowNull ? dynamic_cast<UI_StaticText*>(label)
                     : zylcore::utility::CheckedDynamicCast<UI_StaticText>(label);
}

} // namespace zylui::controls
