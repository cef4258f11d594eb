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

// A control that was only suspended is as the host left it again.
void CustomToolBarItem::Enable(bool enable)
{
    auto const keepAlive = HoldIfCounted(this);
    PictureToolBarItem::Enable(enable);
    if (!mControl)
        return;
    bool const wasSuspended = mControl->UI_GetSuspended();
    bool const isSuspended = GetToolInfo() && GetToolInfo()->IsSuspended();
    mControl->UI_SetSuspended(isSuspended);
    if (!isSuspended && (std::exchange(mWasControlEnabled, enable) != enable || !wasSuspended))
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
