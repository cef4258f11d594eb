/*
 * Runs a dialog whose controls are objects drawn into one window. Run creates the window, opens
 * and lays out the controls, then loops until Close is called or the window is gone, and returns
 * whether people accepted. Keys reach TakeKey from the loop; other messages go through Procedure
 * to Take, which hands them to the control that is focused, pressed or under the pointer. These
 * three pointers are shared by all handlers and start afresh with each run.
 */
#include "platform/dialogs/panel.h"

#include "platform/accessibility/oleacc.h"
#include "platform/desktop/settings.h"

#include <algorithm>
#include <cmath>

namespace platform {
namespace {

constexpr wchar_t kPanelClass[] = L"platform.Panel";

// The colours of the interface's own windows and controls
constexpr PanelLook kLightPanel = {0xD9D9D9, 0xF7F7F7, 0x7A7A7A, 0x262626, 0x808080, 0xADD9F5,
    0x53B6F9, 0xE0E0E0, {0xF7F7F7, 0xD6D6D6}, {0xFFFFFF, 0xE8E8E8}, {0xADADAD, 0xCCCCCC}};
constexpr PanelLook kDarkPanel = {0x303030, 0x1A1A1A, 0x787878, 0xE0E0E0, 0x808080, 0x154F75,
    0x52B7FA, 0x303030, {0x525252, 0x424242}, {0x666666, 0x545454}, {0x1A1A1A, 0x242424}};

constexpr COLORREF ToColourRef(Colour const& colour)
{
    // Adding 0.5 rounds to the nearest step: 1.0 gives 255 and 0.5 gives 128.
    constexpr auto toByte = [](double level) { return static_cast<DWORD>(level * 255 + 0.5); };
    return toByte(colour.red) | toByte(colour.green) << 8 | toByte(colour.blue) << 16;
}

// Over its owner, else in the middle of the first screen, and in sight
RECT FindPanelPlace(HWND owner, SIZE size)
{
    auto const window = FindWindow(owner);
    // Without an owner, a tiny rectangle at the origin picks the screen that lies there.
    auto const around = window ? window->bounds : GetWorkArea({0, 0, 1, 1});
    auto const work = GetWorkArea(around);
    // The size is cut to the work area first, or the upper bound of the clamps below could fall
    // under the lower one. With a work area from 0 to 1920, an owner from 1800 to 2000 and a width
    // of 400, the left edge would be 1700 and becomes 1520.
    size = {std::min(size.cx, GetWidth(work)), std::min(size.cy, GetHeight(work))};
    return MakeRect(
        {std::clamp((around.left + around.right - size.cx) / 2, work.left, work.right - size.cx),
            std::clamp(
                (around.top + around.bottom - size.cy) / 2, work.top, work.bottom - size.cy)},
        size);
}

} // namespace

PanelControl::PanelControl(Panel& panel)
    : mPanel(panel)
{
    // The panel keeps a bare pointer, so a control must outlive its use there. The order in which
    // controls are made is also the order of the Tab key, and earlier ones lie on top.
    panel.mControls.push_back(this);
}

void PanelControl::Place(RECT const& place)
{
    mPlace = place;
    Placed();
}

void PanelControl::Redraw() const
{
    // A negative shrink widens the area, so an edge drawn up to two lines outside the place is
    // renewed too.
    RECT const withEdge = Shrink(mPlace, -2 * GetLineWidth());
    InvalidateRect(mPanel.GetWindow(), &withEdge, FALSE);
}

Panel::Panel(SIZE size, SIZE smallest)
    : mSize(size)
    , mSmallest(smallest)
{
}

void Panel::Register()
{
    // A static is set up once, so the class is registered for the first panel and not again.
    static auto const type = [] {
        WNDCLASSW panel = {};
        panel.style = CS_DBLCLKS;
        panel.lpfnWndProc = Procedure;
        panel.hCursor = LoadCursorW(nullptr, IDC_ARROW);
        panel.lpszClassName = kPanelClass;
        return RegisterClassW(&panel);
    }();
    static_cast<void>(type);
}

bool Panel::Run(HWND owner)
{
    Register();
    bool const isSizable = !AreSame(mSize, mSmallest);
    mIsClosed = mIsAccepted = false;
    mScale = GetSystemSettings().interfaceScale;
    mFocused = mHot = mPressed = nullptr;
    if (auto const window = FindWindow(owner))
        mIsDark = GetTopLevel(*window).darkFrame;
    struct ScEnd {
        Panel& panel;
        ~ScEnd() // also after an error, while the controls are there
        {
            // The member is null before the window is destroyed. WM_NCDESTROY thereby knows that
            // Run ended it and does not call Close.
            DestroyWindow(std::exchange(panel.mWindow, nullptr));
            DeleteObject(std::exchange(panel.mPaper, nullptr));
        }
    } const end{*this};
    // The brush has to be there before the controls open, as WM_CTLCOLOREDIT hands it to their
    // fields, and it is deleted after the window.
    mPaper = CreateSolidBrush(ToColourRef(GetLook().paper));
    // The window starts without a size, because the size of its frame is read from the window
    // itself.
    mWindow = CreateWindowExW(0, kPanelClass, title.c_str(),
        WS_POPUP | WS_CAPTION | WS_SYSMENU | WS_CLIPCHILDREN | (isSizable ? WS_THICKFRAME : 0u), 0,
        0, 0, 0, owner, nullptr, nullptr, this);
    // If no window was made, this is skipped, the loop's condition fails on the null handle and
    // Run returns false.
    if (auto const window = FindWindow(mWindow)) {
        window->darkFrame = mIsDark;
        auto const frame = GetFrameSizes(*window);
        SIZE const size = {ToPixels(mSize.cx) + frame.left + frame.right,
            ToPixels(mSize.cy) + frame.top + frame.bottom};
        for (auto* const control : mControls)
            control->Open();
        SetBounds(*window, FindPanelPlace(owner, size));
        LayOut(GetSize(window->client));
        Opened();
        ShowWindow(mWindow, SW_SHOWNORMAL);
        StepFocus(0);
        SetActiveWindow(mWindow);
    }
    auto const goesOn = [this] {
        FollowScale();
        return !mIsClosed && mWindow;
    };
    RunLoop(goesOn, [this](MSG const& message) { return TakeKey(message); });
    return mIsAccepted;
}

// It may change while people look.
void Panel::FollowScale()
{
    double const scale = GetSystemSettings().interfaceScale;
    // Storing the new scale at once makes the next growth exactly 1. From 1.0 to 1.5 the growth is
    // 1.5, and a client width of 400 becomes 600; the frame is added afterwards and not
    // multiplied.
    double const growth = scale / std::exchange(mScale, scale);
    auto const window = FindWindow(mWindow);
    if (growth == 1 || !window)
        return;
    auto const frame = GetFrameSizes(*window);
    auto const grow = [=](int length) { return static_cast<int>(std::lround(length * growth)); };
    SetBounds(*window,
        MakeRect(GetOrigin(window->bounds),
            {grow(GetWidth(window->client)) + frame.left + frame.right,
                grow(GetHeight(window->client)) + frame.top + frame.bottom}));
}

void Panel::Close(bool accepted)
{
    mIsClosed = true;
    mIsAccepted = accepted;
    PostMessageW(nullptr, WM_NULL, 0, 0); // the loop looks up
}

PanelLook const& Panel::GetLook() const
{
    return mIsDark ? kDarkPanel : kLightPanel;
}

void Panel::Redraw() const
{
    InvalidateRect(mWindow, nullptr, FALSE);
}

void Panel::Focus(PanelControl& control)
{
    // The new focus is set before either control is told, so both see the final state when they
    // ask.
    auto* const before = std::exchange(mFocused, &control);
    if (before == &control)
        return;
    if (before)
        before->FocusChanged(false);
    control.FocusChanged(true);
    TellScreenReader(EVENT_OBJECT_FOCUS, control);
}

// To the next control that takes the focus; with 0 to the first one, if none has it.
void Panel::StepFocus(int direction)
{
    auto const count = static_cast<int>(mControls.size());
    auto const found = std::find(mControls.begin(), mControls.end(), mFocused);
    if (found != mControls.end() && direction == 0)
        return;
    int index = found == mControls.end() ? -1 : static_cast<int>(found - mControls.begin());
    direction = direction ? direction : 1;
    // At most one round, which ends even if no control takes the focus.
    for (int i = 0; i < count; ++i) {
        // Adding the count keeps the sum from going negative: of three controls, a step back from
        // 0 gives (0 - 1 + 3) % 3 = 2.
        index = (index + direction + count) % count;
        auto& next = *mControls[static_cast<std::size_t>(index)];
        if (next.TakesFocus())
            return Focus(next);
    }
}

PanelControl* Panel::FindAt(POINT point) const
{
    // The first match wins, which fits Paint, where the first control is drawn last.
    auto const found = std::find_if(mControls.begin(), mControls.end(),
        [=](PanelControl const* control) { return Contains(control->GetPlace(), point); });
    return found == mControls.end() ? nullptr : *found;
}

void Panel::SetHot(PanelControl* control)
{
    if (mHot == control)
        return;
    // The list is evaluated from left to right: first the control that was hot, then the new one.
    // Either may be null.
    for (auto* const changed : {std::exchange(mHot, control), control}) {
        if (changed)
            changed->Redraw();
    }
}

// What is meant for the dialog as a whole comes before the controls. A key that is still held since
// before the dialog opened neither accepts nor ends it.
bool Panel::TakeKey(MSG const& message)
{
    constexpr LPARAM kIsRepeated = 1 << 30;
    auto const target = FindWindow(message.hwnd);
    auto const window = FindWindow(mWindow);
    // Keys may go to a child window such as a text field, so all windows inside the panel count.
    if (message.message != WM_KEYDOWN || !target || !window || !IsInside(*target, *window))
        return false;
    bool const isEnd = message.wParam == VK_RETURN || message.wParam == VK_ESCAPE;
    if (isEnd && (message.lParam & kIsRepeated))
        return true;
    // The focused control is asked first and can keep Tab, Return or Escape for itself, except for
    // a Return or Escape that is held down.
    if (mFocused && mFocused->TakeKey(message.wParam))
        return true;
    switch (message.wParam) {
    case VK_TAB:
        StepFocus(GetKeyState(VK_SHIFT) < 0 ? -1 : 1);
        mFocused->ReachedByTab();
        return true;
    case VK_RETURN:
        Accept();
        return true;
    case VK_ESCAPE:
        Close(false);
        return true;
    default:
        return false;
    }
}

void Panel::TakePointer(UINT message, POINT point)
{
    switch (message) {
    case WM_LBUTTONDOWN:
    case WM_LBUTTONDBLCLK:
        if (auto* const pressed = FindAt(point)) {
            // With the capture, moves and the release arrive even when the pointer has left the
            // window.
            SetCapture(mWindow);
            mPressed = pressed;
            if (pressed->TakesFocusByPress())
                Focus(*pressed);
            pressed->Press(point, message == WM_LBUTTONDBLCLK);
        }
        return;
    case WM_MOUSEMOVE: {
        // A request lasts for one WM_MOUSELEAVE, so it is made anew with each move.
        TRACKMOUSEEVENT request = {sizeof request, TME_LEAVE, mWindow, HOVER_DEFAULT};
        TrackMouseEvent(&request);
        SetHot(FindAt(point));
        if (mHot)
            mHot->Hover(point);
        // The pressed control follows the drag even while the pointer is over another one.
        if (mPressed)
            mPressed->Drag(point);
        return;
    }
    case WM_LBUTTONUP:
        // ReleaseCapture brings WM_CAPTURECHANGED, which clears mPressed too. The local copy is
        // what still gets its Release.
        if (auto* const pressed = std::exchange(mPressed, nullptr)) {
            ReleaseCapture();
            pressed->Redraw();
            pressed->Release(point);
        }
        return;
    }
}

void Panel::Paint()
{
    PAINTSTRUCT paint;
    auto* const dc = BeginPaint(mWindow, &paint);
    auto const cairo = OpenCairo(dc);
    FillRect(cairo.get(), paint.rcPaint, GetLook().ground);
    // Who is pressed first lies on top.
    std::for_each(mControls.rbegin(), mControls.rend(), [&](PanelControl const* control) {
        if (IsEmpty(Intersect(control->GetPlace(), paint.rcPaint)))
            return;
        // Clips and transforms that a control sets must not reach the next one.
        cairo_save(cairo.get());
        control->Draw(dc, cairo.get());
        cairo_restore(cairo.get());
    });
    EndPaint(mWindow, &paint);
}

LRESULT Panel::Procedure(HWND handle, UINT message, WPARAM wParam, LPARAM lParam)
{
    auto const window = FindWindow(handle);
    if (message == WM_NCCREATE) {
        auto* const panel = reinterpret_cast<CREATESTRUCTW const*>(lParam)->lpCreateParams;
        // A shared pointer built on an empty one owns nothing, so the window never deletes the
        // panel.
        window->control = std::shared_ptr<void>(std::shared_ptr<void>(), panel); // its maker's
        // CreateWindowExW has not returned yet, but Take needs the handle for the messages that
        // follow during creation.
        static_cast<Panel*>(panel)->mWindow = handle;
    }
    auto* const panel = static_cast<Panel*>(window->control.get());
    // Messages that come before WM_NCCREATE find no panel yet and get the default treatment.
    return panel ? panel->Take(message, wParam, lParam)
                 : DefWindowProcW(handle, message, wParam, lParam);
}

LRESULT Panel::Take(UINT message, WPARAM wParam, LPARAM lParam)
{
    POINT point = {GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)};
    switch (message) {
    case WM_CLOSE:
        Close(false);
        return 0;
    case WM_NCDESTROY:
        // The handle is still set only if something other than the end of Run destroyed the
        // window.
        if (std::exchange(mWindow, nullptr))
            Close(false); // it went with its owner
        return 0;
    case WM_SIZE:
        LayOut({LOWORD(lParam), HIWORD(lParam)});
        Redraw();
        return 0;
    case WM_GETMINMAXINFO: {
        auto const window = FindWindow(mWindow);
        auto const frame = GetFrameSizes(*window);
        reinterpret_cast<MINMAXINFO*>(lParam)->ptMinTrackSize = {
            ToPixels(mSmallest.cx) + frame.left + frame.right,
            ToPixels(mSmallest.cy) + frame.top + frame.bottom};
        return 0;
    }
    case WM_ERASEBKGND:
        // Paint fills the ground itself, so erasing beforehand would only flicker.
        return TRUE;
    case WM_GETOBJECT:
        return AnswerScreenReader(static_cast<LONG>(lParam));
    case WM_PAINT:
        Paint();
        return 0;
    case WM_SETFOCUS:
        if (mFocused)
            mFocused->FocusChanged(true); // it may have a window of its own
        return 0;
    case WM_LBUTTONDOWN:
    case WM_LBUTTONDBLCLK:
    case WM_LBUTTONUP:
    case WM_MOUSEMOVE:
        TakePointer(message, point);
        return 0;
    case WM_MOUSELEAVE:
        SetHot(nullptr);
        return 0;
    case WM_CAPTURECHANGED:
        // Losing the capture drops the press: the control is redrawn but not told of a release.
        if (auto* const pressed = std::exchange(mPressed, nullptr))
            pressed->Redraw();
        return 0;
    case WM_MOUSEWHEEL:
        // The wheel reports its point relative to the screen, unlike the other mouse messages
        // here.
        ScreenToClient(mWindow, &point);
        // A notch of 120 turns by 3. Multiplying first lets a finer step of 40 still count as 1.
        if (auto* const under = FindAt(point))
            under->Turn(GET_WHEEL_DELTA_WPARAM(wParam) * 3 / 120);
        return 0;
    case WM_CHAR:
        if (mFocused)
            mFocused->Type(static_cast<wchar_t>(wParam));
        return 0;
    case WM_COMMAND:
        // Stops at the first control that takes the command; the result itself is not needed.
        std::any_of(mControls.begin(), mControls.end(), [=](PanelControl* control) {
            return control->TakeCommand(reinterpret_cast<HWND>(lParam), HIWORD(wParam));
        });
        return 0;
    case WM_CTLCOLOREDIT:
        SetTextColor(reinterpret_cast<HDC>(wParam), ToColourRef(GetLook().text));
        // The field's background is painted with this brush, which still belongs to the panel.
        return reinterpret_cast<LRESULT>(mPaper);
    default:
        return TakeOther(message, wParam, lParam);
    }
}

LRESULT Panel::TakeOther(UINT message, WPARAM wParam, LPARAM lParam)
{
    return DefWindowProcW(mWindow, message, wParam, lParam);
}

} // namespace platform
