#pragma once

#include "zylcore/errors/ErrorManager.h"
#include "zylcore/objects/ScAtEnd.h"
#include "zylcore/objects/ScIncDec.h"
#include "zylui/ui/PointerCapture.h"

#include <boost/container/small_vector.hpp>

namespace zylui::ui {

class MouseEvent;

// The captures that run: at most one of the mouse, one of gestures and one for each touch, all over
// one view. Whatever ends is taken out first, so that the capture's own code finds it gone and may
// begin the next one.
//
// People keep what they hold while its owner has that out of use for a moment, disabled, hidden or
// taken out: it only ends when it is still so at the next input. ChangeCapture keeps the value that
// they hold.
class CaptureKeeper {
public:
    enum Kind { kMouse, kTouch, kGesture };

    static CaptureKeeper& Get(); // as long as the process lasts; the node manager empties it

    template <class Capture>
    void Begin(Kind kind, boost::intrusive_ptr<Capture> const& capture, int touchID = 0)
    {
        auto const end = [](PointerCapture& ended, bool cancel) {
            static_cast<Capture&>(ended).InvokeEnd(cancel);
        };
        if (!Add({kind, touchID, capture, end}))
            return;
        auto const begin = [&] { Work([&] { capture->InvokeBegin(); }); };
        if (!zylcore::config::ErrorManager::Get().Run(begin))
            End(capture.get(), /*cancel=*/true);
    }

    // A capture that has ended already stays as it is, and so does null.
    void End(PointerCapture const* capture, bool cancel);
    void EndAll(bool cancel);
    void EndStale(); // those that cancelled themselves or whose node can't be used any more
    void EndIn(UI_Node const& node); // now
    void EndInDying(UI_Node const& node); // but for what may come again in a row
    void InterruptIn(UI_Node const& node); // which was disabled or hidden, maybe for a moment
    void LoseSystemCapture(HWND window); // which has had it for the mouse
    void ForgetView(UI_Node const* view); // which dies

    template <class Capture> Capture* Find(Kind kind, int touchID = 0) const
    {
        return static_cast<Capture*>(Find(kind, touchID));
    }
    template <class Capture> Capture* FindActive(Kind kind, int touchID = 0) const
    {
        auto* const capture = Find<Capture>(kind, touchID);
        return capture && !capture->HasBeenCancelled() ? capture : nullptr;
    }
    template <class Visitor> void ForEachTouch(Visitor const& visitor) const
    {
        for (Held const& held : mHeld) {
            if (held.kind == kTouch && !held.capture->HasBeenCancelled())
                visitor(held.capture.get());
        }
    }
    // While one handles something, it sets what it changes, and its owner answers.
    template <class Handle> void Work(Handle const& handle)
    {
        zylcore::utility::ScIncDec<int> const atWork(&mAtWork);
        handle();
    }
    bool IsAtWork() const { return mAtWork > 0; }
    // For functions of the owner that run meanwhile without being an answer
    template <class Call> auto Pause(Call const& call)
    {
        zylcore::utility::ScAtEnd const goOn(
            [this, before = std::exchange(mAtWork, 0)] { mAtWork = before; });
        return call();
    }

    void NotePress(); // which a window hands out next
    // The press may have opened a dialog, which then got the release. Presses that a program makes
    // or sends have no button, nor has a key.
    bool WasReleasedElsewhere(MouseEvent const& press) const;

    bool HasAny() const; // but for touches that cancelled themselves
    UI_Node* GetView() const { return mView; }

private:
    struct Held {
        Kind kind;
        int touchID;
        boost::intrusive_ptr<PointerCapture> capture;
        void (*end)(PointerCapture& capture, bool cancel);
        bool isInterrupted = false;
    };
    using Captures = boost::container::small_vector<Held, 2>; // a drag takes nothing from the heap

    static bool IsIn(UI_Node const& node, Held const& held);
    bool Add(Held held); // false when its node has no place any more
    PointerCapture* Find(Kind kind, int touchID) const;
    template <class Condition> void EndIf(Condition const& condition);

    Captures mHeld; // by kind, touches by their numbers
    UI_Node* mView = nullptr;
    unsigned mInterruptions = 0;
    int mAtWork = 0;
    bool mHasPressedButton = false; // the last press
};

} // namespace zylui::ui
