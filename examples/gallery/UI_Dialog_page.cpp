#include "Gallery.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/controls/UI_Checkbox.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/dialogs/SimpleBoxes.h"
#include "zylui/dialogs/UI_DocumentChooserDialog.h"
#include "zylui/dialogs/UI_PagedDialog.h"
#include "zylui/dialogs/UI_ProgressDialog.h"
#include "zylui/dialogs/UI_TabStopDialog.h"
#include "zylui/dialogs/UI_TearOffDialog.h"
#include "zylui/panels/ZYLWelcomeDlog.h"
#include "zylui/resources/OS_ResourceManager.h"
#include "zylui/themes/DefaultTheme.h"
#include "zylui/themes/Theme.h"

#include <boost/weak_ptr.hpp>

#include <algorithm>

namespace gallery {

using namespace zylui;
using namespace zylui::controls;
using dialogs::UI_MessageBox;

namespace {

using Text = boost::intrusive_ptr<UI_StaticText>; // listeners may live longer than the page

// Each function opens a dialog over its parent and tells what people answered.

UTF16String AskToSave(ui::UI_Node& parent)
{
    switch (dialogs::messagebox::Messagebox(parent.UI_GetDrawSupplier(), L"Shots",
        L"Save the changes to \"Scene 12\" before it is closed?",
        UI_MessageBox::kSave | UI_MessageBox::kDontSave | UI_MessageBox::kCancel,
        UI_MessageBox::kSave, UI_MessageBox::kCautionIcon, &parent)) {
    case UI_MessageBox::kSave:
        return L"Saved";
    case UI_MessageBox::kDontSave:
        return L"Closed without saving";
    default:
        return L"Still open";
    }
}

template <UI_MessageBox::Icon icon> UTF16String ShowIcon(ui::UI_Node& parent)
{
    dialogs::messagebox::Messagebox(parent.UI_GetDrawSupplier(), L"Render queue",
        L"Reel 3 is done.", UI_MessageBox::kOK, UI_MessageBox::kOK, icon, &parent);
    return L"Read";
}

UTF16String ShowWithCheckbox(ui::UI_Node& parent)
{
    bool again = true;
    dialogs::messagebox::ShowNoteWithCheckbox(parent.UI_GetDrawSupplier(), L"Import",
        L"Four clips have another frame rate than the sequence. They are converted.",
        L"&Show this again", again, &parent, UI_MessageBox::kOK, UI_MessageBox::kOK,
        UI_MessageBox::kNoteIcon, nullptr);
    return again ? L"To be shown again" : L"Not to be shown again";
}

UTF16String ShowLongText(ui::UI_Node& parent)
{
    UTF16String text = L"These files are missing:\n";
    for (int i = 1; i <= 200; ++i)
        text += L"\nReel " + std::to_wstring(i) + L".mov";
    dialogs::messagebox::ShowStop(parent.UI_GetDrawSupplier(), L"Missing files", text, &parent);
    return L"Read";
}

UTF16String AskForName(ui::UI_Node& parent)
{
    UTF16String name = L"Sequence 1";
    bool const accepted = dialogs::SimpleInputBox(parent.UI_GetDrawSupplier(), L"New sequence",
        L"Name:", name, /*besideMessage=*/false, &parent);
    return accepted ? L"Named \"" + name + L"\"" : L"No new sequence";
}

UTF16String Confirm(ui::UI_Node& parent)
{
    return dialogs::SimpleConfirmationBox(parent.UI_GetDrawSupplier(), L"Media cache",
               L"Delete all previews?", &parent, L"Delete", L"Keep")
        ? L"Deleted"
        : L"Kept";
}

UTF16String RunJob(ui::UI_Node& parent)
{
    constexpr unsigned long kFrames = 400;

    boost::intrusive_ptr<dialogs::UI_ProgressDialog> const dialog(
        new dialogs::UI_ProgressDialog(parent.UI_GetDrawSupplier(), L"Export",
            L"Writing \"Scene 12\"", &parent, /*frameless=*/false, /*cancellable=*/true));
    dialog->BeginModal();
    unsigned long frame = 0;
    for (; frame < kFrames && !dialog->IsClosed(); ++frame) {
        Sleep(10); // the work
        dialog->SetProgress(frame + 1, kFrames, UTF16String());
        dialog->ModalDuring();
    }
    dialog->EndModal();
    return frame < kFrames ? L"Stopped at frame " + std::to_wstring(frame) : L"Exported";
}

// Preferences

struct Option {
    wchar_t const* text;
    bool isOn;
};

// A page of check boxes, which change the options once people say OK.
class OptionPage : public dialogs::UI_PageBase {
public:
    OptionPage(unsigned long id, wchar_t const* name, std::vector<Option>& options)
        : UI_PageBase(id, name)
        , mOptions(options)
    {
        mRoot->UI_SetLocalRectF({0, 0, 300, 200});
        for (Option const& option : options) {
            float const y = 12 + 26 * static_cast<float>(mBoxes.size());
            mBoxes.push_back(&Place<UI_Checkbox>(*mRoot, {12, y, 270, 18}));
            mBoxes.back()->SetText(option.text);
            mBoxes.back()->SetChecked(option.isOn);
        }
    }

