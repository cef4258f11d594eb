#pragma once

#include "zylui/archives/NodeAdapterT.h"
#include "zylui/controls/UI_HotText.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/entry/ShortcutField.h"
#include "zylui/entry/UI_ClearButtonTextEdit.h"
#include "zylui/entry/UI_TextCrawl.h"

namespace zylui::ui {

// The text of all fields. The adapters below add nothing to it but the kind of field they make.
class ZYLUI_API UI_TextEditAdapter : public NodeAdapterT<controls::UI_TextEdit> {
public:
    UI_TextEditAdapter(UTF16String const& name, UI_NodeAdapterBase const* baseAdapter,
        bool canCreate, bool canHaveChildren);
    void Localize(NodePtr node) const override;

protected:
    UI_TextEditAdapter(UTF16String const& name, UI_NodeAdapterBase const* baseAdapter,
        bool canCreate, bool canHaveChildren, PropertyRows::ClassTest accepts,
        PropertyRows::ClassTest makes, PointT<float> const& defaultSize, NodeMaker_ makeNode);

    // UI_NodeAdapterBase
    bool MakesSuch_(NodePtr node) const override { return mMakes(node.get()); }

private:
    PropertyRows::ClassTest mMakes;
};
ZYLUI_API UI_TextEditAdapter const* GetUI_TextEditAdapter();

class ZYLUI_API UI_TextEditSingleAdapter : public UI_TextEditAdapter {
public:
    UI_TextEditSingleAdapter(
        UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren);
};
ZYLUI_API UI_TextEditSingleAdapter const* GetUI_TextEditSingleAdapter();

class ZYLUI_API UI_TextEditPasswordAdapter : public UI_TextEditAdapter {
public:
    UI_TextEditPasswordAdapter(
        UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren);
};

class ZYLUI_API UI_TextEditMultiAdapter : public UI_TextEditAdapter {
public:
    UI_TextEditMultiAdapter(
        UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren);
};
ZYLUI_API UI_TextEditMultiAdapter const* GetUI_TextEditMultiAdapter();

class ZYLUI_API UI_TextEditMultiWithScrollAdapter : public UI_TextEditAdapter {
public:
    UI_TextEditMultiWithScrollAdapter(
        UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren);
};
ZYLUI_API UI_TextEditMultiWithScrollAdapter const* GetUI_TextEditMultiWithScrollAdapter();

class ZYLUI_API UI_ClearButtonTextEditAdapter : public UI_TextEditAdapter {
public:
    UI_ClearButtonTextEditAdapter(
        UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren);
};
ZYLUI_API UI_ClearButtonTextEditAdapter const* GetUI_ClearButtonTextEditAdapter();

class ZYLUI_API ShortcutFieldAdapter : public NodeAdapterT<controls::ShortcutField> {
public:
    ShortcutFieldAdapter(UI_NodeAdapterBase const* baseAdapter, bool canCreate)
        : NodeAdapterT(L"qan::ShortcutField", baseAdapter, canCreate, /*canHaveChildren=*/false)
    {
    }
};

using UI_StaticTextAdapter = NodeAdapterT<controls::UI_StaticText>;
ZYLUI_API UI_StaticTextAdapter const* GetUI_StaticTextAdapter();

using UI_TextCrawlAdapter = NodeAdapterT<controls::UI_TextCrawl>;
ZYLUI_API UI_TextCrawlAdapter const* GetUI_TextCrawlAdapter();

using UI_HotTextAdapter = NodeAdapterT<controls::UI_HotText>;
ZYLUI_API UI_HotTextAdapter const* GetUI_HotTextAdapter();

} // namespace zylui::ui
