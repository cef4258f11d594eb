#pragma once

#include "platform/desktop/input_method.h"
#include "platform/desktop/keymap_reader.h"

#include <X11/Xlib.h>

#include <bitset>

namespace platform {

// The keys that people press, and the texts that input methods make of them.
class XKeys {
public:
    XKeys(Display* display, Reports& reports);

    void Take(XKeyEvent const& event);
    void CatchUp(); // when they come from another window
    void Leave();
    bool TakeNewMap(XEvent const& event); // false: it tells of none

    Keymap& GetMap();
    InputMethod& GetMethod() { return mMethod; }
    InputMethod const& GetMethod() const { return mMethod; }
    void BeginAnew(); // no text

private:
    using Event = Desktop::Event;

    void Report(XKeyEvent const& event);

    Display* const mDisplay;
    Reports& mReports;
    XKeymapReader mKeymapReader;
    Keymap mKeymap;
    bool mIsMapOld = true; // it is read for the next key
    InputMethod mMethod;
    std::bitset<256> mHeld; // as told
};

} // namespace platform
