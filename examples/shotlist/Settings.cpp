/*
 * Loads, saves and applies the preferences and lets people edit them. A table of choices drives
 * most of it: each entry ties a popup on a page to a number in Settings and to a key in the file,
 * so loading, saving and the dialog all walk the same table. The arrangement of the tool bar is
 * kept beside them under a key of its own. EditSettings just changes the numbers; saving them and
 * showing the new look are separate calls.
 */
#include "Settings.h"

#include "../shared/Host.h"
#include "zylcore/errors/Error.h"
#include "zylcore/files/File.h"
#include "zylcore/proplist/Utils.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/dialogs/UI_PagedDialog.h"
#include "zylui/popups/UI_Popup.h"

namespace shotlist {

using namespace zylui;
using namespace zylui::controls;

namespace {

struct Choice {
    wchar_t const* page;
    wchar_t const* name;
    std::vector<std::wstring> items;
    // The place of the chosen item, counted from 0.
    int Settings::*value;
    char const* key; // in the file
};
// The file keeps places, not texts, so moving an item changes what older files mean. The sizes are
// bound twice: ShowLook reckons with steps of a quarter, and "As other programs" has to stay at
// kSizeOfOthers, which is 5.
std::vector<Choice> const kChoices = {
    {L"Appearance", L"Colours", {L"Light", L"Dark"}, &Settings::isDark, "dark"},
    {L"Appearance", L"Size", {L"100%", L"125%", L"150%", L"175%", L"200%", L"As other programs"},
        &Settings::size, "size"},
    {L"Export", L"Shots", {L"All", L"Only those to be made"}, &Settings::exportsOpenOnly,
        "export open only"},
};
constexpr char kToolBar[] = "tool bar";

class Page : public dialogs::UI_PageBase {
public:
    Page(unsigned long id, std::wstring const& name, Settings& settings)
        : UI_PageBase(id, name)
        , mSettings(settings)
    {
        UI_SetLocalRectF({0, 0, 320, 140});
        float y = 16;
        for (Choice const& choice : kChoices) {
            // Compares the text, so a page shows the choices whose page is spelled exactly like
            // its name.
            if (choice.page != name)
                continue;
            host::Place<UI_StaticText>(*this, {16, y + 2, 80, 16}).SetValue(choice.name);
            auto& popup = host::Place<UI_Popup>(*this, {100, y, 160, 20});
            popup.SetItems({choice.items.begin(), choice.items.end()});
            popup.SetValue(settings.*choice.value);
            mPopups.emplace_back(choice.value, &popup);
            y += 30;
        }
    }

private:
    boost::intrusive_ptr<ui::UI_Node> GetRoot() override { return this; }
    void OnDialogOK() override
    {
        // The settings stay untouched until OK, which is why cancelling has nothing to take back.
        for (auto const& [value, popup] : mPopups)
            mSettings.*value = int(popup->GetValue());
    }
    void OnDialogCancel() override { }

    Settings& mSettings;
    std::vector<std::pair<int Settings::*, UI_Popup*>> mPopups;
};

} // namespace

Settings LoadSettings(std::wstring const& path)
{
    zylcore::proplist::PropList list;
    Settings settings;
    settings.path = path;
    try {
        zylcore::proplist::utils::LoadPropList(path, list);
    } catch (zylcore::config::Error const& error) {
        // Without a path SaveSettings does nothing, so a file that could not be read is not
        // written over with defaults. After other errors the path stays, and the next save
        // replaces the file.
        if (error.GetCode() == zylcore::filesupport::kCannotRead)
            settings.path.clear(); // they may be whole
    }
    list.GetValue(kToolBar, settings.toolBar);
    for (Choice const& choice : kChoices) {
        int value = settings.*choice.value;
        list.GetValue(choice.key, value);
        // A number from the file may lie outside the popup: a size of 9 becomes 5, the last of
        // six, and -1 becomes 0.
        settings.*choice.value = std::clamp(value, 0, int(choice.items.size()) - 1);
    }
    return settings;
}

void SaveSettings(Settings const& settings)
{
    if (settings.path.empty())
        return;
    zylcore::proplist::PropList list;
    list.SetValue(kToolBar, settings.toolBar);
    for (Choice const& choice : kChoices)
        list.SetValue(choice.key, settings.*choice.value);
    // The folder may not be there yet when settings are saved for the first time.
    zylcore::filesupport::File(settings.path).Parent().Create();
    zylcore::proplist::utils::SavePropList(settings.path, list);
}

void ShowLook(Settings const& settings)
{
    host::SetDarkLook(settings.isDark);
    // Size 0 gives 1, size 2 gives 1.5 and size 4 gives 2. The cast keeps the quarters from being
    // lost in a whole division.
    host::SetScale(
        settings.size == kSizeOfOthers ? host::GetScreenScale() : 1 + float(settings.size) / 4);
}

bool EditSettings(ui::UI_Node& parent, Settings& settings)
{
    boost::intrusive_ptr<dialogs::UI_PagedDialog> const dialog(
        new dialogs::UI_PagedDialog(parent.UI_GetDrawSupplier(), L"Preferences", &parent));
    // These names choose the entries of kChoices, so they have to match the pages named there.
    dialog->AddPage(new Page(1, L"Appearance", settings));
    dialog->AddPage(new Page(2, L"Export", settings));
    dialog->UpdateDialogSizes();
    dialog->Position(); // where people left it
    dialog->SetActivePage(1);
    dialog->RunModalAndProcessResponse(/*focusPageList=*/true);
    // By now OK has already written the popups into the settings.
    return dialog->GetResponse() == ui::UI_DialogViewContainer::kResponseOK;
}

} // namespace shotlist
