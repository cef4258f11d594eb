/*
 * Plays a beep and a sound file and reads back from the test desk what arrived.
 */
#include "support/TemporaryFolder.h"
#include "zylui/platform/testing/testdesk.h"
#include "zylui/utility/Sounds.h"

#include <gtest/gtest.h>

namespace zylui::utility {
namespace {

TEST(SoundsTest, ReachTheDesktop)
{
    platform::TestDesk desk;
    Beep();
    EXPECT_EQ(desk.GetBeeps(), 1);

    TemporaryFolder const folder;
    auto const path = folder / L"alert.wav";
    // The file does not exist yet. The list below shows that this call left no sound behind.
    EXPECT_FALSE(PlayBeepSoundFileAsync(path));
    zylcore::filesupport::ReplaceFile(path, "");
    EXPECT_TRUE(PlayBeepSoundFileAsync(path));
    EXPECT_EQ(desk.GetSounds(), std::vector<UTF16String>{path});
}

} // namespace
} // namespace zylui::utility
