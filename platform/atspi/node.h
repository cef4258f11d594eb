#pragma once

#include "platform/ole/objects_internal.h"
#include "zylui/platform/accessibility/oleacc.h"

#include <atk/atk.h>

#include <bitset>
#include <chrono>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace platform {

// An accessible object of the program, or a part of one that has no object of its own, as screen
// readers know it. Nobody needs to report changes: once the program waits, readers are told of all.
// Answers say what is true now and tell nothing: what is told changes the list of objects that is
// walked for them. So that follows right behind the answer.
class Node {
public:
    using States = std::bitset<64>; // by AtkStateType

    // Known until their objects are gone. Of rows, of which there may be thousands, only those that
    // a reader has asked for lately. What they say is read once somebody asks one of them.
    static Ref<Node> Find(Ref<IAccessible> const& object, LONG child = CHILDID_SELF);
    static Ref<Node> Find(HWND window, LONG id, LONG child = CHILDID_SELF); // or null
    static Ref<Node> GetProgram(); // above all windows
    static Ref<Node> FindFocused(); // as the window with the keys says; or null
    static Ref<Node> FindWithKeys(HWND window, LONG id, LONG child); // or null
    ~Node();

    // Comparing a node with its object tells readers what is different. All have their turn in each
    // round, those that are asked at once.
    static void BeginRound();
    static bool IsRoundOver();
    static void CompareSome();
    static void TellDifferences(); // that answers came upon
    void Compare();
    void PrepareAnswer(); // to a reader's question
    bool IsAlive() const; // never again once it was found gone
    bool HasKeys(); // or the list has them in which it is a row

    static Ref<Node> From(AtkObject* object);
    AtkObject* GetAtk() const { return mAtk; }
    AtkRole GetRole() const;
    std::string const& GetName() const { return mFacts->name; }
    std::string const& GetDescription() const { return mFacts->description; }
    States const& GetStates() const { return mFacts->states; }
    std::string Ask(HRESULT (IAccessible::*question)(VARIANT, BSTR*)) const;
    RECT GetPlace() const;
    Ref<Node> FindAt(POINT point); // the innermost

    Ref<Node> GetParent();
    int GetIndex(); // among the parent's children; negative: it is not there
    int CountChildren();
    Ref<Node> GetChild(int index);
    static bool HasMoreThan(std::size_t most); // objects, also where nobody has asked yet
    int CountSelected();
    Ref<Node> GetSelected(int index);
    void TellSelection(); // that it is another, also for the list of this row

    // What is in a field, or the value of another control
    std::wstring const& GetText() const { return mFacts->text; }
    std::size_t GetStart() const { return mFacts->start; } // of what is selected
    std::size_t GetEnd() const { return mFacts->end; }
    std::size_t GetCaret() const { return mFacts->caret; }
    HWND GetEdit() const; // in which people type now, or null
    // On the screen. Without an edit it is that of the control.
    RECT GetTextPlace(std::size_t start, std::size_t end) const;

    // Changes wait for the program's next message: a dialog may come of them, while the reader
    // waits for its answer.
    void Act();
    void Select(LONG flags);
    void SetText(std::wstring const& text);
    void SelectText(std::size_t start, std::size_t end);
    void ReplaceText(std::size_t start, std::size_t end, std::wstring const& text);

    inline static Ref<Node> focused;

private:
    using Clock = std::chrono::steady_clock;

    struct Facts { // that readers are told when they change
        std::string name, description;
        std::wstring text;
        std::size_t start = 0, end = 0, caret = 0;
        States states;
        std::optional<std::vector<Ref<Node>>> children; // once somebody asked for them

        bool operator==(Facts const& other) const;
    };

    Node(Ref<IAccessible> object, LONG child);
    void GoOn();
    void GoOnIn(Ref<IAccessible> const& object);
    LONG CountSiblings() const; // with itself

    bool IsGone() const { return mFacts && mFacts->states[ATK_STATE_DEFUNCT]; }
    void Unregister(); // what comes back is another
    void ReadOnce(); // in each round
    void Read();
    void JoinRounds(Facts const& now);
    void LeaveRounds();
    bool IsLongUnasked(); // by readers

    // node_facts.cpp
    LONG AskNumber(HRESULT (IAccessible::*question)(VARIANT, VARIANT*)) const;
    bool IsRow() const { return mRole == ROLE_SYSTEM_LISTITEM || mRole == ROLE_SYSTEM_OUTLINEITEM; }
    bool HasCheckBox() const;
    Facts ReadFacts(Facts const& before);
    std::string ReadName() const;
    std::wstring ReadText() const;
    void ReadSelection(Facts& facts, Facts const& before) const;
    States ReadStates(std::wstring const& text, States const& before);

    // node_tree.cpp
    bool IsManagingChildren() const;
    bool IsInRow(); // or is one
    void SetParent(Node& parent);
    bool Has(Node const& child); // nobody looks through all the rows of a list
    Ref<Node> ReadChild(int index, Node* before = nullptr); // what was there
    std::vector<Ref<Node>> ReadChildren(std::vector<Ref<Node>> const& before);
    std::vector<Ref<Node>> ReadWindows(std::vector<Ref<Node>> known);
    IEnumVARIANT* ReadSelected();
    Ref<Node> FindChosenItem();

    // node_deeds.cpp
    bool IsBehindDialog();
    void Do(std::function<void()> deed); // this lives until then

    // node_tell.cpp
    void Tell();
    void TellStates(Facts const& before);
    void TellText(Facts const& before);
    void TellChildren(Facts const& before);

    Ref<IAccessible> mObject; // null: the program
    LONG const mChild;
    LONG const mRole; // of the system's; what readers can do with it depends on that for good
    AtkObject* const mAtk; // which owns the node
    Ref<Node> mSelf; // what is no row holds itself until its object, or the one around it, goes
    HWND mWindow = nullptr; // that it fills, of those of the program
    int mIndex = -1; // among its parent's children
    LONG mSiblings = 0; // when the row was read last

    Ref<IEnumVARIANT> mSelected; // that a reader asked for since the last comparison
    std::unique_ptr<Facts> mFacts; // null until somebody asks, as for most of a long list's rows
    std::unique_ptr<Facts> mTold; // what readers were told last, where that is different
    inline static unsigned sRound = 0;
    unsigned mRound = 0; // in which it was read last
    Clock::time_point mUsed; // when a reader last asked it, or was told of it
    unsigned long long mNumber = 0; // by which it is compared, once it was read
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
