/*
 * Reads and stores values under keys, where a nested list is kept as a vector with exactly one
 * PropList in it.
 */
#include "zylcore/proplist/PropList.h"

#include "zylcore/errors/Contract.h"

namespace zylcore::proplist {

bool PropList::GetValue(UTF8String const& key, UTF16String& value) const
{
    if (auto const* const text = Find<UTF16String>(key))
        value = *text;
    else if (auto const* const character = Find<char16_t>(key))
        value.assign(*character ? 1 : 0, static_cast<wchar_t>(*character));
    else
        return false;
    return true;
}

void PropList::SetValue(UTF8String const& key, std::vector<PropList> const& list)
{
    // GetSubList takes the front of the vector without asking, so an empty one must not get in.
    ZYL_REQUIRE(list.size() == 1);
    Set(key, list);
}

PropList* PropList::GetSubList(UTF8String const& key)
{
    // The cast only takes away the const that was added for the call.
    return const_cast<PropList*>(std::as_const(*this).GetSubList(key));
}

PropList const* PropList::GetSubList(UTF8String const& key) const
{
    auto const* const lists = Find<std::vector<PropList>>(key);
    return lists ? &lists->front() : nullptr;
}

PropList& PropList::NewSubList(UTF8String const& key)
{
    return std::get<std::vector<PropList>>(Set(key, std::vector<PropList>(1))).front();
}

std::vector<UTF8String> PropList::GetKeys() const
{
    std::vector<UTF8String> keys;
    for (auto const& [key, value] : mValues)
        keys.push_back(key);
    return keys;
}

} // namespace zylcore::proplist
