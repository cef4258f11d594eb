#include "Settings.h"

#include "../shared/Host.h"
#include "zylcore/proplist/Utils.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/dialogs/UI_PagedDialog.h"
#include "zylui/numbers/UI_NumberEdit.h"
#include "zylui/popups/UI_Popup.h"

namespace shotlist {

using namespace zylui;
using namespace zylui::controls;

namespace {

constexpr float kScales[] = {1, 1.25f, 1.5f, 1.75f, 2};

// Calls the function with the name and the place of each value.
template <class Settings, class Function>
void VisitValues(Settings& settings, Function const& visit)
{
    visit("dark", settings.isDark);
    visit("scale", settings.scale);
    visit("day begins", settings.dayBegins);
    visit("minutes for a shot", settings.minutesForShot);
    visit("tool bar", settings.toolBar);
}

// Rows of names with a control beside each
class Page : public dialogs::UI_PageBase {
public:
    Page(unsigned long id, wchar_t const* name)
        : UI_PageBase(id, name)
    {
        mRoot->UI_SetLocalRectF({0, 0, 320, 140});
    }

    template <class Control> Control& Add(wchar_t const* name, float width)
    {
        host::Place<UI_StaticText>(*mRoot, {16, mY + 2, 140, 16}).SetValue(name);
        auto& control = host::Place<Control>(*mRoot, {160, mY, width, 20});
        control.SetWantsKeyboardFocus(true);
        mY += 30;
        return control;
    }

    std::function<void()> take; // what people have chosen, after OK

private:
    boost::intrusive_ptr<ui::UI_Node> GetRoot() override { return mRoot; }
    void OnDialogOK() override { take(); }
    void OnDialogCancel() override { }

    boost::intrusive_ptr<ui::UI_SubView> mRoot{new ui::UI_SubView};
    float mY = 16;
};

boost::intrusive_ptr<Page> MakeLookPage(Settings& settings)
{
    boost::intrusive_ptr<Page> const page(new Page(1, L"Appearance"));
    auto& colors = page->Add<UI_Popup>(L"Colours", 80);
    colors.SetItems({L"Light", L"Dark"});
    colors.SetValue(settings.isDark);
    auto& size = page->Add<UI_Popup>(L"Size", 80);
    for (float const scale : kScales) {
        long long const item = size.AddItem(std::to_wstring(std::lround(scale * 100)) + L"%");
        if (settings.scale >= scale)
            size.SetValue(item);
    }
    page->take = [&] {
        settings.isDark = colors.GetValue() == 1;
        settings.scale = kScales[size.GetValue()];
    };
    return page;
}

boost::intrusive_ptr<Page> MakeSchedulePage(Settings& settings)
{
    boost::intrusive_ptr<Page> const page(new Page(2, L"Schedule"));
    auto& begin = page->Add<UI_NumberEdit>(L"The day begins at", 60);
    begin.SetMinMaxValue(0, 23, settings.dayBegins);
    auto& minutes = page->Add<UI_NumberEdit>(L"Minutes for each shot", 60);
    minutes.SetMinMaxValue(1, 600, settings.minutesForShot);
    page->take = [&] {
        settings.dayBegins = begin.GetIntValue();
        settings.minutesForShot = minutes.GetIntValue();
    };
    return page;
}

} // namespace

Settings LoadSettings(std::wstring const& path)
{
    zylcore::proplist::PropList list;
    // Without a file that can be read, all is as at first.
    zylcore::config::ErrorManager::Get().Run(
        [&] { zylcore::proplist::utils::LoadPropList(path, list); });
    Settings settings;
    settings.path = path;
    VisitValues(settings, [&](char const* name, auto& value) { list.GetValue(name, value); });
    settings.scale = std::clamp(settings.scale, kScales[0], *std::rbegin(kScales));
    settings.minutesForShot = std::clamp(settings.minutesForShot, 1, 600);
    return settings;
}

void SaveSettings(Settings const& settings)
{
    zylcore::proplist::PropList list;
    VisitValues(settings, [&](char const* name, auto& value) { list.SetValue(name, value); });
    zylcore::config::ErrorManager::Get().Run(
        [&] { zylcore::proplist::utils::SavePropList(settings.path, list); });
}

void ShowLook(Settings const& settings)
{
    host::SetDarkLook(settings.isDark);
    ui::UI_NodeManager::Get()->SetScaleMatrix({{0, 0}, {settings.scale, settings.scale}});
    ui::OS_Window::UI_EnumerateAllWindows([](ui::OS_Window* window) {
        window->UI_InvalidateAll();
        return true;
    });
}

bool EditSettings(ui::UI_Node& parent, Settings& settings)
{
    boost::intrusive_ptr<dialogs::UI_PagedDialog> const dialog(
        new dialogs::UI_PagedDialog(parent.UI_GetDrawSupplier(), L"Preferences", &parent));
    dialog->AddPage(MakeLookPage(settings));
    dialog->AddPage(MakeSchedulePage(settings));
    dialog->UpdateDialogSizes();
    dialog->SetActivePage(1);
    dialog->RunModalAndProcessResponse(/*focusPageList=*/true);
    return dialog->GetResponse() == ui::UI_DialogViewContainer::kResponseOK;
}

} // namespace shotlist
