/*
 * Puts four kinds of layout view through thousands of random changes, many of them made while a
 * layout is running, and then checks that the arrangement view still builds a proper row.
 * DoAnything picks a view, one of its children and an action. Laying out resizes the Things, whose
 * callback may call DoAnything again, down to a fixed depth. The slots of mViews stand for the
 * kinds, and code elsewhere relies on that order.
 */
#include "support/NodeTest.h"
#include "zylui/drawbot/Drawbot.h"
#include "zylui/drawbot/SurfaceP.h"
#include "zylui/layout/UI_ArrangementView.h"
#include "zylui/layout/UI_Composite.h"
#include "zylui/layout/UI_GridView.h"
#include "zylui/ui/UI_LayoutView.h"

#include <functional>
#include <random>

namespace zylui::ui {
namespace {

// Does something whenever it gets a new size.
class Thing : public UI_SubView {
public:
    explicit Thing(std::function<void()> whenResized)
        : mWhenResized(std::move(whenResized))
    {
    }
    void measure(orrivan::extents_t& extents) override
    {
        extents.width() = 30;
        extents.height() = 20;
    }
    PointT<float> UI_GetRecommendedSize(drawbot::Drawbot*) const override { return {35, 20}; }

private:
    // The base class finishes first, because the callback may hide, move or remove this very view.
    void UI_SizeChanged(RectT<float> const& bounds) override
    {
        UI_SubView::UI_SizeChanged(bounds);
        mWhenResized();
    }
    std::function<void()> mWhenResized;
};

// Lays out its children, also those that come back.
class Column : public UI_Composite {
public:
    Column()
        : UI_Composite(orrivan::placeable_attributes_t::placement_column)
    {
    }

private:
    // The cast holds because Add and the move in DoAnything put nothing but Things into these
    // views. Inserting here covers a Thing that returns after its removal as well as a new one.
    void ChildAdded(boost::intrusive_ptr<UI_Node> child) override
    {
        UI_Composite::ChildAdded(child);
        orrivan::placeable_attributes_t wide;
        wide.axis[0].alignment = orrivan::align_lead_fill;
        insert(get_content_position(), wide, false, static_cast<Thing*>(child.get()));
    }
};

// Things move between views that lay them out in different ways, often while these are at it.
class DisorderTest : public NodeTest {
protected:
    // Gives 0 to count - 1, so count must not be 0.
    std::size_t Pick(std::size_t count) { return mRandom() % count; }

    // The kind is also the index in mViews. Slot 0 has to be the UI_ArrangementView, since other
    // code casts it without a check.
    boost::intrusive_ptr<UI_SubView> MakeView(std::size_t kind)
    {
        switch (kind) {
        case 0:
            return new UI_ArrangementView;
        case 1:
            return new Column;
        case 2:
            return new UI_GridView({200, 100});
        default:
            return new UI_LayoutView;
        }
    }

    // Overwrites the slot, so a former view has to be taken out of the window before.
    void Open(std::size_t kind)
    {
        mViews[kind] = MakeView(kind);
        mViews[kind]->UI_Show(true);
        window.ChildPushBack(mViews[kind]);
    }

    void LayOut(std::size_t kind)
    {
        // A callback during the layout may put a new view into this slot. The local pointer keeps
        // the old one alive until the layout is done.
        auto const view = mViews[kind];
        // From 100 to 199 wide and from 80 to 129 high, so the size usually changes and the Things
        // get resized.
        PointT<float> const size(
            100 + static_cast<float>(Pick(100)), 80 + static_cast<float>(Pick(50)));
        view->UI_SetLocalRectF({{0, 0}, size});
        // The column is measured before it is placed, the grid updates itself, and the other two
        // kinds go through AutoLayoutSubView with a Drawbot.
        if (auto* const column = dynamic_cast<Column*>(view.get())) {
            orrivan::extents_t extents;
            column->measure(extents);
            orrivan::place_data_t place;
            place.horizontal_slice().length = static_cast<Long32>(size.x);
            column->place(place);
        } else if (auto* const grid = dynamic_cast<UI_GridView*>(view.get())) {
            grid->UpdateGrid(manager.GetOSDrawSupplier());
        } else {
            drawbot::SurfaceP surface(manager.GetOSDrawSupplier(), 1, 1, true);
            drawbot::Drawbot drawbot(manager.GetOSDrawSupplier(), surface.GetMutableImpl());
            AutoLayoutSubView(view, &drawbot);
        }
    }

