/*
 * Gives solid colours and gradients one common access point, GetBrush, so that drawing code can
 * fill with either without knowing which it has. The gradient classes reach it through a second
 * base beside their shader base, while each concrete class holds its own GDI+ brush.
 */
#pragma once

#include "zylui/Types.h"
#include "zylui/drawbot/BrushInterface.h"
#include "zylui/drawbot/ColorRGBA.h"
#include "zylui/drawbot/ShaderInterface.h"
#include "zylui/platform/platform.h"

#include <optional>

namespace zylui::drawbot {

// The part that solid brushes and gradients share: all are filled with in the same way.
class ZYLUI_API OSBrushInterface : public BrushInterface {
public:
    // Points into this object, so it must not be deleted or used after the object is gone.
    virtual Gdiplus::Brush const* GetBrush() const = 0;
};

class ZYLUI_API OSSolidBrushInterface : public OSBrushInterface {
public:
    explicit OSSolidBrushInterface(ColorRGBA const& color);

    // OSBrushInterface
    Gdiplus::Brush const* GetBrush() const override { return &mBrush; }

private:
    Gdiplus::SolidBrush mBrush;
};

// Both bases of a gradient count references: hold it as a shader.
class ZYLUI_API OSLinearShaderInterface : public LinearShaderInterface, public OSBrushInterface { };

class ZYLUI_API OSRadialShaderInterface : public RadialShaderInterface, public OSBrushInterface { };

class ZYLUI_API OSLinearGradientBrushInterface : public OSLinearShaderInterface {
public:
    OSLinearGradientBrushInterface(PointT<float> const& start, PointT<float> const& end,
        ColorRGBA const* colors, float const* positions, int count);

    // OSBrushInterface
    Gdiplus::Brush const* GetBrush() const override { return &*mBrush; }

private:
    // Optional because the GDI+ class has no default constructor. GetBrush dereferences it
    // unchecked, so the constructor must fill it.
    std::optional<Gdiplus::LinearGradientBrush> mBrush;
};

class ZYLUI_API OSRadialGradientBrushInterface : public OSRadialShaderInterface {
public:
    OSRadialGradientBrushInterface(PointT<float> const& center, PointT<float> const& edgePoint,
        ColorRGBA const& centerColor, ColorRGBA const& edgeColor);

    // OSBrushInterface
    Gdiplus::Brush const* GetBrush() const override { return &*mBrush; }

private:
    // Declared before the brush, so it is built first and destroyed last.
    Gdiplus::GraphicsPath mCircle;
    std::optional<Gdiplus::PathGradientBrush> mBrush;
};

} // namespace zylui::drawbot
