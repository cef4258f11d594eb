/*
 * Checks the surfaces that paint through the system: into pixels in memory, into a device context,
 * and into layers and caches on top of another surface. Most tests paint into a Picture and
 * compare its pixels with letters, or with a second picture that was painted in another way.
 * Layers, saved states and lent device contexts live in inner blocks, because their work is
 * completed or undone when they are destroyed, and the result is checked after that. The last test
 * collects the calls that must be refused, with their codes.
 */
#include "support/Picture.h"
#include "support/RaisedCode.h"
#include "support/RecordingSurface.h"
#include "zylui/drawbot/BasicSurfaceReferenceInterface.h"
#include "zylui/drawbot/CacheInterface.h"
#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/drawbot/GdiOwners.h"
#include "zylui/drawbot/ImageP.h"
#include "zylui/drawbot/KeptPicture.h"
#include "zylui/drawbot/OSSurfaceInterface.h"
#include "zylui/drawbot/OSSurfaceP.h"
#include "zylui/drawbot/ScAcquireSurfaceHDC.h"

#include <functional>

namespace zylui::drawbot {
namespace {

class OSSurfaceInterfaceTest : public PictureTest {
protected:
    BrushP Brush(ColorRGBA const& color) const { return {supplier.get(), color}; }
    // The four numbers are origin and size, not two corners. As they are whole, the path counts as
    // lying on the grid.
    PathP Rect(RectT<Long32> const& rect) const
    {
        PathP path(supplier.get());
        path->AddRect(rect);
        return path;
    }
    // The matrix starts as the identity.
    static MatrixT<float> Move(float x, float y) { return MatrixT<float>(true).Translate(x, y); }
};

TEST_F(OSSurfaceInterfaceTest, ShapesOnWholeNumbersAreSharpWithAndWithoutAntiAliasing)
{
    for (AntiAliasPolicy const policy : {kAntiAliasNone, kAntiAliasNormal, kAntiAliasHigh}) {
        SCOPED_TRACE(policy);
        Picture picture(supplier.get(), 10, 5);
        picture->SetAntiAliasPolicy(policy);
        picture->PaintRect(kRed, {1, 1, 2, 3});
        picture->FillPath(Brush(kBlue), Rect({3, 1, 2, 3}), kFillWinding);
        // The outline of the 1 by 1 rect has its lines at 7 and 8, and the pen reaches 1 to either
        // side. That covers columns 6 to 8 and leaves no hole.
        picture->StrokePath(PenP(supplier.get(), kBlack, 2), Rect({7, 2, 1, 1}));
        EXPECT_EQ(picture.AsText(),
            "..........\n"
            ".rrbb.###.\n"
            ".rrbb.###.\n"
            ".rrbb.###.\n"
            "..........\n");
    }
}

TEST_F(OSSurfaceInterfaceTest, OutlinesCoverWholePixelsAtEveryScale)
{
    for (float const scale : {1.f, 1.25f, 1.5f, 1.75f}) {
        SCOPED_TRACE(scale);
        Picture picture(supplier.get(), 10, 6);
        Drawbot drawbot(supplier.get(), picture.surface.GetMutableImpl());
        picture->SetAntiAliasPolicy(kAntiAliasNormal);
        picture->Transform(MatrixT<float>(true).Scale(scale, scale, 0, 0));
        // Dividing by the scale gives the same rect in pixels each time, from (1.2, 0.8) to (9.2,
        // 4.8). The edges go to the nearest whole pixel, which are columns 1 to 8 and rows 1 to 4.
        // The pen of 1 must come out one pixel wide even at 1.75.
        RectT<float> const rect(1.2f / scale, 0.8f / scale, 8 / scale, 4 / scale);
        utils::DrawOutline(&drawbot, rect, kRed, 0, utils::kAllEdges, 1);
        EXPECT_EQ(picture.AsText(),
            "..........\n"
            ".rrrrrrrr.\n"
            ".r......r.\n"
            ".r......r.\n"
            ".rrrrrrrr.\n"
            "..........\n");
    }
}

TEST_F(OSSurfaceInterfaceTest, AnAreaHasThePixelsWhoseCentresItCovers)
{
    // The picture is plain red, so stretching it cannot change its colour and its edges alone are
    // tested.
    std::vector<unsigned> pixels(16, 0xFFFF0000);
    BufferImageP const image(
        supplier.get(), 4, 4, 16, kPixelBGRAPremultiplied, pixels.data(), nullptr);
    struct {
        char const* name;
        std::function<void(Drawbot&, RectT<float> const&)> paint;
    } const areas[] = {
        {"rect", [](Drawbot& drawbot, auto& rect) { drawbot.GetSurface()->PaintRect(kRed, rect); }},
        {"path", [](Drawbot& drawbot, auto& rect) { utils::DrawRect(&drawbot, rect, kRed); }},
        {"clip",
            [](Drawbot& drawbot, auto& rect) {
                utils::ClipToRect(rect, &drawbot);
                // Far larger than the clip, so the clip alone decides what is painted.
                drawbot.GetSurface()->PaintRect(kRed, {-100, -100, 200, 200});
            }},
        {"picture",
            [&](Drawbot& drawbot, auto& rect) {
                drawbot.GetSurface()->DrawImage(*supplier, image, rect, nullptr, 1);
            }},
    };

    for (float const scale : {1.f, 1.25f, 1.5f, 1.75f}) {
        for (RectT<float> const& rect :
            {RectT<float>(1, 0, 3, 1), RectT<float>(2, 0, 2.4f, 1), RectT<float>(3.2f, 0, 5, 1)}) {
            std::string expected;
            // The left edge counts and the right one does not. The rect from 1 to 4 at a scale of
            // 1.5 runs from 1.5 to 6, so it has the centres 1.5 to 5.5, which are pixels 1 to 5.
            // Rects that share an edge thus neither overlap nor leave a gap.
            for (float centre = 0.5f; centre < 20; ++centre)
                expected +=
                    centre >= rect.Left() * scale && centre < rect.Right() * scale ? 'r' : '.';
            for (auto const& area : areas) {
                SCOPED_TRACE(testing::Message() << area.name << rect.Left() << " by " << scale);
                Picture picture(supplier.get(), 20, 1);
                picture->Transform(MatrixT<float>(true).Scale(scale, scale, 0, 0));
                Drawbot drawbot(supplier.get(), picture.surface.GetMutableImpl());
                area.paint(drawbot, rect);
                EXPECT_EQ(picture.AsText(), expected + '\n');
            }
        }
    }
}

TEST_F(OSSurfaceInterfaceTest, AnOutlineIsWholeWhenItIsCutToItsFrame)
{
    for (float const scale : {1.25f, 1.5f, 1.75f}) {
        // The frame's edges fall on different fractions of a pixel: at 1.25 the left one lies at
        // 1.25, 2.5, 3.75 and 5.
        for (float place = 1; place <= 4; ++place) {
            SCOPED_TRACE(testing::Message() << place << " by " << scale);
            RectT<float> const frame(place, 1, 8, 4);
            auto const paint = [&](bool isCut) {
                Picture picture(supplier.get(), 24, 10);
                picture->SetAntiAliasPolicy(kAntiAliasNormal);
                picture->Transform(MatrixT<float>(true).Scale(scale, scale, 0, 0));
                Drawbot drawbot(supplier.get(), picture.surface.GetMutableImpl());
                if (isCut)
                    utils::ClipToRect(frame, &drawbot);
                utils::DrawOutline(&drawbot, frame, kRed, 0, utils::kAllEdges, 1);
                return picture.AsText();
            };
            // Clip and outline have to round the same edge the same way; otherwise the clip would
            // cut off a side of the outline.
            EXPECT_EQ(paint(true), paint(false));
        }
    }
}

// As when the mouse moves over a part of it
TEST_F(OSSurfaceInterfaceTest, APictureLooksTheSameWhenAPartIsPaintedAgain)
{
    std::vector<unsigned> pixels(20);
    // Neighbouring columns differ, so a shift by a single column would show.
    for (std::size_t i = 0; i < pixels.size(); ++i)
        pixels[i] = i % 2 ? 0xFFFF0000 : 0xFF0000FF;
    BufferImageP const image(
        supplier.get(), 20, 1, 80, kPixelBGRAPremultiplied, pixels.data(), nullptr);
    for (float const scale : {1.25f, 1.5f, 1.75f}) {
        SCOPED_TRACE(scale);
        Picture picture(supplier.get(), 35, 2);
        picture->Transform(MatrixT<float>(true).Scale(scale, scale, 0, 0));
        picture->DrawImage(image, {0, 0}, 1);
        std::string const before = picture.AsText();
        // Multiples of four land on whole pixels at these scales: 4 becomes 5, 6 or 7. The clip
        // shrinks from round to round, and within it the picture must choose the same source
        // columns as when it was drawn whole.
        for (Long32 cut = 0; cut < 20; cut += 4) {
            picture->Clip(Rect({cut, 0, 20, 2}), kFillWinding);
            picture->DrawImage(image, {0, 0}, 1);
            EXPECT_EQ(picture.AsText(), before);
        }
    }
}

// One icon of a sheet shows nothing of those beside it.
TEST_F(OSSurfaceInterfaceTest, APartOfAPictureLooksLikeAPictureOfItsOwn)
{
    constexpr int kSize = 8, kColumns = 3;

    // Sheets of three icons, and the middle one alone, for a screen of that scale
    auto const makeImage = [&](int scale, bool isAlone) {
        // The lone icon starts counting where the middle one begins in the sheet, so both get the
        // same pattern from the code below.
        int const size = kSize * scale, first = isAlone ? size : 0;
        int const width = isAlone ? size : kColumns * size;
        SurfaceP surface(supplier.get(), width, size, false);
        for (int x = 0; x < width; ++x) {
            int const column = (first + x) / size;
            // The neighbours are plain red and the middle icon has no red at all, so a neighbour
            // that is blended in at the edge changes the result. The pattern of blue and green
            // shows shifts within the icon.
            for (int y = 0; y < size; ++y)
                surface->PaintRect(column != 1        ? kRed
                        : (x % size + y * y) % 3 == 0 ? kBlue
                                                      : kGreen,
                    RectT<float>(RectT<Long32>(x, y, 1, 1)));
        }
        return surface->GetSurfaceImage();
    };
    auto const sheet = makeImage(1, false), icon = makeImage(1, true);
    auto const sheets = makeImage(1, false), icons = makeImage(1, true); // for both scales
    sheets->AppendVariant(2, makeImage(2, false));
    icons->AppendVariant(2, makeImage(2, true));
    // The part is given in units of the sheet, also when the variant with twice the pixels is the
    // one drawn.
    RectT<float> const middle(kSize, 0, kSize, kSize);

    struct {
        char const* name;
        MatrixT<float> matrix;
    } const ways[] = {
        {"upright", Move(0, 0)},
        {"mirrored", MatrixT<float>(true).Scale(-1, 1, 15, 0)},
        {"turned", MatrixT<float>(true).Rotate(30, {15, 15})},
    };
    for (auto const& way : ways) {
        for (float const scale : {1.f, 1.25f, 1.5f, 2.f}) {
            for (auto const policy :
                {kInterpolationNearest, kInterpolationLow, kInterpolationHigh}) {
                // One place on whole units, one off them, and one that stretches the icon by
                // different factors in width and height.
                for (RectT<float> const& place : {RectT<float>(11, 10, 8, 8),
                         RectT<float>(10.3f, 9, 8, 8), RectT<float>(9, 8, 11, 13)}) {
                    SCOPED_TRACE(testing::Message() << way.name << " by " << scale << ", policy "
                                                    << policy << ", at " << place.Left());
                    auto const draw = [&](auto const& image, RectT<float> const* part) {
                        Picture picture(supplier.get(), 60, 60);
                        picture->SetInterpolationPolicy(policy);
                        picture->Transform(MatrixT<float>(true).Scale(scale, scale, 0, 0));
                        picture->Transform(way.matrix);
                        picture->DrawImage(*supplier, *image, place, part, 1);
                        picture->Flush();
                        return picture.pixels;
                    };
                    // The sheet is drawn with a part and the icon without one, and every pixel
                    // must agree.
                    EXPECT_EQ(draw(sheet, &middle), draw(icon, nullptr));
                    EXPECT_EQ(draw(sheets, &middle), draw(icons, nullptr));
                    if (scale == 2) {
                        // The finer variant has a pattern of its own, so a difference proves that
                        // it was used at a scale of 2. Without this check, both sides above could
                        // pass with the coarse one.
                        EXPECT_NE(draw(sheets, &middle), draw(sheet, &middle));
                    }
                }
            }
        }
    }
}

TEST_F(OSSurfaceInterfaceTest, FarAlongAContentAllLooksAsAtItsStart)
{
    Picture icon(supplier.get(), 5, 5);
    icon->PaintRect(kGreen, {1, 1, 3, 3});
    auto const draw = [&](float place, float scale) {
        Picture picture(supplier.get(), 80, 60);
        Drawbot drawbot(supplier.get(), picture.surface.GetMutableImpl());
        picture->SetAntiAliasPolicy(kAntiAliasNormal);
        picture->Transform(MatrixT<float>(true).Scale(scale, scale, 0, 0));
        // Takes back the offset that everything below is drawn at, so the result should not depend
        // on it.
        picture->Transform(MatrixT<float>(true).Translate(0, -place));
        picture->DrawImage(*icon->GetSurfaceImage(), {40, place + 3}, 1);
        utils::DrawOutline(&drawbot, {2, place + 1, 50, 35}, kRed, 4, utils::kAllEdges, 1);
        utils::DrawLineRect(&drawbot, {2, place + 30, 50, 1}, kBlue);
        utils::DrawString(&drawbot, L"DejaVu Sans", kBlack, L"Take", {6, place + 4, 40, 19}, 11,
            kTextLeft, kTruncateNone, false, false, utils::kNoMnemonic, nullptr);
        picture->Flush();
        return picture.pixels;
    };
    for (float const scale : {1.f, 1.25f}) {
        auto const start = draw(0, scale);
        // Floats are coarse out here: steps of 0.5 at 5e6 and of 1 at 9000004 and 15000012. Scaled
        // by 1.25, the last is 18750015, which a float cannot hold, as its steps are 2 from
        // 16777216 on. All three places are multiples of 4, so at 1.25 they still lie a whole
        // number of pixels away and the pictures can be equal.
        for (float const place : {5e6f, 9000004.f, 15000012.f})
            EXPECT_EQ(draw(place, scale), start) << place << " by " << scale;
    }
}

TEST_F(OSSurfaceInterfaceTest, GradientsRunFromPointToPoint)
{
    Picture picture(supplier.get(), 8, 2);
    // Two stops at the same position make a hard edge. At half of 8 it lies between columns 3 and
    // 4.
    LinearShaderP::Stops_ const stops{{0, kRed}, {0.5f, kRed}, {0.5f, kBlue}, {1, kBlue}};
    picture->ShadePath(
        LinearShaderP(supplier.get(), {0, 0}, {8, 0}, stops), Rect({0, 0, 8, 2}), kFillWinding);
    EXPECT_EQ(picture.AsText(), "rrrrbbbb\nrrrrbbbb\n");
}

TEST_F(OSSurfaceInterfaceTest, AGradientShowsNothingOfItsEndAtItsStart)
{
    for (float const top : {1.f, 1.25f, 1.5f, 1.75f}) {
        SCOPED_TRACE(top);
        // The picture is one pixel wide, so the index of a pixel is its row.
        Picture picture(supplier.get(), 1, 10);
        picture->SetAntiAliasPolicy(kAntiAliasNormal);
        picture->PaintRect(kWhite, {0, 0, 1, 10});
        Drawbot drawbot(supplier.get(), picture.surface.GetMutableImpl());
        utils::DrawGradient(&drawbot, {0, top, 1, 6}, kWhite, kBlack, 0.5f, -90);
        picture->Flush();
        // The gradient goes from white to black, so row 1 must not be darker than row 2. It would
        // be if the black end were repeated in the row where the gradient begins. The colours are
        // grey, so one channel is enough.
        EXPECT_GE(picture.pixels[1] & 0xFF, picture.pixels[2] & 0xFF);
    }
}

TEST_F(OSSurfaceInterfaceTest, ClipAndTransformLastUntilTheStateIsPopped)
{
    Picture picture(supplier.get(), 6, 4);
    {
        // Restores transform, clip and anti-aliasing at the end of the block.
        ScSaveSurfaceState const saved(picture.surface.GetMutableImpl());
        picture->Transform(Move(1, 1));
        PathP frame = Rect({0, 0, 4, 3});
        // Under the even-odd rule the inner rect becomes a hole, seen as the two dots in row 2.
        frame->AddRect(RectT<Long32>(1, 1, 2, 1));
        picture->Clip(frame, kFillEvenOdd);
        // The bounds are told in the moved coordinates; in pixels the clip begins at (1, 1).
        EXPECT_EQ(picture->GetClipBounds(), (RectT<Long32>(0, 0, 4, 3)));
        EXPECT_FALSE(picture->IsWithinClipBounds({4, 0, 2, 2}));
        picture->SetAntiAliasPolicy(kAntiAliasNormal);
        picture->PaintRect(kRed, {0, 0, 100, 100});
    }
    EXPECT_EQ(picture->GetAntiAliasPolicy(), kAntiAliasNone);
    // Painted at the very corner, outside the clip and without the move, so both must be gone.
    picture->PaintRect(kBlue, {0, 0, 2, 1});
    EXPECT_EQ(picture.AsText(),
        "bb....\n"
        ".rrrr.\n"
        ".r..r.\n"
        ".rrrr.\n");
}

TEST_F(OSSurfaceInterfaceTest, LayersOverLayersShowWhereTheirSourceWouldHaveDrawn)
{
    Picture picture(supplier.get(), 8, 5);
    picture->PaintRect(kWhite, {0, 0, 8, 5});
    picture->Transform(Move(1, 0));
    {
        // The bounds are pixels of the picture and are not moved with it: columns 2 to 6 and rows
        // 1 to 4. What is painted into the layer does follow the move. The red square thus covers
        // columns 1 to 4, of which 2 to 4 lie in the layer.
        RectT<Long32> const outerBounds(2, 1, 5, 4);
        SurfaceP outer(supplier.get(), picture.surface.GetMutableImpl(),
            /*onDevice=*/false, &outerBounds);
        outer->PaintRect(kRed, {0, 0, 4, 4});

        RectT<Long32> const innerBounds(3, 2, 2, 2);
        // Destroyed before the outer layer, so its pixels reach the outer one first and go on to
        // the picture with it. It covers columns 3 and 4 of rows 2 and 3, and its blue pixel lands
        // in column 3 of row 2.
        SurfaceP inner(supplier.get(), outer.GetMutableImpl(), /*onDevice=*/false, &innerBounds);
        EXPECT_EQ(inner->GetOutputSurface(), outer.GetImpl());
        inner->PaintRect(kBlue, {2, 2, 1, 1});
    }
    // A layer replaces what it covers, where it is transparent too.
    EXPECT_EQ(picture.AsText(),
        "oooooooo\n"
        "oorrr..o\n"
        "oorb...o\n"
        "oor....o\n"
        "oo.....o\n");
}

TEST_F(OSSurfaceInterfaceTest, ALayerThatNothingCanBeSeenOfLeavesItsSourceInOrder)
{
    Picture picture(supplier.get(), 4, 1);
    {
        ScSaveSurfaceState const saved(picture.surface.GetMutableImpl());
        // An empty clip leaves the layers no pixels, but they must still accept calls.
        picture->Clip(Rect({0, 0, 0, 0}), kFillWinding);
        SurfaceP layer(supplier.get(), picture.surface.GetMutableImpl(),
            /*onDevice=*/false);
        SurfaceP inner(supplier.get(), layer.GetMutableImpl(), /*onDevice=*/false);
        inner->Transform(Move(2, 0));
        inner->PaintRect(kRed, {0, 0, 4, 1});
    }
    // This appears at the corner, so neither the empty clip nor the move of the inner layer has
    // stayed with the picture.
    picture->PaintRect(kBlue, {0, 0, 1, 1});
    EXPECT_EQ(picture.AsText(), "b...\n");
}

TEST_F(OSSurfaceInterfaceTest, ACacheLooksLikeDrawingAnew)
{
    FontP const font(supplier.get(), L"DejaVu Sans", nullptr, 8);
    auto const draw = [&](SurfaceInterface& surface) {
        surface.PaintRect(kRed, {1, 1, 10, 5});
        surface.DrawString(Brush(kBlack), font, L"Cached", {2, 10}, kTextLeft, kTruncateNone, 0);
    };
    Picture anew(supplier.get(), 80, 30);
    Picture cached(supplier.get(), 80, 30);
    for (Picture* const picture : {&anew, &cached}) {
        (*picture)->SetAntiAliasPolicy(kAntiAliasNormal);
        (*picture)->Transform(MatrixT<float>(true).Scale(1.5f, 1.5f, 0, 0).Translate(4.5f, 3));
    }
    // One picture gets the drawing directly and the other through a cache, in the same coordinates
    // and under the same transform.
    draw(*anew.surface.GetMutableImpl());
    // The area is in units: 45 by 15 at a scale of 1.5 is 67.5 by 22.5 pixels, so its edges do not
    // fall on whole pixels.
    auto const cache = cached->PushCacheStack({0, 0, 45, 15}, kCacheDefault);
    draw(*cache->GetSurface());
    cached->DrawCache(*cache);
    // The letters come first because they are easier to read when the test fails; the pixels below
    // are the stricter check.
    EXPECT_EQ(cached.AsText(), anew.AsText());
    EXPECT_EQ(cached.pixels, anew.pixels);
}

TEST_F(OSSurfaceInterfaceTest, WhatIsTooLargeForACacheGoesWithout)
{
    Picture picture(supplier.get(), 4, 4);
    // Nothing is raised; the answer is null, so a caller has to test for it and draw without a
    // cache. The second call shows that an area larger than the picture is not refused for that
    // alone.
    EXPECT_EQ(picture->PushCacheStack({0, 0, 4, 40000}, kCacheDefault), nullptr);
    EXPECT_NE(picture->PushCacheStack({0, 0, 4, 400}, kCacheDefault), nullptr);
}

// A device context over a bitmap, as a window's is over the screen.
class DevicePicture {
public:
    DevicePicture(int width, int height)
        : mDC(CreateCompatibleDC(nullptr))
        , mWidth(width)
        , mHeight(height)
    {
        BITMAPINFO info = {};
        info.bmiHeader.biSize = sizeof info.bmiHeader;
        info.bmiHeader.biWidth = width;
        // A negative height puts the top row first, so the first pixel is the upper left one, as
        // AsText expects.
        info.bmiHeader.biHeight = -height;
        info.bmiHeader.biPlanes = 1;
        // With 32 bits a pixel, rows need no padding and the pixels can be read as one array.
        info.bmiHeader.biBitCount = 32;
        void* bits = nullptr;
        mBitmap.Reset(CreateDIBSection(mDC.Get(), &info, DIB_RGB_COLORS, &bits, nullptr, 0));
        mPixels = static_cast<unsigned*>(bits);
        // The former bitmap is kept because ours must be taken out of the context again before it
        // can be deleted.
        mOldBitmap = SelectObject(mDC.Get(), mBitmap.Get());
    }
    // This runs before the members are destroyed, and those go in reverse order, the bitmap before
    // its context.
    ~DevicePicture() { SelectObject(mDC.Get(), mOldBitmap); }

