#include "examples/shared/Host.h"
#include "support/DropArea.h"
#include "support/RefreshTest.h"
#include "zylui/containers/UI_TabItem.h"
#include "zylui/containers/UI_TabWell.h"
#include "zylui/dialogs/UI_TearOffDialog.h"
#include "zylui/numbers/UI_AnglePicker.h"
#include "zylui/numbers/UI_HotTextNumber.h"
#include "zylui/popups/UI_IconFlyoutMenu.h"
#include "zylui/specials/UI_PathBar.h"
#include "zylui/toolbars/UI_ToolBar.h"
#include "zylui/toolbars/UI_ToolBoxT.h"

#include <random>

namespace zylui::controls {

// Somebody presses, drags, types and turns the wheel without any aim, while the owner shows all
// again whenever he likes. People get what they would get from an owner who rests.
//
// To go on for longer: --gtest_shuffle --gtest_random_seed=1 --gtest_repeat=100
class RestlessOwnerTest;

struct RestlessControl {
    char const* name;
    Refreshed (*make)(RestlessOwnerTest& test);
    bool hasRows = false; // to click with Control and Shift, and to drag
    bool hasTools = false; // with a menu, which can be torn off as a palette

    friend std::ostream& operator<<(std::ostream& stream, RestlessControl const& control)
    {
        return stream << control.name;
    }
};

class RestlessOwnerTest : public RefreshTest, public testing::WithParamInterface<RestlessControl> {
public:
    using Self = RestlessOwnerTest;

    static std::vector<RestlessControl> const kControls;

protected:
    struct Habits {
        bool disturbs; // disables, hides and takes out, too
    };

    void Check(Habits const& habits)
    {
        constexpr int kRounds = 30;
        int const seed =
            GTEST_FLAG_GET(shuffle) ? testing::UnitTest::GetInstance()->random_seed() : 0;
        unsigned const first = unsigned(seed) * kRounds;
        for (unsigned round = first; round < first + kRounds; ++round) {
            Life const rested = Live(round, habits, /*isRestless=*/false);
            Life const restless = Live(round, habits, /*isRestless=*/true);
            if (rested.back().seen == restless.back().seen)
                continue;
            std::string story;
            for (std::size_t i = 0; i < rested.size(); ++i) {
                story += "\n" + restless[i].deed + ":  " + restless[i].seen;
                if (rested[i].seen != restless[i].seen)
                    story += "  instead of  " + rested[i].seen;
            }
            ADD_FAILURE() << "Round " << round << story;
        }
    }

private:
    struct Step {
        std::string deed, seen;
    };
    using Life = std::vector<Step>;

    Refreshed MakeTabs()
    {
        struct Known {
            std::vector<UTF16String> names{L"Effects", L"Info", L"Color", L"Markers", L"History"};
            int front = 0;
            UI_TabWell* well = nullptr;
        };
        auto const known = boost::make_shared<Known>();
        auto const hear = [=](TabItemAction action, int index, RectT<Long32> const*) {
            if (action == kTabItemAction_Close) {
                known->names.erase(known->names.begin() + index);
                known->front = std::max(known->front - (index <= known->front), 0);
                known->well->RemoveTab(index);
            } else if (action == kTabItemAction_Select || action == kTabItemAction_WheelSelect) {
                known->front = index;
            } else {
                return;
            }
            known->well->SetFrontmost(known->front);
            onHeard();
        };
        auto const well =
            Show(new UI_TabWell(Callback(hear), /*showFlyout=*/true), {0, 0, 200, 27});
        known->well = well.get();
        auto const fill = [=] {
            while (known->well->GetTabsContainer()->ChildSize() > 0)
                known->well->RemoveTab(0);
            for (std::size_t i = 0; i < known->names.size(); ++i) {
                auto const tab = known->well->AddTab(i, known->names[i].c_str(), /*canClose=*/true,
                    /*showGripper=*/false, /*tabless=*/false);
                tab->SetWantsKeyboardFocus(true);
                known->well->SetFrontmost(i); // until then it shows its close box
            }
            known->well->SetFrontmost(known->front);
        };
        fill();
        return {well, fill, [=] {
                    std::string told = std::to_string(known->well->GetFrontmost()) + " of";
                    for (auto const& name : known->names)
                        told += " " + zylcore::utility::UTF16to8(name);
                    auto const& tabs = *known->well->GetTabsContainer();
                    return told + " at " + std::to_string(0 - tabs.UI_GetLocalRectF(true).Left());
                }};
    }

