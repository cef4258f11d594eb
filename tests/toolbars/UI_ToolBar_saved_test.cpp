/*
 * Saves the layout of a bar as JSON text and reads it into a fresh bar, as the next start of the
 * program would. Restart first gives that bar the tools the program knows and then lays the saved
 * text over them, and the tests look at which side wins. New tools must find a place, and a text
 * that cannot be read must leave the bar as it was.
 */
#include "support/ToolBarTest.h"

namespace zylui::controls {

using ::testing::ElementsAre;

namespace {

class SavedToolBarTest : public ToolBarTest {
protected:
    static UTF8String Save(UI_ToolBar const& toolBar)
    {
        UTF8String text;
        toolBar.SerializeOutToString(text);
        return text;
    }

    // A new start of the program, which knows these tools
    boost::intrusive_ptr<UI_ToolBar> Restart(UTF8String const& saved, ToolBarItemsInfo const& tools)
    {
        boost::intrusive_ptr<UI_ToolBar> const next(new UI_ToolBar(L"Main"));
        next->UI_SetLocalRectF({0, 0, 700, 29});
        next->AddDefaultToolBarItems(tools);
        next->AddToolBarItems(tools, /*replace=*/true);
        // Comes after the tools, since the saved layout is matched with what the bar knows by
        // then.
        next->SerializeInFromString(saved, /*replace=*/true);
        return next;
    }

    // With what one value becomes
    static UTF8String Damage(UTF8String text, UTF8String const& value, UTF8String const& other)
    {
        // Just the first match is changed. If the value is missing, replace throws
        // std::out_of_range after the failed check, so a case cannot pass with an undamaged text.
        std::size_t const place = text.find(value);
        EXPECT_NE(place, UTF8String::npos) << value;
        return text.replace(place, value.size(), other);
    }
};

} // namespace

TEST_F(SavedToolBarTest, AnArrangementSurvivesRestartsAndNewVersions)
{
    ToolBarItemsInfo known = MakeAll("ABC_D");
    known.push_back(ToolBarItemInfo::CreatePaletteSpacer(0, 4));
    // Starts from an empty layout that a program without tools has saved. The first restart with
    // tools brings in A to D but not the space, and ten more must add nothing.
    UTF8String saved = Save(*Restart(Save(*Restart("{\"mToolBarItemsInfo\":[]}", {})), known));
    for (int i = 0; i < 10; ++i) {
        auto const next = Restart(saved, known);
        EXPECT_EQ(GetShown(*next), "ABCD") << i; // a layout without spaces gets none
        saved = Save(*next);
    }

    Fill("D_B_CA");
    saved = Save(*bar);
    for (int i = 0; i < 10; ++i) {
        auto const next = Restart(saved, known);
        EXPECT_EQ(GetShown(*next), "D_B_CA") << i;
        saved = Save(*next);
    }

    // E asks for column 0, which is taken, so it goes to the end though it is first in the list.
    known.insert(known.begin(), Make('E', 0, 0));
    auto const next = Restart(saved, known);
    EXPECT_EQ(GetShown(*next), "D_B_CAE");
    EXPECT_EQ(Save(*Restart(Save(*next), known)).size(), Save(*next).size());
}

// Hosts leave columns free for later tools, and let others always be the last ones.
TEST_F(SavedToolBarTest, ANewToolStandsInItsColumnWhenThatIsFree)
{
    ToolBarItemsInfo known{Make('A', 0, 0), Make('B', 0, 10), Make('Z', 0, 32767)};
    UTF8String const saved = Save(*Restart("{\"mToolBarItemsInfo\":[]}", known));
    known.insert(known.begin(), Make('N', 0, 5));
    EXPECT_EQ(GetShown(*Restart(saved, known)), "ANBZ");
}

TEST_F(SavedToolBarTest, ANewToolGetsAPlaceOfItsOwnInThePalette)
{
    Fill("ABC");
    ToolBarItemsInfo known = MakeAll("ABC");
    known.push_back(ToolBarItemInfo::CreatePictureButton(
        'D', 0, 0, 0, /*paletteColumn=*/1, false, L"", L"", L"D", true, true, {}));
    auto const next = Restart(Save(*bar), known);
    auto const added = next->GetToolBarItem('D');
    EXPECT_EQ(added->GetPaletteRow(), 0u);
    // D asks for column 1 of the palette, which is taken, and gets the free one behind A, B and C.
    EXPECT_EQ(added->GetPaletteColumn(), 3);
}

TEST_F(SavedToolBarTest, EverythingOfAToolComesBackButItsState)
{
    auto const control = ToolBarItemInfo::CreateCustomControl('C', 1, -2, 3, 4, true,
        L"Z\u00fcrich", L"Dark", L"Tip", /*enabled=*/false, {1, 2, 120.5f, 22}, 30, true, 60, true);
    control->AddCycleIcons(L"Second", L"Second dark");
    control->SetCycleIndex(1);
    bar->AddToolBarItems({control}, /*replace=*/true);
    auto const next = Restart(Save(*bar), {});
    auto const tool = next->GetToolBarItem('C');
    ASSERT_TRUE(tool);
    // Restart knows no tools here, so whatever comes back was in the text. The texts agree
    // although one control is disabled and the other is not: that state is not saved.
    EXPECT_EQ(Save(*next), Save(*bar));
    EXPECT_EQ(tool->GetToolIconNormal(), L"Z\u00fcrich");
    EXPECT_EQ(tool->GetControlSize(false), RectT<float>(1, 2, 120.5f, 22));
    EXPECT_TRUE(tool->IsEnabled());
}

// Its next version has other texts and pictures.
TEST_F(SavedToolBarTest, AToolLooksAsTheProgramKnowsIt)
{
    auto const make = [](wchar_t const* picture, wchar_t const* tip) {
        return ToolBarItemsInfo{ToolBarItemInfo::CreatePictureButton(
            'A', 0, 0, 0, 0, true, picture, picture, tip, true, true, {0, 0, 44, 25})};
    };
    bar->AddToolBarItems(make(L"Cut_16", L"Ausschneiden"), /*replace=*/true);
    auto const tool = Restart(Save(*bar), make(L"Cut_20", L"Cut"))->GetToolBarItem('A');
    EXPECT_EQ(tool->GetToolTip(), L"Cut");
    EXPECT_EQ(tool->GetToolIconNormal(), L"Cut_20");
}

TEST_F(SavedToolBarTest, OldLayoutsAreRead)
{
    // One icon is a plain text here instead of a list, and rows are missing. 65 is A, the item
    // without an ID is a space, and the one of type 7 is left out.
    bar->SerializeInFromString(R"({"mToolBarItemsInfo": [
        {"mToolID": 65, "mColumn": 0, "mActiveControl": true, "mIsSpacer": false,
            "mToolIconsNormal": "Icon", "mToolIconsDarkNormal": "Dark", "mToolTip": "A"},
        {"mColumn": 1, "mActiveControl": true, "mIsSpacer": true, "mToolIcons": []},
        {"mToolID": 9, "mActiveControl": true, "mItemType": 7, "mToolIcons": []}]})",
        /*replace=*/true);
    EXPECT_EQ(GetShown(), "A_");
    EXPECT_EQ(bar->GetToolBarItem('A')->GetToolIconNormal(), L"Icon");
}

