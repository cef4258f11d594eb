#pragma once

#include "zylcore/objects/ScopedPtr.h"
#include "zylui/ui/DataTypes.h"

#include <boost/function.hpp>
#include <boost/shared_ptr.hpp>

#include <list>
#include <vector>

namespace zylcore::filesupport {
class Dir;
class File;
} // namespace zylcore::filesupport
namespace zylui::drawbot {
class ImageP;
class SupplierInterface;
} // namespace zylui::drawbot

namespace zylui::datatransfer {

// Offers data once, in as many forms as are put, to the clipboard or to the target of a drag.
class ZYLUI_API OS_SendDataBase {
public:
    // Makes the bytes when someone asks for them.
    using PromiseFunction = boost::shared_ptr<
        boost::function<bool(UTF16String const& type, std::vector<unsigned char>& bytes)>>;

    OS_SendDataBase();
    virtual ~OS_SendDataBase();
    OS_SendDataBase(OS_SendDataBase const&) = delete;
    OS_SendDataBase& operator=(OS_SendDataBase const&) = delete;

    virtual bool PutAsBytes(UTF16String const& type, unsigned char const* bytes, ULong32 size) = 0;
    virtual bool PutAsString(UTF16String const& type, UTF16String const& text) = 0;
    virtual bool PutAsPromise(UTF16String const& type, PromiseFunction function) = 0;
    virtual bool PutFiles(std::list<zylcore::filesupport::File> const& files,
        std::list<zylcore::filesupport::Dir> const& folders) = 0;
    virtual bool PutText(UTF16String const& text) = 0;

    virtual void SetDragImage(drawbot::ImageP& image, PointT<float> const& offset) = 0;

    // Runs until the user lets go. False when nothing was dropped. Effects are DropEffect values.
    virtual bool DoDragAndDrop(Long32 allowedEffects, Long32* performedEffect) = 0;
    virtual bool PutOnClipboard() = 0;

    drawbot::SupplierInterface const* GetImageDrawSupplier() const { return mSupplier.Get(); }

private:
    zylcore::utility::ScopedPtr<drawbot::SupplierInterface> mSupplier; // for drag images
};

} // namespace zylui::datatransfer
