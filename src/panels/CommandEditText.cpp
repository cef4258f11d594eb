#include "CommandEditText.h"

#include "zylui/panels/ConsoleView.h"
#include "zylui/ui/KeyboardEvent.h"

namespace zylui::sharedui {

CommandEditText::CommandEditText(ConsoleView* console)
    : UI_TextEdit(
        Flags<ULong32>(controls::kEditTextFlag_Multiline | controls::kEditTextFlag_TabToParent))
    , mConsole(console)
    , mKeyFilter(ui::UI_NodeManager::Get(), this)
{
    SetFinishesOnEnter(false);
    NotifyWhenChangedInteractively(
        Callback([this] { SetValue(WithoutLineEnds(GetValue())); })); // of a line that was pasted
}

CommandEditText::~CommandEditText() = default;

// Sees keys before the text does, into which Return would put a line break. What counts is the
// press: other keys may still be down, or go down before the release.
bool CommandEditText::UI_DoPreKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event)
{
    if (event.IsActionKeyUp() || !target->UI_IsChildOf(*this))
        return false;
    ULong32 const key = event.GetCode().GetValue(/*withKeypadBit=*/false);
    bool const isPress = event.IsActionKeyDown();
    if (key == ui::kKeyCodeEnter || key == ui::kKeyCodeNumEnter) {
        if (isPress && !event.IsRepeat())
            Run();
        return true;
    }
    if (isPress && key == ui::kKeyCodeUpArrow)
        mConsole->GotoPreviousCommand();
    else if (isPress && key == ui::kKeyCodeDownArrow)
        mConsole->GotoNextCommand();
    else
        return false;
    return true;
}

void CommandEditText::Run()
{
    UTF16String const command = GetValue();
    SetValue(UTF16String()); // what people type meanwhile belongs to the next one
    GoOnFromHere();
    mConsole->ProcessCommand(command);
}

} // namespace zylui::sharedui
