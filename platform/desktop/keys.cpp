#include "platform/desktop/keys.h"

#include <X11/XKBlib.h>

#include <algorithm>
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
    XkbSetDetectableAutoRepeat(display, True, nullptr); // a key that is held does not come up
}

void XKeys::Note(XEvent const& event)
{
    mIsMapOld |= mKeymapReader.IsChange(event);
    if (event.type == FocusOut)
        mDown.reset();
    if (event.type != KeyPress && event.type != KeyRelease)
        return;
    auto read = Read(event.xkey);
    read.key.repeat = read.key.down && mDown[read.key.keyId];
    mDown[read.key.keyId] = read.key.down;
    mMeanings.push_back(std::move(read));
}

Keymap& XKeys::GetMap()
{
    if (std::exchange(mIsMapOld, false))
        mKeymapReader.Read(mKeymap);
    return mKeymap;
}

XKeys::Meaning XKeys::Read(XKeyEvent const& event)
{
    auto& keymap = GetMap();
    Meaning read = {event.time, keymap.GetSymbol(event.keycode, event.state), {}};
    auto& key = read.key;
    key.type = Event::Type::Key;
    key.keyId = event.keycode;
    key.down = event.type == KeyPress;
    key.modifiers = keymap.GetModifiers(event.state);
    if (key.down)
        keymap.CompletePress(key, event.state);
    return read;
}

std::deque<XKeys::Meaning>::iterator XKeys::FindMeaning(XKeyEvent const& event)
{
    auto const found = std::find_if(mMeanings.begin(), mMeanings.end(), [&](auto const& each) {
        return each.time == event.time && each.key.keyId == event.keycode
            && each.key.down == (event.type == KeyPress);
    });
    // Input methods press some keys themselves.
    return found == mMeanings.end() ? mMeanings.insert(mMeanings.begin(), Read(event)) : found;
}

void XKeys::Handle(XKeyEvent const& event)
{
    auto const found = FindMeaning(event);
    auto const endsIt = [&](Meaning const& later) {
        return !later.key.down && later.key.keyId == event.keycode
            && IsRepeatedInVain(static_cast<DWORD>(event.time), static_cast<DWORD>(later.time));
    };
    if (found->key.repeat && std::any_of(found, mMeanings.end(), endsIt))
        return;
    // Whoever writes nothing goes on with Tab. What follows is for another place.
    if (mMethod.IsIdle() && GetSymbol(event) == XKB_KEY_Tab)
        Report(event);
    else
        mMethod.Handle(event);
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
    auto const found = FindMeaning(event);
    auto [time, symbol, key] = std::move(*found);
    mMeanings.erase(mMeanings.begin(), found + 1); // an input method has kept those before
    bool const isPress = key.down;
    mHeld[key.keyId] = isPress;
    mReports.SetTime(time);
    auto made = isPress ? mKeymap.Compose(symbol, key.modifiers) : Keymap::Composed();
    mReports.PushText(made.before);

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
    mReports.Push(std::move(key));
    mReports.PushText(made.text.value_or(L""));
    mReports.SetTime(CurrentTime);
}

} // namespace platform
