#pragma once

#include "zylui/controls/OS_EditText.h"
#include "zylui/ui/OS_Window.h"
#include "zylui/ui/WeakNode.h"
#include "zylui/utility/OS_Time.h"

#include <functional>
#include <map>
#include <optional>
#include <utility>
#include <vector>

namespace zylui::ui {

// Where people come back to. When that is taken out of the tree, maybe for a moment, a node around
// it stands in until it is back in that window, or at least the control that had opened it as a
// field.
class Haven {
public:
    Haven() = default;
    Haven(UI_Node* node)
        : mNode(node)
    {
    }

    UI_Node* Get() const { return mNode.Get(); }
    bool StandsFor(UI_Node const* node) const; // which is out
    // Without a replacement it is over for good.
    void Replace(UI_Node const* node, UI_Node* replacement, bool includeDescendants);
    void PutBack(UI_Node const& node); // which has a parent again

private:
    WeakNode<UI_Node> mNode;
    std::vector<WeakNode<UI_Node>> mOut; // for which that stands in, the innermost first
};

// Where the keyboard focus is, and where people left it in each window.
// Whoever takes a node out says so with Replace(), and whoever puts it in with PutBack().
//
// People who look at another window come back to what they were typing. So a text that loses the
// focus asks whether that is for good, and its editing goes on as long as it will get it back.
class FocusKeeper {
public:
    struct TabStart { // unless it is the leaf
        Haven previous = {}; // Tab goes on there after the focus went up
        WeakNode<UI_Node> gapParent = nullptr; // a child was taken out here with the focus
        int gapIndex = 0;
    };
    struct Place : TabStart {
        UI_Node* leaf = nullptr; // has the focus
    };
    struct ModalWindow {
        OS_Window* window; // null for a dialog of the system
        HWND windowBefore; // where people were when it came up
    };

    static FocusKeeper& Get(); // as long as the process lasts; the node manager empties it

    Place const& GetPlace() const { return mNow; }
    void MoveTo(UI_Node* leaf); // null: nothing has the focus
    // Whether a node takes it by `gain`, or one around that node: then it may be back where it was.
    bool Offer(std::function<bool()> const& gain) const
    {
        auto const before = mMoves;
        return gain() || mMoves != before;
    }
    void SetPrevious(UI_Node* node) { mNow.previous = node; }
    void SetGap(UI_Node* parent, int index);

    // The window that people are in, or come back to from a popup or another program
    HWND GetWindow() const;
    HWND FindLastUsed(HWND except) const; // that they can use, or null
    void Activate(HWND window);
    void NoteUse(HWND window); // which is active, or will be

    // People come to a window, and go on where they left it. It has its first focus when they have
    // not been there.
    void Welcome(UI_Node& window);
    void Remember(); // before the window loses the focus
    void ReturnTo(UI_Node& leaf); // which had the focus, or else to the next one that can be used

    bool AddTyping(UI_Node& text); // got the focus; false if its editing begins with that
    bool KeepTyping(UI_Node const& text); // lost it; forgets it and answers false if for good
    void ForgetTyping(UI_Node const& text); // by Enter or Escape
    void EndTyping(UI_Node const* node = nullptr); // in this one, and where it can't go on

    // An owner who disables, hides or takes out what people are in, and brings it back before they
    // have gone on elsewhere, sends nobody away: they go on there.
    void Interrupt(std::function<void()> const& moveOn); // the focus, from what cannot be used
    void ResumeIn(UI_Node const& node); // that can be used again
    // The control would have the focus now if it could be used.
    void WaitFor(UI_Node& control, std::function<void()> const& goOn)
    {
        KeepInterrupted({&control, &control, goOn});
    }
    bool IsInterrupting(UI_Node const& node) const; // people there, who have not left by themselves
    // At once, or when that is over and people are not back by then
    void CallWhenLeft(UI_Node& node, std::function<bool()> const& isBack,
        std::function<void()> const& call) const;
    bool HasInterrupted(UI_Node const& node) const; // people there, who are nowhere else yet

    // What a field that rewrites its text at the end, such as "12" to "12.0", had before
    struct Rewritten {
        UTF16String text;
        std::pair<std::size_t, std::size_t> selection; // start, end
        UTF16String shown; // in its place
    };
    // What an owner interrupts for a moment. He has heard of a result then, as if people had left.
    struct Unfinished {
        controls::FieldValue known; // from before people typed, which Escape brings back
        controls::FieldValue present; // as of their last step
        bool isTyped = false;
        controls::FieldValue result{};
        std::pair<std::size_t, std::size_t> selection{}; // start, end
    };
    // Where people typed. The function sends them back there, and is called while the control can
    // be used.
    struct Typed {
        WeakNode<UI_Node> caret; // had the keys
        WeakNode<UI_Node> control; // whose text it is
        std::function<void()> goOn;
        std::optional<Rewritten> rewritten = {};
        std::optional<Unfinished> unfinished = {};
        WeakNode<UI_Node> around = nullptr; // the control, which was taken out, such as a row