    Refreshed MakeToolBar()
    {
        auto const bar = Show(new UI_ToolBar(L"Main"), {0, 0, 300, 56});
        auto const used = boost::make_shared<std::string>();
        bar->SetButtonClickNotifier(Callback([=](ULong32 id) {
            *used += static_cast<char>(id);
            onHeard();
        }));
        ToolBarItemsInfo tools;
        std::string const names = "ABCDEFGHI"; // the last ones are in the menu of the chevron
        for (char const tool : names)
            tools.push_back(ToolBarItemInfo::CreatePictureButton(ULong32(tool), 0, tool - 'A', 0,
                ULong32(tool - 'A'), /*isActive=*/true, L"", L"", UTF16String(1, wchar_t(tool)),
                /*springLoaded=*/tool % 2 == 0, /*enabled=*/true, {0, 0, 30, 25}));
        bar->AddToolBarItems(tools, /*replace=*/true);
        auto const getArrangement = [&bar = *bar] {
            UTF8String text;
            bar.SerializeOutToString(text);
            return text;
        };
        auto const getDown = [=, &bar = *bar] {
            std::string down;
            for (char const tool : names)
                down += bar.GetToolBarItem(ULong32(tool))->IsDown() ? std::string(1, tool) : "";
            return down;
        };
        auto const refresh = [=, &bar = *bar] {
            std::string const down = getDown();
            bar.SerializeInFromString(getArrangement(), /*replace=*/true);
            for (char const tool : names) {
                bar.SetSpringLoaded(ULong32(tool), tool % 2 == 0);
                bar.SetDownState(ULong32(tool), down.find(tool) != std::string::npos);
            }
        };
        return {bar, refresh, [=] {
                    return *used + " down " + getDown() + " "
                        + std::to_string(std::hash<UTF8String>()(getArrangement()));
                }};
    }

    Refreshed MakePathBar()
    {
        auto const bar = Show(new UI_PathBar, {0, 0, 200, 22});
        auto const current = boost::make_shared<unsigned long long>(5);
        auto const told = boost::make_shared<std::string>();
        bar->SetActionFunc(Callback([=](UI_PathBarAction const& action) {
            *current = action.GetPathAtomIndex();
            *told += std::to_string(*current) + " ";
            onHeard();
            return true;
        }));
        auto const refresh = [=, &bar = *bar] {
            UI_ScUpdatePathBar const update(&bar);
            for (int i = 0; i < 8; ++i) {
                auto const index = static_cast<unsigned long long>(std::max(2 * i - 1, 0));
                bar.AddPathAtom(manager.GetOSDrawSupplier(), L"Folder " + std::to_wstring(i),
                    nullptr, nullptr, /*hasArrow=*/false, index == *current);
            }
        };
        refresh();
        return {bar, refresh, [=, &bar = *bar] {
                    auto const& view = *bar.ChildGetAs<UI_ScrollView>(0, /*plain=*/false);
                    return *told + "at " + std::to_string(view.GetViewedContentRectF().Left())
                        + (bar.IsPoppedUp() ? " open" : "");
                }};
    }

