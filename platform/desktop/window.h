#pragma once

#include "platform/desktop/canvas.h"
#include "platform/desktop/reports.h"
#include "platform/desktop/window_state.h"

#include <X11/Xlib.h>

#include <array>
#include <memory>
#include <optional>
#include <utility>
#include <vector>

namespace platform {

// A top-level window on the X server. It keeps what the layer knows of its state, and tells it
// where the desktop has it otherwise.
class XWindow {
public:
    // The leader is a hidden window that stands for the whole program.
    XWindow(Display* display, ::Window leader, WindowStates const& states, Reports& reports,
        Desktop::SurfaceOptions const& options);
    ~XWindow();
    XWindow(XWindow const&) = delete;
    XWindow& operator=(XWindow const&) = delete;

    Desktop::Surface GetSurface() const { return static_cast<Desktop::Surface>(mId); }
    ::Window GetId() const { return mId; }
    bool IsManaged() const { return mKind == Desktop::Kind::Normal; } // by the window manager
    bool IsShown() const { return mIsShown; }
    bool IsOpenPopup() const { return mIsShown && mKind == Desktop::Kind::Popup; }
    bool IsMinimised() const // or its owner, which hides it
    {
        return mMinimised || (mOwner && mOwner->IsMinimised());
    }
    Desktop::Placement GetPlacement() const { return {mBounds, mRestored, mMaximised}; }
    bool FillsMonitors() const { return mIsShown && !mMinimised && mMonitors; } // as a film does

    void Show(bool activate);
    void Hide();
    void SetOwner(XWindow const* owner); // or null
    XWindow const* GetOwner() const { return mOwner; }
    void SetModal(bool modal);
    void SetTopmost(bool topmost);
    void SetTitle(std::wstring const& title);
    void SetOpacity(float opacity);
    void SetClickThrough(bool clickThrough);
    void Place(RECT const& bounds);
    // Over panels, too. The monitors are those at the top, bottom, left and right edge.
    void Fill(RECT const& place, std::array<long, 4> const& monitors);
    void LetDrag(int hitCode, POINT pressed); // by the window manager
    void EndDrag();
    void SetLimits(SIZE smallest, SIZE largest);
    void Minimise();
    void Restore();
    void Maximise(bool maximise);
    void Present(Desktop::Pixels const& pixels, RECT const* changed, std::size_t count)
    {
        mCanvas.Present(pixels, changed, count);
    }

    void NoteUse(Time time); // by people
    void NoteChange() { mMayDiffer = mIsChanging = true; } // by the desktop
    void Settle() { mMayDiffer |= std::exchange(mIsChanging, false); } // nothing more has come
    void ReportState();

private:
    Atom GetAtom(char const* name) const { return XInternAtom(mDisplay, name, False); }
    ::Window Create() const;
    void Introduce(::Window leader);
    void AwaitAnswer();
    void Move(RECT const& bounds);
    void GoBack(RECT const& left);
    void ChangeState(bool on, std::vector<Atom> const& states);
    void TellStates();
    void Map();
    void AwaitLeave();
    void TellLimits();
    void TellMonitors();
    void ReportBounds(RECT const& bounds, bool maximised);

    Display* const mDisplay;
    WindowStates const& mStates;
    Reports& mReports;
    Desktop::Kind const mKind;
    bool const mIsOwned;
    RECT mBounds; // as the layer knows them; empty when they are up to the window manager
    XVisualInfo const mVisual;
    Colormap const mColors;
    ::Window const mId;
    XCanvas mCanvas;

    // As the layer knows it
    XWindow const* mOwner = nullptr;
    bool mIsShown = false;
    bool mIsLeaving = false; // the window manager, since it was hidden
    bool mIsModal = false, mIsTopmost = false;
    RECT mRestored; // where it last stood, neither maximised nor on the way to that
    RECT mLeft = {}; // when it was maximised, as the layer knows it
    SIZE mWanted; // by the layer, last
    bool mMinimised = false, mMaximised = false;
    std::optional<std::array<long, 4>> mMonitors; // that it fills, as the layer wants it
    bool mIsToldByNumber = false; // and the window manager remembers them

    bool mMayDiffer = false; // from how the desktop has it
    bool mIsChanging = false; // and may be on the way, such as into a frame that is yet to move
    Clock::time_point mWished; // when the layer last wanted something, which takes a moment
    SIZE mSmallest = {0, 0}, mLargest = {0, 0}; // for the user
    SIZE mToldSmallest = {0, 0}, mToldLargest = {0, 0}; // to the window manager
};

} // namespace platform
