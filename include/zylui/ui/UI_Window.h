#pragma once

#include "zylui/Export.h"
#include "zylui/Types.h"
#include "zylui/platform/platform.h"

#include <vector>

namespace zylui::ui {

// The side of a native window node that other windows deal with. Structure rects are in screen
// coordinates and include the frame.
class ZYLUI_API UI_Window {
public:
    UI_Window() = default;
    virtual ~UI_Window();
    UI_Window(UI_Window const& other) { *this = other; }
    UI_Window& operator=(UI_Window const& other);

    virtual HWND GetPlatformWindow(bool = false) const = 0;
    virtual HMENU GetPlatformMenu() const = 0;
    virtual void UI_SetTitle(UTF16String const& title) = 0;
    virtual bool UI_IsMinimized() const = 0;
    virtual void UI_Minimize(bool minimize) = 0;

    // While the user drags the window's edge: the size that it shall have instead. The size is that
    // of the client area when live resizing constrains that, else of the whole window. It is asked
    // for sizes, too, that the user doesn't come to.
    virtual PointT<Long32> UI_HandleConstrainDuringLiveResize(PointT<Long32> size) { return size; }
    virtual PointT<Long32> UI_GetWindowChromeSize() const; // the frame around the client area
    virtual void UI_DuringClose() = 0;
    virtual void UI_PostClose() = 0;

    virtual RectT<Long32> UI_GetGlobalStructureRect() const = 0;
    virtual void UI_SetGlobalStructureRect(RectT<Long32> const& rect) = 0;
    virtual RectT<Long32> UI_GetLocalRect(bool inParent) const = 0;
    virtual void UI_Move(PointT<Long32> const& position) = 0;
    virtual void UI_Activate() = 0;

    // The window that opened this dialog or popup
    UI_Window* GetOwner() const { return mOwner; }
    void SetOwner(UI_Window* owner);
    bool OwnedByModalWindow() const; // the modal window itself too

    bool UI_IsClientAreaConstrainedDuringLiveResize() const
    {
        return mLiveResizeConstrainsClientArea;
    }
    void UI_SetLiveResizeConstrainsClientArea(bool constrains)
    {
        mLiveResizeConstrainsClientArea = constrains;
    }

private:
    UI_Window* mOwner = nullptr;
    bool mLiveResizeConstrainsClientArea = false;
    std::vector<UI_Window*> mOwned; // whose owner this is, to be told when it dies
};

} // namespace zylui::ui