    HDC GetDC() const { return mDC.Get(); }

    // The blue, green and red parts as letters
    std::string AsText() const
    {
        std::string text;
        for (int i = 0; i < mWidth * mHeight; ++i) {
            // The top byte is left out, as GDI does not keep alpha.
            unsigned const color = mPixels[i] & 0xFFFFFF;
            text += color == 0 ? '.' : color == 0xFF ? 'b' : color == 0xFF0000 ? 'r' : '+';
            if ((i + 1) % mWidth == 0)
                text += '\n';
        }
        return text;
    }

private:
    ScOwnedHDC mDC;
    ScOwnedGdiObject<HBITMAP> mBitmap;
    HGDIOBJ mOldBitmap;
    // Belongs to the bitmap and is not freed here.
    unsigned* mPixels;
    int mWidth;
    int mHeight;
};

TEST_F(OSSurfaceInterfaceTest, AWindowIsPaintedInItsUpdateRegionOnly)
{
    DevicePicture window(6, 4);
    // Nothing is painted here; the picture serves to turn a path into a region, by way of its
    // clip.
    Picture mask(supplier.get(), 6, 4);
    PathP path = Rect({1, 1, 2, 3});
    path->AddRect(RectT<Long32>(4, 0, 2, 2));
    mask->Clip(path, kFillWinding);
    auto* const graphics =
        static_cast<OSSurfaceInterface*>(mask.surface.GetMutableImpl())->GetOutputGraphics();
    Gdiplus::Region clipRegion;
    graphics->GetClip(&clipRegion);
    // GDI+ leaves the handle to its caller, so an owner takes it.
    ScOwnedGdiObject<HRGN> const region(clipRegion.GetHRGN(graphics));

    {
        OSSurfaceP const surface(supplier.get(), window.GetDC(), region.Get());
        surface.Get()->PaintRect(kRed, {0, 0, 6, 4});
        EXPECT_TRUE(surface.Get()->IsWithinClipBounds({0, 0, 2, 2}));
        // This rect lies inside the bounding box of the region but touches neither of its two
        // parts, so the region itself has to be asked.
        EXPECT_FALSE(surface.Get()->IsWithinClipBounds({3, 2, 3, 2}));

        // A layer of the window's kind keeps to the region too, and tells it in the same pixels.
        RectT<Long32> const bounds(2, 1, 4, 2);
        SurfaceP layer(supplier.get(), surface.Get(), /*onDevice=*/true, &bounds);
        layer->PaintRect(kBlue, {0, 0, 6, 4});
        EXPECT_FALSE(layer->IsWithinClipBounds({3, 2, 3, 2}));
        std::vector<RectT<Long32>> clip;
        layer->GetOutputClipRects(&clip);
        // The rect is told in pixels of the window; counted from the layer's own corner it would
        // begin at (0, 0).
        EXPECT_EQ(clip, std::vector{bounds});
    }
    EXPECT_EQ(window.AsText(),
        "....rr\n"
        ".rb.bb\n"
        ".rb...\n"
        ".rr...\n");
}

TEST_F(OSSurfaceInterfaceTest, LendsItsDeviceContextForAScope)
{
    DevicePicture window(2, 1);
    OSSurfaceP const surface(supplier.get(), window.GetDC(), nullptr);
    {
        // The surface cannot paint as long as this object holds its device context.
        ScAcquireSurfaceHDC dc(surface.Get());
        HDC const lent = dc;
        // Asking again gives the same handle and does not borrow a second time.
        EXPECT_EQ(lent, static_cast<HDC>(dc));
        EXPECT_EQ(RaisedCode([&] { surface.Get()->PaintRect(kRed, {0, 0, 1, 1}); }), 30);
    }
    // Painting works again after the block. Pixel 0 stays black, so the refused call left nothing
    // behind.
    surface.Get()->PaintRect(kBlue, {1, 0, 1, 1});
    surface.Get()->Flush();
    EXPECT_EQ(window.AsText(), ".b\n");
}

// The pixels of a layer begin where it does.
TEST_F(OSSurfaceInterfaceTest, LendsADeviceContextInItsOwnCoordinates)
{
    for (bool const onDevice : {false, true}) {
        DevicePicture window(6, 4);
        OSSurfaceP const surface(supplier.get(), window.GetDC(), nullptr);
        RectT<Long32> const bounds(2, 1, 3, 3), innerBounds(3, 2, 2, 2);
        SurfaceP layer(supplier.get(), surface.Get(), onDevice, &bounds);
        layer->PaintRect(kRed, {0, 0, 6, 4});
        {
            SurfaceP inner(supplier.get(), layer.GetMutableImpl(), onDevice, &innerBounds);
            inner->PaintRect(kBlue, {0, 0, 6, 4});
            // The temporary lives to the end of the statement, so the context is given back before
            // anything else is painted. (3, 2) is the layer's first pixel, named in the
            // coordinates of the window.
            PatBlt(ScAcquireSurfaceHDC(inner.GetMutableImpl()), 3, 2, 1, 1, WHITENESS);
        }
        PatBlt(ScAcquireSurfaceHDC(layer.GetMutableImpl()), 2, 1, 1, 1, WHITENESS);
        // The pixel is red already; the call shows that the layer still paints after it has lent
        // its context.
        layer->PaintRect(kRed, {4, 1, 1, 1});
        layer->Flush();
        EXPECT_EQ(window.AsText(),
            "......\n"
            "..+rr.\n" // GDI's white has no alpha
            "..r+b.\n"
            "..rbb.\n")
            << onDevice;
    }
}

TEST_F(OSSurfaceInterfaceTest, ItsPictureKeepsTheCallersPixelsAlive)
{
    auto* const pixels = new unsigned[4]{};
    // Static, so that the lambda can count without a capture, as it must to become a plain
    // function pointer.
    static int released;
    // Set here because a static keeps its value if the test is repeated in one process.
    released = 0;
    boost::intrusive_ptr<DataDeleter> deleter(new DataDeleter(pixels, [](void* data) {
        delete[] static_cast<unsigned*>(data);
        ++released;
    }));
    SurfaceP surface;
    surface.SetImpl(supplier->NewBufferSurface(2, 2, 8, kPixelBGRA, pixels, deleter));
    // Gives up the test's own share, so that the pixels live on through the surface and its image.
    deleter.reset();
    surface->PaintRect(kRed, {0, 0, 2, 2});
    auto image = surface->GetSurfaceImage();
    surface.SetImpl(nullptr);
    // The surface is gone but its image still needs the pixels, which the drawing below reads.
    EXPECT_EQ(released, 0);

    Picture picture(supplier.get(), 4, 2);
    picture->DrawImage(*image, {1, 0}, 1);
    EXPECT_EQ(picture.AsText(), ".rr.\n.rr.\n");
    image.reset();
    // The image was the last to hold the pixels, and they are released exactly once.
    EXPECT_EQ(released, 1);
}

// One that knows another kind of image, and has room behind each text
TEST_F(OSSurfaceInterfaceTest, ASubclassDrawsImagesAndMeasuresTextsItsOwnWay)
{
    struct Icon : ImageInterface {
        int GetWidth() const override { return 2; }
        int GetHeight() const override { return 2; }
    };
    struct HostSurface : OSSurfaceInterface {
        HostSurface(SupplierInterface const* supplier, std::vector<unsigned>& pixels, int width)
            : OSSurfaceInterface(supplier, width, static_cast<int>(pixels.size()) / width,
                width * 4, kPixelBGRAPremultiplied, pixels.data(), nullptr)
        {
        }
        void DrawImageImpl(ImageInterface const&, PointT<float> const& point, float) override
        {
            // Paints red instead of an image, so red in the results below means that the call came
            // through this override.
            PaintRect(kRed, {point, {2, 2}});
        }
        float MeasureStringWidth(
            FontInterface const& font, wchar_t const* text, Long32 count) const override
        {
            return OSSurfaceInterface::MeasureStringWidth(font, text, count) + room;
        }
        float room = 0;
    };
    std::vector<unsigned> pixels(8 * 8);
    boost::intrusive_ptr<HostSurface> const surface(new HostSurface(supplier.get(), pixels, 8));
    boost::intrusive_ptr<Icon> const icon(new Icon);
    // The icon is 2 by 2 and the target 8 by 8. The override paints 2 by 2 units and yet fills all
    // 64 pixels, so the scaling is in the transform when it is called.
    surface->DrawImage(*supplier, *icon, {0, 0, 8, 8}, nullptr, 1);
    surface->Flush();
    EXPECT_EQ(pixels, std::vector<unsigned>(8 * 8, 0xFFFF0000));

    Drawbot drawbot(supplier.get(), surface.get());
    auto const paint = [](Drawbot* kept) { utils::DrawRect(kept, {0, 0, 2, 2}, kBlue); };
    KeptPicture().Draw(&drawbot, {0, 0, 2, 2}, {0, 0, 2, 2}, paint); // as meters do
    surface->Flush();
    // Drawn directly, the corner would be blue. It is red, so the kept picture was handed to the
    // override as an image.
    EXPECT_EQ(pixels.front(), 0xFFFF0000);

    FontP const font(supplier.get(), L"Tahoma", nullptr, 12);
    auto const draw = [&](float x, float room) {
        std::vector<unsigned> text(80 * 20);
        boost::intrusive_ptr<HostSurface> const target(new HostSurface(supplier.get(), text, 80));
        target->room = room;
        target->DrawString(Brush(kRed), font, L"Value", {x, 15}, kTextRight, kTruncateNone, 0);
        target->Flush();
        return text;
    };
    // Right alignment goes by the overridden width. With 10 units of room, the text starts 10
    // further left, so drawing at 70 equals drawing at 60 without room.
    EXPECT_EQ(draw(70, 10), draw(60, 0));
}

// As a host has one that shows a panel faintly while it is busy
TEST_F(OSSurfaceInterfaceTest, AReferenceOfTheHostsDrawsKeptPicturesAsImages)
{
    struct FaintSurface : BasicSurfaceReferenceInterface {
        using BasicSurfaceReferenceInterface::BasicSurfaceReferenceInterface;
        void DrawImageImpl(ImageInterface const& image, PointT<float> const& point, float) override
        {
            // Passes on half the opacity whatever the caller asked for, so the override shows as a
            // mixed colour.
            BasicSurfaceReferenceInterface::DrawImageImpl(image, point, 0.5f);
        }
    };
    KeptPicture kept; // as meters have
    // The same kept picture is drawn plainly, faintly and plainly again, so what one surface made
    // of it must not stay for the next.
    for (bool const isFaint : {false, true, false}) {
        Picture picture(supplier.get(), 4, 1);
        FaintSurface faint(supplier.get(), picture.surface.GetMutableImpl(), false, nullptr);
        Drawbot drawbot(supplier.get(), isFaint ? &faint : picture.surface.GetMutableImpl());
        // The callback paints all four pixels, but the second rect lets through the middle two.
        kept.Draw(&drawbot, {0, 0, 4, 1}, {1, 0, 2, 1}, [](Drawbot* target) {
            utils::DrawRect(target, {0, 0, 4, 1}, kBlue);
        });
        EXPECT_EQ(picture.AsText(), isFaint ? ".++.\n" : ".bb.\n");
    }
}

TEST_F(OSSurfaceInterfaceTest, ImagesFadeWithTheirOpacity)
{
    SurfaceP source(supplier.get(), 1, 1, false);
    source->PaintRect(kWhite, {0, 0, 1, 1});
    Picture picture(supplier.get(), 5, 1);
    float x = 0;
    // An opacity beyond 1 or below 0 draws nothing; it is not brought back into the range, as the
    // parts of a colour are.
    for (float const opacity : {0.f, 0.5f, 1.f, 1.5f, -1.f})
        picture->DrawImage(*source->GetSurfaceImage(), {x++, 0}, opacity);
    EXPECT_EQ(picture.AsText(), ".+o..\n");
    EXPECT_NEAR(picture.pixels[1] >> 24, 128, 1);
}

TEST_F(OSSurfaceInterfaceTest, ColoursBeyondTheRangeAreTheNearestOnes)
{
    Picture picture(supplier.get(), 1, 1);
    // Red goes down to 1, green up to 0 and alpha down to 1, which is plain red.
    picture->PaintRect(ColorRGBA(1.2f, -0.2f, 0, 7), {0, 0, 1, 1});
    EXPECT_EQ(picture.AsText(), "r\n");
}

TEST_F(OSSurfaceInterfaceTest, RefusesWhatItCannotDraw)
{
    Picture picture(supplier.get(), 2, 2);
    SurfaceP const offscreen(supplier.get(), 2, 2, false);
    RecordingSupplier const foreign;
    unsigned pixels[4];
    auto const makeBuffer = [&](int width, int height, int rowBytes, int layout) {
        return RaisedCode([&] {
            boost::intrusive_ptr<SurfaceInterface>(
                supplier->NewBufferSurface(width, height, rowBytes, layout, pixels, nullptr));
        });
    };
    auto const makeOffscreen = [&](int width, int height) {
        return RaisedCode([&] { SurfaceP(supplier.get(), width, height, false); });
    };

    EXPECT_EQ(RaisedCode([&] {
        SurfaceP layer(supplier.get(), picture.surface.GetMutableImpl(),
            /*onDevice=*/false);
        // A layer does not hand out its pixels as an image, unlike the offscreen surface, whose
        // image is drawn in other tests.
        layer->GetSurfaceImage();
    }),
        35);
    EXPECT_EQ(
        RaisedCode([&] { picture->SetAntiAliasPolicy(static_cast<AntiAliasPolicy>(3)); }), 23);
    // The refused value is kept all the same, so the policy reads 3 after the call has raised.
    EXPECT_EQ(picture->GetAntiAliasPolicy(), 3);
    EXPECT_EQ(
        RaisedCode([&] { picture->SetInterpolationPolicy(static_cast<InterpolationPolicy>(5)); }),
        24);
    EXPECT_EQ(RaisedCode([&] {
        picture->FillPath(Brush(kRed), Rect({0, 0, 1, 1}), static_cast<FillType>(2));
    }),
        25);
    EXPECT_EQ(RaisedCode([&] {
        // The brush comes from another supplier, and the surface takes its own kind.
        picture->FillPath(BrushP(&foreign, kRed), Rect({0, 0, 1, 1}), kFillWinding);
    }),
        30);
    EXPECT_EQ(makeBuffer(2, 2, 8, 5), 22);
    EXPECT_EQ(makeBuffer(2, 0, 8, kPixelBGRA), 29);
    // Two pixels of 4 bytes need 8 bytes a row, so 7 are too few.
    EXPECT_EQ(makeBuffer(2, 2, 7, kPixelBGRA), 29);
    EXPECT_EQ(makeOffscreen(0, 2), 29);
    // Each side is positive, but together they make 2 to the 40th pixels, more than 32 bits can
    // count.
    EXPECT_EQ(makeOffscreen(1 << 20, 1 << 20), 29);
}

} // namespace
} // namespace zylui::drawbot
