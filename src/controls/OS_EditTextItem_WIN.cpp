#include "zylui/controls/OS_EditTextItem_WIN.h"

#include "ui/Cursor.h"
#include "ui/GetNativeWindow.h"
#include "ui/InputHooks.h"
#include "ui/PressedRow.h"
#include "ui/Routing.h"
#include "ui/TypingKeeper.h"
#include "zylcore/errors/Error.h"
#include "zylcore/threads/Threads.h"
#include "zylui/controls/OS_EditText_WIN.h"
#include "zylui/controls/UI_ControlView.h"
#include "zylui/entry/UI_TextEdit.h"
#include "zylui/ui/MouseEvent.h"
#include "zylui/ui/NodeAccessibility.h"
#include "zylui/ui/UI_NodeManager.h"
#include "zylui/ui/WeakNode.h"

#include <algorithm>

namespace zylui::controls {

using ui::OS_Event;
using ui::OS_Window;
using ui::UI_Node;

namespace {

constexpr std::size_t kMostCharacters = 0x7FFFFFFE;

DWORD GetStyle(Flags<ULong32> flags, EditTextAlignment alignment)
{
    bool const multiline = flags.IsSet(kEditTextFlag_Multiline);
    bool const horizontalBar = flags.IsSet(kEditTextFlag_HorizontalScrollBar);
    bool const verticalBar = flags.IsSet(kEditTextFlag_VerticalScrollBar);

    DWORD style = WS_CHILD | WS_VISIBLE | (multiline ? ES_MULTILINE : ES_WANTRETURN);
    if (multiline && horizontalBar)
        style |= WS_HSCROLL;
    if (multiline && verticalBar)
        style |= WS_VSCROLL;
    if (multiline || verticalBar)
        style |= ES_AUTOVSCROLL;
    if (!multiline || horizontalBar)
        style |= ES_AUTOHSCROLL;
    if (flags.IsSet(kEditTextFlag_KeepSelection))
        style |= ES_NOHIDESEL;
    if (alignment == kEditTextAlignment_Center)
        style |= ES_CENTER;
    else if (alignment == kEditTextAlignment_Right)
        style |= ES_RIGHT;
    return style;
}

// A name that does not fit stays away as a whole.
template <std::size_t Size> void SetName(WCHAR (&field)[Size], UTF16String const& name)
{
    if (name.size() < Size)
        name.copy(field, name.size());
}

} // namespace

OS_EditTextItem_WIN::OS_EditTextItem_WIN(
    OS_Window* container, Flags<ULong32> editFlags, EditTextAlignment alignment)
{
    UI_SetNodeID("OS_EditTextItem");
    HWND window = nullptr;
    if (container) {
        PointT<Long32> const size = container->UI_GetLocalRect(false).GetSize();
        window = CreateWindowExW(0, L"EDIT", nullptr, GetStyle(editFlags, alignment), 0, 0, size.x,
            size.y, container->GetPlatformWindow(), reinterpret_cast<HMENU>(1), nullptr, nullptr);
    }
    if (!window)
        zylcore::config::ThrowError(zylcore::config::ErrorLevel::kError,
            "$$$/zylui/ui/Error/UnableToCreateTextEdit=Unable to create edit text.", 103, 4, true);
    AttachWindow(window);

    SetFont(OS_EditText::GetDefaultFontName(),
        GetThemeFontSize(UI_ControlView::DefaultTextSizeId()), nullptr);
    if (editFlags.IsSet(kEditTextFlag_Password))
        SetPasswordMode(true, L'\u2022');
    if (editFlags.IsSet(kEditTextFlag_ReadOnly))
        SetReadOnlyMode(true);
}

OS_EditTextItem_WIN::~OS_EditTextItem_WIN()
{
    // The control frees what it holds when it hears of its end.
    if (HWND const window = GetPlatformWindow())
        SetWindowLongPtrW(window, GWLP_WNDPROC, reinterpret_cast<LONG_PTR>(mNativeProcedure));
}

void OS_EditTextItem_WIN::AttachWindow(HWND window)
{
    mNativeProcedure = reinterpret_cast<WNDPROC>(GetWindowLongPtrW(window, GWLP_WNDPROC));
    UI_AttachWindow(window);
}

OS_EditText_WIN* OS_EditTextItem_WIN::GetEditParent()
{
    return zylcore::utility::CheckedDynamicCast<OS_EditText_WIN>(UI_GetParentNode());
}

LRESULT OS_EditTextItem_WIN::Send_(UINT message, WPARAM wParam, LPARAM lParam) const
{
    return SendMessageW(GetPlatformWindow(), message, wParam, lParam);
}

// Text

UTF16String OS_EditTextItem_WIN::GetText() const
{
    auto const length = static_cast<std::size_t>(Send_(WM_GETTEXTLENGTH));
    UTF16String text(length, L'\0');
    if (length > 0)
        Send_(WM_GETTEXT, length + 1, reinterpret_cast<LPARAM>(text.data()));
    return text;
}

void OS_EditTextItem_WIN::SetText(UTF16String const& text)
{
    Send_(WM_SETTEXT, 0, reinterpret_cast<LPARAM>(text.c_str()));
}

void OS_EditTextItem_WIN::AppendText(UTF16String const& text)
{
    auto const end = static_cast<std::size_t>(Send_(WM_GETTEXTLENGTH));
    std::size_t const needed = end + text.size();
    auto limit = static_cast<std::size_t>(Send_(EM_GETLIMITTEXT));
    if (limit < needed && limit < kMostCharacters) {
        while (limit > 0 && limit < needed)
            limit *= 2;
        Send_(EM_LIMITTEXT, std::min(limit, kMostCharacters));
    }
    auto const selection = GetAnchorAndCaret_();
    bool const isAtEnd = selection == std::pair(end, end); // and goes on behind it
    if (!isAtEnd)
        Select_({end, end});
    CorrectSelection_(text.c_str());
    if (!isAtEnd)
        Select_(selection);
}

void OS_EditTextItem_WIN::SetPasswordMode(bool on, wchar_t character)
{
    Send_(EM_SETPASSWORDCHAR, on ? static_cast<WPARAM>(character) : 0);
}

// Look

void OS_EditTextItem_WIN::SetFont(wchar_t const* name, float size, UTF16String const* style)
{
    if (!GetPlatformWindow())
        return;
    SetOSFont(name, zylcore::geom::RoundToInt(size), style);
    UpdateMargins();
}

void OS_EditTextItem_WIN::SetOSFont(wchar_t const* name, int pixelSize, UTF16String const* style)
{
    bool const boldItalic = style && *style == L"Bold Italic";
    ENUMLOGFONTEXDVW description = {};
    LOGFONTW& font = description.elfEnumLogfontEx.elfLogFont;
    font.lfHeight = -pixelSize; // of the characters, without the room above them
    font.lfWeight = boldItalic || (style && *style == L"Bold") ? 700 : 400;
    font.lfItalic = boldItalic || (style && *style == L"Italic");
    font.lfCharSet = DEFAULT_CHARSET;
    font.lfQuality = PROOF_QUALITY;
    SetName(font.lfFaceName, name);
    SetName(description.elfEnumLogfontEx.elfFullName, name);

    HFONT const created = CreateFontIndirectExW(&description);
    Send_(WM_SETFONT, reinterpret_cast<WPARAM>(created), FALSE);
    mFont.Reset(created);
}

void OS_EditTextItem_WIN::SetMargins(long left, long, long right, long)
{
    mLeftMargin = static_cast<int>(left);
    mRightMargin = static_cast<int>(right);
    UpdateMargins();
}

void OS_EditTextItem_WIN::UpdateMargins()
{
    Send_(EM_SETMARGINS, EC_LEFTMARGIN | EC_RIGHTMARGIN, MAKELPARAM(mLeftMargin, mRightMargin));
}

// Editing

bool OS_EditTextItem_WIN::CanPaste() const
{
    return IsClipboardFormatAvailable(CF_TEXT) || IsClipboardFormatAvailable(CF_UNICODETEXT);
}

void OS_EditTextItem_WIN::ReplaceSelection(wchar_t const* text)
{
    Send_(EM_REPLACESEL, TRUE, reinterpret_cast<LPARAM>(text ? text : L""));
}

void OS_EditTextItem_WIN::CorrectSelection_(wchar_t const* text)
{
    Send_(EM_REPLACESEL, FALSE, reinterpret_cast<LPARAM>(text ? text : L""));
}

void OS_EditTextItem_WIN::DeleteBeside_(bool forward)
{
    CallWindowProcW(mNativeProcedure, GetPlatformWindow(), forward ? WM_KEYDOWN : WM_CHAR,
        forward ? VK_DELETE : VK_BACK, 0);
}

void OS_EditTextItem_WIN::SetSelection(std::pair<std::size_t, std::size_t> selection)
{
    // Who puts back what GetSelection() told does not know at which end the caret was.
    if (selection != GetSelection())
        Select_(selection);
}

// Not by a message, as if people chose it in the control's menu
void OS_EditTextItem_WIN::Select_(std::pair<std::size_t, std::size_t> anchorAndCaret) const
{
    CallWindowProcW(mNativeProcedure, GetPlatformWindow(), EM_SETSEL, anchorAndCaret.first,
        static_cast<LPARAM>(anchorAndCaret.second));
}

std::pair<std::size_t, std::size_t> OS_EditTextItem_WIN::GetSelection() const
{
    DWORD start = 0;
    DWORD end = 0;
    Send_(EM_GETSEL, reinterpret_cast<WPARAM>(&start), reinterpret_cast<LPARAM>(&end));
    return {start, end};
}

std::pair<std::size_t, std::size_t> OS_EditTextItem_WIN::GetAnchorAndCaret_() const
{
    auto const [start, end] = GetSelection();
    if (start == end)
        return {start, end};
    constexpr auto kNone = static_cast<std::size_t>(-1);
    Select_({kNone, kNone}); // which leaves the caret where it is
    bool const isBackwards = GetSelection().first == start;
    auto const selection = isBackwards ? std::pair(end, start) : std::pair(start, end);
    Select_(selection);
    return selection;
}

bool OS_EditTextItem_WIN::HasSelection_() const
{
    auto const [start, end] = GetSelection();
    return start != end;
}

UI_TextEdit* OS_EditTextItem_WIN::GetParentEditNode()
{
    UI_Node* const parent = UI_GetParentNode();
    return parent ? ui::FindParentNodeOfType<UI_TextEdit>(parent, /*allowNull=*/true) : nullptr;
}

// Lines

long OS_EditTextItem_WIN::GetLineFromChar(std::size_t position) const
{
    return static_cast<long>(Send_(EM_LINEFROMCHAR, position));
}

long OS_EditTextItem_WIN::GetFirstVisibleLine() const
{
    return static_cast<long>(Send_(EM_GETFIRSTVISIBLELINE));
}

long OS_EditTextItem_WIN::GetLastVisibleLine() const
{
    RECT area = {};
    Send_(EM_GETRECT, 0, reinterpret_cast<LPARAM>(&area));
    WORD const line = GetLineAt_(MAKELPARAM(area.left, area.bottom - 1));
    long const first = GetFirstVisibleLine();
    return first + static_cast<WORD>(line - first); // the answer has no more than 16 bits
}

// Events

// A press may end the typing in another row of a list, and the owner makes all rows anew.
void OS_EditTextItem_WIN::UI_HandleOSEvent(OS_Event* event)
{
    bool const endsTyping =
        event->GetMsg() == WM_LBUTTONDOWN && ui::TypingKeeper::Get().HasTypedBeside(*this);
    HandleEvent_(event);
    if (endsTyping) // once, since nobody has typed then
        ui::PressedRow::Get().PressAgain(*this, *event);
}

void OS_EditTextItem_WIN::HandleEvent_(OS_Event* event)
{
    if (event->GetMsg() == WM_GETOBJECT && AnswerAsTextEdit_(event))
        return;
    if (!UI_DispatchEvent(event))
        return;
    // Who heard of a press may have closed the window, into which the control would take the keys.
    bool const isOfMouse = event->GetMsg() >= WM_MOUSEMOVE && event->GetMsg() <= WM_MBUTTONDBLCLK;
    if (isOfMouse && !IsWindowVisible(event->GetHWnd()))
        return;
    bool const isWheel = event->GetMsg() == WM_MOUSEWHEEL || event->GetMsg() == WM_MOUSEHWHEEL;
    if (isWheel) // the control had it, or would hand it on to windows that had it
        UI_DefaultHandleOSEvent(event);
    else if (event->GetMsg() == WM_MBUTTONDOWN
        || event->GetMsg() == WM_MBUTTONDBLCLK) // the control would leave the keys to nobody
        UI_GainKeyboardFocus(ui::kFocusMouse);
    else if (event->GetMsg() != WM_CHAR || UI_HasKeyboardFocus(false))
        event->SetResult(CallNativeProcedure_(*event));
    if (event->GetMsg() == EM_UNDO)
        ui::TypingKeeper::HandleUndo(*this);
}

// Assistive programs ask the window with the focus, and are to see the text field around it.
bool OS_EditTextItem_WIN::AnswerAsTextEdit_(OS_Event* event)
{
    UI_Node* field = UI_GetParentNode();
    while (field && !field->Acc_IsAccessible())
        field = field->UI_GetParentNode();
    LRESULT result = 0;
    if (!field
        || !accessibility::HandleGetObjectMessage(
            field, event->GetWParam(), event->GetLParam(), &result))
        return false;
    event->SetResult(result);
    return true;
}

// The control runs a menu of its own, and what people choose there comes as a message.
LRESULT OS_EditTextItem_WIN::CallNativeProcedure_(OS_Event const& event) const
{
    static UINT chosen = 0;

    UINT const message = event.GetMsg();
    for (UINT const command : {EM_UNDO, WM_CUT, WM_COPY, WM_PASTE, WM_CLEAR, EM_SETSEL}) {
        if (message == command)
            chosen = command;
    }
    if (message == WM_CONTEXTMENU)
        chosen = 0;
    LRESULT const result = CallWindowProcW(
        mNativeProcedure, event.GetHWnd(), message, event.GetWParam(), event.GetLParam());
    if (message == WM_CONTEXTMENU && ui::inputHooks.watcher)
        ui::inputHooks.watcher->RecordEditMenu(chosen);
    return result;
}

// True for what the parents do not get to see.
bool OS_EditTextItem_WIN::UI_DoMouseEvent(UI_Node*, ui::MouseEvent const& event)
{
    if (!ui::IsInATree(*this))
        return true; // the press ended another edit, whose owner removed this one
    OS_EditText const& edit = *GetEditParent();
    auto const forward = [&] {
        // What the edit hands on to its parent window comes back here as a message to that one.
        if (event.GetOSEvent().GetHWnd() != GetPlatformWindow())
            return false;
        CallNativeProcedure_(event.GetOSEvent());
        return true;
    };
    if (edit.GetStopDispatchOnMouseEvent())
        return forward();
    if (event.IsAction(ui::PointerEvent::kActionWheel)
        && edit.GetEditTextFlags().IsSet(kEditTextFlag_Multiline)
        && !event.IsButton(ui::kMiddleButton)) // held, with which those around the text zoom
        return forward();
    if (!event.IsAction(ui::PointerEvent::kActionDown))
        return false;
    if (!event.IsButton(ui::kLeftButton))
        return false;

    Flags<unsigned char> const modifiers = event.GetModKey().Clear(ui::kModKeyCapsLock);
    bool const scrubs = edit.GetUsesModifiedScrubbing();
    if (modifiers.IsEmpty() || (scrubs && modifiers.IsSet(ui::kModKeyControl)))
        return false;
    if (!scrubs && event.GetClickCount() < 3)
        return forward();
    SelectAll();
    return true;
}

bool OS_EditTextItem_WIN::UI_DoCursor(UI_Node*, PointT<float> const&, Flags<unsigned char>)
{
    if (GetEditParent()->GetUsesModifiedScrubbing())
        return false; // the parent's, like the press with Control
    return ui::DisplayCursor(ui::kTextCursor);
}

void OS_EditTextItem_WIN::CommitChangeTransaction(CommitChangeReason reason)
{
    if (UI_GetParentNode())
        GetEditParent()->CommitChangeTransaction(reason);
}

// With the system's focus the control would go on showing its caret, and a click on it would change
// nothing. An inactive window is about to lose it, and would become active again.
void OS_EditTextItem_WIN::UI_ClearKeyboardFocusWithOS()
{
    HWND const window = GetPlatformWindow();
    if (GetFocus() == window && GetActiveWindow() == ui::GetOutermostWindow(window))
        UI_SetKeyboardFocusLeafNode(UI_GetRootNode());
}

void OS_EditTextItem_WIN::UI_FocusChanged(ui::FocusChangeReason reason)
{
    if (UI_GetParentNode())
        GetEditParent()->SendTextEditAction(
            UI_HasKeyboardFocus(false) ? kTextEditAction_Begin : kTextEditAction_FocusLost);
    OS_Window::UI_FocusChanged(reason);
    if (GetCapture() != GetPlatformWindow() || UI_HasKeyboardFocus(false))
        return;
    // People select text with the mouse, and have left by a key unless somebody sends them back.
    zylcore::threads::AsyncCallFromMainThread([item = ui::WeakNode<OS_EditTextItem_WIN>(this)] {
        bool const isInWindow = item && item->UI_GetRootNode()->UI_HasKeyboardFocus(false);
        if (isInWindow && !item->UI_HasKeyboardFocus(false))
            item->UI_ReleaseCapture();
    });
}

} // namespace zylui::controls
