#pragma once

#include "zylui/Export.h"
#include "zylui/utility/OS_Time.h"

#include <functional>

namespace zylui::controls {

class UI_ScrollView;

// Where people had scrolled a list before its owner emptied it. If he fills it again at once, and
// the same thing lies there, they are back at that place. Another folder begins at its top.
class ZYLUI_API ScrolledPlace {
public:
    using GetThing = std::function<long long(float top)>; // what lies there, 0 for nothing

    void Keep(UI_ScrollView const& view, GetThing const& getThing); // before things go
    void LayOut(UI_ScrollView& view, GetThing const& getThing, std::function<void()> const& layout);

private:
    bool IsLeft(UI_ScrollView const& view) const;

    float mTop = 0;
    float mShown = 0; // in its place
    long long mThing = 0;
    utility::OS_Time mTime;
};

} // namespace zylui::controls
