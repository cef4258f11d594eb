#pragma once

#include "zylui/entry/UI_TextEdit.h"

namespace zylui::controls {

// The editor that a control opens over its text, as a child. When it has closed, which happens
// within a message of its own, it is hidden first and removed soon after.
class InPlaceEditor {
public:
    using Hear = std::function<void(UI_InteractiveControlChangedMessage* message)>;
    using TakeOut = std::function<void(boost::intrusive_ptr<UI_TextEdit> const& editor)>;

    explicit InPlaceEditor(ui::UI_Node& control)
        : mControl(control)
    {
    }

    UI_TextEdit* Find() const; // null without one, and when the owner has taken it out
    bool IsOpen() const { return Find() && Find()->UI_IsShown(); }

    void Open(boost::intrusive_ptr<UI_TextEdit> const& editor, Hear const& hear,
        ui::FocusChangeReason reason);
    void StayOpen(); // a listener to the end has given it the focus again
    void Close(UI_TextEdit& editor);
    void Remove(TakeOut const& takeOut); // with which the typing ends

    bool IsRemovalTimer(Long32 id) const { return id == mRemovalTimerID; }

private:
    ui::UI_Node& mControl;
    boost::intrusive_ptr<UI_TextEdit> mEditor;
    Connections mHeard; // the editor may live longer
    Long32 const mRemovalTimerID = ui::UI_NodeManager::Get()->GetUniqueTimerID();
};

} // namespace zylui::controls
