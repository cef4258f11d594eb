#include "zylui/controls/OS_EditText_WIN.h"

#include "ui/AnsweringPeople.h"
#include "zylcore/objects/ScIncDec.h"
#include "zylui/controls/OS_EditTextItem_WIN.h"
#include "zylui/ui/MouseEvent.h"
#include "zylui/utility/WinConversions.h"

#include <algorithm>

namespace zylui::controls {

using utility::ZYLtoWIN;
using zylcore::geom::PixelRounding;
using zylcore::utility::CheckedDynamicCast;
using zylcore::utility::ScIncDec;

boost::intrusive_ptr<OS_EditTextT<ui::OS_Window>> CreateOSEditText(
    Flags<ULong32> editFlags, EditTextAlignment alignment)
{
    return new OS_EditText_WIN(editFlags, alignment);
}

OS_EditText_WIN::OS_EditText_WIN(Flags<ULong32> editFlags, EditTextAlignment alignment)
    : OS_EditTextT(editFlags)
{
    ULong32 const clipping = editFlags.IsSet(kEditTextFlag_Multiline) ? 0 : WS_CLIPCHILDREN;
    UI_CreateWindow(
        L"OS_EditTextContainer", nullptr, {0, 0, 0, 0}, WS_POPUP | clipping, WS_EX_NOACTIVATE);
    ChildPushBack(new OS_EditTextItem_WIN(this, editFlags, alignment));
}

OS_EditText_WIN::~OS_EditText_WIN()
{
    if (ChildSize() > 0)
        GetItem()->UI_Show(false);
}

OS_EditTextItem_WIN* OS_EditText_WIN::GetItem()
{
    return CheckedDynamicCast<OS_EditTextItem_WIN>(ChildGet(0).get());
}

OS_EditTextItem_WIN const* OS_EditText_WIN::GetItem() const
{
    return CheckedDynamicCast<OS_EditTextItem_WIN const>(ChildGet(0).get());
}

// Place

void OS_EditText_WIN::UI_SetLocalRect(RectT<Long32> const& frame)
{
    mLocalRect = RectT<float>(frame);
    OS_Window::UI_SetLocalRect(frame);
}

void OS_EditText_WIN::UI_SetLocalRectF(RectT<float> const& frame)
{
    mLocalRect = frame;
    OS_Window::UI_SetLocalRect(RectToWholePixels(frame, PixelRounding::kNearest));
}

void OS_EditText_WIN::UI_SizeChanged(RectT<float> const& bounds)
{
    if (ChildSize() > 0)
        GetItem()->UI_SetLocalRect(
            {{0, 0}, RectToWholePixels(bounds, PixelRounding::kNearest).GetSize()});
    UI_Node::UI_SizeChanged(bounds);
}

void OS_EditText_WIN::UI_SynchronizeParent()
{
    ScIncDec<int> const silent(&mReportGuard);
    UI_SynchronizeParentForPopupBornWindow();
    OS_Window::UI_SynchronizeParent();
    if (UI_GetParentOSNode())
        UI_SetLocalRect(RectToWholePixels(mLocalRect, PixelRounding::kNearest));
}

// Focus and messages

bool OS_EditText_WIN::UI_GainKeyboardFocus(ui::FocusChangeReason reason)
{
    if (reason == ui::kFocusFromChild) // what the item gives up is for those around the text
        return UI_GetParentNode() && UI_GetParentNode()->UI_GainKeyboardFocus(reason);
    if (reason == ui::kFocusLost || UI_IsDisabled() || !UI_WantsKeyboardFocus() || ChildSize() == 0)
        return false;
    boost::intrusive_ptr<OS_EditTextItem_WIN> const item(GetItem());
    // A button within the field leaves the keys to the text, in which people type on.
    bool const isPressedBeside = reason == ui::kFocusMouse && item->UI_HasKeyboardFocus(false);
    item->UI_GainKeyboardFocus(reason);
    // Those who hear of it may have filled the field. In notes people read or write on where they
    // were.
    if (!isPressedBeside && GetEditTextFlags().IsClear(kEditTextFlag_Multiline))
        item->SelectAll();
    return true;
}

void OS_EditText_WIN::UI_HandleOSEvent(ui::OS_Event* event)
{
    switch (event->GetMsg()) {
    case WM_CTLCOLOREDIT:
    case WM_CTLCOLORSTATIC: {
        drawbot::ColorRGBA text(0, 1), background(1, 1);
        GetColors(text, background);
        auto const dc = reinterpret_cast<HDC>(event->GetWParam());
        SetTextColor(dc, ZYLtoWIN(text));
        SetBkColor(dc, ZYLtoWIN(background));
        mBackgroundBrush.Reset(CreateSolidBrush(ZYLtoWIN(background)));
        event->SetResult(reinterpret_cast<LRESULT>(mBackgroundBrush.Get()));
        return;
    }
    case WM_COMMAND:
        if (HIWORD(event->GetWParam()) == EN_CHANGE && UI_GetParentNode())
            SendTextEditAction(kTextEditAction_Changed);
        break;
    default:
        break;
    }
    OS_Window::UI_HandleOSEvent(event);
}

bool OS_EditText_WIN::DoMouseEventBeside_(ui::MouseEvent const& event)
{
    boost::intrusive_ptr<OS_EditTextItem_WIN> const item(GetItem());
    HWND const window = item->GetPlatformWindow();
    ui::OS_Event const& message = event.GetOSEvent();
    POINT place = {GET_X_LPARAM(message.GetLParam()), GET_Y_LPARAM(message.GetLParam())};
    MapWindowPoints(message.GetHWnd(), window, &place, 1);
    RECT text = {};
    GetClientRect(window, &text);
    place.x = std::max(text.left, std::min(place.x, text.right - 1));
    place.y = std::max(text.top, std::min(place.y, text.bottom - 1));

    ui::OS_Event const inText(
        window, message.GetMsg(), message.GetWParam(), MAKELPARAM(place.x, place.y));
    ui::MouseEvent const moved(event.GetAction(), event.GetButton(), event.GetClickCount(),
        PointT<float>(utility::WINtoZYL(place)), event.GetModKey(), inText, {0, 0},
        event.GetSubType());
    if (!item->UI_DoMouseEvent(item.get(), moved))
        item->CallNativeProcedure_(inText);
    return true;
}

// Text

void OS_EditText_WIN::SetText(UTF16String const& text)
{
    if (IsTakingBack_())
        return ReplaceText_(text);
    ScIncDec<int> const silent(&mReportGuard);
    if (ui::IsAnsweringPeople()) // who may have gone on to a record with nearly the same text
        GetItem()->ForgetUndo_();
    GetItem()->SetText(text);
    mAppendedAt = 0;
}

void OS_EditText_WIN::CorrectText_(UTF16String const& text, SetBy by)
{
    ScIncDec<int> const silent(&mReportGuard);
    if (by == SetBy::kPeople) // such as a step, which is no part of what they typed before
        GetItem()->ForgetUndo_();
    auto const [anchor, caret] = GetItem()->GetAnchorAndCaret_();
    OS_EditText::CorrectText_(text, by);
    if (auto const [start, end] = GetSelection(); caret < anchor)
        SetSelection({end, start});
}

void OS_EditText_WIN::ReplaceSelection(wchar_t const* text)
{
    if (mReportGuard == 0)
        GetItem()->ReplaceSelection(text);
    else // the owner corrects the text
        GetItem()->CorrectSelection_(text);
}

// Without a selection, the control knows what a character is.
void OS_EditText_WIN::DeleteBeside_(bool forward)
{
    if (CanCut() && GetEditTextFlags().IsClear(kEditTextFlag_ReadOnly))
        Delete();
    else
        GetItem()->DeleteBeside_(forward);
}

void OS_EditText_WIN::ReplaceText_(UTF16String const& text)
{
    ScIncDec<int> const silent(&mReportGuard);
    GetItem()->ForgetUndo_(); // or it might be one step with what they typed
    bool const isNote = GetEditTextFlags().IsSet(kEditTextFlag_Multiline); // in which people stay
    auto const difference = isNote ? FindDifference_(text) : Difference_{0, GetText().size(), text};
    GetItem()->SetSelection({difference.start, difference.end});
    GetItem()->ReplaceSelection(difference.text.c_str());
    if (GetText() != text)
        GetItem()->SetText(text); // people could not have typed it
}

void OS_EditText_WIN::AppendText(UTF16String const& text)
{
    ScIncDec<int> const silent(&mReportGuard);
    mAppendedAt = static_cast<std::size_t>(GetItem()->Send_(WM_GETTEXTLENGTH));
    GetItem()->AppendText(text);
}

void OS_EditText_WIN::SetColors(
    drawbot::ColorRGBA const& text, drawbot::ColorRGBA const& background)
{
    OS_EditText::SetColors(text, background);
    OS_EditTextItem_WIN* const item = GetItem();
    if (HWND const window = item->GetPlatformWindow()) {
        SendMessageW(window, WM_SETREDRAW, FALSE, 0);
        SendMessageW(window, WM_SETREDRAW, TRUE, 0);
        item->UI_InvalidateAll();
    }
}

// Where nobody has been, such as in a log, to what came last. By what is in view, since the control
// breaks all lines of a long text to tell the number of one
void OS_EditText_WIN::ScrollToSelection()
{
    OS_EditTextItem_WIN* const item = GetItem();
    auto const selection = item->GetAnchorAndCaret_();
    bool const isUnused = selection == std::pair<std::size_t, std::size_t>()
        && !UI_HasKeyboardFocus(/*leafOnly=*/false);
    auto const start = isUnused ? mAppendedAt : std::min(selection.first, selection.second);
    item->SetSelection({start, start});
    item->Send_(EM_SCROLLCARET);
    item->SetSelection(selection);

    RECT area = {};
    item->Send_(EM_GETRECT, 0, reinterpret_cast<LPARAM>(&area));
    WORD const first = item->GetLineAt_(MAKELPARAM(area.left, area.top));
    WORD const row = item->GetLineAt_(item->Send_(EM_POSFROMCHAR, start)) - first;
    WORD const rows = item->GetLineAt_(MAKELPARAM(area.left, area.bottom - 1)) - first + 1;
    item->ScrollToLine(row - rows / 2); // to the middle
}

} // namespace zylui::controls
