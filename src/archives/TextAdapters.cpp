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
    if (!dynamic_cast<UI_NumberEdit*>(&field))
        field.SetValue(text);
}

template <ULong32 flags> bool HasAnyFlag(UI_Node const* node)
{
    auto const* const field = dynamic_cast<UI_TextEdit const*>(node);
    return field && field->GetFlags().IsSet(flags);
}

bool IsSingleLine(UI_Node const* node)
{
    auto const* const field = dynamic_cast<UI_TextEdit const*>(node);
    return field && !field->IsMultiline();
}

bool IsMultilineWithoutScrollBars(UI_Node const* node)
{
    return HasAnyFlag<kEditTextFlag_Multiline>(node)
        && !HasAnyFlag<kEditTextFlag_HorizontalScrollBar | kEditTextFlag_VerticalScrollBar>(node);
}

bool HasClearButton(UI_Node const* node)
{
    return dynamic_cast<UI_ClearButtonTextEdit const*>(node) != nullptr;
}

void SetCrawlFontSize(UI_TextCrawl& crawl, float size)
{
    crawl.SetFontSize(IsFontSize(size)
            ? size
            : crawl.UI_GetCurrentTheme()->GetFontSize(UI_ControlView::DefaultTextSizeId()));
}

constexpr ULong32 kMultilineWithScrollBars =
    kEditTextFlag_Multiline | kEditTextFlag_HorizontalScrollBar | kEditTextFlag_VerticalScrollBar;

template <ULong32 flags> UI_TextEdit* MakeField()
{
    return new UI_TextEdit(Flags<ULong32>(flags));
}

} // namespace

UI_TextEditAdapter::UI_TextEditAdapter(UTF16String const& name,
    UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren)
    : NodeAdapterT(name, baseAdapter, canCreate, canHaveChildren, {80, 19},
        PropertyTable<UI_TextEdit>().Text("text", GetTextOfField, SetTextOfField),
        [] { return nullptr; })
    , mMakes([](UI_Node const*) { return false; })
{
}

UI_TextEditAdapter::UI_TextEditAdapter(UTF16String const& name,
    UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren,
    PropertyRows::ClassTest accepts, PropertyRows::ClassTest makes,
    PointT<float> const& defaultSize, NodeMaker_ makeNode)
    : NodeAdapterT(name, baseAdapter, canCreate, canHaveChildren, defaultSize,
        PropertyTable<UI_TextEdit>(accepts), std::move(makeNode))
    , mMakes(makes)
{
}

// Also by the adapters that leave the text to this one's section
void UI_TextEditAdapter::Localize(NodePtr node) const
{
    GetUI_TextEditAdapter()->NodeAdapterT::Localize(node);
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
        IsSingleLine, IsSingleLine, {80, 19}, MakeField<0>)
{
}

UI_TextEditSingleAdapter const* GetUI_TextEditSingleAdapter()
{
    static UI_TextEditSingleAdapter const adapter(GetUI_TextEditAdapter(), true, false);
    return &adapter;
}

UI_TextEditPasswordAdapter::UI_TextEditPasswordAdapter(
    UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren)
    : UI_TextEditAdapter(L"zylui::controls::UI_PasswordTextEdit", baseAdapter, canCreate,
        canHaveChildren, IsSingleLine, HasAnyFlag<kEditTextFlag_Password>, {80, 19},
        MakeField<kEditTextFlag_Password>)
{
}

UI_TextEditMultiAdapter::UI_TextEditMultiAdapter(
    UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren)
    : UI_TextEditAdapter(L"zylui::controls::UI_TextEdit_M", baseAdapter, canCreate, canHaveChildren,
        HasAnyFlag<kEditTextFlag_Multiline>, IsMultilineWithoutScrollBars, {160, 100},
        MakeField<kEditTextFlag_Multiline>)
{
}

UI_TextEditMultiAdapter const* GetUI_TextEditMultiAdapter()
{
    static UI_TextEditMultiAdapter const adapter(GetUI_TextEditAdapter(), true, false);
    return &adapter;
}

UI_TextEditMultiWithScrollAdapter::UI_TextEditMultiWithScrollAdapter(
    UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren)
    : UI_TextEditAdapter(L"zylui::controls::UI_TextEdit_MS", baseAdapter, canCreate,
        canHaveChildren, HasAnyFlag<kMultilineWithScrollBars>, HasAnyFlag<kMultilineWithScrollBars>,
        {160, 100}, MakeField<kMultilineWithScrollBars>)
{
}

UI_TextEditMultiWithScrollAdapter const* GetUI_TextEditMultiWithScrollAdapter()
{
    static UI_TextEditMultiWithScrollAdapter const adapter(GetUI_TextEditAdapter(), true, false);
    return &adapter;
}

UI_ClearButtonTextEditAdapter::UI_ClearButtonTextEditAdapter(
    UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren)
    : UI_TextEditAdapter(L"zylui::controls::UI_ClearButtonTextEdit", baseAdapter, canCreate,
        canHaveChildren, HasClearButton, HasClearButton, {80, 19},
        [] { return new UI_ClearButtonTextEdit; })
{
}

UI_ClearButtonTextEditAdapter const* GetUI_ClearButtonTextEditAdapter()
{
    static UI_ClearButtonTextEditAdapter const adapter(GetUI_TextEditAdapter(), true, false);
    return &adapter;
}

UI_StaticTextAdapter const* GetUI_StaticTextAdapter()
{
    static UI_StaticTextAdapter const adapter(L"zylui::controls::UI_StaticText",
        GetUI_ControlViewAdapter(), true, false, {80, 19},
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
                /*unlisted=*/-1));
    return &adapter;
}

UI_TextCrawlAdapter const* GetUI_TextCrawlAdapter()
{
    static UI_TextCrawlAdapter const adapter(L"zylui::controls::UI_TextCrawl",
        GetUI_ControlViewAdapter(), true, false, {80, 19},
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
            .Color("textColor", &UI_TextCrawl::GetTextColor, &UI_TextCrawl::SetTextColor)
            .Then([](UI_TextCrawl& crawl) { crawl.StartCrawl(); }));
    return &adapter;
}

UI_HotTextAdapter const* GetUI_HotTextAdapter()
{
    static UI_HotTextAdapter const adapter(L"zylui::controls::UI_HotText",
        GetUI_InteractiveControlViewAdapter(), true, false, {80, 19},
        PropertyTable<UI_HotText>()
            .Text("textLabel", &UI_HotText::GetTextLabel,
                [](auto& text, UTF16String const& label) { text.SetTextLabel(label.c_str()); })
            .FontSize());
    return &adapter;
}

} // namespace zylui::ui
