/*
 * Image files are read whole into memory and drawn at the canvas's upper left corner.
 */
#pragma once

#include "support/Canvas.h"
#include "zylui/drawbot/IMemoryStream.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <iterator>
#include <string>

inline std::string ReadFile(std::filesystem::path const& path)
{
    std::ifstream file(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

inline void DrawFile(Canvas& canvas, std::filesystem::path const& path)
{
    /* The bytes are declared first to outlive the stream and the picture, since GDI+ may still
       read from them while drawing. */
    std::string const bytes = ReadFile(path);
    zylui::drawbot::IMemoryStream stream(reinterpret_cast<BYTE const*>(bytes.data()), bytes.size());
    Gdiplus::Bitmap picture(&stream);
    EXPECT_EQ(picture.GetLastStatus(), Gdiplus::Ok) << path;
    canvas->DrawImage(&picture, 0, 0);
}
