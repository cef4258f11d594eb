/*
 * Checks how a place to drop becomes a parent and a row to insert behind, and which of the dragged
 * rows count. The fixture nests a few rows without a tree, and both tests hand opened, the list of
 * rows in view, to RowDrop, which needs their order and levels for its answers.
 */
#include "zylui/lists/RowDrop.h"

#include "support/NodeTest.h"

namespace zylui::controls {

namespace {

struct OpenRow : UI_MultiColumnTreeRow {
    OpenRow()
        : UI_MultiColumnTreeRow(/*isOpen=*/true, nullptr)
    {
    }
    using UI_MultiColumnTreeRow::AppendChildRow;
    using UI_MultiColumnTreeRow::Close;
};

// A B(C(D) E) F(closed: G H)
class RowDropTest : public ::testing::Test {
protected:
    using Row = boost::intrusive_ptr<OpenRow>;

    RowDropTest()
    {
        b->AppendChildRow(c);
        c->AppendChildRow(d);
        b->AppendChildRow(e);
        f->AppendChildRow(g);
        f->AppendChildRow(h);
        f->Close();
        for (Row const& row : {f, e, b, a})
            top.Insert(row, nullptr);
    }

    Row a{new OpenRow}, b{new OpenRow}, c{new OpenRow}, d{new OpenRow}, e{new OpenRow},
        f{new OpenRow}, g{new OpenRow}, h{new OpenRow};
    SiblingRows top;
    // Made while top is still empty, so it must follow top instead of copying it.
    OpenedRows const opened{top};
};

} // namespace

TEST_F(RowDropTest, AGapLiesInARow)
{
    // A gap is named by the place of the row above it and, if need be, a level. Place 3 is d: {3}
    // stays in c behind d, while {3, 1} means level 1, in b behind c.
    struct {
        char const* name;
        RowDrop drop;
        TreeRowP parent, after;
    } const cases[] = {
        {"onto a row", {f, {}}, f, nullptr},
        {"before all", {nullptr, {-1}}, nullptr, nullptr},
        {"behind a row", {nullptr, {0}}, nullptr, a},
        {"behind an open row", {nullptr, {1}}, b, nullptr},
        {"behind the last one in a row", {nullptr, {3}}, c, d},
        {"that, but a level up", {nullptr, {3, 1}}, b, c},
        {"and another one", {nullptr, {4, 0}}, nullptr, b},
        {"behind a closed row", {nullptr, {5}}, nullptr, f},
        {"nowhere", {}, nullptr, nullptr},
    };
    for (auto const& [name, drop, parent, after] : cases) {
        SCOPED_TRACE(name);
        auto const goal = drop.GetGoal(opened);
        EXPECT_EQ(goal.parent, parent);
        EXPECT_EQ(goal.after, after);
    }
}

TEST_F(RowDropTest, DraggedRowsKeepTheirOrderAndWhatIsInThem)
{
    EXPECT_EQ(RowDrop::GetBranches({f.get(), d.get(), e.get(), b.get(), a.get()}, opened),
        TreeRows({a, b, f}));
    // Rows hidden in a closed one count, too.
    EXPECT_EQ(RowDrop::GetBranches({g.get(), h.get(), e.get()}, opened), TreeRows({e, g, h}));
    EXPECT_TRUE(RowDrop::IsDragged(d, {a.get(), b.get()}));
    EXPECT_FALSE(RowDrop::IsDragged(f, {a.get(), b.get()}));
}

} // namespace zylui::controls
