#include "zylui/ui/OS_DropTargetBase.h"

#include "AnsweringPeople.h"
#include "TypingKeeper.h"
#include "zylui/ui/UI_Container.h"

#include <utility>

namespace zylui::datatransfer {

void OS_DropTargetBase::SetFallbackHandler(Handler_ const& handler)
{
    if (mHandler == mFallbackHandler)
        mHandler.reset();
    mFallbackHandler = handler;
}

// The deepest node under the point, or the nearest one around it that wants the drag. As with
// clicks, disabled ones do not count.
ui::UI_DragDropHandler* OS_DropTargetBase::FindDragDropHandler(
    PointT<float>& point, ui::UI_Node* root) const
{
    PointT<float> local = root->UI_GlobalToLocalF(point);
    auto const [isHit, hit] =
        root->GetChildHit(/*recursive=*/true, /*skipNativeChildren=*/false, &local);
    for (ui::UI_Node* node = isHit ? hit->get() : root; node; node = node->UI_GetParentNode()) {
        if (node->UI_IsEnabled() && node->UI_WantsDragDropEvents()) {
            point = local;
            return node;
        }
        node->UI_GetSelfToParentMatrix().Transform(local);
    }
    return mFallbackHandler.get();
}

// A pointer that holds the handler. It counts its own holders only: once mHandler is reset, weak
// pointers to it are null.
OS_DropTargetBase::Handler_ OS_DropTargetBase::Hold_(ui::UI_DragDropHandler* found) const
{
    if (found == mFallbackHandler.get())
        return {found, [held = mFallbackHandler](ui::UI_DragDropHandler*) {}};
    boost::intrusive_ptr<ui::UI_Node> const node(static_cast<ui::UI_Node*>(found));
    return {found, [node](ui::UI_DragDropHandler*) {}};
}

bool OS_DropTargetBase::BaseDragEnter(
    OS_ReceiveData& data, PointT<float>& point, ui::UI_Node* root, Long32& effect)
{
    mHandler.reset();
    return BaseDragOver(data, point, root, effect);
}

// Any handler may remove nodes, itself included, so all are held while they are called.
bool OS_DropTargetBase::BaseDragOver(
    OS_ReceiveData& data, PointT<float>& point, ui::UI_Node* root, Long32& effect)
{
    auto* const found = FindDragDropHandler(point, root);
    if (found && found == mHandler.get()) {
        auto const handler = mHandler;
        return handler->UI_HandleDragOver(point, data, effect);
    }
    auto const left = std::exchange(mHandler, Hold_(found));
    boost::weak_ptr<ui::UI_DragDropHandler> const next = mHandler;
    if (left)
        left->UI_HandleDragLeave(data);
    auto const handler = next.lock(); // unless that was the end of the drag, or of this object
    return handler && handler->UI_HandleDragEnter(point, data, effect);
}

void OS_DropTargetBase::BaseDragLeave(OS_ReceiveData& data)
{
    if (auto const handler = std::exchange(mHandler, nullptr))
        handler->UI_HandleDragLeave(data);
}

bool OS_DropTargetBase::BaseDrop(
    OS_ReceiveData& data, PointT<float>& point, ui::UI_Node* root, Long32& effect)
{
    // When another node lies under the pointer than at the last move, none gets the drop.
    if (!mHandler || FindDragDropHandler(point, root) != mHandler.get()) {
        BaseDragLeave(data);
        return false;
    }
    auto const handler = std::exchange(mHandler, nullptr);
    // Before an owner shows what is dropped, such as the next clip. People may have come from
    // another program, and have typed something here before.
    ui::TypingKeeper::Get().TellBeforeOthers(dynamic_cast<ui::UI_Node const*>(handler.get()));
    ui::ScAnswering const people;
    return handler->UI_HandleDrop(point, data, effect);
}

} // namespace zylui::datatransfer
