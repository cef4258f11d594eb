#include "zylui/archives/PopupAdapters.h"

#include "zylui/archives/ButtonAdapters.h"

namespace zylui::ui {

using namespace controls;

namespace {

constexpr int kListWidth = 100;
constexpr int kListHeight = 200;

using Items = std::vector<PopupItemDescriptor>;

void WriteItems(UI_Popup& popup, PropList& section, bool)
{
    std::vector<UTF16String> texts;
    std::map<UTF16String, std::size_t> written;
    for (auto const& item : popup.GetItems())
        texts.push_back(UI_NodeAdapterBase::GetTextToArchive(
            popup, "popupItems", item.text, written[item.text]++));
    section.SetValue("popupItems", texts);
}

// What all popups have, before their items
template <class Popup> PropertyTable<Popup> GetPopupProperties()
{
    return PropertyTable<Popup>()
        .Value("alwaysNotify", &Popup::GetAlwaysNotify, &Popup::SetAlwaysNotify, false)
        .Value("drawDivider", &Popup::GetDrawDivider, &Popup::SetDrawDivider, false)
        .FontSize();
}

Items ReadItems(PropList const& section)
{
    std::vector<UTF16String> texts;
    section.GetValue("popupItems", texts);
    return {texts.begin(), texts.end()};
}

// A popup whose field finds items has a list of its own.
void FillList(UI_Popup& popup)
{
    auto* const list = dynamic_cast<UI_PopupListBox*>(&popup);
    if (list && popup.GetPopupType() != kPopupType_ExclusiveAndSearchable)
        list->SyncListBoxFromPopup();
}

void LocalizeItems(UI_Popup& popup)
{
    Items items;
    for (auto const& item : popup.GetItems()) {
        UTF16String text = item.text;
        UI_NodeAdapterBase::LocalizeText(popup, "popupItems", text);
        items.emplace_back(text, item.iconName);
    }
    popup.SetItems(items);
}

} // namespace

UI_PopupAdapterBase::UI_PopupAdapterBase(UTF16String const& name,
    UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren)
    : NodeAdapterT(name, baseAdapter, canCreate, canHaveChildren, {80, 19},
        GetPopupProperties<UI_Popup>()
            .Choice("popupType", {"Default", "Allow Custom", "Exclusive and Searchable"},
                &UI_Popup::GetPopupType, &UI_Popup::SetPopupType)
            .Add({"popupItems"}, WriteItems, [](UI_Popup& popup, PropList const& section) {
                Items const items = ReadItems(section);
                if (!items.empty())
                    popup.SetItems(items);
                FillList(popup);
            }))
{
}

void UI_PopupAdapterBase::Localize(NodePtr node) const
{
    auto* const popup = dynamic_cast<UI_Popup*>(node.get());
    if (!popup)
        return;
    LocalizeItems(*popup);
    UTF16String value = popup->GetValueString();
    LocalizeText(value);
    popup->SetValueString(value, /*lookUp=*/true);
    if (!popup->Empty())
        FillList(*popup);
}

UI_PopupAdapter const* GetUI_PopupAdapter()
{
    static UI_PopupAdapter const adapter(GetUI_ButtonAdapter(), true, false);
    return &adapter;
}

bool UI_PopupEditAdapter::DoesWorkWithNode(NodePtr node) const
{
    auto const* const popup = dynamic_cast<UI_Popup*>(node.get());
    return popup && popup->GetPopupType() == kPopupType_ExclusiveAndSearchable;
}

UI_PopupEditAdapter const* GetUI_PopupEditAdapter()
{
    static UI_PopupEditAdapter const adapter(GetUI_ButtonAdapter(), false, false);
    return &adapter;
}

UI_PopupListBoxAdapter const* GetUI_PopupListBoxAdapter()
{
    static UI_PopupListBoxAdapter const adapter(L"zylui::controls::UI_PopupListBox",
        GetUI_PopupAdapter(), true, false, {80, 19},
        PropertyTable<UI_PopupListBox>()
            .Value("popupWidth", &UI_PopupListBox::GetPopupWidth, &UI_PopupListBox::SetPopupWidth,
                Long32(kListWidth))
            .Value("popupHeight", &UI_PopupListBox::GetPopupHeight,
                &UI_PopupListBox::SetPopupHeight, Long32(kListHeight)),
        [] { return new UI_PopupListBox(kListWidth, kListHeight); });
    return &adapter;
}

UI_PicturePopupAdapterBase::UI_PicturePopupAdapterBase(UTF16String const& name,
    UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren)
    : NodeAdapterT(name, baseAdapter, canCreate, canHaveChildren, {80, 19},
        GetPopupProperties<UI_PicturePopup>().Add(
            {"popupItems"}, WriteItems, [](UI_PicturePopup& popup, PropList const& section) {
                popup.SetItems(ReadItems(section));
            }))
{
}

void UI_PicturePopupAdapterBase::Localize(NodePtr node) const
{
    if (auto* const popup = dynamic_cast<UI_PicturePopup*>(node.get()))
        LocalizeItems(*popup);
}

UI_PicturePopupAdapter const* GetUI_PicturePopupAdapter()
{
    static UI_PicturePopupAdapter const adapter(GetUI_ButtonAdapter(), true, false);
    return &adapter;
}

} // namespace zylui::ui
