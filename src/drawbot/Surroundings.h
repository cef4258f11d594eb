#pragma once

#include "zylui/Types.h"

#include <utility>
#include <vector>

namespace zylui::utility {
class ResourceManager;
}

namespace zylui::drawbot {

class SupplierInterface;

// What drawing and resources have to know of the program around them. The node manager hands it
// down when it starts. Without one the answers here hold.
class Surroundings {
public:
    using Monitor = std::pair<RectT<Long32>, void const*>; // with its identifier

    virtual PointT<float> GetScale() const { return {1, 1}; } // of the interface
    virtual std::vector<Monitor> GetMonitors() const { return {}; }
    virtual void const* GetNearestMonitor(RectT<Long32> const&) const { return nullptr; }
    virtual SupplierInterface const* GetSupplier() const { return nullptr; }
    virtual utility::ResourceManager const* GetResources() const { return nullptr; } // our own

    // What the host has set
    virtual bool PlacesTextsByFont() const { return false; }
    virtual bool MarksScaledImages() const { return false; }
    virtual bool Loads3To2Images() const { return false; }
    virtual bool Loads2xImages() const { return false; }

    static Surroundings const& Get() { return *now; }
    static void Set(Surroundings const& surroundings) { now = &surroundings; } // for good

protected:
    ~Surroundings() = default;

private:
    static Surroundings const none;
    static Surroundings const* now;
};
inline Surroundings const Surroundings::none;
inline Surroundings const* Surroundings::now = &none;

// The supplier that is given, or else our own: a view has none before it comes into a window.
inline SupplierInterface const* GivenOrOwn(SupplierInterface const* supplier)
{
    return supplier ? supplier : Surroundings::Get().GetSupplier();
}

} // namespace zylui::drawbot