    // Tools in groups, some of them behind each other, that people may drag
    Refreshed MakeToolBox()
    {
        using Box = UI_ToolBoxT<short>;
        using Item = UI_ToolBoxItemT<short>;

        auto const box = Show(new Box, {0, 0, 0, 0});
        box->SetToolBoxItemWidth(50);
        box->SetColumns(2);
        box->SetAllowToolDrag(true);
        box->SetAllowToolDrop(true);
        auto const doubleClicked = boost::make_shared<std::string>();
        box->SetDoubleClickNotifier(Callback([=](short tool) {
            *doubleClicked += static_cast<char>(tool);
            onHeard();
        }));
        for (std::string const group : {"ABC D", "E F GH"}) {
            std::vector<std::vector<Box::Info>> items(1);
            for (char const tool : group) {
                if (tool == ' ') {
                    items.emplace_back();
                    continue;
                }
                Box::Info info;
                info.mToolTip = info.mDescription = UTF16String(1, static_cast<wchar_t>(tool));
                info.mImageNormal = info.mImageDarkNormal = L"SP_Play_Xs_N";
                info.mToolID = tool;
                items.back().push_back(info);
            }
            box->AddToolGroup(items);
        }
        box->NotifyWhenChanged(Callback([this] { onHeard(); }));

        auto const getItems = [&box = *box] {
            std::vector<boost::intrusive_ptr<Item>> items;
            for (std::size_t i = 0; i < box.ChildSize(); ++i) {
                if (auto* const item = box.ChildGetAs<Item>(i, /*plain=*/true))
                    items.emplace_back(item);
            }
            return items;
        };
        auto const refresh = [=, &box = *box] {
            std::vector<std::vector<std::vector<Box::Info>>> groups;
            std::vector<short> shown;
            bool const isAnyUsed = box.IsValueKnown();
            short const used = box.GetSelectedTool();
            auto const items = getItems();
            for (auto const& item : items) {
                groups.resize(item->GetToolGroupId() + 1);
                groups.back().push_back(item->GetToolInfoSet());
                shown.push_back(item->GetValue());
            }
            for (auto const& item : items)
                box.DeleteToolItem(item->GetSelectedToolInfo());
            for (auto const& group : groups)
                box.AddToolGroup(group);
            for (short const tool : shown)
                box.EnumerateTools().at(tool)->SetValue(tool);
            if (isAnyUsed)
                box.SetSelectedTool(used);
        };
        return {box, refresh, [=, &box = *box] {
                    std::string told = *doubleClicked + ":";
                    for (auto const& item : getItems()) {
                        told += " " + std::to_string(item->GetToolGroupId());
                        told += static_cast<char>(item->GetValue());
                        told += item->IsValueKnown() ? "*" : "";
                    }
                    return told + ", open: " + std::to_string(FindOpenTools().size());
                }};
    }

    static int Pick(std::mt19937& random, std::size_t count)
    {
        return static_cast<int>(random() % count);
    }

    // What people do with rows
    std::string ActOnRow(std::mt19937& hands, ui::UI_Node const& control)
    {
        auto const size = control.UI_GetLocalRectF(false).GetSize();
        int const x = Pick(hands, std::size_t(size.x));
        int const y = Pick(hands, std::size_t(size.y));
        int const way = Pick(hands, 6);
        if (way == 4) {
            desk.Press('A', {VK_CONTROL});
            return "select all";
        }
        if (way == 5) {
            bool const withShift = x % 2;
            withShift ? desk.Press(VK_PRIOR, {VK_SHIFT}) : desk.Press(VK_PRIOR);
            return withShift ? "Shift+Page Up" : "Page Up";
        }
        std::string const place = " at " + std::to_string(x) + ", " + std::to_string(y);
        MoveTo(*content, {static_cast<float>(x), static_cast<float>(y)});
        if (way == 0)
            desk.Press(VK_LBUTTON);
        if (way == 3) {
            if (!std::exchange(mIsHeld, true))
                desk.Hold(VK_LBUTTON);
            int const toX = Pick(hands, 2) ? x : Pick(hands, std::size_t(size.x)); // or columns
            int const toY = Pick(hands, std::size_t(size.y));
            MoveTo(*content, {static_cast<float>(toX), static_cast<float>(toY)});
            return "drag" + place + " to " + std::to_string(toX) + ", " + std::to_string(toY);
        }
        if (way == 0) {
            desk.Press(VK_LBUTTON);
        } else {
            desk.Press(VK_LBUTTON, {way == 1 ? VK_CONTROL : VK_SHIFT});
        }
        constexpr char const* kNames[] = {"double click", "Control+click", "Shift+click"};
        return kNames[way] + place;
    }

    // The menus and palettes that are open, the last one last
    static std::vector<ui::OS_Window*> FindOpenTools()
    {
        std::vector<ui::OS_Window*> open;
        ui::OS_Window::UI_EnumerateAllWindows([&](ui::OS_Window* each) {
            bool const hasTools = dynamic_cast<UI_IconFlyoutMenu const*>(each)
                || dynamic_cast<UI_TearOffDialog const*>(each);
            if (hasTools && each->UI_IsShown())
                open.push_back(each);
            return true;
        });
        return open;
    }

    // What people do with tools that lie behind others
    std::string ActOnTools(std::mt19937& hands, ui::UI_Node const& control)
    {
        auto const open = FindOpenTools();
        ui::UI_Node const& place = open.empty() ? control : *open.back();
        auto const size = place.UI_GetLocalRectF(false).GetSize();
        int const x = Pick(hands, std::size_t(size.x));
        int const y = Pick(hands, std::size_t(size.y));
        bool const clicks = Pick(hands, 2);
        MoveTo(place, {static_cast<float>(x), static_cast<float>(y)});
        if (open.empty())
            desk.Press(VK_RBUTTON);
        else if (clicks)
            desk.Press(VK_LBUTTON);
        return (open.empty()    ? "right click at "
                       : clicks ? "click on an open tool at "
                                : "point at an open tool at ")
            + std::to_string(x) + ", " + std::to_string(y);
    }

