#pragma once

#include "zylui/archives/UI_NodeAdapterBase.h"

namespace zylui::ui {

// Keeps a node, and as long as it lives the knowledge which adapter the node is archived with.
class ZYLUI_API UI_NodeTag : private boost::noncopyable, public zylcore::utility::RefCountedObject {
public:
    // The class is named when it is not the adapter's own.
    UI_NodeTag(boost::intrusive_ptr<UI_Node> node, UI_NodeAdapterBase const* adapter,
        UTF16String const& className);
    ~UI_NodeTag() override;

    boost::intrusive_ptr<UI_Node> const& GetNode() const { return mNode; }
    UI_NodeAdapterBase const* GetAdapter() const { return mAdapter; }

private:
    boost::intrusive_ptr<UI_Node> mNode;
    UI_NodeAdapterBase const* mAdapter;
    UTF16String mClassName;
};

} // namespace zylui::ui
