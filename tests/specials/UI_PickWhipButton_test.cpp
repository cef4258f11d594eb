#include "zylui/specials/UI_PickWhipButton.h"

#include "support/ControlTest.h"
#include "support/DropArea.h"
#include "zylui/ui/OS_ReceiveData.h"
#include "zylui/ui/OS_SendData.h"

#include <stdexcept>

namespace zylui::controls {

using namespace datatransfer;
using ::testing::ElementsAre;

namespace {

// Takes the text that is dropped on it.
class LinkView : public ui::HeardView {
public:
    using HeardView::HeardView;

    bool UI_WantsDragDropEvents() const override { return true; }
    bool UI_HandleDragOver(PointT<float>, OS_ReceiveData&, Long32& effect) override
    {
        effect = kDropEffectLink;
        return true;
    }
    bool UI_HandleDragEnter(PointT<float> point, OS_ReceiveData& data, Long32& effect) override
    {
        return UI_HandleDragOver(point, data, effect);
    }
    bool UI_HandleDrop(PointT<float>, OS_ReceiveData& data, Long32& effect) override
    {
        UTF16String text;
        data.GetAsText(text);
        Write("linked " + std::string(text.begin(), text.end()));
        effect = kDropEffectLink;
        onDrop();
        return true;
    }

    std::function<void()> onDrop = [] {};
};

class PickWhipTest : public ControlTest {
protected:
    PickWhipTest()
    {
        whip->NotifyPutSendData(Callback([this](auto const& button, OS_SendDataBase* data) {
            EXPECT_EQ(button, whip);
            data->PutText(L"layer");
            onPut();
        }));
        link->UI_SetLocalRectF({200, 100, 100, 50});
        link->UI_Show(true);
        content->ChildPushBack(link);
        desk.Run();
    }

    // Where the line is, other than in the window's own picture
    std::size_t CountLinePixels()
    {
        auto const now = GetPicture();
        std::size_t count = 0;
        for (std::size_t i = 0; i < now.size(); ++i)
            count += now[i] != plain[i];
        return count;
    }

    // Drags from the button over the points. What shows on the way is looked at with each timer.
    void Drag(
        std::vector<PointT<float>> const& points, std::function<void()> const& onWay = [] {})
    {
        MoveTo(*whip, {8, 8});
        plain = GetPicture();
        for (auto const& point : points) {
            desk.Later([this, point] {
                MoveTo(*content, point);
                desk.Advance(40);
            });
            desk.Later(onWay); // after the timer
        }
        desk.Later([this] { desk.Release(VK_LBUTTON); });
        desk.Hold(VK_LBUTTON);
    }

