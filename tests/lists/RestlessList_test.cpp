/*
 * Random input and random changes by the owner are thrown at a UI_ListBox, and two different
 * promises are checked after them. RestlessListTest does two acts at a time and then compares what
 * is painted, at five scales and with a fixed seed. AnsweredListTest lets callbacks from the list
 * and its items change the list again, and then checks that the rows lie one below the other
 * without gaps. Both draw their acts from tables of lambdas, of which just the chosen one runs.
 */
#include "support/ControlTest.h"
#include "support/PaintAgain.h"
#include "support/RandomSeed.h"
#include "zylcore/objects/ScIncDec.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/entry/UI_TextEdit.h"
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
        // The origin falls on 10 to 13, which fractional scales can put between pixels: 11 at a
        // scale of 1.25 is 13.75.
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
    // Needs a list that is not empty, or the remainder would divide by zero. Act keeps to this by
    // removing items only while more than 15 are left.
    unsigned long long PickItem() { return random() % list->CountItems(); }
    // The list is 205 by 190, but the places go up to 214 and 199, so some lie just beyond its
    // right or bottom edge.
    POINT PickPlace() { return OnScreen(*list, {float(Pick(215)), float(Pick(200))}); }

    void Scroll() // by the owner, who does not wait for the picture
    {
        list->GetScrollView()->OffsetScroll(
            {0, float(Pick(80) - 40)}, nullptr, nullptr, /*updateNow=*/Pick(2) == 0);
    }

    void DragThumb()
    {
        UI_ScrollBar const& bar = *list->GetScrollView()->GetScrollBarY();
        // The pointer must be on the thumb before the button goes down, or the press would reach
        // something else.
        MoveTo(bar, bar.GetThumbRect().GetCenter());
        desk.Hold(VK_LBUTTON);
        for (int i = 0; i < 3; ++i)
            desk.MoveTo(PickPlace());
        desk.Release(VK_LBUTTON);
    }

    void CoverOrUncover()
    {
        // A button that is still there when the test turns from 40 to 800 items stays, since only
        // the list is removed then.
        if (mAbove) {
            content->ChildRemove(mAbove);
            mAbove = nullptr;
        } else {
            mAbove = Show(new UI_TextButton, {float(Pick(200)), float(Pick(190)), 50, 20});
        }
    }

    void Zoom()
    {
        // Each axis gets 1, 1.25, 1.5 or 1.75 on its own, so the picture may be stretched.
        PointT<float> const scale(1 + float(Pick(4)) / 4, 1 + float(Pick(4)) / 4);
        list->GetScrollView()->SetScale(Pick(2) == 0 ? scale : PointT<float>(1, 1));
    }

    void Act()
    {
        // Each entry has the same chance and draws its further numbers when it runs. SetDisabled
        // gets true in one of four cases, so a disabled list soon wakes again.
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

    // The seed is fixed, so a failing step can be found again, and each scale starts with the same
    // numbers.
    std::mt19937 random{11};
    boost::intrusive_ptr<UI_ListBox> list;

private:
    boost::intrusive_ptr<UI_TextButton> mAbove;
};

TEST_P(RestlessListTest, ShowsWhatItWouldIfAllWerePaintedAnew)
{
    for (int const count : {40, 800}) {
        Fill(count);
        // The rounds go on with the same list, so a scale or a selection that one leaves behind is
        // there for the next.
        for (int i = 0; i < 100; ++i) {
            Act();
            Act(); // perhaps before the first is painted
            ASSERT_TRUE(ShowsEveryChange(desk, window.GetPlatformWindow()))
                << count << " items, step " << i;
        }
        // Fill puts a new list into the pointer, so the old one has to leave the content first.
        content->ChildRemove(list);
    }
}
INSTANTIATE_TEST_SUITE_P(, RestlessListTest, testing::Values(1.f, 1.25f, 1.5f, 1.75f, 2.f));

// People click and scroll at random, and the owner answers much of what he hears of the selection
// and of the items' sizes with another change.
class AnsweredListTest : public ControlTest {
protected:
    // The callbacks lead to Answer, which needs mRandom and the flags. They are set in the body,
    // when all members exist, although list is declared before those.
    AnsweredListTest()
    {
        list->Init();
        list->SetSupportMultipleSelections(true);
        list->SetItemSelectedCallback(Callback([this] { Answer(); }));
        Fill();
    }

