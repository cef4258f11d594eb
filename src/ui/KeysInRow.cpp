#include "KeysInRow.h"

#include "AnsweringPeople.h"
#include "CaptureKeeper.h"
#include "FocusKeeper.h"
#include "GetNativeWindow.h"
#include "NativeInView.h"
#include "PressedRow.h"
#include "Routing.h"
#include "TypingKeeper.h"
#include "zylcore/threads/Threads.h"
#include "zylui/controls/OS_EditText.h"
#include "zylui/controls/UI_ControlView.h"
#include "zylui/entry/UI_TextEdit.h"
#include "zylui/ui/InputCapture.h"

namespace zylui::ui {

using zylcore::utility::HoldIfCounted;

namespace {

// The part of the same kind that lies at that place, also beside its text
boost::intrusive_ptr<UI_Node> FindPart(
    UI_Node& around, PointT<float> const& onScreen, std::type_info const& kind)
{
    for (std::size_t i = around.ChildSize(); i-- > 0;) {
        auto const child = around.ChildGet(i);
        if (!child->UI_IsShown()
            || !child->UI_GetLocalRectF(false).Contains(child->UI_GlobalToLocalF(onScreen)))
            continue;
        if (typeid(*child) == kind)
            return child;
        if (auto const part = FindPart(*child, onScreen, kind))
            return part;
    }
    return nullptr;
}

} // namespace

KeysInRow& KeysInRow::Get()
{
    static auto& keys = *new KeysInRow;
    return keys;
}

void KeysInRow::Know(UI_Node& leaf, FocusChangeReason reason)
{
    if (reason == kFocusFromChild && Concerns(mControl.Get(), &leaf, /*includeDescendants=*/true))
        return; // it only stands in for that
    *this = {};
    GetRow() = {};
    auto const control = HoldIfCounted(&GetWholeControl(leaf));
    if (!dynamic_cast<controls::UI_ControlView*>(control.get()))
        return; // a list looks after the keys of a row itself
    PointT<float> const onScreen = GetVisibleArea(*control, nullptr).GetCenter();
    RowInUse const& pressed = PressedRow::Get().GetRow();
    GetRow() = IsAnsweringPeople() && !IsAnsweringKey() && pressed.Has(*control)
        ? pressed // which may have gone by the press, though the control has not yet
        : RowInUse(HoldIfCounted(control->UI_GetParentNode()), onScreen);
    mControl = control.get();
    mKind = &typeid(*control);
    mOnScreen = onScreen;
    mIsTyping = FindParentNodeOfType<controls::OS_EditText>(&leaf, /*allowNull=*/true) != nullptr;
}

bool KeysInRow::AreIn(UI_Node const& part) const
{
    UI_Node const* const control = mControl.Get();
    return control && GetRow().GetRows() && Concerns(&part, control, /*includeDescendants=*/true);
}

void KeysInRow::End(UI_Node const& part)
{
    if (AreIn(part))
        mHaveEnded = true;
}

void KeysInRow::Leave(UI_Node const& field, Selection const& selection, bool hasAsked)
{
    if (hasAsked)
        End(field);
    if (AreIn(field))
        mSelection = selection;
}

// Once, or an owner who hears of it and makes all anew would go round in circles. The next key
// looks for them again.
void KeysInRow::RecallLater()
{
    if (GetRow().GetRows() && !mAreBack)
        zylcore::threads::AsyncCallFromMainThread([this] { Recall(/*bringsIntoView=*/false); });
}

bool KeysInRow::Recall(bool bringsIntoView)
{
    auto const* const held = CaptureKeeper::Get().Find<InputCapture>(CaptureKeeper::kMouse);
    auto const rows = HoldIfCounted(GetRow().GetRows());
    if (!rows || (held && !held->IsMouseWheelCapture()) || !MayHaveFocus(*rows)
        || GetOutermostWindow(GetRootWindow(*rows)) != GetActiveWindow()
        || (!GetRow().HasGone() && mControl && IsInATree(*mControl.Get())))
        return false;
    RowInUse row = GetRow(); // that stays where people knew it, for the next look
    auto const way = row.Follow(bringsIntoView);
    auto const control = way ? FindPart(*rows, mOnScreen + *way, *mKind) : nullptr;
    if (!control)
        return false;
    if (mHaveEnded) {
        FocusKeeper::Get().SetGap(nullptr, 0); // Tab goes on from there
        FocusKeeper::Get().SetPrevious(control.get());
    } else {
        auto const selection = mSelection;
        control->UI_GainKeyboardFocus(mIsTyping ? kFocusAdvance : kFocusMouse);
        if (auto* const field = dynamic_cast<controls::UI_TextEdit*>(control.get()))
            field->SetSelection(selection.value_or(field->GetSelection()));
        mAreBack = true;
    }
    return !mHaveEnded;
}

} // namespace zylui::ui
