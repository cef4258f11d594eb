#include "platform/desktop/keys.h"

#include <utility>

namespace platform {
namespace {

constexpr UINT kProcessedKey = 0xE5; // an input method or the desktop took the key for itself

} // namespace

XKeys::XKeys(Display* display, Reports& reports)
    : mDisplay(display)
    , mReports(reports)
    , mKeymapReader(display)
    , mMethod(display, reports, [this](auto const& event) { Report(event); })
{
}

bool XKeys::TakeNewMap(XEvent const& event)
{
    bool const isNew = mKeymapReader.IsChange(event);
    mIsMapOld |= isNew;
    return isNew;
}

Keymap& XKeys::GetMap()
{
    if (std::exchange(mIsMapOld, false))
        mKeymapReader.Read(mKeymap);
    return mKeymap;
}

void XKeys::Take(XKeyEvent const& event)
{
    // Whoever writes nothing goes on with Tab. What follows is for another place.
    if (mMethod.IsIdle() && GetMap().GetSymbol(event.keycode, event.state) == XKB_KEY_Tab)
        Report(event);
    else
        mMethod.Take(event);
}

// Some may have been let go while another program had the keyboard.
void XKeys::CatchUp()
{
    char bits[32];
    XQueryKeymap(mDisplay, bits);
    XKeyEvent release = {};
    release.type = KeyRelease;
    for (UINT keycode = 0; keycode < mHeld.size(); ++keycode) {
        release.keycode = keycode;
        if (mHeld[keycode] && !(bits[keycode / 8] >> keycode % 8 & 1))
            Report(release);
    }
}

void XKeys::Leave()
{
    mReports.Push(Event::Type::DraftEnd);
    BeginAnew();
}

void XKeys::BeginAnew()
{
    mMethod.BeginAnew();
    mKeymap.ForgetBegun();
}

void XKeys::Report(XKeyEvent const& event)
{
    auto& keymap = GetMap();
    bool const isPress = event.type == KeyPress;
    mHeld[event.keycode] = isPress;
    mReports.SetTime(event.time);
    auto made = isPress ? keymap.Compose(event.keycode, event.state) : Keymap::Composed();
    mReports.PushText(made.before);
    auto& key = mReports.Push(Event::Type::Key);
    key.keyId = event.keycode;
    key.down = isPress;
    key.modifiers = keymap.GetModifiers(event.state);
    if (isPress)
        keymap.Describe(key, event.state);

    // Letters that no key of the layout has come as a text, unless they are for a shortcut or a
    // menu. Programs have no use for other keys, such as one that switches the layout.
    if (isPress && !key.virtualKey) {
        key.virtualKey = kProcessedKey;
        if (!made.text && !(key.modifiers & (Event::kControl | Event::kAlt)))
            made.text = key.text;
    }
    if (made.text) {
        key.virtualKey = kProcessedKey;
        key.letter = 0;
        key.text.clear();
    }
    mReports.PushText(made.text.value_or(L""));
    mReports.SetTime(CurrentTime);
}

} // namespace platform
