#include "zylui/popups/UI_PopupButton.h"

#include "support/PopupTest.h"

namespace zylui::controls {

class UI_PopupButtonTest : public PopupTest {
protected:
    void Choose(int key)
    {
        WaitUntilPopupsReopen();
        Click(*button);
        desk.Press(key);
        desk.Press(VK_RETURN);
    }

    boost::intrusive_ptr<UI_PopupButton> button = ShowPopup<UI_PopupButton>();
};

TEST_F(UI_PopupButtonTest, GivesTheSameCommandAgain)
{
    Choose(VK_END);
    Choose(VK_END);
    EXPECT_EQ(TakeHeard(),
        (Heard{"begin", "changed 2", "continue", "finish", "begin", "changed 2", "continue",
            "finish"}));

    button->SetPreShowMenuCallback({}); // then it is a popup like others
    Choose(VK_END);
    EXPECT_EQ(TakeHeard(), (Heard{"begin", "cancel"}));
}

} // namespace zylui::controls
