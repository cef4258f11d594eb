#pragma once

#include "zylui/Export.h"
#include "zylui/platform/platform.h"
#include "zylui/utility/ComReferences.h"

namespace zylui::datatransfer {

// Ends a drag when the left button goes up, or by Escape. Lives on the stack of the drag.
class ZYLUI_API OS_DropSource final
    : public utility::CountedInterface<IDropSource, IID_IDropSource> {
public:
    // IDropSource
    HRESULT STDMETHODCALLTYPE QueryContinueDrag(BOOL escapePressed, DWORD keyState) override;
    HRESULT STDMETHODCALLTYPE GiveFeedback(DWORD effect) override;

    bool WasLetGo_() const { return mWasLetGo; } // not given up

private:
    bool mWasLetGo = false;
};

} // namespace zylui::datatransfer
