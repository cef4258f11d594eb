#pragma once

#include "zylcore/Export.h"
#include "zylcore/Types.h"

#include <map>
#include <type_traits>
#include <utility>
#include <variant>
#include <vector>

namespace zylcore::proplist {

template <class T, class Variant> struct IsOneOf;
template <class T, class... Kinds>
struct IsOneOf<T, std::variant<Kinds...>> : std::disjunction<std::is_same<T, Kinds>...> {
};

// Typed values and further lists by key. A value is found only as the kind that it was stored as: a
// whole number of 32 bits is none of 64, and no float. Copying copies everything.
class ZYLCORE_API PropList {
public:
    // The last kind is a list under its key: always one, in a vector that copies it.
    using Value = std::variant<bool, Long32, ULong32, long long, unsigned long long, char16_t,
        float, double, UTF8String, UTF16String, std::vector<UTF16String>, std::vector<Long32>,
        std::vector<float>, std::vector<PropList>>;
    using Values = std::map<UTF8String, Value>;

    // int and Long32 are one kind, also where they are two types.
    template <class T>
    using Kind = std::conditional_t<std::is_same_v<T, int>, Long32,
        std::conditional_t<std::is_same_v<T, unsigned int>, ULong32, T>>;

    // A missing value, or one of another kind, leaves the target as it is.
    template <class T, class = std::enable_if_t<IsOneOf<Kind<T>, Value>::value>>
    bool GetValue(UTF8String const& key, T& value) const
    {
        auto const* const held = Find<Kind<T>>(key);
        if (held)
            value = *held;
        return held != nullptr;
    }
    bool GetValue(UTF8String const& key, UTF16String& value) const; // finds a character as well

    // Other types than those above would be found as none.
    template <class T, class = std::enable_if_t<IsOneOf<Kind<T>, Value>::value>>
    void SetValue(UTF8String const& key, T const& value)
    {
        Set(key, Kind<T>(value));
    }
    void SetValue(UTF8String const& key, UTF8String const& value) { Set(key, value); }
    void SetValue(UTF8String const& key, UTF16String const& value) { Set(key, value); }
    void SetValue(UTF8String const& key, std::vector<PropList> const& list); // of one

    PropList* GetSubList(UTF8String const& key); // null when there is none
    PropList const* GetSubList(UTF8String const& key) const;
    PropList& NewSubList(UTF8String const& key); // takes the place of anything there

    std::vector<UTF8String> GetKeys() const; // in the order of their bytes
    void Clear() { mValues.clear(); }

    // For code that handles every kind.
    Values const& GetValues() const { return mValues; }

    friend bool operator==(PropList const& a, PropList const& b) { return a.mValues == b.mValues; }
    friend bool operator!=(PropList const& a, PropList const& b) { return !(a == b); }

private:
    template <class T> T const* Find(UTF8String const& key) const
    {
        auto const found = mValues.find(key);
        return found == mValues.end() ? nullptr : std::get_if<T>(&found->second);
    }

    Value& Set(UTF8String const& key, Value value)
    {
        return mValues.insert_or_assign(key, std::move(value)).first->second;
    }

    Values mValues;
};

} // namespace zylcore::proplist
