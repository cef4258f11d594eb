/*
 * Checks when the objects behind drawing handles are shared, missing or released.
 */
#include "support/RaisedCode.h"
#include "support/RecordingSurface.h"

#include <gtest/gtest.h>

namespace zylui::drawbot {
namespace {

TEST(SharedPImpl, CopiesShareOneObjectUntilTheLastIsGone)
{
    RecordingSupplier const supplier;
    PathP path(&supplier);
    {
        PathP copy = path;
        copy->MoveTo(PointT<float>(1, 2));
    }
    // Setting the object that the handle already holds must not drop its last reference first, or
    // the object would be gone.
    path.SetImpl(path.GetMutableImpl());
    EXPECT_EQ(static_cast<RecordedPath const*>(path.GetImpl())->text, " M1,2");
    EXPECT_EQ(path->GetReferenceCount(), 1u);
}

TEST(SharedPImpl, WithoutASupplierAHandleStaysEmptyAndRaisesWhenDrawnWith)
{
    RecordingSupplier const supplier;
    RecordingSurface surface(&supplier);
    BrushP const brush(nullptr, ColorRGBA(1, 1));
    EXPECT_EQ(brush.GetImpl(), nullptr);
    // The path has an object, so it is the empty brush that raises.
    EXPECT_EQ(RaisedCode([&] { surface.FillPath(brush, PathP(&supplier), kFillWinding); }), 30);
}

TEST(SharedPImpl, ABufferIsReleasedEvenWhenNoImageWasMade)
{
    int released = 0;
    // The deleter adds one to the int it is given, so 1 means that it ran exactly once.
    BufferImageP const image(nullptr, 1, 1, 4, kPixelBGRA, &released,
        new DataDeleter(&released, [](void* data) { ++*static_cast<int*>(data); }));
    EXPECT_EQ(released, 1);
}

} // namespace
} // namespace zylui::drawbot
