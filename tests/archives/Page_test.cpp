/*
 * Keeps the documentation page and the library in step. The second half of the page is generated
 * from the registered adapters by Reference and compared with the file, or written to it if RENEW
 * is set. The other tests run what the first half shows: they take its XML examples out of the
 * page, or repeat its code, and work the resulting controls with mouse and keys. The path of the
 * page is relative, so the tests depend on the directory they are started in.
 */
#include "support/ArchiveTest.h"
#include "zylui/archives/ButtonAdapters.h"
#include "zylui/controls/UI_Checkbox.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/dialogs/UI_ArchivedDialog.h"
#include "zylui/entry/UI_TextEdit.h"
#include "zylui/lists/UI_ListBox.h"
#include "zylui/popups/UI_Popup.h"

#include <cstdlib>
#include <fstream>
#include <iterator>
#include <set>
#include <sstream>

namespace zylui::ui {
namespace {

constexpr char kPage[] = "../docs/archives.md";

std::string ReadPage()
{
    // Read as binary, and written so below, since changed line ends would make the comparison
    // fail.
    std::ifstream page(kPage, std::ios::binary);
    return {std::istreambuf_iterator<char>(page), {}};
}

// The archives on the page, from the first on
std::string GetExample(int index)
{
    constexpr char kStart[] = "```xml\n";
    auto const page = ReadPage();
    std::size_t start = 0;
    // Runs index + 1 times and each time moves start just behind the opening mark. std::size
    // counts the closing zero, hence the - 1: 8 - 1 = 7 characters. The page must have that many
    // examples.
    for (; index >= 0; --index)
        start = page.find(kStart, start) + std::size(kStart) - 1;
    return page.substr(start, page.find("```", start) - start);
}

// The kind of a value as the page calls it
std::string GetKind(PropList::Value const& value)
{
    // The position is the number stored under kArchivedTypeKey, so the order must not change. It
    // has to be from 0 to 4.
    constexpr char const* kLists[] = {"list", "frame", "choice", "colour", "edges"};
    // The position is that of the type in the variant: 0 is bool, 6 is float. An empty name marks
    // a type that the page has no word for.
    constexpr char const* kKinds[] = {"bool", "int", "unsigned", "", "", "", "float", "double",
        "string", "text", "texts", "", "", ""};
    // Stops the build when the variant gains or loses a type. It does not notice a mere change of
    // order.
    static_assert(std::size(kKinds) == std::variant_size_v<PropList::Value>);

    auto const* const lists = std::get_if<std::vector<PropList>>(&value);
    if (!lists)
        return kKinds[value.index()];
    // Stays 0, a plain list, if the key is missing.
    Long32 type = 0;
    std::vector<UTF16String> items;
    lists->front().GetValue(kArchivedTypeKey, type);
    lists->front().GetValue("items", items);
    std::string kind = kLists[type];
    // Type 2 with the items Left and Right gives "choice: 0 Left, 1 Right".
    for (std::size_t i = 0; i < items.size(); ++i)
        kind += (i ? ", " : ": ") + std::to_string(i) + " " + zylcore::utility::UTF16to8(items[i]);
    return kind;
}

std::string ToText(PropList::Value const& value)
{
    std::ostringstream text;
    text << std::boolalpha;
    std::visit(
        [&](auto const& held) {
            using T = std::decay_t<decltype(held)>;
            // With boolalpha, a bool comes out as true or false here and not as 1 or 0.
            if constexpr (std::is_arithmetic_v<T> || std::is_same_v<T, UTF8String>) {
                text << held;
            } else if constexpr (std::is_same_v<T, UTF16String>) {
                text << zylcore::utility::UTF16to8(held);
            } else if constexpr (std::is_same_v<T, std::vector<PropList>>) {
                // Type and items are left out, as GetKind already tells them. A choice or a set of
                // constraints gives just its value, other parts give their key too: "height 20,
                // width 100". tellp is 0 until something is written, so no comma leads.
                for (auto const& [key, part] : held.front().GetValues()) {
                    if (key == "selected" || key == "constraints")
                        text << ToText(part);
                    else if (key != kArchivedTypeKey && key != "items")
                        text << (text.tellp() > 0 ? ", " : "") << key << " " << ToText(part);
                }
            }
        },
        value);
    return text.str();
}

// The first half of the page is written by hand, the second half by this. After a change of the
// tables, tests/archives/renew writes it anew.
class Reference {
public:
    Reference()
    {
        for (auto at = Adapters::AdapterBegin(); at != Adapters::AdapterEnd(); ++at) {
            if (at->first.rfind(L"studio::", 0) != 0) // which other tests have made
                Add(*at->second);
        }
    }

