#include "zylui/archives/UI_NodeTag.h"

namespace zylui::ui {

UI_NodeTag::UI_NodeTag(boost::intrusive_ptr<UI_Node> node, UI_NodeAdapterBase const* adapter,
    UTF16String const& className)
    : mNode(std::move(node))
    , mAdapter(adapter)
    , mClassName(className)
{
    if (!mNode)
        return;
    UI_NodeAdapterBase::RegisterNode(mNode.get(), mAdapter, mClassName);
    *UI_NodeAdapterBase::FindTagOfNode_(mNode.get()) = this;
}

UI_NodeTag::~UI_NodeTag()
{
    // A newer tag of the node keeps it registered.
    auto const* const tag = UI_NodeAdapterBase::FindTagOfNode_(mNode.get());
    if (tag && *tag == this)
        UI_NodeAdapterBase::UnregisterNode(mNode.get());
}

} // namespace zylui::ui
