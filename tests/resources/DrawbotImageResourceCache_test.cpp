/*
 * Tests the picture cache with a fake resource manager that serves one PNG under chosen names and
 * logs what is loaded, so that a cache hit can be told from a second load. The fixture takes real
 * PNG bytes from the application's own manager. One Get asks without a surface, the other with a
 * surface whose transform carries the scale. Both use the name "Tool", so the cases of a test
 * share one entry unless they remove it. The last two tests cover painting while another thread
 * adds versions, and which painted pictures stay.
 */
#include "zylui/resources/DrawbotImageResourceCache.h"

#include "support/Jpeg.h"
#include "support/NodeTest.h"
#include "zylcore/text/Convert.h"
#include "zylui/drawbot/SurfaceP.h"
#include "zylui/resources/ResourceManager.h"
#include "zylui/ui/CustomSettings.h"
#include "zylui/ui/CustomSettingsManager.h"

#include <atomic>
#include <thread>

namespace zylui::utility {
namespace {

using drawbot::ImageInterface;
using drawbot::kImageFilePNG;
using Ratio = ImageInterface::Ratio_;

// Holds one picture under some names and writes down which of them are read.
class SomeResources : public ResourceManager {
public:
    SomeResources(std::vector<std::string> names, std::vector<char> bytes)
        : mNames(std::move(names))
        , mBytes(std::move(bytes))
    {
    }

    void GetBinary(
        UTF16String const& name, UTF16String const&, std::vector<char>* bytes) const override
    {
        read.push_back(zylcore::utility::UTF16to8(name));
        *bytes = mBytes;
    }
    // Questions about a name leave no trace in the log, so it shows loads alone, in their order.
    // Types other than "png" are denied.
    bool HasBinary(UTF16String const& name, UTF16String const& type) const override
    {
        return type == L"png"
            && std::count(mNames.begin(), mNames.end(), zylcore::utility::UTF16to8(name));
    }
    void MakeCursorFromPNG(int, UTF16String const&, short, short, LoadByPolicy) const override { }
    void DisplayCursor(int) const override { }

    // Mutable because GetBinary is const in the base class but has to write here.
    mutable std::vector<std::string> read;

private:
    std::vector<std::string> mNames;
    std::vector<char> mBytes;
};

class ImageCacheTest : public ui::NodeTest {
protected:
    ImageCacheTest()
    {
        manager.GetResourceManager()->GetBinary(L"SP_Add_Sm_N", L"png", &png);
        // Without a surface there is no scale to go by. This setting is what makes the first test
        // expect "Tool@2x" to be read beside "Tool".
        manager.GetCustomSettingsManager()->SetCustomSetting(ui::LOAD_2X_IMAGES, true);
    }

    DrawbotImageResourceCache::Image_ Get(SomeResources const& resources)
    {
        return cache.GetImage(&resources, nullptr, "Tool", kImageFilePNG);
    }
    DrawbotImageResourceCache::Image_ Get(SomeResources const& resources, float scale)
    {
        // One pixel is enough, since nothing is painted: the cache is handed the surface for its
        // transform. The surface ends with this call, while the returned picture lives on.
        drawbot::SurfaceP surface(manager.GetOSDrawSupplier(), 1, 1, false);
        MatrixT<float> matrix(true);
        matrix.Scale(scale, scale, 0, 0);
        surface->Transform(matrix);
        return cache.GetImage(&resources, nullptr, "Tool", kImageFilePNG, surface.GetMutableImpl());
    }

