#pragma once

#include "RowInUse.h"
#include "zylui/ui/UI_NodeManager.h"

#include <typeinfo>
#include <utility>

namespace zylui::ui {

// Who has the keys in a row of a list or tree has them in the same control of the same row when its
// owner has made all rows anew.
class KeysInRow {
public:
    using Selection = std::pair<std::size_t, std::size_t>; // start, end

    static KeysInRow& Get(); // as long as the process lasts

    void Know(UI_Node& leaf, FocusChangeReason reason); // they come there, which may lie in a row
    bool AreIn(UI_Node const& part) const; // of the control in the row, also where they have ended
    void End(UI_Node const& part); // people leave them to the panel, as by Enter
    // The editing in a field ends, by a key or by whatever takes them away.
    void Leave(UI_Node const& field, Selection const& selection, bool hasAsked);
    void RecallLater(); // when the owner has returned
    bool Recall(bool bringsIntoView); // false if they are where they were

private:
    static RowInUse& GetRow() { return RowInUse::Get(RowInUse::kHasKeys); } // none while elsewhere

    WeakNode<UI_Node> mControl; // that has them
    std::type_info const* mKind = nullptr; // of control
    PointT<float> mOnScreen; // where people see it
    bool mIsTyping = false; // in its field, which may open only then
    std::optional<Selection> mSelection; // there, as it went
    bool mHaveEnded = false; // there, and Tab goes on behind it
    bool mAreBack = false; // by themselves
};

} // namespace zylui::ui