    std::string GetText() const { return mText.str(); }

private:
    using Adapters = UI_NodeAdapterBase;

    static std::string GetName(UI_NodeAdapterBase const& adapter)
    {
        return zylcore::utility::UTF16to8(adapter.GetName());
    }

    // Bases come before what is made of them.
    void Add(UI_NodeAdapterBase const& adapter)
    {
        auto const* const base = adapter.GetBaseAdapter();
        // Marked as done on the way in. The registry also leads to adapters that were already
        // written as the base of another, and those end here.
        if (!mDone.insert(&adapter).second)
            return;
        // Goes up to the topmost base first, so each class can refer to a section that stands
        // above its own.
        if (base)
            Add(*base);
        mText << "\n### " << GetName(adapter) << "\n\n"
              << (base ? "Has all of `" + GetName(*base) + "`." : "What all have.")
              << (adapter.CanHaveChildren() ? " Takes children." : "")
              << (adapter.CreateObject()->GetNode() ? "" : " Only a base of others.") << "\n";
        AddProperties(adapter);
    }

    void AddProperties(UI_NodeAdapterBase const& adapter)
    {
        std::vector<UTF16String> names;
        adapter.GetPropertyNames(nullptr, names);
        if (names.empty())
            return;
        auto const defaults = GetDefaults(adapter);
        mText << "\n| Key | Kind | Without the key |\n|---|---|---|\n";
        for (auto const& name : names) {
            auto const key = zylcore::utility::UTF16to8(name);
            // at() throws if no node reported this key, so a property name that GetProperties
            // never writes fails the test.
            auto const& [kind, value] = defaults.at(key);
            mText << "| " << key << " | " << kind << " | " << value << " |\n";
        }
    }

    // What nodes with this section get of an empty one. Some classes have values of their own.
    static std::map<UTF8String, std::pair<std::string, std::string>> GetDefaults(
        UI_NodeAdapterBase const& adapter)
    {
        std::map<UTF8String, std::pair<std::string, std::string>> defaults;
        for (auto at = Adapters::AdapterBegin(); at != Adapters::AdapterEnd(); ++at) {
            auto const* base = at->second;
            // Climbs from each registered adapter until it meets the one asked for. base ends as
            // null if that one is not among its bases.
            while (base && base != &adapter)
                base = base->GetBaseAdapter();
            auto const node = base ? at->second->CreateObject()->GetNode() : nullptr;
            if (!node)
                continue;
            PropList section;
            // An empty list stands for an archive without any of the keys, so what is read next is
            // what a missing key leads to.
            adapter.SetProperties(node, PropList());
            // The items of a choice are kept, because GetKind lists them.
            adapter.GetProperties(node, section, /*omitEnumItems=*/false);
            for (auto const& [key, value] : section.GetValues()) {
                // The first class to report a key sets its kind and value; later ones only
                // compare. If one class has false and another true, the column says "as new", and
                // it stays so.
                auto& known =
                    defaults.try_emplace(key, GetKind(value), ToText(value)).first->second;
                if (known.second != ToText(value))
                    known.second = "as new";
            }
        }
        return defaults;
    }

