#pragma once

#include "zylui/automation/Action.h"
#include "zylui/ui/KeyboardEvent.h"

namespace zylui::automateui {

// A key. It goes to whoever has the focus when it is played, in a window of this program.
class ZYLUI_API KeyboardAction : public Action {
public:
    enum ActionType : int {
        kNoKeyAction = 0,
        kKeyDown = 1,
        kKeyUp = 2,
        kTypeChar = 3,
        kKeyStroke = 4,
    };

    static constexpr char const* kKey = "KeyboardAction"; // in scripts

    KeyboardAction() = default;
    KeyboardAction(ActionType type, short code)
        : mActionType(type)
        , mKeyboardCode(code)
    {
    }

    bool RecordInto(
        double timestamp, boost::intrusive_ptr<ui::UI_Node> node, ui::KeyboardEvent const& event);

    ActionType GetActionType() const { return mActionType; }
    void SetActionType(ActionType type) { mActionType = type; }
    short GetKeyboardCode() const { return mKeyboardCode; } // as KeyboardEvent::GetOSCode()
    void SetKeyboardCode(short code) { mKeyboardCode = code; }

    // What it types, so that texts are the same on another keyboard; 0 for none
    wchar_t GetKeyboardChar() const { return mKeyboardChar; }
    void SetKeyboardChar(wchar_t character) { mKeyboardChar = character; }

    // Action
    bool Play() override;
    bool Serialize(PropList& event) const override;
    bool Deserialize(PropList const& event) override;

    // Keys as if people pressed them. False when the system takes none, and while another program
    // is in front.
    static bool PerformKeyDown(short code);
    static bool PerformKeyUp(short code);
    static bool PerformKeyStroke(short code) { return PerformKeyDown(code) && PerformKeyUp(code); }

    // By the keys of the user, where these have it. False for control characters: texts end there.
    static bool TypeChar(wchar_t const& character);
    static bool TypeText(UTF16String const& text);

    // How scripts number the keys; 0 and -1 stand for none.
    static Long32 GetSerializeableKeyboardCodeFromOSKeyboardCode(short code);
    static short GetOSKeyboardCodeFromSerializeableKeyboardCode(Long32 code);

    static ActionType ZyluiKeyActionToAutomationKeyAction(ui::KeyboardEvent::Action const& action);
    static ui::KeyboardEvent::Action AutomationKeyActionToZyluiKeyAction(ActionType const& type);

protected:
    // An input method hides the key that it handles.
    void TranslateKeyboardEventForUnicodeText(ui::KeyboardEvent& event);

private:
    ActionType mActionType = kNoKeyAction;
    short mKeyboardCode = 0;
    wchar_t mKeyboardChar = 0;
};

} // namespace zylui::automateui
