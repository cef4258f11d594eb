#include "zylui/lists/UI_ListBoxItem.h"
#include "zylui/themes/DefaultTheme.h"

#include "IsInTextEdit.h"
#include "KnownItems.h"
#include "ui/StackedRows.h"
#include "zylcore/objects/ScIncDec.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/controls/UI_Checkbox.h"
#include "zylui/controls/UI_InteractiveControlView.h"
#include "zylui/drawbot/Drawbot.h"
#include "zylui/lists/DrawListBox.h"
#include "zylui/lists/UI_ListBox.h"

namespace zylui::controls {

using ui::PointerEvent;
using zylcore::utility::HoldIfCounted;
using zylcore::utility::ScIncDec;

namespace {

constexpr float kMargin = 4;
constexpr float kGap = 2; // between check box and label
constexpr float kNewLabelWidth = 200;
constexpr float kSmallestLabelWidth = 10;

RectT<float> GetCheckboxFrame()
{
    float const size = UI_Checkbox::GetDefaultCheckSize();
    return {kMargin, 1, size, size};
}

} // namespace

UI_ListBoxItem::UI_ListBoxItem(bool hasCheckbox)
    : mHasCheckbox(hasCheckbox)
{
    UI_SetNodeID("UI_ListBoxItem");
    UI_SetStateFlags(UI_GetStateFlags().Set(kStateFiltersChildren));
}

UI_ListBoxItem::~UI_ListBoxItem() = default;

void UI_ListBoxItem::Init(UTF16String const& text)
{
    RectT<float> const bounds = UI_GetLocalRectF(false);
    mLabel = new UI_StaticText;
    mLabel->UI_SetLocalRectF({GetLabelLeft_(), 0, kNewLabelWidth, bounds.Height()});
    mLabel->SetValue(text);
    mLabel->UI_SetToolTip(UI_Node::UI_GetToolTip(), UI_Node::UI_GetToolTipWidth());
    mLabel->UI_Show(true);
    ChildPushBack(mLabel);

    if (mHasCheckbox) {
        mCheckbox = new UI_Checkbox;
        mCheckbox->SetValue(kCheckboxOff); // rather than unknown
        mCheckbox->UI_SetLocalRectF(GetCheckboxFrame());
        mCheckbox->UI_Show(true);
        mCheckbox->NotifyWhenChanged(mHeard.Add([this](UI_ButtonChangedMessage* message) {
            auto const keepAlive = HoldIfCounted(this);
            if (auto const list = HoldIfCounted(mList)) {
                list->GoOn_();
                list->mItemToShow = this; // not before people have let go
            }
            CheckboxChanged(message);
        }));
        ChildPushBack(mCheckbox);
    }
    UpdateSize(bounds);
}

// State

void UI_ListBoxItem::SetSelected(bool selected)
{
    if (mSelectable && SetAndInvalidateIfChanged(*this, selected, mSelected) && selected && mList)
        mList->ItemWasSelected_(this);
}

void UI_ListBoxItem::LetGo_()
{
    SetSelected(false);
    SetAndInvalidateIfChanged(*this, false, mSelected);
}

void UI_ListBoxItem::SetHighlighted(bool highlighted)
{
    if (!mSelectable && highlighted)
        return;
    bool const isNew = SetAndInvalidateIfChanged(*this, highlighted, mHighlighted);
    if (isNew && highlighted && mList && mList->mHighlightedItem != this)
        mList->mHasOtherHighlightedItems = true; // by its owner, without the list
}

CheckboxValue UI_ListBoxItem::GetCheckboxState() const
{
    return mCheckbox ? mCheckbox->GetValue() : kCheckboxOn;
}

void UI_ListBoxItem::SetCheckboxState(CheckboxValue const& value)
{
    if (mCheckbox)
        mCheckbox->SetValue(value);
}

void UI_ListBoxItem::ToggleCheckboxState()
{
    if (!mCheckbox)
        return;
    auto const keepAlive = HoldIfCounted(this);
    mCheckbox->ToggleState();
    CheckboxChanged(nullptr);
}

void UI_ListBoxItem::CheckboxChanged(UI_ButtonChangedMessage*)
{
    auto const keepAlive = HoldIfCounted(this);
    CallFunction(mCheckboxNotify, GetCheckboxState());
}

// Place and size

RectT<float> UI_ListBoxItem::UI_GetLocalRectF(bool inParent) const
{
    RectT<float> const rect = UI_SubView::UI_GetLocalRectF(inParent);
    if (!mList || mList->HasPlaced_(*this))
        return rect;
    RectT<float> const frame = mList->GetFrameToBe_(*this);
    return {inParent ? frame.GetOrigin() : rect.GetOrigin(), frame.GetSize()};
}

void UI_ListBoxItem::UI_SetLocalRectF(RectT<float> const& frame)
{
    if (mList && mList->IsPlacedBySubclass_())
        mList->PlaceBySubclass_(*this, frame);
    else
        UI_SubView::UI_SetLocalRectF(frame);
}

ScaleMatrixT<float> UI_ListBoxItem::UI_GetSelfToParentMatrix() const
{
    ScaleMatrixT<float> matrix = UI_SubView::UI_GetSelfToParentMatrix();
    if (mList && mList->mIsLayoutDue)
        matrix.Translate(
            UI_GetLocalRectF(true).GetOrigin() - UI_SubView::UI_GetLocalRectF(true).GetOrigin());
    return matrix;
}

void UI_ListBoxItem::UI_NodeChanged(NodeChange change)
{
    UI_SubView::UI_NodeChanged(change);
    if (mList && !mList->mIsLayoutDue && change == kNodeChangeGeometry)
        mList->FitInWidth_(this); // it may have come into view
}

float UI_ListBoxItem::GetLabelLeft_() const
{
    return mHasCheckbox ? kMargin + GetCheckboxFrame().Right() + kGap : kMargin;
}

void UI_ListBoxItem::UI_SizeChanged(RectT<float> const& bounds)
{
    UI_SubView::UI_SizeChanged(bounds);
    UpdateSize(bounds);
}

void UI_ListBoxItem::UpdateSize(RectT<float> const& bounds)
{
    auto const keepAlive = HoldIfCounted(this);
    if (mLabel) {
        float const left = GetLabelLeft_();
        float const width = bounds.Width() - left;
        mLabel->UI_Show(width >= kSmallestLabelWidth);
        mLabel->UI_SetLocalRectF({left, 0, std::max(width, kSmallestLabelWidth), bounds.Height()});
    }
    if (mCheckbox)
        mCheckbox->UI_Show(bounds.Right() >= GetCheckboxFrame().Right());
    CallFunction(mSizeChangeNotify, HoldIfCounted(this), bounds);
}

PointT<float> UI_ListBoxItem::UI_GetRecommendedSize(drawbot::Drawbot* drawbot) const
{
    if (mLabel)
        return mLabel->UI_GetRecommendedSize(drawbot) + PointT<float>(GetLabelLeft_(), 0);

    float const checkSize = UI_Checkbox::GetDefaultCheckSize();
    PointT<float> size(kSmallestLabelWidth, checkSize);
    if (mHasCheckbox)
        size += {kGap + checkSize, checkSize};
    return size;
}

// Drawing

RectT<Long32> UI_ListBoxItem::GetPaintedRect_() const
{
    RectT<Long32> rect = UI_SubView::GetPaintedRect_();
    return rect.IsEmpty() ? rect : rect.Inset(0, -ui::kRowOverhang);
}

void UI_ListBoxItem::UI_Invalidate(RectT<Long32> const* rect, Flags<ULong32> flags)
{
    if (rect && mColoringLabel > 0) // by the label, which is painted next
        return;
    if (mList && !mList->HasPlaced_(*this)) // it will be painted then
        UI_Node::UI_Invalidate(rect, flags);
    else
        UI_SubView::UI_Invalidate(rect, flags);
}

void UI_ListBoxItem::UI_Draw(drawbot::Drawbot* drawbot) const
{
    {
        drawbot::ScSaveSurfaceState const saved(drawbot->GetSurface());
        ScIncDec<int> const coloringLabel(&mColoringLabel);
        DrawItem(drawbot, UI_GetCurrentTheme());
    }
    UI_Node::UI_Draw(drawbot);
}

void UI_ListBoxItem::DrawItem(
    drawbot::Drawbot* drawbot, boost::intrusive_ptr<ui::Theme> theme) const
{
    ui::Theme const& look = ui::ThemeOrDefault(theme);
    DrawListBoxItemBackground(drawbot, theme, UI_GetLocalRectF(false), mLabel.get(), mHighlighted,
        mSelected, look.GetColor(mHighlightColor), look.GetColor(mSelectionColor),
        mList && mList->GetDisplaysDivider());
}

// Input

bool UI_ListBoxItem::UI_WantsKeyboardFocus() const
{
    return mList && mList->UI_WantsKeyboardFocus();
}

void UI_ListBoxItem::UI_SetToolTip(UTF16String const& text, Long32 width)
{
    UI_SubView::UI_SetToolTip(text, width);
    if (mLabel)
        mLabel->UI_SetToolTip(text, width);
}

bool UI_ListBoxItem::IsSelectingPress_(ui::MouseEvent const& event) const
{
    if (!event.IsButton(ui::kLeftButton))
        return false;
    if (event.IsAction(PointerEvent::kActionDown))
        return true;
    return event.IsAction(PointerEvent::kActionUp) && mList && mList->GetSelectableOnMouseUp();
}

bool UI_ListBoxItem::UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event)
{
    if (!target) {
        if (!IsSelectingPress_(event))
            return false;
        auto const content = HoldIfCounted(UI_GetParentNode()); // the owner may fill it anew
        RequestSelection_(event);
        return !content || !content->UI_AreAllParentsVisible(); // he closed it: the press ends here
    }
    if (IsInTextEdit(target) || !Handle_(event))
        return false;
    CallFunction(mHandledMouseEventNotify, event);
    return true;
}

