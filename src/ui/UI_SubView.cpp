#include "zylui/ui/UI_SubView.h"

#include "AsSubView.h"
#include "CaptureKeeper.h"
#include "ChildPlaces.h"
#include "FocusKeeper.h"
#include "ForEachChild.h"
#include "zylcore/errors/Contract.h"
#include "zylcore/objects/ScIncDec.h"
#include "zylui/ui/OS_ScaledView.h"

#include <cmath>

namespace zylui::ui {

using zylcore::geom::PixelRounding;

namespace {

// What a view takes up of its parent's width or height
struct Span {
    float position;
    float size;
};

Span Center(float size, float parentSize)
{
    return {std::trunc((parentSize - size) / 2), size};
}

// Each end that is bound moves with the far edge of the parent. When both are, the size stays
// exactly as it is.
Span Follow(Span span, float growth, bool start, bool end)
{
    return {span.position + growth * start, span.size + growth * (end - start)};
}

} // namespace

UI_SubView::UI_SubView()
{
    UI_SetNodeID("UI_SubView");
}

UI_SubView::~UI_SubView()
{
    // In no window it may be the root, which a drag in it needs to the end.
    CaptureKeeper::Get().ForgetView(this);
}

// Geometry

RectT<float> UI_SubView::UI_GetLocalRectF(bool inParent) const
{
    return inParent ? mFrame : RectT<float>(mLocalOrigin, mFrame.GetSize());
}

RectT<Long32> UI_SubView::UI_GetLocalRect(bool inParent) const
{
    return RectToWholePixels(UI_GetLocalRectF(inParent), PixelRounding::kOutward);
}

void UI_SubView::UI_SetLocalRect(RectT<Long32> const& frame)
{
    UI_SetLocalRectF(RectT<float>(frame));
}

void UI_SubView::UI_SetLocalRectF(RectT<float> const& frame)
{
    // When a frame is no number, the views in it get no numbers either, and keep them.
    ZYL_REQUIRE(std::isfinite(frame.Left() + frame.Top() + frame.Width() + frame.Height()));
    if (frame == mFrame)
        return;
    auto const keepAlive = zylcore::utility::HoldIfCounted(this);
    UI_InvalidateAll();
    bool const hadRoom = !mFrame.IsEmpty();
    mFrame = frame;
    ChildPlaces::Forget(*this);
    UI_InvalidateAll();

    UI_SizeChanged(UI_GetLocalRectF(false));
    if (mFrame != frame) // by who heard of it, when some of the children were still to be placed
        UI_SizeChanged(UI_GetLocalRectF(false));
    UI_DispatchNodeChange(kNodeChangeGeometry);
    if (mFrame != frame)
        return; // someone who heard of it corrected it, and the children have followed that

    PointT<float> const oldSize = std::exchange(mLaidOutSize, frame.GetSize());
    if (UI_GetLayoutsChildren()) {
        {
            zylcore::utility::ScIncDec<int> const layingOut(&mLayingOut);
            UI_LayoutChildren(oldSize, frame.GetSize());
        }
        UI_InvalidateAll(); // once for all that the children changed
    } else if (!frame.IsEmpty()) {
        mViewFlags.Set(kHadFirstLayout_);
    }
    if (!hadRoom && UI_IsShown())
        FocusKeeper::Get().ComeBackTo(*this); // as when it is shown again
}

void UI_SubView::LayOutWhilePainting_(std::function<void()> const& layOut) const
{
    zylcore::utility::ScIncDec<int> const layingOut(&mLayingOut);
    layOut();
}

void UI_SubView::UI_NodeChanged(NodeChange change)
{
    UI_Node::UI_NodeChanged(change);
    // Letters stand on whole pixels, so texts take another share of their view at each scale.
    if (change == kNodeChangeTransform)
        UI_SizeChanged(UI_GetLocalRectF(false));
}

void UI_SubView::UI_SetLocalOrigin(PointT<float> const& origin)
{
    if (origin == mLocalOrigin)
        return;
    auto const keepAlive = zylcore::utility::HoldIfCounted(this);
    UI_InvalidateDrawbotCache(true);
    mLocalOrigin = origin;
    ChildPlaces::Forget(*this);
    UI_InvalidateAll();
    UI_DispatchNodeChange(kNodeChangeGeometry);
}

ScaleMatrixT<float> UI_SubView::UI_GetSelfToParentMatrix() const
{
    ScaleMatrixT<float> matrix(mFrame.GetOrigin() - mLocalOrigin, {1, 1});
    auto const* const parent = AsSubView<UI_SubView const>(UI_GetParentNode());
    if (!mMatrixOnlyForChildren)
        matrix.Concat(UI_GetMatrix());
    else if (auto const* const window =
                 parent ? nullptr : dynamic_cast<OS_ScaledView const*>(UI_GetParentNode()))
        matrix.Concat(window->UI_GetScaleMatrix()); // which others have in their own matrix
    if (parent && parent->mMatrixOnlyForChildren)
        matrix.Concat(parent->UI_GetMatrix());
    return matrix;
}

void UI_SubView::UI_SetMatrix(ScaleMatrixT<float> const& matrix)
{
    auto const keepAlive = zylcore::utility::HoldIfCounted(this);
    Flags<ULong32> const keepCaches(kInvalidateKeepCaches);
    UI_Invalidate(nullptr, keepCaches);
    mMatrix = matrix;
    ChildPlaces::Forget(*this);
    ChildPlaces::ForgetAll(*this); // the matrix may be for them alone
    UI_Invalidate(nullptr, keepCaches);
    UI_DispatchNodeChange(kNodeChangeGeometry);
}

void UI_SubView::UI_SetMatrixOnlyForChildren(bool onlyForChildren)
{
    mMatrixOnlyForChildren = onlyForChildren;
    ChildPlaces::ForgetAll(*this);
    ChildPlaces::Forget(*this);
}

float UI_SubView::GetViewScaleFactor() const
{
    // Windows are in pixels, whatever they lie in.
    float scale = 1;
    UI_Node const* node = this;
    for (; node && !node->UI_ReceivesEventsFromOS(); node = node->UI_GetParentNode())
        scale *= node->UI_GetSelfToParentMatrix().GetScaleX();
    return node ? scale * node->GetViewScaleFactor() : scale;
}

// Shown

void UI_SubView::UI_Show(bool show)
{
    if (UI_IsViewVisible() == show)
        return;
    auto const keepAlive = zylcore::utility::HoldIfCounted(this);
    if (!show)
        UI_InvalidateAll();
    mViewFlags.Set(kShown_, show);
    if (show)
        UI_InvalidateAll();
    else
        UI_EndUse();
    UI_InvalidateDrawbotCache(true);
    UI_DispatchNodeChange(kNodeChangeVisibility);
    FocusKeeper::Get().ComeBackTo(*this); // also when one who hears of the end has shown it
}

void UI_SubView::UI_Invalidate(RectT<Long32> const* rect, Flags<ULong32> flags)
{
    bool const isRepaintedLater = rect && mLayingOut > 0; // see UI_SetLocalRectF
    UI_Node* const parent = UI_GetParentNode();
    if (UI_IsViewVisible() && parent && !isRepaintedLater) {
        RectT<Long32> area = GetPaintedRect_();
        if (rect && !area.IsEmpty()) {
            // At odd scales, a pixel at its edge shows what lies beside it, too.
            area.InsetUniform(-1);
            area.Intersect(*rect);
        }
        if (!area.IsEmpty()) {
            RectT<float> inParent(area);
            UI_GetSelfToParentMatrix().Transform(inParent);
            area = RectToWholePixels(inParent, PixelRounding::kOutward);
            parent->UI_Invalidate(&area, flags);
        }
    }
    UI_Node::UI_Invalidate(rect, Flags<ULong32>());
}

// What the window around the view does for it

void UI_SubView::UI_UpdateNow(Flags<ULong32> flags)
{
    if (UI_Node* const parent = UI_GetParentNode())
        parent->UI_UpdateNow(flags);
}

void UI_SubView::UI_SetCapture()
{
    if (UI_Node* const parent = UI_GetParentNode())
        parent->UI_SetCapture();
}

void UI_SubView::UI_ReleaseCapture()
{
    if (UI_Node* const parent = UI_GetParentNode())
        parent->UI_ReleaseCapture();
}

void UI_SubView::UI_SetKeyboardFocusWithOS()
{
    if (UI_Node* const parent = UI_GetParentNode())
        UI_SetKeyboardFocusLeafNode(parent);
}

void UI_SubView::UI_SetParent(UI_Container* parent)
{
    auto const keepAlive = zylcore::utility::HoldIfCounted(this);
    UI_StopTimers();
    UI_Node::UI_SetParent(parent);
    UI_ResumeTimers();
    UI_DispatchNodeChange(kNodeChangeParent);
}

void UI_SubView::UI_RemoveSubViewTimers()
{
    if (!UI_GetTimerManager(true))
        return;
    UI_RemoveAllTimers();
    ForEachChild(*this, [](UI_Node& child) {
        if (auto* const view = AsSubView<UI_SubView>(&child))
            view->UI_RemoveSubViewTimers();
    });
}

// Layout by edges

void UI_SubView::UI_LayoutChildren(PointT<float> oldSize, PointT<float> newSize)
{
    // The first size is what the children were laid out in.
    if (!mViewFlags.IsSet(kHadFirstLayout_)) {
        mViewFlags.Set(kHadFirstLayout_);
        return;
    }

    PointT<float> const growth = newSize - oldSize;
    PointT<float> const border = mFrame.GetSize() - newSize; // that an override has left out
    ForEachChild(*this, [&](UI_Node& child) {
        auto* const view = AsSubView<UI_SubView>(&child);
        if (!view)
            return;
        RectT<float> const frame = view->UI_GetLocalRectF(true);
        Flags<unsigned char> const binding = view->UI_GetLayoutBinding();
        Span const x = binding.IsSet(kCenterHorizontal)
            ? Center(frame.Width(), mFrame.Width() - border.x)
            : Follow({frame.Left(), frame.Width()}, growth.x, binding.IsSet(kBindLeftEdge),
                binding.IsSet(kBindRightEdge));
        Span const y = binding.IsSet(kCenterVertical)
            ? Center(frame.Height(), mFrame.Height() - border.y)
            : Follow({frame.Top(), frame.Height()}, growth.y, binding.IsSet(kBindTopEdge),
                binding.IsSet(kBindBottomEdge));
        view->UI_SetLocalRectF({x.position, y.position, x.size, y.size});
    });
}

} // namespace zylui::ui