    std::size_t Choose(std::size_t count) { return mRandom() % count; }
    bool Toss() { return Choose(2) == 0; }
    UI_ListBox::ItemP MakeItem()
    {
        auto const item = list->CreateItem(L"Clip " + std::to_wstring(Choose(30)));
        // Installed before the item joins the list, so that a size it gets on the way in is heard,
        // too.
        item->UI_InstallSizeChangedNotifyFunction(Callback([this] { Answer(); }));
        if (Choose(8) == 0)
            Add<UI_TextEdit>(*item, {30, 0, 40, 14});
        return item;
    }
    void Fill()
    {
        // Answers may come in between and insert, remove or even fill again, so the list need not
        // have 20 items afterwards.
        list->ClearItems();
        for (int i = 0; i < 20; ++i)
            list->AppendItem(MakeItem());
    }
    void Resize(ui::UI_SubView& view, float least)
    {
        RectT<float> const frame = view.UI_GetLocalRectF(true);
        view.UI_SetLocalRectF({frame.GetOrigin(), {80.f + Choose(80), least + Choose(20)}});
    }

    void Change()
    {
        // May be the count itself, one past the last item. RemoveItem is then asked for an item
        // that does not exist, and changes that need an item turn to the list instead. Half of it
        // hits an item unless the list is empty: with 20 items, 20 gives 10.
        auto const place = Choose(list->CountItems() + 1);
        auto const item = list->GetItem(place); // or none
        std::function<void()> const changes[] = {
            [&] { list->InsertItem(place, MakeItem()); },
            [&] {
                list->InsertItemSet(ULong32(place), {MakeItem(), MakeItem()});
            },
            [&] { list->RemoveItem(place); },
            [&] { Choose(8) ? list->RemoveItem(place / 2) : Fill(); },
            [&] { item ? Resize(*item, 10) : Resize(*list, 90); },
            [&] { item ? list->SelectItem(item, Toss(), Toss()) : Resize(*list, 90); },
            [&] { item ? void(item->UI_LocalToGlobalF(PointT<float>())) : list->SetRowHeight(15); },
            [&] {
                list->GetScrollView()->OffsetScroll({0, 30}, nullptr, nullptr, Toss());
            },
        };
        changes[Choose(std::size(changes))]();
    }
    void Answer()
    {
        // A change may cause further callbacks, and so further answers. Three may be nested, since
        // a fourth finds mAnswering at 3, and just one call in twelve goes on at all.
        if (mIsCalm || mAnswering > 2 || Choose(12) > 0)
            return;
        zylcore::utility::ScIncDec<int> const answering(&mAnswering);
        Change();
    }

    void Act()
    {
        constexpr int kKeys[] = {VK_UP, VK_DOWN, VK_HOME, VK_END, VK_TAB, VK_RETURN, 'C'};

        // Read anew because a change may have altered it. Resize keeps the list at least 80 by 90,
        // so neither Choose below gets a zero.
        auto const size = list->UI_GetLocalRectF(false).GetSize();
        PointT<float> const point(Choose(std::size_t(size.x)), Choose(std::size_t(size.y)));
        std::function<void()> const actions[] = {
            [&] { desk.Press(kKeys[Choose(std::size(kKeys))]); },
            [&] { Click(*list, point); },
            [&] { MoveTo(*list, point); },
            [&] { desk.Wheel(Toss() ? 1 : -1); },
            [&] { Change(); },
        };
        actions[Choose(std::size(actions))]();
    }

    void Check()
    {
        // Must come first, as a new layout can call Answer, which might otherwise change the items
        // while they are measured.
        mIsCalm = true;
        list->UpdateSize(list->UI_GetLocalRectF(false)); // nothing changes any more
        desk.Run();
        // Each item must begin exactly where the one before it ended: heights of 15, 29 and 15
        // mean tops of 0, 15 and 44. An empty list passes.
        float top = 0;
        for (unsigned i = 0; i < list->CountItems(); ++i) {
            RectT<float> const frame = list->GetItem(i)->UI_GetLocalRectF(true);
            ASSERT_EQ(frame.Top(), top) << i;
            top = frame.Bottom();
        }
        // Not reached when an assertion fails, as that leaves the method. The loop in the test
        // then stops through HasFailure.
        mIsCalm = false;
    }

    boost::intrusive_ptr<UI_ListBox> const list =
        Show(new UI_ListBox(false, false, /*trackHighlight=*/true, false), {10, 10, 120, 100});

private:
    std::mt19937 mRandom{GetRandomSeed()};
    int mAnswering = 0;
    bool mIsCalm = false;
};

TEST_F(AnsweredListTest, OwnersMayAnswerWhateverTheyHear)
{
    for (int round = 0; round < 1000 && !HasFailure(); ++round) {
        SCOPED_TRACE(round);
        Act();
        Check();
    }
}

} // namespace
