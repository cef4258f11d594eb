#pragma once

#include "platform/desktop/reports.h" // ahead of the headers of X, which have a None of their own

#include "platform/desktop/input_method.h"
#include "platform/desktop/keymap.h"

#include <X11/Xlib.h>

#include <bitset>

namespace platform {

// The keys that people press, and the texts that input methods make of them.
class XKeys {
public:
    XKeys(Display* display, Reports& reports);

    void Take(XKeyEvent const& event);
    void Enter(::Window window); // it gets them from now on
    void Leave(::Window window);
    void Report();
    void NoteNewMap() { mIsMapOld = true; }

    Keymap& GetMap();
    InputMethod& GetMethod() { return mMethod; }
    InputMethod const& GetMethod() const { return mMethod; }
    void BeginAnew(); // no text

private:
    using Event = Desktop::Event;

    void ReportKeys();
    void ReportPress(XKeyEvent const& press);
    void ReportRelease(UINT keycode, unsigned state);
    void ReportDraft();
    void CatchUp();
    void PushKey(Event key, UINT keycode);
    void PushText(std::wstring const& text);

    Display* const mDisplay;
    Reports& mReports;
    Keymap mKeymap;
    bool mIsMapOld = true; // it is read for the next key
    InputMethod mMethod;
    std::bitset<256> mHeld; // as told
};

} // namespace platform
