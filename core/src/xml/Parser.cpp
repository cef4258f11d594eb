#include "zylcore/xml/Parser.h"

#include "zylcore/errors/Error.h"

#include <algorithm>
#include <boost/make_shared.hpp>
#include <exception>
#include <expat.h>
#include <memory>
#include <utility>

namespace zylcore::xml {
namespace {

// Errors cannot pass through the functions of Expat: they wait here until it has returned.
class Run {
public:
    explicit Run(AbstractParseHandler& handler)
        : mHandler(handler)
    {
        if (!mParser)
            throw std::bad_alloc();
        XML_SetUserData(mParser.get(), this);
        XML_SetElementHandler(
            mParser.get(),
            [](void* run, char const* name, char const** attributes) {
                static_cast<Run*>(run)->StartElement(name, attributes);
            },
            [](void* run, char const* name) { static_cast<Run*>(run)->EndElement(name); });
        XML_SetCharacterDataHandler(mParser.get(), [](void* run, char const* text, int length) {
            static_cast<Run*>(run)->AddText(text, length);
        });
    }

    void Parse(UTF8String const& text)
    {
        mHandler.StartDocument();
        constexpr std::size_t longestBlock = 1 << 30;
        std::size_t begin = 0;
        bool last = false;
        while (!last) {
            auto const length = std::min(text.size() - begin, longestBlock);
            last = begin + length == text.size();
            auto const status =
                XML_Parse(mParser.get(), text.data() + begin, static_cast<int>(length), last);
            if (mError)
                std::rethrow_exception(mError);
            if (status != XML_STATUS_OK)
                ThrowNotWellFormed();
            begin += length;
        }
        mHandler.EndDocument();
    }

private:
    void StartElement(char const* name, char const** attributes)
    {
        Guard([&] {
            SendText();
            std::map<UTF16String, UTF16String> values;
            for (; *attributes; attributes += 2)
                values.emplace(utility::UTF8to16(attributes[0]), utility::UTF8to16(attributes[1]));
            mHandler.StartElement(utility::UTF8to16(name), values);
        });
    }

    void EndElement(char const* name)
    {
        Guard([&] {
            SendText();
            mHandler.EndElement(utility::UTF8to16(name));
        });
    }

    // Text comes in pieces, cut at line ends and references.
    void AddText(char const* text, int length)
    {
        Guard([&] { mText.append(text, static_cast<std::size_t>(length)); });
    }

    void SendText()
    {
        if (!mText.empty())
            mHandler.Characters(utility::UTF8to16(std::exchange(mText, {})));
    }

    template <class Action> void Guard(Action action)
    {
        if (mError)
            return; // an empty element still ends after the parser was told to stop
        try {
            action();
        } catch (...) {
            mError = std::current_exception();
            XML_StopParser(mParser.get(), XML_FALSE);
        }
    }

    [[noreturn]] void ThrowNotWellFormed() const
    {
        config::ThrowError(config::ErrorLevel::kError,
            "$$$/zylcore/xml/Error/NotWellFormed=The text is not well-formed XML (line ^0).", 105,
            41, true, std::to_string(XML_GetCurrentLineNumber(mParser.get())));
    }

    AbstractParseHandler& mHandler;
    std::unique_ptr<XML_ParserStruct, decltype(&XML_ParserFree)> mParser{
        XML_ParserCreate("UTF-8"), &XML_ParserFree};
    UTF8String mText;
    std::exception_ptr mError;
};

} // namespace

void Parser::Parse(UTF8String const& text) const
{
    Run(*mHandler).Parse(text);
}

boost::shared_ptr<Parser> GetParser(boost::shared_ptr<AbstractParseHandler> handler)
{
    return boost::make_shared<Parser>(std::move(handler));
}

} // namespace zylcore::xml
