#pragma once

#include "zylcore/objects/RefCountedObject.h"
#include "zylui/Export.h"
#include "zylui/Types.h"

#include <boost/intrusive_ptr.hpp>

#include <optional>

namespace zylui::ui {

class UI_Node;

// One tool tip on the screen, near the pointer or at a fixed place. It goes with its last
// reference.
class ZYLUI_API UI_ToolTip : public zylcore::utility::RefCountedObject {
public:
    virtual void UpdateTooltipText(UTF16String const& text) = 0;
    virtual void SetLocation(PointT<float> const& location);
    // From the pointer
    virtual void SetTrackingOffset(PointT<Long32> const& offset) { mTrackingOffset = offset; }
    virtual PointT<Long32> GetTrackingOffset() const { return mTrackingOffset; }

    UTF16String const& GetToolTipString() const { return mText; }
    Long32 GetWidth() const { return mWidth; }
    UI_Node const* GetOwner() const { return mOwner; }
    bool IsOwner(UI_Node const* node) const { return mOwner == node; }
    void ClearOwner() { mOwner = nullptr; }

protected:
    // A width of 0 is the text's own.
    UI_ToolTip(UTF16String const& text, UI_Node const* owner, Long32 width);
    UI_ToolTip(
        UTF16String const& text, UI_Node const* owner, PointT<float> const& location, Long32 width);

    [[noreturn]] static void ThrowGenericToolTipError();

    UTF16String mText;
    Long32 mWidth;
    UI_Node const* mOwner;
    std::optional<PointT<float>> mLocation; // else beside the pointer
    PointT<Long32> mTrackingOffset{0, 20};

private:
    void AdjustTrackOffset(); // off the owner, when that wants its bounds clear
};

ZYLUI_API boost::intrusive_ptr<UI_ToolTip> CreateUI_ToolTip(
    UTF16String const& text, UI_Node const* owner, Long32 width);
ZYLUI_API boost::intrusive_ptr<UI_ToolTip> CreateUI_ToolTip(
    UTF16String const& text, UI_Node const* owner, PointT<float> const& location, Long32 width);

} // namespace zylui::ui
