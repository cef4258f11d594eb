#pragma once

#include "zylcore/files/File.h"
#include "zylui/Export.h"
#include "zylui/drawbot/ImageP.h"

namespace zylui::utility {

enum DriveIconType : int {
    kFixedDrive = 0,
    kFloppyDrive = 1,
    kOpticalDrive = 2,
    kRemovableDrive = 3,
    kNetworkDrive = 4,
    kMemoryDrive = 5,
};

// The desktop's icons in any size. A file or folder that is missing has the icon of its kind. The
// handle is empty when there is no icon.
ZYLUI_API drawbot::BufferImageP GetFilesystemIcon(drawbot::SupplierInterface const* supplier,
    zylcore::filesupport::File const& file, int width, int height);
ZYLUI_API drawbot::BufferImageP GetFilesystemIcon(drawbot::SupplierInterface const* supplier,
    zylcore::filesupport::Dir const& dir, int width, int height);
ZYLUI_API drawbot::BufferImageP GetGenericFileIcon(
    drawbot::SupplierInterface const* supplier, int width, int height);
ZYLUI_API drawbot::BufferImageP GetGenericFolderIcon(
    drawbot::SupplierInterface const* supplier, int width, int height);
ZYLUI_API drawbot::BufferImageP GetGenericDriveIcon(
    drawbot::SupplierInterface const* supplier, DriveIconType type, int width, int height);

} // namespace zylui::utility
