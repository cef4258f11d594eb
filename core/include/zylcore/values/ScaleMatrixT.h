/*
 * Maps points and rects by x * scale + translation, with a separate scale and translation for x
 * and y, so it can hold no rotation. Concat, Translate and Scale append a step and return the
 * matrix, so chained calls act in the order they are written. Scale goes through Concat, while
 * Invert turns the matrix around in place.
 */
#pragma once

#include "zylcore/values/MatrixT.h"
#include "zylcore/values/RectT.h"

namespace zylcore::geom {

// Scales first and translates then. Whatever is added to it acts after what it holds already.
template <class T> class ScaleMatrixT {
public:
    // With false the scale is 0, and every point lands on the origin.
    constexpr explicit ScaleMatrixT(bool identity)
        : ScaleMatrixT({0, 0}, identity ? PointT<T>(1, 1) : PointT<T>(0, 0))
    {
    }
    constexpr ScaleMatrixT(PointT<T> translation, PointT<T> scale)
        : mTranslation(translation)
        , mScale(scale)
    {
    }

    constexpr void SetIdentity() { *this = ScaleMatrixT(true); }

    constexpr PointT<T> GetTranslation() const { return mTranslation; }
    constexpr PointT<T> GetScale() const { return mScale; }
    constexpr T GetScaleX() const { return mScale.x; }
    constexpr T GetScaleY() const { return mScale.y; }

    constexpr void Transform(PointT<T>& point) const
    {
        point *= mScale;
        point += mTranslation;
    }
    constexpr void TransformPoints(int count, PointT<T>* points) const
    {
        for (int i = 0; i < count; ++i)
            Transform(points[i]);
    }

    // A mirrored rect keeps a size above 0.
    constexpr void Transform(RectT<T>& rect) const
    {
        // A negative scale swaps the corners: 1 and 3 scaled by -1 become -1 and -3, so the bounds
        // must be found anew.
        PointT<T> corners[] = {rect.GetOrigin(), rect.GetBottomRight()};
        TransformPoints(2, corners);
        rect = BoundingRect(corners, 2);
    }

    constexpr ScaleMatrixT& Concat(ScaleMatrixT const& other)
    {
        mScale *= other.mScale;
        // The old translation passes through the other matrix like a point: (x * 2 + 5) * 3 + 1 is
        // x * 6 + 16.
        other.Transform(mTranslation);
        return *this;
    }
    constexpr ScaleMatrixT& Translate(PointT<T> distance)
    {
        mTranslation += distance;
        return *this;
    }
    constexpr ScaleMatrixT& Scale(PointT<T> factors, PointT<T> center)
    {
        // The translation makes up for how far the center itself would move: center 10 with factor
        // 3 goes to 30, so -20 brings it back to 10.
        PointT<T> moved = center;
        moved *= factors;
        return Concat({center - moved, factors});
    }

    // An axis without scale keeps none. The answer is then false, or an error when wanted.
    bool Invert(bool raiseIfSingular)
    {
        // The scale comes first because the translation needs the new one: scale 2 and translation
        // 10 become 0.5 and -5, which takes 16 back to 3. An axis without scale loses its
        // translation, too. The matrix has changed even when the error is raised.
        mScale = {mScale.x == 0 ? 0 : 1 / mScale.x, mScale.y == 0 ? 0 : 1 / mScale.y};
        mTranslation *= -mScale;
        bool const invertible = mScale.x != 0 && mScale.y != 0;
        if (!invertible && raiseIfSingular)
            ThrowNonInvertableMatrix();
        return invertible;
    }

private:
    PointT<T> mTranslation;
    PointT<T> mScale;
};

} // namespace zylcore::geom
