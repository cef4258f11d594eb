#pragma once

#include "zylui/Export.h"

#include <functional>
#include <optional>

namespace zylui::controls {

class UI_ScrollView;

// Where people had scrolled a list before its owner emptied it. When he has filled it again, and
// what they saw first is there, they are back at it. Another folder begins at its top.
class ZYLUI_API ScrolledPlace {
public:
    using FindTop = std::function<std::optional<float>()>; // of what people saw first

    void Keep(UI_ScrollView const& view, FindTop const& findTop); // before things go
    void LayOut(UI_ScrollView& view, FindTop const& findTop, std::function<void()> const& layout);
    void Forget() { mIsKept = mIsBack = false; } // people see what is there now
    bool IsBack() const { return mIsBack; }

private:
    bool IsLeft(UI_ScrollView const& view) const;
    void Follow(UI_ScrollView const& view);

    bool mIsKept = false;
    bool mIsBack = false;
    bool mIsLaidOut = false; // since then
    std::optional<float> mDistance; // from that top; none where the list had not been scrolled
    float mShown = 0; // in its place
};

} // namespace zylui::controls
