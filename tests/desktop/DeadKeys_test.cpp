#include "RealDeskTest.h"
#include "zylcore/text/Convert.h"
#include "zylui/entry/UI_TextEdit.h"
#include "zylui/ui/OS_TopLevelViewContainer.h"

namespace zylui::controls {

using DeadKeysTest = RealDeskTest;

// Dead keys wait for a letter. With the space bar they type their accent alone.
TEST_F(DeadKeysTest, TypeIntoAField)
{
    utility::StartupShutdownGdiPlus const gdiplus;
    ui::TestNodeManager manager;
    ui::TestWindow window({100, 100, 300, 60});
    boost::intrusive_ptr<ui::OS_TopLevelViewContainer> const content(
        new ui::OS_TopLevelViewContainer(/*doubleBuffered=*/false));
    boost::intrusive_ptr<UI_TextEdit> const field(new UI_TextEdit);
    window.ChildPushBack(content);
    content->UI_SetLocalRectF({0, 0, 300, 60});
    content->UI_Show(true);
    content->ChildPushBack(field);
    field->UI_SetLocalRectF({20, 20, 200, 22});
    field->UI_Show(true);
    window.UI_Show(true);
    window.UI_Activate();

    struct {
        char const* layout;
        char const* keys; // by X's numbers
        wchar_t const* typed;
    } const cases[] = {
        {"us intl", "48 65", L"'"}, {"us intl", "49 65", L"`"}, {"us intl", "48 26", L"é"},
        {"br", "48 65", L"~"}, {"de", "49 65", L"^"},
        {"us", "48", L"'"}, // and as it was for who comes next
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.layout);
        Run(std::string("setxkbmap ") + c.layout);
        field->SetValue({});
        field->UI_GainKeyboardFocus(ui::kFocusMouse);
        Run("xdotool key " + std::string(c.keys));
        EXPECT_TRUE(Await([&] { return field->GetValue() == c.typed; }))
            << zylcore::utility::UTF16to8(field->GetValue());
    }
}

} // namespace zylui::controls
