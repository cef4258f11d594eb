#include "zylui/toolbars/ToolBarItem.h"

#include "PaletteView.h"
#include "ToolDrag.h"
#include "zylui/toolbars/ToolBarItemWell.h"
#include "zylui/ui/DataTypes.h"
#include "zylui/ui/InputCapture.h"
#include "zylui/ui/OS_SendData.h"

namespace zylui::controls {

using zylcore::utility::HoldIfCounted;

// Drags

UTF16String MakeToolText(ULong32 toolID, UTF16String const& toolBarID)
{
    return std::to_wstring(toolID) + L':' + toolBarID;
}

// A press in editing mode. The tool gets the moves, also when they have left it already.
class ToolDragCapture : public ui::InputCapture {
public:
    using InputCapture::InputCapture;

    bool DoMouseEvent(ui::MouseEvent const& event) override
    {
        if (!event.IsAction(ui::PointerEvent::kActionMove))
            return false;
        boost::intrusive_ptr<ToolBarItem> const item(static_cast<ToolBarItem*>(GetNode().get()));
        if (item->InEditingMode())
            item->UI_DoMouseEvent(item.get(), event);
        else // the editor has closed since
            ui::UI_NodeManager::Get()->EndInputCapture(/*cancel=*/true);
        return true;
    }
};

ToolBarItem::ToolBarItem(UTF16String const& toolBarID)
    : mToolBarID(toolBarID)
{
}

bool ToolBarItem::UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event)
{
    ui::UI_NodeManager* const manager = ui::UI_NodeManager::Get();
    bool const isPress =
        event.IsAction(ui::PointerEvent::kActionDown) && event.IsButton(ui::kLeftButton);
    if (mIsInEditingMode && isPress) {
        manager->BeginInputCapture(new ToolDragCapture(this, event));
        return true;
    }
    if (mIsInEditingMode && event.IsAction(ui::PointerEvent::kActionMove)) {
        auto const press = manager->GetInputCapture();
        if (dynamic_cast<ToolDragCapture*>(press.get()) && press->GetNode() == this) {
            manager->EndInputCapture(/*cancel=*/true);
            Drag_(event);
            return true;
        }
    }
    return UI_SubView::UI_DoMouseEvent(target, event);
}

// The tool, its bar and the window may all be gone when the drag has ended.
void ToolBarItem::Drag_(ui::MouseEvent const& event)
{
    using namespace datatransfer;

    auto const keepAlive = HoldIfCounted(this);
    UTF16String const type = mToolInfo->GetToolbarItemType() == ToolBarItemInfo::kSpacer
        ? kDraggedSpacerItem
        : kDraggedPictureItem;
    RegisterCustomDataType(type);
    OS_SendData data(event.GetOSEvent());
    data.PutAsString(type, MakeToolText(mToolInfo->GetToolID(), mToolBarID));
    SetDragImage_(data);
    bool const isTaken =
        data.DoDragAndDrop(kDropEffectCopy | kDropEffectMove | kDropEffectLink, nullptr);
    ui::UI_Node* const parent = UI_GetParentNode();
    if (!parent || isTaken || !data.WasLetGo_())
        return;
    if (auto* const well = dynamic_cast<ToolBarItemWell*>(parent))
        well->ToolBarItemDraggedOut(mToolInfo); // the host may have set a new one
    else if (!dynamic_cast<PaletteView*>(parent)) // which also shows the tools of the bar
        mToolInfo->SetActiveControl(false);
}

// The tool

void ToolBarItem::SetToolInfo(boost::intrusive_ptr<ToolBarItemInfo> info)
{
    mToolInfo = info;
    Enable(info->IsEnabled());
}

// Hosts enable and disable what the view shows themselves, too. That stays until the record says
// something new.
void ToolBarItem::Follow_(boost::intrusive_ptr<ToolBarItemInfo> const& info)
{
    auto const keepAlive = HoldIfCounted(this);
    if (info != mToolInfo)
        SetToolInfo(info);
    else if (info->IsEnabled() != mWasEnabled)
        Enable(info->IsEnabled());
    SetDownState(info->IsDown());
}

// A tool that is only suspended is still enabled by its record.
void ToolBarItem::Enable(bool enable)
{
    mWasEnabled = enable;
    if (mToolInfo && mToolInfo->IsEnabled() != enable)
        mToolInfo->SetEnabled(enable);
}

void ToolBarItem::SetCycleIndex(ULong32 index)
{
    ULong32 const before = mToolInfo->GetCycleIndex();
    mToolInfo->SetCycleIndex(index);
    if (mToolInfo->GetCycleIndex() != before)
        UI_InvalidateAll();
}

void ToolBarItem::SetEditingMode(bool editing)
{
    if (editing == mIsInEditingMode)
        return;
    mIsInEditingMode = editing;
    UI_InvalidateAll();
}

} // namespace zylui::controls