TEST_F(SavedToolBarTest, ADamagedLayoutChangesNothing)
{
    Fill("ABC");
    UTF8String const good = Save(*bar);
    // Cut off, deeply nested, out of range or of a wrong type. The bar is not filled again in
    // between, so a text that changed something before it failed would show in the comparison.
    UTF8String const cases[] = {
        "",
        "no JSON",
        "[]",
        "{}",
        good.substr(0, good.size() / 2),
        UTF8String(100000, '['),
        Damage(good, "\"mColumn\":2", "\"mColumn\":2000000000"),
        Damage(good, "\"mRow\":0", "\"mRow\":5000000"),
        Damage(good, "\"mPaletteColumn\":1", "\"mPaletteColumn\":-90000000"),
        Damage(good, "\"x\":44.0", "\"x\":1e300"),
        Damage(good, "\"x\":44.0", "\"x\":\"wide\""),
        Damage(good, "\"mActiveControl\":true", "\"mActiveControl\":1"),
        Damage(good, "\"mToolID\":66", "\"mToolID\":null"),
        Damage(good, "\"mToolIcons\":[{\"mDark\":\"\",\"mNormal\":\"\"}]", "\"mToolIcons\":[]"),
    };
    for (UTF8String const& text : cases) {
        EXPECT_ANY_THROW(bar->SerializeInFromString(text, /*replace=*/true)) << text.substr(0, 400);
        EXPECT_EQ(Save(*bar), good);
    }
}

} // namespace zylui::controls