    std::vector<char> png;
    DrawbotImageResourceCache cache;
};

TEST_F(ImageCacheTest, ReadsWhatTheSettingsAskForOnce)
{
    SomeResources const resources({"Tool", "Tool@3to2x", "Tool@2x"}, png);
    auto const image = Get(resources);
    EXPECT_EQ(Get(resources), image);
    // Two calls but one load of each name: the second call came from the cache. "Tool@3to2x" was
    // on offer and still not read.
    EXPECT_EQ(resources.read, (std::vector<std::string>{"Tool", "Tool@2x"}));
    EXPECT_TRUE(image->HasVariant(2));
    EXPECT_FALSE(image->HasVariant(ImageInterface::k3to2Res));

    EXPECT_TRUE(cache.RemoveCachedImage(nullptr, "Tool", kImageFilePNG));
    // The result tells whether there was an entry, so removing it a second time gives false.
    EXPECT_FALSE(cache.RemoveCachedImage(nullptr, "Tool", kImageFilePNG));
}

TEST_F(ImageCacheTest, ALonePictureForDenseScreensIsDrawnLarger)
{
    auto const image = Get(SomeResources({"Tool@2x"}, png));
    // With no plain "Tool" to be had, the "@2x" picture itself counts as the one for ratio 1. Its
    // pixels are not halved, hence the larger drawing.
    EXPECT_EQ(image->GetScaleRatio(), 1);
}

TEST_F(ImageCacheTest, WhatDoesNotDecodeIsAbsent)
{
    // No bytes at all, and two bytes that are no PNG. Each must fail on the three ways in: without
    // a surface, with one, and from memory.
    for (std::vector<char> const& bytes : {std::vector<char>{}, std::vector<char>{'n', 'o'}}) {
        SomeResources const broken({"Tool", "Tool@2x"}, bytes);
        EXPECT_FALSE(Get(broken));
        EXPECT_FALSE(Get(broken, 2));
        EXPECT_FALSE(cache.GetImage(bytes.data(), bytes.size(), nullptr, "Tool", kImageFilePNG, 1));
    }
    // The failures above used the same key, so this also shows that they left no entry that blocks
    // a good picture.
    EXPECT_TRUE(Get(SomeResources({"Tool"}, png)));
}

TEST_F(ImageCacheTest, FileTypesHaveEntriesOfTheirOwn)
{
    auto const get = [&](std::string const& bytes) {
        return cache.GetImage(
            bytes.data(), bytes.size(), nullptr, "Tool", drawbot::kImageFileJPEG, 1);
    };
    auto const icon = Get(SomeResources({"Tool"}, png));
    EXPECT_FALSE(get(MakeJpeg().substr(0, 130))); // breaks off
    auto const photo = get(MakeJpeg());
    ASSERT_TRUE(photo);
    EXPECT_EQ(photo->GetWidth(), 8);
    // The key includes the file type: the PNG and the JPEG share the name "Tool" and neither
    // replaces the other.
    EXPECT_EQ(cache.FindImage(nullptr, "Tool", drawbot::kImageFileJPEG), photo);
    EXPECT_EQ(cache.FindImage(nullptr, "Tool", kImageFilePNG), icon);
}

TEST_F(ImageCacheTest, SurfacesGetTheVersionThatSuitsThem)
{
    std::vector<std::string> const all = {"Tool", "Tool@3to2x", "Tool@2x"};
    // A case reads as follows: with ratio 1 cached and a surface at 2, the names "Tool" and
    // "Tool@3to2x" lead to one load, of "Tool@3to2x", and to the answer 3/2, the nearest below 2.
    // At 1.25 nothing is loaded although all three names exist, so the answer is the cached
    // picture or, with none cached, no picture.
    struct {
        char const* name;
        std::vector<std::string> names;
        Ratio cached; // 0 for none
        float scale;
        std::vector<std::string> read;
        Ratio answer;
    } const cases[] = {
        {"the exact one", all, 1, 2, {"Tool@2x"}, 2},
        {"the next smaller", {"Tool", "Tool@3to2x"}, 1, 2, {"Tool@3to2x"}, {3, 2}},
        {"nothing better than the cached one", {"Tool"}, 1, 2, {}, 1},
        {"a smaller one than cached", all, 2, 1, {"Tool"}, 1},
        {"the next larger, below the cached one", {"Tool@3to2x"}, 2, 1, {"Tool@3to2x"}, {3, 2}},
        {"the first one", {"Tool"}, 0, 2, {"Tool"}, 1},
        {"a scale without pictures", all, 1, 1.25f, {}, 1},
        {"the same, nothing cached", all, 0, 1.25f, {}, 0},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        cache.RemoveCachedImage(nullptr, "Tool", kImageFilePNG);
        // Fills the entry straight from memory, so this step does not show up in the log of reads.
        if (c.cached != 0)
            cache.GetImage(png.data(), png.size(), nullptr, "Tool", kImageFilePNG, c.cached);
        SomeResources const resources(c.names, png);
        auto const image = Get(resources, c.scale);
        EXPECT_EQ(image ? image->GetScaleRatio() : Ratio(0), c.answer);
        EXPECT_EQ(resources.read, c.read);
        // Asking again must give the same picture, or again none. This comes after the log was
        // compared, so it cannot disturb that check.
        EXPECT_EQ(Get(resources, c.scale), image);
    }
}

// As on a dense screen, while a thread asks for the version for it
TEST_F(ImageCacheTest, APictureIsPaintedWhileItGetsOtherVersions)
{
    constexpr int kPictures = 1000;
    auto* const supplier = manager.GetOSDrawSupplier();
    auto const get = [&](int number, Ratio const& ratio) {
        return cache.GetImage(
            png.data(), png.size(), supplier, std::to_string(number), kImageFilePNG, ratio);
    };
    // The number of the picture being painted, or -1 once its second version is there. The two
    // threads take turns through it: the painter sets i, the other thread adds the version and
    // sets -1.
    std::atomic<int> extended{-1};
    auto const extend = [&] {
        for (int i = 0; i < kPictures; ++i) {
            while (extended != i)
                std::this_thread::yield(); // until it is being painted
            EXPECT_EQ(get(i, 2)->GetScaleRatio(), 2);
            extended = -1;
        }
    };
    std::thread other(extend);
    drawbot::SurfaceP surface(supplier, 32, 32, false);
    MatrixT<float> dense(true);
    dense.Scale(2, 2, 0, 0);
    surface->Transform(dense);
    for (int i = 0; i < kPictures; ++i) {
        auto const image = get(i, 1);
        // Paints over and over until the other thread is done, so that drawing and adding a
        // version overlap.
        for (extended = i; extended == i;)
            surface->DrawImage(*image, {0, 0}, 1);
        // The picture was fetched before version 2 existed and has it now: versions are added to
        // the shared object, not to a new one.
        EXPECT_TRUE(image->HasVariant(2));
    }
    // Both loops run through the same numbers, so the other thread comes to its end. A thread that
    // is not joined would end the program when destroyed.
    other.join();
}

TEST_F(ImageCacheTest, KeepsThePaintedPicturesThatAreAskedFor)
{
    auto const paint = [&] {
        drawbot::SurfaceP picture(manager.GetOSDrawSupplier(), 100, 100, true);
        return picture->GetSurfaceImage();
    };
    auto const often = paint(), once = paint();
    cache.KeepPainted("often", often);
    cache.KeepPainted("once", once);
    for (int i = 0; i < 1000; ++i) {
        cache.KeepPainted("look " + std::to_string(i), paint());
        // Looking a picture up counts as use and keeps it. "once" is therefore not looked up
        // before the end, when 1000 newer pictures have pushed it out.
        ASSERT_EQ(cache.FindPainted("often"), often);
    }
    EXPECT_FALSE(cache.FindPainted("once"));
}

} // namespace
} // namespace zylui::utility
