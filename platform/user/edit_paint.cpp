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
    {
        ScDraft const draft(*this);
        mView.RefineShown();
        mView.KeepCaret(GetTheirCaret());
        MarkChanges(draft.GetPlace());
    }
    PAINTSTRUCT paint;
    auto* const handle = BeginPaint(mWindow.handle, &paint);
    auto const answer = Send(*mWindow.parent, IsStatic() ? WM_CTLCOLORSTATIC : WM_CTLCOLOREDIT,
        reinterpret_cast<WPARAM>(handle), reinterpret_cast<LPARAM>(mWindow.handle));
    auto const brush = Find<BrushObject>(reinterpret_cast<void*>(answer));
    auto const dc = Find<DeviceContext>(handle);
    Colours const colours = {
        brush && brush->color ? ToRgb(*brush->color) : 0xFFFFFF, ToRgb(dc->state.textColor)};
    auto const client = GetClientArea(mWindow);
    if (std::exchange(mPainted.colours, colours) != colours && !AreSame(paint.rcPaint, client))
        mView.RedrawAll();

    auto const cairo = OpenCairo(handle);
    ScDraft const draft(*this);
    mView.RefineShown();
    FillRect(cairo.get(), client, colours.first);
    for (bool const isVertical : {true, false})
        mView.GetScrollBar(isVertical).Draw(cairo.get(), colours.second);
    auto visible = dc->GetClip();
    visible.Move(POINT{} - dc->GetOrigin());
    PaintLines(cairo.get(), visible, colours.second, draft.GetPlace());
    FillRect(cairo.get(), mPainted.caret, colours.second);
    EndPaint(mWindow.handle, &paint);
}

// Letters that reach over the lines beside theirs meet them in the same order each time.
void Edit::PaintLines(
    cairo_t* cairo, Region const& visible, Colour const& colour, Piece const& draft) const
{
    int line = mView.GetFirstLine();
    for (std::size_t i = 0; i < mPainted.rows.size() && line < mLines.GetCount(); ++i, ++line) {
        auto const place = GetPlace(i, mPainted.rows[i].hasHighLetters);
        if (!visible.Overlaps(place))
            continue;
        cairo_save(cairo);
        cairo_rectangle(cairo, place.left, place.top, GetWidth(place), GetHeight(place));
        cairo_clip(cairo);
        POINT const start = {mView.GetLeft(line), GetPlace(i).top};
        for (auto const& run : mLines.FindPart(line, place.left - start.x, place.right - start.x))
            PaintRun(cairo, run, start, colour, draft);
        cairo_restore(cairo);
    }
}

// Of a row, or of all that its letters may cover
RECT Edit::GetPlace(std::size_t row, bool hasHighLetters) const
{
    auto const area = mView.GetTextArea();
    int const height = mLines.GetLineHeight(), top = area.top + static_cast<int>(row) * height;
    int const beyond = hasHighLetters ? height : 0;
    return Intersect(area, {area.left, top - beyond, area.right, top + height + beyond});
}

