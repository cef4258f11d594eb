#pragma once

#include "zylcore/Export.h"
#include "zylcore/Types.h"

#include <boost/shared_ptr.hpp>
#include <map>

namespace zylcore::xml {

// Hears what a document holds, in the order of the text.
class ZYLCORE_API AbstractParseHandler {
public:
    virtual ~AbstractParseHandler() = default;

    virtual void StartDocument() { }
    virtual void StartElement(
        UTF16String const& /*name*/, std::map<UTF16String, UTF16String> const& /*attributes*/)
    {
    }
    virtual void EndElement(UTF16String const& /*name*/) { }
    virtual void Characters(UTF16String const& /*text*/) { } // all text up to the next element
    virtual void EndDocument() { }
};

class ZYLCORE_API Parser {
public:
    explicit Parser(boost::shared_ptr<AbstractParseHandler> handler)
        : mHandler(std::move(handler))
    {
    }

    // The text is UTF-8, whatever it declares. Raises an error where it is not well-formed; what
    // the handler heard before stays done. An error of the handler ends the parsing and comes out
    // here.
    void Parse(UTF8String const& text) const;

private:
    boost::shared_ptr<AbstractParseHandler> mHandler;
};

ZYLCORE_API boost::shared_ptr<Parser> GetParser(boost::shared_ptr<AbstractParseHandler> handler);

} // namespace zylcore::xml
