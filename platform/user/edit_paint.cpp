#include "platform/user/edit.h"

#include <algorithm>

namespace platform {
namespace {

constexpr Colour kSelection = 0x2F7BD1;
constexpr Colour kSelectionBehind = 0xC9CFD6; // without the focus
constexpr Colour kSelectedText = 0xFFFFFF;

} // namespace

void Edit::Paint()
{
    PAINTSTRUCT paint;
    auto* const dc = BeginPaint(mWindow.handle, &paint);
    bool const isStatic = mWindow.style & (ES_READONLY | WS_DISABLED);
    auto const answer = Send(*mWindow.parent, isStatic ? WM_CTLCOLORSTATIC : WM_CTLCOLOREDIT,
        reinterpret_cast<WPARAM>(dc), reinterpret_cast<LPARAM>(mWindow.handle));
    auto const brush = Find<BrushObject>(reinterpret_cast<void*>(answer));
    auto const colour = ToRgb(Find<DeviceContext>(dc)->state.textColor);

    auto const cairo = OpenCairo(dc);
    Colour const ground = brush && brush->color ? ToRgb(*brush->color) : Colour(0xFFFFFF);
    FillRect(cairo.get(), GetClientArea(mWindow), ground);
    for (bool const isVertical : {true, false})
        mView.GetScrollBar(isVertical).Draw(cairo.get(), colour);

    auto const area = mView.GetTextArea();
    cairo_rectangle(cairo.get(), area.left, area.top, GetWidth(area), GetHeight(area));
    cairo_clip(cairo.get());
    int const lineHeight = mLines.GetLineHeight();
    mLines.Settle(mView.GetFirstLine(), mView.GetFirstLine() + mView.GetPageSize());
    int const last =
        std::min(mLines.GetCount(), mView.GetFirstLine() + GetHeight(area) / lineHeight + 1);
    int top = area.top;
    for (int line = mView.GetFirstLine(); line < last; ++line) {
        int const left = mView.GetLeft(line);
        for (auto const* run = mLines.FindRunOfLine(line); run; run = mLines.FindNext(run)) {
            int const x = left + run->x;
            if (x < area.right && x + run->width > area.left)
                PaintRun(cairo.get(), *run, {x, top}, colour);
        }
        top += lineHeight;
    }
    if (HasFocus()) {
        int const drafted = isStatic ? 0 : PaintDraft(cairo.get(), ground, colour);
        mCaretPlace = mView.GetPosition(GetCaret());
        auto const caret = mCaretPlace + POINT{drafted, 0};
        if (!mIsBlank && !mCaretHidden)
            FillRect(cairo.get(), MakeRect(caret, {1, lineHeight}), colour);
    }
    EndPaint(mWindow.handle, &paint);
}

void Edit::PaintRun(
    cairo_t* cairo, EditLines::Run const& run, POINT origin, Colour const& colour) const
{
    auto const label = mLines.MakeLabel(run);
    label->Draw(cairo, origin, colour);

    auto const start = std::max(mText.GetStart(), run.start);
    auto const end = std::min(mText.GetEnd(), run.end);
    if (start >= end || (!HasFocus() && !mWindow.Is(ES_NOHIDESEL)))
        return;
    cairo_save(cairo);
    for (auto const& [left, right] : label->GetReach(start - run.start, end - run.start))
        cairo_rectangle(cairo, origin.x + left, origin.y, right - left, mLines.GetLineHeight());
    cairo_clip(cairo);
    SetColour(cairo, HasFocus() ? kSelection : kSelectionBehind);
    cairo_paint(cairo);
    label->Draw(cairo, origin, HasFocus() ? kSelectedText : colour);
    cairo_restore(cairo);
}

// What an input method has under construction stands at the caret, over the text behind it. The
// answer is how far the caret is from its place then.
int Edit::PaintDraft(cairo_t* cairo, Colour const& ground, Colour const& colour) const
{
    if (GetDraft().empty())
        return 0;
    auto const label = mLines.MakeLabel(GetDraft());
    auto const caret = mView.GetPosition(GetCaret());
    auto const area = mView.GetTextArea();
    int const width = label->GetSize().cx;
    int const left = std::max(std::min(caret.x, area.right - width - 1), area.left);
    auto const place = MakeRect({left, caret.y}, {width, mLines.GetLineHeight()});
    FillRect(cairo, place, ground);
    label->Draw(cairo, {left, caret.y}, colour);
    FillRect(cairo, {place.left, place.bottom - 1, place.right, place.bottom}, colour);
    return place.right - caret.x;
}

void Edit::RedrawCaret() const
{
    if (!GetDraft().empty())
        return mView.Redraw(); // it stands behind that
    auto const place = MakeRect(mView.GetPosition(GetCaret()), {1, mLines.GetLineHeight()});
    InvalidateRect(mWindow.handle, &place, FALSE);
}

void Edit::HideCaret(int times)
{
    mCaretHidden += times;
    RedrawCaret();
}

} // namespace platform
