#pragma once

#include "zylcore/objects/RefCountedObject.h"
#include "zylui/Export.h"
#include "zylui/drawbot/ColorDestinationProfile.h"
#include "zylui/drawbot/ColorRGBA.h"

namespace zylui::drawbot {

// What a host derives from to hand its own data to its colour management.
class ZYLUI_API OpaqueApplicationData {
public:
    virtual ~OpaqueApplicationData() = default;
};

// A colour or an image that knows how it looks on each monitor. Managed ones ask the host.
class ZYLUI_API AbstractVisual : public zylcore::utility::RefCountedObject {
public:
    virtual bool IsManaged() const = 0;

    // Lets the host's callback write the output; raises without one and for unmanaged visuals.
    void Manage(ColorDestinationProfile const& profile, OpaqueApplicationData const& data,
        void* output) const;
};

class ZYLUI_API AbstractColor : public AbstractVisual {
public:
    virtual ColorRGBA Convert(ColorDestinationProfile const& profile) const = 0;
};

class ZYLUI_API UnManagedColor : public AbstractColor {
public:
    bool IsManaged() const override { return false; }
};

// The same colour everywhere.
class ZYLUI_API UnManagedRGBA : public UnManagedColor {
public:
    explicit UnManagedRGBA(ColorRGBA const& color)
        : mColor(color)
    {
    }

    ColorRGBA Convert(ColorDestinationProfile const&) const override { return mColor; }

private:
    ColorRGBA mColor;
};

class ZYLUI_API AbstractImage : public AbstractVisual {
public:
    // Writes the pixels of the profile's subregion, row by row, in its layout.
    virtual void Convert(ImageDestinationProfile const& profile, void* pixels) const = 0;
};

class ZYLUI_API UnManagedImage : public AbstractImage {
public:
    bool IsManaged() const override { return false; }
};

// Hosts derive from it and fill the pixels through their callback.
class ZYLUI_API ManagedImage : public AbstractImage {
public:
    bool IsManaged() const override { return true; }
    void Convert(ImageDestinationProfile const&, void*) const override { }
};

} // namespace zylui::drawbot
