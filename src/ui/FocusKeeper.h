#pragma once

#include "zylui/ui/OS_Window.h"
#include "zylui/ui/WeakNode.h"

#include <functional>
#include <map>
#include <vector>

namespace zylui::ui {

// Where the keyboard focus is, and where people left it in each window.
//
// What an owner disables or hides only until he returns has not been out of use for people. So the
// focus moves on from there when he is done, before the next event, or as soon as somebody asks
// where it is. If people go nowhere else, it comes back when it can.
//
// Whoever takes a node out says so with Replace().
class FocusKeeper {
public:
    struct Place {
        UI_Node* leaf = nullptr; // has the focus
        WeakNode<UI_Node> previous = nullptr; // Tab goes on there after the focus went up,
        bool isPressed = false; // and not after people pressed what they reach by Tab, too
        WeakNode<UI_Node> gapParent = nullptr; // a child was taken out here with the focus
        int gapIndex = 0;
        WeakNode<UI_Node> lost = nullptr; // had it until that could not be used any more
        HWND control = nullptr; // of the host's own, which is no node, and where people were last
    };
    struct ModalWindow {
        OS_Window* window; // null for a dialog of the system
        HWND windowBefore; // where people were when it came up
        WeakNode<UI_Node> leafBefore = nullptr;
    };

    static FocusKeeper& Get(); // as long as the process lasts; the node manager empties it

    Place const& GetPlace() const { return mNow; }
    void MoveTo(UI_Node* leaf, bool isPressed = false); // null: nothing has the focus
    void Stay(bool isPressed); // where it is now, whatever people have lost before
    // Whether a node takes it by `gain`, or one around that node: then it may be back where it was.
    bool Offer(std::function<bool()> const& gain) const
    {
        auto const before = mMoves;
        return gain() || mMoves != before;
    }
    void SetPrevious(UI_Node* node) { mNow.previous = node; }
    void SetGap(UI_Node* parent, int index);

    void SettleLater(); // something was disabled or hidden
    bool IsToSettle() const { return mIsToSettle; }
    void Settle();
    void ExpectBack(UI_Node& leaf); // that cannot be used any more
    void HandleClosed(UI_Node const& field, UI_Node& control); // which will open it again
    void ComeBackTo(UI_Node const& node); // which can be used again, if people were in there
    void HandlePress(UI_Node& window); // of a key or a button: people go on where they are

    // The window that people are in, or come back to from a popup or another program
    HWND GetWindow() const;
    HWND FindLastUsed(HWND except) const; // that they can use, or null
    void Activate(HWND window);
    // A window over that one was active and has gone. The system leads people to a window of the
    // host's own, and not to the panel in there, such as that of a plug-in.
    void LeadIntoPanel(HWND owner);
    void NoteUse(HWND window); // which is active, or will be

    // People come to a window, and go on where they left it. It has its first focus when they have
    // not been there.
    void Welcome(UI_Node& window);
    void Remember(); // before the window loses the focus
    void RememberControl(UI_Node& window); // likewise
    bool ReturnsTo(UI_Node const& node) const; // or into it, with its window
    void ReturnTo(UI_Node& leaf); // which had the focus; who typed there goes on with that
    void GiveTo(UI_Node& leaf); // or else to the next one that can be used

    std::vector<ModalWindow>& GetModalWindows() { return mModalWindows; } // the innermost last
    OS_Window* GetModalWindow() const
    {
        return mModalWindows.empty() ? nullptr : mModalWindows.back().window;
    }

    // People go back from a window that is modal no more, and may have been hidden before it ended.
    void LeadBackFrom(OS_Window* window, bool wasHidden);

    // In all places but the leaf of the present one: who takes that out moves the focus himself.
    void Replace(UI_Node const* node, UI_Node* replacement, bool includeDescendants);
    void ReplaceInMemory(UI_Node const* node, UI_Node* replacement, bool includeDescendants);
    void Forget(UI_Node const* window); // which dies
    void Clear(); // where people were, and are but for the leaf

private:
    void ReturnTo(Place const& place);

    Place mNow;
    bool mIsToSettle = false;
    unsigned long long mMoves = 0;
    std::vector<HWND> mUsed; // windows, the last one last
    std::map<UI_Node const*, Place> mByWindow; // those without the focus
    std::vector<ModalWindow> mModalWindows;
};

// Whether the kept node is the other one or, if descendants are included, lies in it
bool Concerns(UI_Node const* kept, UI_Node const* node, bool includeDescendants);

// For people; while its window is hidden, nothing in there is visible, and all may have the focus
bool MayHaveFocus(UI_Node& node);

} // namespace zylui::ui
