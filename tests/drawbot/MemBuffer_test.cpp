/*
 * Checks the row size, alignment and clearing of a pixel buffer, and the reversal of its channels.
 */
#include "zylui/drawbot/MemBuffer.h"

#include <gtest/gtest.h>

#include <cstdint>
#include <cstring>

namespace zylui::drawbot {
namespace {

TEST(MemBuffer, AlignsWideRows)
{
    MemBuffer buffer(8193, 2, 4, 64);
    // 8193 pixels of 4 bytes are 32772 bytes, rounded up to 513 times 64.
    EXPECT_EQ(buffer.GetRowBytes(), 32832);
    EXPECT_EQ(reinterpret_cast<std::uintptr_t>(buffer.GetDataPtr()) % 64, 0u);

    // This byte is padding behind the last pixel, and clearing must reach it too.
    char& last = buffer.GetDataPtr()[2 * 32832 - 1];
    last = 1;
    buffer.ClearBuffer();
    EXPECT_EQ(last, 0);
}

TEST(MemBuffer, TurnsPixelsOfFourChannelsRound)
{
    MemBuffer buffer(2, 1, 4, 1);
    std::memcpy(buffer.GetDataPtr(), "ARGBargb", 8);
    buffer.SwapColorChannels();
    EXPECT_EQ(std::string(buffer.GetDataPtr(), 8), "BGRAbgra");

    MemBuffer opaque(2, 1, 3, 1);
    std::memcpy(opaque.GetDataPtr(), "RGBrgb", 6);
    opaque.SwapColorChannels();
    EXPECT_EQ(std::string(opaque.GetDataPtr(), 6), "RGBrgb");
}

} // namespace
} // namespace zylui::drawbot
