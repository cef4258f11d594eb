/*
 * Checks which candidates an ArrangementSet keeps and which of them it picks for a size.
 * Candidates report fixed sizes, so every expected choice can be worked out by hand. The set is
 * also tried inside a Box, where a candidate that the Box did not make takes over until the next
 * Invalidate.
 */
#include "ArrangeTest.h"

#include <gmock/gmock.h>

#include <array>

namespace zylui::arrange {
namespace {

using ::testing::ElementsAre;

// Takes whatever rect it is given. With one size, least and preferred size are the same.
class Candidate : public impl::IArrangement {
public:
    explicit Candidate(PointT<float> const& size)
        : Candidate(size, size)
    {
    }
    Candidate(PointT<float> const& least, PointT<float> const& preferred)
        : mLeast(least)
        , mPreferred(preferred)
    {
    }

    PointT<float> Arrange(RectT<float> const& rect) override { return rect.GetSize(); }
    bool HorizontallyExpandable() override { return false; }
    bool VerticallyExpandable() override { return false; }
    float MinWidth() override { return mLeast.x; }
    float MinHeight() override { return mLeast.y; }
    float PreferredWidth() override { return mPreferred.x; }
    float PreferredHeight() override { return mPreferred.y; }
    float ExpandedWidth(float) override { return mPreferred.x; }
    float ExpandedHeight(float) override { return mPreferred.y; }

private:
    PointT<float> mLeast;
    PointT<float> mPreferred;
};

TEST(ArrangementSet, KeepsWhatNoOtherBeats)
{
    ArrangementSet set;
    set.AddArrangement(nullptr);
    set.AddArrangement(new Candidate({100, 20}));
    set.AddArrangement(new Candidate({60, 45}));
    auto const* const latest = new Candidate({60, 45});
    set.AddArrangement(const_cast<Candidate*>(latest));
    // Larger than {100, 20} both ways, so it is dropped. The two that stay each win in one
    // direction.
    set.AddArrangement(new Candidate({120, 50}));

    EXPECT_THAT(GetSizes(set), ElementsAre(std::pair(100, 20), std::pair(60, 45)));
    EXPECT_EQ(set.At(1), latest); // of equal ones the last stays

    // As high as {100, 20} but narrower, so it replaces that one and goes to the end. {60, 45} is
    // still the narrowest and stays.
    set.AddArrangement(new Candidate({90, 20}));
    EXPECT_THAT(GetSizes(set), ElementsAre(std::pair(60, 45), std::pair(90, 20)));
}

TEST(ArrangementSet, AnItemLeavesTheCandidatesOfItsHostAlone)
{
    struct Narrow : Candidate {
        using Candidate::Candidate;
        std::array<int, 16> notes{}; // where memory of others would be written
    };
    // This pointer keeps the candidate alive after the set lets go of it, so its notes can still
    // be read.
    boost::intrusive_ptr<Narrow> const narrow(new Narrow({30, 10}));
    Box box({40, 20});
    box.Arrangements().AddArrangement(narrow); // needs less room, so it takes the other's place
    box.Arrange({0, 0, 100, 100});
    EXPECT_EQ(box.placings, 0);
    box.Invalidate();
    EXPECT_EQ(narrow->notes, (std::array<int, 16>()));
    EXPECT_EQ(box.placings, 1) << "in the usual way again";
}

TEST(ArrangementSet, ChoosesForTheSize)
{
    ArrangementSet set;
    set.AddArrangement(new Candidate({100, 20}));
    set.AddArrangement(new Candidate({60, 45}));

    EXPECT_EQ(set.Select({80, 50}), set.At(1)) << "the only one that fits";
    EXPECT_EQ(set.Select({120, 30}), set.At(0));
    // Each excess counts along the full other side. {100, 20} is 50 too wide and 10 too high: 50 *
    // 20 + 10 * 100 = 2000. {60, 45} gives 10 * 45 + 35 * 60 = 2550.
    EXPECT_EQ(set.Select({50, 10}), set.At(0)) << "2000 stick out, not 2550";
    // 60 / 45 is about 1.33 and 100 / 20 is 5, while the golden ratio is about 1.62.
    EXPECT_EQ(set.BestSize(), PointT<float>(60, 45)) << "nearer to the golden ratio";

    set.Clear();
    // The least sizes let both stay, but the preferred height of 0 rules this one out. The other
    // wins although its ratio is just 0.25.
    set.AddArrangement(new Candidate({40, 10}, {40, 0}));
    set.AddArrangement(new Candidate({10, 40}));
    EXPECT_EQ(set.BestSize(), PointT<float>(10, 40)) << "without a height there are no proportions";

    set.Clear();
    EXPECT_EQ(set.Select({80, 50}), nullptr);
    EXPECT_EQ(set.Arrange({0, 0, 80, 50}), PointT<float>());
    EXPECT_EQ(set.BestSize(), PointT<float>());
}

} // namespace
} // namespace zylui::arrange
