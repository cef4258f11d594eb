#pragma once

#include <boost/function.hpp>
#include <boost/make_shared.hpp>
#include <boost/shared_ptr.hpp>

#include <utility>

namespace zylcore::utility {

// Lets a function run itself, so that it keeps what it counts, and may empty or replace itself, or
// be called again. It stands aside meanwhile, with one in its place that leads to it.
template <class Result, class... Parameters> class ScRunning {
public:
    using Function = boost::function<Result(Parameters...)>;

    explicit ScRunning(
        boost::function<Result(Parameters...)>& function) // which lives until the end
        : mFunction(function)
    {
        mRunning->swap(mFunction);
        mFunction = Lead{mRunning};
    }
    ~ScRunning()
    {
        Lead const* const lead = mFunction.template target<Lead>();
        bool const isCopied = mRunning.use_count() > 2; // meanwhile, and leads here for good
        if (!lead || lead->goal != mRunning || isCopied)
            return;
        Function function;
        function.swap(*mRunning);
        function.swap(mFunction);
    }
    ScRunning(ScRunning const&) = delete;
    ScRunning& operator=(ScRunning const&) = delete;

    Function const& Get() const { return *mRunning; }

private:
    struct Lead {
        Result operator()(Parameters... parameters) const
        {
            return (*goal)(std::forward<Parameters>(parameters)...);
        }
        boost::shared_ptr<Function> goal;
    };

    Function& mFunction;
    boost::shared_ptr<Function> const mRunning = boost::make_shared<Function>();
};

// Answers what the function does, or false, an empty text and the like where there is none. The
// object that has it lives until the end.
template <class Result, class... Parameters, class... Arguments>
Result CallFunction(boost::function<Result(Parameters...)>& function, Arguments&&... arguments)
{
    if (!function)
        return Result();
    ScRunning const running(function);
    return running.Get()(std::forward<Arguments>(arguments)...);
}

// Whoever holds this one may let go of it meanwhile.
template <class Result, class... Parameters, class... Arguments>
Result CallFunction(
    boost::shared_ptr<boost::function<Result(Parameters...)>> function, Arguments&&... arguments)
{
    return function ? CallFunction(*function, std::forward<Arguments>(arguments)...) : Result();
}

} // namespace zylcore::utility
