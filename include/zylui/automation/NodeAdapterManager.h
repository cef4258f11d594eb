#pragma once

#include "zylui/archives/UI_NodeAdapterBase.h"

#include <boost/shared_ptr.hpp>

#include <functional>
#include <set>
#include <typeindex>

namespace zylui::automateui {

// Knows which adapters describe the nodes of a class.
class ZYLUI_API NodeAdapterManager {
public:
    // Each with the length of its chain of bases: the most specific first
    using AdapterSet = boost::shared_ptr<
        std::set<std::pair<ULong32, ui::UI_NodeAdapterBase const*>, std::greater<>>>;

    virtual ~NodeAdapterManager() = default;

    AdapterSet GetAdaptersForNodeType(boost::intrusive_ptr<ui::UI_Node> node);

protected:
    AdapterSet CreateNewAdapterSet(boost::intrusive_ptr<ui::UI_Node> node) const;
    static void AddAdapterAndParentsToAdapterSet(
        ui::UI_NodeAdapterBase const* adapter, AdapterSet const& adapters);
    static ULong32 GetNodeAdapterOrderNumber(ui::UI_NodeAdapterBase const* adapter);

private:
    std::map<std::type_index, AdapterSet> mAdapters;
    ui::UI_NodeAdapterBase::NameMap mRegistry; // that they come from
};

} // namespace zylui::automateui