    void DoAnything()
    {
        // Counts down again on every way out, the early return included.
        struct Depth {
            explicit Depth(int& itsDepth)
                : depth(itsDepth)
            {
                ++depth;
            }
            ~Depth() { --depth; }
            int& depth;
        } const depth(mDepth);
        // The outermost call counts as 1, so three nested calls act and a fourth returns at once.
        if (mDepth > 3)
            return;

        auto const kind = Pick(std::size(mViews));
        // View and child are held here because the actions below may drop the last other reference
        // to them.
        auto const view = mViews[kind];
        auto const child =
            view->ChildSize() == 0 ? nullptr : view->ChildGet(Pick(view->ChildSize()));
        // 6 and 7 have no case of their own, so a quarter of the picks lay out the view.
        switch (Pick(8)) {
        case 0:
            if (child)
                child->UI_Show(child->UI_IsHidden());
            break;
        case 1:
            if (child)
                view->ChildRemove(child);
            break;
        case 2:
            if (child && dynamic_cast<Thing*>(child.get())) {
                view->ChildRemove(child);
                // The removal may set off a layout whose callbacks have already given the child a
                // new parent. It is pushed only if it is still free.
                if (!child->UI_GetParentContainer())
                    mViews[Pick(std::size(mViews))]->ChildPushBack(child);
            }
            break;
        case 3:
            // Acts on slot 0 whichever view was picked, with one of the type values 0 to 5.
            static_cast<UI_ArrangementView&>(*mViews[0])
                .SetArrangementType(static_cast<arrange::GroupArrangementType>(Pick(6)), nullptr);
            break;
        case 4:
            // One pick in 8 * 10 = 80 on average replaces a whole view, perhaps while it is being
            // laid out.
            if (Pick(10) == 0) {
                window.ChildRemove(view);
                Open(kind);
            }
            break;
        case 5:
            // Keeps the views small, though moved children may still bring one above 8.
            if (view->ChildSize() < 8)
                Add(view);
            break;
        default:
            LayOut(kind);
        }
    }

    void Add(boost::intrusive_ptr<UI_SubView> const& view)
    {
        // About one resize in three leads to a further change.
        boost::intrusive_ptr<Thing> const thing(new Thing([this] {
            if (Pick(3) == 0)
                DoAnything();
        }));
        // Binding, rect and visibility are set before the child joins the view, so a layout
        // started by the joining already finds them.
        thing->UI_SetLayoutBinding(Flags<unsigned char>(Pick(2) ? UI_SubView::kBindRightEdge : 0));
        thing->UI_SetLocalRectF({static_cast<float>(Pick(90)), 0, 30, 20});
        thing->UI_Show(true);
        view->ChildPushBack(thing);
    }

    TestWindow window;
    boost::intrusive_ptr<UI_SubView> mViews[4];
    // The fixed seed repeats the same sequence, so a failure can be reproduced.
    std::mt19937 mRandom{1};
    int mDepth = 0;
};

TEST_F(DisorderTest, ViewsStandWhateverTheirChildrenDo)
{
    for (std::size_t kind = 0; kind < std::size(mViews); ++kind)
        Open(kind);
    for (int i = 0; i < 5000; ++i)
        DoAnything();

    // Once all is quiet, the arrangement is in order again.
    mDepth = 3;
    // With the depth at 3, a DoAnything from a callback counts to 4 and returns, so nothing
    // disturbs the steps that follow.
    auto& view = static_cast<UI_ArrangementView&>(*mViews[0]);
    view.DeleteChildren();
    view.UI_Show(true);
    view.SetArrangementType(arrange::GroupArrangementType::Row, nullptr);
    Add(&view);
    Add(&view);
    view.UI_SetLocalRectF({0, 0, 300, 100});
    // In a row the second child begins where the first one ends.
    EXPECT_EQ(view.ChildGet(1)->UI_GetLocalRectF(true).Left(),
        view.ChildGet(0)->UI_GetLocalRectF(true).Right());
}

} // namespace
} // namespace zylui::ui
