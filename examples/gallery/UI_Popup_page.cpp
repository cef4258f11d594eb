/*
 * Fills a page with popups, menus, picture popups, list boxes and popup buttons in many states.
 * PopupPlacer puts the popups into rows and connects callbacks to them that write into one shared
 * text at the foot of the page. That text has to exist before the placer, which passes a counted
 * pointer to it on to the callbacks. The page function then changes items, marks or drawing
 * options through the reference it gets back.
 */
#include "Gallery.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/popups/UI_PicturePopupListBox.h"
#include "zylui/popups/UI_PopupButton.h"
#include "zylui/popups/UI_PopupListBox.h"

namespace gallery {

using namespace zylui::controls;
using zylui::UTF16String;
using zylui::drawbot::ColorRGBA;

namespace {

using Items = std::vector<PopupItemDescriptor>;
using Text = boost::intrusive_ptr<UI_StaticText>; // listeners may live longer than the page

Items const kSizes = {L"Small", L"Medium", L"Large", L"", L"Original"};

// Popups with the same items. What their owner is told shows in the last line of the page.
class PopupPlacer {
public:
    PopupPlacer(Rows& rows, Text lastMessage)
        : mRows(rows)
        , mLastMessage(lastMessage)
    {
    }

    // AddAs has already put kSizes in, so the second SetItems call is what brings in the caller's
    // list, including the empty one from Items().
    UI_Popup& Add(Items const& items = kSizes, PopupType type = kPopupType_Default)
    {
        auto& popup = AddAs<UI_Popup>({92, 22}, type);
        popup.SetItems(items);
        popup.SetValue(1);
        return popup;
    }

