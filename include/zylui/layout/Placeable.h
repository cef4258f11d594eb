#pragma once

#include "zylui/ui/LayoutRecords.h"
#include "zylui/ui/UI_Node.h"

#include <boost/make_shared.hpp>
#include <boost/shared_ptr.hpp>

#include <optional>
#include <type_traits>
#include <utility>

namespace orrivan {

class placeable;
template <class Interface> class poly;

// Whatever a layout engine measures and places: a node, or any object with the same functions. A
// node is kept alive until it leaves the parent in which it was first laid out, or is laid out at
// another place. Other objects may offer measure_vertical, for heights that depend on the width.
template <> class poly<placeable> {
public:
    template <class T>
    explicit poly(T* object)
        : mInstance(boost::make_shared<Instance<T>>(object))
    {
    }

    void measure(extents_t& extents) const { mInstance->Measure(extents); }
    void place(place_data_t const& data) const { mInstance->Place(data); }
    void hide() const { mInstance->Hide(); } // until it is placed, or leaves
    void leave() const { mInstance->Leave(); }
    void measure_vertical(extents_t& extents, place_data_t const& data) const
    {
        mInstance->MeasureVertical(extents, data);
    }
    bool takes_part() const { return mInstance->TakesPart(); }
    void replace_by(poly const& other) const { mInstance->ReplaceBy(other.mInstance->GetNode()); }

private:
    struct Base {
        virtual ~Base() = default;
        virtual void Measure(extents_t& extents) = 0;
        virtual void Place(place_data_t const& data) = 0;
        virtual void Hide() = 0;
        virtual void Leave() = 0;
        virtual void MeasureVertical(extents_t& extents, place_data_t const& data) = 0;
        virtual bool TakesPart() = 0;
        virtual void const* GetNode() = 0; // null for other objects
        virtual void ReplaceBy(void const* node) = 0;
    };

    template <class T, class = void> struct HasVertical : std::false_type {
    };
    template <class T>
    struct HasVertical<T, std::void_t<decltype(&T::measure_vertical)>> : std::true_type {
    };

    template <class T> struct Instance : Base {
        static constexpr bool kIsNode = std::is_base_of_v<zylui::ui::UI_Node, T>;

        explicit Instance(T* itsObject)
            : object(itsObject)
        {
        }
        void Measure(extents_t& extents) override
        {
            ShowAgain(); // some controls ask for the size that they have
            object->measure(extents);
        }
        void Place(place_data_t const& data) override
        {
            ShowAgain();
            object->place(data);
        }
        // Whether it is shown is up to its owner, so it only has no room.
        void Hide() override
        {
            if constexpr (kIsNode) {
                zylui::RectT<float> const frame = object->UI_GetLocalRectF(true);
                if (frame.IsEmpty())
                    return;
                hiddenFrame = frame;
                object->UI_SetLocalRectF({frame.GetOrigin(), {0, 0}});
            }
        }
        void Leave() override
        {
            if constexpr (kIsNode) {
                if (auto* const parent = TakesPart() ? object->UI_GetParentContainer() : nullptr)
                    parent->ChildRemove(object);
            }
            ShowAgain();
        }
        void ShowAgain()
        {
            if constexpr (kIsNode) {
                auto const frame = std::exchange(hiddenFrame, std::nullopt);
                if (frame && object->UI_GetLocalRectF(true).IsEmpty())
                    object->UI_SetLocalRectF(*frame);
            }
        }
        void MeasureVertical(
            [[maybe_unused]] extents_t& extents, [[maybe_unused]] place_data_t const& data) override
        {
            if constexpr (HasVertical<T>::value)
                object->measure_vertical(extents, data);
        }
        bool TakesPart() override
        {
            if constexpr (kIsNode) {
                void const* const parent = object->UI_GetParentContainer();
                if (!home)
                    home = parent;
                return !isReplaced && home == parent;
            }
            return true;
        }
        void const* GetNode() override
        {
            if constexpr (kIsNode)
                return static_cast<zylui::ui::UI_Node const*>(object.get());
            return nullptr;
        }
        void ReplaceBy(void const* node) override
        {
            if (!node || node != GetNode())
                return;
            ShowAgain();
            isReplaced = true;
        }

        std::conditional_t<kIsNode, boost::intrusive_ptr<T>, T*> object;
        void const* home = nullptr; // compared only
        bool isReplaced = false;
        std::optional<zylui::RectT<float>> hiddenFrame;
    };

    boost::shared_ptr<Base> mInstance;
};

} // namespace orrivan
