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
    if (event.IsActionKeyDown())
        mPressedKey = target->UI_IsChildOf(*this) ? GetKey(event) : 0;
    return false;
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
    switch (key) {
    case ui::kKeyCodeUpArrow:
        mConsole->GotoPreviousCommand();
        return true;
    case ui::kKeyCodeDownArrow:
        mConsole->GotoNextCommand();
        return true;
    case ui::kKeyCodeEnter:
    case ui::kKeyCodeNumEnter:
        mConsole->ProcessCommand(WithoutLineEnds(GetValue()));
        SetValue(UTF16String());
        return true;
    default:
        return false;
    }
}

} // namespace zylui::sharedui
