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

    void SetDefaults() { mLook = {}; }

    std::vector<TextCrawlLine> GetTextLines() const { return mText->lines; }
    void SetTextLines(std::vector<TextCrawlLine> const& lines);
    float GetFontSize() const { return mLook.fontSize; } // kept for hosts
    void SetFontSize(float size) { mLook.fontSize = size; }
    drawbot::ColorRGBA const& GetTextColor() const { return mLook.textColor; }
    void SetTextColor(drawbot::ColorRGBA const& color) { mLook.textColor = color; }

    // How far the top of the text has come from the bottom of the rect
    float GetCrawlOffset() const { return mLook.crawlOffset; }
    void SetCrawlOffset(float offset) { mLook.crawlOffset = offset; }

    // The height at both ends over which lines come and go; 0 for none
    float GetFadeInOutDist() const { return mLook.fadeInOutDistance; }
    void SetFadeInOutDist(float distance) { mLook.fadeInOutDistance = distance; }

private:
    friend class UI_TextCrawl;

    // Shared with the control, since a long text is painted many times a second.
    struct Text_ {
        std::vector<TextCrawlLine> lines;
        float reach = 0; // of the largest font above and below its baseline
        float height = 0;
        float width = 0; // that the lines were broken for
    };
    using TextPointer_ = std::shared_ptr<Text_ const>;

    static std::shared_ptr<Text_> MakeText_(std::vector<TextCrawlLine> lines);

    TextPointer_ mText = std::make_shared<Text_>();
    struct Look_ {
        float fontSize = 0;
        drawbot::ColorRGBA textColor{0, 0, 0, 1};
        float crawlOffset = 0;
        float fadeInOutDistance = 0;
    };

    Look_ mLook;
};

} // namespace zylui::controls