void UI_ListBoxItem::UI_MouseOverChanged()
{
    UI_SubView::UI_MouseOverChanged();
    if (mHighlighted || !UI_IsMouseOver(false))
        return;
    if (mList)
        HoldIfCounted(mList)->MouseLeftItem_();
}

void UI_ListBoxItem::RequestSelection_(ui::MouseEvent const& press)
{
    auto const list = HoldIfCounted(mList);
    auto const known = list ? std::optional(list->Know_(list->Find_(this))) : std::nullopt;
    std::optional<ScIncDec<int>> staying; // the control under the mouse
    if (list && HasControlAt_(press.GetPosition()))
        staying.emplace(&list->mStaying);
    if (list)
        list->GoOn_();
    if (UI_Node* const parent = UI_GetParentNode())
        parent->UI_GainKeyboardFocus(ui::kFocusMouse);

    // That ends the editing in another item, say, whose owner may fill the list anew.
    auto const item = list ? list->GetItem(list->Find_(*known)) : HoldIfCounted(this);
    if (!item)
        return;
    auto const modifiers = press.GetModKey();
    bool const select = modifiers.IsClear(ui::kModKeyControl) || !item->mSelected;
    CallFunction(item->mRequestSelectionChange, item, modifiers, select);
}

bool UI_ListBoxItem::HasControlAt_(PointT<float> point) const
{
    auto const [isHit, leaf] = const_cast<UI_ListBoxItem*>(this)->GetChildHit(
        /*recursive=*/true, /*skipNativeChildren=*/false, &point);
    UI_Node const* part = isHit ? leaf->get() : this;
    while (part != this && !dynamic_cast<UI_InteractiveControlView const*>(part))
        part = part->UI_GetParentNode(); // the view around all items is one, too
    return part != this;
}

