#include "CaptureKeeper.h"

#include "FocusKeeper.h"
#include "PressedRow.h"
#include "Routing.h"
#include "zylcore/threads/Threads.h"
#include "zylui/ui/InputCapture.h"
#include "zylui/ui/KeyState.h"
#include "zylui/ui/OS_Input.h"

#include <algorithm>
#include <utility>

namespace zylui::ui {
namespace {

// A node that was taken out, or whose window was closed, maybe by the press itself, follows the
// pointer no more.
bool HasLostItsPlace(PointerCapture const& capture)
{
    auto const node = capture.GetNode();
    return node && !IsInATree(*node);
}

} // namespace

CaptureKeeper& CaptureKeeper::Get()
{
    static auto& keeper = *new CaptureKeeper;
    return keeper;
}

bool CaptureKeeper::Add(Held held)
{
    UI_Node* const view = held.capture->GetView();
    if (mView && mView != view)
        EndAll(/*cancel=*/true);
    for (int i = 0; i < 2; ++i) // also what the end of the old one began
        End(Find(held.kind, held.touchID), /*cancel=*/true);
    if (HasLostItsPlace(*held.capture))
        return false;

    mView = view;
    auto const isBefore = [](Held const& a, Held const& b) {
        return std::pair(a.kind, a.touchID) < std::pair(b.kind, b.touchID);
    };
    mHeld.insert(std::upper_bound(mHeld.begin(), mHeld.end(), held, isBefore), held);
    UI_Node::UI_InvalidateMouseOverNodes(); // which no longer show the mouse
    return true;
}

void CaptureKeeper::End(PointerCapture const* capture, bool cancel)
{
    auto const found = std::find_if(
        mHeld.begin(), mHeld.end(), [&](Held const& held) { return held.capture == capture; });
    if (found == mHeld.end())
        return;
    Held const ended = *found;
    mHeld.erase(found);
    // When this ends because its node is hidden or removed, that goes on whatever End() throws.
    zylcore::config::ErrorManager::Get().Run([&] { ended.end(*ended.capture, cancel); });
    if (!HasAny())
        mView = nullptr;
    UI_Node::UI_InvalidateMouseOverNodes();
    if (ended.kind == kMouse && static_cast<InputCapture const*>(capture)->IsMouseWheelCapture())
        UI_Node::UI_UpdateToolTipsAfterMouseOverChange(); // it may rest on something new
}

void CaptureKeeper::EndAll(bool cancel)
{
    for (Held const& held : Captures(mHeld))
        End(held.capture.get(), cancel);
}

template <class Condition> void CaptureKeeper::EndIf(Condition const& condition)
{
    for (Held const& held : Captures(mHeld)) {
        PointerCapture const& capture = *held.capture;
        if (condition(held))
            End(&capture, /*cancel=*/!capture.HasBeenCancelled() && !capture.mEndsInPlace);
    }
}

// Called before each event, and not at once: a node that was taken out may have a new place by
// then, and one that was disabled or hidden may be back.
void CaptureKeeper::EndStale()
{
    FocusKeeper::Get().Settle(); // which ends what is typed there
    EndIf([](Held const& held) {
        UI_Node const* node = held.capture->GetNode().get();
        bool const isGone = HasLostItsPlace(*held.capture);
        if (isGone) // it may be there again
            node = PressedRow::Get().GetRows(node);
        return held.capture->HasBeenCancelled() || (isGone && !node)
            || (held.isInterrupted && !(node->UI_IsEnabled() && IsVisible(*node)));
    });
    for (Held& held : mHeld)
        held.isInterrupted = false;
}

void CaptureKeeper::EndIn(UI_Node const& node)
{
    EndIf([&](Held const& held) { return IsIn(node, held); });
}

void CaptureKeeper::EndInDying(UI_Node const& node)
{
    EndIf([&](Held const& held) {
        return IsIn(node, held) && !PressedRow::Get().GetRows(held.capture->GetNode().get());
    });
}

void CaptureKeeper::InterruptIn(UI_Node const& node)
{
    bool isAny = false;
    for (Held& held : mHeld) {
        if (IsIn(node, held))
            held.isInterrupted = isAny = true;
    }
    if (!isAny)
        return;
    zylcore::threads::AsyncCallFromMainThread([this, count = ++mInterruptions] {
        if (count == mInterruptions) // else whoever interrupts it may have more to do
            EndStale();
    });
}

bool CaptureKeeper::IsIn(UI_Node const& node, Held const& held)
{
    return Concerns(held.capture->GetNode().get(), &node, /*includeDescendants=*/true);
}

void CaptureKeeper::LoseSystemCapture(HWND window)
{
    EndIf([=](Held const& held) { return held.kind == kMouse && held.capture->mWindow == window; });
}

void CaptureKeeper::ForgetView(UI_Node const* view)
{
    if (mView != view)
        return;
    EndAll(/*cancel=*/true);
    mView = nullptr;
}

PointerCapture* CaptureKeeper::Find(Kind kind, int touchID) const
{
    auto const found = std::find_if(mHeld.begin(), mHeld.end(),
        [&](Held const& held) { return held.kind == kind && held.touchID == touchID; });
    return found == mHeld.end() ? nullptr : found->capture.get();
}

bool CaptureKeeper::HasAny() const
{
    return std::any_of(mHeld.begin(), mHeld.end(),
        [](Held const& held) { return held.kind != kTouch || !held.capture->HasBeenCancelled(); });
}

void CaptureKeeper::NotePress()
{
    mHasPressedButton = utility::GetRecentEventMouseButtonState() != 0;
}

bool CaptureKeeper::WasReleasedElsewhere(MouseEvent const& press) const
{
    OS_Event const& message = press.GetOSEvent();
    return mHasPressedButton && press.IsAction(PointerEvent::kActionDown) && message.GetMsg() != 0
        && !UI_IsKeyboardOSEvent(&message) && utility::GetRecentEventMouseButtonState() == 0;
}

} // namespace zylui::ui
