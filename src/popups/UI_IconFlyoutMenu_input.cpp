#include "Dismissal.h"
#include "zylui/containers/UI_ScrollView.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/popups/IconFlyoutMenuItemContainer.h"
#include "zylui/popups/UI_IconFlyoutMenu.h"
#include "zylui/popups/UI_PopupScrollerButton.h"
#include "zylui/sliders/UI_ScrollBar.h"
#include "zylui/ui/KeyState.h"
#include "zylui/ui/KeyboardEvent.h"

#include <algorithm>

namespace zylui::controls {

using ui::PointerEvent;
using ui::UI_Node;

// The mouse and other windows

bool UI_IconFlyoutMenu::UI_DoPreMouseEvent(UI_Node* target, ui::MouseEvent const& event)
{
    return mDismissal->HandlePreMouse(target, event);
}

void UI_IconFlyoutMenu::UI_ActivationChanged(WindowActivation activation)
{
    OS_PopupWindow::UI_ActivationChanged(activation);
    mDismissal->HandleActivation(activation);
}

bool UI_IconFlyoutMenu::UI_DoMouseEvent(UI_Node* target, ui::MouseEvent const& event)
{
    if (target && (target == mUpScroller || target == mDownScroller))
        return false;
    if (event.IsAction(PointerEvent::kActionWheel)) {
        UpdateButtonsVisibility();
        HighlightRowAt_(event.GetPosition());
    }
    return true;
}

// The mouse rests while the wheel moves the rows under it.
void UI_IconFlyoutMenu::HighlightRowAt_(PointT<float> mouse)
{
    auto const [isHit, leaf] =
        GetChildHit(/*recursive=*/true, /*skipNativeChildren=*/false, &mouse);
    BasicFlyoutMenuItem* row = nullptr;
    for (UI_Node* node = isHit ? leaf->get() : nullptr; node && !row;
         node = node->UI_GetParentNode())
        row = dynamic_cast<BasicFlyoutMenuItem*>(node);
    if (row)
        Highlight_(row);
    else
        ClearHighlight(/*repaint=*/true);
}

// Keys

bool UI_IconFlyoutMenu::UI_DoPreKeyboardEvent(UI_Node*, ui::KeyboardEvent const& event)
{
    if (!mDismissal->IsOpen() || !event.IsActionKeyDown() || !UI_IsShown())
        return false;

    ULong32 const key = event.GetCode().GetValue(/*withKeypadBit=*/false);
    switch (key) {
    case ui::kKeyCodeSpace:
    case ui::kKeyCodeEnter:
    case ui::kKeyCodeNumEnter:
        if (event.IsRepeat()) // of the press that opened the menu
            return true;
        // The character is not for whoever has the focus next.
        utility::ConsumeNextKeyEvent();
        if (mHighlighted && !mHighlighted->IsItemHighlightable()) // any more
            return true;
        SelectItem(FindHighlightedItemIndex());
        return true;
    case ui::kKeyCodeEsc:
        SelectItem(-1);
        return true;
    case ui::kKeyCodeTab:
        SelectItem(-1);
        return false;
    default:
        MoveHighlight(key);
        return true;
    }
}

void UI_IconFlyoutMenu::Highlight_(BasicFlyoutMenuItem* row)
{
    if (mHighlighted == row)
        return;
    ClearHighlight(/*repaint=*/true);
    mHighlighted = row;
    row->mHighlighted = true;
    row->UI_InvalidateAll();
    row->Acc_GetAccessibilityHandler().NotifyAccessibleEvent(accessibility::kAccEventFocus);
}

ui::UI_Container::ChildList::iterator UI_IconFlyoutMenu::ClearHighlight(bool repaint)
{
    ui::UI_Container& container = *GetIconFlyoutMenuItemContainer();
    boost::intrusive_ptr<BasicFlyoutMenuItem> const row = std::exchange(mHighlighted, nullptr);
    if (!row)
        return container.ChildEnd();
    row->mHighlighted = false;
    if (repaint)
        row->UI_InvalidateAll();
    return row->UI_GetParentContainer() == &container ? container.ChildBegin() + row->UI_GetIndex()
                                                      : container.ChildEnd();
}

Long32 UI_IconFlyoutMenu::FindHighlightedItemIndex() const
{
    bool const isThere =
        mHighlighted && mHighlighted->UI_GetParentContainer() == GetIconFlyoutMenuItemContainer();
    return isThere ? mHighlighted->mIndex : -1;
}

Long32 UI_IconFlyoutMenu::FindPreviousSelectedItem() const
{
    BasicFlyoutMenuItem const* const row = FindSelectedRow_();
    return row ? row->mIndex : -1;
}

BasicFlyoutMenuItem* UI_IconFlyoutMenu::FindSelectedRow_() const
{
    ui::UI_Container const& container = *GetIconFlyoutMenuItemContainer();
    for (std::size_t i = 0; i < container.ChildSize(); ++i) {
        auto* const row = container.ChildGetAs<BasicFlyoutMenuItem>(i, /*plain=*/true);
        if (row && row->IsSelected())
            return row;
    }
    return nullptr;
}

void UI_IconFlyoutMenu::MoveHighlight(ULong32 const& keyCode)
{
    Long32 const highlighted = FindHighlightedItemIndex();
    Long32 const current = highlighted >= 0 ? highlighted : FindPreviousSelectedItem();
    Long32 start = 0;
    Long32 step = 1;
    switch (keyCode) {
    case ui::kKeyCodeHome:
    case ui::kKeyCodePageUp:
        break;
    case ui::kKeyCodeDownArrow:
        start = highlighted >= 0 ? highlighted + 1 : std::max<Long32>(current, 0);
        break;
    case ui::kKeyCodeUpArrow:
        start = std::max<Long32>(current, 0) - 1;
        step = -1;
        break;
    case ui::kKeyCodeEnd:
    case ui::kKeyCodePageDown:
        start = -1;
        step = -1;
        break;
    default:
        return;
    }

    auto const count = static_cast<Long32>(GetIconFlyoutMenuItemContainer()->ChildSize());
    for (Long32 i = 0; i < count; ++i) {
        BasicFlyoutMenuItem* const row = FindRow_(((start + i * step) % count + count) % count);
        if (row && row->IsItemHighlightable()) {
            Highlight_(row);
            ScrollIntoView(row->UI_GetLocalRectF(true), /*updateNow=*/true, /*alignTop=*/false);
            return;
        }
    }
}

// Scrolling

void UI_IconFlyoutMenu::ScrollIntoView(RectT<float> const& rect, bool updateNow, bool alignTop)
{
    auto const keepAlive = zylcore::utility::HoldIfCounted(this);
    RectT<float> const view = mScrollView->GetViewedContentRectF();
    float distance = 0;
    if (alignTop || rect.Top() < view.Top())
        distance = view.Top() - rect.Top();
    else if (rect.Bottom() > view.Bottom())
        distance = view.Bottom() - rect.Bottom();
    mScrollView->OffsetScroll({0, distance}, nullptr, nullptr, updateNow);
    UpdateButtonsVisibility();
}

void UI_IconFlyoutMenu::ScrollFirstSelectedItemIntoView(bool alignTop, bool updateNow)
{
    if (BasicFlyoutMenuItem const* const selected = FindSelectedRow_())
        ScrollIntoView(selected->UI_GetLocalRectF(true), updateNow, alignTop);
}

void UI_IconFlyoutMenu::UpdateButtonsVisibility()
{
    if (!mUpScroller || !mScrolling)
        return;
    UI_ScrollBar const& bar = *mScrollView->GetScrollBarY();
    mUpScroller->SetDisabled(bar.GetValue().first <= bar.GetExtent().first);
    mDownScroller->SetDisabled(bar.GetValue().second >= bar.GetExtent().second);
}

void UI_IconFlyoutMenu::UpButtonPressed(UI_InteractiveControlChangedMessage* message)
{
    ScrollOnce_(*message, mScrollSize);
}

void UI_IconFlyoutMenu::DownButtonPressed(UI_InteractiveControlChangedMessage* message)
{
    ScrollOnce_(*message, -mScrollSize);
}

void UI_IconFlyoutMenu::ScrollOnce_(
    UI_InteractiveControlChangedMessage const& message, float distance)
{
    if (message.GetChangeMessage() != UI_InteractiveControlChangedMessage::kContinueChange)
        return;
    mScrollView->OffsetScroll({0, distance}, nullptr, nullptr, /*updateNow=*/true);
    UpdateButtonsVisibility();
}

} // namespace zylui::controls