bool UI_ListBoxItem::Handle_(ui::MouseEvent const& event)
{
    if (IsSelectingPress_(event))
        return true;
    bool const isOver = event.IsAction(PointerEvent::kActionMove);
    if (!isOver && !event.IsAction(PointerEvent::kActionMouseOver))
        return false;
    CallFunction(mRequestHighlightChange, HoldIfCounted(this), isOver);
    return true;
}

// Accessibility

bool UI_ListBoxItem::Acc_GetName(UTF16String& name) const
{
    if (mLabel)
        name = mLabel->GetValue();
    return true;
}

bool UI_ListBoxItem::Acc_GetRole(accessibility::Role& role) const
{
    role = accessibility::kRoleListItem;
    return true;
}

bool UI_ListBoxItem::Acc_GetState(Flags<ULong32>& state) const
{
    using namespace accessibility;

    UI_Node::Acc_GetState(state);
    state.Set(kAccStateMultiSelectable, mList && mList->GetSupportMultipleSelections());
    state.Set(kAccStateSelected, mSelected);
    state.Set(kAccStateSelectable, mSelectable);
    Flags<ULong32> box;
    if (mCheckbox)
        mCheckbox->Acc_GetState(box);
    for (AccState const each : {kAccStateChecked, kAccStateMixed})
        state.Set(each, box.IsSet(each));
    return true;
}

bool UI_ListBoxItem::Acc_IsSelected(bool& selected) const
{
    selected = mSelected;
    return true;
}

bool UI_ListBoxItem::Acc_Select(Flags<ULong32> selection)
{
    using namespace accessibility;

    auto const list = HoldIfCounted(mList);
    if (!list || !mSelectable || UI_IsDisabled())
        return false;
    auto const keepAlive = HoldIfCounted(this);
    bool const single = !list->GetSupportMultipleSelections();
    bool const takes = selection.IsSet(kAccSelectTakeSelection);
    if (single && selection.IsSet(kAccSelectExtendSelection | kAccSelectAddSelection)
        && !list->GetSelectedItems().empty())
        return false;
    if (!selection.IsEmpty())
        list->ItemRequestsSelectionChange(keepAlive,
            Flags<unsigned char>().Set(ui::kModKeyControl, !single && !takes),
            /*select=*/selection.IsClear(kAccSelectRemoveSelection));
    if (takes)
        UI_GainKeyboardFocus(ui::kFocusRestored);
    return true;
}

} // namespace zylui::controls