        bool IsAnywhere() const { return control || around; }
    };
    // Whoever gives the focus back to that control, or to a control of which it is a part, sends
    // people to the caret: while all hear of the end, and until they press something else in that
    // window.
    void TellEnd(Typed const& typed, std::function<void()> const& tell);
    void HandlePress(UI_Node& window, UI_Node const* pressed); // null for a key
    bool HandleKey( // answers whether somebody has used it
        UI_Node& window, KeyboardEvent const& event, std::function<bool()> const& dispatch);
    // People choose something where they are not, such as with the wheel. What they have typed
    // elsewhere in the window is a result before that, and they go on there. False if who heard of
    // it has put the chosen one out of use.
    bool TellTypedBefore(UI_Node& chosen);
    bool SendBack(UI_Node const& node); // unless they are there; false if nobody typed there

    // Who is sent back types on in the text from before, unless the owner has set something else
    // since. The field may be another one by then, over the same control.
    void KeepRewritten(UI_Node const& field, Rewritten const& text); // while its end is told
    std::optional<Rewritten> FindRewritten(UI_Node const& field) const;

    // Likewise, once its end was told, but only for who comes back at once
    void KeepUnfinished(UI_Node const& field, Unfinished const& editing);
    std::optional<Unfinished> FindUnfinished(UI_Node const& field) const;
    UI_Node* FindNextField(UI_Node const& text) const; // in which people go on with it, or null

    // The field was that of a control, which opens it again for those who return.
    void RememberClosed(UI_Node const& field, UI_Node& control, std::function<void()> const& open);

    std::vector<ModalWindow>& GetModalWindows() { return mModalWindows; } // the innermost last
    OS_Window* GetModalWindow() const
    {
        return mModalWindows.empty() ? nullptr : mModalWindows.back().window;
    }

    // In all places but the leaf of the present one: who takes that out moves the focus himself.
    void Replace(UI_Node const* node, UI_Node* replacement, bool includeDescendants);
    void ReplaceInMemory(UI_Node const* node, UI_Node* replacement, bool includeDescendants);
    void PutBack(UI_Node const& node); // which has a parent again: people go on there
    void Forget(UI_Node const* window); // which dies
    void Clear(); // where people were, and are but for the leaf

private:
    struct Left;
    struct Selecting { // of text by people
        bool isBackwards;
        HWND holder; // of the mouse, if they do it with that
    };

    void ReturnTo(Left const& left);
    void GiveTo(UI_Node& leaf);
    void GoOn(Typed const& typed);
    Typed const* FindLeft(UI_Node const& field) const; // or null
    std::vector<Typed>::const_iterator FindClosed(UI_Node const* caret) const;
    void ForgetClosed(UI_Node const* caret);
    bool IsEnding(Typed const& typed) const;
    bool ReturnsTo(UI_Node const& node) const;
    bool IsTyping(UI_Node const& text) const;
    controls::UI_TextEdit* FindTypingField() const; // where people type now, or null
    bool IsTypingIn(UI_Node const& node) const;
    bool IsInterrupted() const;
    bool IsLost(UI_Node const* pressed) const; // since nobody can take it
    void KeepInterrupted(Typed const& place, Selecting const& selecting = {});
    template <class Change> void ForEachInterrupted(Change const& change);

    // A window that people left, maybe for a message in the middle of an interruption
    struct Left : TabStart {
        Haven leaf = {};
        Typed interrupted = {};
    };

    Place mNow;
    unsigned long long mMoves = 0;
    std::vector<HWND> mUsed; // windows, the last one last
    std::map<UI_Node const*, Left> mByWindow; // those without the focus
    std::vector<ModalWindow> mModalWindows;
    std::vector<WeakNode<UI_Node>> mTyping; // texts that people edit, or come back to
    std::vector<Typed> mLeft; // the last one last
    std::vector<UI_Node const*> mEnding; // carets of texts of whose end all hear just now
    std::vector<Typed> mClosed; // fields that are hidden, or that somebody still keeps
    struct {
        Typed place;
        unsigned long long moves;
        utility::OS_Time time;
        utility::OS_Time message; // during which that happened
        Selecting selecting;
    } mInterrupted{};
    WeakNode<UI_Node> mInterrupting; // the leaf
};

// Whether the kept node is the other one or, if descendants are included, lies in it
bool Concerns(UI_Node const* kept, UI_Node const* node, bool includeDescendants);

} // namespace zylui::ui
