#pragma once

#include "zylui/entry/UI_TextEdit.h"

namespace zylui::sharedui {

class ConsoleView;

// The command line of a console: Return runs it, the arrows bring back commands from before.
class CommandEditText : public controls::UI_TextEdit {
public:
    explicit CommandEditText(ConsoleView* console);
    ~CommandEditText() override;

    // UI_Node
    bool UI_DoPreKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event) override;

private:
    void Run();

    ConsoleView* mConsole; // which it lies in
    ui::UI_NodeManager::AddAndRemoveKeyboardEventFilterNode const mKeyFilter;
};

UTF16String WithoutLineEnds(UTF16String text); // wherever they stand

} // namespace zylui::sharedui
