#pragma once

#include "support/ControlTest.h"
#include "zylcore/text/Convert.h"
#include "zylui/entry/UI_TextEdit.h"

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
            MakeMessageHandler<UI_InteractiveControlChangedMessage>([=](auto* message) {
                char const* const names[] = {"begin", "continue", "finish", "cancel"};
                write(names[message->GetChangeMessage()]);
            }));
        field.NotifyWhenChanged(OnMessage([=] { write("changed"); }));
    }
    void ListenToEnd(UI_TextEdit& field)
    {
        field.NotifyWhenEditEnds(boost::make_shared<UI_TextEdit::EditEndCallback::element_type>(
            [this](TextEditSessionEnd end, UI_TextEdit*) {
                char const* const names[] = {"by enter", "by escape", "by leaving"};
                heard.push_back(names[end]);
            }));
    }

    // What stands in the middle of the field
    static PointT<float> GetTextOf(ui::UI_Node const& field)
    {
        return field.UI_GetLocalRectF(false).GetCenter();
    }
    void ClickText(ui::UI_Node const& field) { Click(field, GetTextOf(field)); }
};

} // namespace zylui::controls
