#pragma once

#include "zylcore/Export.h"
#include "zylcore/values/PointT.h"

namespace zylcore::geom {

[[noreturn]] ZYLCORE_API void ThrowNonInvertableMatrix();

// Transforms the row (x, y, 1), so row 2 holds the translation. Whatever is added to a matrix acts
// after what it holds already.
template <class T> class MatrixT {
public:
    constexpr explicit MatrixT(bool identity)
    {
        if (identity)
            SetIdentity();
    }

    constexpr void SetIdentity()
    {
        for (int row = 0; row < 3; ++row)
            for (int column = 0; column < 3; ++column)
                mRows[row][column] = row == column;
    }

    constexpr T* operator[](int row) { return mRows[row]; }
    constexpr T const* operator[](int row) const { return mRows[row]; }

    constexpr MatrixT& operator*=(MatrixT const& other)
    {
        for (auto& row : mRows) {
            T const old[] = {row[0], row[1], row[2]};
            for (int column = 0; column < 3; ++column)
                row[column] = old[0] * other[0][column] + old[1] * other[1][column]
                    + old[2] * other[2][column];
        }
        return *this;
    }

    constexpr MatrixT& Translate(PointT<T> distance) { return Translate(distance.x, distance.y); }
    constexpr MatrixT& Translate(T dx, T dy) { return Append(1, 0, 0, 1, dx, dy); }

    constexpr MatrixT& Scale(T sx, T sy, T centerX, T centerY)
    {
        if (sx == 1 && sy == 1)
            return *this;
        return Append(
            sx, 0, 0, sy, static_cast<T>(1.0 - sx) * centerX, static_cast<T>(1.0 - sy) * centerY);
    }

    // In degrees; a positive angle turns from the x axis toward the y axis, clockwise on a screen.
    MatrixT& Rotate(T angle, PointT<T> center) { return Rotate(angle, center.x, center.y); }
    MatrixT& Rotate(T angle, T centerX, T centerY)
    {
        angle = std::fmod(angle, T(360));
        if (angle == 0)
            return *this;
        auto const radians = static_cast<T>(angle * 0.017453292519943295);
        T const s = std::sin(radians);
        T const c = std::cos(radians);
        return Append(
            c, s, -s, c, centerX * (1 - c) + centerY * s, centerY * (1 - c) - centerX * s);
    }

    // False, or an error when wanted, for a matrix without an inverse, which then stays as it is.
    bool Invert(bool raiseIfSingular);

private:
    constexpr MatrixT& Append(T xx, T xy, T yx, T yy, T dx, T dy)
    {
        MatrixT other(true);
        other[0][0] = xx;
        other[0][1] = xy;
        other[1][0] = yx;
        other[1][1] = yy;
        other[2][0] = dx;
        other[2][1] = dy;
        return *this *= other;
    }

    T mRows[3][3] = {};
};

template <class T> bool MatrixT<T>::Invert(bool raiseIfSingular)
{
    // The products of floats are exact in double, so a singular matrix gives exactly 0 below.
    auto const cofactor = [this](int row, int column) {
        auto const* const a = mRows[(row + 1) % 3];
        auto const* const b = mRows[(row + 2) % 3];
        int const i = (column + 1) % 3;
        int const j = (column + 2) % 3;
        return double(a[i]) * b[j] - double(a[j]) * b[i];
    };
    double const determinant =
        mRows[0][0] * cofactor(0, 0) + mRows[0][1] * cofactor(0, 1) + mRows[0][2] * cofactor(0, 2);

    MatrixT inverse(false);
    bool finite = determinant != 0;
    for (int row = 0; finite && row < 3; ++row) {
        for (int column = 0; column < 3; ++column) {
            inverse[row][column] = static_cast<T>(cofactor(column, row) / determinant);
            finite = finite && std::isfinite(inverse[row][column]);
        }
    }
    if (finite)
        *this = inverse;
    else if (raiseIfSingular)
        ThrowNonInvertableMatrix();
    return finite;
}

} // namespace zylcore::geom
