/*
 * Checks the pictures and cursors that ship as resources: that they exist under their names,
 * decode as PNG and have the expected size at each ratio they come in. ExpectPixels does this for
 * one name and one ratio, and the tests feed it from tables of unscaled sizes. The cursor test
 * also compares hot spots, and another test covers what happens when a resource is missing.
 */
#include "support/NodeTest.h"
#include "zylcore/errors/Error.h"
#include "zylui/drawbot/ImageP.h"
#include "zylui/resources/Cursors.h"
#include "zylui/resources/DrawbotImageResourceCache.h"
#include "zylui/resources/ResourceManager.h"

#include <cmath>

namespace zylui::utility {
namespace {

using drawbot::ImageInterface;

struct PictureSize {
    char const* name;
    int width, height;
};

// Of the unscaled pictures for light interfaces; "_D" follows for dark ones.
PictureSize const kPictures[] = {
    {"SP_Add_Sm_N", 15, 15},
    {"SP_Chevron_Sm_N", 15, 15},
    {"SP_GoTo_Md_N", 17, 17},
    {"SP_ClearEditControl_Xs_N", 11, 11},
    {"SP_ClearEditControl_Xs_R", 11, 11},
    {"SP_SearchMagnify_Wi_N", 20, 13},
    {"SP_SearchMagnifyDropDown_Wi_N", 20, 13},
    {"SP_SearchStop_14x14_N", 14, 14},
    {"SP_Close_5x7_N", 5, 7},
    {"SP_Close_5x7_R", 5, 7},
    {"SP_Close_Xs_N", 13, 13},
    {"SP_Play_Xs_N", 13, 13},
    {"SP_Pause_Xs_N", 13, 13},
    {"SP_LockAll_Xs_N", 13, 13},
    {"SP_UnlockAll_Xs_N", 13, 13},
    {"SP_ConstrainedProportions_Sm_N", 16, 16},
    {"SP_UnconstrainedProportions_Sm_N", 16, 16},
    {"SP_Flyout_SM_N", 15, 10},
    {"SP_Gripper_3x10_N", 3, 10},
    {"SP_HorizToolbarGripper_3x20_N", 3, 20},
    {"SP_VertToolbarGripper_19x4_N", 19, 4},
    {"SP_SortArrow_14x8_N", 14, 8},
    {"SP_SortArrowUp_14x8_N", 14, 8},
    {"SP_SelectedToolFlyout_Xs_N", 10, 9},
    {"SP_PopupToolSelect_11x11_N", 11, 11},
    {"SP_TearOff_8x16_N", 8, 16},
    {"SP_IconWell_N", 18, 18},
    {"SP_Pickwhip_Xs_N", 14, 13},
    {"SP_FBColorSwapper_Xs_N", 13, 13},
    {"SP_FBColorDefault_Xs_N", 13, 13},
    {"SP_FBColorDefaultRev_Xs_N", 13, 13},
    {"SP_Error_Sm_N", 16, 16},
    {"SP_Alert_Sm_N", 16, 16},
    {"SP_Info_Sm_N", 16, 16},
    {"SP_Error_Xl_N", 32, 32},
    {"SP_Alert_Xl_N", 32, 32},
    {"SP_Info_Xl_N", 32, 32},
    {"SP_Skyvault_Sm_N", 18, 18},
    {"SP_Skyvault_N", 36, 36},
};

class PicturesTest : public ui::NodeTest {
protected:
    // Takes the unscaled size and works out the rest. Sizes are rounded up: a width of 15 at 3/2
    // is 22.5 and must be 23 in the file.
    void ExpectPixels(PictureSize const& picture, ImageInterface::Ratio_ const& ratio)
    {
        SCOPED_TRACE(testing::Message() << picture.name << " at " << ratio);
        std::vector<char> bytes;
        // The name for the ratio comes from the same function that callers use, so the naming is
        // tested along with the files.
        resources.GetBinary(GetAlternateResourceName(picture.name, ratio), L"png", &bytes);
        drawbot::FileImageP const image(manager.GetOSDrawSupplier(), drawbot::kImageFilePNG,
            reinterpret_cast<unsigned char const*>(bytes.data()), bytes.size());
        // The ratios in use, 1, 3/2 and 2, are exact as double, so rounding up cannot add a pixel
        // by error.
        auto const scale = boost::rational_cast<double>(ratio);
        EXPECT_EQ(image->GetWidth(), std::ceil(picture.width * scale));
        EXPECT_EQ(image->GetHeight(), std::ceil(picture.height * scale));
    }

