#include "zylui/specials/UI_TabStop.h"

#include "support/ControlTest.h"
#include "zylcore/text/Convert.h"
#include "zylui/ui/UI_Window.h"

#include <algorithm>
#include <cmath>
#include <set>
#include <sstream>

namespace zylui::controls {

namespace {

class Stops : public TabStopClientInterface {
public:
    TabStopInfo GetTabStop(int index) const override { return stops.at(std::size_t(index)); }
    void SetTabStop(int index, TabStopInfo stop) override
    {
        if (std::size_t(index) == stops.size())
            stops.push_back(stop);
        else
            stops.at(std::size_t(index)) = stop;
        onChange();
    }
    void RemoveTabStop(int index) override
    {
        stops.erase(stops.begin() + index);
        onRemove();
    }
    int GetTabStopCount() const override { return int(stops.size()); }
    float GetZoom() override { return zoom; }

    std::string AsText() const
    {
        std::ostringstream text;
        for (TabStopInfo const& stop : stops)
            text << "LCR"[stop.justification] << stop.position << ' ';
        return text.str();
    }

    std::vector<TabStopInfo> stops;
    float zoom = 1;
    std::function<void()> onChange = [] {};
    std::function<void()> onRemove = [] {};
};

class TabStopTest : public ControlTest {
protected:
    void DragTo(std::vector<PointT<float>> const& way)
    {
        MoveTo(*ruler, way.front());
        desk.Hold(VK_LBUTTON);
        for (auto const& point : way)
            MoveTo(*ruler, point);
        desk.Release(VK_LBUTTON);
    }
    HWND GetPopup() { return ruler->GetJustificationPopupWindow()->GetPlatformWindow(); }
    bool IsPopupShown() { return IsWindowVisible(GetPopup()); }

