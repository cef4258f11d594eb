/*
 * Painters draw with a theme whose colours encode their own ids, onto a surface that records the
 * drawing as lines of text. PopDrawing empties that record, shortens the lines and turns the
 * colours back into ids, so a test compares ids rather than shades.
 */
#pragma once

#include "support/NodeTest.h"
#include "support/RecordingSurface.h"
#include "zylui/themes/Theme.h"

#include <gmock/gmock.h>

#include <cstdio>

namespace zylui::controls {

// Painters write down what they draw, with colours by their numbers:
//
//     stroke 20 w1 | shade 0,18 to 0,2 0:29 0.401:30 1:30
class PainterTest : public ui::NodeTest {
protected:
    PainterTest()
    {
        auto const channel = [](unsigned byte) { return float(byte & 0xFF) / 255; };
        // The id's high byte goes into red and its low byte into green: 300 is 0x012C, written as
        // #012C00FF and read back from the first four digits.
        for (unsigned id = 0; id <= ui::kColorCustomArrowShadow; ++id)
            theme->SetColor(id, {channel(id >> 8), channel(id), 0, 1});
    }

    // Without clips and the points of paths
    std::string PopDrawing()
    {
        std::string drawing;
        for (std::string line : std::exchange(surface.lines, {})) {
            if (line.rfind("clip", 0) == 0)
                continue;
            // A marker that is absent gives npos, so the minimum falls back to the whole line.
            line.resize(std::min({line.size(), line.find(" M"), line.find(" R"), line.find(" A")}));
            drawing += (drawing.empty() ? "" : " | ") + WithNumbers(line);
        }
        return drawing;
    }

    static std::string WithNumbers(std::string line)
    {
        for (auto place = line.find('#'); place != std::string::npos; place = line.find('#')) {
            unsigned id = 0;
            std::sscanf(line.c_str() + place, "#%4x", &id);
            line.replace(place, sizeof "#RRGGBBAA" - 1, std::to_string(id));
        }
        return line;
    }

    boost::intrusive_ptr<ui::Theme> theme{new ui::Theme(1, 3)};
    drawbot::RecordingSupplier supplier;
    drawbot::RecordingSurface surface{&supplier};
    drawbot::Drawbot drawbot{&supplier, &surface};
};

} // namespace zylui::controls
