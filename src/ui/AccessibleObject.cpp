#include "zylui/ui/AccessibleObject.h"

#include "NameFromNodeID.h"
#include "zylui/ui/OS_PopupWindow.h"

#include <algorithm>
#include <cstdlib>

namespace zylui::accessibility {

AccessibleObject::~AccessibleObject() = default;

long long AccessibleObject::Acc_GetUniqueID() const
{
    static Long32 lastID = 0;
    if (mUniqueID == 0)
        mUniqueID = ++lastID;
    return mUniqueID;
}

bool AccessibleObject::Acc_GetChildByID(long long id, AccessibleObject** child)
{
    *child = nullptr;
    ULong32 count = 0;
    if (!Acc_GetChildCount(count))
        return false;
    for (ULong32 i = 0; i < count; ++i) {
        AccessibleObject* candidate = nullptr;
        if (!Acc_GetChildFromIndex(i, &candidate) || !candidate)
            continue;
        if (candidate->Acc_GetUniqueID() == id) {
            *child = candidate;
            return true;
        }
        if (candidate->Acc_GetChildByID(id, child))
            return true;
    }
    return false;
}

bool AccessibleObject::Acc_GetChildFromIndex(ULong32, AccessibleObject** child)
{
    *child = nullptr;
    return false;
}

bool AccessibleObject::Acc_GetIndexOfChild(AccessibleObject* child, ULong32& index)
{
    ULong32 count = 0;
    if (!child || !Acc_GetChildCount(count))
        return false;

    // Assistive programs mostly go from one to the next or back, so the search begins there. In
    // between they ask for the few parts that each has.
    constexpr ULong32 kFew = 16;
    static ULong32 last = 0;
    ULong32 const start = last < count ? last : 0;
    for (ULong32 step = 0; step < count; ++step)
        // Below 0 the place is beyond the count.
        for (ULong32 const place : {start + step + 1, start - step}) {
            AccessibleObject* candidate = nullptr;
            if (place >= count || !Acc_GetChildFromIndex(place, &candidate) || candidate != child)
                continue;
            index = place;
            if (count > kFew)
                last = place;
            return true;
        }
    return false;
}

bool AccessibleObject::Acc_GetSelectedChildren(std::vector<AccessibleObject*>& selected)
{
    ULong32 count = 0;
    if (!Acc_GetChildCount(count))
        return false;
    selected.clear();
    for (ULong32 i = 0; i < count; ++i) {
        AccessibleObject* child = nullptr;
        bool isSelected = false;
        if (Acc_GetChildFromIndex(i, &child) && child && child->Acc_IsSelected(isSelected)
            && isSelected)
            selected.push_back(child);
    }
    return !selected.empty();
}

// Names from labels

namespace {

bool IsHidden(AccessibleObject const& object)
{
    auto const* const node = dynamic_cast<ui::UI_Node const*>(&object);
    return node && node->UI_IsHidden();
}

bool IsInSameRow(RectT<Long32> const& rect, RectT<Long32> const& other)
{
    Long32 const offset =
        std::max(std::abs(other.Top() - rect.Top()), std::abs(other.Bottom() - rect.Bottom()));
    return offset < std::min(other.Height(), rect.Height()) / 2
        || (other.Top() >= rect.Top() && other.Bottom() <= rect.Bottom());
}

bool IsLabelFor(AccessibleObject const& object, AccessibleObject const& candidate)
{
    RectT<Long32> rect;
    RectT<Long32> label;
    if (!candidate.Acc_ProvidesNameForOthers() || IsHidden(candidate)
        || !object.Acc_GetGlobalLocation(rect) || !candidate.Acc_GetGlobalLocation(label))
        return false;
    bool const leftAligned = std::abs(label.Left() - rect.Left()) < 10;
    return IsInSameRow(rect, label) || (leftAligned && label.Bottom() < rect.Bottom());
}

// Lines and pictures beside a label are not what it names, unless people choose them.
bool IsDecoration(AccessibleObject const& object)
{
    Role role = kRoleNone;
    Flags<ULong32> state;
    return object.Acc_GetRole(role) && role == kRoleGraphic
        && !(object.Acc_GetState(state) && state.IsSet(kAccStateFocusable));
}

} // namespace

// False for an object that has no place among others.
bool FindNameInLabels(AccessibleObject& object, UTF16String& name)
{
    if (IsDecoration(object))
        return true;
    AccessibleObject* parent = nullptr;
    ULong32 count = 0;
    ULong32 index = 0;
    if (!object.Acc_GetParent(&parent) || !parent || !parent->Acc_GetChildCount(count)
        || !parent->Acc_GetIndexOfChild(&object, index))
        return false;

    // For the first children, index - 1 and index - 2 wrap around to more than the count.
    for (ULong32 const neighbour : {index - 1, index + 1, index - 2}) {
        AccessibleObject* candidate = nullptr;
        if (neighbour < count && parent->Acc_GetChildFromIndex(neighbour, &candidate) && candidate
            && IsLabelFor(object, *candidate) && candidate->Acc_GetName(name) && !name.empty())
            return true;
    }
    return true;
}

namespace {

// The label at the beginning of a row, or above that, is that of all controls in it.
void FindNameInRow(AccessibleObject& object, UTF16String& name)
{
    AccessibleObject* parent = nullptr;
    ULong32 index = 0;
    RectT<Long32> rect;
    if (IsDecoration(object) || !object.Acc_GetParent(&parent) || !parent
        || !parent->Acc_GetIndexOfChild(&object, index) || !object.Acc_GetGlobalLocation(rect))
        return;
    AccessibleObject* first = &object;
    while (name.empty() && index-- > 0) {
        AccessibleObject* before = nullptr;
        RectT<Long32> place;
        if (!parent->Acc_GetChildFromIndex(index, &before) || !before
            || !before->Acc_GetGlobalLocation(place) || !IsInSameRow(rect, place)) {
            FindNameInLabels(*first, name);
            return;
        }
        first = before;
        if (IsLabelFor(object, *before))
            before->Acc_GetName(name);
    }
}

} // namespace

bool FindNameForAccessibleObject(AccessibleObject* object, UTF16String& name)
{
    name.clear();
    if (!object)
        return false;
    if (object->Acc_GetName(name) && (object->Acc_ProvidesNameForSelf() || !name.empty()))
        return true;

    name.clear();
    if (!FindNameInLabels(*object, name))
        return false;
    auto const* const node = dynamic_cast<ui::UI_Node*>(object);
    if (name.empty() && node)
        name = ui::GetToolTip(*node);
    if (name.empty() && node)
        name = ui::GetNameFromNodeID(*node);
    if (name.empty())
        FindNameInRow(*object, name);
    bool const isUnnamed = name.empty() && node;
    if (auto const* const popup =
            isUnnamed ? ui::FindParentNodeOfType<ui::OS_PopupWindow const>(node, true) : nullptr)
        popup->Acc_GetName(name);
    if (name.empty())
        object->Acc_GetDescription(name);
    return !name.empty();
}

} // namespace zylui::accessibility
