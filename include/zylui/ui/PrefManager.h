#pragma once

#include "zylui/Export.h"
#include "zylui/Types.h"

#include <boost/shared_ptr.hpp>

#include <map>
#include <vector>

namespace zylcore::proplist {
class PropList;
}

namespace zylui::ui {

// Remembers where the user left each dialog, also after the screens were arranged anew. Rects are
// in screen coordinates; identifiers are those of the dialogs' nodes.
class ZYLUI_API PrefManager {
public:
    // Start and end of the program: reads and writes the preferences file in the folder.
    static void Initialize(UTF16String const& folder, bool reset);
    static void Finalize();
    static PrefManager* GetPrefManager(bool = false); // null outside the two

    // Each changes only its part of the rect, and nothing when the dialog is unknown.
    bool GetWindowPositionAndSize(UTF16String const& id, RectT<Long32>& rect) const;
    bool GetWindowPosition(UTF16String const& id, RectT<Long32>& rect) const;
    bool GetWindowSize(UTF16String const& id, RectT<Long32>& rect) const;

    void SetWindowPositionAndSize(UTF16String const& id, RectT<Long32> const& rect);
    void SetWindowPosition(UTF16String const& id, RectT<Long32> const& rect);
    void SetWindowSize(UTF16String const& id, RectT<Long32> const& rect);

    // From the screens at the time the file was written to the present ones.
    void AdjustForMonitorInfoChange(RectT<Long32>& rect) const;

private:
    PrefManager(UTF16String const& folder, bool reset);
    ~PrefManager();

    static UTF16String GetDialogPrefsDirectory(UTF16String const& folder, bool reset);
    void LoadDialogPrefFile();
    void SaveDialogPrefFile();

    using Dialogs_ = std::map<UTF16String, boost::shared_ptr<zylcore::proplist::PropList>>;
    Dialogs_ mDialogs;
    Dialogs_ mChangedDialogs; // since the file was read
    std::vector<RectT<Long32>> mStoredMonitors; // when the file was written
    UTF16String mFilePath;
};

} // namespace zylui::ui
