#include "zylui/containers/UI_SplitterView.h"

#include "ui/Cursor.h"
#include "zylcore/objects/ScIncDec.h"
#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/themes/Theme.h"
#include "zylui/ui/InputCapture.h"

#include <algorithm>
#include <cmath>

namespace zylui::controls {

using ui::PointerEvent;
using ui::UI_NodeManager;
using zylcore::utility::HoldIfCounted;

namespace {

ui::Cursor GetDragCursor(UI_SplitterView::SplitDirection direction)
{
    return direction == UI_SplitterView::kSplitHorizontal ? ui::kSplitRowsCursor
                                                          : ui::kSplitColumnsCursor;
}

// Moves the bar with the mouse.
class SplitViewCapture : public ui::InputCapture {
public:
    SplitViewCapture(UI_SplitterView* splitter, ui::MouseEvent const& press, float barSize)
        : InputCapture(splitter, press)
        , mSplitter(*splitter)
        , mDirection(splitter->GetSplitDirection())
        , mStartPercentage(splitter->GetSplitPercentage())
        , mBarSize(barSize)
    {
    }

    // PointerCapture
    void End() override
    {
        if (HasBeenCancelled())
            mSplitter.SetSplitPercentage(mStartPercentage);
    }
    bool DoCursor(PointT<float> const&, Flags<unsigned char>) override
    {
        return ui::DisplayCursor(HasBeenCancelled() ? ui::kArrowCursor : GetDragCursor(mDirection));
    }

    // InputCapture
    bool DoMouseEvent(ui::MouseEvent const& event) override
    {
        if (event.IsAction(PointerEvent::kActionMove))
            MoveBar(event.GetPosition() - GetInitialMouseEvent().GetPosition());
        return false;
    }

private:
    void MoveBar(PointT<float> const& way)
    {
        bool const horizontal = mDirection == UI_SplitterView::kSplitHorizontal;
        PointT<float> const size = mSplitter.UI_GetLocalRectF(false).GetSize();
        float const extent = horizontal ? size.y : size.x;
        if (!(extent > 0))
            return;
        auto const limit = [&](float edge) { return std::min(std::max(edge, mBarSize), extent); };
        float const edge = limit(extent * mStartPercentage) + (horizontal ? way.y : way.x);
        mSplitter.SetSplitPercentage(limit(edge) / extent);
        mSplitter.UI_UpdateNow(Flags<ULong32>(ui::UI_Node::kUpdateWindowNow));
    }

