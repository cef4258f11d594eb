#include "zylui/popups/DropDownWindow.h"

#include "Dismissal.h"
#include "zylcore/objects/ScAtEnd.h"
#include "zylui/drawbot/Drawbot.h"
#include "zylui/themes/DefaultTheme.h"
#include "zylui/ui/MouseEvent.h"
#include "zylui/ui/OS_PopupViewContainer.h"

namespace zylui::controls {

using ui::PointerEvent;
using ui::UI_Node;

namespace {

class FramedContent : public ui::OS_PopupViewContainer {
public:
    void UI_Draw(drawbot::Drawbot* drawbot) const override
    {
        OS_PopupViewContainer::UI_Draw(drawbot);
        drawbot::PathP frame(drawbot->GetSupplier());
        frame->AddRect(InsetRect(UI_GetLocalRectF(false), 0.5f));
        drawbot->GetSurface()->StrokePath(
            drawbot::PenP(drawbot->GetSupplier(), ui::GetColor(ui::kColorFlyoutFrame), 1), frame);
    }
};

} // namespace

DropDownWindow::DropDownWindow(drawbot::SupplierInterface const* drawSupplier, UI_Node& control,
    char const* id, UI_Node& shown, CloseFunction_ const& close, bool hasFrame)
    : OS_PopupWindow(drawSupplier)
    , mDismissal(new Dismissal(*this, &control,
          [this, close](Dismissal::Reason reason) {
              if (reason != Dismissal::kLeft || !mIsOpening)
                  close(reason == Dismissal::kEscape);
          }))
    , mFrame(hasFrame ? 1 : 0)
    , mContent(hasFrame ? new FramedContent : new ui::OS_ViewContainer(/*doubleBuffered=*/true))
{
    UI_SetNodeID(id);
    mContent->ChildPushBack(&shown);
    mContent->UI_Show(true);
    ChildPushBack(mContent);
}

DropDownWindow::~DropDownWindow() = default;

// Opening and closing

bool DropDownWindow::IsOpen_() const
{
    return mDismissal->IsOpen();
}

void DropDownWindow::Place_(RectT<Long32> const& place)
{
    if (place != UI_GetGlobalStructureRect())
        UI_SetGlobalStructureRect(place);
    mContent->UI_SetLocalRect({{0, 0}, place.GetSize()});
    RectT<float> inner = InsetRect(mContent->UI_GetLocalRectF(false), mFrame);
    mContent->UI_GetInverseScaleMatrix().Transform(inner);
    mContent->ChildGet(0)->UI_SetLocalRectF(inner);
}

void DropDownWindow::Open_(bool takesFocus)
{
    auto const keepAlive = zylcore::utility::HoldIfCounted(this);
    mIsOpening = true;
    zylcore::utility::ScAtEnd const done([this] { mIsOpening = false; });
    mContent->ChildGet(0)->UI_Show(true);
    mDismissal->Open();
    if (!takesFocus)
        return;
    UI_Activate();
    mContent->ChildGet(0)->UI_GainKeyboardFocus(ui::kFocusRestored);
}

bool DropDownWindow::Close_()
{
    return mDismissal->Close();
}

void DropDownWindow::ForgetPopup_()
{
    mDismissal->Forget();
}

// What people do

bool DropDownWindow::UI_DoPreMouseEvent(UI_Node* target, ui::MouseEvent const& event)
{
    return mDismissal->HandlePreMouse(target, event);
}

void DropDownWindow::UI_ActivationChanged(WindowActivation activation)
{
    OS_PopupWindow::UI_ActivationChanged(activation);
    mDismissal->HandleActivation(activation);
}

// Beside what shows, which may leave a release that is not meant for the window, such as that of a
// cancelled drag.
bool DropDownWindow::UI_DoMouseEvent(UI_Node* target, ui::MouseEvent const& event)
{
    bool const isBeside = target == this || target == mContent;
    if (!isBeside
        || (!event.IsAction(PointerEvent::kActionDown) && !event.IsAction(PointerEvent::kActionUp)))
        return false;
    mDismissal->Ask(Dismissal::kPressedElsewhere);
    return true;
}

bool DropDownWindow::UI_DoKeyboardEvent(UI_Node*, ui::KeyboardEvent const& event)
{
    return mDismissal->HandleKey(event);
}

bool DropDownWindow::Acc_GetName(UTF16String& name) const
{
    return accessibility::FindNameForAccessibleObject(mDismissal->GetOpener(), name);
}

} // namespace zylui::controls
