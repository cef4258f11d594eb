#include "support/DialogTest.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/dialogs/ZYLAboutDlog.h"

namespace zylui::sharedui {
namespace {

class AboutTest : public ui::OpenDialogTest {
protected:
    boost::intrusive_ptr<ZYLAboutDlog> Make()
    {
        boost::intrusive_ptr<ZYLAboutDlog> const about(
            new ZYLAboutDlog(manager.GetResourceManager(), L"SP_Info_Xl_N", {2, 4}, L"", supplier,
                content.get(), ui::NodeClassFactory(), /*offsetFromArchive=*/false));
        controls = new ui::UI_SubView;
        controls->UI_SetLocalRectF({4, 4, 20, 16});
        button = Add<controls::UI_TextButton>(*controls, {0, 0, 10, 10});
        button->SetWantsKeyboardFocus(true);
        button->NotifyWhenChanged(OnMessage("button"));
        about->SetCustomChildNode(controls);
        return about;
    }

    boost::intrusive_ptr<ui::UI_SubView> controls;
    boost::intrusive_ptr<controls::UI_TextButton> button;
};

TEST_F(AboutTest, ItsControlsLieOverThePictureAtEachScale)
{
    auto const about = Make();
    for (float const scale : {1.f, 2.f, 1.5f}) {
        manager.SetScaleMatrix({{0, 0}, {scale, scale}});
        RectT<Long32> const frame = about->UI_GetGlobalStructureRect();
        EXPECT_EQ(frame.GetSize(), PointT<Long32>(Long32(32 * scale), Long32(32 * scale)));
        EXPECT_EQ(frame.GetCenter(), PointT<Long32>(960, 540));
        EXPECT_EQ(PointToWholePixels(controls->UI_LocalToGlobalF({0, 0})) - frame.GetOrigin(),
            PointT<Long32>(Long32(6 * scale), Long32(8 * scale)));
    }
}

TEST_F(AboutTest, ClosesWithItsControls)
{
    struct {
        char const* name;
        std::function<void()> answer;
        ui::UI_Dialog::Response response;
    } const cases[] = {
        {"a press on the picture",
            [this] {
                Click(*controls, {-3, -3});
            },
            ui::UI_DialogViewContainer::kResponseNone},
        {"a press beside the controls",
            [this] {
                Click(*controls, {15, 12});
            },
            ui::UI_DialogViewContainer::kResponseNone},
        {"Return", [this] { desk.Press(VK_RETURN); }, ui::UI_DialogViewContainer::kResponseOK},
        {"Escape", [this] { desk.Press(VK_ESCAPE); }, ui::UI_DialogViewContainer::kResponseCancel},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        auto const about = Make();
        EXPECT_FALSE(controls->UI_AreAllParentsVisible());
        InDialog([&] {
            EXPECT_TRUE(controls->UI_AreAllParentsVisible());
            c.answer();
        });
        CloseInTheEnd();
        about->RunModal();
        EXPECT_EQ(about->GetResponse(), c.response);
        EXPECT_FALSE(controls->UI_AreAllParentsVisible());
        EXPECT_EQ(GetActiveWindow(), window.GetPlatformWindow());
        desk.Run();
    }
}

TEST_F(AboutTest, ItsControlsTakeClicksAndKeys)
{
    auto const about = Make();
    InDialog([this] { desk.Press(VK_TAB); });
    InDialog([this] { desk.Press(VK_SPACE); });
    InDialog([this] { Click(*button); });
    InDialog([this] { desk.Press(VK_ESCAPE); });
    CloseInTheEnd();
    about->RunModal();
    EXPECT_EQ(PopHeard(), (std::vector<std::string>{"button", "button"}));
}

TEST_F(AboutTest, ItsControlsMayComeFromAnArchive)
{
    boost::intrusive_ptr<ZYLAboutDlog> const about(new ZYLAboutDlog(manager.GetResourceManager(),
        L"SP_Info_Xl_N", {0, 0}, L"UI_ProgressDialog", supplier, content.get(),
        ui::NodeClassFactory(), /*offsetFromArchive=*/true));
    about->SetCustomChildNode(new ui::UI_SubView); // comes too late
    EXPECT_TRUE(about->UI_IsChild(about->GetNodeForID("CancelButton")));
    EXPECT_EQ(about->GetNodeForID("OKButton"), nullptr);
    EXPECT_FALSE(about->UI_IsChild(content));
}

} // namespace
} // namespace zylui::sharedui
