#pragma once

#include "zylui/Export.h"
#include "zylui/platform/platform.h"

#include <boost/intrusive_ptr.hpp>
#include <boost/noncopyable.hpp>

namespace zylui::ui {
class GestureEvent;
class MultiTouchEvent;
class UI_Node;
} // namespace zylui::ui

namespace zylui::automateui {

struct OpaqueMenu; // stands for an event of either kind

enum UserActionType : int {
    kGestureAction = 0, // a ui::GestureEvent
    kTouchAction = 1, // a ui::MultiTouchEvent
};

// Shows a host each gesture and each touch before the controls get it. The event lasts as long as
// the call. A touch may be for no node in particular. A listener that a host derives hears what the
// host hands it.
class ZYLUI_API ActionListener : private boost::noncopyable {
public:
    using Callback_ = void (*)(
        boost::intrusive_ptr<ui::UI_Node> node, UserActionType type, OpaqueMenu* event);

    virtual ~ActionListener() = default;

    static ActionListener& GetInstance();
    static bool IsListening() { return GetInstance().mCallback != nullptr; }

    void StartListening(Callback_ callback); // in place of the last one
    void StopListening();

    void ListenGestureAction(boost::intrusive_ptr<ui::UI_Node> node, ui::GestureEvent const& event);
    void ListenTouchAction(
        boost::intrusive_ptr<ui::UI_Node> node, ui::MultiTouchEvent const& event);

    // Send an event on its way once more. The listening ends first.
    void PlayGestureAction(boost::intrusive_ptr<ui::UI_Node> node, ui::GestureEvent& event);
    void PlayTouchAction(boost::intrusive_ptr<ui::UI_Node> node, ui::MultiTouchEvent& event);

protected:
    ActionListener() = default;

private:
    Callback_ mCallback = nullptr;
};

} // namespace zylui::automateui
