#pragma once

#include "zylcore/Export.h"
#include "zylcore/Types.h"

#include <boost/any.hpp>
#include <boost/shared_ptr.hpp>
#include <map>
#include <vector>

// Trees of values and their JSON. A value is an Object, an Array, a bool, an unsigned long long, a
// long long, a double or a UTF8String; an empty one is JSON's null. Who takes a value for what it
// is not gets a boost::bad_any_cast.
namespace zylcore::serialization {

using Object = std::map<UTF8String, boost::shared_ptr<boost::any>>;
using Array = std::vector<boost::any>;

ZYLCORE_API void AddToObject(boost::any& object, UTF8String const& key, boost::any value);
ZYLCORE_API void AppendToArray(boost::any& array, boost::any value);

// Null when there is no such key, also below a root that was itself not found.
ZYLCORE_API boost::shared_ptr<boost::any> GetVariantInObject(
    Object const& object, UTF8String const& key);
ZYLCORE_API boost::shared_ptr<boost::any> GetVariantInObject(
    boost::shared_ptr<boost::any> const& root, UTF8String const& key);
ZYLCORE_API bool ObjectHasProperty(Object const& object, UTF8String const& key);

// Doubles read back exactly and as doubles, unless they are no numbers: those are written as null.
// Values that nest more than 100 deep, or contain themselves, raise an error.
ZYLCORE_API UTF8String GetJSONUTF8String(boost::any const& value);

// Whole numbers come as unsigned long long from 0 up and as long long below. Text that is no JSON,
// or that nests its values as deep, raises an error.
ZYLCORE_API boost::shared_ptr<boost::any> JSONParse(UTF8String const& text);

} // namespace zylcore::serialization
