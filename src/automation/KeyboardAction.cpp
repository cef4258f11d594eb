#include "zylui/automation/KeyboardAction.h"

#include "PlayNext.h"
#include "ui/InputHooks.h"
#include "zylcore/text/Text.h"

#include <algorithm>
#include <array>
#include <iterator>

namespace zylui::automateui {

using ui::KeyboardEvent;

namespace {

constexpr short kNoKey = -1;
constexpr short kRightAlt = -VK_MENU;
constexpr LPARAM kExtended = 1 << 24;

// The keys by their number in scripts. Extended ones are negative.
constexpr std::array<short, 128> kKeyCodes = [] {
    std::array<short, 128> codes{};
    for (short& code : codes)
        code = kNoKey;
    auto const setRun = [&codes](std::size_t first, short code, int count) {
        for (int i = 0; i < count; ++i)
            codes[first + static_cast<std::size_t>(i)] = static_cast<short>(code + i);
    };
    auto const setAll = [&codes](std::size_t first, std::initializer_list<short> keys) {
        for (short const key : keys)
            codes[first++] = key;
    };

    setAll(1, {VK_SPACE, VK_BACK, VK_TAB, VK_RETURN, -VK_RETURN, VK_ESCAPE});
    setRun(7, VK_F1, 24);
    setAll(31, {-VK_SNAPSHOT, VK_SCROLL, VK_PAUSE});
    setAll(34, {-VK_INSERT, -VK_DELETE, -VK_HOME, -VK_END, -VK_PRIOR, -VK_NEXT});
    setAll(40, {VK_INSERT, VK_DELETE, VK_HOME, VK_END, VK_PRIOR, VK_NEXT, VK_HELP, VK_CLEAR});
    setAll(48, {-VK_LEFT, -VK_RIGHT, -VK_UP, -VK_DOWN, VK_LEFT, VK_RIGHT, VK_UP, VK_DOWN});
    setAll(56, {VK_DECIMAL, VK_ADD, VK_SUBTRACT, VK_MULTIPLY, -VK_DIVIDE});
    setAll(63, {-VK_NUMLOCK, VK_CONTROL, VK_MENU, kRightAlt});
    setAll(68, {VK_SHIFT, VK_CAPITAL, -VK_APPS});
    setRun(71, 'A', 26);
    setRun(97, '1', 9);
    setAll(106, {'0'});
    setRun(107, VK_NUMPAD1, 9);
    setAll(116, {VK_NUMPAD0});
    setAll(117,
        {VK_OEM_3, VK_OEM_MINUS, VK_OEM_PLUS, VK_OEM_4, VK_OEM_6, VK_OEM_5, VK_OEM_1, VK_OEM_7,
            VK_OEM_COMMA, VK_OEM_PERIOD, VK_OEM_2});
    return codes;
}();

bool IsTextFocused()
{
    wchar_t name[16] = {};
    RealGetWindowClassW(GetFocus(), name, static_cast<UINT>(std::size(name)));
    UTF16String kind(name);
    zylcore::utility::ToLowerCase(kind);
    return kind == L"edit";
}

} // namespace

bool KeyboardAction::RecordInto(
    double timestamp, boost::intrusive_ptr<ui::UI_Node> node, KeyboardEvent const& event)
{
    SetTimestamp(timestamp);
    SetNodeIdentifier(ParentToChildIdContainer(node, nullptr));
    KeyboardEvent translated(event);
    TranslateKeyboardEventForUnicodeText(translated);
    mActionType = ZyluiKeyActionToAutomationKeyAction(translated.GetAction());
    mKeyboardCode = translated.GetOSCode();
    if (mKeyboardCode == VK_MENU && (event.GetOSEvent().GetLParam() & kExtended) != 0)
        mKeyboardCode = kRightAlt; // other characters come with it
    return true;
}

void KeyboardAction::TranslateKeyboardEventForUnicodeText(KeyboardEvent& event)
{
    constexpr short kHandledByInputMethod = 0xE5;

    if (event.GetOSCode() != kHandledByInputMethod)
        return;
    auto const scanCode = static_cast<UINT>(event.GetOSEvent().GetLParam() >> 16 & 0xFF);
    event = KeyboardEvent(event.GetAction(), event.GetCharacter(0),
        static_cast<short>(MapVirtualKeyW(scanCode, MAPVK_VSC_TO_VK)), event.GetModKey(),
        event.IsRepeat(), event.GetOSEvent());
}

bool KeyboardAction::Play()
{
    // On another keyboard the key types something else, which matters to texts and to rows that are
    // found by their letters. Commands know it by its place.
    bool const isPress = mActionType == kKeyDown || mActionType == kKeyStroke;
    if (isPress && mKeyboardChar && !IsTypedWith(mKeyboardCode, mKeyboardChar)) {
        if (IsTextFocused())
            return SendCharacter(mKeyboardChar);
        ui::inputHooks.played = {mKeyboardCode, mKeyboardChar};
    }
    switch (mActionType) {
    case kKeyDown:
        return PerformKeyDown(mKeyboardCode);
    case kKeyUp:
        return PerformKeyUp(mKeyboardCode);
    case kTypeChar:
        return TypeChar(mKeyboardChar);
    case kKeyStroke:
        return PerformKeyStroke(mKeyboardCode);
    case kNoKeyAction:
        break;
    }
    return false;
}

bool KeyboardAction::Serialize(PropList& event) const
{
    constexpr wchar_t kLastSingle = 0xFFFF;

    PropList& list = WriteEvent_(event, kKey);
    list.SetValue("KeyboardActionType", Long32{mActionType});
    list.SetValue("OsKeyboardCode", GetSerializeableKeyboardCodeFromOSKeyboardCode(mKeyboardCode));
    if (mKeyboardChar > kLastSingle)
        list.SetValue("KeyboardCharacter", UTF16String(1, mKeyboardChar));
    else
        list.SetValue("KeyboardCharacter", static_cast<char16_t>(mKeyboardChar));
    return true;
}

bool KeyboardAction::Deserialize(PropList const& event)
{
    PropList const* const list = ReadEvent_(event, kKey);
    if (!list)
        return false;
    UTF16String character;
    if (list->GetValue("KeyboardCharacter", character))
        mKeyboardChar = character.empty() ? L'\0' : character.front();
    Long32 type = 0;
    Long32 code = 0;
    if (!list->GetValue("KeyboardActionType", type) || !list->GetValue("OsKeyboardCode", code)
        || type < kNoKeyAction || type > kKeyStroke)
        return false;
    mActionType = static_cast<ActionType>(type);
    mKeyboardCode = GetOSKeyboardCodeFromSerializeableKeyboardCode(code);
    return true;
}

Long32 KeyboardAction::GetSerializeableKeyboardCodeFromOSKeyboardCode(short code)
{
    auto const found = std::find(kKeyCodes.begin(), kKeyCodes.end(), code);
    return code == kNoKey || found == kKeyCodes.end()
        ? 0
        : static_cast<Long32>(found - kKeyCodes.begin());
}

short KeyboardAction::GetOSKeyboardCodeFromSerializeableKeyboardCode(Long32 code)
{
    return code > 0 && code < static_cast<Long32>(kKeyCodes.size())
        ? kKeyCodes[static_cast<std::size_t>(code)]
        : kNoKey;
}

KeyboardAction::ActionType KeyboardAction::ZyluiKeyActionToAutomationKeyAction(
    KeyboardEvent::Action const& action)
{
    return action == KeyboardEvent::kActionKeyDown ? kKeyDown
        : action == KeyboardEvent::kActionKeyUp    ? kKeyUp
                                                   : kNoKeyAction;
}

KeyboardEvent::Action KeyboardAction::AutomationKeyActionToZyluiKeyAction(ActionType const& type)
{
    return type == kKeyDown ? KeyboardEvent::kActionKeyDown
        : type == kKeyUp    ? KeyboardEvent::kActionKeyUp
                            : KeyboardEvent::kActionNone;
}

} // namespace zylui::automateui
