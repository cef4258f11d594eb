#pragma once

#include <X11/XKBlib.h>
#include <X11/extensions/XTest.h>

// Presses keys and buttons by their numbers, as a keyboard and a mouse do. Other tools set the
// layout back for each key.
class Hand {
public:
    Hand() = default;
    Hand(Hand const&) = delete;
    Hand& operator=(Hand const&) = delete;
    ~Hand() { XCloseDisplay(mDisplay); }

    void Press(unsigned key, bool down)
    {
        XTestFakeKeyEvent(mDisplay, key, down, CurrentTime);
        XSync(mDisplay, False);
    }
    void Type(unsigned key)
    {
        Press(key, true);
        Press(key, false);
    }
    void MoveTo(int x, int y)
    {
        XTestFakeMotionEvent(mDisplay, /*screen=*/-1, x, y, CurrentTime);
        XSync(mDisplay, False);
    }
    void PressButton(bool down)
    {
        XTestFakeButtonEvent(mDisplay, 1, down, CurrentTime);
        XSync(mDisplay, False);
    }
    void Click()
    {
        PressButton(true);
        PressButton(false);
    }

    // As remote desktops do with letters that the layout lacks
    void Give(unsigned key, KeySym symbol)
    {
        XChangeKeyboardMapping(mDisplay, static_cast<int>(key), 1, &symbol, 1);
        XSync(mDisplay, False);
    }

    // As other programs set them
    void SwitchLayout(unsigned number)
    {
        XkbLockGroup(mDisplay, XkbUseCoreKbd, number);
        XSync(mDisplay, False);
    }
    void Lock(unsigned modifiers, bool on)
    {
        XkbLockModifiers(mDisplay, XkbUseCoreKbd, modifiers, on ? modifiers : 0);
        XSync(mDisplay, False);
    }
    // Modifiers are tapped, one after the other, rather than held.
    void SetSticky(bool on)
    {
        auto* const keyboard = XkbGetMap(mDisplay, 0, XkbUseCoreKbd);
        XkbGetControls(mDisplay, XkbAllControlsMask, keyboard);
        unsigned const others = keyboard->ctrls->enabled_ctrls & ~XkbStickyKeysMask;
        keyboard->ctrls->enabled_ctrls = others | (on ? XkbStickyKeysMask : 0);
        XkbSetControls(mDisplay, XkbControlsEnabledMask, keyboard);
        XkbFreeKeyboard(keyboard, 0, /*freeDesc=*/True);
        XSync(mDisplay, False);
    }
    void Reset()
    {
        SetSticky(false);
        XkbLatchModifiers(mDisplay, XkbUseCoreKbd, 0xFF, 0);
        Lock(0xFF, false);
        SwitchLayout(0);
    }

private:
    Display* mDisplay = XOpenDisplay(nullptr);
};
