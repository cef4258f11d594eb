#pragma once

#include "zylui/layout/ArrangementSet.h"
#include "zylui/layout/IArrangeable.h"

#include <cstddef>
#include <vector>

namespace zylui::arrange {

class ISeparator;

enum AlignmentHorizontal : int {
    kAlignmentLeft = 0,
    kAlignmentHorizontalCenter = 1,
    kAlignmentRight = 2,
};
enum AlignmentVertical : int {
    kAlignmentTop = 0,
    kAlignmentVerticalCenter = 1,
    kAlignmentBottom = 2,
};

namespace impl {

// Items that are arranged together, with a separator in each gap if the group makes any. Those
// without a candidate, such as hidden ones, take no part and leave no gap. Its kind says which
// arrangements it takes into account, its concrete class what the children are.
class ZYLUI_API AbstractArrangeableGroup : public virtual IArrangeable {
public:
    using Combination = std::vector<ArrangementSet::Candidate_>; // one for each child
    using Separators_ = std::vector<ISeparator*>; // may be null

    explicit AbstractArrangeableGroup(IArrangeable* parent);
    ~AbstractArrangeableGroup() override { EndBuild_(); }

    bool VisitChildren(boost::function<bool(IArrangeable const&)> visitor) const override = 0;
    bool VisitChildren(boost::function<bool(IArrangeable&)> visitor) override = 0;
    void RebuildSelf() override;
    ArrangementSet& ArrangementsSelf() override { return mArrangements; }

    virtual float HorizontalSpacing() const { return 0; }
    virtual float VerticalSpacing() const { return 0; }
    virtual AlignmentHorizontal HorizontalAlignment() const { return kAlignmentLeft; }
    virtual AlignmentVertical VerticalAlignment() const { return kAlignmentTop; }
    virtual ISeparator* BuildSeparator() { return nullptr; }
    virtual void ClearSeparators() { } // disposes of all that were built
    virtual float LeftMargin() const { return 0; }
    virtual float RightMargin() const { return 0; }
    virtual float TopMargin() const { return 0; }
    virtual float BottomMargin() const { return 0; }

    // Where the content begins, and the room from there on. Both are told at each placing.
    virtual void Position(PointT<float> const&) { }
    virtual void SetDimensions(PointT<float> const&) { }

    // Adds the ways to arrange one combination of the children's candidates.
    virtual void BuildArrangements(
        ArrangementSet& set, Combination const& combination, Separators_ const& separators) = 0;

    void BuildSeparators(); // anew, for the present gaps
    void ForgetSeparators_(); // when somebody else has disposed of them
    void SetChildren(std::vector<IArrangeable*>& children) { mChildren = children; }

protected:
    using ChildSets_ = std::vector<ArrangementSet const*>; // of those that take part
    using Choices_ = std::vector<std::size_t>; // a candidate's index for each of them

    static Combination Combine_(ChildSets_ const& sets, Choices_ const& choices);

    // Adds what is worth building: unless the kind knows better, all combinations.
    virtual void BuildBestArrangements_(
        ArrangementSet& set, ChildSets_ const& sets, Separators_ const& separators);

private:
    friend class GroupArrangement;

    void LeaveOut_() override { SetDimensions({}); }

    // What the candidates of one build know of their group: null once they are out of date
    struct Build_ : zylcore::utility::RefCountedObject {
        AbstractArrangeableGroup* group = nullptr;
    };
    boost::intrusive_ptr<Build_> const& GetBuild_();
    void EndBuild_();
    ChildSets_ CollectChildren_();
    void RemakeSeparators_(std::size_t gaps);

    std::vector<IArrangeable*> mChildren;
    Separators_ mSeparators; // one for each gap
    ArrangementSet mArrangements;
    boost::intrusive_ptr<Build_> mBuild;
};

} // namespace impl
} // namespace zylui::arrange
