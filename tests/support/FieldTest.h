#pragma once

#include "support/ControlTest.h"
#include "zylcore/text/Convert.h"
#include "zylui/entry/UI_TextEdit.h"

#include <cstdlib>

namespace zylui::controls {

// Fields that are worked as people do it, with what their owner hears.
class FieldTest : public ControlTest {
protected:
    // Writes each message with the text that the owner then reads, such as "continue ab".
    template <class Field> void Listen(Field& field)
    {
        auto const write = [this, &field](std::string const& what) {
            std::string const text = zylcore::utility::UTF16to8(field.GetValue());
            heard.push_back(text.empty() ? what : what + " " + text);
        };
        field.NotifyWhenChangedInteractively(
            Callback([=](UI_InteractiveControlChangedMessage* message) {
                char const* const names[] = {"begin", "continue", "finish", "cancel"};
                write(names[message->GetChangeMessage()]);
            }));
        field.NotifyWhenChanged(Callback([=] { write("changed"); }));
    }
    void ListenToEnd(UI_TextEdit& field)
    {
        field.NotifyWhenEditEnds(Callback([this](TextEditSessionEnd end, UI_TextEdit*) {
            char const* const names[] = {"by enter", "by escape", "by leaving"};
            heard.push_back(names[end]);
        }));
    }

    // "1,000.5" as it is written in the language of the test run, which is English or German
    static UTF16String Translate(UTF16String text)
    {
        char const* const language = std::getenv("LC_ALL");
        bool const isGerman = language && std::string(language) == "de_DE";
        for (wchar_t& unit : text) {
            if (isGerman && (unit == L'.' || unit == L','))
                unit = unit == L'.' ? L',' : L'.';
        }
        return text;
    }

    // What stands in the middle of the field
    static PointT<float> GetTextOf(ui::UI_Node const& field)
    {
        return field.UI_GetLocalRectF(false).GetCenter();
    }
    void ClickText(ui::UI_Node const& field) { Click(field, GetTextOf(field)); }
};

} // namespace zylui::controls
