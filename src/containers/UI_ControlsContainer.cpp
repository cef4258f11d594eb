#include "zylui/containers/UI_ControlsContainer.h"

#include "MouseInput.h"
#include "ui/ArrowKeys.h"
#include "zylcore/proplist/Utils.h"
#include "zylui/containers/ControlsLayout.h"
#include "zylui/controls/OS_Menu.h"
#include "zylui/ui/InputCapture.h"
#include "zylui/ui/NativeMenus.h"
#include "zylui/utility/FileUtils.h"

#include <cmath>

namespace zylui::controls {

using ui::PointerEvent;

namespace {

// Moves or resizes a control until the middle button is let go.
class MoveNodeCapture : public ui::InputCapture {
public:
    MoveNodeCapture(boost::intrusive_ptr<UI_ControlView> control,
        boost::intrusive_ptr<ui::UI_Node> container, ui::MouseEvent const& press)
        : InputCapture(std::move(container), press)
        , mControl(std::move(control))
        , mStartFrame(mControl->UI_GetLocalRectF(true))
        , mDragged(mStartFrame.GetOrigin())
        , mKeyboardOnly(press.GetModKey().IsSet(ui::kModKeyAlt))
    {
    }

    // PointerCapture
    void End() override
    {
        if (HasBeenCancelled())
            mControl->UI_SetLocalRectF(mStartFrame);
    }
    bool DoKeyboardEvent(ui::KeyboardEvent const& event) override;

    // InputCapture
    bool DoMouseEvent(ui::MouseEvent const& event) override;

private:
    PointT<float> ToControlUnits(PointT<float> distance) const;

