#include "zylui/layout/UI_ArrangementView.h"

#include "zylui/controls/UI_Divider.h"
#include "zylui/layout/ISeparator.h"
#include "zylui/layout/Single.h"

#include <boost/enable_shared_from_this.hpp>
#include <boost/make_shared.hpp>

#include <algorithm>
#include <array>
#include <cmath>

namespace zylui::ui {

using arrange::IArrangeable;
using zylcore::geom::PixelRounding;
using zylcore::utility::HoldIfCounted;

namespace {

// Placing rounds to whole pixels, which is no change of size.
bool IsSameLength(float a, float b)
{
    return std::abs(a - b) < 1;
}

// Hosts may build nodes of their own for the gaps.
bool IsSeparator(UI_Node const& child)
{
    return dynamic_cast<arrange::ISeparator const*>(&child) != nullptr;
}

} // namespace

// A child that is no arrangement view itself
class UI_ArrangementView::ArrangeableNodeBridge
    : public arrange::Single,
      public boost::enable_shared_from_this<ArrangeableNodeBridge> {
public:
    ArrangeableNodeBridge(UI_ArrangementView& view, boost::intrusive_ptr<UI_Node> node)
        : IArrangeable(nullptr)
        , Single(nullptr)
        , mView(view)
        , mNode(std::move(node))
    {
    }

    float PreferredWidth() override { return mNaturalSize.x; }
    float PreferredHeight() override { return mNaturalSize.y; }
    bool HorizontallyExpandable() const override { return IsBound(kBindRightEdge); }
    bool VerticallyExpandable() const override { return IsBound(kBindBottomEdge); }

    PointT<float> ArrangeSelf(RectT<float> const& rect) override
    {
        if (HasChanged()) {
            Invalidate();
            return mLastSize;
        }
        if (rect.IsEmpty() || !mNode->UI_GetParentNode())
            return {};
        auto const keepAlive = shared_from_this(); // the node's owner may take it out
        PointT<float> const wanted(ExpandedWidth(rect.Width()), ExpandedHeight(rect.Height()));
        mView.PlaceChild_(*mNode, {rect.GetOrigin(), wanted});
        mLastSize = GetSize(); // its own, if it corrected the one given
        return {IsSameLength(mLastSize.x, wanted.x) ? wanted.x : mLastSize.x,
            IsSameLength(mLastSize.y, wanted.y) ? wanted.y : mLastSize.y};
    }

    PointT<float> GetNaturalSize() const
    {
        PointT<float> const size = GetSize();
        return {IsSameLength(size.x, mLastSize.x) ? mNaturalSize.x : size.x,
            IsSameLength(size.y, mLastSize.y) ? mNaturalSize.y : size.y};
    }

    // For a node that was taken out, and may come back
    void GiveBackSize()
    {
        if (!mNode->UI_GetParentContainer() && !HasNewSize())
            mNode->UI_SetLocalRectF({mNode->UI_GetLocalRectF(true).GetOrigin(), mNaturalSize});
    }

protected:
    void NoticeChanges_() override
    {
        if (!mTakesPart && HasChanged()) // others notice when they are placed
            MarkOutdated_();
    }

    void RebuildSelf() override
    {
        if (HasChanged()) {
            mNaturalSize = GetNaturalSize();
            mLastSize = GetSize();
            mState = GetState();
        }
        mTakesPart = IsShown() && (mNaturalSize.x > 0 || HorizontallyExpandable())
            && (mNaturalSize.y > 0 || VerticallyExpandable());
        if (mTakesPart)
            Single::RebuildSelf();
        else
            ClearArrangements_();
    }

private:
    using State = std::array<bool, 3>;

    PointT<float> GetSize() const { return mNode->UI_GetLocalRectF(false).GetSize(); }

    // A narrow panel may leave it no room, which does not hide it.
    bool IsShown() const
    {
        return mNode->UI_IsSubView() ? static_cast<UI_SubView const&>(*mNode).UI_IsViewVisible()
                                     : mNode->UI_IsShown();
    }

    bool IsBound(LayoutBinding edge) const
    {
        return mNode->UI_IsSubView()
            && static_cast<UI_SubView const&>(*mNode).UI_GetLayoutBinding().IsSet(edge);
    }

    State GetState() const { return {IsShown(), HorizontallyExpandable(), VerticallyExpandable()}; }

    bool HasNewSize() const
    {
        PointT<float> const size = GetSize();
        return !IsSameLength(size.x, mLastSize.x) || !IsSameLength(size.y, mLastSize.y);
    }

    bool HasChanged() const { return GetState() != mState || HasNewSize(); }

    UI_ArrangementView& mView;
    boost::intrusive_ptr<UI_Node> const mNode;
    PointT<float> mNaturalSize; // as last given by anyone but the arrangement
    PointT<float> mLastSize{-1, -1};
    State mState{}; // when it was measured
    bool mTakesPart = false;
};

class UI_ArrangementView::UI_ArrangeableSeparator : public controls::UI_Divider,
                                                    public arrange::ISeparator {
public:
    void Place(bool horizontal, RectT<float> const& gap) override
    {
        constexpr float kThickness = 2;
        auto const keepAlive = HoldIfCounted(this);
        RectT<float> line = gap;
        if (horizontal)
            line.Inset(0, (gap.Height() - kThickness) / 2);
        else
            line.Inset((gap.Width() - kThickness) / 2, 0);
        if (auto* const view = dynamic_cast<UI_ArrangementView*>(UI_GetParentNode()))
            view->PlaceChild_(*this, line);
    }
};

UI_ArrangementView::UI_ArrangementView()
{
    UI_SetNodeID("UI_ArrangementView");
    UI_SetLayoutBinding(Flags<unsigned char>(kBindRightEdge | kBindBottomEdge));
    UI_SetLayoutsChildren(true);
}

void UI_ArrangementView::EnableSeparators(bool enable)
{
    if (std::exchange(mSeparatorsEnabled, enable) == enable)
        return;
    auto const group = GetHostedGroup_();
    if (enable && !IsArrangingChildren_()) {
        group->ForgetSeparators_(); // the next arrangement makes them
        return;
    }
    group->BuildSeparators();
    group->Rearrange();
}

// The children of the group

IArrangeable* UI_ArrangementView::GetArrangeable_(UI_Node const& child) const
{
    if (auto const* const view = dynamic_cast<UI_ArrangementView const*>(&child))
        return view->GetHostedGroup_().get();
    auto const bridge = mArrangeables.find(&child);
    return bridge == mArrangeables.end() ? nullptr : bridge->second.get();
}

PointT<float> UI_ArrangementView::GetNaturalSize(UI_Node const& child) const
{
    auto const bridge = mArrangeables.find(&child);
    return bridge == mArrangeables.end() ? child.UI_GetLocalRectF(false).GetSize()
                                         : bridge->second->GetNaturalSize();
}

bool UI_ArrangementView::TakesPart_() const
{
    return UI_IsViewVisible() || !dynamic_cast<UI_ArrangementView const*>(UI_GetParentNode());
}

bool UI_ArrangementView::VisitChildren(boost::function<bool(IArrangeable const&)> visitor) const
{
    return !TakesPart_() || std::all_of(ChildBegin(), ChildEnd(), [&](auto const& child) {
        IArrangeable const* const item = GetArrangeable_(*child);
        return !item || visitor(*item);
    });
}

bool UI_ArrangementView::VisitChildren(boost::function<bool(IArrangeable&)> visitor)
{
    return !TakesPart_() || std::all_of(ChildBegin(), ChildEnd(), [&](auto const& child) {
        IArrangeable* const item = GetArrangeable_(*child);
        return !item || visitor(*item);
    });
}

void UI_ArrangementView::ArrangeAnew_()
{
    if (IsArrangingChildren_())
        Invalidate();
}

void UI_ArrangementView::ChildAdded(boost::intrusive_ptr<UI_Node> child)
{
    auto const keepAlive = HoldIfCounted(this);
    UI_SubView::ChildAdded(child);
    if (!child || IsSeparator(*child))
        return;
    if (!dynamic_cast<UI_ArrangementView*>(child.get()))
        mArrangeables[child.get()] = boost::make_shared<ArrangeableNodeBridge>(*this, child);
    ArrangeAnew_();
}

void UI_ArrangementView::ChildRemoved(boost::intrusive_ptr<UI_Node> child)
{
    auto const keepAlive = HoldIfCounted(this);
    UI_SubView::ChildRemoved(child);
    if (IsSeparator(*child)) {
        GetHostedGroup_()->ForgetSeparators_();
        return;
    }
    if (auto* const view = dynamic_cast<UI_ArrangementView*>(child.get())) {
        view->GetHostedGroup_()->SetParent(nullptr);
        view->MarkOutdated_(); // hidden, it had no part in the arrangement
    }
    auto const taken = mArrangeables.extract(child.get());
    ArrangeAnew_();
    if (taken)
        taken.mapped()->GiveBackSize();
}

void UI_ArrangementView::ChildOrderChanged()
{
    auto const keepAlive = HoldIfCounted(this);
    UI_SubView::ChildOrderChanged();
    ArrangeAnew_();
}

// Separators

arrange::ISeparator* UI_ArrangementView::BuildSeparator()
{
    if (!mSeparatorsEnabled)
        return nullptr;
    boost::intrusive_ptr<UI_ArrangeableSeparator> const separator(new UI_ArrangeableSeparator);
    separator->UI_Show(true);
    ChildPushBack(separator);
    return separator.get();
}

void UI_ArrangementView::ClearSeparators()
{
    for (std::size_t i = ChildSize(); i-- > 0;) {
        if (i < ChildSize() && IsSeparator(*ChildGet(i)))
            ChildRemove(ChildGet(i));
    }
}

// Placing

void UI_ArrangementView::UI_LayoutChildren(PointT<float>, PointT<float>)
{
    if (!IsRootArrangement())
        return;
    mArrangedSize = UI_GetLocalRectF(false).GetSize();
    BeginPlacing_({}); // also when there is nothing to place yet
    GetHostedGroup_()->Rearrange();
}

RectT<float> UI_ArrangementView::Room_(RectT<float> const&) const
{
    return UI_GetParentNode() && UI_IsShown()
        ? RectT<float>(UI_LocalToGlobalF(PointT<float>()), UI_GetLocalRectF(false).GetSize())
        : RectT<float>();
}

void UI_ArrangementView::UI_Show(bool show)
{
    auto const keepAlive = HoldIfCounted(this);
    if (show != UI_IsViewVisible())
        MarkOutdated_(); // for the view around it
    UI_SubView::UI_Show(show);
}

// Scrolling by whole pixels leaves the edges of the children on theirs.
bool UI_ArrangementView::IsOnSamePixels_() const
{
    ScaleMatrixT<float> const toScreen = UI_GetSelfToRootMatrix(*this);
    PointT<float> const moved = toScreen.GetTranslation() - mToScreen.GetTranslation();
    return toScreen.GetScale() == mToScreen.GetScale() && moved.x == std::round(moved.x)
        && moved.y == std::round(moved.y);
}

void UI_ArrangementView::UI_NodeChanged(NodeChange change)
{
    // With a new size the children are laid out anyway, right after this.
    bool const isResized = UI_GetLocalRectF(false).GetSize() != mArrangedSize;
    bool const isOutdated = isResized ? !UI_GetLayoutsChildren() : !IsOnSamePixels_();
    if (change == kNodeChangeParent || (change == kNodeChangeGeometry && isOutdated)
        || change == kNodeChangeVisibility)
        UI_LayoutChildren({}, {});
    UI_SubView::UI_NodeChanged(change);
}

void UI_ArrangementView::UI_SetParent(UI_Container* parent)
{
    auto const keepAlive = HoldIfCounted(this);
    UI_SubView::UI_SetParent(parent);
    if (!parent || UI_GetParentContainer() != parent)
        return;
    if (UI_GetLayoutsChildren())
        Invalidate();
    UI_LayoutChildren({}, {});

    // Alone in its parent it follows the parent's size.
    auto* const view = dynamic_cast<UI_SubView*>(UI_GetParentNode());
    bool const hasSiblings = view
        && std::any_of(view->ChildBegin(), view->ChildEnd(),
            [this](auto const& child) { return child.get() != this; });
    if (view && !hasSiblings)
        view->UI_SetLayoutsChildren(true);
}

void UI_ArrangementView::Position(PointT<float> const& topLeft)
{
    auto* const outer = dynamic_cast<UI_ArrangementView*>(UI_GetParentNode());
    if (outer && !IsRootArrangement())
        outer->PlaceChild_(*this, {topLeft, UI_GetLocalRectF(true).GetSize()});
}

// Wherever a subclass has put itself, its children lie in it as in the arrangement.
void UI_ArrangementView::BeginPlacing_(PointT<float> const& topLeft)
{
    mOrigin = IsRootArrangement() ? UI_LocalToGlobalF(PointT<float>()) : topLeft;
    mToScreen = UI_GetSelfToRootMatrix(*this);
}

void UI_ArrangementView::SetDimensions(PointT<float> const& size)
{
    auto* const outer = dynamic_cast<UI_ArrangementView*>(UI_GetParentNode());
    if (outer && !IsRootArrangement())
        outer->PlaceChild_(*this, {outer->mOrigin + UI_GetLocalRectF(true).GetOrigin(), size});
}

void UI_ArrangementView::PlaceChild_(UI_Node& child, RectT<float> const& rect)
{
    if (rect.Width() < 0 || rect.Height() < 0)
        return;
    // Its edges come to lie on whole pixels.
    RectT<float> frame = rect;
    frame.Offset(-mOrigin);
    ScaleMatrixT<float> fromScreen = mToScreen;
    if (fromScreen.Invert(false)) {
        mToScreen.Transform(frame);
        frame = RectT<float>(RectToWholePixels(frame, PixelRounding::kNearest));
        fromScreen.Transform(frame);
    }
    child.UI_SetLocalRectF(frame);
}

} // namespace zylui::ui