    std::ostringstream mText;
    // Adapters already written, by address.
    std::set<UI_NodeAdapterBase const*> mDone;
};

class PageTest : public ArchiveTest { };

TEST_F(PageTest, ListsWhatTheTablesHave)
{
    constexpr char kHeading[] = "\n## Every class and its properties\n";
    auto const page = ReadPage();
    // Keeps all up to the heading as it is and replaces all after it, so nothing written by hand
    // below the heading survives a renewal.
    auto const written = page.substr(0, page.find(kHeading)) + kHeading + Reference().GetText();
    // Any value will do, as only the presence of the variable counts. The page is then written and
    // nothing is checked.
    if (std::getenv("RENEW"))
        std::ofstream(kPage, std::ios::binary) << written;
    else
        EXPECT_TRUE(page == written) << "tests/archives/renew writes the page anew.";
}

TEST_F(PageTest, BeginsWithADialogThatWorks)
{
    auto* const parent = &window;
    auto const xml = GetExample(0);

    // as on the page
    boost::intrusive_ptr<ui::UI_ArchivedDialog> const dialog(
        new ui::UI_ArchivedDialog(parent->UI_GetDrawSupplier(), xml, L"Shots", parent,
            /*center=*/true, /*resizable=*/false, /*position=*/{0, 0}, /*factory=*/{},
            /*frameless=*/false, /*flags=*/{}));
    dialog->SetOkButton(dialog->GetControl<controls::UI_TextButton>("OK"));
    // Has to be queued before RunModal, which does not return until the dialog is closed.
    desk.Later([&] { Click(*dialog->GetNodeForID("OK")); });
    dialog->RunModal();

    EXPECT_EQ(dialog->GetResponse(), UI_DialogViewContainer::kResponseOK);
}

TEST_F(PageTest, ShowsAPanelThatWorks)
{
    archive.BuildFromXML(GetExample(1), names, NodeClassFactory());
    content->ChildPushBack((*archive.NodeBegin())->GetNode());

    // The click gives the field the focus, and Ctrl+A selects what is in it, so the typing
    // replaces the old name instead of adding to it.
    Click(*names.at("Name"));
    desk.Press('A', {VK_CONTROL});
    desk.Type(L"Reel 3");
    // Tab leads to the check box and the space bar switches it, so the order of the controls on
    // the page matters too.
    desk.Press(VK_TAB);
    desk.Press(VK_SPACE);

    EXPECT_EQ(dynamic_cast<controls::UI_TextEdit&>(*names.at("Name")).GetValue(), L"Reel 3");
    EXPECT_FALSE(dynamic_cast<controls::UI_Checkbox&>(*names.at("Sound")).IsChecked());
}

TEST_F(PageTest, SaysWhatIsLeftToTheProgram)
{
    auto panel = Entry(L"zylui::ui::UI_SubView", "panel");
    auto field = Entry(L"zylui::controls::UI_TextEdit_S", "Name");
    // The text is in section 1 of the field, not in section 0.
    Section(field, 1).SetValue("text", UTF16String(L"Reel 3"));
    AddChild(panel, field);
    AddChild(panel, Entry(L"zylui::controls::UI_ListBox", "Tracks"));
    AddChild(panel, Entry(L"zylui::controls::UI_TextButton", "OK"));
    AddChild(panel, Entry(L"zylui::controls::UI_TextButton", "Cancel"));
    auto rates = Entry(L"zylui::controls::UI_Popup", "Rate");
    Section(rates, 0).SetValue("popupItems", std::vector<UTF16String>{L"24", L"25"});
    AddChild(panel, rates);
    Build(panel);
    // The panel that was built is written again, and the dialog is made from that text.
    boost::intrusive_ptr<UI_ArchivedDialog> const dialog(
        new UI_ArchivedDialog(window.UI_GetDrawSupplier(), WriteBack(), L"Shots", &window, true,
            false, {0, 0}, {}, false, {}));
    // The button needs a place inside the dialog, as the entries give it none.
    dialog->SetContentSize({200, 100});
    auto const ok = dialog->GetControl<controls::UI_TextButton>("OK");
    ok->UI_SetLocalRectF({10, 70, 80, 20});
    dialog->SetOkButton(ok);
    UTF16String name;
    // Return stands for the OK button. As above, it must be queued before RunModal blocks.
    desk.Later([&] { desk.Press(VK_RETURN); });

    // as on the page
    dialog->SetCancelButton(dialog->GetControl<controls::UI_TextButton>("Cancel"));
    dialog->GetControl<controls::UI_Popup>("Rate")->SetValue(1);
    dialog->GetControl<controls::UI_ListBox>("Tracks")->AppendItem(L"Music");
    dialog->RunModal();
    // The field is read after the dialog has closed. With any other response the name stays empty
    // and the check below fails.
    if (dialog->GetResponse() == ui::UI_DialogViewContainer::kResponseOK)
        name = dialog->GetControl<controls::UI_TextEdit>("Name")->GetValue();

    EXPECT_EQ(name, L"Reel 3");
}

TEST_F(PageTest, SaysHowToWriteWhatAProgramHasMade)
{
    // as on the page
    auto const panel = ui::GetUI_SubViewAdapter()->CreateObject();
    auto const sound = ui::GetUI_CheckboxAdapter()->CreateObject();
    panel->GetNode()->UI_SetLocalRectF({0, 0, 184, 70});
    // Shown and hidden is part of what is written, so both nodes are shown before the archive is
    // made.
    panel->GetNode()->UI_Show(true);
    panel->GetNode()->ChildPushBack(sound->GetNode());
    sound->GetNode()->UI_SetLocalRectF({12, 42, 160, 16});
    sound->GetNode()->UI_SetNodeID("Sound");
    sound->GetNode()->UI_Show(true);

    ui::UI_NodeArchive written;
    written.BuildFromRootNode(panel, nullptr);
    UTF8String const xml = written.GetAsXML();

    // Read by another archive than the one that wrote, with only the text passed between them.
    archive.BuildFromXML(xml, names, NodeClassFactory());
    EXPECT_TRUE(names.at("Sound")->UI_IsShown());
}

} // namespace
} // namespace zylui::ui
