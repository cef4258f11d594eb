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
    void Forget() { mHeld.reset(); } // others hear when they are let go
    void CatchUp();
    void Report();
    void ReadMap() { mKeymap.Read(mDisplay); }

    Keymap const& GetMap() const { return mKeymap; }
    InputMethod& GetMethod() { return mMethod; }
    static bool IsToggled(UINT virtualKey);
    static void Toggle(UINT virtualKey);

private:
    using Event = Desktop::Event;

    void ReportKeys();
    void ReportPress(InputMethod::Key const& key);
    void ReportDraft();
    void PushKey(UINT keycode, bool down, UINT virtualKey = 0);
    void PushText(std::wstring const& text);

    Display* const mDisplay;
    Reports& mReports;
    Keymap mKeymap;
    InputMethod mMethod;
    std::bitset<256> mHeld; // by the numbers of X, as told
};

} // namespace platform
