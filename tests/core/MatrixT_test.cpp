/*
 * Tests the 3 by 3 matrix and the simpler one of scale and translation. Each step acts on the
 * result of those before it, and Invert works in place, so the tests copy a matrix where they need
 * the original later.
 */
#include "zylcore/errors/Error.h"
#include "zylcore/values/ScaleMatrixT.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace zylcore::geom {
namespace {

using Matrix = MatrixT<float>;
using ScaleMatrix = ScaleMatrixT<float>;
using testing::Pointwise;

// Row 0 is read on through all nine values, which relies on the rows lying one after another in
// memory.
std::vector<float> Values(Matrix const& matrix)
{
    return {matrix[0], matrix[0] + 9};
}

void ExpectNear(Matrix const& matrix, std::vector<float> const& values)
{
    EXPECT_THAT(Values(matrix), Pointwise(testing::FloatNear(1e-4f), values));
}

TEST(MatrixTTest, EachStepActsAfterTheOnesBefore)
{
    Matrix matrix(true);
    matrix.Scale(2, 3, 0, 0);
    matrix.Translate(10, 20);
    ExpectNear(matrix, {2, 0, 0, 0, 3, 0, 10, 20, 1});
    // A quarter turn takes (2, 0) to (0, 2) and (0, 3) to (-3, 0). Its centre is where the
    // translation stands, so that stays.
    matrix.Rotate(90, 10, 20);
    ExpectNear(matrix, {0, 2, 0, -3, 0, 0, 10, 20, 1});

    Matrix mirrored(true);
    // Mirroring about x = 5 maps x to 10 - x, hence the translation of 10.
    mirrored.Scale(-1, 1, 5, 0);
    ExpectNear(mirrored, {-1, 0, 0, 0, 1, 0, 10, 0, 1});
}

TEST(MatrixTTest, FullTurnsChangeNothing)
{
    Matrix matrix(true);
    matrix.Scale(0.1f, 0.7f, 3, 4);
    auto const before = Values(matrix);
    matrix.Rotate(-720, 1, 1);
    matrix.Scale(1, 1, 7, 7);
    // Compared exactly: a sine or cosine that is slightly off would show here.
    EXPECT_EQ(Values(matrix), before);
}

TEST(MatrixTTest, InvertsUnlessSingular)
{
    Matrix matrix(true);
    matrix.Scale(2, 4, 1, 1);
    matrix.Rotate(30, 5, 6);
    Matrix product = matrix;
    EXPECT_TRUE(matrix.Invert(true));
    product *= matrix;
    ExpectNear(product, Values(Matrix(true)));

    // 1 / 1e-42 is 1e42, above the largest float of about 3.4e38.
    for (float const scale : {0.0f, 1e-42f}) { // the inverse of the second has no finite value
        Matrix singular(true);
        singular.Scale(scale, 1, 0, 0);
        auto const before = Values(singular);
        EXPECT_FALSE(singular.Invert(false));
        EXPECT_THROW(singular.Invert(true), config::Error);
        // A failed inversion must leave the matrix untouched, whether it returns false or throws.
        EXPECT_EQ(Values(singular), before);
    }
}

TEST(ScaleMatrixTTest, MapsAndJoins)
{
    RectT<float> rect(10, 0, 5, 5);
    // The rectangle spans 10 to 15 and lands on -15 to -10; its left edge is now -15 and its width
    // stays positive.
    ScaleMatrix({0, 0}, {-1, 1}).Transform(rect);
    EXPECT_EQ(rect, RectT<float>(-15, 0, 5, 5));

    ScaleMatrix matrix({10, 0}, {1, 1});
    // The joined matrix acts second: x goes 1 + 10 = 11, then 11 * 2 + 2 = 24.
    matrix.Concat({{2, 0}, {2, 2}});
    PointT<float> point(1, 1);
    matrix.Transform(point);
    EXPECT_EQ(point, PointT<float>(24, 2));

    // Scales about (24, 2), so the point that was mapped there must still land there.
    matrix.Scale({2, 2}, point);
    PointT<float> fixed(1, 1);
    matrix.Transform(fixed);
    EXPECT_EQ(fixed, point);
}

TEST(ScaleMatrixTTest, InvertsEachAxisThatItCan)
{
    ScaleMatrix matrix({10, 20}, {2, 4});
    EXPECT_TRUE(matrix.Invert(true));
    // Undoing 2x + 10 gives 0.5x - 5, and undoing 4y + 20 gives 0.25y - 5.
    EXPECT_EQ(matrix.GetTranslation(), PointT<float>(-5, -5));
    EXPECT_EQ(matrix.GetScale(), PointT<float>(0.5f, 0.25f));

    ScaleMatrix flat({10, 20}, {0, 2});
    // Inverts a copy, so `flat` is still unchanged for the next line.
    EXPECT_FALSE(ScaleMatrix(flat).Invert(false));
    EXPECT_THROW(flat.Invert(true), config::Error);
    // Unlike the full matrix, this one inverts the axis that it can before it throws, and the
    // scale of 0 stays.
    EXPECT_EQ(flat.GetScale(), PointT<float>(0, 0.5f));
}

} // namespace
} // namespace zylcore::geom
