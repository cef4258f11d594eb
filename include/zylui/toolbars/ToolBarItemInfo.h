#pragma once

#include "zylcore/objects/RefCountedObject.h"
#include "zylui/Export.h"
#include "zylui/Types.h"

#include <vector>

namespace zylui::controls {

// What a tool bar knows of one of its tools. The bar, its views and the palette of its editor share
// the record, so a change is seen by all of them.
class ZYLUI_API ToolBarItemInfo : public zylcore::utility::RefCountedObject {
public:
    enum ToolbarItemType : int {
        kSpacer = 0,
        kPictureButton = 1,
        kCustomControl = 2, // a control of the host's
    };
    // Names of pictures, for light and for dark themes
    struct ToolIcons {
        UTF16String mNormal;
        UTF16String mDark;
    };
    using Pointer_ = boost::intrusive_ptr<ToolBarItemInfo>;

    static constexpr PointT<float> kUsualSize{44, 25}; // of tools that have none

    // Tools stand in rows, from 0 at the top, and in columns: column 0 is the middle of a centred
    // row and the beginning of any other. An inactive tool is offered in the palette only. Without
    // a control size it is as large as the bar likes.
    //
    // Every tool needs a tip: it stands for the tool in the menu of those that do not fit.
    static Pointer_ CreatePictureButton(ULong32 toolID, Long32 row, Long32 column,
        ULong32 paletteRow, ULong32 paletteColumn, bool activeControl,
        UTF16String const& iconNormal, UTF16String const& iconDark, UTF16String const& toolTip,
        bool springLoaded, bool enabled, RectT<float> controlSize);

    // The icons are those of the button that stands for the control while people edit the bar.
    static Pointer_ CreateCustomControl(ULong32 toolID, Long32 row, Long32 column,
        ULong32 paletteRow, ULong32 paletteColumn, bool activeControl,
        UTF16String const& iconNormal, UTF16String const& iconDark, UTF16String const& toolTip,
        bool enabled, RectT<float> controlSize, float minimumVisibleWidth, bool variableWidth,
        float defaultButtonWidth, bool variableHeight);

    // Spaces get identifiers of their own, from the highest down.
    static Pointer_ CreateToolBarSpacer(Long32 row, Long32 column);
    static Pointer_ CreatePaletteSpacer(ULong32 paletteRow, ULong32 paletteColumn);

    // A copy has no calculated size of its own yet.
    ToolBarItemInfo(ToolBarItemInfo const& other)
        : ToolBarItemInfo(other.mTool)
    {
    }
    ToolBarItemInfo& operator=(ToolBarItemInfo const& other);

    ULong32 GetToolID() const { return mTool.id; }
    ToolbarItemType GetToolbarItemType() const { return mTool.type; }
    UTF16String GetToolTip() const { return mTool.toolTip; }

    // Its place
    ULong32 GetRow() const { return mTool.row; }
    void SetRow(ULong32 row) { mTool.row = row; }
    Long32 GetColumn() const { return mTool.column; }
    void SetColumn(Long32 column) { mTool.column = column; }
    ULong32 GetPaletteRow() const { return mTool.paletteRow; }
    Long32 GetPaletteColumn() const { return mTool.paletteColumn; }
    void SetPalettePlace(ULong32 row, Long32 column);
    bool IsActiveControl() const { return mTool.isActive; }
    void SetActiveControl(bool active) { mTool.isActive = active; }

    // Its state
    bool IsSpringLoaded() const { return mTool.isSpringLoaded; }
    bool IsEnabled() const { return mTool.isEnabled && !mTool.isSuspended; }
    void SetEnabled(bool enabled);
    bool IsSuspended() const { return mTool.isSuspended; }
    void SetSuspended(bool suspended) { mTool.isSuspended = suspended; } // until it is enabled
    bool IsDown() const { return mTool.isDown; }
    void SetDown(bool down) { mTool.isDown = down; }
    void CopyState(ToolBarItemInfo const& other); // but for the spring, and which icon shows

    // Its size. The calculated width and height count where they may vary. Setters leave out what
    // is no size.
    RectT<float> GetControlSize(bool useCalculated) const;
    void SetControlSize(RectT<float> const& size);
    bool GetIsVariableWidth() const { return mTool.hasVariableWidth; }
    bool GetIsVariableHeight() const { return mTool.hasVariableHeight; }
    float GetMinimumVisibleWidth() const { return mTool.minimumVisibleWidth; }
    void SetMinimumVisibleWidth(float width) { SetIfPositive_(mTool.minimumVisibleWidth, width); }
    float GetDefaultButtonWidth() const { return mTool.defaultButtonWidth; }
    void SetDefaultButtonWidth(float width) { SetIfPositive_(mTool.defaultButtonWidth, width); }
    float GetCalculatedWidth() const { return mCalculatedSize.x; }
    void SetCalculatedWidth(float width) { SetIfPositive_(mCalculatedSize.x, width); }
    float GetCalculatedHeight() const { return mCalculatedSize.y; }
    void SetCalculatedHeight(float height) { SetIfPositive_(mCalculatedSize.y, height); }

    // Its icons. A tool with several shows the one of the cycle index.
    std::vector<ToolIcons> GetToolIcons() const { return mTool.icons; }
    void AddCycleIcons(UTF16String const& normal, UTF16String const& dark);
    ULong32 GetCycleIndex() const { return mTool.cycleIndex; }
    void SetCycleIndex(ULong32 index); // of one that is there
    void CopyLook(ToolBarItemInfo const& other); // its tip, and its icons from the first one on
    UTF16String GetToolIconNormal() const { return mTool.icons[mTool.cycleIndex].mNormal; }
    UTF16String GetToolIconNormalDark() const { return mTool.icons[mTool.cycleIndex].mDark; }

private:
    struct Tool_ {
        ULong32 id = 0;
        ULong32 row = 0;
        Long32 column = 0;
        ULong32 paletteRow = 0;
        Long32 paletteColumn = 0;
        bool isActive = false;
        ToolbarItemType type = kSpacer;
        bool isSpringLoaded = true;
        bool isEnabled = true;
        bool isSuspended = false;
        bool isDown = false;
        std::vector<ToolIcons> icons{1};
        ULong32 cycleIndex = 0;
        UTF16String toolTip;
        RectT<float> controlSize;
        bool hasVariableWidth = false;
        bool hasVariableHeight = false;
        float minimumVisibleWidth = 0;
        float defaultButtonWidth = 44;
    };

    explicit ToolBarItemInfo(Tool_ tool);

    static void SetIfPositive_(float& member, float value) { member = value > 0 ? value : member; }
    static Tool_ MakeSpacer_(UTF16String const& toolTip);
    PointT<float> GetStartSize_() const;

    Tool_ mTool;
    PointT<float> mCalculatedSize;
};

using ToolBarItemsInfo = std::vector<ToolBarItemInfo::Pointer_>;

ZYLUI_API ToolBarItemsInfo CopyTools_(ToolBarItemsInfo const& tools); // each of them

// By row, then by column
struct ToolBarItemInfoCompare {
    bool operator()(ToolBarItemInfo const& a, ToolBarItemInfo const& b) const
    {
        return a.GetRow() != b.GetRow() ? a.GetRow() < b.GetRow() : a.GetColumn() < b.GetColumn();
    }
    bool operator()(ToolBarItemInfo::Pointer_ const& a, ToolBarItemInfo::Pointer_ const& b) const
    {
        return (*this)(*a, *b);
    }
};

} // namespace zylui::controls
