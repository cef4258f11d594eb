/*
 * Runs Expat over a whole text and hands its elements and character data to an ElementHandler. Run
 * owns the parser for one call of ParseElements and feeds it in blocks, while the callbacks find
 * their way back to it through the user data. An exception from the handler is kept in mError,
 * stops the parser and is thrown again once XML_Parse is back.
 */
#include "xml/ElementParser.h"

#include "zylcore/errors/Error.h"

#include <algorithm>
#include <exception>
#include <expat.h>
#include <memory>
#include <string>
#include <utility>

namespace zylcore::xml {
namespace {

// Errors cannot pass through the functions of Expat: they wait here until it has returned.
class Run {
public:
    explicit Run(ElementHandler& handler)
        : mHandler(handler)
    {
        if (!mParser)
            throw std::bad_alloc();
        XML_SetUserData(mParser.get(), this);
        XML_SetElementHandler(
            mParser.get(),
            [](void* run, char const* name, char const** attributes) {
                static_cast<Run*>(run)->Tell(&ElementHandler::Start, name, attributes);
            },
            [](void* run, char const* name) {
                static_cast<Run*>(run)->Tell(&ElementHandler::End, name);
            });
        XML_SetCharacterDataHandler(mParser.get(), [](void* run, char const* text, int length) {
            static_cast<Run*>(run)->Tell(
                &ElementHandler::Text, text, static_cast<std::size_t>(length));
        });
    }

    void Parse(UTF8String const& text)
    {
        // XML_Parse takes the length as an int, so blocks of 1 << 30 bytes keep the cast below in
        // range. A text of 2.5 GiB goes in three calls: two full blocks and the rest.
        constexpr std::size_t longestBlock = 1 << 30;
        std::size_t begin = 0;
        bool last = false;
        while (!last) {
            auto const length = std::min(text.size() - begin, longestBlock);
            // An empty text still makes one call, with length 0 and last set, and so is reported
            // as not well-formed.
            last = begin + length == text.size();
            auto const status =
                XML_Parse(mParser.get(), text.data() + begin, static_cast<int>(length), last);
            // Comes before the status, since a stopped parser returns an error as well and would
            // hide the handler's own.
            if (mError)
                std::rethrow_exception(mError);
            if (status != XML_STATUS_OK)
                ThrowNotWellFormed();
            begin += length;
        }
    }

private:
    template <class... Parameters, class... Arguments>
    void Tell(void (ElementHandler::*event)(Parameters...), Arguments... arguments)
    {
        if (mError)
            return; // an empty element still ends after the parser was told to stop
        try {
            (mHandler.*event)(arguments...);
        } catch (Misplaced const&) {
            // The handler does not know the line, so it is filled in while the parser still stands
            // at the event.
            Stop(std::make_exception_ptr(Misplaced{GetLine()}));
        } catch (...) {
            Stop(std::current_exception());
        }
    }

    void Stop(std::exception_ptr error)
    {
        mError = std::move(error);
        XML_StopParser(mParser.get(), XML_FALSE);
    }

    unsigned long GetLine() const
    {
#ifdef HAS_LINE_NUMBER_64 // in newer versions, where the other one is deprecated
        return XML_GetCurrentLineNumber64(mParser.get());
#else
        return XML_GetCurrentLineNumber(mParser.get());
#endif
    }

    [[noreturn]] void ThrowNotWellFormed() const
    {
        config::ThrowError(config::ErrorLevel::kError,
            "$$$/zylcore/xml/Error/NotWellFormed=The text is not well-formed XML (line ^0).", 105,
            41, true, std::to_string(GetLine()));
    }

    ElementHandler& mHandler;
    std::unique_ptr<XML_ParserStruct, decltype(&XML_ParserFree)> mParser{
        XML_ParserCreate("UTF-8"), &XML_ParserFree};
    std::exception_ptr mError;
};

} // namespace

void ParseElements(UTF8String const& text, ElementHandler& handler)
{
    Run(handler).Parse(text);
}

} // namespace zylcore::xml
