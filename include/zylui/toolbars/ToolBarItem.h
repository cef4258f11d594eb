#pragma once

#include "zylui/controls/UI_ColorChangeSupport.h"
#include "zylui/toolbars/ToolBarItemInfo.h"
#include "zylui/ui/UI_SubView.h"

namespace zylui::datatransfer {
class OS_SendData;
}

namespace zylui::controls {

// Shows a tool in a tool bar, or in the palette that the bar offers while people edit it. In
// editing mode a tool does not act but can be dragged.
class ZYLUI_API ToolBarItem : public ui::UI_SubView {
public:
    boost::intrusive_ptr<ToolBarItemInfo> GetToolInfo() const { return mToolInfo; }
    ULong32 GetToolID() const { return mToolInfo->GetToolID(); }
    void SetCycleIndex(ULong32 index);
    bool InEditingMode() const { return mIsInEditingMode; }
    bool GetDrawPictureButtonsPlain() const { return mDrawPictureButtonsPlain; }

    // Enables or disables the view, as the record says. Whether the tool is down stays as it is.
    virtual void SetToolInfo(boost::intrusive_ptr<ToolBarItemInfo> info);
    void Follow_(boost::intrusive_ptr<ToolBarItemInfo> const& info); // which may have changed

    virtual bool IsEnabled() = 0;
    virtual void Enable(bool enable);
    virtual bool GetDownState() const = 0;
    virtual void SetDownState(bool down) = 0;
    virtual void ToggleDownState() = 0;
    virtual void SetSpringLoaded(bool springLoaded) = 0;
    virtual void SetDownColor(drawbot::ColorRGBA color) = 0;
    virtual UTF16String GetToolTip() { return mToolInfo->GetToolTip(); }
    virtual void SetColorChangeMap(ColorChangeMap const&, bool /*setDownColor*/) { }
    virtual void ResetColors() { }
    virtual void SetDrawPictureButtonsPlain() { mDrawPictureButtonsPlain = true; } // for good
    virtual void SetInactiveEdges(float /*top*/, float /*bottom*/, float /*left*/, float /*right*/)
    {
    }
    virtual void SetEditingMode(bool editing);

protected:
    explicit ToolBarItem(UTF16String const& toolBarID);

    // UI_Node
    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;

    bool WasEnabled_() const { return mWasEnabled; } // by the last Enable()

private:
    friend class ToolDragCapture;

    void Drag_(ui::MouseEvent const& event);
    virtual void SetDragImage_(datatransfer::OS_SendData&) { }

    UTF16String const mToolBarID; // for drags; the bar may go before its views
    boost::intrusive_ptr<ToolBarItemInfo> mToolInfo;
    bool mWasEnabled = true;
    bool mIsInEditingMode = false;
    bool mDrawPictureButtonsPlain = false;
};

} // namespace zylui::controls
