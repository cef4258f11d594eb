#include "zylui/archives/TextAdapters.h"

#include "zylui/archives/ViewAdapters.h"
#include "zylui/numbers/UI_NumberEdit.h"

namespace zylui::ui {

using namespace controls;

namespace {

// What people type into a password field goes nowhere else.
UTF16String GetTextOfField(UI_TextEdit& field)
{
    return field.GetFlags().IsSet(kEditTextFlag_Password) ? UTF16String() : field.GetValue();
}

// The text of a number is that of its value in the user's language, not in the archive's.
void SetTextOfField(UI_TextEdit& field, UTF16String const& text)
{
    if (auto* const number = dynamic_cast<UI_NumberEdit*>(&field))
        number->SetValueAndText(number->GetValue());
    else
        field.SetValue(text);
}

bool HasAnyFlag(UI_Node* node, ULong32 flags)
{
    auto const* const field = dynamic_cast<UI_TextEdit*>(node);
    return field && field->GetFlags().IsSet(flags);
}

bool IsSingleLine(UI_Node* node)
{
    auto const* const field = dynamic_cast<UI_TextEdit*>(node);
    return field && !field->IsMultiline();
}

void SetCrawlFontSize(UI_TextCrawl& crawl, float size)
{
    crawl.SetFontSize(IsFontSize(size)
            ? size
            : crawl.UI_GetCurrentTheme()->GetFontSize(UI_ControlView::DefaultTextSizeId()));
}

constexpr ULong32 kMultilineWithScrollBars =
    kEditTextFlag_Multiline | kEditTextFlag_HorizontalScrollBar | kEditTextFlag_VerticalScrollBar;

} // namespace

UI_TextEditAdapter::UI_TextEditAdapter(UTF16String const& name,
    UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren)
    : NodeAdapterT(name, baseAdapter, canCreate, canHaveChildren, {80, 19},
        PropertyTable<UI_TextEdit>().Text("text", GetTextOfField, SetTextOfField))
{
}

UI_TextEditAdapter::UI_TextEditAdapter(UTF16String const& name,
    UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren,
    Flags<ULong32> editFlags, PointT<float> const& defaultSize)
    : NodeAdapterT(name, baseAdapter, canCreate, canHaveChildren, defaultSize)
    , mEditFlags(editFlags)
{
}

// Also by the adapters that leave the text to this one's section
void UI_TextEditAdapter::Localize(NodePtr node) const
{
    GetUI_TextEditAdapter()->NodeAdapterT::Localize(node);
}

auto UI_TextEditAdapter::CreateNode() const -> NodePtr
{
    return mEditFlags ? new UI_TextEdit(*mEditFlags) : nullptr;
}

UI_TextEditAdapter const* GetUI_TextEditAdapter()
{
    static UI_TextEditAdapter const adapter(
        L"zylui::controls::UI_TextEdit", GetUI_InteractiveControlViewAdapter(), false, false);
    return &adapter;
}

UI_TextEditSingleAdapter::UI_TextEditSingleAdapter(
    UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren)
    : UI_TextEditAdapter(L"zylui::controls::UI_TextEdit_S", baseAdapter, canCreate, canHaveChildren,
        Flags<ULong32>(0), {80, 19})
{
}

bool UI_TextEditSingleAdapter::DoesWorkWithNode(NodePtr node) const
{
    return IsSingleLine(node.get());
}

UI_TextEditSingleAdapter const* GetUI_TextEditSingleAdapter()
{
    static UI_TextEditSingleAdapter const adapter(GetUI_TextEditAdapter(), true, false);
    return &adapter;
}

UI_TextEditPasswordAdapter::UI_TextEditPasswordAdapter(
    UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren)
    : UI_TextEditAdapter(L"zylui::controls::UI_PasswordTextEdit", baseAdapter, canCreate,
        canHaveChildren, Flags<ULong32>(kEditTextFlag_Password), {80, 19})
{
}

bool UI_TextEditPasswordAdapter::DoesWorkWithNode(NodePtr node) const
{
    return IsSingleLine(node.get());
}

UI_TextEditMultiAdapter::UI_TextEditMultiAdapter(
    UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren)
    : UI_TextEditAdapter(L"zylui::controls::UI_TextEdit_M", baseAdapter, canCreate, canHaveChildren,
        Flags<ULong32>(kEditTextFlag_Multiline), {160, 100})
{
}

bool UI_TextEditMultiAdapter::DoesWorkWithNode(NodePtr node) const
{
    return HasAnyFlag(node.get(), kEditTextFlag_Multiline);
}

UI_TextEditMultiAdapter const* GetUI_TextEditMultiAdapter()
{
    static UI_TextEditMultiAdapter const adapter(GetUI_TextEditAdapter(), true, false);
    return &adapter;
}

UI_TextEditMultiWithScrollAdapter::UI_TextEditMultiWithScrollAdapter(
    UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren)
    : UI_TextEditAdapter(L"zylui::controls::UI_TextEdit_MS", baseAdapter, canCreate,
        canHaveChildren, Flags<ULong32>(kMultilineWithScrollBars), {160, 100})
{
}

bool UI_TextEditMultiWithScrollAdapter::DoesWorkWithNode(NodePtr node) const
{
    return HasAnyFlag(node.get(), kMultilineWithScrollBars);
}

UI_TextEditMultiWithScrollAdapter const* GetUI_TextEditMultiWithScrollAdapter()
{
    static UI_TextEditMultiWithScrollAdapter const adapter(GetUI_TextEditAdapter(), true, false);
    return &adapter;
}

UI_ClearButtonTextEditAdapter::UI_ClearButtonTextEditAdapter(
    UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren)
    : UI_TextEditAdapter(L"zylui::controls::UI_ClearButtonTextEdit", baseAdapter, canCreate,
        canHaveChildren, Flags<ULong32>(0), {80, 19})
{
}

bool UI_ClearButtonTextEditAdapter::DoesWorkWithNode(NodePtr node) const
{
    return dynamic_cast<UI_ClearButtonTextEdit*>(node.get()) != nullptr;
}

UI_ClearButtonTextEditAdapter const* GetUI_ClearButtonTextEditAdapter()
{
    static UI_ClearButtonTextEditAdapter const adapter(GetUI_TextEditAdapter(), true, false);
    return &adapter;
}

auto UI_ClearButtonTextEditAdapter::CreateNode() const -> NodePtr
{
    return new UI_ClearButtonTextEdit;
}

ShortcutFieldAdapter::ShortcutFieldAdapter(UI_NodeAdapterBase const* baseAdapter, bool canCreate)
    : NodeAdapterT(L"qan::ShortcutField", baseAdapter, canCreate, false)
{
}

UI_StaticTextAdapter::UI_StaticTextAdapter(
    UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren)
    : NodeAdapterT(L"zylui::controls::UI_StaticText", baseAdapter, canCreate, canHaveChildren,
        {80, 19},
        PropertyTable<UI_StaticText>()
            .Text("text", &UI_StaticText::GetValue,
                [](auto& label, UTF16String const& text) { label.SetValue(text); })
            .FontSize()
            .Value(
                "multiLine", &UI_StaticText::GetIsMultiline, &UI_StaticText::SetIsMultiline, false)
            .Choice("alignment", {"LeftTop", "Center", "RightBottom"}, &UI_StaticText::GetAlignment,
                &UI_StaticText::SetAlignment)
            .Choice("textTruncation", {"none", "end", "end ellipsis", "path ellipsis"},
                &UI_StaticText::GetTextTruncation, &UI_StaticText::SetTextTruncation,
                /*unlisted=*/-1))
{
}

UI_StaticTextAdapter const* GetUI_StaticTextAdapter()
{
    static UI_StaticTextAdapter const adapter(GetUI_ControlViewAdapter(), true, false);
    return &adapter;
}

UI_TextCrawlAdapter::UI_TextCrawlAdapter(
    UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren)
    : NodeAdapterT(L"zylui::controls::UI_TextCrawl", baseAdapter, canCreate, canHaveChildren,
        {80, 19},
        PropertyTable<UI_TextCrawl>()
            .Text("text", &UI_TextCrawl::GetCrawlText,
                [](auto& crawl, UTF16String const& text) { crawl.SetCrawlText(text.c_str()); })
            .Value("fontSize", &UI_TextCrawl::GetFontSize, SetCrawlFontSize, 0.f)
            .Value(
                "lineSpacing", &UI_TextCrawl::GetLineSpacing, &UI_TextCrawl::SetLineSpacing, 13.f)
            .Value("crawlRatePPS", &UI_TextCrawl::GetCrawlRate, &UI_TextCrawl::SetCrawlRate, 15.f)
            .Value("initialOffset", &UI_TextCrawl::GetInitialOffset,
                &UI_TextCrawl::SetInitialOffset, 0.f)
            .Value("fadeInOutDist", &UI_TextCrawl::GetFadeInOutDistance,
                &UI_TextCrawl::SetFadeInOutDistance, 0.f)
            .Value("pauseBeforeStart", &UI_TextCrawl::GetPauseBeforeStart,
                &UI_TextCrawl::SetPauseBeforeStart, 0.f)
            .Value("pauseBeforeRestart", &UI_TextCrawl::GetPauseBeforeRestart,
                &UI_TextCrawl::SetPauseBeforeRestart, 0.f)
            .Color("textColor", &UI_TextCrawl::GetTextColor, &UI_TextCrawl::SetTextColor))
{
}

void UI_TextCrawlAdapter::SetProperties(NodePtr node, PropList const& section) const
{
    NodeAdapterT::SetProperties(node, section);
    if (auto* const crawl = dynamic_cast<UI_TextCrawl*>(node.get()))
        crawl->StartCrawl();
}

UI_TextCrawlAdapter const* GetUI_TextCrawlAdapter()
{
    static UI_TextCrawlAdapter const adapter(GetUI_ControlViewAdapter(), true, false);
    return &adapter;
}

UI_HotTextAdapter::UI_HotTextAdapter(
    UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren)
    : NodeAdapterT(L"zylui::controls::UI_HotText", baseAdapter, canCreate, canHaveChildren,
        {80, 19},
        PropertyTable<UI_HotText>()
            .Text("textLabel", &UI_HotText::GetTextLabel,
                [](auto& text, UTF16String const& label) { text.SetTextLabel(label.c_str()); })
            .FontSize())
{
}

UI_HotTextAdapter const* GetUI_HotTextAdapter()
{
    static UI_HotTextAdapter const adapter(GetUI_InteractiveControlViewAdapter(), true, false);
    return &adapter;
}

} // namespace zylui::ui