    std::string Act(std::mt19937& hands, ui::UI_Node const& control)
    {
        constexpr struct {
            char const* name;
            int key;
        } kKeys[] = {{"Tab", VK_TAB}, {"Down", VK_DOWN}, {"Up", VK_UP}, {"Left", VK_LEFT},
            {"Right", VK_RIGHT}, {"Home", VK_HOME}, {"End", VK_END}, {"Page Down", VK_NEXT},
            {"Enter", VK_RETURN}, {"Escape", VK_ESCAPE}, {"Space", VK_SPACE}, {"Back", VK_BACK},
            {"Delete", VK_DELETE}};

        if (GetParam().hasRows && Pick(hands, 4) == 0)
            return ActOnRow(hands, control);
        if (GetParam().hasTools && Pick(hands, 3) == 0)
            return ActOnTools(hands, control);
        int const deed = Pick(hands, 12);
        auto const size = control.UI_GetLocalRectF(false).GetSize();
        int const x = Pick(hands, std::size_t(size.x) + 5);
        int const y = Pick(hands, std::size_t(size.y) + 5) + (Pick(hands, 12) ? 0 : 200);
        int const choice = Pick(hands, 1000);
        std::string const place = std::to_string(x) + ", " + std::to_string(y);
        PointT<float> const point(static_cast<float>(x), static_cast<float>(y));
        if (deed < 2) {
            MoveTo(*content, point);
            return "move to " + place;
        }
        if (deed < 4) {
            MoveTo(*content, point);
            desk.Press(VK_LBUTTON);
            return "click at " + place;
        }
        if (deed < 6) {
            mIsHeld = !mIsHeld;
            mIsHeld ? desk.Hold(VK_LBUTTON) : desk.Release(VK_LBUTTON);
            return mIsHeld ? "hold" : "let go";
        }
        if (deed == 6) {
            desk.Wheel(choice % 2 ? 1 : -1);
            return "wheel";
        }
        if (deed == 7) {
            int const time = choice % 2 ? 20 : choice;
            desk.Advance(time);
            return "wait " + std::to_string(time);
        }
        if (deed == 8 || deed == 9) {
            wchar_t const letter = L"4250+ABM"[choice % 8];
            desk.Type({letter});
            return std::string("type ") + static_cast<char>(letter);
        }
        auto const& [name, key] = kKeys[std::size_t(choice) % std::size(kKeys)];
        bool const withShift = choice % 7 == 0;
        withShift ? desk.Press(key, {VK_SHIFT}) : desk.Press(key);
        return std::string(withShift ? "Shift+" : "") + name;
    }

    std::string Disturb(std::mt19937& moods, Refreshed const& shown, Habits const& habits)
    {
        if (Pick(moods, 2))
            return {};
        int const way = habits.disturbs ? Pick(moods, 4) : 0;
        bool const fills = way == 0 || Pick(moods, 2);
        auto& view = static_cast<ui::UI_SubView&>(*shown.control);
        if (way == 1)
            view.UI_SetDisabled(true);
        if (way == 2)
            view.UI_Show(false);
        if (way == 3)
            content->ChildRemove(shown.control);
        if (fills)
            shown.refresh();
        if (way == 1)
            view.UI_SetDisabled(false);
        if (way == 2)
            view.UI_Show(true);
        if (way == 3)
            content->ChildInsert(0, shown.control);
        constexpr char const* kNames[] = {"", "disabled", "hidden", "taken out"};
        return std::string(" [") + kNames[way] + (fills ? " filled]" : "]");
    }

