#pragma once

#include "zylui/Export.h"
#include "zylui/Types.h"

#include <boost/shared_ptr.hpp>

#include <map>
#include <utility>
#include <vector>

namespace zylui::controls {

enum NumberEditUnit : int {
    NumberEditUnit_NoUnit = 0,
    NumberEditUnit_Point = 1,
    NumberEditUnit_Inch = 2,
    NumberEditUnit_MM = 3,
    NumberEditUnit_CM = 4,
    NumberEditUnit_Pica = 5,
    NumberEditUnit_Percent = 6,
    NumberEditUnit_Degree = 7,
    NumberEditUnit_Q = 8, // a quarter of a millimetre, like Ha
    NumberEditUnit_Base16 = 9,
    NumberEditUnit_Pixel = 10,
    NumberEditUnit_Ha = 11,
    NumberEditUnit_Time = 12, // like Base16, a plain number until the host registers a handler
};

// The steps of a field, as in UI_NumberData
struct UnitIncrements {
    UnitIncrements() = default;
    UnitIncrements(double plain, double shift, double cmd, double option)
        : increment(plain)
        , shiftModifierIncrement(shift)
        , cmdModifierIncrement(cmd)
        , optionModifierIncrement(option)
    {
    }

    double increment = 1;
    double shiftModifierIncrement = 10;
    double cmdModifierIncrement = 1;
    double optionModifierIncrement = 1;
};

struct UnitHandlerData {
    using Fraction = std::pair<unsigned long long, unsigned long long>;

    UnitHandlerData(std::vector<UTF16String> names, UTF16String descriptionKey, Fraction factor,
        UTF16String formatKey, NumberEditUnit which, bool isLength,
        std::map<int, UnitIncrements> steps)
        : mnemonics(std::move(names))
        , description(std::move(descriptionKey))
        , factorToPoint(factor)
        , placementFormat(std::move(formatKey))
        , unit(which)
        , canConvertFromBase(isLength)
        , increments(std::move(steps))
    {
    }
    void swap(UnitHandlerData& other) { std::swap(*this, other); }

    std::vector<UTF16String> mnemonics; // the first one is shown, in small letters
    UTF16String description; // the key of a text, like the next one
    Fraction factorToPoint;
    UTF16String placementFormat; // where the number goes, and where the unit
    NumberEditUnit unit;
    bool canConvertFromBase; // is a length
    std::map<int, UnitIncrements> increments; // by the first number of decimal places beyond
};

// What there is to know of a unit of measure. Lengths are converted by way of the base unit, the
// point of 1/72 inch.
class ZYLUI_API UnitHandlerBase {
public:
    static constexpr wchar_t kNumberPlaceholder = L'#';
    static constexpr wchar_t kUnitPlaceholder = L'$';

    virtual ~UnitHandlerBase() = default;

    virtual bool StringHasUnit(UTF16String const& text) const = 0; // anywhere in it
    virtual bool CanConvertFromBase() const = 0;
    virtual double ToBaseUnitFromString(UTF16String const& text) const = 0;
    virtual double ToBaseUnit(double value) const = 0;
    virtual double FromBaseUnit(double value) const = 0;
    virtual double ConvertValue(double value, double reference) const = 0; // percent of something
    virtual void GetUnitFormattedMnemonic(UTF16String& mnemonic) const = 0;
    virtual UTF16String GetFormattedString(
        double value, int decimalPlaces, Flags<unsigned short> flags, bool showUnit) const = 0;
    virtual UTF16String GetUnitDescription() const = 0;
    virtual std::vector<UTF16String> GetUnitMnemonics() const = 0;
    virtual UTF16String GetUnitPlacementFormat() const = 0;
    virtual NumberEditUnit GetUnit() const = 0;
    virtual std::pair<unsigned long long, unsigned long long>
    GetConversionFactorToPoint() const = 0;
    virtual double ConvertValueFromUnit(
        double value, boost::shared_ptr<UnitHandlerBase> from) const = 0;
    virtual UnitIncrements GetIncrements(int decimalPlaces) const = 0;
};

class ZYLUI_API CommonUnitHandler : public UnitHandlerBase {
public:
    explicit CommonUnitHandler(UnitHandlerData data);

    bool StringHasUnit(UTF16String const& text) const override;
    bool CanConvertFromBase() const override { return mData.canConvertFromBase; }
    double ToBaseUnitFromString(UTF16String const& text) const override;
    double ToBaseUnit(double value) const override;
    double FromBaseUnit(double value) const override;
    double ConvertValue(double value, double) const override { return value; }
    void GetUnitFormattedMnemonic(UTF16String& mnemonic) const override;
    UTF16String GetFormattedString(
        double value, int decimalPlaces, Flags<unsigned short> flags, bool showUnit) const override;
    UTF16String GetUnitDescription() const override { return mData.description; }
    std::vector<UTF16String> GetUnitMnemonics() const override { return mData.mnemonics; }
    UTF16String GetUnitPlacementFormat() const override { return mData.placementFormat; }
    NumberEditUnit GetUnit() const override { return mData.unit; }
    std::pair<unsigned long long, unsigned long long> GetConversionFactorToPoint() const override
    {
        return mData.factorToPoint;
    }
    double ConvertValueFromUnit(
        double value, boost::shared_ptr<UnitHandlerBase> from) const override;
    UnitIncrements GetIncrements(int decimalPlaces) const override;

private:
    UnitHandlerData mData; // with mnemonics in lower case
};

class ZYLUI_API PercentUnitHandler : public CommonUnitHandler {
public:
    using CommonUnitHandler::CommonUnitHandler;
    double ConvertValue(double value, double reference) const override;
};

// Picas and points: 3p6
class ZYLUI_API PicaUnitHandler : public CommonUnitHandler {
public:
    using CommonUnitHandler::CommonUnitHandler;
    static constexpr int kPoints = 12;

    double ToBaseUnitFromString(UTF16String const& text) const override;
    UTF16String GetFormattedString(
        double value, int decimalPlaces, Flags<unsigned short> flags, bool showUnit) const override;
};

// Shows the unit with a capital letter.
class ZYLUI_API AsianTypesUnitHandler : public CommonUnitHandler {
public:
    using CommonUnitHandler::CommonUnitHandler;
    void GetUnitFormattedMnemonic(UTF16String& mnemonic) const override;
};

} // namespace zylui::controls
