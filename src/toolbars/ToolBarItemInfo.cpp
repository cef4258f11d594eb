#include "zylui/toolbars/ToolBarItemInfo.h"

#include <algorithm>
#include <limits>

namespace zylui::controls {

ToolBarItemInfo::ToolBarItemInfo(Tool_ tool)
    : mTool(std::move(tool))
    , mCalculatedSize(GetStartSize_())
{
}

ToolBarItemInfo& ToolBarItemInfo::operator=(ToolBarItemInfo const& other)
{
    if (&other != this) {
        mTool = other.mTool;
        mCalculatedSize = GetStartSize_();
    }
    return *this;
}

ToolBarItemsInfo CopyTools_(ToolBarItemsInfo const& tools)
{
    ToolBarItemsInfo copies;
    for (auto const& tool : tools)
        copies.push_back(new ToolBarItemInfo(*tool));
    return copies;
}

ToolBarItemInfo::Pointer_ ToolBarItemInfo::CreatePictureButton(ULong32 toolID, Long32 row,
    Long32 column, ULong32 paletteRow, ULong32 paletteColumn, bool activeControl,
    UTF16String const& iconNormal, UTF16String const& iconDark, UTF16String const& toolTip,
    bool springLoaded, bool enabled, RectT<float> controlSize)
{
    Tool_ tool;
    tool.id = toolID;
    tool.type = kPictureButton;
    tool.row = static_cast<ULong32>(row);
    tool.column = column;
    tool.paletteRow = paletteRow;
    tool.paletteColumn = static_cast<Long32>(paletteColumn);
    tool.isActive = activeControl;
    tool.icons = {{iconNormal, iconDark}};
    tool.toolTip = toolTip;
    tool.isSpringLoaded = springLoaded;
    tool.isEnabled = enabled;
    tool.controlSize = controlSize;
    return new ToolBarItemInfo(std::move(tool));
}

ToolBarItemInfo::Pointer_ ToolBarItemInfo::CreateCustomControl(ULong32 toolID, Long32 row,
    Long32 column, ULong32 paletteRow, ULong32 paletteColumn, bool activeControl,
    UTF16String const& iconNormal, UTF16String const& iconDark, UTF16String const& toolTip,
    bool enabled, RectT<float> controlSize, float minimumVisibleWidth, bool variableWidth,
    float defaultButtonWidth, bool variableHeight)
{
    Pointer_ info = CreatePictureButton(toolID, row, column, paletteRow, paletteColumn,
        activeControl, iconNormal, iconDark, toolTip, /*springLoaded=*/false, enabled, controlSize);
    Tool_& tool = info->mTool;
    tool.type = kCustomControl;
    tool.minimumVisibleWidth = minimumVisibleWidth;
    tool.hasVariableWidth = variableWidth;
    tool.defaultButtonWidth = defaultButtonWidth;
    tool.hasVariableHeight = variableHeight;
    return info;
}

ToolBarItemInfo::Tool_ ToolBarItemInfo::MakeSpacer_(UTF16String const& toolTip)
{
    static ULong32 nextID = std::numeric_limits<ULong32>::max();

    Tool_ tool;
    tool.id = nextID--;
    tool.toolTip = toolTip;
    return tool;
}

ToolBarItemInfo::Pointer_ ToolBarItemInfo::CreateToolBarSpacer(Long32 row, Long32 column)
{
    Tool_ tool = MakeSpacer_(L"TOOLBAR SPACER");
    tool.row = static_cast<ULong32>(row);
    tool.column = column;
    tool.isActive = true;
    return new ToolBarItemInfo(std::move(tool));
}

ToolBarItemInfo::Pointer_ ToolBarItemInfo::CreatePaletteSpacer(
    ULong32 paletteRow, ULong32 paletteColumn)
{
    Tool_ tool = MakeSpacer_(L"PALETTE SPACER");
    tool.paletteRow = paletteRow;
    tool.paletteColumn = static_cast<Long32>(paletteColumn);
    return new ToolBarItemInfo(std::move(tool));
}

void ToolBarItemInfo::SetPalettePlace(ULong32 row, Long32 column)
{
    mTool.paletteRow = row;
    mTool.paletteColumn = column;
}

// State

void ToolBarItemInfo::SetEnabled(bool enabled)
{
    mTool.isEnabled = enabled;
    mTool.isSuspended = false;
}

void ToolBarItemInfo::CopyState(ToolBarItemInfo const& other)
{
    mTool.isEnabled = other.mTool.isEnabled;
    mTool.isSuspended = other.mTool.isSuspended;
    mTool.isDown = other.mTool.isDown;
    SetCycleIndex(other.mTool.cycleIndex);
}

// Size

PointT<float> ToolBarItemInfo::GetStartSize_() const
{
    return mTool.controlSize.IsEmpty() ? kUsualSize : mTool.controlSize.GetSize();
}

RectT<float> ToolBarItemInfo::GetControlSize(bool useCalculated) const
{
    RectT<float> size = mTool.controlSize;
    if (useCalculated && mTool.hasVariableWidth)
        size.SetWidth(mCalculatedSize.x);
    if (useCalculated && mTool.hasVariableHeight)
        size.SetHeight(mCalculatedSize.y);
    return size;
}

void ToolBarItemInfo::SetControlSize(RectT<float> const& size)
{
    if (size.IsEmpty())
        return;
    mTool.controlSize = size;
    if (mTool.hasVariableWidth)
        mCalculatedSize.x = std::max(mCalculatedSize.x, size.Width());
    if (mTool.hasVariableHeight)
        mCalculatedSize.y = std::max(mCalculatedSize.y, size.Height());
}

// Icons

void ToolBarItemInfo::AddCycleIcons(UTF16String const& normal, UTF16String const& dark)
{
    mTool.icons.push_back({normal, dark});
}

void ToolBarItemInfo::SetCycleIndex(ULong32 index)
{
    if (index < mTool.icons.size())
        mTool.cycleIndex = index;
}

void ToolBarItemInfo::CopyLook(ToolBarItemInfo const& other)
{
    mTool.toolTip = other.mTool.toolTip;
    mTool.icons = other.mTool.icons;
    mTool.cycleIndex = 0;
}

} // namespace zylui::controls
