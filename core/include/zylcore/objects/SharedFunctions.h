#pragma once

#include "zylcore/errors/ErrorManager.h"
#include "zylcore/objects/CallFunction.h"

#include <algorithm>
#include <boost/make_shared.hpp>
#include <boost/shared_ptr.hpp>
#include <utility>
#include <vector>

namespace zylcore::utility {

// The listeners to one event, in the order of their installation. F is a
// boost::shared_ptr<boost::function<...>>; a listener stops being called when it empties the
// function.
// What an object gives to others, it keeps in Connections.
template <class F> class SharedFunctions {
public:
    explicit SharedFunctions(bool clearOnDestroy = false)
        : mClearOnDestroy(clearOnDestroy)
    {
    }
    ~SharedFunctions()
    {
        if (mClearOnDestroy)
            Clear();
    }
    SharedFunctions(SharedFunctions const&) = delete;
    SharedFunctions& operator=(SharedFunctions const&) = delete;

    // Drops what was emptied before the list grows, and does no more for a null pointer.
    F Add(F function)
    {
        if (!mFunctions)
            mFunctions = boost::make_shared<std::vector<F>>();
        else if (!mFunctions.unique()) // it is being called
            mFunctions = boost::make_shared<std::vector<F>>(*mFunctions);

        auto& functions = *mFunctions;
        if (!function || functions.size() == functions.capacity()) {
            auto const isEmpty = [](F const& old) { return !*old; };
            functions.erase(
                std::remove_if(functions.begin(), functions.end(), isEmpty), functions.end());
        }
        if (function)
            functions.push_back(function);
        return function;
    }

    // Empties the functions, which every other holder of them sees.
    void Clear()
    {
        auto const functions = std::exchange(mFunctions, nullptr);
        if (!functions)
            return;
        for (auto const& function : *functions)
            function->clear();
    }

    // Lets go of the functions without a change for their other holders.
    void Forget() { mFunctions = nullptr; }

    // The first error ends it and goes on to the caller, who may take back what he tells of.
    template <class... Arguments> void Call(Arguments&&... arguments) const
    {
        VisitUntil([&](auto const& function) {
            function(arguments...);
            return false;
        });
    }

    // A single function of that kind. A null pointer and an emptied one do nothing.
    template <class... Arguments> static void CallOne(F const& function, Arguments&&... arguments)
    {
        CallFunction(function, std::forward<Arguments>(arguments)...);
    }

    // For news that nobody can stop: errors are reported, and the others hear of it all the same.
    template <class... Arguments> void Tell(Arguments&&... arguments) const
    {
        VisitUntil([&](auto const& function) {
            config::ErrorManager::Get().Run([&] { function(arguments...); });
            return false;
        });
    }

    // Hands each function to the visitor until that answers true, and answers whether it did. As in
    // Call, functions may add to this list, empty any of its functions and destroy it.
    template <class Visitor> bool VisitUntil(Visitor visitor) const
    {
        auto const functions = mFunctions;
        if (!functions)
            return false;
        for (auto const& function : *functions) {
            if (Visit(function, visitor))
                return true;
        }
        return false;
    }

    std::size_t size() const { return mFunctions ? mFunctions->size() : 0; }
    bool empty() const { return size() == 0; }
    F const* begin() const { return mFunctions ? mFunctions->data() : nullptr; }
    F const* end() const { return begin() + size(); }

private:
    template <class Visitor> static bool Visit(F const& function, Visitor const& visitor)
    {
        return function && *function && visitor(*HoldFunction(*function));
    }

    boost::shared_ptr<std::vector<F>> mFunctions; // not changed while VisitUntil shares it
    bool mClearOnDestroy;
};

} // namespace zylcore::utility
