#include "platform/user/edit.h"

#include <algorithm>

namespace platform {
namespace {

constexpr UINT kBlinkTime = 530;

} // namespace

LRESULT Edit::Handle(UINT message, WPARAM wParam, LPARAM lParam)
{
    POINT const point = {GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)};
    switch (message) {
    case WM_SETTEXT:
        SetText(reinterpret_cast<wchar_t const*>(lParam));
        return TRUE;
    case WM_GETTEXTLENGTH:
        return static_cast<LRESULT>(mText.Get().size());
    case WM_GETTEXT: {
        if (!wParam)
            return 0;
        auto* const buffer = reinterpret_cast<wchar_t*>(lParam);
        auto const length = mText.Get().copy(buffer, wParam - 1);
        buffer[length] = 0;
        return static_cast<LRESULT>(length);
    }
    case WM_SETFONT:
        mLines.SetFont(reinterpret_cast<HFONT>(wParam));
        mView.RedrawAll();
        return 0;
    case WM_SIZE:
        mView.BreakLines();
        return 0;
    case WM_CUT:
        Cut();
        return 0;
    case WM_CLEAR:
        Delete(mText.GetCaret(), mText.GetCaret());
        return 0;
    case WM_COPY:
        Copy();
        return 0;
    case WM_PASTE:
        Paste();
        return 0;

    case WM_SETFOCUS:
        mIsBlank = false;
        SetTimer(mWindow.handle, kBlink, kBlinkTime, nullptr);
        mView.Redraw();
        Notify(EN_SETFOCUS);
        return 0;
    case WM_KILLFOCUS:
        KillTimer(mWindow.handle, kBlink);
        mText.EndStep();
        mView.Redraw();
        Notify(EN_KILLFOCUS);
        return 0;
    case WM_TIMER:
        if (wParam == kDragOn) {
            DragOn();
            return 0;
        }
        mIsBlank = !mIsBlank;
        mView.Redraw();
        return 0;
    case WM_KEYDOWN:
        HandleKey(wParam);
        return 0;
    case WM_IME_COMPOSITION:
        ShowDraft();
        return 0;
    case WM_CHAR:
        HandleCharacter(static_cast<wchar_t>(wParam));
        return 0;

    case WM_LBUTTONDOWN:
        HandlePress(point, 1);
        return 0;
    case WM_LBUTTONDBLCLK:
        HandlePress(point, 2);
        return 0;
    case WM_MOUSEMOVE:
        HandleMove(point);
        return 0;
    case WM_LBUTTONUP:
        ReleaseCapture();
        return 0;
    case WM_CONTEXTMENU:
        OpenMenu(point, /*byKey=*/lParam == -1);
        return 0;
    case WM_CAPTURECHANGED:
        if (!(GetButtons() & MK_LBUTTON)) // else whoever took it may give it back
            EndDrag();
        return 0;
    case WM_MOUSEWHEEL:
    case WM_MOUSEHWHEEL: {
        int const turn = GET_WHEEL_DELTA_WPARAM(wParam);
        bool const isSideways = message == WM_MOUSEHWHEEL || GetKeyState(VK_SHIFT) < 0;
        if (!mView.MayScroll(/*vertically=*/!isSideways)) // but what is around it may
            return DefWindowProcW(mWindow.handle, message, wParam, lParam);
        TurnWheel(message == WM_MOUSEHWHEEL ? turn : -turn, !isSideways);
        return 0;
    }

    case WM_ERASEBKGND:
        return TRUE;
    case WM_PAINT:
        Paint();
        return 0;
    default:
        return message >= EM_GETSEL && message <= EM_CHARFROMPOS
            ? HandleEditMessage(message, wParam, lParam)
            : DefWindowProcW(mWindow.handle, message, wParam, lParam);
    }
}

