#include "DropDownList.h"

#include "DropDownPlace.h"
#include "PopupChoice.h"
#include "zylui/ui/KeyboardEvent.h"
#include "zylui/ui/MouseEvent.h"

#include <algorithm>

namespace zylui::controls {

using ui::PointerEvent;

namespace {

class PopupsList : public UI_ListBox {
public:
    explicit PopupsList(ItemSelectedCallback const& selected)
        : UI_ListBox(
            /*horizontal=*/false, /*showCheckbox=*/false, /*trackHighlight=*/true, /*wrap=*/false)
        , mSelected(selected)
    {
    }

    // People choose what they point at by Enter, at which the window around the list closes.
    bool UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event) override
    {
        constexpr Flags<unsigned char> kNoModifiers;
        if (event.IsActionKeyDown()
            && (event.CompareShortcut(ui::kKeyCodeEnter, kNoModifiers)
                || event.CompareShortcut(ui::kKeyCodeNumEnter, kNoModifiers)))
            SelectPointedItem_();
        return UI_ListBox::UI_DoKeyboardEvent(target, event);
    }

protected:
    void SelectionChanged(Flags<unsigned char> modifiers) override
    {
        CallFunction(mSelected, modifiers);
        UI_ListBox::SelectionChanged(modifiers);
    }

private:
    ItemSelectedCallback const mSelected;
};

} // namespace

boost::intrusive_ptr<UI_ListBox> DropDownList::Make(
    UI_ListBox::ItemSelectedCallback const& selected,
    UI_ListBox::ItemHandledMouseEventCallback const& handled)
{
    boost::intrusive_ptr<UI_ListBox> const list(new PopupsList(selected));
    list->Init();
    list->SetSupportNoneSelected(true);
    list->SetSupportDeselectAllOnEmptyListClick(true);
    list->SetSupportMultipleSelections(false);
    list->SetItemHandledMouseEventCallback(handled);
    list->SetDisplaysDivider(false);
    list->SetSelectableOnMouseUp(true);
    list->UI_Show(true);
    return list;
}

DropDownList::DropDownList(UI_Popup& popup, UI_ListBox& list, MakeWindow const& makeWindow)
    : DropDown(popup, makeWindow)
    , mList(list)
{
    mChoice.SetList(&list);
}

DropDownList::~DropDownList()
{
    mChoice.SetList(nullptr);
}

RectT<Long32> DropDownList::FindPlace(int width, int height, bool isAbove) const
{
    float const shown = std::min(static_cast<float>(height), mList.GetMaxSize().Height());
    return FindDropDownPlace(mPopup, {{static_cast<float>(width), shown}, isAbove});
}

void DropDownList::Open(RectT<Long32> const& place, bool takesFocus)
{
    if (!IsOpen()) {
        if (mPopup.IsValueUnknown())
            Select(-1);
        mHadSelection = GetSelected() >= 0;
    }
    DropDown::Open(place, takesFocus);
}

long long DropDownList::GetSelected() const
{
    auto const& selected = mList.GetSelectedItems();
    return selected.empty() ? -1 : static_cast<long long>(*selected.begin());
}

bool DropDownList::Select(long long row)
{
    auto const place = static_cast<unsigned long long>(row);
    bool const isThere = mList.GetItem(place) != nullptr;
    long long const selected = GetSelected();
    if (selected == (isThere ? row : -1))
        return false;
    if (isThere)
        mList.SelectItem(place, /*replace=*/true, /*select=*/true);
    else // at once: the list would tell of each of its rows
        mList.DeselectItem(static_cast<unsigned long long>(selected), /*replace=*/true);
    return true;
}

void DropDownList::ShowInPopup(long long index)
{
    auto const keepAlive = zylcore::utility::HoldIfCounted(&mPopup);
    if (IsOpen())
        return mChoice.ChooseInOpenList(index);
    mChoice.ShowItem(index);
    mChoice.KeepAsKnown();
}

void DropDownList::KeepRows()
{
    mChoice.KeepRows();
}

long long DropDownList::FindRow(long long row) const
{
    return mChoice.FindRow(row);
}

void DropDownList::Follow()
{
    long long const row = mChoice.FindRowOfValue();
    bool const isWanted = !IsOpen() || GetSelected() >= 0; // else people have just deselected it
    if (row >= 0 && isWanted)
        Select(row);
}

void DropDownList::TakeOut(unsigned long long row)
{
    Disable(*mList.GetItem(row));
    Follow();
}

void DropDownList::Disable(UI_ListBoxItem& row)
{
    row.SetSelectable(false);
    row.GetItemLabel()->SetDisabled(true);
}

void DropDownList::Close(bool cancelled, bool takesFocus)
{
    if (!IsOpen())
        return;
    auto const keepAlive = zylcore::utility::HoldIfCounted(&mPopup);
    bool const isNews = mPopup.GetAlwaysNotify() || (!mHadSelection && mChoice.HasChosenInList());
    mChoice.KeepUnlessChosen();
    auto const before = mChoice.FindKnown();
    if (cancelled && !(mChoice.Get() == before)) {
        Select(before.isKnown ? before.index : -1); // which is told as any other selection
        mChoice.Show(before);
    }
    DropDown::Close(cancelled || (mChoice.Get() == before && !isNews), takesFocus);
}

bool DropDownList::IsChoice(ui::MouseEvent const& event)
{
    if (!event.IsAction(PointerEvent::kActionDown) && !event.IsAction(PointerEvent::kActionUp))
        return false;
    ui::UI_Node* const leaf = ui::UI_Node::UI_GetMouseOverLeafNode();
    auto* item = dynamic_cast<UI_ListBoxItem*>(leaf);
    if (!item && leaf)
        item = ui::FindParentNodeOfType<UI_ListBoxItem>(leaf, /*allowNull=*/true);
    return !item || item->IsSelectable();
}

} // namespace zylui::controls
