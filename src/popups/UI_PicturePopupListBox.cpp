#include "zylui/popups/UI_PicturePopupListBox.h"

#include "DropDownList.h"
#include "ui/GetRecommendedSize.h"
#include "zylcore/objects/ScAtEnd.h"
#include "zylui/ui/MouseEvent.h"

#include <algorithm>

namespace zylui::controls {

using ui::PointerEvent;
using zylcore::geom::Clamp;
using zylcore::utility::HoldIfCounted;

UI_PicturePopupListBox::UI_PicturePopupListBox()
    : mList(DropDownList::Make(
        mHeard.Add([this](Flags<unsigned char> modifiers) { PopupSelChanged(modifiers); }),
        mHeard.Add([this](ui::MouseEvent const& event) { ItemHandledMouseEventFunction(event); })))
    , mDropDown(new DropDownList(*this, *mList,
          [this] { return new UI_ListBoxPicturePopupWindow(UI_GetDrawSupplier(), this); }))
{
    UI_SetNodeID("UI_PicturePopupListBox");
    mList->SetWantsKeyboardFocus(false);
}

UI_PicturePopupListBox::~UI_PicturePopupListBox() = default;

// Opening and closing

UI_ListBoxPicturePopupWindow::UI_ListBoxPicturePopupWindow(
    drawbot::SupplierInterface const* drawSupplier, UI_PicturePopupListBox* popup)
    : DropDownWindow(drawSupplier, *popup, "UI_ListBoxPicturePopupWindow", *popup->GetPopupList(),
        [popup](bool cancelled) { popup->PopupWindowClosing(cancelled); })
{
}

bool UI_PicturePopupListBox::IsPopupUp() const
{
    return mDropDown->IsOpen();
}

void UI_PicturePopupListBox::ShowPopup(bool autoHide, bool forceUpdate)
{
    if (mList->CountItems() > 0 && !IsInWindow_())
        zylcore::utility::ThrowInvalidTypeConversion();
    auto const keepAlive = HoldIfCounted(this);
    mForceUpdate |= forceUpdate;
    mRequest = autoHide ? Request_::kShowAndHide : Request_::kShow;
    zylcore::utility::ScAtEnd const done([&] {
        mRequest = Request_::kNone;
        mForceUpdate = false;
    });
    DoPopupMenu(Flags<unsigned char>());
}

void UI_PicturePopupListBox::DoPopupMenu(Flags<unsigned char>)
{
    auto const keepAlive = HoldIfCounted(this);
    if (mForceUpdate && mList->CountItems() > 0)
        CallPreShowMenuCallback_();
    if (mList->CountItems() == 0 && IsPopupUp())
        HidePopup();
    if (mList->CountItems() == 0 || (!IsPopupUp() && IsClickThatClosed_()))
        return;
    RefreshTimer();
    mFittedRows = mList->CountItems();
    mDropDown->Open(CalculatePopupRect(), /*takesFocus=*/false);
}

void UI_PicturePopupListBox::PopupWindowClosing(bool cancelled)
{
    auto const keepAlive = HoldIfCounted(this);
    if (std::exchange(mTimerInstalled, false))
        UI_RemoveTimer(mTimerID);
    mDropDown->Close(cancelled, /*takesFocus=*/false);
}

void UI_PicturePopupListBox::UpdatePopupSize()
{
    mDropDown->Fit(CalculatePopupRect());
}

RectT<Long32> UI_PicturePopupListBox::CalculatePopupRect() const
{
    using zylcore::geom::Rounding;
    using zylcore::geom::RoundToInt;
    constexpr int kDefaultWidth = 200;
    constexpr int kDefaultHeight = 300;

    int width = mPopupWidth == -1 ? kDefaultWidth : mPopupWidth;
    if (mUseRecommendedSize && mPopupWidth != -1) {
        float const needed = ui::GetRecommendedSize(*mList, UI_GetDrawSupplier()).x;
        width = std::max(width, RoundToInt(needed, Rounding::kUp));
    }
    int const height = mPopupHeight == -1 ? kDefaultHeight : mPopupHeight;
    return mDropDown->FindPlace(width, height, mShowAbove);
}

// The list hides by itself

void UI_PicturePopupListBox::RefreshTimer()
{
    if (std::exchange(mTimerInstalled, mRequest == Request_::kShowAndHide))
        UI_RemoveTimer(mTimerID);
    if (mTimerInstalled)
        UI_InstallTimer(mPopupDuration, mTimerID);
}

bool UI_PicturePopupListBox::UI_DoTimerNotify(Long32 id)
{
    if (id != mTimerID)
        return UI_PicturePopup::UI_DoTimerNotify(id);
    HidePopup();
    return true;
}

// Choosing

void UI_PicturePopupListBox::ShowValueInList_()
{
    if (!IsPopupUp() && IsValueKnown())
        mDropDown->Select(GetValue());
}

void UI_PicturePopupListBox::PopupSelChanged(Flags<unsigned char>)
{
    auto const& selected = mList->GetSelectedItems();
    if (selected.empty())
        return;
    auto const keepAlive = HoldIfCounted(this);
    mDropDown->ShowInPopup(static_cast<long long>(*selected.begin()));
    if (!IsPopupUp())
        return;
    RefreshTimer();
    ContinueInteractiveChange(Flags<unsigned char>());
}

void UI_PicturePopupListBox::ItemHandledMouseEventFunction(ui::MouseEvent const& event)
{
    if (!IsPopupUp())
        return;
    if (DropDownList::IsChoice(event))
        HidePopup();
    else if (mList->CountItems() != mFittedRows) // people are at work there
        ShowPopup(/*autoHide=*/false, /*forceUpdate=*/false);
    else
        RefreshTimer();
}

bool UI_PicturePopupListBox::UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event)
{
    bool const steps = event.IsAction(PointerEvent::kActionWheel) && mList->CountItems() > 0;
    if (!steps)
        return UI_PicturePopup::UI_DoMouseEvent(target, event);
    return IsEnabled() && GetAllowMouseScroll() && DoWheel_(event.GetMouseWheelDelta());
}

// So many rows up from the selected one, or as far as there is something to choose
bool UI_PicturePopupListBox::DoWheel_(Long32 delta)
{
    if (delta == 0)
        return false;
    auto const keepAlive = HoldIfCounted(this);
    auto const& selected = mList->GetSelectedItems();
    auto const last = static_cast<long long>(mList->CountItems()) - 1;
    int const step = delta > 0 ? -1 : 1;
    long long const target = !selected.empty()
        ? Clamp<long long>(0, static_cast<long long>(*selected.begin()) - delta, last)
        : delta > 0 ? last
                    : 0;
    std::size_t found = mList->FindSelectable_(static_cast<std::size_t>(target), step);
    if (!mList->GetItem(found))
        found = mList->FindSelectable_(static_cast<std::size_t>(target - step), -step);
    if (!mList->GetItem(found) || selected.count(found) > 0)
        return true;
    ChooseByStep_([&] {
        mList->SelectItem(found, /*replace=*/true, /*select=*/true);
        return mList->GetSelectedItems().count(found) > 0;
    });
    return true;
}

bool UI_PicturePopupListBox::UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event)
{
    if (!IsPopupUp())
        return UI_PicturePopup::UI_DoKeyboardEvent(target, event);
    return mList->UI_DoKeyboardEvent(target, event)
        || mDropDown->GetWindow().UI_DoKeyboardEvent(target, event);
}

} // namespace zylui::controls
