#pragma once

#include "platform/ole/objects_internal.h"
#include "zylui/platform/accessibility/oleacc.h"

#include <atk/atk.h>

#include <bitset>
#include <functional>
#include <string>
#include <vector>

namespace platform {

// An accessible object of the program, or a part of one that has no object of its own, as screen
// readers know it. They are answered with what they were told last, and told first of what is
// different by then. Nobody needs to report changes: once the program waits, they are told of all.
class Node {
public:
    using States = std::bitset<64>; // by AtkStateType

    // Known until their objects are gone. Of rows, of which there may be thousands, only those that
    // a reader has asked for lately.
    static Ref<Node> Find(Ref<IAccessible> const& object, LONG child = CHILDID_SELF);
    static Ref<Node> Find(HWND window, LONG id, LONG child = CHILDID_SELF); // or null
    static Ref<Node> GetProgram(); // above all windows
    static Ref<Node> FindFocused(); // as the window with the keys says; or null
    ~Node();

    // Comparing a node with its object tells readers what is different. All have their turn in each
    // round, those that are asked at once.
    static void BeginRound();
    static bool CompareSome(); // false: the round is over
    void CompareOnce(); // in each round
    void Compare();
    bool IsAlive() const;
    bool HasKeys(); // or the list has them in which it is a row

    static Ref<Node> From(AtkObject* object);
    AtkObject* GetAtk() const { return mAtk; }
    AtkRole GetRole() const;
    std::string const& GetName() const { return mName; }
    std::string const& GetDescription() const { return mDescription; }
    States const& GetStates() const { return mStates; }
    std::string Ask(HRESULT (IAccessible::*question)(VARIANT, BSTR*)) const;
    RECT GetPlace() const;
    Ref<Node> FindAt(POINT point); // the innermost

    Ref<Node> GetParent();
    int GetIndex(); // among the parent's children; negative: it is not there
    int CountChildren();
    Ref<Node> GetChild(int index);
    int CountSelected();
    Ref<Node> GetSelected(int index);
    void TellSelection(); // that it is another, also for the list of this row

    // What is in a field, or the value of another control
    std::wstring const& GetText() const { return mText; }
    std::size_t GetStart() const { return mStart; } // of what is selected
    std::size_t GetEnd() const { return mEnd; }
    std::size_t GetCaret() const { return mCaret; }
    HWND GetEdit() const; // in which people type now, or null
    RECT GetCharacterPlace(std::size_t place) const; // on the screen; all of it without an edit

    // Changes wait for the program's next message: a dialog may come of them, while the reader
    // waits for its answer.
    void Act();
    void Select(LONG flags);
    void SetText(std::wstring const& text);
    void SelectText(std::size_t start, std::size_t end);
    void ReplaceText(std::size_t start, std::size_t end, std::wstring const& text);

    inline static Ref<Node> focused;

private:
    Node(Ref<IAccessible> object, LONG child);

    LONG AskNumber(HRESULT (IAccessible::*question)(VARIANT, VARIANT*)) const;
    bool IsRow() const;
    bool HasCheckBox() const;
    bool IsManagingChildren() const;
    IEnumVARIANT* ReadSelected();
    Ref<Node> FindChosenItem();
    Ref<Node> ReadChild(int index);
    std::vector<Ref<Node>> ReadChildren();
    std::string ReadName() const;
    std::wstring ReadText() const;
    States ReadStates() const;
    void CompareText();
    void CompareStates();
    void CompareChildren();

    Ref<IAccessible> const mObject; // null: the program
    LONG const mChild;
    AtkObject* const mAtk; // which owns the node
    Ref<Node> mSelf; // what is no row holds itself until its object is gone
    HWND mWindow = nullptr; // that it fills, of those of the program
    int mIndex = -1; // among its parent's children

    Ref<IEnumVARIANT> mSelected; // that a reader asked for since the last comparison
    std::string mName, mDescription;
    std::wstring mText;
    std::size_t mStart = 0, mEnd = 0, mCaret = 0;
    States mStates;
    inline static unsigned sRound = 0;
    unsigned mRound = sRound; // in which it was compared last
    bool mHasTold = false; // which children it has
    std::vector<Ref<Node>> mChildren;
};

inline void intrusive_ptr_add_ref(Node* node)
{
    g_object_ref(node->GetAtk());
}
inline void intrusive_ptr_release(Node* node)
{
    g_object_unref(node->GetAtk());
}

// With the interfaces that a node with this role of the system's needs. It deletes the node at its
// end.
AtkObject* MakeAtkObject(Node& node, LONG role);
void Post(std::function<void()> deed); // for the program's next message

} // namespace platform
