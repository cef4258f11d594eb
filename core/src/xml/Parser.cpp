/*
 * Parses UTF-8 XML for a handler that takes UTF-16. Translator collects the pieces of text and
 * passes them on before the next start or end of an element, so their order is kept. EndDocument
 * is not reached when the parser or the handler throws.
 */
#include "zylcore/xml/Parser.h"

#include "xml/ElementParser.h"
#include "zylcore/text/Convert.h"

#include <boost/make_shared.hpp>
#include <utility>

namespace zylcore::xml {
namespace {

using utility::UTF8to16;

// Hands everything on in the user's kind of text, which comes in one piece.
class Translator : public ElementHandler {
public:
    explicit Translator(AbstractParseHandler& handler)
        : mHandler(handler)
    {
    }

    void Start(char const* name, char const* const* attributes) override
    {
        SendText();
        std::map<UTF16String, UTF16String> values;
        for (; *attributes; attributes += 2)
            values.emplace(UTF8to16(attributes[0]), UTF8to16(attributes[1]));
        mHandler.StartElement(UTF8to16(name), values);
    }
    void End(char const* name) override
    {
        SendText();
        mHandler.EndElement(UTF8to16(name));
    }
    void Text(char const* text, std::size_t length) override { mText.append(text, length); }

private:
    void SendText()
    {
        // The pieces are joined before the conversion, so "a&amp;b" arrives as one "a&b". The
        // exchange empties mText first, so nothing is sent twice.
        if (!mText.empty())
            mHandler.Characters(UTF8to16(std::exchange(mText, {})));
    }

    AbstractParseHandler& mHandler;
    UTF8String mText;
};

} // namespace

void Parser::Parse(UTF8String const& text) const
{
    Translator translator(*mHandler);
    mHandler->StartDocument();
    ParseElements(text, translator);
    mHandler->EndDocument();
}

boost::shared_ptr<Parser> GetParser(boost::shared_ptr<AbstractParseHandler> handler)
{
    return boost::make_shared<Parser>(std::move(handler));
}

} // namespace zylcore::xml