    boost::intrusive_ptr<UI_ControlView> mControl;
    RectT<float> mStartFrame;
    PointT<float> mDragged; // where the control would be without Shift
    bool mKeyboardOnly;
};

// From a distance in the container to one of the control's frame
PointT<float> MoveNodeCapture::ToControlUnits(PointT<float> distance) const
{
    if (mControl->UI_IsChildOf(*GetNode())) {
        ScaleMatrixT<float> matrix = ui::UI_Node::UI_GetSelfToSpecificParentMatrix(
            *mControl->UI_GetParentNode(), GetNode().get());
        matrix.Invert(/*raiseIfSingular=*/false);
        distance *= matrix.GetScale();
    }
    return distance;
}

bool MoveNodeCapture::DoMouseEvent(ui::MouseEvent const& event)
{
    if (mKeyboardOnly || !event.IsAction(PointerEvent::kActionMove))
        return false;

    mDragged += ToControlUnits(event.GetPosition() - GetPreviousMouseEvent().GetPosition());
    PointT<float> way = mDragged - mStartFrame.GetOrigin();
    if (GetHeldModifiers(event) == Flags<unsigned char>(ui::kModKeyShift))
        (std::abs(way.x) > std::abs(way.y) ? way.y : way.x) = 0;
    mControl->UI_SetLocalRectF(
        {mStartFrame.GetOrigin() + way, mControl->UI_GetLocalRectF(true).GetSize()});
    return true;
}

bool MoveNodeCapture::DoKeyboardEvent(ui::KeyboardEvent const& event)
{
    PointT<float> const way = ui::GetArrowWay(event);
    if (way == PointT<float>())
        return false;

    Flags<unsigned char> const modifiers = event.GetModKey();
    PointT<float> step = ToControlUnits(way);
    if (modifiers.IsSet(ui::kModKeyShift))
        step *= 10;
    else if (modifiers.IsSet(ui::kModKeyControl))
        step *= 0.1f;
    RectT<float> frame = mControl->UI_GetLocalRectF(true);
    if (modifiers.IsSet(ui::kModKeyCapsLock)) {
        frame = {frame.GetOrigin(), frame.GetSize() + step};
    } else {
        frame.Offset(step);
        mDragged += step;
    }
    mControl->UI_SetLocalRectF(frame);
    return true;
}

} // namespace

UI_ControlsContainer::UI_ControlsContainer(Flags<ULong32> options)
    : UI_ScrollView(options)
{
    UI_SetNodeID("UI_ControlsContainer");
}

PointT<float> UI_ControlsContainer::RestoreLayout(UTF8String const& xml)
{
    zylcore::proplist::PropList layout;
    zylcore::proplist::utils::ReadPropList(xml, layout);
    return RestoreControlsLayout(layout, *this);
}

void UI_ControlsContainer::SaveLayoutToFileDialog()
{
    // It may be removed while people choose a file.
    auto const keepAlive = zylcore::utility::HoldIfCounted(this);
    UTF16String const path = utility::FileUtils::DoSimpleFileDialog("xml", /*open=*/false, this);
    if (path.empty())
        return;
    zylcore::proplist::PropList layout;
    SaveControlsLayout(*this, layout);
    zylcore::proplist::utils::SavePropList(path, layout);
}

PointT<float> UI_ControlsContainer::RestoreLayoutFromFileDialog()
{
    auto const keepAlive = zylcore::utility::HoldIfCounted(this);
    UTF16String const path = utility::FileUtils::DoSimpleFileDialog("xml", /*open=*/true, this);
    if (path.empty())
        return {0, 0};
    zylcore::proplist::PropList layout;
    zylcore::proplist::utils::LoadPropList(path, layout);
    return RestoreControlsLayout(layout, *this);
}

void UI_ControlsContainer::DoContextMenu(ui::MouseEvent const& event)
{
    enum : ULong32 { kSaveLayout = 1, kRestoreLayout = 2 };

    auto const menu = utility::CreateOSMenu();
    menu->AppendItem(L"Save Control Layout...", kSaveLayout, nullptr);
    menu->AppendItem(L"Restore Control Layout...", kRestoreLayout, nullptr);
    switch (ui::UI_DoContextMenu(*menu, *this, event.GetPosition())) {
    case kSaveLayout:
        return SaveLayoutToFileDialog();
    case kRestoreLayout:
        RestoreLayoutFromFileDialog();
        return;
    }
}

bool UI_ControlsContainer::UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event)
{
    if (IsDisabled())
        return false;

    SendHover(event);
    if (event.IsAction(PointerEvent::kActionWheel) && event.IsButton(ui::kMiddleButton)
        && Zoom_(event))
        return true;

    bool const isPress = event.IsAction(PointerEvent::kActionDown);
    if (isPress && event.IsButton(ui::kMiddleButton) && event.GetClickCount() == 2) {
        DoContextMenu(event);
        return true;
    }
    if (isPress && event.IsButton(ui::kMiddleButton)
        && event.GetModKey().IsSet(ui::kModKeyShift | ui::kModKeyControl)) {
        if (UI_ControlView* const control = GetOutermostControl_(target))
            ui::UI_NodeManager::Get()->BeginInputCapture(new MoveNodeCapture(control, this, event));
        return true;
    }
    if (isPress && event.IsButton(ui::kLeftButton)
        && (target == this || target == GetTransformView() || target == GetContentView())) {
        UI_GainKeyboardFocus(ui::kFocusMouse);
        return true;
    }
    return UI_ScrollView::UI_DoMouseEvent(target, event);
}

// Shift and Alt keep the width and the height. Answers whether the scale changed.
bool UI_ControlsContainer::Zoom_(ui::MouseEvent const& event)
{
    PointT<float> scale = GetScale();
    if (event.GetModKey().IsClear(ui::kModKeyShift))
        scale.x = GetZoomedScale(scale.x, event);
    if (event.GetModKey().IsClear(ui::kModKeyAlt))
        scale.y = GetZoomedScale(scale.y, event);
    bool const changes = scale != GetScale();
    SetScale(scale);
    return changes;
}

UI_ControlView* UI_ControlsContainer::GetOutermostControl_(ui::UI_Node* target)
{
    UI_Node const* const content = GetContentView();
    UI_ControlView* outermost = nullptr;
    for (; target && target != content; target = target->UI_GetParentNode()) {
        if (auto* const control = dynamic_cast<UI_ControlView*>(target))
            outermost = control;
    }
    return target ? outermost : nullptr; // a scroll bar is not in the content
}

bool UI_ControlsContainer::UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event)
{
    return UI_DoAdvanceKeyboardFocus(target, event);
}

} // namespace zylui::controls
