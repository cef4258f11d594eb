#pragma once

#include "zylui/numbers/UnitHandlers.h"

#include <boost/function.hpp>
#include <boost/noncopyable.hpp>

namespace zylui::controls {

// Units whose meaning the host decides and may change, such as that of all rulers
enum CustomNumberEditUnit : int {};

// The units of measure of the program. It begins with the built-in ones and lives to its end.
class ZYLUI_API UnitHandlerRegistry : private boost::noncopyable {
public:
    using UnitsChangeFunction = boost::shared_ptr<boost::function<void(CustomNumberEditUnit unit)>>;

    static UnitHandlerRegistry& Get();

    void RegisterUnitHandler(boost::shared_ptr<UnitHandlerBase> handler);
    void Reset() { mHandlers.clear(); } // the host registers its own units

    // Null when there is none. A text belongs to the first unit registered that occurs in it.
    boost::shared_ptr<UnitHandlerBase> GetUnitHandler(NumberEditUnit unit) const;
    boost::shared_ptr<UnitHandlerBase> GetUnitHandler(UTF16String const& text) const;
    std::vector<boost::shared_ptr<UnitHandlerBase>> const& GetUnitHandlers() const
    {
        return mHandlers;
    }

    // What a custom unit stands for. Those who follow it hear of each setting.
    void SetNativeUnit(CustomNumberEditUnit custom, NumberEditUnit unit);
    NumberEditUnit GetNativeUnit(CustomNumberEditUnit custom) const;
    void SetCustomUnitFromString(CustomNumberEditUnit custom, UTF16String const& name);
    NumberEditUnit GetNativeUnitFromString(UTF16String const& name) const;

    // A function follows one custom unit.
    void RegisterNotifyUnitsChange(UnitsChangeFunction function, CustomNumberEditUnit custom);
    void DeregisterNotifyUnitsChange(UnitsChangeFunction function);
    void SendUnitsChangeMessage(CustomNumberEditUnit custom);

    bool IsLength(NumberEditUnit unit) const;

    // A number as all controls show it, with its unit behind it or before it
    UTF16String GetText(double value, NumberEditUnit unit, int decimalPlaces,
        Flags<unsigned short> format, bool showUnit) const;

    // For numbers typed without one. Unless it is set, they have the unit of their field.
    void SetUnitForNumbersWithoutUnits(NumberEditUnit unit) { mUnitForNumbers = unit; }

    // The value in points of one number, or of two with an operator between them, each with a unit
    // of its own. False when the text makes no sense.
    bool CalculateToBaseUnit(UTF16String const& text, NumberEditUnit fieldUnit,
        double referenceValue, double& result) const; // of which "50%" is a half
    UTF16String ConvertToBaseString(
        UTF16String const& text, NumberEditUnit unit, double referenceValue) const;

    bool AddNumbers(double a, double b, NumberEditUnit unitA, NumberEditUnit unitB,
        NumberEditUnit fieldUnit, double& result, NumberEditUnit& resultUnit) const;
    bool SubtractNumbers(double a, double b, NumberEditUnit unitA, NumberEditUnit unitB,
        NumberEditUnit fieldUnit, double& result, NumberEditUnit& resultUnit) const;
    bool MultiplyNumbers(double a, double b, NumberEditUnit unitA, NumberEditUnit unitB,
        NumberEditUnit fieldUnit, double& result, NumberEditUnit& resultUnit) const;
    bool DivideNumbers(double a, double b, NumberEditUnit unitA, NumberEditUnit unitB,
        NumberEditUnit fieldUnit, double& result, NumberEditUnit& resultUnit) const;

private:
    UnitHandlerRegistry();

    double ToBase_(double value, NumberEditUnit unit) const; // unchanged without a handler
    bool IsPlainField_(NumberEditUnit unit) const; // whose numbers have nothing to be converted to

    struct Follower_ {
        CustomNumberEditUnit custom;
        UnitsChangeFunction function;
    };

    std::vector<boost::shared_ptr<UnitHandlerBase>> mHandlers;
    std::map<CustomNumberEditUnit, NumberEditUnit> mNativeUnits;
    std::map<UTF16String, CustomNumberEditUnit> mCustomUnitNames;
    std::vector<Follower_> mFollowers;
    NumberEditUnit mUnitForNumbers = NumberEditUnit_NoUnit;
};

// What is typed into a field with a unit. It answers the value in that unit, within the limits, the
// text to show, and whether the input had to be corrected. Text that makes no sense gives the
// current value, which is in points and is converted if asked for.
ZYLUI_API void EvaluateUnitExpression(UTF16String const& text, NumberEditUnit unit,
    Flags<unsigned short> formatFlags, int decimalPlaces, double currentValue, double maxValue,
    double minValue, bool showUnit, bool convertFallback, UTF16String& outText, double& outValue,
    bool& outCorrected);

} // namespace zylui::controls
