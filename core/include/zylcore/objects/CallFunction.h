#pragma once

#include <boost/function.hpp>
#include <boost/make_shared.hpp>
#include <boost/shared_ptr.hpp>

#include <utility>

namespace zylcore::utility {

// Leads to a function that has stood aside to run. Copies lead to the same one.
template <class Result, class... Parameters> struct FunctionLead {
    Result operator()(Parameters... parameters) const
    {
        return (*goal)(std::forward<Parameters>(parameters)...);
    }
    boost::shared_ptr<boost::function<Result(Parameters...)>> goal;
};

// Lets a function stand aside, and answers where it runs itself: it keeps what it counts, and may
// empty or replace itself meanwhile.
template <class Result, class... Parameters>
boost::shared_ptr<boost::function<Result(Parameters...)>> HoldFunction(
    boost::function<Result(Parameters...)>& function)
{
    using Lead = FunctionLead<Result, Parameters...>;

    if (Lead const* const lead = function.template target<Lead>())
        return lead->goal;
    auto const goal = boost::make_shared<boost::function<Result(Parameters...)>>();
    goal->swap(function);
    function = Lead{goal};
    return goal;
}

// Answers what the function does, or false, an empty text and the like where there is none. Whoever
// has it may go meanwhile.
template <class Result, class... Parameters, class... Arguments>
Result CallFunction(boost::function<Result(Parameters...)>& function, Arguments&&... arguments)
{
    return function ? (*HoldFunction(function))(std::forward<Arguments>(arguments)...) : Result();
}

template <class Result, class... Parameters, class... Arguments>
Result CallFunction(boost::shared_ptr<boost::function<Result(Parameters...)>> const& function,
    Arguments&&... arguments)
{
    return function ? CallFunction(*function, std::forward<Arguments>(arguments)...) : Result();
}

} // namespace zylcore::utility
