#include "support/DialogTest.h"
#include "zylui/dialogs/UI_TearOffDialog.h"

namespace zylui::controls {
namespace {

class TearOffDialogTest : public ui::OpenDialogTest {
protected:
    void Open(std::size_t tools)
    {
        for (std::size_t i = 0; i < tools; ++i) {
            buttons.emplace_back(new UI_ImageRadioButton);
            buttons.back()->SetDrawsLikeAButton(true);
            buttons.back()->SetImageSupplyFunction(Supply(GetIcon()));
        }
        palette = new UI_TearOffDialog(Callback([this](TearOffDialogCloseMessage* message) {
            heard.push_back(message->IsClosing_() ? "closing" : "open");
            palette.reset();
        }),
            OnMessage("tool"), {150, 150}, supplier, L"", buttons, content.get(), false, false,
            false);
        palette->UI_Show(true);
    }

    UI_TearOffDialog::TearOffTools buttons;
    boost::intrusive_ptr<UI_TearOffDialog> palette;
};

TEST_F(TearOffDialogTest, ItsRowOfToolsFillsItAtEachScale)
{
    for (float const scale : {1.f, 1.5f, 2.f}) {
        SCOPED_TRACE(scale);
        manager.SetScaleMatrix({{0, 0}, {scale, scale}});
        buttons.clear();
        Open(3);
        EXPECT_EQ(palette->UI_GetLocalRect(false).GetSize(),
            PointT<Long32>(static_cast<Long32>(3 * 22 * scale), static_cast<Long32>(22 * scale)));
        palette.reset();
    }
}

TEST_F(TearOffDialogTest, StaysOpenUntilItsCloseBoxIsPressed)
{
    Open(2);
    Click(*buttons[1]);
    EXPECT_EQ(PopHeard(), std::vector<std::string>{"tool"});
    EXPECT_EQ(buttons[1]->GetValue(), kRadioOn);
    palette->SetTools(buttons); // the same ones
    Click(*buttons[0]);
    EXPECT_EQ(PopHeard(), std::vector<std::string>{"tool"});

    desk.Press(VK_ESCAPE);
    EXPECT_TRUE(palette->UI_IsShown());
    desk.Press(VK_F4, {VK_MENU});
    EXPECT_EQ(PopHeard(), std::vector<std::string>{"closing"});
    EXPECT_EQ(manager.GetModalWindow(), nullptr);
}

} // namespace
} // namespace zylui::controls
