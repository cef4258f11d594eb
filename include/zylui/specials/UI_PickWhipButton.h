#pragma once

#include "zylui/controls/UI_PictureButton.h"
#include "zylui/specials/UI_PickWhipBase.h"

namespace zylui::datatransfer {
class OS_SendDataBase;
}

namespace zylui::controls {

// A button from which people drag a line to what they want to link. The owner puts the data, and
// whatever takes the drop makes the link.
class ZYLUI_API UI_PickWhipButton : public UI_PictureButton, public UI_PickWhipBase {
public:
    using PutSendDataCallback = boost::shared_ptr<boost::function<void(
        boost::intrusive_ptr<UI_PickWhipButton>, datatransfer::OS_SendDataBase*)>>;

    UI_PickWhipButton();

    // At the start of each drag
    void NotifyPutSendData(PutSendDataCallback callback) { mPutSendDataCallbacks.Add(callback); }

    // UI_PickWhipBase
    PointT<float> GetCurrentStart() const override { return mCurrentStart; }

    // UI_Node
    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;
    bool UI_DoTimerNotify(Long32 id) override;

private:
    void FinishMouseEvent(Long32 dropEffect, ui::MouseEvent const& event);

    zylcore::utility::SharedFunctions<PutSendDataCallback> mPutSendDataCallbacks;
    PointT<float> mCurrentStart;
    Long32 mTimerID;
};

} // namespace zylui::controls