LRESULT Edit::HandleEditMessage(UINT message, WPARAM wParam, LPARAM lParam)
{
    auto const last = mText.Get().size();
    switch (message) {
    case EM_GETSEL:
        if (wParam)
            *reinterpret_cast<DWORD*>(wParam) = static_cast<DWORD>(mText.GetStart());
        if (lParam)
            *reinterpret_cast<DWORD*>(lParam) = static_cast<DWORD>(mText.GetEnd());
        return MAKELONG(mText.GetStart(), mText.GetEnd());
    case EM_SETSEL: // -1 as the start takes the selection away, as the end it means that of the
                    // text
        if (static_cast<int>(wParam) == -1)
            Select(mText.GetCaret(), mText.GetCaret());
        else
            Select(
                wParam, static_cast<int>(lParam) == -1 ? last : static_cast<std::size_t>(lParam));
        return 0;
    case EM_GETRECT:
        *reinterpret_cast<RECT*>(lParam) = mView.GetTextArea();
        return 0;
    case EM_SCROLLCARET:
        mView.ScrollTo(GetCaret());
        return TRUE;
    case EM_LINESCROLL: {
        mView.RefineShown(/*pagesBeyond=*/1);
        int const most = mLines.GetCount(), by = std::clamp(static_cast<int>(lParam), -most, most);
        mView.ScrollTo(mView.GetFirstLine() + by, mView.GetScrolledX());
        return mView.IsMultiLine();
    }
    case EM_GETLINECOUNT:
        mLines.Refine();
        return mLines.GetCount();
    case EM_REPLACESEL:
        Replace(reinterpret_cast<wchar_t const*>(lParam), wParam ? By::People : By::Program);
        return 0;
    case EM_LIMITTEXT:
        mLimit = wParam ? wParam : kMostText;
        return 0;
    case EM_GETLIMITTEXT:
        return static_cast<LRESULT>(mLimit);
    case EM_CANUNDO:
        return mText.CanUndo();
    case EM_UNDO:
        Undo();
        return TRUE;
    case EM_EMPTYUNDOBUFFER:
        mText.ForgetUndo();
        return 0;
    case EM_LINEFROMCHAR:
        mLines.Refine();
        return mLines.Find(static_cast<int>(wParam) == -1 ? mText.GetStart() : wParam);
    case EM_SETPASSWORDCHAR:
        mIsPassword = wParam;
        mText.HideWords(mIsPassword);
        mLines.SetMask(static_cast<wchar_t>(wParam));
        mView.RedrawAll();
        return 0;
    case EM_GETFIRSTVISIBLELINE:
        mLines.Refine();
        return mView.GetFirstLine();
    case EM_SETREADONLY:
        mWindow.style = wParam ? mWindow.style | ES_READONLY : mWindow.style & ~ES_READONLY;
        mView.RedrawAll();
        return TRUE;
    case EM_SETMARGINS:
        if (wParam & EC_LEFTMARGIN)
            mView.SetLeftMargin(LOWORD(lParam));
        if (wParam & EC_RIGHTMARGIN)
            mView.SetRightMargin(HIWORD(lParam));
        mView.BreakLines();
        return 0;
    case EM_POSFROMCHAR: {
        auto const point =
            mView.GetPosition({std::min<std::size_t>(wParam, mText.Get().size()), Gap::BeforeNext});
        return MAKELONG(point.x, point.y);
    }
    case EM_CHARFROMPOS: {
        auto const gap = mView.FindGap({GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)});
        return MAKELONG(gap.place, mLines.Find(gap));
    }
    default:
        return 0;
    }
}

LRESULT Edit::Notify(UINT code) const
{
    auto const identifier = reinterpret_cast<UINT_PTR>(mWindow.menu);
    return Send(*mWindow.parent, WM_COMMAND, MAKEWPARAM(identifier, code),
        reinterpret_cast<LPARAM>(mWindow.handle));
}

// No other program is to see a password.
std::optional<POINT> Edit::GetWritingPlace() const
{
    if (mWindow.style & ES_READONLY || mIsPassword)
        return std::nullopt;
    return GetClientOrigin(mWindow) + mWritingPlace + POINT{0, mLines.GetLineHeight()};
}

namespace {

std::shared_ptr<Edit> FindEdit(HWND handle)
{
    auto const window = FindWindow(handle);
    bool const isEdit = window && window->type && window->type->procedure == EditProcedure;
    return isEdit ? std::static_pointer_cast<Edit>(window->control) : nullptr;
}

// Counted: it shows again after as many calls as hid it.
BOOL CountCaret(HWND handle, int hidden)
{
    auto const edit = FindEdit(handle);
    if (edit)
        edit->HideCaret(hidden);
    return edit != nullptr;
}

} // namespace

std::optional<POINT> FindWritingPlace()
{
    if (!Desktop::Get().HasInputMethod())
        return std::nullopt;
    auto* const focus = GetFocus();
    auto* const holder = GetCapture(); // such as a menu, which takes the keys
    if (holder && holder != focus)
        return std::nullopt;
    if (auto const edit = FindEdit(focus))
        return edit->GetWritingPlace();
    IMECHARPOSITION place = {};
    place.dwSize = sizeof place;
    if (!SendMessageW(
            focus, WM_IME_REQUEST, IMR_QUERYCHARPOSITION, reinterpret_cast<LPARAM>(&place)))
        return std::nullopt;
    return place.pt + POINT{0, static_cast<LONG>(place.cLineHeight)};
}

std::size_t GetCaretPlace(HWND handle)
{
    auto const edit = FindEdit(handle);
    return edit ? edit->GetCaretPlace() : 0;
}

LRESULT EditProcedure(HWND handle, UINT message, WPARAM wParam, LPARAM lParam)
{
    auto const window = FindWindow(handle);
    if (!window)
        return 0; // a subclass ended it in its part of the message
    if (message == WM_NCCREATE)
        window->control = std::make_shared<Edit>(*window);
    auto const edit = std::static_pointer_cast<Edit>(window->control);
    return edit->Handle(message, wParam, lParam);
}

} // namespace platform

using namespace platform;

BOOL GetCaretPos(POINT* position)
{
    auto const edit = FindEdit(GetFocus());
    *position = edit ? edit->GetCaretPosition() : POINT{0, 0};
    return edit != nullptr;
}

BOOL HideCaret(HWND handle)
{
    return CountCaret(handle, 1);
}

BOOL ShowCaret(HWND handle)
{
    return CountCaret(handle, -1);
}
