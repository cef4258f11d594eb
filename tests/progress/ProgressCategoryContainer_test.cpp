/*
 * Checks which notices a ProgressCategoryContainer sends about categories and items, and in what
 * order. Listeners write them into heard as "+" or "-" with the titles, and HearAll runs the desk
 * before it takes the list, so that waiting notices are included. The last test swaps in counting
 * listeners and removes items on a second thread.
 */
#include "support/ProgressTest.h"
#include "zylcore/text/Convert.h"

#include <atomic>
#include <map>
#include <thread>

namespace zylui::utility {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class ProgressCategoryContainerTest : public ProgressTest {
protected:
    ProgressCategoryContainerTest()
    {
        auto const onCategory = [this](std::string const& what) {
            // The text is captured by value because the callback outlives the call that makes it.
            return mHeard.Add([this, what](auto const& subject) {
                heard.push_back(what + zylcore::utility::UTF16to8(subject->GetTitle()));
            });
        };
        auto const onItem = [this](std::string const& what) {
            return mHeard.Add([this, what](auto const& parent, auto const& subject) {
                heard.push_back(what + zylcore::utility::UTF16to8(parent->GetTitle()) + '/'
                    + zylcore::utility::UTF16to8(subject->GetTitle()));
            });
        };
        container.SetContainerChangedNotificationFxn(onCategory("+"), onCategory("-"));
        container.SetCategoryChangedNotificationFxn(onItem("+"), onItem("-"));
    }

    std::vector<std::string> HearAll()
    {
        desk.Run();
        return PopHeard();
    }

private:
    // As a member of the derived class, it is destroyed before the inherited heard that the
    // callbacks write to.
    Connections mHeard;
};

TEST_F(ProgressCategoryContainerTest, TellsOfEachCategoryOnce)
{
    HearAll();
    auto const rendering = container.GetOrCreateProgressCategory("Rendering");
    // Names are compared with regard to case, so this makes a second category.
    auto const other = container.GetOrCreateProgressCategory(L"rendering");
    EXPECT_EQ(rendering, category);
    EXPECT_NE(other, category);
    container.RemoveProgressCategory(category);
    // A repeated removal is accepted and sends no second notice.
    container.RemoveProgressCategory(category);
    EXPECT_THAT(HearAll(), ElementsAre("+rendering", "-Rendering"));
    EXPECT_NE(container.GetOrCreateProgressCategory(L"Rendering"), category);
}

TEST_F(ProgressCategoryContainerTest, RemovesDoneJobsWhereverTheyAre)
{
    auto const uploads = container.GetOrCreateProgressCategory(L"Uploads");
    auto const stopped = uploads->CreateProgressItem(L"Film");
    // It has the same title as item, so the checks below show that removal goes by the object and
    // not by its title.
    auto const again = category->CreateProgressItem(L"Scene 1");
    EXPECT_FALSE(container.HasDoneJobs());
    // Reaching 1 of 1 makes a job done, just as being stopped does.
    item->SetProgress(1, 1, L"");
    stopped->SetProgressState(ProgressItem::kProgressStateStopped);
    EXPECT_TRUE(container.HasDoneJobs());
    HearAll();

    container.RemoveDoneJobs();
    EXPECT_FALSE(container.HasDoneJobs());
    EXPECT_THAT(category->GetProgressItems(), ElementsAre(again));
    container.RemoveProgressItem(again);
    container.RemoveProgressItem(again);
    EXPECT_THAT(
        HearAll(), ElementsAre("-Rendering/Scene 1", "-Uploads/Film", "-Rendering/Scene 1"));
}

// What the listeners have heard at the end is what there is.
TEST_F(ProgressCategoryContainerTest, RemovalsNeverOvertakeTheirAdditions)
{
    std::map<ProgressItem const*, int> shown;
    auto const count = [&](int step) {
        return Callback([&shown, step](auto const&, auto const& subject) {
            int& times = shown[subject.get()];
            // An addition must find 0 and a removal 1, so a removal that arrives first fails here.
            EXPECT_EQ(times, step > 0 ? 0 : 1);
            times += step;
        });
    };
    ProgressCategoryContainer::ItemFunction const added = count(1);
    ProgressCategoryContainer::ItemFunction const removed = count(-1);
    container.SetCategoryChangedNotificationFxn(added, removed);
    // Clears away the fixture's item, so that the counts concern only the 2000 made below.
    container.RemoveProgressItem(item);
    desk.Run();
    shown.clear();

    std::atomic<bool> isOver{false};
    std::thread cleaner([&] {
        while (!isOver)
            container.RemoveDoneJobs();
    });
    std::vector<boost::intrusive_ptr<ProgressItem>> kept; // so that no address comes twice
    for (int i = 0; i < 2000; ++i) {
        kept.push_back(category->CreateProgressItem(L""));
        // From here the cleaner may remove the item, even while the notice of its addition is
        // still waiting.
        kept.back()->SetProgressState(ProgressItem::kProgressStateStopped);
    }
    isOver = true;
    cleaner.join();
    // Catches items stopped after the cleaner's last pass.
    container.RemoveDoneJobs();
    desk.Run();
    // The callbacks refer to the local shown, which ends before the fixture's container does.
    added->clear();
    removed->clear();
    for (auto const& [subject, times] : shown)
        EXPECT_EQ(times, 0);
    // With all counts back at 0, this proves that no item went unheard.
    EXPECT_EQ(shown.size(), 2000u);
}

} // namespace
} // namespace zylui::utility
