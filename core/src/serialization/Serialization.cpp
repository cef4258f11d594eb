/*
 * Converts between JSON text and trees of boost::any, in which an Object holds shared pointers to
 * its members and an Array holds its elements directly. JSONParse has the library parse the text,
 * and FromJSON copies the outcome into such a tree; GetJSONUTF8String goes the other way through
 * ToJSON. The remaining functions add to these trees and look into them. Nesting is limited to 100
 * levels in both directions.
 */
#include "zylcore/serialization/Serialization.h"

#include "zylcore/errors/Error.h"

#include <boost/make_shared.hpp>
#include <nlohmann/json.hpp>

namespace zylcore::serialization {
namespace {

using nlohmann::json;

constexpr int kDeepestLevel = 100;

[[noreturn]] void ThrowNoJSON()
{
    config::ThrowError(config::ErrorLevel::kError,
        "$$$/zylcore/serialization/Error/NoJSON=The text is not valid JSON.", 105, 42, true);
}

// Also ends values that contain themselves.
void RequireWithinLimit(int level)
{
    // Levels count from 0, here as in the parser's callback, so 100 nested containers use 0 to 99
    // and pass.
    if (level >= kDeepestLevel)
        config::ThrowError(config::ErrorLevel::kError,
            "$$$/zylcore/serialization/Error/TooDeep=The values are nested too deep for JSON.", 105,
            42, true);
}

json ToJSON(boost::any const& value, int level)
{
    if (value.empty())
        return nullptr;
    if (auto const* object = boost::any_cast<Object>(&value)) {
        RequireWithinLimit(level);
        json members = json::object();
        // A null pointer becomes null, just as an empty value does.
        for (auto const& [key, member] : *object)
            members[key] = member ? ToJSON(*member, level + 1) : nullptr;
        return members;
    }
    if (auto const* array = boost::any_cast<Array>(&value)) {
        RequireWithinLimit(level);
        json elements = json::array();
        for (auto const& element : *array)
            elements.push_back(ToJSON(element, level + 1));
        return elements;
    }
    if (auto const* boolean = boost::any_cast<bool>(&value))
        return *boolean;
    if (auto const* number = boost::any_cast<unsigned long long>(&value))
        return *number;
    if (auto const* number = boost::any_cast<long long>(&value))
        return *number;
    if (auto const* number = boost::any_cast<double>(&value))
        return *number;
    // any_cast wants the exact type. What is none of the above must be a UTF8String; an int, for
    // example, makes this throw boost::bad_any_cast.
    return boost::any_cast<UTF8String const&>(value);
}

boost::any FromJSON(json const& value)
{
    switch (value.type()) {
    case json::value_t::object: {
        Object object;
        for (auto const& [key, member] : value.items())
            object.emplace(key, boost::make_shared<boost::any>(FromJSON(member)));
        return object;
    }
    case json::value_t::array: {
        Array array;
        array.reserve(value.size());
        for (auto const& element : value)
            array.push_back(FromJSON(element));
        return array;
    }
    case json::value_t::boolean:
        return value.get<bool>();
    // The parser gives integers without a minus as unsigned: 5 arrives here, -5 in the next case.
    case json::value_t::number_unsigned:
        return value.get<unsigned long long>();
    case json::value_t::number_integer:
        return value.get<long long>();
    case json::value_t::number_float:
        return value.get<double>();
    case json::value_t::string:
        return value.get<UTF8String>();
    // Null becomes an empty value, which ToJSON turns back into null.
    default:
        return {};
    }
}

// Checks during parsing, so FromJSON later has no deeper tree to recurse into.
bool StopWhereTooDeep(int level, json::parse_event_t event, json&)
{
    using Event = json::parse_event_t;
    if (event == Event::object_start || event == Event::array_start)
        RequireWithinLimit(level);
    return true;
}

} // namespace

// Puts in a new pointer, so one handed out earlier for this key keeps the old value. Throws if the
// first argument holds no Object.
void AddToObject(boost::any& object, UTF8String const& key, boost::any value)
{
    boost::any_cast<Object&>(object)[key] = boost::make_shared<boost::any>(std::move(value));
}

void AppendToArray(boost::any& array, boost::any value)
{
    boost::any_cast<Array&>(array).push_back(std::move(value));
}

// Null means a missing key or a null pointer stored under it; ObjectHasProperty tells the two
// apart.
boost::shared_ptr<boost::any> GetVariantInObject(Object const& object, UTF8String const& key)
{
    auto const found = object.find(key);
    return found == object.end() ? nullptr : found->second;
}

boost::shared_ptr<boost::any> GetVariantInObject(
    boost::shared_ptr<boost::any> const& root, UTF8String const& key)
{
    return root ? GetVariantInObject(boost::any_cast<Object const&>(*root), key) : nullptr;
}

bool ObjectHasProperty(Object const& object, UTF8String const& key)
{
    return object.count(key) != 0;
}

UTF8String GetJSONUTF8String(boost::any const& value)
{
    // Gives a single line, with U+FFFD for broken UTF-8, where the library's default would throw.
    return ToJSON(value, 0).dump(-1, ' ', false, json::error_handler_t::replace);
}

boost::shared_ptr<boost::any> JSONParse(UTF8String const& text)
{
    try {
        return boost::make_shared<boost::any>(FromJSON(json::parse(text, StopWhereTooDeep)));
    } catch (json::exception const&) {
        ThrowNoJSON();
    }
}

} // namespace zylcore::serialization
