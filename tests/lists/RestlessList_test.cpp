#include "support/ControlTest.h"
#include "support/PaintAgain.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/lists/UI_ListBox.h"
#include "zylui/sliders/UI_ScrollBar.h"

#include <functional>
#include <random>

namespace {

using namespace zylui;
using namespace zylui::controls;

// People scroll a list in all ways, and its owner changes it meanwhile. The parts that are painted
// must look as if all were painted anew.
class RestlessListTest : public ControlTest, public testing::WithParamInterface<float> {
protected:
    RestlessListTest()
    {
        manager.SetScaleMatrix({{0, 0}, {GetParam(), GetParam()}});
        window.UI_SetGlobalStructureRect({0, 0, 600, 500});
        content->UI_SetLocalRectF({0, 0, 600, 500});
    }

    void Fill(int count)
    {
        list = Show(new UI_ListBox(/*horizontal=*/false, /*showCheckbox=*/Pick(2) == 0,
                        /*trackHighlight=*/Pick(2) == 0, /*wrap=*/false),
            {10.f + float(Pick(4)), 10.f + float(Pick(4)), 205, 190});
        list->Init();
        list->SetSupportMultipleSelections(true);
        list->SetDisplaysDivider(Pick(2) == 0);
        list->SetRowHeight(float(14 + Pick(10)));
        UI_ListBox::ItemSet items;
        for (int i = 0; i < count; ++i) // some of them lines
            items.push_back(list->CreateItem(i % 9 ? L"Clip " + std::to_wstring(i) : L""));
        list->AppendItemSet(items);
        desk.Run();
    }

    int Pick(int count) { return static_cast<int>(random() % unsigned(count)); }
    unsigned long long PickItem() { return random() % list->CountItems(); }
    POINT PickPlace() { return OnScreen(*list, {float(Pick(215)), float(Pick(200))}); }

    void Scroll() // by the owner, who does not wait for the picture
    {
        list->GetScrollView()->OffsetScroll(
            {0, float(Pick(80) - 40)}, nullptr, nullptr, /*updateNow=*/Pick(2) == 0);
    }

    void DragThumb()
    {
        UI_ScrollBar const& bar = *list->GetScrollView()->GetScrollBarY();
        MoveTo(bar, bar.GetThumbRect().GetCenter());
        desk.Hold(VK_LBUTTON);
        for (int i = 0; i < 3; ++i)
            desk.MoveTo(PickPlace());
        desk.Release(VK_LBUTTON);
    }

    void CoverOrUncover()
    {
        if (mAbove) {
            content->ChildRemove(mAbove);
            mAbove = nullptr;
        } else {
            mAbove = Show(new UI_TextButton, {float(Pick(200)), float(Pick(190)), 50, 20});
        }
    }

    void Zoom()
    {
        PointT<float> const scale(1 + float(Pick(4)) / 4, 1 + float(Pick(4)) / 4);
        list->GetScrollView()->SetScale(Pick(2) == 0 ? scale : PointT<float>(1, 1));
    }

    void Act()
    {
        std::function<void()> const acts[] = {
            [&] { desk.Wheel(Pick(5) - 2); },
            [&] { desk.Wheel(Pick(2) == 0 ? 1 : -1); },
            [&] { desk.Press(Pick(2) == 0 ? VK_UP : VK_DOWN); },
            [&] { desk.Press(Pick(2) == 0 ? VK_PRIOR : VK_END); },
            [&] { desk.MoveTo(PickPlace()); },
            [&] { desk.Click(PickPlace()); },
            [&] { DragThumb(); },
            [&] { Scroll(); },
            [&] { desk.Advance(Pick(900)); },
            [&] { list->SelectItem(PickItem(), /*replace=*/Pick(2) == 0, /*select=*/true); },
            [&] { list->HighlightItem(PickItem()); },
            [&] { list->GetItem(PickItem())->SetCheckboxState(kCheckboxMixed); },
            [&] { list->SetDisabled(Pick(4) == 0); },
            [&] { CoverOrUncover(); },
            [&] { Zoom(); },
            [&] { list->CountItems() > 15 ? list->RemoveItem(PickItem()) : void(); },
        };
        acts[Pick(std::size(acts))]();
    }

    std::mt19937 random{11};
    boost::intrusive_ptr<UI_ListBox> list;

private:
    boost::intrusive_ptr<UI_TextButton> mAbove;
};

TEST_P(RestlessListTest, ShowsWhatItWouldIfAllWerePaintedAnew)
{
    for (int const count : {40, 800}) {
        Fill(count);
        for (int i = 0; i < 100; ++i) {
            Act();
            Act(); // perhaps before the first is painted
            ASSERT_TRUE(ShowsEveryChange(desk, window.GetPlatformWindow()))
                << count << " items, step " << i;
        }
        content->ChildRemove(list);
    }
}
INSTANTIATE_TEST_SUITE_P(, RestlessListTest, testing::Values(1.f, 1.25f, 1.5f, 1.75f, 2.f));

} // namespace
