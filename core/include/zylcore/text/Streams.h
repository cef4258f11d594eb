#pragma once

#include "zylcore/Types.h"

#include <locale>
#include <sstream>

namespace zylcore {

// A string stream that writes and reads numbers alike whatever locale the host has set: the key
// "section-1000" must not become "section-1,000".
template <class Stream> class ClassicStringStream : public Stream {
public:
    ClassicStringStream() { this->imbue(std::locale::classic()); }
    explicit ClassicStringStream(std::basic_string<typename Stream::char_type> const& text)
        : Stream(text)
    {
        this->imbue(std::locale::classic());
    }
};

using UTF16OutputStream = std::wostream;
using oUTF8StringStream = ClassicStringStream<std::ostringstream>;
using oUTF16StringStream = ClassicStringStream<std::wostringstream>;
using iUTF16StringStream = ClassicStringStream<std::wistringstream>;

} // namespace zylcore
