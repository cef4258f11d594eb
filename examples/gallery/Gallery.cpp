/*
 * Builds the gallery window, with a list of pages on the left and the open page on the right, and
 * the helpers that lay out a page in captions and rows. List rows stand in the order of kPages, so
 * a row's index is also the index of its page. Opening a page means selecting its row: the list's
 * selection callback is what calls ShowPage, which discards the old page and fills a new one. Rows
 * works as a cursor moving down the page, so StartGroup and StartRow have to be called in the
 * order in which things appear.
 */
#include "Pages.h"

#include "zylui/containers/UI_ScrollView.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/controls/UI_Checkbox.h"
#include "zylui/controls/UI_Divider.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/lists/UI_ListBox.h"
#include "zylui/themes/Theme.h"

namespace gallery {

using namespace zylui::controls;
using host::Follow;

constexpr float kMargin = 24;
constexpr float kListWidth = 136;
// Leaves a gap of 2 beside the list: x is 138 and the width 744 - 136 - 2 = 606.
constexpr RectT<float> kPageFrame(kListWidth + 2, 0, Gallery::kDesignFrame.Width() - kListWidth - 2,
    Gallery::kDesignFrame.Height());

Gallery::Gallery()
{
    mList = &Place<UI_ListBox>(*this, {0, 0, kListWidth, kPageFrame.Height() - 48},
        /*horizontal=*/false, /*showCheckbox=*/false, /*trackHighlight=*/false, /*wrap=*/false);
    mList->UI_SetNodeID("Pages"); // which screen readers read
    Follow(*mList, host::kGrowDown);
    mList->SetDisplaysDivider(false);
    mList->SetDisplayBorder(false);
    mList->Init();
    UI_ListBox::ItemSet items;
    for (auto const& page : kPages) {
        items.push_back(mList->CreateItem(page.name));
        // An entry without a fill function is a heading. It must not be selectable, because
        // ShowPage calls fill without checking it.
        if (!page.fill) {
            items.back()->SetSelectable(false);
            items.back()->GetItemLabel()->SetFontStyleName(L"Bold");
        }
    }
    mList->AppendItemSet(items);
    mList->SetRowHeight(22);
    mList->SetSupportNoneSelected(false);
    // The selection can be empty here, and then the open page stays, since there is no first
    // element to read.
    mList->SetItemSelectedCallback(Callback([this](auto) {
        if (!mList->GetSelectedItems().empty())
            ShowPage(*mList->GetSelectedItems().begin());
    }));

    auto& dark = Place<UI_Checkbox>(*this, {14, kPageFrame.Height() - 36, kListWidth - 28, 18});
    Follow(dark, host::kMoveDown);
    dark.SetText(L"Dark look");
    // Takes the starting state from the theme, before the callback is installed, so that showing
    // it does not itself switch the look.
    dark.SetValue(zylui::ui::Theme::Get().GetIconType() == zylui::ui::kIconsForDarkTheme
            ? kCheckboxOn
            : kCheckboxOff);
    dark.NotifyWhenChanged(
        Callback([&dark] { host::SetDarkLook(dark.GetValue() == kCheckboxOn); }));
}

// The index counts headings too and must be that of an entry with a fill function.
void Gallery::OpenPage(std::size_t index)
{
    mList->SelectItem(index, /*replace=*/true, /*select=*/true);
}

void Gallery::ShowPage(std::size_t index)
{
    // The member still holds a reference during the removal. The old view is let go when the new
    // one is assigned below.
    if (mPage)
        ChildRemove(mPage);

    // It is laid out for the smallest window and then takes the room that there is.
    mPage = &Place<UI_ScrollView>(*this, kPageFrame);
    mPage->SetContentRectF({0, 0, 580, 520});
    mPage->Update();
    Follow(*mPage, host::kGrowRight | host::kGrowDown);
    UI_SubView& page = *mPage->GetContentView();
    kPages[index].fill(page);
    // Runs after the page is filled at its design size, so controls set to follow grow with it.
    // With a gallery of 1000 by 700 the view becomes 862 by 700, starting at x 138. While the
    // gallery has no size yet, the design frame stays.
    if (RectT<float> const room = UI_GetLocalRectF(false); !room.IsEmpty())
        mPage->UI_SetLocalRectF(
            {kPageFrame.GetOrigin(), room.GetBottomRight() - kPageFrame.GetOrigin()});
}

void PlaceCaption(zylui::ui::UI_Container& parent, float y, wchar_t const* text)
{
    auto& caption = Place<UI_StaticText>(parent, {kMargin, y, 552, 16});
    caption.SetFontStyleName(L"Bold");
    caption.SetValue(text);
    Follow(Place<UI_Divider>(parent, {kMargin, y + 20, 552, 2}), host::kGrowRight);
}

void Rows::StartGroup(wchar_t const* caption)
{
    constexpr float kSpaceAbove = 22;

    // A height of 0 means that nothing has been placed yet, so the first caption stays at the
    // starting 16. After a row of 24 at y 48, the next caption comes at 48 + 24 + 22 = 94.
    if (mHeight > 0)
        mY += mHeight + kSpaceAbove;
    PlaceCaption(mPage, mY, caption);
    mY += 32;
    // Makes the first row start right at mY, without the space that StartRow puts between rows.
    mHeight = 0;
}

// Ends the row before it and puts the name in as the first item, so the first control starts at 24
// + 130 + 12 = 166. Rows of 24 follow each other at 48, 80, 112 and so on.
void Rows::StartRow(wchar_t const* name, float height)
{
    constexpr float kNameWidth = 130;
    constexpr float kNameHeight = 16;

    if (mHeight > 0)
        mY += mHeight + 8;
    mX = kMargin;
    mHeight = height;
    auto& text = Add<UI_StaticText>({kNameWidth, kNameHeight});
    text.SetValue(name);
    // Add has centred the name in the row. In a row of 80 that would put it 32 down, so it is
    // moved back to the top; mX has already advanced and is not affected.
    if (height > 2 * kNameHeight) // beside the first line of what is high
        text.UI_SetLocalRectF({kMargin, mY, kNameWidth, kNameHeight});
}

UI_TextButton& AddButton(Rows& rows, wchar_t const* text,
    boost::function<void(zylui::ui::UI_Node&)> const& press, zylui::PointT<float> const& size)
{
    auto& button = rows.Add<UI_TextButton>(size);
    button.SetText(text);
    // The function is copied into the callback, since callers may pass a temporary that is gone by
    // the time of the click.
    button.NotifyWhenChanged(Callback([&button, press] { press(button); }));
    return button;
}

} // namespace gallery
