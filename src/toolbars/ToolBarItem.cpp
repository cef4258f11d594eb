#include "zylui/toolbars/ToolBarItem.h"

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

// A press in editing mode. The first move begins the drag, also when it has left the tool already.
class ToolDragCapture : public ui::InputCapture {
public:
    using InputCapture::InputCapture;

    bool DoMouseEvent(ui::MouseEvent const& event) override
    {
        if (!event.IsAction(ui::PointerEvent::kActionMove))
            return false;
        boost::intrusive_ptr<ToolBarItem> const item(static_cast<ToolBarItem*>(GetNode().get()));
        ui::UI_NodeManager::Get()->EndInputCapture(/*cancel=*/true);
        if (item->InEditingMode()) // the editor may have closed since
            item->Drag_(event);
        return true;
    }
};

ToolBarItem::ToolBarItem(UTF16String const& toolBarID)
    : mToolBarID(toolBarID)
{
}

bool ToolBarItem::UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event)
{
    bool const isPress =
        event.IsAction(ui::PointerEvent::kActionDown) && event.IsButton(ui::kLeftButton);
    if (!mIsInEditingMode || !isPress)
        return UI_SubView::UI_DoMouseEvent(target, event);
    ui::UI_NodeManager::Get()->BeginInputCapture(new ToolDragCapture(this, event));
    return true;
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
    auto* const well = dynamic_cast<ToolBarItemWell*>(UI_GetParentNode());
    if (well && !isTaken && data.WasLetGo_())
        well->ToolBarItemDraggedOut(mToolInfo); // the host may have set a new one
}

// The tool

void ToolBarItem::Enable(bool enable)
{
    mToolInfo->SetEnabled(enable);
    SetToolInfo(mToolInfo);
}

void ToolBarItem::SetDownState(bool down)
{
    mToolInfo->SetDown(down);
    SetToolInfo(mToolInfo);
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
    SetToolInfo(mToolInfo);
}

} // namespace zylui::controls
