#include "platform/desktop/keys.h"

#include "zylui/platform/user/constants.h"

#include <SDL.h>

#include <X11/XKBlib.h>

namespace platform {
namespace {

constexpr UINT kProcessedKey = 0xE5; // an input method took the key for itself
constexpr Keymap::Place kLeftCtrl = {0x1D, false};

int GetLock(UINT virtualKey)
{
    return virtualKey == VK_CAPITAL ? KMOD_CAPS : virtualKey == VK_NUMLOCK ? KMOD_NUM : KMOD_NONE;
}

} // namespace

XKeys::XKeys(Display* display, Reports& reports)
    : mDisplay(display)
    , mReports(reports)
    , mMethod(display)
{
    ReadMap();
}

void XKeys::Take(XKeyEvent const& event)
{
    mMethod.Take(event);
    ReportKeys();
}

void XKeys::Enter(::Window window)
{
    mMethod.Enter(window);
}

void XKeys::Leave(::Window window)
{
    ReportDraft();
    mReports.Push(Event::Type::DraftEnd);
    mMethod.Leave(window);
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
        if (key->event.type != KeyRelease)
            ReportPress(*key);
        else if (mHeld[key->event.keycode])
            PushKey(key->event.keycode, /*down=*/false);
    }
}

// The layer itself makes a key's characters. Any other text comes from an input method or a dead
// key before, which then had the key for itself.
void XKeys::ReportPress(InputMethod::Key const& key)
{
    auto const& [event, text] = key;
    if (!event.keycode) {
        PushText(text);
        return;
    }
    mKeymap.UseLayout(mDisplay, XkbGroupForCoreState(event.state));
    auto const place = mKeymap.GetPlace(event.keycode);
    bool const isCommand = event.state & (ControlMask | Mod1Mask | Mod4Mask);
    bool const altGr = mKeymap.HasAltGr() && (event.state & Mod5Mask);
    bool const isOther = !text.empty() && !isCommand
        && !mKeymap.Gives(mKeymap.GetVirtualKey(place.scanCode, place.extended), altGr, text);
    PushKey(event.keycode, /*down=*/true, isOther ? kProcessedKey : 0);
    if (isOther)
        PushText(text);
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

void XKeys::PushKey(UINT keycode, bool down, UINT virtualKey)
{
    bool const repeat = down && mHeld[keycode];
    mHeld[keycode] = down;
    auto const push = [&](UINT key, Keymap::Place place) {
        auto& made = mReports.Push(Event::Type::Key);
        made.virtualKey = key;
        made.scanCode = place.scanCode;
        made.extended = place.extended;
        made.down = down;
        made.repeat = repeat;
    };
    auto const place = mKeymap.GetPlace(keycode);
    auto const key = mKeymap.GetVirtualKey(place.scanCode, place.extended);
    if (key == VK_MENU && place.extended && mKeymap.HasAltGr())
        push(VK_CONTROL, kLeftCtrl); // AltGr is Ctrl and the right Alt together
    push(virtualKey ? virtualKey : key, place);
}

// Keys may have been pressed or let go while another program had the keyboard. Of those only the
// ones count that change the meaning of a click.
void XKeys::CatchUp()
{
    char bits[32];
    XQueryKeymap(mDisplay, bits);
    for (UINT keycode = 0; keycode < mHeld.size(); ++keycode) {
        bool const isDown = bits[keycode / 8] >> keycode % 8 & 1;
        auto const [scanCode, extended] = mKeymap.GetPlace(keycode);
        auto const key = mKeymap.GetVirtualKey(scanCode, extended);
        if (isDown != mHeld[keycode] && (!isDown || key == VK_SHIFT || key == VK_CONTROL))
            PushKey(keycode, isDown);
    }
}

bool XKeys::IsToggled(UINT virtualKey)
{
    return SDL_GetModState() & GetLock(virtualKey);
}

void XKeys::Toggle(UINT virtualKey)
{
    SDL_SetModState(static_cast<SDL_Keymod>(SDL_GetModState() ^ GetLock(virtualKey)));
}

} // namespace platform