    ResourceManager const& resources = *manager.GetResourceManager();
};

TEST_F(PicturesTest, AreThereInAllSizes)
{
    for (auto const& picture : kPictures) {
        // These are looked for at ratio 1 alone.
        bool const hasOneSize = std::string(picture.name).find("Skyvault") != std::string::npos;
        std::string const dark = std::string(picture.name) + "_D";
        for (auto const& ratio :
            {ImageInterface::kNormalRes, ImageInterface::k3to2Res, ImageInterface::kDoubleRes}) {
            if (hasOneSize && ratio != 1)
                continue;
            ExpectPixels(picture, ratio);
            // The dark picture must match the light one in size. The name is held by a string that
            // outlives the call, as PictureSize keeps just a pointer.
            ExpectPixels({dark.c_str(), picture.width, picture.height}, ratio);
        }
    }
}

TEST_F(PicturesTest, AMissingOneIsNamedInTheError)
{
    std::vector<char> bytes;
    try {
        resources.GetBinary(L"SP_Nothing", L"png", &bytes);
        FAIL();
    } catch (zylcore::config::Error const& error) {
        EXPECT_STREQ(error.what(), "Unable to access resource 'SP_Nothing' (type png)");
    }
    // The image manager answers a missing picture with null, whereas GetBinary above throws.
    EXPECT_FALSE(manager.GetImage(nullptr, "SP_Nothing", drawbot::kImageFilePNG));
}

TEST_F(PicturesTest, CursorsHaveTheirSizesAndHotSpots)
{
    // Cursor numbers that share a hot spot stand together.
    struct {
        std::vector<int> numbers;
        std::pair<short, short> hotSpot;
    } const cases[] = {
        {{1}, {4, 12}}, {{2}, {7, 10}}, {{4, 5, 6, 19, 20}, {1, 1}}, {{10, 11, 28, 29}, {8, 8}},
        {{12, 22}, {7, 7}}, {{13, 14}, {11, 11}}, {{15, 16, 21, 24, 25}, {9, 9}},
        {{17, 18}, {8, 3}}, {{23}, {2, 17}}, {{26}, {14, 5}}, {{27}, {2, 5}},
        {{30}, {0, 0}}, // has none
    };
    for (auto const& c : cases) {
        for (int const number : c.numbers) {
            UTF16String png, data;
            resources.GetResourceDataNames(number, png, data);
            EXPECT_EQ(LoadCursorHotSpot(data, resources), c.hotSpot) << number;
            // Number 30 has a name but no picture behind it. Its hot spot is still asked for and
            // comes out as 0, 0, so the missing data must not throw.
            if (number == 30) {
                EXPECT_FALSE(resources.HasBinary(png, L"png"));
                continue;
            }
            auto const name = "CursorID-" + std::to_string(number);
            // Two cursors are 15 by 9 at ratio 1. At ratio 2 they are 64 by 64 like the others,
            // not 30 by 18, which is why the second call passes 32 by 32 for each of them.
            bool const isSmall = number == 26 || number == 27;
            ExpectPixels({name.c_str(), isSmall ? 15 : 32, isSmall ? 9 : 32}, 1);
            // The larger canvas is the same for all.
            ExpectPixels({name.c_str(), 32, 32}, 2);
        }
    }
    // At 3/2 this makes 48 by 48. It stands outside the loop because the other cursors are not
    // checked at this ratio.
    ExpectPixels({"CursorID-21", 32, 32}, ImageInterface::k3to2Res);
}

} // namespace
} // namespace zylui::utility
