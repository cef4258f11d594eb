#include "zylui/automation/FuzzyPropertyManager.h"

#include "zylcore/text/Convert.h"
#include "zylcore/tracing/Trace.h"
#include "zylui/utility/OS_Time.h"

#include <sstream>

namespace zylui::automateui {

using ui::PropList;

namespace {

// The first of the kinds that the key has a value of
template <class... Kinds, class T>
bool ReadAs(PropList const& list, UTF8String const& key, T& value)
{
    auto const read = [&](auto held) {
        bool const isFound = list.GetValue(key, held);
        if (isFound)
            value = static_cast<T>(held);
        return isFound;
    };
    return (read(Kinds()) || ...);
}

bool ReadProperty(PropList const& list, UTF8String const& key, UTF16String& value)
{
    UTF8String text;
    if (list.GetValue(key, value))
        return true;
    bool const isFound = list.GetValue(key, text);
    if (isFound)
        value = zylcore::utility::UTF8to16(text);
    return isFound;
}

bool ReadProperty(PropList const& list, UTF8String const& key, Long32& value)
{
    return ReadAs<char16_t, ULong32, Long32, long long, unsigned long long>(list, key, value);
}

bool ReadProperty(PropList const& list, UTF8String const& key, float& value)
{
    return ReadAs<float, double>(list, key, value);
}

bool ReadProperty(PropList const& list, UTF8String const& key, bool& value)
{
    return list.GetValue(key, value);
}

// The list that the way leads to, with the last name of the way; null for none. A separator at the
// end begins no further name.
std::pair<PropList const*, UTF8String> FollowWay(
    PropList const& properties, UTF8String const& way, UTF8String const& separators)
{
    PropList const* list = &properties;
    std::size_t start = 0;
    while (list) {
        std::size_t const end = way.find_first_of(separators, start);
        UTF8String const name = way.substr(start, end - start);
        if (end == way.npos || end + 1 == way.size())
            return {list, name};
        list = list->GetSubList(name);
        start = end + 1;
    }
    return {};
}

} // namespace

template <class T>
bool FuzzyPropertyManager::GetFuzzyPropertyForNode(NodePtr node, UTF8String const& key, T& value)
{
    if (!node)
        return false;
    auto const adapters = GetAdapters(node);
    for (auto const& [order, adapter] : *adapters) {
        PropList properties;
        adapter->GetProperties(node, properties, /*omitEnumItems=*/false);
        auto const [list, name] = FollowWay(properties, key, mSeparators);
        if (list && ReadProperty(*list, name, value))
            return true;
    }
    return false;
}

template ZYLUI_API bool FuzzyPropertyManager::GetFuzzyPropertyForNode(
    NodePtr, UTF8String const&, UTF16String&);
template ZYLUI_API bool FuzzyPropertyManager::GetFuzzyPropertyForNode(
    NodePtr, UTF8String const&, Long32&);
template ZYLUI_API bool FuzzyPropertyManager::GetFuzzyPropertyForNode(
    NodePtr, UTF8String const&, float&);
template ZYLUI_API bool FuzzyPropertyManager::GetFuzzyPropertyForNode(
    NodePtr, UTF8String const&, bool&);

bool FuzzyPropertyManager::GetMainAdapterNameForNode(NodePtr node, UTF16String& name)
{
    auto const adapters = GetAdapters(node);
    if (adapters->empty())
        return false;
    name = adapters->begin()->second->GetName();
    return true;
}

NodeAdapterManager::AdapterSet FuzzyPropertyManager::GetAdapters(NodePtr node)
{
    utility::OS_Time const start = utility::CurrentTime();
    auto const adapters = mAdapterManager.GetAdaptersForNodeType(node);
    std::ostringstream line;
    line << "GetAdapters elapsed time: " << utility::CurrentTime() - start << '\n';
    zylcore::debug::DebugTrace(line.str());
    return adapters;
}

} // namespace zylui::automateui
