/*
 * Keeps the unit handlers in one list and finds them by unit or by text. It also maps custom units
 * to native ones: SetNativeUnit stores the choice and then calls the functions registered for that
 * custom unit. Names of units are looked up in a fixed table first and then among those given to
 * SetCustomUnitFromString. Get returns the one shared instance.
 */
#include "zylui/numbers/UnitHandlerRegistry.h"

#include "zylui/utility/StringUtils.h"

#include <boost/make_shared.hpp>

#include <algorithm>

namespace zylui::controls {
namespace {

constexpr struct {
    wchar_t const* name;
    NumberEditUnit unit;
} kUnitNames[] = {
    {L"NumberEditUnit_NoUnit", NumberEditUnit_NoUnit},
    {L"NumberEditUnit_Point", NumberEditUnit_Point},
    {L"NumberEditUnit_Inch", NumberEditUnit_Inch},
    {L"NumberEditUnit_MM", NumberEditUnit_MM},
    {L"NumberEditUnit_CM", NumberEditUnit_CM},
    {L"NumberEditUnit_Percent", NumberEditUnit_Percent},
    {L"NumberEditUnit_Degree", NumberEditUnit_Degree},
    {L"NumberEditUnit_Q", NumberEditUnit_Q},
    {L"NumberEditUnit_Base16", NumberEditUnit_Base16},
    {L"NumberEditUnit_Pixel", NumberEditUnit_Pixel},
    {L"NumberEditUnit_Time", NumberEditUnit_Time},
    {L"NumberEditUnit_Ha", NumberEditUnit_Ha},
};

// factor is a numerator and a denominator that turn a value into points, so mm has 720 / 254,
// which is 72 / 25.4. Whole numbers let ConvertValueFromUnit reduce the fraction exactly.
template <class Handler>
boost::shared_ptr<UnitHandlerBase> Make(NumberEditUnit unit, UTF16String const& key,
    std::vector<UTF16String> mnemonics, std::pair<unsigned long long, unsigned long long> factor,
    std::map<int, UnitIncrements> increments, UTF16String const& format,
    UTF16String const& description)
{
    UTF16String const prefix = L"$$$/zylui/controls/unithandler/" + key;
    // Percentages and degrees have no size in points, so they are not marked as lengths.
    bool const isLength = unit != NumberEditUnit_Percent && unit != NumberEditUnit_Degree;
    return boost::make_shared<Handler>(
        UnitHandlerData{std::move(mnemonics), prefix + L"/description=" + description, factor,
            prefix + L"/formatter=" + format, unit, isLength, std::move(increments)});
}

} // namespace

UnitHandlerRegistry& UnitHandlerRegistry::Get()
{
    // Never destroyed: controls that live to the end deregister themselves.
    static UnitHandlerRegistry& registry = *new UnitHandlerRegistry;
    return registry;
}

// The first unit that occurs in a text gets it, so "points" come before inches and "pixels" before
// picas.
UnitHandlerRegistry::UnitHandlerRegistry()
    : mHandlers{
        Make<CommonUnitHandler>(NumberEditUnit_Point, L"point", {L"pt", L"point", L"points"},
            {1, 1}, {{1, {1, 10, 0.1, 1}}}, L"# $", L"point"),
        Make<CommonUnitHandler>(NumberEditUnit_Inch, L"inch", {L"in", L"inch", L"inches", L"\""},
            {72, 1},
            {{1, {0.1, 10, 1, 1}}, {2, {0.1, 10, 0.6, 1}}, {3, {0.125, 8, 0.48, 1}},
                {4, {0.125, 8, 0.5, 1}}},
            L"# $", L"inch"),
        Make<CommonUnitHandler>(NumberEditUnit_CM, L"cm",
            {L"cm", L"centimeter", L"centimeters", L"centimetre", L"centimetres"}, {7200, 254},
            {{2, {0.1, 10, 0.5, 1}}}, L"# $", L"centimeter"),
        Make<CommonUnitHandler>(NumberEditUnit_MM, L"mm",
            {L"mm", L"millimeter", L"millimeters", L"millimetre", L"millimetres"}, {720, 254},
            {{1, {1, 10, 0.5, 1}}}, L"# $", L"millimeter"),
        Make<AsianTypesUnitHandler>(NumberEditUnit_Q, L"q", {L"Q"}, {720, 1016},
            {{1, {1, 4, 0.5, 1}}}, L"# $", L"Kyu units"),
        Make<AsianTypesUnitHandler>(NumberEditUnit_Ha, L"ha", {L"H", L"Ha"}, {720, 1016},
            {{1, {1, 4, 0.5, 1}}}, L"# $", L"Ha units"),
        Make<CommonUnitHandler>(NumberEditUnit_Pixel, L"pixel", {L"px", L"pixel", L"pixels"},
            {72, 72}, {{1, {1, 10, 0.1, 1}}}, L"# $", L"pixel"),
        Make<PercentUnitHandler>(NumberEditUnit_Percent, L"percent", {L"%"}, {1, 1},
            {{1, {1, 10, 0.1, 1}}}, L"#%", L"percent"),
        Make<PicaUnitHandler>(NumberEditUnit_Pica, L"pica", {L"p", L"pc", L"pi", L"pica", L"picas"},
            {PicaUnitHandler::kPoints, 1}, {{2, {1.0 / PicaUnitHandler::kPoints, 12, 1, 1}}}, L"#$",
            L"pica"),
        Make<CommonUnitHandler>(NumberEditUnit_Degree, L"degree", {utility::GetDegreeSymbol()},
            {1, 1}, {{1, {1, 10, 0.1, 1}}}, L"#$", L"degree"),
    }
{
}

// Lookups return the first match, so a handler added for a unit that already has one is not found
// by GetUnitHandler. It must not be null, since lookups dereference the entries.
void UnitHandlerRegistry::RegisterUnitHandler(boost::shared_ptr<UnitHandlerBase> handler)
{
    mHandlers.push_back(std::move(handler));
}

// Gives null for a unit without a handler, as for NumberEditUnit_NoUnit unless one was registered,
// so callers have to test the result.
boost::shared_ptr<UnitHandlerBase> UnitHandlerRegistry::GetUnitHandler(NumberEditUnit unit) const
{
    auto const handler = std::find_if(mHandlers.begin(), mHandlers.end(),
        [unit](auto const& candidate) { return candidate->GetUnit() == unit; });
    return handler == mHandlers.end() ? nullptr : *handler;
}

boost::shared_ptr<UnitHandlerBase> UnitHandlerRegistry::GetUnitHandler(
    UTF16String const& text) const
{
    auto const handler = std::find_if(mHandlers.begin(), mHandlers.end(),
        [&text](auto const& candidate) { return candidate->StringHasUnit(text); });
    return handler == mHandlers.end() ? nullptr : *handler;
}

// Custom units

void UnitHandlerRegistry::SetNativeUnit(CustomNumberEditUnit custom, NumberEditUnit unit)
{
    // Stored first, so that a function called by the message already gets the new unit from
    // GetNativeUnit. The message goes out even if the unit is the same as before.
    mNativeUnits[custom] = unit;
    SendUnitsChangeMessage(custom);
}

NumberEditUnit UnitHandlerRegistry::GetNativeUnit(CustomNumberEditUnit custom) const
{
    auto const unit = mNativeUnits.find(custom);
    return unit == mNativeUnits.end() ? NumberEditUnit_NoUnit : unit->second;
}

void UnitHandlerRegistry::SetCustomUnitFromString(
    CustomNumberEditUnit custom, UTF16String const& name)
{
    // The name leads to the custom unit and not to its present native unit, so a later
    // SetNativeUnit changes what the name gives. A name that is set again gets the new custom
    // unit.
    mCustomUnitNames[name] = custom;
}

NumberEditUnit UnitHandlerRegistry::GetNativeUnitFromString(UTF16String const& name) const
{
    // The fixed names win over a custom one that is spelled the same.
    auto const known = std::find_if(std::begin(kUnitNames), std::end(kUnitNames),
        [&name](auto const& candidate) { return candidate.name == name; });
    if (known != std::end(kUnitNames))
        return known->unit;
    auto const custom = mCustomUnitNames.find(name);
    return custom == mCustomUnitNames.end() ? NumberEditUnit_NoUnit : GetNativeUnit(custom->second);
}

void UnitHandlerRegistry::RegisterNotifyUnitsChange(
    UnitsChangeFunction function, CustomNumberEditUnit custom)
{
    if (!function || function->empty())
        return;
    // A function follows one custom unit at a time. Registering it again moves it, so it is not
    // called twice for one change.
    DeregisterNotifyUnitsChange(function);
    mFollowers.push_back({custom, std::move(function)});
}

void UnitHandlerRegistry::DeregisterNotifyUnitsChange(UnitsChangeFunction function)
{
    // Functions are compared as pointers, so removal needs the pointer that was registered. An
    // unknown one changes nothing.
    mFollowers.erase(std::remove_if(mFollowers.begin(), mFollowers.end(),
                         [&function](Follower_ const& each) { return each.function == function; }),
        mFollowers.end());
}

void UnitHandlerRegistry::SendUnitsChangeMessage(CustomNumberEditUnit custom)
{
    // The loop runs over a copy because a called function may register or deregister, which would
    // invalidate iterators into mFollowers. One that is added meanwhile is not called for this
    // change.
    for (Follower_ const& each : std::vector<Follower_>(mFollowers)) {
        // The one before may have removed it, with its control.
        bool const stillFollows = std::any_of(mFollowers.begin(), mFollowers.end(),
            [&each](Follower_ const& other) { return other.function == each.function; });
        // The function may have been emptied since it was registered, so that is tested again.
        if (each.custom == custom && stillFollows && !each.function->empty())
            (*each.function)(custom);
    }
}

} // namespace zylui::controls
