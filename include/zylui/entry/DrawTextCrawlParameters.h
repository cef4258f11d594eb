#pragma once

#include "zylui/controls/DrawParameters.h"
#include "zylui/drawbot/FontP.h"

#include <memory>
#include <vector>

namespace zylui::controls {

class UI_TextCrawl;

struct TextCrawlLine {
    UTF16String text;
    float y = 0; // of the baseline, from the top of the whole text
    drawbot::FontP font;
};

// A text that stands somewhere on its way up.
class ZYLUI_API DrawTextCrawlParameters : public DrawParameters {
public:
    DrawTextCrawlParameters() = default;
    explicit DrawTextCrawlParameters(UI_TextCrawl const* crawl);

    void SetDefaults() { *this = DrawTextCrawlParameters(); }

    std::vector<TextCrawlLine> GetTextLines() const { return mText->lines; }
    void SetTextLines(std::vector<TextCrawlLine> const& lines); // from the top down
    float GetFontSize() const { return mFontSize; } // kept for hosts
    void SetFontSize(float size) { mFontSize = size; }
    drawbot::ColorRGBA const& GetTextColor() const { return mTextColor; }
    void SetTextColor(drawbot::ColorRGBA const& color) { mTextColor = color; }

    // How far the top of the text has come from the bottom of the rect
    float GetCrawlOffset() const { return mCrawlOffset; }
    void SetCrawlOffset(float offset) { mCrawlOffset = offset; }

    // The height at both ends over which lines come and go; 0 for none
    float GetFadeInOutDist() const { return mFadeInOutDistance; }
    void SetFadeInOutDist(float distance) { mFadeInOutDistance = distance; }

private:
    friend class UI_TextCrawl;

    // Shared with the control, since a long text is painted many times a second.
    struct Text {
        std::vector<TextCrawlLine> lines;
        float reach = 0; // of the largest font above and below its baseline
        float height = 0;
        float width = 0; // that the lines were broken for
    };
    using TextPointer = std::shared_ptr<Text const>;

    static std::shared_ptr<Text> MakeText(std::vector<TextCrawlLine> lines);

    TextPointer mText = std::make_shared<Text>();
    float mFontSize = 0;
    drawbot::ColorRGBA mTextColor{0, 0, 0, 1};
    float mCrawlOffset = 0;
    float mFadeInOutDistance = 0;
};

} // namespace zylui::controls
