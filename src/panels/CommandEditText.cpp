#include "CommandEditText.h"

#include "zylui/panels/ConsoleView.h"
#include "zylui/ui/KeyboardEvent.h"

#include <utility>

namespace zylui::sharedui {
namespace {

ULong32 GetKey(ui::KeyboardEvent const& event)
{
    return event.GetCode().GetValue(/*withKeypadBit=*/false);
}

bool IsReturn(ULong32 key)
{
    return key == ui::kKeyCodeEnter || key == ui::kKeyCodeNumEnter;
}

} // namespace

CommandEditText::CommandEditText(ConsoleView* console)
    : UI_TextEdit(
        Flags<ULong32>(controls::kEditTextFlag_Multiline | controls::kEditTextFlag_TabToParent))
    , mConsole(console)
    , mKeyFilter(ui::UI_NodeManager::Get(), this)
{
    SetFinishesOnEnter(false);
}

CommandEditText::~CommandEditText() = default;

// Sees each press in the program. A key that was pressed elsewhere may be let go of here.
bool CommandEditText::UI_DoPreKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event)
{
    bool const isHere = target->UI_IsChildOf(*this);
    if (event.IsActionKeyDown())
        mPressedKey = isHere ? GetKey(event) : 0;
    // A line break would replace a command that is selected.
    return isHere && !event.IsActionKeyUp() && IsReturn(GetKey(event));
}

bool CommandEditText::UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event)
{
    if (event.IsActionKeyUp() && std::exchange(mPressedKey, 0) == GetKey(event)
        && HandleRelease(GetKey(event)))
        return true;
    return UI_TextEdit::UI_DoKeyboardEvent(target, event);
}

bool CommandEditText::HandleRelease(ULong32 key)
{
    boost::intrusive_ptr<CommandEditText> const keepAlive(this);
    if (key == ui::kKeyCodeUpArrow) {
        mConsole->GotoPreviousCommand();
    } else if (key == ui::kKeyCodeDownArrow) {
        mConsole->GotoNextCommand();
    } else if (IsReturn(key)) {
        mConsole->ProcessCommand(WithoutLineEnds(GetValue()));
        SetValue(UTF16String());
    } else {
        return false;
    }
    return true;
}

} // namespace zylui::sharedui
