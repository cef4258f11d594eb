#pragma once

#include "zylui/ui/KeyboardCode.h"
#include "zylui/ui/OS_Event.h"

#include <cstddef>
#include <vector>

namespace zylui::ui {

// A key going down or up, or the character that it types.
class ZYLUI_API KeyboardEvent {
public:
    enum Action : int {
        kActionNone = 0,
        kActionKeyDown = 1,
        kActionKeyUp = 2,
        kActionChar = 3,
        kActionDeadChar = 4, // an accent that waits for its letter
    };

    // The OS code is the system's virtual key, negative for the keys outside the keypad that share
    // one with a keypad key, and -1 for none.
    KeyboardEvent(Action action, wchar_t character, short osCode, Flags<unsigned char> modifiers,
        bool repeat, OS_Event const& osEvent);
    // A key has the letter or sign by which shortcuts go, and what it types with Shift and AltGr as
    // they are held.
    KeyboardEvent(Action action, wchar_t letter, wchar_t typed, short osCode,
        Flags<unsigned char> modifiers, bool repeat, OS_Event const& osEvent);
    KeyboardEvent(std::vector<wchar_t> const& characters, Flags<unsigned char> modifiers,
        bool repeat, OS_Event const& osEvent);
    explicit KeyboardEvent(OS_Event const& osEvent);
    virtual ~KeyboardEvent() = default;
    KeyboardEvent(KeyboardEvent const&) = default;
    KeyboardEvent& operator=(KeyboardEvent const&) = default;

    // The control code of a virtual key, kKeyCodeNone for keys that type a character.
    static unsigned short GetControlCode(short osCode);
    static bool IsExtendedOSCode(short osCode); // a key of the keypad

    // How a shortcut is shown, such as "Ctrl+Shift+F5"; empty for a key without a name.
    static UTF16String GetShortcutString(KeyboardCode code, Flags<unsigned char> modifiers);

    Action GetAction() const { return mAction; }
    bool IsActionKeyDown() const { return mAction == kActionKeyDown; }
    bool IsActionKeyUp() const { return mAction == kActionKeyUp; }
    bool IsActionKeyChar() const { return mAction == kActionChar; }
    bool IsActionKeyDeadChar() const { return mAction == kActionDeadChar; }

    wchar_t GetCharacter(std::size_t index) const { return mCharacters[index]; }
    std::size_t GetNumCharacters() const { return mCharacters.size(); }
    short GetOSCode() const { return mOSCode; }
    Flags<unsigned char> GetModKey() const { return mModifiers; }
    bool IsRepeat() const { return mRepeat; }
    OS_Event const& GetOSEvent() const { return mOSEvent; }

    // 'A' for the key that types a, also with Ctrl; none without both a key and a character.
    KeyboardCode GetCode() const { return mCode; }
    wchar_t GetShortcutCharacter() const { return mShortcutCharacter; }

    bool CompareCode(KeyboardCode const& code) const;
    // Exactly these modifiers; Caps Lock does not matter, nor does Shift for a sign that needs it.
    bool CompareShortcut(KeyboardCode const& code, Flags<unsigned char> modifiers) const;

    // What a key types as Shift and AltGr are held, 0 when that is not known
    wchar_t GetTyped_() const { return mTyped; }

private:
    static bool GetNameForKeyCode(KeyboardCode code, UTF16String& name);
    void SetLetter_(wchar_t letter);

    Action mAction = kActionNone;
    std::vector<wchar_t> mCharacters; // control characters are 0
    wchar_t mTyped = 0;
    short mOSCode = -1;
    Flags<unsigned char> mModifiers;
    bool mRepeat = false;
    OS_Event mOSEvent;
    wchar_t mShortcutCharacter = 0; // people may switch the layout later
    KeyboardCode mCode;
};

// After a key with Alt was used: drops the character that the system made of it.
ZYLUI_API void FlushPostActionKeyEvents(KeyboardEvent const& event);

} // namespace zylui::ui
