#pragma once

#include "zylcore/Types.h"

#include <cstddef>

namespace zylcore::xml {

// Hears what a document holds as the parser comes to it, without a copy. Attributes are names and
// values in turn, with a null behind them. Text comes in pieces, cut at line ends and references.
class ElementHandler {
public:
    virtual ~ElementHandler() = default;

    virtual void Start(char const* name, char const* const* attributes) = 0;
    virtual void End(char const* name) = 0;
    virtual void Text(char const* text, std::size_t length) = 0;
};

// A handler throws this for what makes no sense where it stands.
struct Misplaced {
    unsigned long line = 0; // known to whoever called ParseElements
};

// Raises an error where the text is not well-formed, and the handler's own.
void ParseElements(UTF8String const& text, ElementHandler& handler);

} // namespace zylcore::xml
