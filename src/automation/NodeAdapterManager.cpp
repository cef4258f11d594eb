#include "zylui/automation/NodeAdapterManager.h"

#include <algorithm>

namespace zylui::automateui {

using boost::intrusive_ptr;
using ui::UI_NodeAdapterBase;

auto NodeAdapterManager::GetAdaptersForNodeType(intrusive_ptr<ui::UI_Node> node) -> AdapterSet
{
    if (!node)
        return CreateNewAdapterSet(node);

    // Adapters come and go with the plug-ins that they belong to.
    auto const begin = UI_NodeAdapterBase::AdapterBegin();
    auto const end = UI_NodeAdapterBase::AdapterEnd();
    if (!std::equal(mRegistry.begin(), mRegistry.end(), begin, end)) {
        mAdapters.clear();
        mRegistry = {begin, end};
    }
    AdapterSet& adapters = mAdapters[typeid(*node)];
    if (!adapters)
        adapters = CreateNewAdapterSet(node);
    return adapters;
}

auto NodeAdapterManager::CreateNewAdapterSet(intrusive_ptr<ui::UI_Node> node) const -> AdapterSet
{
    AdapterSet adapters(new AdapterSet::element_type);
    std::for_each(UI_NodeAdapterBase::AdapterBegin(), UI_NodeAdapterBase::AdapterEnd(),
        [&](auto const& registered) {
            if (node && registered.second->DoesWorkWithNode(node))
                AddAdapterAndParentsToAdapterSet(registered.second, adapters);
        });
    return adapters;
}

void NodeAdapterManager::AddAdapterAndParentsToAdapterSet(
    UI_NodeAdapterBase const* adapter, AdapterSet const& adapters)
{
    for (; adapter; adapter = adapter->GetBaseAdapter())
        adapters->emplace(GetNodeAdapterOrderNumber(adapter), adapter);
}

ULong32 NodeAdapterManager::GetNodeAdapterOrderNumber(UI_NodeAdapterBase const* adapter)
{
    ULong32 length = 0;
    for (; adapter; adapter = adapter->GetBaseAdapter())
        ++length;
    return length;
}

} // namespace zylui::automateui
