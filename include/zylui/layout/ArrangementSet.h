#pragma once

#include "zylui/layout/IArrangement.h"

#include <boost/intrusive_ptr.hpp>

#include <cstddef>
#include <vector>

namespace zylui::arrange {

// The ways to arrange one item. None of them needs as much room as another both in width and in
// height. Where two are equally good, the earlier one wins.
class ZYLUI_API ArrangementSet {
public:
    using Candidate_ = boost::intrusive_ptr<impl::IArrangement>;

    // Drops the candidates that need no less room than the new one, or the new one itself.
    void AddArrangement(Candidate_ candidate);
    void Clear() { mCandidates.clear(); }

    bool Empty() const { return mCandidates.empty(); }
    std::size_t Size() const { return mCandidates.size(); }
    Candidate_ At(std::size_t index) const { return mCandidates[index]; }
    void PrepareAll();

    Candidate_ Select(PointT<float> const& size) const; // null when the set is empty
    PointT<float> Arrange(RectT<float> const& rect) const;
    PointT<float> BestSize() const; // the least size of the candidate with the finest proportions

private:
    std::vector<Candidate_> mCandidates;
};

} // namespace zylui::arrange