    UI_SplitterView& mSplitter; // the capture's node
    UI_SplitterView::SplitDirection mDirection;
    float mStartPercentage;
    float mBarSize;
};

} // namespace

UI_SplitterView::UI_SplitterView(SplitDirection direction, float percentage, float splitterSize)
    : mSplitDirection(direction)
    , mSplitPercentage(percentage)
    , mSplitterSize(splitterSize)
{
    UI_SetNodeID("UI_SplitterView");
}

// The panes

void UI_SplitterView::SetPane(boost::intrusive_ptr<UI_Node>& member,
    boost::intrusive_ptr<UI_Node>& other, boost::intrusive_ptr<UI_Node> const& view)
{
    auto const keepAlive = HoldIfCounted(this);
    if (view == other)
        other = nullptr; // it changes sides
    if (auto const old = std::exchange(member, view))
        ChildRemove(old);
    if (view) {
        view->UI_Show(true);
        ChildInsert(&member == &mTopLeftView ? 0 : ChildSize(), view); // as the Tab key goes
    }
    LayoutChildren(UI_GetLocalRectF(false));
}

void UI_SplitterView::SetTopLeftView(boost::intrusive_ptr<UI_Node> view)
{
    SetPane(mTopLeftView, mBottomRightView, view);
}

void UI_SplitterView::SetBottomRightView(boost::intrusive_ptr<UI_Node> view)
{
    SetPane(mBottomRightView, mTopLeftView, view);
}

// The split

void UI_SplitterView::NotifyWhenSplitChanged(SplitChangedFunction function)
{
    mSplitChangedFunctions.Add(function);
}

void UI_SplitterView::SetSplitValidationFunction(SplitValidationFunction function)
{
    mSplitValidationFunction = function;
}

// Nothing could be laid out by what is no number.
void UI_SplitterView::TakeSplit(float percentage)
{
    if (!std::isfinite(percentage))
        return;
    mSplitPercentage = percentage;
    if (!mSplitValidationFunction)
        return;
    auto const validate = *mSplitValidationFunction;
    float const valid = validate(percentage);
    if (std::isfinite(valid))
        mSplitPercentage = valid;
}

void UI_SplitterView::SetSplitPercentage(float percentage)
{
    auto const keepAlive = HoldIfCounted(this);
    float const before = mSplitPercentage;
    TakeSplit(percentage);
    // Or two splitters that owners keep alike would answer each other for ever.
    if (mTelling > 0 && mSplitPercentage == before)
        return;
    LayoutChildren(UI_GetLocalRectF(false));
    zylcore::utility::ScIncDec<int> const telling(&mTelling);
    mSplitChangedFunctions.Call(mSplitPercentage);
}

void UI_SplitterView::UI_SizeChanged(RectT<float> const& bounds)
{
    TakeSplit(mSplitPercentage);
    LayoutChildren(bounds);
    UI_SubView::UI_SizeChanged(bounds);
}

void UI_SplitterView::LayoutChildren(RectT<float> const& bounds)
{
    auto const keepAlive = HoldIfCounted(this);
    auto const getPane = [this](boost::intrusive_ptr<UI_Node> const& view) {
        return view && view->UI_GetParentNode() == this ? view : nullptr;
    };
    boost::intrusive_ptr<UI_Node> const first = getPane(mTopLeftView);
    boost::intrusive_ptr<UI_Node> const second = getPane(mBottomRightView);
    RectT<float> firstArea = bounds;
    RectT<float> secondArea = bounds;
    RectT<float> bar;
    if (first && second) {
        bool const horizontal = mSplitDirection == kSplitHorizontal;
        auto const cut = [horizontal](RectT<float> area, float start, float end) {
            if (horizontal)
                area.SetEdges(area.Left(), start, area.Right(), end);
            else
                area.SetEdges(start, area.Top(), end, area.Bottom());
            return area;
        };
        float const start = horizontal ? bounds.Top() : bounds.Left();
        float const end = horizontal ? bounds.Bottom() : bounds.Right();
        float const split = (end - start) * std::clamp(mSplitPercentage, 0.f, 1.f);
        firstArea = RectT<float>(
            RectToWholePixels(cut(bounds, start, start + std::max(0.f, split - mSplitterSize)),
                zylcore::geom::PixelRounding::kNearest));
        float const barStart = horizontal ? firstArea.Bottom() : firstArea.Right();
        float const barEnd = barStart + mSplitterSize;
        bar = cut(bounds, barStart, barEnd);
        secondArea = cut(firstArea, barEnd, std::max(barEnd, end));
    }
    if (std::exchange(mSplitArea, bar) != bar)
        UI_InvalidateAll();
    if (first)
        first->UI_SetLocalRectF(firstArea);
    if (second)
        second->UI_SetLocalRectF(secondArea);
}

// The mouse

bool UI_SplitterView::CanDragAt(PointT<float> const& point) const
{
    return !mDisableSplitterResize && UI_IsEnabled() && mSplitArea.Contains(point);
}

bool UI_SplitterView::UI_DoCursor(UI_Node* target, PointT<float> const& point, Flags<unsigned char>)
{
    return target == this && CanDragAt(point) && ui::DisplayCursor(GetDragCursor(mSplitDirection));
}

bool UI_SplitterView::UI_DoMouseEvent(UI_Node* target, ui::MouseEvent const& event)
{
    bool const isPress =
        event.IsAction(PointerEvent::kActionDown) && event.IsButton(ui::kLeftButton);
    if (target != this || !isPress || !CanDragAt(event.GetPosition()))
        return false;
    UI_NodeManager::Get()->BeginInputCapture(new SplitViewCapture(this, event, mSplitterSize));
    return true;
}

// The bar

void UI_SplitterView::UI_Draw(drawbot::Drawbot* drawbot) const
{
    DrawBar(mSplitArea, *UI_GetCurrentTheme(), drawbot);
    for (std::size_t i = 0; i < ChildSize(); ++i) { // a pane that draws may replace another one
        boost::intrusive_ptr<UI_Node const> const pane = ChildGet(i);
        drawbot::ScSaveSurfaceState const saved(drawbot->GetSurface());
        UI_ClipToRect(pane->UI_GetLocalRectF(true), drawbot); // what does not fit is cut
        UI_DispatchDrawToChild(pane.get(), drawbot);
    }
}

void UI_SplitterView::Draw(RectT<float> const& bar, drawbot::Drawbot* drawbot)
{
    DrawBar(bar, ui::Theme::Get(), drawbot);
}

void UI_SplitterView::DrawBar(
    RectT<float> const& bar, ui::Theme const& theme, drawbot::Drawbot* drawbot)
{
    if (bar.IsEmpty())
        return;
    RectT<float> const area = utils::FitToPixels(drawbot->GetSurface(), bar).rect;
    drawbot::ColorRGBA const& first = theme.GetColor(ui::kColorButtonFace);
    drawbot::ColorRGBA const& second = theme.GetColor(ui::kColorButtonFace + 1);
    if (drawbot->GetSupplier()->SupportsLinearShader()) {
        drawbot::PathP path(drawbot->GetSupplier());
        path->AddRect(area);
        utils::HandleGradient(drawbot, path, area.GetOrigin(),
            bar.Width() < bar.Height() ? area.GetTopRight() : area.GetBottomLeft(), first, second);
    } else {
        utils::DrawRect(drawbot, area, drawbot::InterpolateColor(first, second, 0.5f));
    }
}

} // namespace zylui::controls
