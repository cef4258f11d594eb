#pragma once

#include "zylui/archives/NodeAdapterT.h"
#include "zylui/containers/UI_OutlineBox.h"
#include "zylui/containers/UI_ScrollView.h"
#include "zylui/containers/UI_SectionView.h"
#include "zylui/containers/UI_SplitterView.h"
#include "zylui/containers/UI_TabContainer.h"
#include "zylui/containers/UI_TabView.h"
#include "zylui/containers/UI_TabWell.h"
#include "zylui/controls/UI_RadioGroup.h"
#include "zylui/layout/UI_ArrangementView.h"
#include "zylui/layout/UI_GridView.h"
#include "zylui/lists/UI_ListBox.h"
#include "zylui/lists/UI_MultiColumnTree.h"
#include "zylui/ui/UI_LayoutView.h"

namespace zylui::ui {

// The grid is arranged once, when its tree stands.
class ZYLUI_API UI_GridViewAdapter : public NodeAdapterT<UI_GridView> {
public:
    UI_GridViewAdapter(UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren);
    bool AutoLayout(drawbot::Drawbot* drawbot, NodePtr node, NodePtr parent) const override;
    void ChildPushBack(NodePtr parent, NodePtr child) const override;
    void ChildRemove(NodePtr parent, NodePtr child) const override;
    ChildIterator ChildBegin(NodePtr parent) const override;
    ChildIterator ChildEnd(NodePtr parent) const override;
    void Finalize(NodePtr node) const override;
};

// Only older archives have the settings here. They are the layout flags of every sub-view.
class ZYLUI_API UI_LayoutViewAdapter : public NodeAdapterT<UI_LayoutView> {
public:
    using NodeAdapterT::NodeAdapterT;
    void GetPropertyNames(NodePtr, std::vector<UTF16String>&) const override { }
    using NodeAdapterT::GetProperties;
    void GetProperties(NodePtr, PropList&, bool) const override { }
    bool AutoLayout(drawbot::Drawbot* drawbot, NodePtr node, NodePtr parent) const override;
};
ZYLUI_API UI_LayoutViewAdapter const* GetUI_LayoutViewAdapter();

class ZYLUI_API UI_ArrangementViewAdapter : public ContainerAdapterT<UI_ArrangementView> {
public:
    using ContainerAdapterT::ContainerAdapterT;
    void Finalize(NodePtr node) const override;
    void ChildPlacementChanged(NodePtr parent, NodePtr child) const override;
};
ZYLUI_API UI_ArrangementViewAdapter const* GetUI_ArrangementViewAdapter();

using UI_RadioGroupAdapter = ContainerAdapterT<controls::UI_RadioGroup>;
ZYLUI_API UI_RadioGroupAdapter const* GetUI_RadioGroupAdapter();

using UI_OutlineBoxAdapter = NodeAdapterT<controls::UI_OutlineBox>;
ZYLUI_API UI_OutlineBoxAdapter const* GetUI_OutlineBoxAdapter();

// A view whose archived children stand in a content view of its own. Other nodes get none.
template <class View> class ContentViewAdapterT : public NodeAdapterT<View> {
public:
    using typename UI_NodeAdapterBase::ChildIterator;
    using typename UI_NodeAdapterBase::NodePtr;
    using NodeAdapterT<View>::NodeAdapterT;

    void ChildPushBack(NodePtr parent, NodePtr child) const override
    {
        if (NodePtr const content = FindContent_(parent))
            content->ChildPushBack(child);
    }
    void ChildRemove(NodePtr parent, NodePtr child) const override
    {
        if (NodePtr const content = FindContent_(parent))
            content->ChildRemove(child);
    }
    ChildIterator ChildBegin(NodePtr parent) const override
    {
        NodePtr const content = FindContent_(parent);
        return content ? content->ChildBegin() : ChildIterator();
    }
    ChildIterator ChildEnd(NodePtr parent) const override
    {
        NodePtr const content = FindContent_(parent);
        return content ? content->ChildEnd() : ChildIterator();
    }

private:
    static NodePtr FindContent_(NodePtr const& parent)
    {
        if (auto* const view = dynamic_cast<View*>(parent.get()))
            return view->GetContentView();
        return nullptr;
    }
};

class ZYLUI_API UI_ScrollViewAdapter : public ContentViewAdapterT<controls::UI_ScrollView> {
public:
    using ContentViewAdapterT::ContentViewAdapterT;
    void Finalize(NodePtr node) const override; // the content is as large as what is in it
};
ZYLUI_API UI_ScrollViewAdapter const* GetUI_ScrollViewAdapter();

using UI_SectionViewAdapter = ContentViewAdapterT<controls::UI_SectionView>;
ZYLUI_API UI_SectionViewAdapter const* GetUI_SectionViewAdapter();

// The first child is the top or left pane, the last one the other.
class ZYLUI_API UI_SplitterViewAdapter : public NodeAdapterT<controls::UI_SplitterView> {
public:
    using NodeAdapterT::NodeAdapterT;
    void ChildPushBack(NodePtr parent, NodePtr child) const override;
    void ChildRemove(NodePtr parent, NodePtr child) const override;
};
ZYLUI_API UI_SplitterViewAdapter const* GetUI_SplitterViewAdapter();

using UI_TabWellAdapter = NodeAdapterT<controls::UI_TabWell>;
ZYLUI_API UI_TabWellAdapter const* GetUI_TabWellAdapter();

using UI_TabContainerAdapter = NodeAdapterT<controls::UI_TabContainer>;
ZYLUI_API UI_TabContainerAdapter const* GetUI_TabContainerAdapter();

using UI_TabViewAdapter = NodeAdapterT<controls::UI_TabView>;
ZYLUI_API UI_TabViewAdapter const* GetUI_TabViewAdapter();

// Lists and trees come back empty.

using UI_ListBoxAdapter = NodeAdapterT<controls::UI_ListBox>;
ZYLUI_API UI_ListBoxAdapter const* GetUI_ListBoxAdapter();

using UI_MultiColumnTreeAdapter = NodeAdapterT<controls::UI_MultiColumnTree>;
ZYLUI_API UI_MultiColumnTreeAdapter const* GetUI_MultiColumnTreeAdapter();

} // namespace zylui::ui
