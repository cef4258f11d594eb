#include "Gallery.h"

#include "zylui/controls/ControlMessages.h"
#include "zylui/controls/UI_Checkbox.h"
#include "zylui/controls/UI_Divider.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/themes/DefaultTheme.h"
#include "zylui/themes/Theme.h"

namespace gallery {

using namespace zylui::controls;

constexpr float kListWidth = 136;
constexpr float kHeight = 520;

Gallery::Gallery()
{
    float y = 16;
    for (std::size_t i = 0; i < std::size(kPages); ++i) {
        auto& entry = Place<UI_TextButton>(*this, {14, y, kListWidth - 28, 24});
        entry.SetText(kPages[i].name);
        entry.SetSpringLoaded(false);
        entry.SetWantsKeyboardFocus(true);
        entry.NotifyWhenChanged(
            MakeMessageHandler<UI_ButtonChangedMessage>([this, i](auto*) { OpenPage(i); }));
        mEntries.push_back(&entry);
        y += 30;
    }
    Place<UI_Divider>(*this, {kListWidth, 0, 2, kHeight});

    auto& dark = Place<UI_Checkbox>(*this, {14, kHeight - 34, kListWidth - 28, 18});
    dark.SetText(L"Dark look");
    dark.SetValue(zylui::ui::Theme::Get().GetIconType() == zylui::ui::kIconsForDarkTheme
            ? kCheckboxOn
            : kCheckboxOff);
    dark.SetWantsKeyboardFocus(true);
    dark.NotifyWhenChanged(MakeMessageHandler<UI_ButtonChangedMessage>([this, &dark](auto*) {
        SetDarkLook(dark.GetValue() == kCheckboxOn);
        UI_GetParentNode()->UI_InvalidateAll();
    }));
}

void Gallery::OpenPage(std::size_t index)
{
    for (std::size_t i = 0; i < mEntries.size(); ++i)
        mEntries[i]->SetValue(i == index ? kButtonOn : kButtonOff);
    if (mPage)
        ChildRemove(mPage);
    mPage = &Place<UI_SubView>(*this, {kListWidth + 2, 0, 600, kHeight});
    kPages[index].fill(*mPage);
}

void PlaceCaption(zylui::ui::UI_Container& parent, float y, wchar_t const* text)
{
    auto& caption = Place<UI_StaticText>(parent, {24, y, 552, 16});
    caption.SetFontStyleName(L"Bold");
    caption.SetValue(text);
    Place<UI_Divider>(parent, {24, y + 20, 552, 2});
}

zylui::ui::ConstMessageCallback Icon(std::string name)
{
    using namespace zylui;

    return MakeMessageHandler<UI_PictureSupplyMessage>([name](UI_PictureSupplyMessage* message) {
        bool const isDark = ui::GetIconType() == ui::kIconsForDarkTheme;
        message->SetImage(ui::UI_NodeManager::GetConst()->GetImage(
            message->GetDrawSupplier(), isDark ? name + "_D" : name, drawbot::kImageFilePNG));
    });
}

} // namespace gallery