// Whatever looks otherwise than when it was painted last
void Edit::MarkChanges(Piece const& draft)
{
    int const firstLine = mView.GetFirstLine();
    MovePainted(std::exchange(mPainted.firstLine, firstLine) - firstLine);
    auto const mark = [this](RECT const& area) { Invalidate(mWindow, area, /*erase=*/false); };
    auto const follow = [](RECT& painted, RECT const& now) {
        return !AreSame(std::exchange(painted, now), now);
    };
    for (bool const isVertical : {true, false}) {
        auto const bar = mView.GetScrollBar(isVertical);
        if (follow(mPainted.thumbs[isVertical], bar.GetThumb()))
            mark(bar.place);
    }

    RECT caret = {0, 0, 0, 0};
    if (HasFocus()) {
        auto const place = mView.GetPosition(GetCaret());
        mWritingPlace =
            draft.start < draft.end ? mView.GetPosition(mLines.GetGap(draft.start)) : place;
        auto const seen =
            Intersect(mView.GetTextArea(), MakeRect(place, {1, mLines.GetLineHeight()}));
        if (!mIsBlank && !mCaretHidden && !IsEmpty(seen))
            caret = seen;
    }
    auto const before = mPainted.caret;
    if (follow(mPainted.caret, caret)) {
        mark(before);
        mark(caret);
    }

    auto const area = mView.GetTextArea();
    mPainted.rows.resize(
        static_cast<std::size_t>(std::max(GetHeight(area), 0) / mLines.GetLineHeight() + 1));
    auto const selected = ShowsSelection() ? mText.GetSelection() : Piece{0, 0};
    bool const hasFocus = HasFocus();
    int line = mView.GetFirstLine();
    for (std::size_t i = 0; i < mPainted.rows.size(); ++i, ++line) {
        auto& row = mPainted.rows[i];
        bool const isThere = line < mLines.GetCount();
        mLook.clear();
        if (isThere) {
            mLook.push_back(hasFocus);
            Describe(line, {selected, draft}, mLook);
        }
        if (mLook == row.look)
            continue;
        row.look.swap(mLook);
        bool const hadHighLetters =
            std::exchange(row.hasHighLetters, isThere && HasHighLetters(line));
        mark(GetPlace(i, row.hasHighLetters || hadHighLetters));
    }
}

// Where the text was scrolled, most of it is there already. What each row shows by now is found
// afterwards.
void Edit::MovePainted(int down)
{
    auto& rows = mPainted.rows;
    auto const count = std::abs(down);
    bool const hasHighLetters =
        std::any_of(rows.begin(), rows.end(), [](Row const& row) { return row.hasHighLetters; });
    if (!count || static_cast<std::size_t>(count) >= rows.size() || hasHighLetters)
        return;
    POINT const way = {0, down * mLines.GetLineHeight()};
    if (!MovePicture(mWindow, mView.GetTextArea(), way))
        return;
    auto const caret = std::exchange(mPainted.caret, {}); // which the view may cut through, too
    Invalidate(mWindow, caret, /*erase=*/false);
    Invalidate(mWindow, caret + way, /*erase=*/false);

    constexpr wchar_t kUnknown[] = L"?";
    rows.back().look = kUnknown; // the view cuts through it
    std::rotate(rows.begin(), down > 0 ? rows.end() - count : rows.begin() + count, rows.end());
    auto const fresh = down > 0 ? rows.begin() : rows.end() - count;
    std::for_each(fresh, fresh + count, [&](Row& row) { row.look = kUnknown; });
}

// By all that it looks like, with the parts that are marked
void Edit::Describe(int line, std::initializer_list<Piece> marked, std::wstring& look) const
{
    auto const area = mView.GetTextArea();
    int const left = mView.GetLeft(line);
    auto const add = [&](auto number) { look.push_back(static_cast<wchar_t>(number)); };
    add(left);
    for (auto const& run : mLines.FindPart(line, area.left - left, area.right - left)) {
        mLines.Describe(run, look);
        for (auto const& part : marked) {
            auto const start = std::max(part.start, run.start), end = std::min(part.end, run.end);
            add(start < end ? start - run.start : 0);
            add(start < end ? end - run.start : 0);
        }
    }
}

bool Edit::HasHighLetters(int line) const
{
    auto const area = mView.GetTextArea();
    int const left = mView.GetLeft(line);
    auto const runs = mLines.FindPart(line, area.left - left, area.right - left);
    return std::any_of(runs.begin(), runs.end(), [this](auto const& run) {
        return !mLines.GetLabel(run).label.FitsInto(mLines.GetLineHeight());
    });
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
    if (selected.empty() || !ShowsSelection())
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

void Edit::HideCaret(int times)
{
    mCaretHidden += times;
    mView.Redraw();
}

} // namespace platform
