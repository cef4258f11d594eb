#pragma once

#include "zylui/drawbot/DataDeleter.h"
#include "zylui/drawbot/ImageInterface.h"
#include "zylui/drawbot/SharedPImpl.h"
#include "zylui/drawbot/SupplierInterface.h"

namespace zylui::drawbot {

class ImageP : public utility::SharedPImpl<ImageInterface> {
public:
    using SharedPImpl::SharedPImpl;
};

// An image decoded from the bytes of a whole file.
class FileImageP : public ImageP {
public:
    FileImageP(SupplierInterface const* supplier, ImageFileType type, unsigned char const* data,
        std::size_t size)
    {
        if (supplier)
            SetImpl(supplier->NewImageFromData(type, data, size));
    }
};

// An image over the caller's pixels, which the deleter keeps alive. Layouts (PixelLayout) begin
// with blue. For many pictures take kPixelBGRX or kPixelBGRAPremultiplied: others are converted at
// each drawing.
class BufferImageP : public ImageP {
public:
    BufferImageP() = default;
    BufferImageP(SupplierInterface const* supplier, int width, int height, int rowBytes, int layout,
        void* data, boost::intrusive_ptr<DataDeleter> deleter)
    {
        Init(supplier, width, height, rowBytes, layout, data, std::move(deleter));
    }

    // Does nothing without a supplier.
    void Init(SupplierInterface const* supplier, int width, int height, int rowBytes, int layout,
        void* data, boost::intrusive_ptr<DataDeleter> deleter)
    {
        if (supplier)
            SetImpl(supplier->NewBufferImage(
                width, height, rowBytes, layout, data, std::move(deleter)));
    }
};

} // namespace zylui::drawbot
