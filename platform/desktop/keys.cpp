#include "platform/desktop/keys.h"

#include "platform/desktop/keyboard.h"

#include <algorithm>
#include <utility>

namespace platform {
namespace {

constexpr UINT kProcessedKey = 0xE5; // an input method or the desktop took the key for itself

} // namespace

XKeys::XKeys(Display* display, Reports& reports)
    : mDisplay(display)
    , mReports(reports)
    , mMethod(display)
{
}

Keymap& XKeys::GetMap()
{
    if (std::exchange(mIsMapOld, false))
        mKeymap.Read(DisplayString(mDisplay));
    return mKeymap;
}

void XKeys::Take(XKeyEvent const& event)
{
    mMethod.Take(event);
    ReportKeys();
}

void XKeys::Enter(::Window window)
{
    mMethod.Enter(window);
    CatchUp();
}

void XKeys::Leave(::Window window)
{
    ReportDraft();
    mReports.Push(Event::Type::DraftEnd);
    mMethod.Leave(window);
    mKeymap.ForgetBegun();
}

void XKeys::Forget()
{
    mHeld.clear();
    mReports.modifiers &= kLocks;
}

void XKeys::BeginAnew()
{
    mMethod.BeginAnew();
    mKeymap.ForgetBegun();
}

void XKeys::Report()
{
    mMethod.Listen();
    ReportKeys();
    ReportDraft();
}

void XKeys::ReportKeys()
{
    while (auto const key = mMethod.GiveBack()) {
        mReports.SetTime(key->event.time);
        if (!key->event.keycode)
            PushText(key->text);
        else if (key->event.type == KeyPress)
            ReportPress(key->event);
        else
            ReportRelease(key->event.keycode, key->event.state);
    }
}

// Programs have no use for some keys, such as one that switches the layout. They are told all the
// same, since what is held with them is no longer pressed alone.
void XKeys::ReportPress(XKeyEvent const& press)
{
    auto key = GetMap().Describe(press.keycode, press.state);
    std::optional<std::wstring> other; // than what the key types by itself
    if (key.modifiers & (Event::kControl | Event::kAlt))
        mKeymap.ForgetBegun();
    else
        other = mKeymap.Compose(press.keycode, press.state);
    if (!key.virtualKey) {
        key.virtualKey = kProcessedKey;
        other = key.text;
    }
    bool const repeat = !mHeld.insert_or_assign(press.keycode, key).second;
    if (other) {
        key.virtualKey = kProcessedKey;
        key.letter = 0;
        key.text.clear();
    }
    PushKey(std::move(key), /*down=*/true, repeat);
    PushText(other.value_or(L""));
}

// It comes up as what it went down as, though other modifiers may be held by now.
void XKeys::ReportRelease(UINT keycode, unsigned state)
{
    auto const found = mHeld.find(keycode);
    if (found == mHeld.end())
        return;
    auto key = std::move(found->second);
    mHeld.erase(found);
    auto const locks = mReports.modifiers & kLocks; // X takes them off only now
    key.modifiers = (GetMap().GetModifiers(state) & ~kLocks) | locks;
    PushKey(std::move(key), /*down=*/false, /*repeat=*/false);
}

void XKeys::ReportDraft()
{
    if (auto const draft = mMethod.TakeDraft())
        mReports.Push(Event::Type::Draft).text = *draft;
}

void XKeys::PushText(std::wstring const& text)
{
    for (auto const character : text)
        mReports.Push(Event::Type::Text).text = character;
}

void XKeys::PushKey(Event key, bool down, bool repeat)
{
    key.down = down;
    key.repeat = repeat;
    bool const isHeldOnOtherSide = !down
        && std::any_of(mHeld.begin(), mHeld.end(),
            [&](auto const& held) { return held.second.virtualKey == key.virtualKey; });
    if (!isHeldOnOtherSide)
        key.modifiers = ChangeModifiers(key.modifiers, key);
    mReports.modifiers = key.modifiers;
    auto& made = mReports.Push(Event::Type::Key);
    key.time = made.time;
    key.position = made.position;
    made = std::move(key);
}

// Keys may have been let go while another program had the keyboard.
void XKeys::CatchUp()
{
    char bits[32];
    XQueryKeymap(mDisplay, bits);
    for (auto held = mHeld.begin(); held != mHeld.end();) {
        auto const keycode = (held++)->first;
        if (!(bits[keycode / 8] >> keycode % 8 & 1))
            ReportRelease(keycode, 0);
    }
}

} // namespace platform
