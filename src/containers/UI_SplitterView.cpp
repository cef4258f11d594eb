#include "zylui/containers/UI_SplitterView.h"

#include "ui/ArrowKeys.h"
#include "ui/Cursor.h"
#include "ui/GiveRole.h"
#include "utility/Axis.h"
#include "zylcore/numbers/Numbers.h"
#include "zylcore/objects/ScIncDec.h"
#include "zylui/controls/DrawParameters.h"
#include "zylui/controls/UI_InteractiveControlView.h"
#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/themes/Theme.h"
#include "zylui/ui/InputCapture.h"
#include "zylui/ui/WeakNode.h"
#include "zylui/utility/StringUtils.h"

#include <algorithm>
#include <cmath>

namespace zylui::controls {

using ui::PointerEvent;
using ui::UI_NodeManager;
using zylcore::utility::HoldIfCounted;

namespace {

utility::Axis GetAxis(UI_SplitterView const& splitter) // through both panes
{
    return utility::Axis(splitter.GetSplitDirection() == UI_SplitterView::kSplitHorizontal);
}

ui::Cursor GetDragCursor(UI_SplitterView const& splitter)
{
    return GetAxis(splitter).IsVertical() ? ui::kSplitRowsCursor : ui::kSplitColumnsCursor;
}

// Moves the bar as far as there is room, from where it is with this split. False when it stays.
bool MoveBar(UI_SplitterView& splitter, float split, PointT<float> const& way)
{
    auto const keepAlive = HoldIfCounted(&splitter);
    utility::Axis const axis = GetAxis(splitter);
    float const extent = axis.GetLength(splitter.UI_GetLocalRectF(false));
    if (!(extent > 0))
        return false;
    auto const limit = [&](float edge) {
        return std::min(std::max(edge, axis.GetLength(splitter.GetSplitArea())), extent);
    };
    float const edge = limit(extent * split) + axis.GetLength(way);
    float const before = splitter.GetSplitPercentage();
    splitter.SetSplitPercentage(limit(edge) / extent);
    splitter.UI_UpdateNow(Flags<ULong32>(ui::UI_Node::kUpdateWindowNow));
    return splitter.GetSplitPercentage() != before;
}

// Moves the bar with the mouse.
class SplitViewCapture : public ui::InputCapture {
public:
    SplitViewCapture(UI_SplitterView* splitter, ui::MouseEvent const& press)
        : InputCapture(splitter, press)
        , mSplitter(*splitter)
        , mStartPercentage(splitter->GetSplitPercentage())
    {
        SetEndsInPlace_(true); // the owner may make its panel anew for each step that it hears
    }

    // PointerCapture
    void End() override
    {
        if (HasBeenCancelled())
            mSplitter.SetSplitPercentage(mStartPercentage);
    }
    bool DoCursor(PointT<float> const&, Flags<unsigned char>) override
    {
        return ui::DisplayCursor(HasBeenCancelled() ? ui::kArrowCursor : GetDragCursor(mSplitter));
    }

    // InputCapture
    bool DoMouseEvent(ui::MouseEvent const& event) override
    {
        if (event.IsAction(PointerEvent::kActionMove))
            MoveBar(mSplitter, mStartPercentage,
                event.GetPosition() - GetInitialMouseEvent().GetPosition());
        return false;
    }

private:
    UI_SplitterView& mSplitter; // the capture's node
    float mStartPercentage;
};

// The bar for people who use keys alone, and for those who listen. The mouse finds the splitter.
class SplitterBar : public UI_InteractiveControlView {
public:
    explicit SplitterBar(UI_SplitterView* splitter)
        : mSplitter(splitter)
    {
        UI_SetNodeID("UI_SplitterBar");
        SetAccessibleRole(accessibility::kRoleSeparator);
        SetWantsKeyboardFocus(true);
    }

