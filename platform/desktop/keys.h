#pragma once

#include "platform/desktop/input_method.h"
#include "platform/desktop/keymap_reader.h"

#include <X11/Xlib.h>

#include <bitset>
#include <deque>

namespace platform {

// The keys that people press, and the texts that input methods make of them.
class XKeys {
public:
    XKeys(Display* display, Reports& reports);

    // As soon as an event is read, which may be long before its turn comes
    void Note(XEvent const& event);
    xkb_keysym_t GetSymbol(XKeyEvent const& event) { return FindMeaning(event)->symbol; }
    void Handle(XKeyEvent const& event);
    void CatchUp(); // when they come from another window
    void Leave();

    Keymap& GetMap();
    InputMethod& GetMethod() { return mMethod; }
    InputMethod const& GetMethod() const { return mMethod; }
    void BeginAnew(); // no text

private:
    using Event = Desktop::Event;

    struct Meaning {
        Time time; // of the event
        xkb_keysym_t symbol;
        Event key;
    };

    Meaning Read(XKeyEvent const& event);
    std::deque<Meaning>::iterator FindMeaning(XKeyEvent const& event);
    void Report(XKeyEvent const& event);

    Display* const mDisplay;
    Reports& mReports;
    XKeymapReader mKeymapReader;
    Keymap mKeymap;
    bool mIsMapOld = true; // it is read for the next key
    // Of the keys that have yet to be reported. Remote desktops, and programs that type, may give a
    // key another letter as soon as it was pressed.
    std::deque<Meaning> mMeanings;
    InputMethod mMethod;
    std::bitset<256> mDown; // as read
    std::bitset<256> mHeld; // as told
};

} // namespace platform
