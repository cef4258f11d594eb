#pragma once

#include <utility>

namespace zylcore::utility {

// Calls a function at the end of a scope, however that is left:
//     ScAtEnd const putBack([&] { mSelected = before; });
template <class Function> class ScAtEnd {
public:
    explicit ScAtEnd(Function function)
        : mFunction(std::move(function))
    {
    }
    ~ScAtEnd() { mFunction(); }
    ScAtEnd(ScAtEnd const&) = delete;
    ScAtEnd& operator=(ScAtEnd const&) = delete;

private:
    Function mFunction;
};

} // namespace zylcore::utility
