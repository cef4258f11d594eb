#include "zylui/containers/ControlsLayout.h"

#include "support/ControlTest.h"
#include "support/RaisedCode.h"
#include "zylcore/proplist/Utils.h"
#include "zylui/containers/UI_ControlsContainer.h"
#include "zylui/controls/UI_TextButton.h"

#include <limits>

namespace zylui::controls {

using ::testing::ElementsAre;
using zylcore::proplist::PropList;
using Frames = std::vector<RectT<float>>;

namespace {

class ControlsLayoutTest : public ControlTest {
protected:
    boost::intrusive_ptr<UI_ControlsContainer> ShowContainer(Frames const& frames)
    {
        auto const shown = Show(new UI_ControlsContainer, {10, 10, 300, 200});
        for (RectT<float> const& frame : frames)
            Add<UI_TextButton>(*shown->GetContentView(), frame);
        return shown;
    }
    static Frames GetFrames(UI_ControlsContainer const& container)
    {
        Frames frames;
        ui::UI_SubView const& controls = *container.GetContentView();
        for (std::size_t i = 0; i < controls.ChildSize(); ++i)
            frames.push_back(controls.ChildGet(i)->UI_GetLocalRectF(true));
        return frames;
    }

    Frames const moved{{1, 2, 30, 40}, {50.5f, 6, 70, 8}, {9, 10, 11, 12}};
    Frames const start{{0, 0, 20, 20}, {40, 0, 20, 20}};
    boost::intrusive_ptr<UI_ControlsContainer> source = ShowContainer(moved);
    boost::intrusive_ptr<UI_ControlsContainer> target = ShowContainer(start);
};

} // namespace

TEST_F(ControlsLayoutTest, AnArrangementReturnsInAnotherContainer)
{
    source->SetScale({1.5f, 2});
    PropList layout;
    SaveControlsLayout(*source, layout);
    UTF8String xml;
    zylcore::proplist::utils::WritePropList(xml, layout);
    EXPECT_THAT(xml, ::testing::HasSubstr("class zylui::controls::UI_TextButton"));

    EXPECT_EQ(target->RestoreLayout(xml), PointT<float>(300, 200));
    EXPECT_EQ(target->GetScale(), PointT<float>(1.5f, 2));
    EXPECT_EQ(GetFrames(*target), (Frames{moved[0], moved[1]})); // it has no third control
}

TEST_F(ControlsLayoutTest, ABrokenFileChangesNothing)
{
    constexpr float kNone = std::numeric_limits<float>::quiet_NaN();
    constexpr char kVersion[] = "ZYL_ControlsLayout";
    constexpr char kData[] = "ZYL_ControlsLayout Data";

    struct {
        char const* name;
        std::function<void(PropList&)> spoil;
        int code;
    } const cases[] = {
        {"no arrangement", [&](PropList& list) { list.Clear(); }, 2},
        {"another version", [&](PropList& list) { list.SetValue(kVersion, UTF8String("1.1")); }, 3},
        {"a scale of 0",
            [&](PropList& list) {
                list.GetSubList(kData)->GetSubList("Scale")->SetValue("Y", 0.f);
            },
            2},
        {"no scale",
            [&](PropList& list) {
                list.GetSubList(kData)->GetSubList("Scale")->SetValue("X", kNone);
            },
            2},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        PropList layout;
        SaveControlsLayout(*source, layout);
        c.spoil(layout);
        EXPECT_EQ(RaisedCode([&] { RestoreControlsLayout(layout, *target); }), c.code);
        EXPECT_EQ(target->GetScale(), PointT<float>(1, 1));
        EXPECT_EQ(GetFrames(*target), start);
        EXPECT_TRUE(target->UI_IsShown());
    }
}

TEST_F(ControlsLayoutTest, AScaleThatIsTooMuchForTheContentIsTakenBack)
{
    target->SetContentRectF({0, 0, 300, 200});
    target->Update();
    PropList layout;
    SaveControlsLayout(*source, layout);
    layout.GetSubList("ZYL_ControlsLayout Data")->GetSubList("Scale")->SetValue("X", 3e38f);
    EXPECT_ANY_THROW(RestoreControlsLayout(layout, *target));
    EXPECT_EQ(target->GetScale(), PointT<float>(1, 1));
    EXPECT_EQ(GetFrames(*target), start);
}

TEST_F(ControlsLayoutTest, TakesWhatIsThere)
{
    PropList layout;
    SaveControlsLayout(*source, layout);
    PropList& controls = *layout.GetSubList("ZYL_ControlsLayout Data")->GetSubList("ControlList");
    controls.SetValue("ControlMax", ULong32(-1));
    zylcore::proplist::utils::WriteRectF32("ControlRect", *controls.GetSubList("Control-0"),
        {0, 0, std::numeric_limits<float>::infinity(), 0});
    RestoreControlsLayout(layout, *target);
    EXPECT_EQ(GetFrames(*target), (Frames{start[0], moved[1]}));

    PropList empty;
    empty.SetValue("ZYL_ControlsLayout", UTF8String("1.2"));
    EXPECT_EQ(RestoreControlsLayout(empty, *target), PointT<float>(0, 0));
    empty.NewSubList("ZYL_ControlsLayout Data");
    EXPECT_EQ(RestoreControlsLayout(empty, *target), PointT<float>(0, 0));
    EXPECT_EQ(GetFrames(*target), (Frames{start[0], moved[1]}));
}

} // namespace zylui::controls
