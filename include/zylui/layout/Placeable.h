#pragma once

#include "zylui/layout/LayoutRecords.h"
#include "zylui/ui/UI_Node.h"

#include <boost/make_shared.hpp>
#include <boost/shared_ptr.hpp>

#include <type_traits>

namespace orrivan {

class placeable;
template <class Interface> class poly;

// Whatever a layout engine measures and places: a node, or any object with the same functions. A
// node is kept alive, and takes part only as long as it stays in the parent in which it was first
// laid out. An object may offer measure_vertical, for heights that depend on the width.
template <> class poly<placeable> {
public:
    template <class T>
    explicit poly(T* object)
        : mInstance(boost::make_shared<Instance<T>>(object))
    {
    }

    void measure(extents_t& extents) const { mInstance->Measure(extents); }
    void place(place_data_t const& data) const { mInstance->Place(data); }
    bool offers_vertical() const { return mInstance->OffersVertical(); }
    void measure_vertical(extents_t& extents, place_data_t const& data) const
    {
        mInstance->MeasureVertical(extents, data);
    }
    bool takes_part() const { return mInstance->TakesPart(); }

private:
    struct Base {
        virtual ~Base() = default;
        virtual void Measure(extents_t& extents) = 0;
        virtual void Place(place_data_t const& data) = 0;
        virtual bool OffersVertical() = 0;
        virtual void MeasureVertical(extents_t& extents, place_data_t const& data) = 0;
        virtual bool TakesPart() = 0;
    };

    template <class T, class = void> struct HasVertical : std::false_type {
    };
    // The function that every node has only raises.
    template <class T>
    struct HasVertical<T, std::void_t<decltype(&T::measure_vertical)>>
        : std::negation<std::is_same<decltype(&T::measure_vertical),
              void (zylui::ui::UI_Node::*)(extents_t&, place_data_t const&)>> {
    };

    template <class T> struct Instance : Base {
        static constexpr bool kIsNode = std::is_base_of_v<zylui::ui::UI_Node, T>;

        explicit Instance(T* itsObject)
            : object(itsObject)
        {
        }
        void Measure(extents_t& extents) override { object->measure(extents); }
        void Place(place_data_t const& data) override { object->place(data); }
        bool OffersVertical() override { return HasVertical<T>::value; }
        void MeasureVertical(
            [[maybe_unused]] extents_t& extents, [[maybe_unused]] place_data_t const& data) override
        {
            if constexpr (HasVertical<T>::value)
                object->measure_vertical(extents, data);
        }
        bool TakesPart() override
        {
            if constexpr (kIsNode) {
                auto const* const parent = object->UI_GetParentContainer();
                if (!home)
                    home = parent;
                return parent == home;
            }
            return true;
        }

        std::conditional_t<kIsNode, boost::intrusive_ptr<T>, T*> object;
        zylui::ui::UI_Container const* home = nullptr; // only compared
    };

    boost::shared_ptr<Base> mInstance;
};

} // namespace orrivan