    // UI_Node
    bool UI_HitTest(PointT<float> const&) const override { return false; }
    bool UI_WantsKeyboardFocus() const override
    {
        auto const* const splitter = mSplitter.Get();
        return splitter && !splitter->GetDisableSplitterResize()
            && UI_InteractiveControlView::UI_WantsKeyboardFocus();
    }
    bool UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event) override
    {
        auto* const splitter = mSplitter.Get();
        PointT<float> const way = ui::GetArrowWay(event);
        if (!UI_WantsKeyboardFocus() || GetAxis(*splitter).GetLength(way) == 0)
            return UI_InteractiveControlView::UI_DoKeyboardEvent(target, event);
        float const step = event.GetModKey().IsSet(ui::kModKeyShift) ? 50 : 5;
        ChangeInOneStep_([&] {
            return MoveBar(*splitter, splitter->GetSplitPercentage(), {way.x * step, way.y * step});
        });
        return true;
    }
    void UI_Draw(drawbot::Drawbot* drawbot) const override
    {
        if (DrawParameters(this).IsFocused())
            utils::DrawOutline(drawbot, UI_GetLocalRectF(false), GetThemeColor(ui::kColorFocusRing),
                /*radius=*/0, utils::kAllEdges, /*width=*/1);
    }

    // AccessibleObject
    bool Acc_GetName(UTF16String& name) const override
    {
        auto const* const splitter = mSplitter.Get();
        if (!splitter || !splitter->Acc_GetName(name) || name.empty())
            name = utility::LocalizeString("$$$/zylui/controls/UI_SplitterView/Divider=Divider");
        return true;
    }
    bool Acc_GetValue(UTF16String& value) const override
    {
        auto const* const splitter = mSplitter.Get();
        double const percent = splitter ? splitter->GetSplitPercentage() * 100. : 0;
        value = zylcore::utility::NumberToString(percent, 0, 0, Flags<unsigned short>()) + L"%";
        return true;
    }
    bool Acc_PutValue(UTF16String const& value) override
    {
        return UI_WantsKeyboardFocus() && PutNumber_(value, [this](double percent) {
            return MoveBar(*mSplitter.Get(), static_cast<float>(percent / 100), {0, 0});
        });
    }

private:
    ui::WeakNode<UI_SplitterView> mSplitter;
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

void UI_SplitterView::SetPane_(boost::intrusive_ptr<UI_Node>& member,
    boost::intrusive_ptr<UI_Node>& other, boost::intrusive_ptr<UI_Node> const& view)
{
    auto const keepAlive = HoldIfCounted(this);
    bool const isFirst = &member == &mTopLeftView; // as the Tab key goes
    ui::GiveRole(*this, member, other, view, isFirst ? 0 : ChildSize());
    if (view && view == member)
        view->UI_Show(true);
    LayoutChildren(UI_GetLocalRectF(false));
}

void UI_SplitterView::SetTopLeftView(boost::intrusive_ptr<UI_Node> view)
{
    SetPane_(mTopLeftView, mBottomRightView, view);
}

void UI_SplitterView::SetBottomRightView(boost::intrusive_ptr<UI_Node> view)
{
    SetPane_(mBottomRightView, mTopLeftView, view);
}

void UI_SplitterView::ChildRemoved(boost::intrusive_ptr<UI_Node> child)
{
    UI_SubView::ChildRemoved(child);
    for (auto* const member : {&mTopLeftView, &mBottomRightView, &mBar}) {
        if (child != *member)
            continue;
        *member = nullptr;
        LayoutChildren(UI_GetLocalRectF(false));
    }
}

void UI_SplitterView::SetBarWantsKeyboardFocus(bool wants)
{
    if (wants == (mBar != nullptr))
        return;
    auto const keepAlive = HoldIfCounted(this);
    if (auto const old = std::exchange(mBar, wants ? new SplitterBar(this) : nullptr)) {
        ChildRemove(old);
        return;
    }
    bool const isSecond = mTopLeftView && mTopLeftView->UI_GetParentNode() == this;
    mBar->UI_Show(true);
    ChildInsert(isSecond ? 1 : 0, mBar); // as the Tab key goes
    LayoutChildren(UI_GetLocalRectF(false));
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
void UI_SplitterView::AcceptSplit_(float percentage)
{
    if (!std::isfinite(percentage))
        return;
    mSplitPercentage = percentage;
    if (!mSplitValidationFunction || !*mSplitValidationFunction)
        return;
    float const valid = CallFunction(mSplitValidationFunction, percentage);
    if (std::isfinite(valid))
        mSplitPercentage = valid;
}

void UI_SplitterView::SetSplitPercentage(float percentage)
{
    auto const keepAlive = HoldIfCounted(this);
    float const before = mSplitPercentage;
    AcceptSplit_(percentage);
    // Or two splitters that owners keep alike would answer each other for ever.
    if (mTelling > 0 && mSplitPercentage == before)
        return;
    LayoutChildren(UI_GetLocalRectF(false));
    zylcore::utility::ScIncDec<int> const telling(&mTelling);
    mSplitChangedFunctions.Call(mSplitPercentage);
}

void UI_SplitterView::UI_SizeChanged(RectT<float> const& bounds)
{
    AcceptSplit_(mSplitPercentage);
    LayoutChildren(bounds);
    UI_SubView::UI_SizeChanged(bounds);
}

void UI_SplitterView::LayoutChildren(RectT<float> const& bounds)
{
    auto const keepAlive = HoldIfCounted(this);
    auto const getPane = [this](boost::intrusive_ptr<UI_Node> const& view) {
        return ChildFind(view) != ChildEnd() ? view : nullptr; // not one that comes or goes
    };
    boost::intrusive_ptr<UI_Node> const first = getPane(mTopLeftView);
    boost::intrusive_ptr<UI_Node> const second = getPane(mBottomRightView);
    RectT<float> firstArea = bounds;
    RectT<float> secondArea = bounds;
    RectT<float> bar;
    if (first && second) {
        utility::Axis const axis = GetAxis(*this);
        auto const [start, end] = axis.GetSpan(bounds);
        float const split = (end - start) * std::clamp(mSplitPercentage, 0.f, 1.f);
        firstArea = RectT<float>(
            RectToWholePixels(axis.Place(bounds, start, std::max(0.f, split - mSplitterSize)),
                zylcore::geom::PixelRounding::kNearest));
        float const barStart = axis.GetSpan(firstArea).second;
        float const barEnd = barStart + mSplitterSize;
        bar = axis.PlaceBetween(bounds, barStart, barEnd);
        secondArea = axis.PlaceBetween(firstArea, barEnd, std::max(barEnd, end));
    }
    if (std::exchange(mSplitArea, bar) != bar)
        UI_InvalidateAll();

    // Whoever hears of his new size may take another one out or move the bar. Then all of them have
    // been placed anew.
    int const layout = ++mLayouts;
    for (auto const& [view, area] :
        {std::pair(mBar, bar), std::pair(first, firstArea), std::pair(second, secondArea)}) {
        if (view && layout == mLayouts)
            view->UI_SetLocalRectF(area);
    }
}

// The mouse

bool UI_SplitterView::CanDragAt_(PointT<float> const& point, float beside) const
{
    return !mDisableSplitterResize && UI_IsEnabled() && !mSplitArea.IsEmpty()
        && InsetRect(mSplitArea, -beside).Contains(point);
}

bool UI_SplitterView::UI_DoCursor(UI_Node* target, PointT<float> const& point, Flags<unsigned char>)
{
    return target == this && CanDragAt_(point, /*beside=*/0)
        && ui::DisplayCursor(GetDragCursor(*this));
}

bool UI_SplitterView::UI_DoMouseEvent(UI_Node* target, ui::MouseEvent const& event)
{
    constexpr float kFinger = 4; // for thin bars, where the panes leave room

    bool const isPress =
        event.IsAction(PointerEvent::kActionDown) && event.IsButton(ui::kLeftButton);
    if (target != this || !isPress || !CanDragAt_(event.GetPosition(), kFinger))
        return false;
    UI_NodeManager::Get()->BeginInputCapture(new SplitViewCapture(this, event));
    return true;
}

// The bar

void UI_SplitterView::UI_Draw(drawbot::Drawbot* drawbot) const
{
    DrawBar_(mSplitArea, *UI_GetCurrentTheme(), drawbot);
    for (std::size_t i = 0; i < ChildSize(); ++i) { // a pane that draws may replace another one
        boost::intrusive_ptr<UI_Node const> const pane = ChildGet(i);
        drawbot::ScSaveSurfaceState const saved(drawbot->GetSurface());
        UI_ClipToRect(pane->UI_GetLocalRectF(true), drawbot); // what does not fit is cut
        UI_DispatchDrawToChild(pane.get(), drawbot);
    }
}

void UI_SplitterView::Draw(RectT<float> const& bar, drawbot::Drawbot* drawbot)
{
    DrawBar_(bar, ui::Theme::Get(), drawbot);
}

void UI_SplitterView::DrawBar_(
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