    boost::intrusive_ptr<ui::UI_Node> GetRoot() override { return mRoot; }
    void OnDialogCancel() override { }
    void OnDialogOK() override
    {
        for (std::size_t i = 0; i < mBoxes.size(); ++i)
            mOptions[i].isOn = mBoxes[i]->IsChecked();
    }

private:
    boost::intrusive_ptr<ui::UI_SubView> mRoot{new ui::UI_SubView};
    std::vector<UI_Checkbox*> mBoxes;
    std::vector<Option>& mOptions;
};

UTF16String EditPreferences(ui::UI_Node& parent)
{
    static struct {
        wchar_t const* name;
        std::vector<Option> options;
    } pages[] = {
        {L"General", {{L"Save every ten minutes", true}, {L"Open the last project", false}}},
        {L"Media", {{L"Make proxies of large clips", true}, {L"Keep previews", true}}},
        {L"Playback", {{L"Loop", false}, {L"Drop frames when it is too slow", true}}},
    };

    boost::intrusive_ptr<dialogs::UI_PagedDialog> const dialog(
        new dialogs::UI_PagedDialog(parent.UI_GetDrawSupplier(), L"Preferences", &parent));
    unsigned long id = 0;
    for (auto& page : pages)
        dialog->AddPage(new OptionPage(++id, page.name, page.options));
    dialog->UpdateDialogSizes();
    dialog->SetActivePage(1);
    dialog->RunModalAndProcessResponse(/*focusPageList=*/true);

    auto const count = [](auto const& page) {
        return std::count_if(page.options.begin(), page.options.end(),
            [](Option const& option) { return option.isOn; });
    };
    return std::to_wstring(count(pages[0]) + count(pages[1]) + count(pages[2]))
        + L" options are on";
}

// Tab stops

class TabStops : public TabStopClientInterface {
public:
    TabStopInfo GetTabStop(int index) const override { return mStops.at(std::size_t(index)); }
    int GetTabStopCount() const override { return static_cast<int>(mStops.size()); }
    void RemoveTabStop(int index) override { mStops.erase(mStops.begin() + index); }
    void SetTabStop(int index, TabStopInfo stop) override
    {
        mStops.resize(std::max(mStops.size(), std::size_t(index) + 1));
        mStops[std::size_t(index)] = stop;
    }

private:
    std::vector<TabStopInfo> mStops{
        {TabStopInfo::kJustifyLeft, 60}, {TabStopInfo::kJustifyCenter, 180}};
};

UTF16String EditTabStops(ui::UI_Node& parent)
{
    boost::intrusive_ptr<TabStops> const stops(new TabStops);
    boost::intrusive_ptr<dialogs::UI_TabStopDialog> const dialog(new dialogs::UI_TabStopDialog(
        stops, parent.UI_GetDrawSupplier(), L"Tab stops", {0, 0}, 0, &parent));
    dialog->RunModal();
    return dialog->GetResponse() == ui::UI_DialogViewContainer::kResponseOK
        ? std::to_wstring(stops->GetTabStopCount()) + L" tab stops"
        : L"Tab stops as before";
}

// A palette stays open beside the window, and whoever opened it keeps it.
using Palette = boost::intrusive_ptr<UI_TearOffDialog>;

void OpenPalette(boost::shared_ptr<Palette> const& palette, ui::UI_Node& parent, Text const& line)
{
    UI_TearOffDialog::TearOffTools tools;
    for (auto const& [name, icon] : {std::pair(L"Play", "SP_Play_Xs_N"),
             {L"Pause", "SP_Pause_Xs_N"}, {L"Link", "SP_Pickwhip_Xs_N"}}) {
        tools.emplace_back(new UI_ImageRadioButton);
        tools.back()->SetImageSupplyFunction(host::GetPicture(icon));
        tools.back()->SetDrawsLikeAButton(true);
        tools.back()->UI_SetToolTip(name);
        tools.back()->SetWantsKeyboardFocus(true);
    }
    auto const closed = Callback([kept = boost::weak_ptr<Palette>(palette), line] {
        line->SetValue(L"Palette closed");
        if (auto const open = kept.lock())
            open->reset();
    });
    auto const chosen = Callback([line] { line->SetValue(L"Another tool"); });
    *palette = new UI_TearOffDialog(closed, chosen, {0, 0}, parent.UI_GetDrawSupplier(), L"", tools,
        &parent, /*center=*/true, /*resizable=*/false, /*frameless=*/false);
    (*palette)->UI_Show(true);
}

// Pictures that the host carries itself

utility::ResourceManager const& GetPictures()
{
    static utility::OS_ResourceManager const pictures(GetModuleHandleW(nullptr));
    return pictures;
}

UTF16String ShowAboutBox(ui::UI_Node& parent)
{
    boost::intrusive_ptr<sharedui::ZYLAboutDlog> const about(
        new sharedui::ZYLAboutDlog(&GetPictures(), L"Splash", {290, 196}, L"",
            parent.UI_GetDrawSupplier(), &parent, ui::NodeClassFactory(), false));
    boost::intrusive_ptr<UI_TextButton> const close(new UI_TextButton);
    close->UI_SetLocalRectF({0, 0, 90, 24});
    close->SetText(L"Close");
    close->SetWantsKeyboardFocus(true);
    about->SetOkButton(close);
    about->SetCustomChildNode(close);
    about->RunModal();
    return L"Read";
}

UTF16String ChooseDocument(ui::UI_Node& parent)
{
    using Item = dialogs::UI_DocumentChooserItem;

    std::vector<boost::intrusive_ptr<Item>> documents;
    for (auto const* const name : {L"Scene 12", L"Scene 13", L"Titles", L"Credits"})
        documents.emplace_back(new Item(name, /*documentID=*/0, nullptr, nullptr, {0, 0}));
    bool const isDark = ui::GetIconType() == ui::kIconsForDarkTheme;
    boost::intrusive_ptr<dialogs::UI_DocumentChooserDialog> const chooser(
        new dialogs::UI_DocumentChooserDialog(&GetPictures(), isDark ? L"PanelDark" : L"Panel",
            {0, 0}, {16, 16, 288, 168}, documents, parent.UI_GetDrawSupplier(), &parent,
            ui::NodeClassFactory()));
    chooser->RunModal();
    return chooser->GetResponse() == ui::UI_DialogViewContainer::kResponseOK
        ? chooser->GetSelectedItem()->GetName()
        : L"The same document";
}

// Welcome screens. Their pictures are light, and so are the colours over them.
template <sharedui::WelcomeDlgVersion version> UTF16String Welcome(ui::UI_Node& parent)
{
    constexpr float kLight = 0.9f;
    enum { kNew = 1, kOpen, kRecent, kExit };

    bool const hasRows = version == sharedui::kWelcomeRows;
    sharedui::ZYLWelcomeDlog welcome(&GetPictures(),
        ui::FindParentNodeOfType<ui::OS_Window>(&parent, true), L"Welcome", L"WelcomeTop",
        L"WelcomeBottom", L"Exit", hasRows ? L"Begin" : L"Recent projects", version, L"Projects",
        L"", kLight);
    welcome.AddActionBtn(L"New project", hasRows ? L"NewSmall" : L"New", kNew,
        L"Begins with an empty project", sharedui::kWelcomeLeft);
    welcome.AddActionBtn(L"Open project", hasRows ? L"OpenSmall" : L"Open", kOpen, L"",
        hasRows ? sharedui::kWelcomeRightTop : sharedui::kWelcomeLeft);
    if (!hasRows)
        welcome.SetMRUList({{L"/projects/harbour.zyl", L"Harbour"},
                               {L"/projects/summer.zyl", L"Summer film, second unit"}},
            kRecent, drawbot::kTruncatePathEllipsis);
    welcome.AddCheckbox(L"Show at the start", true, nullptr, L"");
    welcome.SetExitActionId(kExit);

    UTF16String path;
    switch (welcome.ExecDlog()) {
    case kNew:
        return L"A new project";
    case kOpen:
        return L"To be opened";
    case kRecent:
        welcome.GetSelectedMRUItem(path);
        return path;
    default:
        return L"The end";
    }
}

} // namespace

void FillDialogPage(ui::UI_SubView& page)
{
    Text const line(&Place<UI_StaticText>(page, {24, 492, 552, 16}));
    line->SetValue(L"What you answer shows here.");
    Rows rows(page);
    auto const addDialog = [&](wchar_t const* text, UTF16String (*ask)(ui::UI_Node&)) {
        AddButton(rows, text, [line, ask](ui::UI_Node& parent) { line->SetValue(ask(parent)); });
    };

    rows.StartGroup(L"Messages");
    rows.StartRow(L"Icons");
    addDialog(L"Note", ShowIcon<UI_MessageBox::kNoteIcon>);
    addDialog(L"Caution", ShowIcon<UI_MessageBox::kCautionIcon>);
    addDialog(L"Stop", ShowIcon<UI_MessageBox::kStopIcon>);
    addDialog(L"Brand", ShowIcon<UI_MessageBox::kBrandIcon>);
    rows.StartRow(L"Questions");
    addDialog(L"Close", AskToSave);
    addDialog(L"Delete", Confirm);
    addDialog(L"Name", AskForName);
    rows.StartRow(L"More to read");
    addDialog(L"Check box", ShowWithCheckbox);
    addDialog(L"Long text", ShowLongText);

    rows.StartGroup(L"Dialogs");
    rows.StartRow(L"A job");
    addDialog(L"Export", RunJob);
    rows.StartRow(L"Settings");
    addDialog(L"Preferences", EditPreferences);
    addDialog(L"Tab stops", EditTabStops);
    rows.StartRow(L"With a picture");
    addDialog(L"About box", ShowAboutBox);
    addDialog(L"Documents", ChooseDocument);
    rows.StartRow(L"Welcome");
    addDialog(L"Tiles", Welcome<sharedui::kWelcomeTiles>);
    addDialog(L"Rows", Welcome<sharedui::kWelcomeRows>);
    rows.StartRow(L"Beside the window");
    AddButton(
        rows, L"Palette", [line, palette = boost::make_shared<Palette>()](ui::UI_Node& parent) {
            OpenPalette(palette, parent, line);
        });
}

} // namespace gallery
