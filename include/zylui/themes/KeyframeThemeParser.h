#pragma once

#include "zylcore/xml/Parser.h"
#include "zylui/Export.h"
#include "zylui/Types.h"
#include "zylui/themes/UI_Color.h"

#include <boost/function.hpp>

#include <set>
#include <vector>

namespace zylui::ui {

class KeyframeThemeEditor;

// Fills a theme from its XML form, which an XML parser reads, once that has come to its end. The
// colours that a document names lose the keys they had, also where their element lacks something
// and is skipped. Subclasses may fill the theme while they read.
class ZYLUI_API KeyframeThemeParser : public zylcore::xml::AbstractParseHandler {
public:
    explicit KeyframeThemeParser(KeyframeThemeEditor& editor); // must outlive the parser
    ~KeyframeThemeParser() override { TakeBack_(); }

    // AbstractParseHandler
    void StartDocument() override;
    void StartElement(
        UTF16String const& name, std::map<UTF16String, UTF16String> const& attributes) override;
    void EndElement(UTF16String const& name) override;
    void EndDocument() override;

private:
    using Attributes_ = std::map<UTF16String, UTF16String>;

    void ReadKeyFrame_(Attributes_ const& attributes);
    void ReadFontSize_(Attributes_ const& attributes);
    void TakeBack_(); // what a document has changed that broke off

    KeyframeThemeEditor& mEditor;
    std::vector<boost::function<void()>> mChanges; // that the document asks for
    std::vector<boost::function<void()>> mLostKeys; // to bring them back
    float mPosition = 0;
    bool mIsInsideTheme = false;
    std::set<UI_Color> mSeenColors;
};

} // namespace zylui::ui
