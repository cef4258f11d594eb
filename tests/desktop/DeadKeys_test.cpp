#include "RealControlTest.h"
#include "zylcore/text/Convert.h"
#include "zylui/entry/UI_TextEdit.h"

namespace zylui::controls {

using DeadKeysTest = RealControlTest;

// Dead keys wait for a letter. Where none follows that goes with them, they type their accent
// alone.
TEST_F(DeadKeysTest, TypeIntoAField)
{
    auto const field = Show(new UI_TextEdit, {20, 20, 200, 22});
    struct {
        char const* layout;
        char const* keys; // by X's numbers
        wchar_t const* typed;
    } const cases[] = {
        {"us intl", "48 65", L"'"}, {"us intl", "49 65", L"`"}, {"us intl", "48 26", L"é"},
        {"br", "48 65", L"~"}, {"de", "49 65", L"^"}, {"us intl", "40 32 57 48 28", L"don't"},
        {"us intl", "48 113 38", L"a'"}, // an arrow
        {"us intl", "38 48 22 38", L"aa"}, // Backspace takes it back
        {"us", "48", L"'"}, // and as it was for who comes next
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.layout);
        Run(std::string("setxkbmap ") + c.layout);
        field->Acc_PutValue(L"");
        field->UI_GainKeyboardFocus(ui::kFocusMouse);
        Run("xdotool key " + std::string(c.keys));
        EXPECT_TRUE(Await([&] { return field->GetValue() == c.typed; }))
            << zylcore::utility::UTF16to8(field->GetValue());
    }
}

} // namespace zylui::controls