    boost::intrusive_ptr<Stops> client{new Stops};
    boost::intrusive_ptr<UI_TabStop> ruler = Show(new UI_TabStop(client), {20, 60, 300, 30});
};

} // namespace

TEST_F(TabStopTest, PressesSetStopsAndDragsMoveThem)
{
    ruler->SetJustificationTool(TabStopInfo::kJustifyRight);
    struct {
        char const* name;
        std::vector<PointT<float>> way;
        char const* stops;
    } const cases[] = {
        {"a new stop", {{50, 5}}, "R50 "},
        {"one that is near", {{57, 5}, {80, 5}}, "R80 "},
        {"one more", {{88, 5}}, "R80 R88 "},
        {"the first of two as near", {{84, 5}, {20, 5}}, "R20 R88 "},
        {"below the upper part", {{150, 20}, {170, 20}}, "R20 R88 "},
        {"out of the ruler", {{20, 5}, {30, 60}}, "R88 "},
        {"out and in again", {{88, 5}, {88, 80}, {100, 20}, {120, 25}}, "R120 "},
        {"straight down", {{120, 5}, {120, 80}}, ""},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        DragTo(c.way);
        EXPECT_EQ(client->AsText(), c.stops);
        EXPECT_TRUE(IsUpToDate());
    }
    client->zoom = 2;
    DragTo({{240, 5}, {200, 5}});
    EXPECT_EQ(client->AsText(), "R100 ");
}

TEST_F(TabStopTest, ADragGoesOnThoughTheClientKeepsItsStopsInOrder)
{
    client->onChange = [this] {
        std::stable_sort(client->stops.begin(), client->stops.end(),
            [](auto const& one, auto const& other) { return one.position < other.position; });
    };
    using Info = TabStopInfo;
    std::vector<Info> const before{
        {Info::kJustifyLeft, 50}, {Info::kJustifyCenter, 100}, {Info::kJustifyRight, 150}};
    for (bool const isCancelled : {false, true}) {
        client->stops = before;
        MoveTo(*ruler, {50, 5});
        desk.Hold(VK_LBUTTON);
        for (float x = 50; x <= 130; x += 5)
            MoveTo(*ruler, {x, 5});
        if (isCancelled)
            desk.Press(VK_ESCAPE);
        desk.Release(VK_LBUTTON);
        EXPECT_EQ(client->AsText(), isCancelled ? "L50 C100 R150 " : "C100 L130 R150 ");
    }
}

TEST_F(TabStopTest, EscapeTakesAPressBack)
{
    struct {
        char const* name;
        std::vector<PointT<float>> way;
    } const cases[] = {
        {"a new stop", {{150, 5}, {170, 5}}},
        {"below the upper part", {{50, 20}, {170, 20}}},
        {"moved", {{50, 5}, {60, 5}}},
        {"dragged out", {{50, 5}, {60, 80}}},
        {"out and in again", {{50, 5}, {60, 80}, {90, 5}}},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        client->stops = {{TabStopInfo::kJustifyCenter, 50}};
        MoveTo(*ruler, c.way.front());
        desk.Hold(VK_LBUTTON);
        for (auto const& point : c.way)
            MoveTo(*ruler, point);
        desk.Press(VK_ESCAPE);
        desk.Release(VK_LBUTTON);
        MoveTo(*ruler, {90, 5});
        EXPECT_EQ(client->AsText(), "C50 ");
    }

    // The client may lose stops in the middle of a drag.
    MoveTo(*ruler, {50, 5});
    desk.Hold(VK_LBUTTON);
    client->stops.clear();
    MoveTo(*ruler, {70, 5});
    MoveTo(*ruler, {70, 80});
    MoveTo(*ruler, {75, 5});
    desk.Release(VK_LBUTTON);
    EXPECT_EQ(client->AsText(), "");
}

TEST_F(TabStopTest, AStopThatIsDraggedOutTakesNoOtherWithIt)
{
    ruler->SetWantsKeyboardFocus(true);
    client->onRemove = [this] { // which marks the first stop
        ruler->UI_LoseKeyboardFocus();
        ruler->UI_GainKeyboardFocus(ui::kFocusRestored);
    };
    for (bool const isCancelled : {false, true}) {
        client->stops = {{TabStopInfo::kJustifyLeft, 50}, {TabStopInfo::kJustifyRight, 150}};
        MoveTo(*ruler, {150, 5});
        desk.Hold(VK_LBUTTON);
        MoveTo(*ruler, {150, 60});
        MoveTo(*ruler, {150, 80});
        if (isCancelled)
            desk.Press(VK_ESCAPE);
        desk.Release(VK_LBUTTON);
        EXPECT_EQ(client->AsText(), isCancelled ? "L50 R150 " : "L50 ");
    }
}

TEST_F(TabStopTest, KeysDoAllThatTheMouseDoes)
{
    client->stops = {{TabStopInfo::kJustifyRight, 200}, {TabStopInfo::kJustifyLeft, -1},
        {TabStopInfo::kJustifyLeft, 50}};
    ruler->SetWantsKeyboardFocus(true);
    auto const before = GetPicture();
    desk.Press(VK_TAB);
    EXPECT_NE(GetPicture(), before);
    struct {
        char const* name;
        std::vector<int> keys;
        char const* spoken;
        char const* stops;
    } const cases[] = {
        {"the first one to be seen", {}, "Left Tab 50", "R200 L-1 L50 "},
        {"moved", {VK_RIGHT, VK_RIGHT, VK_LEFT}, "Left Tab 51", "R200 L-1 L51 "},
        {"justified", {VK_SPACE}, "Center Tab 51", "R200 L-1 C51 "},
        {"the next one", {VK_DOWN, VK_DOWN}, "Right Tab 200", "R200 L-1 C51 "},
        {"round", {VK_SPACE}, "Left Tab 200", "L200 L-1 C51 "},
        {"another one", {VK_INSERT}, "Left Tab 210", "L200 L-1 C51 L210 "},
        {"none", {VK_DELETE, VK_DELETE, VK_DELETE, VK_DELETE}, "", "L-1 "},
        {"a new one", {VK_LEFT, VK_INSERT, VK_LEFT}, "Left Tab 0", "L-1 L0 "},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        for (int const key : c.keys)
            desk.Press(key);
        UTF16String value;
        ruler->Acc_GetValue(value);
        EXPECT_EQ(zylcore::utility::UTF16to8(value), c.spoken);
        EXPECT_EQ(client->AsText(), c.stops);
        EXPECT_TRUE(IsUpToDate());
    }

    // A stop that was clicked is the one that the keys move, wherever the mouse goes.
    client->stops = {{TabStopInfo::kJustifyLeft, 50}, {TabStopInfo::kJustifyLeft, 100}};
    Click(*ruler, {100, 5});
    MoveTo(*ruler, {250, 100});
    desk.Press(VK_RIGHT, {VK_SHIFT});
    for (int const key : {VK_INSERT, VK_DELETE, VK_LEFT})
        desk.Press(key, {VK_CONTROL}); // which are the host's
    EXPECT_EQ(client->AsText(), "L50 L110 ");
    client->stops[1].position = 1000; // far outside
    desk.Press(VK_LEFT);
    EXPECT_EQ(client->AsText(), "L50 L999 ");
    EXPECT_FALSE(IsPopupShown());
}

TEST_F(TabStopTest, AClientThatEndsThePressOfANewStopKeepsItsOthers)
{
    client->stops = {{TabStopInfo::kJustifyLeft, 50}};
    MoveTo(*ruler, {50, 5});
    client->stops = {{TabStopInfo::kJustifyCenter, 150}}; // none is under the mouse any more
    client->onChange = [this] { desk.SwitchAway(); };
    desk.Hold(VK_LBUTTON);
    desk.Release(VK_LBUTTON);
    EXPECT_EQ(client->AsText(), "C150 L50 ");
}

TEST_F(TabStopTest, APopupChoosesTheJustification)
{
    for (float const scale : {1.f, 1.5f, 2.f}) {
        SCOPED_TRACE(scale);
        SetScale(*ruler, scale);
        client->stops = {{TabStopInfo::kJustifyLeft, 50}};
        Click(*ruler, {50, 5});
        ASSERT_TRUE(IsPopupShown());
        RECT place;
        GetWindowRect(GetPopup(), &place);
        EXPECT_NEAR(place.right - place.left, 56 * scale, 1);
        EXPECT_EQ(place.left, POINT(OnScreen(*ruler, {22, 0})).x);
        auto const shot = desk.GetScreenshot(GetPopup());
        EXPECT_EQ(
            shot.At(shot.width - 1, shot.height - 1), ui::ToPixel(ui::GetColor(ui::kColorRuler)));
        EXPECT_EQ(shot.At(1, 1), ui::ToPixel(ui::GetColor(ui::kColorListHighlight)));

        desk.Click({place.left + int(45 * scale), place.top + int(8 * scale)});
        EXPECT_EQ(client->AsText(), "R50 ");
        EXPECT_FALSE(IsPopupShown());
    }
}

TEST_F(TabStopTest, ThePopupGoesWithTheMouse)
{
    client->stops = {{TabStopInfo::kJustifyLeft, 50}, {TabStopInfo::kJustifyLeft, 100}};
    auto const open = [&] {
        MoveTo(*ruler, {10, 5});
        MoveTo(*ruler, {50, 5});
        desk.Advance(3000);
        return IsPopupShown();
    };
    EXPECT_TRUE(open());
    MoveTo(*ruler, {100, 5}); // to the next stop
    EXPECT_TRUE(IsPopupShown());
    MoveTo(*ruler, {100, -8}); // into it
    desk.Advance(1000);
    EXPECT_TRUE(IsPopupShown());
    MoveTo(*ruler, {250, -40});
    desk.Advance(1000);
    EXPECT_FALSE(IsPopupShown());

    MoveTo(*ruler, {50, 5}); // left before its time
    MoveTo(*ruler, {50, 60});
    desk.Advance(3000);
    EXPECT_FALSE(IsPopupShown());

    EXPECT_TRUE(open());
    desk.SwitchAway();
    desk.Advance(1000);
    EXPECT_FALSE(IsPopupShown());
    desk.SwitchBack();

    EXPECT_TRUE(open());
    Click(*content, {5, 290});
    EXPECT_FALSE(IsPopupShown());

    desk.Click(OnScreen(*ruler, {200, 5}), 1, VK_RBUTTON); // for a menu
    EXPECT_EQ(client->stops.size(), 2u);

    EXPECT_TRUE(open());
    HWND const popup = GetPopup();
    content->ChildRemove(ruler);
    desk.Run(); // it might be back at once
    EXPECT_FALSE(IsWindowVisible(popup));
    ruler = nullptr;
    EXPECT_FALSE(IsWindow(popup));
}

TEST_F(TabStopTest, AStopIsMarkedNoLongerThanThePopupIsOpen)
{
    client->stops = {{TabStopInfo::kJustifyLeft, 50}};
    auto const before = GetPicture();
    for (PointT<float> const place : {PointT<float>(250, 100), {32, -8}}) { // elsewhere, or left
        Click(*ruler, {50, 5});
        EXPECT_TRUE(IsPopupShown());
        EXPECT_NE(GetPicture(), before);
        Click(*ruler, place);
        EXPECT_FALSE(IsPopupShown());
        MoveTo(*ruler, {250, 100});
        EXPECT_EQ(GetPicture(), before);
    }
}

TEST_F(TabStopTest, ThePopupClosesWithItsWindow)
{
    client->stops = {{TabStopInfo::kJustifyLeft, 50}};
    MoveTo(*ruler, {50, 5});
    desk.Advance(1000);
    EXPECT_TRUE(IsPopupShown());
    desk.Press(VK_F4, {VK_MENU});
    desk.Advance(1000);
    EXPECT_FALSE(IsPopupShown());
}

TEST_F(TabStopTest, PaintsAtAnyZoomAndSize)
{
    client->stops = {{TabStopInfo::kJustifyCenter, 50}, {TabStopInfo::kJustifyLeft, -1}};
    auto const paint = [&] {
        content->UI_InvalidateAll();
        return GetPicture();
    };
    auto const normal = paint();
    for (float const zoom : {0.f, -1.f, std::nanf(""), HUGE_VALF}) {
        client->zoom = zoom;
        EXPECT_EQ(paint(), normal) << zoom;
    }
    for (float const zoom : {1e-30f, 0.3f, 3.f, 1e30f}) {
        client->zoom = zoom;
        EXPECT_NE(paint(), normal) << zoom;
    }
    for (RectT<float> const& frame : {RectT<float>(0, 0, 1e9f, 30), {0, 0, 300, 5}, {0, 0, 1, 1}}) {
        ruler->UI_SetLocalRectF(frame);
        paint();
    }
    ruler->SetClientInterface(nullptr);
    Click(*ruler, {0, 0});
    EXPECT_EQ(client->stops.size(), 2u);
}

TEST_F(TabStopTest, WhichWayAStopRunsIsSeenWithTheFocus)
{
    client->stops = {{TabStopInfo::kJustifyLeft, 50}, {TabStopInfo::kJustifyLeft, 150}};
    ruler->UI_GainKeyboardFocus(ui::kFocusMouse); // which marks the first one
    for (TabStopInfo& stop : client->stops) {
        std::set<std::vector<std::uint32_t>> looks;
        for (auto const justification :
            {TabStopInfo::kJustifyLeft, TabStopInfo::kJustifyCenter, TabStopInfo::kJustifyRight}) {
            stop.justification = justification;
            ruler->UI_InvalidateAll();
            looks.insert(GetPicture());
        }
        EXPECT_EQ(looks.size(), 3u) << stop.position;
    }
}

TEST_F(TabStopTest, APartThatIsPaintedAgainLooksAsBefore)
{
    auto const whole = GetPicture();
    for (Long32 right = 1; right < 60; ++right) {
        RectT<Long32> const part(0, 0, right, 60);
        ruler->UI_Invalidate(&part, Flags<ULong32>());
        EXPECT_EQ(GetPicture(), whole) << right;
    }
}

TEST_F(TabStopTest, AStopStaysWhereItWasDraggedWhenTheClientMakesItsRulerAnew)
{
    client->stops = {{TabStopInfo::kJustifyLeft, 50}};
    MoveTo(*ruler, {50, 5});
    desk.Hold(VK_LBUTTON);
    client->onChange = [this] { content->ChildRemove(ruler); };
    MoveTo(*ruler, {70, 5});
    desk.Release(VK_LBUTTON);
    EXPECT_EQ(client->AsText(), "L70 ");
}

TEST_F(TabStopTest, MayBeRemovedByItsClient)
{
    for (bool const inDrag : {false, true}) {
        SCOPED_TRACE(inDrag);
        client = new Stops;
        ruler = Show(new UI_TabStop(client), {20, 60, 300, 30});
        Stops& stops = *std::exchange(client, nullptr); // the ruler has the last reference
        MoveTo(*ruler, {50, 5});
        auto const remove = [this] {
            ruler->SetClientInterface(nullptr);
            content->ChildRemove(std::exchange(ruler, nullptr));
        };
        if (!inDrag)
            stops.onChange = remove;
        desk.Hold(VK_LBUTTON);
        if (inDrag) {
            stops.onChange = remove;
            MoveTo(*ruler, {70, 5});
        }
        desk.Release(VK_LBUTTON);
        EXPECT_EQ(ruler, nullptr);
    }
}

} // namespace zylui::controls