    boost::intrusive_ptr<UI_PickWhipButton> whip = Show(new UI_PickWhipButton, {20, 20, 16, 16});
    boost::intrusive_ptr<LinkView> link{new LinkView("link", heard)};
    std::function<void()> onPut = [] {};
    std::vector<std::uint32_t> plain;
    DropArea const dropArea{window};
};

} // namespace

TEST_F(PickWhipTest, DragsALineToWhatItLinks)
{
    std::vector<std::size_t> lines;
    Drag({{100, 28}, {220, 28}, {220, 120}}, [&] {
        EXPECT_EQ(UI_PickWhipBase::GetActive(), whip.get());
        lines.push_back(CountLinePixels());
    });
    EXPECT_THAT(PopHeard(), ElementsAre("linked layer"));
    ASSERT_EQ(lines.size(), 3u);
    EXPECT_NEAR(double(lines[0]), 3 * 72, 20);
    EXPECT_NEAR(double(lines[1]), 3 * 192, 20); // the last line is gone
    EXPECT_EQ(UI_PickWhipBase::GetActive(), nullptr);
    MoveTo(*whip, {8, 8});
    EXPECT_EQ(CountLinePixels(), 0u);
}

TEST_F(PickWhipTest, SpringsBackWhenNothingTakesTheLine)
{
    struct {
        char const* name;
        PointT<float> end;
        bool shift;
        DWORD least, most; // milliseconds
    } const cases[] = {
        {"linked", {220, 120}, false, 0, 100},
        {"dropped nowhere", {100, 200}, false, 192, 400},
        {"slowly", {100, 200}, true, 19200, 19500},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        if (c.shift)
            desk.Hold(VK_SHIFT);
        DWORD end = 0;
        Drag({c.end}, [&] { end = GetTickCount(); });
        DWORD const lasted = GetTickCount() - end;
        if (c.shift)
            desk.Release(VK_SHIFT);
        EXPECT_GE(lasted, c.least);
        EXPECT_LE(lasted, c.most);
        MoveTo(*whip, {8, 8});
        EXPECT_EQ(CountLinePixels(), 0u);
    }
}

TEST_F(PickWhipTest, LeavesTheScreenAndTheCursorAsTheyWere)
{
    auto const getShowCount = [] {
        ShowCursor(TRUE);
        return ShowCursor(FALSE);
    };
    int const shown = getShowCount();
    Drag({{100, 28}, {110, 28}}, [&] {
        UI_PickWhipBase& active = *UI_PickWhipBase::GetActive();
        active.SuspendFeedback();
        active.SuspendFeedback();
        EXPECT_EQ(CountLinePixels(), 0u);
        active.ResumeFeedback();
        active.ResumeFeedback();
        EXPECT_GT(CountLinePixels(), 100u);
        EXPECT_EQ(getShowCount(), shown - 1);
    });
    EXPECT_EQ(getShowCount(), shown);
    MoveTo(*whip, {8, 8});
    EXPECT_EQ(CountLinePixels(), 0u);
}

TEST_F(PickWhipTest, LeavesNoDotWhereItBegins)
{
    Drag({{28, 28}, {100, 28}}); // from its middle, where people wait a moment
    MoveTo(*whip, {8, 8});
    EXPECT_EQ(CountLinePixels(), 0u);
}

TEST_F(PickWhipTest, StartsNothingOtherwise)
{
    desk.Click(OnScreen(*whip, {8, 8}), 1, VK_RBUTTON);
    whip->SetDisabled(true);
    onPut = [] { FAIL(); };
    Click(*whip);
}

TEST_F(PickWhipTest, EndsWhateverTheOwnerDoes)
{
    onPut = [] { throw std::runtime_error("no data"); };
    MoveTo(*whip, {8, 8});
    desk.Hold(VK_LBUTTON);
    desk.Release(VK_LBUTTON);
    EXPECT_EQ(UI_PickWhipBase::GetActive(), nullptr);

    onPut = [this] { desk.Release(VK_LBUTTON); }; // in a dialog, say
    MoveTo(*whip, {8, 8});
    desk.Hold(VK_LBUTTON);
    MoveTo(*link, {5, 5});
    EXPECT_EQ(UI_PickWhipBase::GetActive(), nullptr);
    EXPECT_THAT(PopHeard(), ::testing::IsEmpty());

    onPut = [] {};
    link->onDrop = [this] {
        content->ChildRemove(whip);
        whip = nullptr;
    };
    Drag({{220, 120}});
    EXPECT_THAT(PopHeard(), ElementsAre("linked layer"));
    EXPECT_EQ(whip, nullptr);
    EXPECT_EQ(UI_PickWhipBase::GetActive(), nullptr);
}

TEST_F(PickWhipTest, ShowsTheCursorThatASubclassHasHidden)
{
    class Whip : public UI_PickWhipBase {
    public:
        PointT<float> GetCurrentStart() const override { return {30, 30}; }
        void BeginFeedback() override
        {
            UI_PickWhipBase::BeginFeedback();
            EnableCursor(false);
            mFeedbackOn = true;
        }
    };
    auto const getShowCount = [] {
        ShowCursor(true);
        return ShowCursor(false);
    };
    int const shown = getShowCount();
    Whip own;
    own.BeginFeedback();
    own.SuspendFeedback();
    EXPECT_EQ(getShowCount(), shown);
}

} // namespace zylui::controls
