#include "zylui/ui/ChildList.h"

#include "zylui/ui/UI_Node.h"

#include <algorithm>

namespace zylui::ui {

void ChildList::Insert(std::size_t index, value_type node)
{
    if (index == size()) {
        bool const isFull = mNodes.size() == mNodes.capacity();
        if (isFull && mRoom > size()) // as in a log whose first lines go
            LeaveRoomToVector();
        mNodes.push_back(std::move(node));
        return;
    }
    if (mRoom == 0) {
        mRoomStart = mRoom = size();
        mNodes.resize(2 * mRoom);
    }
    MoveRoom(index);
    mNodes[mRoomStart++] = std::move(node);
    --mRoom;
}

ChildList::value_type ChildList::Take(std::size_t index)
{
    value_type node = std::move((*this)[index]);
    if (index + 1 == size()) {
        mNodes.pop_back();
    } else {
        MoveRoom(index);
        ++mRoom;
    }
    if (mRoomStart == size())
        LeaveRoomToVector();
    return node;
}

void ChildList::MoveRoom(std::size_t index)
{
    auto const at = [&](std::size_t slot) {
        return mNodes.begin() + static_cast<std::ptrdiff_t>(slot);
    };
    if (mRoom > 0 && index < mRoomStart)
        std::move_backward(at(index), at(mRoomStart), at(mRoomStart + mRoom));
    else if (mRoom > 0)
        std::move(at(mRoomStart + mRoom), at(index + mRoom), at(mRoomStart));
    mRoomStart = index;
}

void ChildList::LeaveRoomToVector()
{
    MoveRoom(size());
    mNodes.resize(size());
    mRoom = 0;
}

} // namespace zylui::ui
