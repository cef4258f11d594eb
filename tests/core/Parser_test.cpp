/*
 * Feeds documents to the XML parser and compares the events that reach its handler, written down
 * as one string. The fixture keeps one parser and one recorder, so a test can parse repeatedly
 * with the same pair. Broken documents must raise config::Error with code 41 and the line, while
 * an exception from the handler must pass through unchanged.
 */
#include "zylcore/errors/Error.h"
#include "zylcore/xml/Parser.h"

#include <boost/make_shared.hpp>
#include <gtest/gtest.h>

namespace zylcore::xml {
namespace {

struct Recorder : AbstractParseHandler {
    void StartDocument() override { heard += L"{"; }
    void StartElement(
        UTF16String const& name, std::map<UTF16String, UTF16String> const& attributes) override
    {
        heard += L"<" + name;
        // The map hands out attributes sorted by name, so x comes before y although the document
        // has them the other way round.
        for (auto const& [key, value] : attributes)
            heard += L" " + key + L"=" + value;
        heard += L">";
        if (name == L"stop")
            throw std::domain_error("stop");
    }
    void EndElement(UTF16String const& name) override { heard += L"</" + name + L">"; }
    void Characters(UTF16String const& text) override { heard += L"[" + text + L"]"; }
    void EndDocument() override { heard += L"}"; }

    UTF16String heard;
};

class ParserTest : public testing::Test {
protected:
    UTF16String Parse(UTF8String const& text)
    {
        recorder->heard.clear();
        parser->Parse(text);
        return recorder->heard;
    }

    boost::shared_ptr<Recorder> recorder = boost::make_shared<Recorder>();
    boost::shared_ptr<Parser> parser = GetParser(recorder);
};

TEST_F(ParserTest, TextComesInOnePieceWhateverTheDocumentDeclares)
{
    // The second round shows that a parser can be used again after a complete document.
    for (int time = 0; time < 2; ++time) {
        // The text is read as UTF-8 despite the declared encoding. A line break of two characters
        // becomes \n, but the written-out &#13; stays \r. Neither the comment nor the CDATA
        // section may split the text into two calls.
        EXPECT_EQ(Parse("<?xml version='1.0' encoding='ISO-8859-1'?>\r\n"
                        "<a y='2' x='&lt;'>\u00e4 &amp;\r\n&#13;<!-- --><![CDATA[<]]><b/> </a>"),
            L"{<a x=< y=2>[\u00e4 &\n\r<]<b></b>[ ]</a>}");
    }
}

TEST_F(ParserTest, BrokenTextRaisesAnErrorWithItsLine)
{
    // Each entity repeats the one before it seven times, so a single &h; stands for 7^7 * 10 =
    // 8,235,430 characters. The parser has to refuse instead of expanding ten of them.
    UTF8String const laughs =
        "<!DOCTYPE a [<!ENTITY a '0123456789'><!ENTITY b '&a;&a;&a;&a;&a;&a;&a;'>"
        "<!ENTITY c '&b;&b;&b;&b;&b;&b;&b;'><!ENTITY d '&c;&c;&c;&c;&c;&c;&c;'>"
        "<!ENTITY e '&d;&d;&d;&d;&d;&d;&d;'><!ENTITY f '&e;&e;&e;&e;&e;&e;&e;'>"
        "<!ENTITY g '&f;&f;&f;&f;&f;&f;&f;'><!ENTITY h '&g;&g;&g;&g;&g;&g;&g;'>"
        "]>\n<a>&h;&h;&h;&h;&h;&h;&h;&h;&h;&h;</a>";
    for (UTF8String const& text : {UTF8String("<a>\n</b>"), UTF8String("<a>\n"),
             UTF8String("<a>\n\xff</a>"), UTF8String("<a>\n\x01</a>"), laughs}) {
        try {
            parser->Parse(text);
            ADD_FAILURE() << text;
        } catch (config::Error const& error) {
            EXPECT_EQ(error.GetCode(), 41);
            EXPECT_NE(UTF8String(error.what()).find("line 2"), UTF8String::npos) << error.what();
        }
    }
    EXPECT_THROW(Parse(""), config::Error);
}

TEST_F(ParserTest, AnErrorOfTheHandlerComesOut)
{
    EXPECT_THROW(Parse("<a><b/><stop/><c/></a>"), std::domain_error);
    // Nothing may be reported after the throw, not even the end of the element or of the document.
    EXPECT_EQ(recorder->heard, L"{<a><b></b><stop>");
}

} // namespace
} // namespace zylcore::xml
