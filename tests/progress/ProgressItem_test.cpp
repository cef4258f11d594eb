#include "support/ProgressTest.h"
#include "zylcore/text/Convert.h"

#include <thread>

namespace zylui::utility {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class ProgressItemTest : public ProgressTest {
protected:
    ProgressItem::ChangedFunction Listen(std::string const& name)
    {
        return Callback([this, name](auto const&, UTF16String const& status) {
            heard.push_back(name + zylcore::utility::UTF16to8(status));
        });
    }
};

TEST_F(ProgressItemTest, IsCompleteWhenTheValueIsTheMaximumOrItStopped)
{
    struct {
        char const* name;
        float value, maximum;
        ProgressItem::ProgressState state;
        bool isComplete;
    } const cases[] = {
        {"on its way", 5, 10, ProgressItem::kProgressStateRunning, false},
        {"there", 10, 10, ProgressItem::kProgressStateRunning, true},
        {"beyond", 10.5f, 10, ProgressItem::kProgressStateNone, false},
        {"the maximum stays", 10, -1, ProgressItem::kProgressStateNone, true},
        {"without a total", 0, 0, ProgressItem::kProgressStateNone, false},
        {"stopped", 1, 10, ProgressItem::kProgressStateStopped, true},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        item->SetProgressState(c.state);
        item->SetProgress(c.value, c.maximum, L"");
        EXPECT_EQ(item->IsComplete(), c.isComplete);
    }
}

TEST_F(ProgressItemTest, StartsWithTheFirstProgress)
{
    item->SetStatusMessage(L"In the queue");
    EXPECT_FALSE(item->GetStartTime().IsValid());
    item->SetProgress(0, 10, L"");
    OS_Time const start = item->GetStartTime();
    desk.Advance(1000);
    item->SetProgress(1, 10, L"");
    EXPECT_TRUE(start.IsValid());
    EXPECT_EQ(item->GetStartTime() - start, 0);
}

TEST_F(ProgressItemTest, ListenersHearEachReportWithItsOwnMessage)
{
    item->SetProgressItemChangedNotificationFxn(Listen("first "));
    std::thread([&] {
        item->SetProgressItemChangedNotificationFxn(Listen("second "));
        item->SetProgress(1, 2, L"one");
        item->SetStatusMessage(L"two");
    }).join();
    EXPECT_THAT(PopHeard(), IsEmpty());
    desk.Run();
    EXPECT_THAT(PopHeard(), ElementsAre("first one", "second one", "first two", "second two"));
}

TEST_F(ProgressItemTest, ListenersMayLeaveWhileOthersFail)
{
    auto const leaving = Listen("leaving");
    item->SetProgressItemChangedNotificationFxn(Callback([&](auto const&, auto&&) {
        leaving->clear();
        throw std::runtime_error("broken");
    }));
    item->SetProgressItemChangedNotificationFxn(leaving);
    item->SetProgressItemChangedNotificationFxn(Listen("staying"));
    item->SetStatusMessage(L"");
    desk.Run();
    EXPECT_THAT(PopHeard(), ElementsAre("staying"));
}

// One thread clears up while a listener does the same with its own finished job.
TEST_F(ProgressItemTest, ListenersMayRemoveTheItemWhileOtherThreadsDo)
{
    item->SetProgressItemChangedNotificationFxn(Callback([&](auto const&, auto&&) {
        std::thread([&] { container.RemoveDoneJobs(); }).join();
        container.RemoveProgressItem(item);
    }));
    item->SetProgress(1, 1, L"");
    desk.Run();
    EXPECT_THAT(category->GetProgressItems(), IsEmpty());
}

TEST_F(ProgressItemTest, WhatItsFunctionsHoldDiesOnTheMainThread)
{
    struct Panel : ui::UI_SubView {
        ~Panel() override { EXPECT_TRUE(zylcore::threads::CurrentThreadIsMainThread()); }
    };
    auto const makeFunction = [] {
        return [panel = boost::intrusive_ptr<Panel>(new Panel)](auto&&...) { return true; };
    };
    item->SetProgressItemChangedNotificationFxn(Callback(makeFunction()));
    item->SetProgressItemCancelationNotificationFxn(makeFunction());
    item->SetProgressItemPauseResumeNotificationFxn(makeFunction());
    std::thread([&] {
        item->SetProgressItemCancelationNotificationFxn({}); // the old one dies
        ProgressCategoryContainer::GetInstance().RemoveProgressItem(item);
        item = nullptr;
    }).join();
    desk.Run();
}

TEST_F(ProgressItemTest, AsksTheJobToStop)
{
    EXPECT_TRUE(item->DoCancelProgress());
    item->SetProgressItemCancelationNotificationFxn([](auto) { return false; });
    EXPECT_FALSE(item->DoCancelProgress());
    std::thread([&] { EXPECT_TRUE(item->DoCancelProgress()); }).join(); // asks nobody
}

TEST_F(ProgressItemTest, PausesAsTheJobAnswers)
{
    using Item = ProgressItem;
    struct {
        char const* name;
        Item::ProgressState before, wanted, answer, after;
        bool isAsked;
    } const cases[] = {
        {"pauses", Item::kProgressStateNone, Item::kProgressStatePaused, Item::kProgressStatePaused,
            Item::kProgressStatePaused, true},
        {"refuses to go on", Item::kProgressStatePaused, Item::kProgressStateRunning,
            Item::kProgressStatePaused, Item::kProgressStatePaused, true},
        {"is paused already", Item::kProgressStatePaused, Item::kProgressStatePaused,
            Item::kProgressStateRunning, Item::kProgressStatePaused, false},
        {"is asked nothing", Item::kProgressStatePaused, Item::kProgressStateNone,
            Item::kProgressStateRunning, Item::kProgressStatePaused, false},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        bool isAsked = false;
        item->SetProgressState(c.before);
        item->SetProgressItemPauseResumeNotificationFxn([&](auto, Item::ProgressState& state) {
            isAsked = true;
            state = c.answer;
        });
        Item::ProgressState state = c.wanted;
        item->DoPauseOrResumeProgress(state);
        EXPECT_EQ(isAsked, c.isAsked);
        EXPECT_EQ(item->GetProgressState(), c.after);
    }
}

} // namespace
} // namespace zylui::utility
