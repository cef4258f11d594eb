#include "zylui/popups/UI_PicturePopupListBox.h"

#include "DropDownList.h"
#include "zylcore/objects/CheckedDynamicCast.h"
#include "zylcore/objects/ScAtEnd.h"
#include "zylui/drawbot/Drawbot.h"
#include "zylui/drawbot/SurfaceP.h"
#include "zylui/ui/MouseEvent.h"
#include "zylui/ui/OS_ViewContainer.h"

#include <algorithm>

namespace zylui::controls {

using ui::PointerEvent;
using zylcore::geom::Clamp;
using zylcore::utility::HoldIfCounted;

UI_PicturePopupListBox::UI_PicturePopupListBox()
    : mList(MakeDropDownList(
        mHeard.Add([this](Flags<unsigned char> modifiers) { PopupSelChanged(modifiers); }),
        mHeard.Add([this](ui::MouseEvent const& event) { ItemHandledMouseEventFunction(event); })))
{
    UI_SetNodeID("UI_PicturePopupListBox");
    mList->SetWantsKeyboardFocus(false);
}

// Opening and closing

void UI_PicturePopupListBox::ShowPopup(bool autoHide, bool forceUpdate)
{
    if (!IsInWindow())
        zylcore::utility::ThrowInvalidTypeConversion();
    auto const keepAlive = HoldIfCounted(this);
    mForceUpdate |= forceUpdate;
    mRequest = autoHide ? Request::kShowAndHide : Request::kShow;
    zylcore::utility::ScAtEnd const done([&] {
        mRequest = Request::kNone;
        mForceUpdate = false;
    });
    DoPopupMenu(Flags<unsigned char>());
}

void UI_PicturePopupListBox::DoPopupMenu(Flags<unsigned char>)
{
    auto const keepAlive = HoldIfCounted(this);
    if (mForceUpdate && mList->CountItems() > 0)
        CallPreShowMenuCallback();
    if (mList->CountItems() == 0) {
        HidePopup();
        return;
    }
    if (IsPopupUp()) {
        UpdatePopupSize();
        RefreshTimer();
        return;
    }
    bool const isRequested = mRequest != Request::kNone;
    if (!CanOpen() || (!isRequested && IsClickThatClosed()))
        return;
    if (!GetDropDown())
        SetDropDown(new DropDownWindow(*this, "UI_ListBoxPicturePopupWindow",
            new ui::OS_ViewContainer(/*doubleBuffered=*/true), mList,
            [this](bool cancelled) { PopupWindowClosing(cancelled); }));
    if (IsValueUnknown())
        SelectInDropDownList(*mList, -1);
    KeepChoice();
    UpdatePopupSize();
    SetDownState(true);
    RefreshTimer();
    BeginInteractiveChange();
}

void UI_PicturePopupListBox::PopupWindowClosing(bool cancelled)
{
    auto const keepAlive = HoldIfCounted(this);
    if (std::exchange(mTimerInstalled, false))
        UI_RemoveTimer(mTimerID);
    CloseDropDownList(*mList, cancelled, /*takesFocus=*/false);
}

void UI_PicturePopupListBox::UpdatePopupSize()
{
    GetDropDown()->Open(CalculatePopupRect());
}

RectT<Long32> UI_PicturePopupListBox::CalculatePopupRect() const
{
    using zylcore::geom::Rounding;
    using zylcore::geom::RoundToInt;
    constexpr int kDefaultWidth = 200;
    constexpr int kDefaultHeight = 300;

    int width = mPopupWidth == -1 ? kDefaultWidth : mPopupWidth;
    if (mUseRecommendedSize && mPopupWidth != -1) {
        drawbot::SupplierInterface const* const supplier = UI_GetDrawSupplier();
        drawbot::SurfaceP surface(supplier, 1, 1, false);
        drawbot::Drawbot drawbot(supplier, surface.GetMutableImpl());
        width =
            std::max(width, RoundToInt(mList->UI_GetRecommendedSize(&drawbot).x, Rounding::kUp));
    }
    int const height = mPopupHeight == -1 ? kDefaultHeight : mPopupHeight;
    return FindDropDownPlace(*this, {GetDropDownListSize(*mList, width, height), mShowAbove});
}

// The list hides by itself

void UI_PicturePopupListBox::RefreshTimer()
{
    if (std::exchange(mTimerInstalled, mRequest == Request::kShowAndHide))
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

void UI_PicturePopupListBox::ShowValueInList()
{
    if (!IsPopupUp() && IsValueKnown())
        SelectInDropDownList(*mList, GetValue());
}

void UI_PicturePopupListBox::PopupSelChanged(Flags<unsigned char>)
{
    auto const& selected = mList->GetSelectedItems();
    if (selected.empty())
        return;
    auto const keepAlive = HoldIfCounted(this);
    TakeChoiceFromList(static_cast<long long>(*selected.begin()));
    if (!IsPopupUp())
        return;
    RefreshTimer();
    ContinueInteractiveChange(Flags<unsigned char>());
}

void UI_PicturePopupListBox::ItemHandledMouseEventFunction(ui::MouseEvent const& event)
{
    if (!IsPopupUp())
        return;
    if (ChoosesFromList(event))
        HidePopup();
    else
        RefreshTimer(); // people are at work there
}

bool UI_PicturePopupListBox::UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event)
{
    bool const steps = event.IsAction(PointerEvent::kActionWheel) && mList->CountItems() > 0;
    if (!steps)
        return UI_PicturePopup::UI_DoMouseEvent(target, event);
    return IsEnabled() && GetAllowMouseScroll() && DoWheel(event.GetMouseWheelDelta());
}

long long UI_PicturePopupListBox::FindChoice(long long first, long long step) const
{
    for (long long i = first;; i += step) {
        auto const row = mList->GetItem(static_cast<unsigned long long>(i));
        if (!row)
            return -1;
        if (row->IsSelectable())
            return i;
    }
}

// So many rows up from the selected one, or as far as there is something to choose
bool UI_PicturePopupListBox::DoWheel(Long32 delta)
{
    if (delta == 0)
        return false;
    auto const keepAlive = HoldIfCounted(this);
    auto const& selected = mList->GetSelectedItems();
    long long const current = selected.empty() ? -1 : static_cast<long long>(*selected.begin());
    long long const last = static_cast<long long>(mList->CountItems()) - 1;
    long long const step = delta > 0 ? -1 : 1;
    long long const target = current >= 0 ? Clamp<long long>(0, current - delta, last)
        : delta > 0                       ? last
                                          : 0;
    long long found = FindChoice(target, step);
    if (found < 0)
        found = FindChoice(target - step, -step);
    if (found < 0 || found == current)
        return true;
    mList->SelectItem(static_cast<unsigned long long>(found), /*replace=*/true, /*select=*/true);
    TellOfStep();
    return true;
}

bool UI_PicturePopupListBox::UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event)
{
    if (!IsPopupUp())
        return UI_PicturePopup::UI_DoKeyboardEvent(target, event);
    return mList->UI_DoKeyboardEvent(target, event)
        || GetDropDown()->UI_DoKeyboardEvent(target, event);
}

} // namespace zylui::controls
