#include "platform/desktop/keys.h"

#include "zylui/platform/user/constants.h"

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
    // Whoever writes nothing goes on with Tab. What follows is for another place.
    if (mMethod.IsIdle() && GetMap().Describe(event.keycode, event.state).virtualKey == VK_TAB)
        mMethod.Return(event);
    else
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
    Keymap::Composed made;
    if (key.modifiers & (Event::kControl | Event::kAlt))
        mKeymap.ForgetBegun();
    else
        made = mKeymap.Compose(press.keycode, press.state);
    PushText(made.before);
    if (!key.virtualKey && !made.text)
        made.text = key.text;
    if (made.text) {
        key.virtualKey = kProcessedKey;
        key.letter = 0;
        key.text.clear();
    }
    key.down = true;
    PushKey(std::move(key), press.keycode);
    PushText(made.text.value_or(L""));
}

void XKeys::ReportRelease(UINT keycode, unsigned state)
{
    Event key;
    key.modifiers = GetMap().GetModifiers(state);
    PushKey(std::move(key), keycode);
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

void XKeys::PushKey(Event key, UINT keycode)
{
    mHeld[keycode] = key.down;
    auto& made = mReports.Push(Event::Type::Key);
    key.type = made.type;
    key.time = made.time;
    key.position = made.position;
    key.keyId = keycode;
    made = std::move(key);
}

// Keys may have been let go while another program had the keyboard.
void XKeys::CatchUp()
{
    char bits[32];
    XQueryKeymap(mDisplay, bits);
    for (UINT keycode = 0; keycode < mHeld.size(); ++keycode)
        if (mHeld[keycode] && !(bits[keycode / 8] >> keycode % 8 & 1))
            ReportRelease(keycode, 0);
}

} // namespace platform
