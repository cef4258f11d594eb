#pragma once

#include "ShotList.h"
#include "zylui/archives/UI_NodeBuilder.h"
#include "zylui/drawbot/ColorRGBA.h"
#include "zylui/ui/UI_SubView.h"

namespace zylui::controls {
class UI_ControlView;
class UI_FilePicker;
class UI_LevelMeterView;
class UI_Popup;
class UI_Swatch;
class UI_TextButton;
class UI_TextEdit;
} // namespace zylui::controls

namespace shotlist {

class TimeCodeEdit;

zylui::drawbot::ColorRGBA GetLabelColor(Item const& item);

// All about a scene or a shot. Properties.xml holds the controls.
class Properties : public zylui::ui::UI_SubView {
public:
    explicit Properties(ShotList& list);
    ~Properties() override;

    void Show(int id); // 0 for none; also after each change of the list

private:
    template <class Control> Control& Get(char const* name) const;

    // What people change in the control becomes a change of the list.
    void Connect(zylui::controls::UI_ControlView& control, wchar_t const* change,
        std::function<void(Item&)> const& take);

    void PickColor();
    void Listen(); // to the sound; once more: no longer
    void StopListening();
    bool UI_DoTimerNotify(zylui::Long32 id) override;

    ShotList& mList;
    int mID = 0;
    std::vector<float> mHeard; // of the sound that plays
    std::size_t mMoment = 0;

    zylui::ui::NamedNodeMap mNodes;
    boost::intrusive_ptr<zylui::ui::UI_Node> const mPanel;
    zylui::controls::UI_TextEdit& mName;
    zylui::controls::UI_TextEdit& mNotes;
    zylui::controls::UI_Swatch& mColor;
    zylui::controls::UI_Popup& mCamera;
    TimeCodeEdit& mLength;
    zylui::controls::UI_Popup& mState;
    zylui::controls::UI_FilePicker& mSound;
    zylui::controls::UI_TextButton& mListen;
    zylui::controls::UI_LevelMeterView& mLevels;
};

} // namespace shotlist
