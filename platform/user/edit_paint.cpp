#include "platform/user/edit.h"

#include <algorithm>

namespace platform {
namespace {

constexpr Colour kSelection = 0x2F7BD1;
constexpr Colour kSelectionBehind = 0xC9CFD6; // without the focus
constexpr Colour kSelectedText = 0xFFFFFF;

} // namespace

// What an input method has under construction belongs to the text while that is laid out and
// painted.
class Edit::ScDraft {
public:
    explicit ScDraft(Edit& edit)
        : mEdit(edit)
        , mLength(edit.HasFocus() && !edit.IsStatic() ? GetDraft().size() : 0)
        , mCaretSide(edit.mCaretSide)
    {
        if (!mLength)
            return;
        edit.mLines.Update(edit.mText.PutDraft(GetDraft()));
        edit.mCaretSide = edit.mLines.GetTypedGap(edit.mText.GetCaret()).side;
    }
    ~ScDraft()
    {
        if (!mLength)
            return;
        mEdit.mLines.Update(mEdit.mText.RemoveDraft());
        mEdit.mCaretSide = mCaretSide;
    }
    ScDraft(ScDraft const&) = delete;

    Piece GetPlace() const
    {
        auto const end = mEdit.mText.GetCaret();
        return {end - mLength, end};
    }

private:
    Edit& mEdit;
    std::size_t mLength;
    std::optional<Gap::Side> mCaretSide;
};

void Edit::Paint()
{
    PAINTSTRUCT paint;
    auto* const dc = BeginPaint(mWindow.handle, &paint);
    auto const answer = Send(*mWindow.parent, IsStatic() ? WM_CTLCOLORSTATIC : WM_CTLCOLOREDIT,
        reinterpret_cast<WPARAM>(dc), reinterpret_cast<LPARAM>(mWindow.handle));
    auto const brush = Find<BrushObject>(reinterpret_cast<void*>(answer));
    auto const colour = ToRgb(Find<DeviceContext>(dc)->state.textColor);

    auto const cairo = OpenCairo(dc);
    ScDraft const draft(*this);
    mView.RefineShown();
    FillRect(cairo.get(), GetClientArea(mWindow),
        brush && brush->color ? ToRgb(*brush->color) : Colour(0xFFFFFF));
    for (bool const isVertical : {true, false})
        mView.GetScrollBar(isVertical).Draw(cairo.get(), colour);

    auto const area = mView.GetTextArea();
    cairo_rectangle(cairo.get(), area.left, area.top, GetWidth(area), GetHeight(area));
    cairo_clip(cairo.get());
    int const lineHeight = mLines.GetLineHeight();
    int const last =
        std::min(mLines.GetCount(), mView.GetFirstLine() + GetHeight(area) / lineHeight + 1);
    int top = area.top;
    for (int line = mView.GetFirstLine(); line < last; ++line) {
        int const left = mView.GetLeft(line);
        for (auto const& run : mLines.FindPart(line, area.left - left, area.right - left))
            PaintRun(cairo.get(), run, {left, top}, colour, draft.GetPlace());
        top += lineHeight;
    }
    if (HasFocus()) {
        auto const caret = mView.GetPosition(GetCaret());
        if (!mIsBlank && !mCaretHidden)
            FillRect(cairo.get(), MakeRect(caret, {1, lineHeight}), colour);
        auto const [start, end] = draft.GetPlace();
        mWritingPlace = start < end ? mView.GetPosition(mLines.GetGap(start)) : caret;
    }
    EndPaint(mWindow.handle, &paint);
}

void Edit::PaintRun(cairo_t* cairo, EditLines::Run const& run, POINT origin, Colour const& colour,
    Piece const& draft) const
{
    auto const shown = mLines.GetLabel(run);
    auto const& label = shown.label;
    origin.x += shown.x;
    label.Draw(cairo, origin, colour);
    using Reach = std::vector<std::pair<int, int>>;
    auto const find = [&](std::size_t from, std::size_t to) {
        auto const start = std::max(from, run.start), end = std::min(to, run.end);
        return start < end ? label.GetReach(start - run.start, end - run.start) : Reach();
    };
    int const bottom = origin.y + mLines.GetLineHeight();
    for (auto const& [left, right] : find(draft.start, draft.end))
        FillRect(cairo, {origin.x + left, bottom - 1, origin.x + right, bottom}, colour);

    auto const selected = find(mText.GetStart(), mText.GetEnd());
    if (selected.empty() || (!HasFocus() && !mWindow.Is(ES_NOHIDESEL)))
        return;
    cairo_save(cairo);
    for (auto const& [left, right] : selected)
        cairo_rectangle(cairo, origin.x + left, origin.y, right - left, mLines.GetLineHeight());
    cairo_clip(cairo);
    SetColour(cairo, HasFocus() ? kSelection : kSelectionBehind);
    cairo_paint(cairo);
    label.Draw(cairo, origin, HasFocus() ? kSelectedText : colour);
    cairo_restore(cairo);
}

// The view follows it as if it were typed already.
void Edit::ShowDraft()
{
    ScDraft const draft(*this);
    ShowWriting();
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
