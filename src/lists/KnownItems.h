#pragma once

#include "KnownPlace.h"
#include "zylui/lists/UI_ListBox.h"
#include "zylui/ui/WeakNode.h"

#include <map>
#include <unordered_map>
#include <utility>

namespace zylui::controls {

// An item at which people are
struct UI_ListBox::KnownItem_ : KnownPlace {
    ui::WeakNode<UI_ListBoxItem> item;
    PointT<float> origin; // in the view
};

// What people were at in a list when they last looked, while its owner takes items out and puts
// others in. Once all have gone, items are known again by what they say.
class UI_ListBox::KnownItems_ {
public:
    // Where the last one went. A single one that comes there next stands for it.
    struct Gap {
        Place_ place = kNoPlace_;
        bool wasSelected = false;
    };

    explicit KnownItems_(UI_ListBox const& list)
        : mList(&list)
    {
    }

    PointT<float> See(); // before the first change; answers where the view begins
    void TakeOut(Place_ place); // before the item goes
    void TakeOutAll();
    Gap TakeGap() { return std::exchange(mGap, {}); }
    void KnowSelected(Place_ place); // before it goes, or when it stands for one that was
    void SelectAgain(Place_ place); // by the program, though it is selected
    void SelectAnother() { mAnchor = {}; } // than had gone: keys go on from this one
    void Renumber() { mSelectedAgain.clear(); }

    std::optional<PointT<float>> FindFirst() const; // where the view shows the same again
    Place_ FindAnchor() const; // when the owner has selected the same again, one by one
    bool WasSelected(Place_ place) const; // or another one that said the same
    bool IsToShow(Place_ place) const; // as it has come or is selected
    bool WasPointedAt() const { return mIsPointedAt; } // any, before one went

private:
    void Know(); // before the first one goes
    bool IsSelectedAgain(Place_ place) const;

    UI_ListBox const* mList;
    std::vector<KnownItem_> mSeen;
    bool mIsEmptied = false; // since then
    Gap mGap;
    bool mIsPointedAt = false;
    std::unordered_multimap<std::size_t, KnownPlace> mSelected; // that went, by what they said
    std::multimap<std::pair<Place_, std::size_t>, KnownPlace>
        mSelectedPlaces; // among so many items

    // Who selects all of them again leaves people where they were.
    std::set<unsigned long long> mSelectedAgain;
    Place_ mAnchorBefore = kNoPlace_;

    // Before the first one went since another was selected
    KnownPlace mAnchor;
    bool mIsAnchorSelected = false;
};

} // namespace zylui::controls
