#pragma once

#include "zylcore/objects/RefCountedObject.h"
#include "zylcore/objects/ScopedPtr.h"
#include "zylui/Export.h"
#include "zylui/Types.h"
#include "zylui/platform/platform.h"

#include <boost/intrusive_ptr.hpp>

namespace zylui::ui {

class KeyboardEvent;
class UI_Node;
class UI_NodeManager;
class UI_SuspendToolTips;

// One interaction, such as a drag, during which a node gets all input of its kind wherever the
// pointer goes. Controls derive from InputCapture, TouchCapture or GestureCapture and hand their
// capture to the node manager, which calls Begin(), then the handlers, then End(); a cancelled one
// gets Cancel() first, and HasBeenCancelled() tells End() which it was.
//
// It is cancelled when its node is hidden or disabled, and with the next input when the node has
// left its window.
class ZYLUI_API PointerCapture : public zylcore::utility::RefCountedObject {
public:
    explicit PointerCapture(boost::intrusive_ptr<UI_Node> node);
    ~PointerCapture() override;
    PointerCapture(PointerCapture const&) = delete;
    PointerCapture& operator=(PointerCapture const&) = delete;

    boost::intrusive_ptr<UI_Node> const& GetNode() const { return mNode; }

    // The node's view container, or the root of its tree. Captures of two views never run together.
    UI_Node* GetView() const;

    virtual bool HasBeenCancelled() const { return mCancelled; }
    virtual void Cancel() { mCancelled = true; }

    virtual void Begin() { }
    virtual void End() { }

    // True lets keys reach the node with the focus, as if there were no capture.
    virtual bool ShouldIgnoreKeyboardEvents() { return false; }

    // Each answers whether it handled the event.
    virtual bool DoKeyboardEvent(KeyboardEvent const&) { return false; }
    virtual bool DoCursor(PointT<float> const&, Flags<unsigned char>) { return false; }
    virtual bool DoTimerNotify(Long32 /*timerID*/) { return false; }

protected:
    // Whether what was done so far stays when the capture ends because of its node
    void SetEndsInPlace_(bool endsInPlace) { mEndsInPlace = endsInPlace; }

private:
    friend class InputCapture;
    friend class TouchCapture;
    friend class CaptureKeeper;

    bool Start_(); // false when Begin() has ended it
    void InvokeBegin();
    void InvokeEnd(bool cancelled);
    void ReleaseNode_();

    bool mCancelled = false;
    bool mBegun = false;
    bool mEndsInPlace = false;
    bool mNodeCaptured = false;
    HWND mWindow = nullptr; // has the system's capture for this one
    boost::intrusive_ptr<UI_Node> mNode;
    zylcore::utility::ScopedPtr<UI_SuspendToolTips> mSuspendedToolTips; // while active
};

} // namespace zylui::ui
