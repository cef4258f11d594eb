#include "support/NodeTest.h"
#include "support/RaisedCode.h"
#include "support/RecordingSurface.h"
#include "zylui/drawbot/ColorManagement.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <map>

namespace zylui::drawbot {
namespace {

TEST(InplaceSwizzle, ConvertsPixelsWhereTheyStand)
{
    unsigned char pixels[] = {128, 255, 0, 10, 255, 1, 2, 3};
    inplace_swizzle<kPixelARGB, kPixelARGBPremultiplied>(pixels, 2);
    EXPECT_EQ(std::vector(pixels, pixels + 8),
        (std::vector<unsigned char>{128, 128, 0, 5, 255, 1, 2, 3}));
    inplace_swizzle<kPixelARGBPremultiplied, kPixelARGB>(pixels, 2);
    EXPECT_EQ(std::vector(pixels, pixels + 8),
        (std::vector<unsigned char>{128, 255, 0, 9, 255, 1, 2, 3}));
    inplace_swizzle<4, 6>(pixels, 2);
    EXPECT_EQ(std::vector(pixels, pixels + 8),
        (std::vector<unsigned char>{9, 0, 255, 128, 3, 2, 1, 255}));
}

// Gives each monitor the next colour.
class ColorPerMonitor : public AbstractColor {
public:
    bool IsManaged() const override { return false; }
    ColorRGBA Convert(ColorDestinationProfile const& profile) const override
    {
        auto const place = mSeen.emplace(profile.GetDisplayID(), mSeen.size()).first;
        return {static_cast<float>(place->second), 1};
    }

private:
    mutable std::map<void const*, std::size_t> mSeen;
};

// Writes down what it is asked for, and the layout that it may write in.
class ImageParts : public UnManagedImage {
public:
    void Convert(ImageDestinationProfile const& profile, void*) const override
    {
        parts.push_back(Line::Of(RectT<float>(profile.GetSubregion()), " of ",
            RectT<float>(profile.GetBounds()), " layout ", profile.GetPixelLayout()));
    }

    mutable std::vector<std::string> parts;
};

class ColorManagementTest : public testing::Test {
protected:
    ColorManagementTest()
    {
        desk.SetScreens({{{0, 0, 100, 100}, {0, 0, 100, 100}, true, L"left"},
            {{100, 0, 200, 100}, {100, 0, 200, 100}, false, L"right"}});
    }

    platform::TestDesk desk;
    ui::TestNodeManager manager;
    RecordingSupplier supplier;
    RecordingSurface surface{&supplier};
    Drawbot drawbot{&supplier, &surface};
};

TEST_F(ColorManagementTest, EachMonitorGetsItsColour)
{
    boost::intrusive_ptr<AbstractColor> const color(new ColorPerMonitor);
    PaintColorManagedRect(drawbot, {5, 5, 20.5f, 10}, {85, 25}, color);
    EXPECT_THAT(surface.lines,
        testing::ElementsAre("paint #000000FF 5,5 15x10", "paint #FFFFFFFF 20,5 6x10"));

    // Beyond the screens, where the window may come back from
    surface.lines.clear();
    PaintColorManagedRect(drawbot, {5, 5, 20, 10}, {195, 20}, color);
    EXPECT_THAT(surface.lines,
        testing::ElementsAre("paint #FFFFFFFF 5,5 5x10", "paint #FFFFFFFF 10,5 15x10"));

    // The pixels of the screen may be smaller than the units of the rect.
    surface.lines.clear();
    MatrixT<float> twice(true);
    surface.Transform(twice.Scale(2, 2, 0, 0));
    PaintColorManagedRect(drawbot, {5, 5, 20, 10}, {90, 30}, color);
    EXPECT_THAT(surface.lines,
        testing::ElementsAre("paint #000000FF 5,5 5x10", "paint #FFFFFFFF 10,5 15x10"));
}

TEST_F(ColorManagementTest, ImagesAreMadeInThePixelsOfTheScreen)
{
    MatrixT<float> twice(true);
    surface.Transform(twice.Scale(2, 2, 0, 0));
    boost::intrusive_ptr<ImageParts> const image(new ImageParts);
    PaintColorManagedImage(drawbot, {5, 5, 20, 10}, {90, 30}, image);
    EXPECT_THAT(image->parts,
        testing::ElementsAre(
            "10,10 10x20 of 10,10 40x20 layout 4", "20,10 30x20 of 10,10 40x20 layout 4"));
    EXPECT_THAT(surface.lines,
        testing::ElementsAre(
            "image buffer 10,10 10x20 opacity 1", "image buffer 20,10 30x20 opacity 1"));
}

TEST(AbstractVisual, IsManagedByTheCallbackOfTheHost)
{
    boost::intrusive_ptr<ManagedImage> const image(new ManagedImage);
    int called = 0;
    auto const manage = [&] {
        return RaisedCode([&] { image->Manage({}, OpaqueApplicationData(), &called); });
    };
    EXPECT_EQ(manage(), 36);
    SetColorManagementCallback([](ColorDestinationProfile const&, OpaqueApplicationData const&,
                                   void* output) { ++*static_cast<int*>(output); });
    EXPECT_EQ(manage(), 0);
    SetColorManagementCallback(nullptr);
    EXPECT_EQ(manage(), 36);
    EXPECT_EQ(called, 1);
}

} // namespace
} // namespace zylui::drawbot
