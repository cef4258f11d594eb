#pragma once

#include "ui/InputHooks.h"
#include "zylui/automation/KeyboardAction.h"
#include "zylui/automation/MenuAction.h"
#include "zylui/automation/MouseAction.h"
#include "zylui/utility/OS_Time.h"

#include <optional>

namespace zylui::automateui {

// Makes actions of what people do.
class Recording final : public ui::InputWatcher {
public:
    std::deque<boost::intrusive_ptr<Action>> const& GetActions() const { return mActions; }

    void RecordMenuBar(boost::intrusive_ptr<ui::OS_Window> const& window, ULong32 command);

    // InputWatcher. A press and its release become a click, and quick clicks one with a count.
    void RecordMouse(ui::UI_Node& node, ui::MouseEvent const& event) override;
    void RecordKey(ui::UI_Node* focus, ui::KeyboardEvent const& event) override;
    void RecordWindowMessage(
        ui::OS_Window& window, UINT message, WPARAM wParam, LPARAM lParam) override;
    void RecordPopupMenu(utility::OS_Menu const& menu, ULong32 command) override;
    void RecordEditMenu(UINT command) override;
    void RecordDialogAnswer(UTF16String const& answer) override;

private:
    using KeyP = boost::intrusive_ptr<KeyboardAction>;
    using ClickP = boost::intrusive_ptr<MouseAction>;

    // When people did what is being handled, by the clock of messages, and in the recording. What a
    // host sends happens now.
    static DWORD GetInputTime(ui::OS_Event const& event);
    double GetElapsedTime(DWORD inputTime) const;
    template <class Kind> boost::intrusive_ptr<Kind> GetLast(std::size_t fromEnd = 0) const;

    void NoteInput(ui::UI_Node* node, DWORD inputTime);
    void Append(Action* action); // that a message tells of
    void AppendWithControl(short key);
    void AppendMenuAction(MenuAction* action, boost::intrusive_ptr<ui::UI_Node> const& node,
        MultiMenuItemId const& item);
    void ForgetMenuKeys();

    void Release(KeyP const& press, KeyP const& release);
    void Release(ClickP const& press, ClickP const& release);
    void ReleaseUnseen(KeyP const& press);
    void ReleaseUnseen(ClickP const& press);
    // All that are not held any more, and modifiers that are held by now. An event may name more
    // than the system does: a host's own, and a digit that Shift makes an arrow.
    void ReleaseUnseen(Flags<unsigned char> modifiers = {}, int buttons = 0);
    void PressUnseen(Flags<unsigned char> modifiers, double time);

    utility::OS_Time const mStartTime = utility::CurrentTime();
    std::optional<ULong32> mLastInputTime; // by the clock of messages
    ui::UI_Node const* mLastInputWindow = nullptr; // to compare, it may be gone
    std::deque<boost::intrusive_ptr<Action>> mActions;
    std::vector<KeyP> mHeldKeys; // their presses, in that order
    std::vector<ClickP> mHeldButtons;
    int mPostedCharacters = 0; // that posted keys are about to type
};

} // namespace zylui::automateui
