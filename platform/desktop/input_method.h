#pragma once

#include "platform/base/types.h"

#include <X11/Xlib.h>

#include <optional>
#include <string>

namespace platform {

// Makes texts of keys as the user's input method does, be it by dead keys or by whole words. What
// it takes for itself is filtered out of the display's events and comes back as text.
class InputMethod {
public:
    explicit InputMethod(Display* display);
    ~InputMethod() { Leave(mWindow); }
    InputMethod(InputMethod const&) = delete;
    InputMethod& operator=(InputMethod const&) = delete;

    void Enter(::Window window); // it gets the keys from now on
    void Leave(::Window window); // not any more
    void BeginAnew();
    std::wstring Read(XKeyEvent press) const; // without control characters
    std::optional<std::wstring> TakeDraft(); // the text under construction, when it has changed
    void PlaceDraft(POINT end);

private:
    void Open();
    XIC MakeContext(::Window window);

    // As the input method calls them, with this object first
    static Bool StartDraft(XIC, XPointer self, XPointer);
    static Bool ChangeDraft(XIC, XPointer self, XPointer change);
    static Bool EndDraft(XIC, XPointer self, XPointer);

    Display* const mDisplay;
    XIM mMethod = nullptr;
    bool mIsStandIn = false; // Xlib's own, until the one that the user wishes runs
    XIC mContext = nullptr;
    ::Window mWindow = 0;
    std::wstring mDraft;
    bool mHasChanged = false;
};

} // namespace platform
