#include "zylui/toolbars/CustomToolBarItem.h"

#include "zylcore/errors/ErrorManager.h"

namespace zylui::controls {

using zylcore::utility::HoldIfCounted;

CustomToolBarItem::CustomToolBarItem(UTF16String const& toolBarID,
    utility::ResourceManager const* resources, utility::DrawbotImageResourceCache* images,
    CreateFunction create, ULong32 toolID)
    : PictureToolBarItem(toolBarID, resources, images)
    , mCreate(create)
{
    UI_SetNodeID("CustomToolBarItem");
    GetPictureButton()->UI_Show(false);
    // The other tools do not depend on it.
    zylcore::config::ErrorManager::Get().Run([&] { mControl = CallFunction(mCreate, toolID); });
    if (!mControl)
        return;
    mControl->UI_Show(true);
    ChildPushBack(mControl);
}

// Hosts enable and disable their control themselves, too.
void CustomToolBarItem::SetToolInfo(boost::intrusive_ptr<ToolBarItemInfo> info)
{
    PictureToolBarItem::SetToolInfo(info);
    if (!mControl)
        return;
    mControl->UI_SetSuspended(info->IsSuspended());
    if (!info->IsSuspended() && std::exchange(mWasEnabled, info->IsEnabled()) != info->IsEnabled())
        mControl->UI_SetEnabled(info->IsEnabled());
}

void CustomToolBarItem::Enable(bool enable)
{
    PictureToolBarItem::Enable(enable);
    if (mControl)
        mControl->UI_SetEnabled(enable);
}

void CustomToolBarItem::SetEditingMode(bool editing)
{
    auto const keepAlive = HoldIfCounted(this);
    if (mControl && editing != InEditingMode()) {
        if (editing)
            mWasShown = mControl->UI_IsViewVisible();
        mControl->UI_Show(!editing && mWasShown);
    }
    GetPictureButton()->UI_Show(editing);
    PictureToolBarItem::SetEditingMode(editing);
}

void CustomToolBarItem::SetControlSize(RectT<float> const& size)
{
    auto const keepAlive = HoldIfCounted(this);
    PictureToolBarItem::SetControlSize(size);
    if (mControl && !size.IsEmpty())
        mControl->UI_SetLocalRectF(size);
}

void CustomToolBarItem::SetInactiveEdges(float top, float bottom, float left, float right)
{
    InactiveEdges const edges{top, bottom, left, right};
    bool const isNew = std::exchange(mInactiveEdges, edges) != edges;
    PictureToolBarItem::SetInactiveEdges(top, bottom, left, right);
    if (mControl && isNew) // it places its parts anew
        mControl->SetInactiveEdges(top, bottom, left, right);
}

void CustomToolBarItem::UI_SizeChanged(RectT<float> const& bounds)
{
    if (mControl)
        mControl->UI_SetLocalRectF(bounds);
    PictureToolBarItem::UI_SizeChanged(bounds);
}

} // namespace zylui::controls
