/*
 * Reports that a handler expects another message type than the one sent. The error is thrown
 * inside the error manager's Run, with both type names demangled for its text.
 */
#include "zylcore/objects/MessageFunctionAdapter.h"

#include "zylcore/errors/ErrorManager.h"

#include <boost/core/demangle.hpp>

namespace zylcore::utility {

void ReportWrongMessage(std::type_info const& expected, std::type_info const& sent)
{
    config::ErrorManager::Get().Run([&] {
        config::ThrowError(config::ErrorLevel::kError,
            "$$$/zylcore/utility/Error/WrongMessage="
            "A handler of ^0 was installed where ^1 is sent.",
            105, 21, true, boost::core::demangle(expected.name()),
            boost::core::demangle(sent.name()));
    });
}

} // namespace zylcore::utility