    // The arguments after the size go on to the constructor of Popup, so they have to match that
    // class. The items are kSizes until the caller sets others.
    template <class Popup, class... Arguments>
    Popup& AddAs(zylui::PointT<float> const& size, Arguments&&... arguments)
    {
        auto& popup = mRows.Add<Popup>(size, std::forward<Arguments>(arguments)...);
        popup.SetItems(kSizes);
        // Copies the counted pointer instead of capturing this: the placer is a local of
        // FillPopupPage and is gone by the time a user changes a popup.
        popup.NotifyWhenChanged(Callback([line = mLastMessage](UI_ControlChangedMessage* message) {
            line->SetValue(L"Changed to " + message->GetControlAs<UI_Popup>()->GetValueString());
        }));
        popup.NotifyWhenChangedInteractively(
            Callback([line = mLastMessage](UI_InteractiveControlChangedMessage* message) {
                // Other interactive messages are passed over here; a new value is reported by the
                // callback above.
                if (message->GetChangeMessage() == message->kCancelChange)
                    line->SetValue(L"Cancelled");
            }));
        return popup;
    }

private:
    // Held by reference, so the Rows object has to outlive the placer. FillPopupPage declares it
    // first, which makes sure of that.
    Rows& mRows;
    Text mLastMessage;
};

} // namespace

void FillPopupPage(zylui::ui::UI_SubView& page)
{
    Text const line(&Place<UI_StaticText>(page, {24, 492, 552, 16}));
    line->SetValue(L"What the owner of a popup is told shows here.");
    Rows rows(page);
    PopupPlacer popups(rows, line);

    rows.StartGroup(L"Popups: plain, mixed, disabled and without items");
    rows.StartRow(L"One of the items");
    popups.Add();
    popups.Add().SetValueUnknown();
    popups.Add().SetDisabled(true);
    popups.Add(Items());
    // make_pair turns both names into plain pointers, so the pairs have one type although the
    // texts differ in length; the braced list would not compile otherwise.
    for (auto const& [name, type] : {std::make_pair(L"An item or any text", kPopupType_AllowCustom),
             std::make_pair(L"Typing searches", kPopupType_ExclusiveAndSearchable)}) {
        rows.StartRow(name);
        popups.Add(kSizes, type);
        popups.Add(kSizes, type).SetValueUnknown();
        popups.Add(kSizes, type).SetDisabled(true);
        popups.Add(Items(), type);
    }

    rows.StartGroup(L"Menus: with marked items, 200 items, icons and colours");
    rows.StartRow(L"Of the system");
    auto& marked = popups.Add();
    marked.DisableItem(2, true);
    marked.CheckItem(4, true);
    Items frames;
    for (int i = 1; i <= 200; ++i)
        frames.emplace_back(L"Frame " + std::to_wstring(i));
    popups.Add(frames);

    Items const colors = {
        {L"Red", ColorRGBA(0.8f, 0.1f, 0.1f, 1)}, {L"Blue", ColorRGBA(0.1f, 0.3f, 0.8f, 1)}};
    rows.StartRow(L"Custom-drawn");
    for (auto const& items :
        {kSizes, frames, Items{{L"Play", L"SP_Play_Xs_N"}, {L"Pause", L"SP_Pause_Xs_N"}}, colors})
        popups.Add(items).SetShouldUseCustomDrawnMenu(true);
    rows.StartRow(L"Over the popup, lists");
    auto& covered = popups.Add();
    covered.SetShouldUseCustomDrawnMenu(true);
    covered.ShouldPositionSelectedItemOnPopup(true);
    for (auto const& items : {kSizes, frames}) {
        auto& list =
            popups.AddAs<UI_PopupListBox>({92, 22}, /*popupWidth=*/160, /*popupHeight=*/200);
        list.SetItems(items);
        list.SetValue(1);
    }

    rows.StartGroup(L"Pictures and commands");
    rows.StartRow(L"Pictures");
    for (bool const hasArrow : {false, true}) {
        auto& picture = popups.AddAs<UI_PicturePopup>({40, 22});
        picture.SetImageSupplyFunction(host::GetPicture("SP_Play_Xs_N"));
        picture.SetDrawPopupArrow(hasArrow);
    }
    auto& framed = popups.AddAs<UI_PicturePopup>({46, 22});
    framed.SetImageSupplyFunction(host::GetPicture("SP_Play_Xs_N"));
    framed.SetDrawDivider(true);
    framed.SetDisplayBorderAlways(true);
    auto& listed = popups.AddAs<UI_PicturePopupListBox>({46, 22});
    listed.SetImageSupplyFunction(host::GetPicture("SP_Play_Xs_N"));
    listed.SetDrawPopupArrow(true);
    for (auto const& item : kSizes)
        listed.GetPopupList()->AppendItem(item.text);
    auto& showList = rows.Add<UI_TextButton>({130, 22});
    showList.SetText(L"List for 3 seconds");
    // The reference stays good after this function returns, as it names the control and not a
    // local, but the control must live as long as the button can be pressed. The three seconds
    // stand only in the button's text; the call passes no time.
    showList.NotifyWhenChanged(
        Callback([&listed] { listed.ShowPopup(/*autoHide=*/true, /*forceUpdate=*/false); }));

    rows.StartRow(L"Buttons");
    for (auto const style :
        {UI_PopupButton::kPopupButtonStyle_Never, UI_PopupButton::kPopupButtonStyle_Always,
            UI_PopupButton::kPopupButtonStyle_OnRollover}) {
        auto& button = popups.AddAs<UI_PopupButton>({22, 22});
        button.SetDrawStyle(style);
        button.SetItems({{L"Play", L"SP_Play_Xs_N"}, {L"Pause", L"SP_Pause_Xs_N"}, L"",
            {L"Red", ColorRGBA(0.8f, 0.1f, 0.1f, 1)}, {L"Lock", L"SP_LockAll_Xs_N"}});
        // Both calls name an item by its number, so they follow SetItems, which fills the list.
        button.DisableItem(4, true);
        button.CheckItem(3, true);
    }
}

} // namespace gallery
