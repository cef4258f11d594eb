#pragma once

#include "zylui/ui/UI_Node.h"
#include "zylui/ui/WeakNode.h"

#include <functional>
#include <map>
#include <vector>

namespace zylui::controls {

class UI_TextEdit;

} // namespace zylui::controls

namespace zylui::ui {

// Such as the slider that has a field with the caret
UI_Node& GetWholeControl(UI_Node& part);

// What people type, and where they come back to it.
//
// People who look at another window come back to what they were typing. So a text that loses the
// focus asks whether that is for good, and its editing goes on as long as it will get it back.
//
// Who hears of the end may send them back, too, which takes them to the caret.
class TypingKeeper {
public:
    static TypingKeeper& Get(); // as long as the process lasts; the node manager empties it

    bool Add(UI_Node& text); // got the focus; false if its editing begins with that
    bool Keep(UI_Node const& text); // lost it; forgets it and answers false if for good
    void Forget(UI_Node const& text); // by Enter or Escape
    bool Has(UI_Node const& text) const;
    bool HasKeys() const; // whether people type in one of them just now
    bool IsEmpty() const { return mTexts.empty(); }
    void End(UI_Node const* around = nullptr); // in there, and where people don't come back
    void EndTakenAway(); // where the owner has the text disabled or hidden

    // People choose something, or come to another window. What they have typed elsewhere is a
    // result before that, and they go on there later. False if who heard of it has put the chosen
    // one out of use.
    bool TellBefore(UI_Node& chosen);
    // They come to a window without nodes, such as that around a plug-in, or drop something, but
    // not into the text itself.
    void TellBeforeOthers(UI_Node const* dropTarget = nullptr);
    // Who undoes what he typed over an unknown value leaves that unknown.
    static void HandleUndo(UI_Node& text);
    bool HasTypedBeside(UI_Node& chosen) const { return !FindTypedBeside(chosen).empty(); }

    // In answer to people, such as to a shortcut, their owner hides or disables the node. He hears
    // what is typed in there while he still knows what that was for.
    void TellIn(UI_Node const& node);

    // Where people typed. The function sends them back there, and is called while the control can
    // be used.
    struct Left {
        WeakNode<UI_Node> caret; // had the keys
        WeakNode<UI_Node> control; // whose text it is
        std::function<void()> goOn;
        // For the end, by Enter or Escape. Then only who hears of it sends them back.
        bool hasAsked = false;
    };
    // Whoever gives the focus back to that control, or to a control of which it is a part, sends
    // people to the caret: while all hear of the end, and until they press something else in that
    // window.
    void TellEnd(Left const& left, std::function<void()> const& tell);
    bool IsTellingEnd() const { return !mEnding.empty(); }
    bool IsTellingEndIn(UI_Node const& node) const;
    // After the click that ended it, and after a message that the owner shows as he hears of that
    void SendBackLater(UI_Node const& node, std::function<void()> const& sendBack);
    void SendBackNow(); // before a timer, by which their owner may refresh
    void HandlePress(UI_Node& window); // of a key or a button
    // Unless they are there. False if nobody typed there.
    bool SendBack(UI_Node const& node);
    void TakeBackIn(UI_Node const& node); // what they typed there last, since nobody can come back
    void RefuseIn(UI_Node const& node); // the result of who types there, or comes back to it
    // People who typed there, and have pressed nothing else since
    bool HaveJustLeft(UI_Node const& node) const { return FindLastIn(node); }
    bool IsInterrupted(UI_Node const& node) const; // people would type on there
    UI_Node* FindControl(UI_Node* caret) const; // of those who have left, else the caret
    bool SendBackToCaret(UI_Node& caret); // false if its editing is not over

    // The field was that of a control, which opens it again for those who return.
    void RememberClosed(UI_Node const& field, UI_Node& control, std::function<void()> const& open);

private:
    template <class IsOver> void EndIf(IsOver const& isOver);
    Left const* FindLeft(UI_Node const* caret) const; // or null
    Left const* FindLastIn(UI_Node const& node) const; // or null
    bool IsEnding(UI_Node const* caret) const;
    std::vector<controls::UI_TextEdit*> FindTypedBeside(UI_Node& chosen) const;
    static void GoOn(Left const& left);

    std::vector<WeakNode<UI_Node>> mTexts; // that people edit, or come back to
    std::vector<Left> mLeft; // the last one last
    // Carets of texts of whose end all hear just now, and who sends people back there afterwards
    std::map<UI_Node const*, std::function<void()>> mEnding;
    std::vector<std::function<void()>> mSendingBack;
};

} // namespace zylui::ui
