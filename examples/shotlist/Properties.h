#pragma once

#include "ShotList.h"
#include "zylui/archives/UI_NodeBuilder.h"
#include "zylui/dialogs/UI_FilePicker.h"
#include "zylui/meters/UI_LevelMeterView.h"
#include "zylui/meters/UI_Swatch.h"
#include "zylui/numbers/UI_NumberEdit.h"
#include "zylui/popups/UI_Popup.h"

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
    // What people change in the control becomes a change of the list.
    void Connect(UI_ControlView& control, std::wstring const& change,
        std::function<void(Item&)> const& take);
    void PickColor();

    void Listen(); // to the sound; once more: no longer
    void StopListening();
    bool UI_DoTimerNotify(Long32 id) override;

    ShotList& mList;
    int mID = 0;
    std::vector<float> mLevels; // of the sound that plays
    std::size_t mMoment = 0; // the next of them

    ui::NamedNodeMap mNodes;
    boost::intrusive_ptr<ui::UI_Node> const mPanel;
    UI_TextEdit& mName;
    UI_TextEdit& mNotes;
    UI_Swatch& mColor;
    UI_Popup& mCamera;
    UI_NumberEdit& mLength;
    UI_Popup& mState;
    UI_FilePicker& mSound;
    UI_TextButton& mListen;
    UI_LevelMeterView& mMeter;
};

} // namespace shotlist
