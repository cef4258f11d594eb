#pragma once

#include "zylui/ui/UI_SubView.h"

namespace zylui::dialogs {

// A page of a UI_PagedDialog, such as one group of preferences. It hears how the dialog ended
// whether people saw it or not.
class ZYLUI_API UI_PageBase : public ui::UI_SubView {
public:
    UI_PageBase(unsigned long pageID, UTF16String const& name)
        : mName(name)
        , mPageID(pageID)
    {
    }

    UTF16String GetName() const { return mName; } // in the list of pages
    unsigned long GetPageID() const { return mPageID; }

    virtual boost::intrusive_ptr<ui::UI_Node> GetRoot() = 0; // the content; may be null
    virtual void OnDialogOK() = 0;
    virtual void OnDialogCancel() = 0;
    virtual void OnPageActivated() { }
    virtual void OnPageWillBeDeactivated() { }

private:
    UTF16String mName;
    unsigned long mPageID;
};

} // namespace zylui::dialogs
