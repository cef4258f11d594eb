#pragma once

#include "zylui/Export.h"
#include "zylui/platform/platform.h"
#include "zylui/utility/OS_Time.h"

namespace zylui::ui {

class ZYLUI_API OS_EventBase {
public:
    virtual ~OS_EventBase() = default;

    virtual utility::OS_Time GetTime() const = 0;
};

// One message of the system to one of its windows, with the answer that the window gives.
class ZYLUI_API OS_Event : public OS_EventBase {
public:
    OS_Event(); // no message; made now
    OS_Event(HWND window, UINT message, WPARAM wParam, LPARAM lParam); // the one being handled

    void Copy(OS_Event const& other) { *this = other; }

    utility::OS_Time GetTime() const override { return mTime; }

    HWND GetHWnd() const { return mWindow; }
    UINT GetMsg() const { return mMessage; }
    WPARAM GetWParam() const { return mWParam; }
    LPARAM GetLParam() const { return mLParam; }

    LRESULT GetResult() const { return mResult; }
    void SetResult(LRESULT result) { mResult = result; }

private:
    HWND mWindow = nullptr;
    UINT mMessage = 0;
    WPARAM mWParam = 0;
    LPARAM mLParam = 0;
    utility::OS_Time mTime;
    LRESULT mResult = 0;
};

} // namespace zylui::ui
