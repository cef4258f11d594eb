#pragma once

#include "zylcore/proplist/PropList.h"
#include "zylui/Export.h"
#include "zylui/ui/UI_Node.h"

#include <deque>

namespace zylui::automateui {

// One step on the way to a node: from the node before it to the one with this ID
class ZYLUI_API ChildIdentifier {
public:
    enum ChildType : int {
        kTopLevelWindow = 0,
        kChildOfPrevious = 1,
        kDialogOfPrevious = 2, // a window of its own
        kParentOfPrevious = 3, // only from scripts
    };

    static constexpr Long32 kNoIdIndex = -1;

    ChildIdentifier() = default;
    ChildIdentifier(ChildType type, UTF8String const& id, Long32 idIndex)
        : mChildType(type)
        , mID(id)
        , mIdIndex(idIndex)
    {
    }

    ChildType GetChildType() const { return mChildType; }
    void SetChildType(ChildType const& type) { mChildType = type; }
    UTF8String GetID() const { return mID; }
    void SetID(UTF8String const& id) { mID = id; }
    Long32 GetIdIndex() const { return mIdIndex; }
    void SetIdIndex(Long32 index) { mIdIndex = index; }

    // 0 for the only child of its parent with this ID, else from 1 up in the order of the eye
    static Long32 DetermineIdIndexForNode(boost::intrusive_ptr<ui::UI_Node> node);

    friend bool operator==(ChildIdentifier const& a, ChildIdentifier const& b)
    {
        return a.mChildType == b.mChildType && a.mID == b.mID && a.mIdIndex == b.mIdIndex;
    }

private:
    ChildType mChildType = kTopLevelWindow;
    UTF8String mID;
    Long32 mIdIndex = kNoIdIndex;
};

// Names a node for a later run of the program: the way to it from its window, by the IDs of the
// nodes. Give IDs of your own to windows and to controls of which there are several in one parent,
// or a changed layout leads to another one.
class ZYLUI_API ParentToChildIdContainer {
public:
    enum IndexEnforcement : int {
        kIgnoreIdIndex = 0,
        kRequireIdIndex = 1,
        kPreferIdIndex = 2, // what only the ID finds counts less
    };

    ParentToChildIdContainer() = default; // names no node
    ParentToChildIdContainer(
        boost::intrusive_ptr<ui::UI_Node> node, boost::intrusive_ptr<ui::UI_Node> stopNode)
    {
        Initialize(node, stopNode);
    }

    // From the top or, with a stop node, from below that one
    void Initialize(
        boost::intrusive_ptr<ui::UI_Node> node, boost::intrusive_ptr<ui::UI_Node> stopNode);

    std::deque<ChildIdentifier> const& GetIdentifiers() const { return mIdentifiers; }
    bool IsEmpty() const { return mIdentifiers.empty(); }

    // The way begins below the start node or, without one, at a window. Null for no such node, and
    // for several in view.
    boost::intrusive_ptr<ui::UI_Node> GetNode(boost::intrusive_ptr<ui::UI_Node> startNode = nullptr,
        IndexEnforcement enforcement = kPreferIdIndex) const;

    // As a list of a script. Reading answers false, and keeps what came before, where it breaks.
    bool Serialize(zylcore::proplist::PropList& list) const;
    bool Deserialize(zylcore::proplist::PropList const& list);

    friend bool operator==(ParentToChildIdContainer const& a, ParentToChildIdContainer const& b)
    {
        return a.mIdentifiers == b.mIdentifiers;
    }

protected:
    using Step_ = std::deque<ChildIdentifier>::const_iterator;

    // Puts a step to this node in front of the others, and answers the node that it lies in.
    boost::intrusive_ptr<ui::UI_Node> InsertUniqueIDForSingleNode(
        boost::intrusive_ptr<ui::UI_Node> node);

    // All that the way leads to equally well; what comes from one node, by the rest of the steps;
    // and the windows that it may begin at
    void GetAllMatchingNodes(std::vector<boost::intrusive_ptr<ui::UI_Node>>& nodes,
        boost::intrusive_ptr<ui::UI_Node> startNode, IndexEnforcement enforcement) const;
    void GetAllMatchingNodesRecursive(boost::intrusive_ptr<ui::UI_Node> node,
        std::vector<boost::intrusive_ptr<ui::UI_Node>>& results, Step_ step,
        IndexEnforcement enforcement) const;
    void GetRootNodes(std::vector<boost::intrusive_ptr<ui::UI_Node>>& windows) const;

private:
    std::deque<ChildIdentifier> mIdentifiers;
};

} // namespace zylui::automateui
