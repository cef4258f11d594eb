#include "zylcore/localization/Localizer.h"
#include "zylui/controls/UI_DisclosureTriangleButton.h"
#include "zylui/lists/UI_MultiColumnTree.h"
#include "zylui/lists/UI_MultiColumnTreeHeaderRow.h"
#include "zylui/ui/NodeAccessibility.h"

namespace zylui::controls {

using namespace accessibility;
using zylcore::geom::PixelRounding;
using zylcore::utility::HoldIfCounted;

void UI_MultiColumnTreeRow::CreateAccessibilityProxy(PlatformAccessibilityProxy& proxy)
{
    CreateNodeAccessibilityProxy(proxy, Acc_GetAccessibilityHandler());
}

// The tree around it, and what is in it: cells, custom child and triangle, while it is in view

bool UI_MultiColumnTreeRow::Acc_GetParent(AccessibleObject** parent)
{
    *parent = GetTree_();
    return true;
}

std::vector<AccessibleObject*> UI_MultiColumnTreeRow::GetAccessibleChildren_() const
{
    std::vector<AccessibleObject*> children;
    HasCellViews(); // a new row gets them now
    for (auto const& view : mCellViews)
        children.push_back(view.get());
    if (mCustomChild)
        children.push_back(mCustomChild.get());
    if (mSpinner)
        children.push_back(mSpinner.get());
    return children;
}

bool UI_MultiColumnTreeRow::Acc_GetChildCount(ULong32& count) const
{
    count = static_cast<ULong32>(GetAccessibleChildren_().size());
    return true;
}

bool UI_MultiColumnTreeRow::Acc_GetChildFromIndex(ULong32 index, AccessibleObject** child)
{
    if (!child)
        return false;
    auto const children = GetAccessibleChildren_();
    *child = index < children.size() ? children[index] : nullptr;
    return *child != nullptr;
}

// As wide as the tree, also where it is out of view
bool UI_MultiColumnTreeRow::Acc_GetGlobalLocation(RectT<Long32>& rect) const
{
    UI_MultiColumnTree const* const tree = GetTree_();
    if (!tree || !tree->GetOpenedRows().Contains(this) || !tree->Acc_GetGlobalLocation(rect))
        return false;
    RectT<float> const cell = tree->GetContentView()->UI_LocalToGlobalF(GetCellRect(0));
    RectT<Long32> const whole = RectToWholePixels(cell, PixelRounding::kNearest);
    rect = {rect.Left(), whole.Top(), rect.Width(), whole.Height()};
    return true;
}

// What it says

bool UI_MultiColumnTreeRow::Acc_GetName(UTF16String& name) const
{
    if (UI_MultiColumnTree const* const tree = GetTree_())
        name = tree->GetAccessibleCellData(
            const_cast<UI_MultiColumnTreeRow*>(this), tree->GetDrawSpinnerBeforeColumn());
    return true;
}

bool UI_MultiColumnTreeRow::Acc_GetValue(UTF16String& value) const
{
    value = std::to_wstring(GetLevel());
    return true;
}

// The other cells: "Size: 12 KB, Date: 30 May"
bool UI_MultiColumnTreeRow::Acc_GetDescription(UTF16String& description) const
{
    description.clear();
    UI_MultiColumnTree const* const tree = GetTree_();
    for (ULong32 column = 0; tree && column < tree->GetNumberOfColumns(); ++column) {
        if (column == tree->GetDrawSpinnerBeforeColumn())
            continue;
        auto const header = tree->GetHeaderRow();
        UTF16String const title =
            header ? header->GetColumnName(header->GetColumnAt(column)) : UTF16String();
        if (!description.empty())
            description += L", ";
        if (!title.empty())
            description += title + L": ";
        description +=
            tree->GetAccessibleCellData(const_cast<UI_MultiColumnTreeRow*>(this), column);
    }
    return true;
}

bool UI_MultiColumnTreeRow::Acc_GetRole(Role& role) const
{
    role = kRoleOutlineItem;
    return true;
}

bool UI_MultiColumnTreeRow::Acc_GetState(Flags<ULong32>& state) const
{
    UI_MultiColumnTree const* const tree = GetTree_();
    if (!tree)
        return true;
    TreeRowP const self = HoldIfCounted(const_cast<UI_MultiColumnTreeRow*>(this));
    state.Set(kAccStateUnavailable, tree->UI_IsDisabled());
    state.Set(kAccStateSelectable, IsUserSelectable());
    state.Set(kAccStateMultiSelectable, tree->GetSupportMultipleSelections());
    state.Set(kAccStateExpanded, HasChild() && IsOpen());
    state.Set(kAccStateCollapsed, HasChild() && !IsOpen());
    state.Set(kAccStateSelected, tree->IsRowSelected(self));
    state.Set(kAccStateOffscreen, !tree->IsRowVisible(self));
    return true;
}

// What can be done with it

bool UI_MultiColumnTreeRow::Acc_Select(Flags<ULong32> selection)
{
    auto const tree = HoldIfCounted(GetTree_());
    if (!tree)
        return true;
    if (!IsUserSelectable() || tree->UI_IsDisabled())
        return false;
    bool const single = !tree->GetSupportMultipleSelections();
    bool const takes = selection.IsSet(kAccSelectTakeSelection);
    if (single && selection.IsSet(kAccSelectAddSelection | kAccSelectExtendSelection)
        && tree->IsAnyRowSelected())
        return false;
    if (selection.IsSet(kAccSelectRemoveSelection))
        tree->DeselectRow(this, /*all=*/single, /*silent=*/false);
    else if (!selection.IsEmpty())
        tree->SelectRow(this, /*exclusive=*/single || takes, /*silent=*/false,
            /*clearCellSelection=*/true);
    if (takes)
        tree->UI_GainKeyboardFocus(ui::kFocusAdvance);
    return true;
}

bool UI_MultiColumnTreeRow::Acc_GetDefaultActionDescription(UTF16String& description) const
{
    char const* key = "DoubleClick=Double Click";
    if (CanUserOpen_())
        key = IsOpen() ? "Collapse=Collapse" : "Expand=Expand";
    description = zylcore::config::Localizer::Get().Localize(
        UTF8String("$$$/zylui/accessibility/defaultActionForTreeRow/") + key);
    return true;
}

bool UI_MultiColumnTreeRow::Acc_DoDefaultAction()
{
    UI_MultiColumnTree* const tree = GetTree_();
    if (!tree || !CanUserOpen_() || tree->UI_IsDisabled())
        return true;
    if (IsOpen())
        tree->CloseRow(this);
    else
        tree->OpenRow(this);
    return true;
}

} // namespace zylui::controls
