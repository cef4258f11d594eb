#pragma once

#include "zylui/drawbot/ImageP.h"
#include "zylui/platform/platform.h"
#include "zylui/ui/OS_SendDataBase.h"
#include "zylui/ui/OwnedInterface.h"

namespace zylui::ui {
class OS_Event;
}

namespace zylui::datatransfer {

class OS_DataObject;

class ZYLUI_API OS_SendData : public OS_SendDataBase {
public:
    OS_SendData(); // for the clipboard
    explicit OS_SendData(ui::OS_Event const& event); // for a drag that begins with the event
    ~OS_SendData() override;

    // OS_SendDataBase
    bool PutAsBytes(UTF16String const& type, unsigned char const* bytes, ULong32 size) override;
    bool PutAsString(UTF16String const& type, UTF16String const& text) override;
    bool PutAsPromise(UTF16String const& type, PromiseFunction function) override;
    bool PutFiles(std::list<zylcore::filesupport::File> const& files,
        std::list<zylcore::filesupport::Dir> const& folders) override;
    bool PutText(UTF16String const& text) override;
    void SetDragImage(drawbot::ImageP& image, PointT<float> const& offset) override;
    bool DoDragAndDrop(Long32 allowedEffects, Long32* performedEffect) override;
    bool PutOnClipboard() override;

    // After a drag: people let go, wherever that was. Else they gave it up, by Escape for example.
    bool WasLetGo_() const { return mWasLetGo; }

private:
    OwnedInterface<OS_DataObject> mDataObject;
    OwnedInterface<IDragSourceHelper> mDragImageManager; // null for the clipboard
    drawbot::ImageP mDragImage;
    PointT<float> mImageOffset{0, 0};
    bool mWasLetGo = false;
};

} // namespace zylui::datatransfer
