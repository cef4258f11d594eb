#pragma once

#include "platform/platform.h"
#include "zylui/Export.h"

#include <atomic>

namespace zylui::datatransfer {

// Ends a drag when the left button goes up, or by Escape. Lives on the stack of the drag.
class ZYLUI_API OS_DropSource final : public IDropSource {
public:
    // IDropSource
    HRESULT STDMETHODCALLTYPE QueryInterface(REFIID iid, void** object) override;
    ULONG STDMETHODCALLTYPE AddRef() override { return ++mReferences; }
    ULONG STDMETHODCALLTYPE Release() override { return --mReferences; }
    HRESULT STDMETHODCALLTYPE QueryContinueDrag(BOOL escapePressed, DWORD keyState) override;
    HRESULT STDMETHODCALLTYPE GiveFeedback(DWORD effect) override;

    bool WasLetGo() const { return mWasLetGo; } // not given up

private:
    std::atomic<ULONG> mReferences{1};
    bool mWasLetGo = false;
};

} // namespace zylui::datatransfer
