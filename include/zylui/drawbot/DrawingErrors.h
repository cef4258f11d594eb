#pragma once

#include "zylcore/errors/Error.h"
#include "zylui/Export.h"
#include "zylui/Types.h"

#include <type_traits>
#include <typeinfo>

namespace zylui::drawbot {

constexpr ULong32 kDrawingErrorCategory = 101;

struct DrawingError {
    char const* key;
    Long32 code;
};

constexpr DrawingError kUnableToInitializeGdiplus{
    "$$$/zylui/drawbot/Error/OSSupplier/GDIPlus/Intitialization=Unable to initialize GDI+.", 20};
constexpr DrawingError kGdiplusNotInitialized{
    "$$$/zylui/drawbot/Error/OSSupplier/GDIPlus/NotIntitialized=GDI+ not initialized.", 21};
constexpr DrawingError kUnsupportedPixelFormat{
    "$$$/zylui/drawbot/Error/OSSupplier/UnsupportedPixelFormat=Unsupported Pixel Format.", 22};
constexpr DrawingError kUnknownAntiAliasPolicy{
    "$$$/zylui/drawbot/Error/OSSupplier/UnknownAntiAliasPolicy=Unknown Anti-Alias Policy.", 23};
constexpr DrawingError kUnknownInterpolationPolicy{
    "$$$/zylui/drawbot/Error/OSSupplier/"
    "UnknownInterpolationPolicy=Unknown Interpolation Policy.",
    24};
constexpr DrawingError kUnknownFillType{
    "$$$/zylui/drawbot/Error/OSSupplier/UnknownFillType=Unknown Fill Type.", 25};
constexpr DrawingError kUnknownLineCapType{
    "$$$/zylui/drawbot/Error/OSSupplier/UnknownLineCapType=Unknown Line Cap Type.", 26};
constexpr DrawingError kUnknownLineJoinType{
    "$$$/zylui/drawbot/Error/OSSupplier/UnknownLineJoinType=Unknown Line Join Type.", 27};
constexpr DrawingError kInvalidImageFile{
    "$$$/zylui/drawbot/Error/OSSupplier/InvalidImageFile=Invalid image file.", 28};
constexpr DrawingError kUnableToReadImageFile{
    "$$$/zylui/drawbot/Error/OSSupplier/UnableToReadImageFile=Unable to read image file.", 28};
constexpr DrawingError kUnableToCreateImageBuffer{
    "$$$/zylui/drawbot/Error/OSSupplier/UnableToCreateImageBuffer=Unable to create image buffer.",
    29};
constexpr DrawingError kUnspecifiedError{
    "$$$/zylui/drawbot/Error/OSSupplier/Unspecified=Unspecified drawing error.", 30};
constexpr DrawingError kUnableToCreateSurface{
    "$$$/zylui/drawbot/Error/OSSupplier/UnableToCreateSurface=Unable to create drawing surface.",
    31};
constexpr DrawingError kUnableToCreateReference{
    "$$$/zylui/drawbot/Error/OSSupplier/"
    "UnableToCreateReference=Unable to create drawing reference.",
    33};
constexpr DrawingError kUnableToCreateFont{
    "$$$/zylui/drawbot/Error/OSSupplier/UnableToCreateFont=Unable to load font \"^0\" \"^1\"", 34};
constexpr DrawingError kInvalidSurfaceImage{
    "$$$/zylui/drawbot/Error/OSSupplier/InvalidSurfaceImage=Invalid surface image.", 35};
constexpr DrawingError kNoColorManagementCallback{
    "$$$/zylui/drawbot/Error/ColorManagement/"
    "NoColorManagementCallback=Color management callback not registered.",
    36};

// For faults of the caller; always reported.
[[noreturn]] ZYLUI_API void ThrowDrawingError(DrawingError const& error);

// For failures of the system beneath, which are not reported in a remote desktop session.
[[noreturn]] ZYLUI_API void RaiseDrawingError(char const* key, Long32 code,
    zylcore::config::ReplacementValue const& r0 = {},
    zylcore::config::ReplacementValue const& r1 = {},
    zylcore::config::ReplacementValue const& r2 = {},
    zylcore::config::ReplacementValue const& r3 = {});

// For destructors, inside a catch clause: reports the error in flight, which ends there.
ZYLUI_API void ReportCaughtError();

// The object as the class that this backend made it of. Null for one of another backend.
template <class To, class From> To* Downcast(From* object)
{
    if constexpr (std::is_base_of_v<From, To>) {
        if (object && typeid(*object) == typeid(To)) // as mostly, and found without a search
            return static_cast<To*>(object);
    }
    return dynamic_cast<To*>(object);
}

// The same, where one of another backend is an error
template <class To, class From>
To* CheckedDowncast(
    From* object, char const* key = kUnspecifiedError.key, Long32 code = kUnspecifiedError.code)
{
    if (To* const result = Downcast<To>(object))
        return result;
    ThrowDrawingError({key, code});
}

} // namespace zylui::drawbot
