#include "support/ControlTest.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/layout/UI_Composite.h"

namespace zylui::ui {
namespace {

using orrivan::placeable_attributes_t;

// Labelled buttons in a column
class Form : public UI_Composite {
public:
    Form()
        : UI_Composite(placeable_attributes_t::placement_column)
    {
    }

    orrivan::forest_iterator AddRow(std::initializer_list<UI_SubView*> nodes)
    {
        placeable_attributes_t row;
        row.placement = placeable_attributes_t::placement_row;
        row.own_space = false;
        mRows.push_back(std::make_unique<stub_t>());
        auto const position =
            insert(get_content_position(), row, /*is_container=*/true, mRows.back().get());
        for (UI_SubView* const node : nodes) {
            node->UI_Show(true);
            ChildPushBack(node);
            insert(position, {}, /*is_container=*/false, node);
        }
        return position;
    }

private:
    std::vector<std::unique_ptr<stub_t>> mRows;
};

class CompositeTest : public controls::ControlTest {
protected:
    static boost::intrusive_ptr<controls::UI_StaticText> MakeLabel(wchar_t const* text)
    {
        boost::intrusive_ptr<controls::UI_StaticText> const label(new controls::UI_StaticText);
        label->SetValue(text);
        return label;
    }
};

TEST_F(CompositeTest, IsEmptyAtFirst)
{
    boost::intrusive_ptr<UI_Composite> const composite(new UI_Composite);
    orrivan::extents_t extents;
    composite->measure(extents);
    EXPECT_EQ(extents.width(), 0);
    EXPECT_TRUE(extents.vertical_slice().guide_set.empty());

    orrivan::place_data_t data;
    data.horizontal_slice() = {50, 10, {2, 3}, {}};
    data.vertical_slice() = {20, 5, {1, 1}, {}};
    composite->place(data);
    EXPECT_EQ(composite->UI_GetLocalRectF(true), RectT<float>(10, 5, 50, 20));
}

TEST_F(CompositeTest, AFormLinesUpTheFirstTime)
{
    auto const form = Show(new Form, {0, 0, 300, 200});
    auto const label = MakeLabel(L"Name:");
    boost::intrusive_ptr<controls::UI_TextButton> const button(new controls::UI_TextButton);
    button->SetText(L"Choose");
    auto const other = MakeLabel(L"A longer one:");
    form->AddRow({label.get(), button.get()});
    auto const row = form->AddRow({other.get()});

    orrivan::extents_t extents;
    form->measure(extents);
    float const first = label->UI_GetLocalRectF(true).Top();
    form->measure(extents);
    EXPECT_EQ(label->UI_GetLocalRectF(true).Top(), first);
    EXPECT_GT(other->UI_GetLocalRectF(true).Top(), button->UI_GetLocalRectF(true).Top());

    zylcore::Long32 const height = extents.height();
    form->set_visible(row, false);
    form->measure(extents);
    EXPECT_LT(extents.height(), height);

    form->ChildRemove(button);
    content->ChildPushBack(button);
    button->UI_SetLocalRectF({200, 150, 50, 20});
    form->measure(extents);
    EXPECT_EQ(button->UI_GetLocalRectF(true).Left(), 200) << "it is in another panel now";
}

} // namespace
} // namespace zylui::ui
