#pragma once

#include "zylcore/Export.h"
#include "zylcore/objects/Callback.h"

#include <boost/noncopyable.hpp>

#include <vector>

namespace zylcore::utility {

// The functions that an object gave to others, to hear of them. They are emptied when it dies, so
// that nobody calls it any more:
//
//     mSlider->NotifyWhenChanged(mHeard.Add([this] { Follow(); }));
class ZYLCORE_API Connections : private boost::noncopyable {
public:
    ~Connections() { Clear(); }

    template <class Signature>
    auto Add(boost::shared_ptr<boost::function<Signature>> const& function)
    {
        Keep({function,
            [](void* given) { static_cast<boost::function<Signature>*>(given)->clear(); }});
        return function;
    }

    // Answers what becomes a callback of any type, as a Callback does.
    template <class Function> auto Add(Function function)
    {
        return Add(Callback<Function>(std::move(function)));
    }
    template <class Function> auto Add(Callback<Function> callback)
    {
        return Added<Function>{*this, std::move(callback)};
    }

    void Clear();

private:
    struct Given {
        boost::shared_ptr<void> function;
        void (*clear)(void*);
    };
    template <class Function> struct Added {
        Connections& connections;
        Callback<Function> callback;

        template <class Signature> operator boost::shared_ptr<boost::function<Signature>>() const
        {
            return connections.Add(boost::shared_ptr<boost::function<Signature>>(callback));
        }
    };

    void Keep(Given given); // and forgets those that nobody else has any more

    std::vector<Given> mGiven;
};

} // namespace zylcore::utility
