#pragma once

#include "zylui/Export.h"
#include "zylui/Types.h"

#include <functional>
#include <optional>

namespace zylui::controls {

class UI_ScrollView;

// Where people had scrolled a list before its owner changed what is in it. What they saw first
// stays in its place in the view, or is there again when he has filled the list anew. Another
// folder begins at its top.
class ZYLUI_API ScrolledPlace {
public:
    using FindFirst = std::function<std::optional<PointT<float>>()>; // of what people saw

    void Keep(UI_ScrollView const& view, FindFirst const& findFirst); // before things change
    void LayOut(
        UI_ScrollView& view, FindFirst const& findFirst, std::function<void()> const& layout);
    bool IsBack() const { return mIsBack; }

    // People see what is there now. But while the owner has disabled the list, or a message is in
    // front of it, they wait for him to go on: then the place is still kept, and the answer false.
    bool Leave(UI_ScrollView const& view);
    void Forget() { mIsKept = mIsBack = false; }

private:
    bool IsLeft(UI_ScrollView const& view) const;

    bool mIsKept = false;
    bool mIsBack = false;
    bool mIsLaidOut = false; // since then
    PointT<float> mFirst; // the place of what they saw first
    PointT<float> mScrolled; // as they had it then
    PointT<float> mShown; // in its place
};

} // namespace zylui::controls
