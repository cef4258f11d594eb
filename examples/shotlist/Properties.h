#pragma once

#include "ShotList.h"
#include "zylui/archives/UI_NodeBuilder.h"
#include "zylui/controls/UI_Swatch.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/meters/UI_LevelMeter.h"

#include <deque>

namespace shotlist {

using namespace zylui;
using namespace zylui::controls;

// All about a scene or a shot. Properties.xml holds the controls, as a UI_NodeArchive writes them;
// each is found there by its "id".
class Properties : public ui::UI_SubView {
public:
    explicit Properties(ShotList& list);

    void Show(int id); // 0 for none; also after each change of the list

private:
    template <class Control> Control& Get(char const* name) const;

    // The control shows the value, and what people change there becomes a change of the list.
    enum Owner { kAll, kShots };
    template <class Control, class Value>
    void Connect(char const* name, Value Item::*value, Owner owner);
    void Store();
    void PickColor();

    void Listen(); // to the sound; once more: no longer
    void StopListening();
    bool UI_DoTimerNotify(Long32 id) override;

    ShotList& mList;
    int mID = 0;
    std::deque<float> mLevels; // that the sound still has, while it plays

    ui::NamedNodeMap mNodes;
    boost::intrusive_ptr<ui::UI_Node> const mPanel;
    std::vector<std::function<void(Item const&)>> mShow; // for each control
    std::vector<std::function<void(Item&)>> mStore;
    UI_Swatch& mColor;
    UI_TextButton& mListen;
    UI_LevelMeter& mLevel;
};

} // namespace shotlist