    Life Live(unsigned round, Habits const& habits, bool isRestless)
    {
        constexpr int kSteps = 12;

        desk.MoveTo({1900, 1000});
        desk.Advance(1000);
        std::mt19937 hands(round), moods(round);
        DropArea const dropArea{window};
        Refreshed const shown = GetParam().make(*this);
        auto const next = Show(new UI_TextEdit, {0, 200, 120, 20});
        bool isAnswering = false;
        onHeard = [&] {
            if (isRestless && round % 2 && !std::exchange(isAnswering, true)) {
                shown.refresh();
                isAnswering = false;
            }
        };

        Life life;
        for (int i = 0; i < kSteps; ++i) {
            desk.Later([&] {
                std::size_t const step = life.size();
                life.emplace_back();
                std::string const deed = Act(hands, *shown.control); // others follow in a drag
                life[step].deed.insert(0, deed);
            });
            desk.Later([&] {
                life.back().seen = shown.tell();
                if (isRestless)
                    life.back().deed += Disturb(moods, shown, habits);
            });
        }
        desk.Later([&] {
            if (std::exchange(mIsHeld, false))
                desk.Release(VK_LBUTTON);
        });
        desk.Later([this] { desk.Press(VK_TAB); }); // ends what they type
        desk.Later([] { PostQuitMessage(0); });
        host::RunMessageLoop();
        life.push_back({"in the end", shown.tell()});

        onHeard = [] {};
        content->ChildRemove(shown.control);
        content->ChildRemove(next);
        return life;
    }

    bool mIsHeld = false;
};

TEST_P(RestlessOwnerTest, TakesNothingFromPeople)
{
    Check({/*disturbs=*/false});
}

TEST_P(RestlessOwnerTest, TakesNothingFromPeopleThoughHeDisturbsThem)
{
    Check({/*disturbs=*/true});
}

std::vector<RestlessControl> const RestlessOwnerTest::kControls = {
    {"Text", [](Self& test) { return test.MakeField(new UI_TextEdit, UTF16String(L"35")); }},
    {"NewText", [](Self& test) { return test.MakeField(new UI_TextEdit, UTF16String()); }},
    {"Number", [](Self& test) { return test.MakeField(new UI_UnitNumberEdit, 35.0); }},
    {"PopupOfTexts",
        [](Self& test) {
            return test.MakePopup(new UI_Popup(kPopupType_AllowCustom, /*isNumeric=*/false));
        }},
    {"PopupOfNumbers",
        [](Self& test) {
            return test.MakePopup(new UI_Popup(kPopupType_AllowCustom, /*isNumeric=*/true));
        }},
    {"SearchablePopup",
        [](Self& test) {
            return test.MakePopup(
                new UI_Popup(kPopupType_ExclusiveAndSearchable, /*isNumeric=*/false));
        }},
    {"PopupList", [](Self& test) { return test.MakePopup(new UI_PopupListBox(120, 100)); }},
    {"DrawnMenu",
        [](Self& test) {
            auto* const popup = new UI_Popup;
            popup->SetShouldUseCustomDrawnMenu(true);
            return test.MakePopup(popup);
        }},
    {"SearchBox", [](Self& test) { return test.MakeSearchBox(); }},
    {"Slider", [](Self& test) { return test.MakeNumber(NewSlider()); }},
    {"Dial", [](Self& test) { return test.MakeNumber(new UI_AnglePicker, 80); }},
    {"HotText", [](Self& test) { return test.MakeNumber(new UI_HotTextNumber); }},
    {"RadioGroup", [](Self& test) { return test.MakeRadioGroup(/*hasTexts=*/true); }},
    {"RadioGroupWithoutTexts", [](Self& test) { return test.MakeRadioGroup(/*hasTexts=*/false); }},
    {"Tabs", [](Self& test) { return test.MakeTabs(); }},
    {"PathBar", [](Self& test) { return test.MakePathBar(); }},
    {"ToolBar", [](Self& test) { return test.MakeToolBar(); }},
    {"ToolBox", [](Self& test) { return test.MakeToolBox(); }, false, true},
    {"Tree", [](Self& test) { return test.MakeTree(); }, true},
    {"TreeWithColumnsToSort", [](Self& test) { return test.MakeTree(RefreshedTree::kToSort); },
        true},
    {"TreeWithoutTexts", [](Self& test) { return test.MakeTree(RefreshedTree::kNoTexts); }, true},
    {"Grid", [](Self& test) { return test.MakeGrid(); }, true},
    {"List", [](Self& test) { return test.MakeList(/*showsBoxes=*/false); }, true},
    {"ListWithBoxes", [](Self& test) { return test.MakeList(/*showsBoxes=*/true); }, true},
    {"LongList", [](Self& test) { return test.MakeList(/*showsBoxes=*/false, 300); }, true},
};

INSTANTIATE_TEST_SUITE_P(Controls, RestlessOwnerTest,
    testing::ValuesIn(RestlessOwnerTest::kControls),
    [](auto const& control) { return std::string(control.param.name); });

} // namespace zylui::controls
