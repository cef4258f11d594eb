/*
 * Runs the same tests on two kinds of popup list, with rows that are put straight into the list
 * instead of going through the popup. The fixture takes the list from the popup, fills it and
 * makes row 1 the value, and the tests then change rows behind the popup's back and compare its
 * value and messages. Members are reached through this-> because the base class depends on the
 * template parameter.
 */
#include "support/PopupTest.h"
#include "zylui/popups/UI_PicturePopupListBox.h"
#include "zylui/popups/UI_PopupListBox.h"

namespace zylui::controls {

// Popups whose rows the owner puts into the list himself, such as devices or layers
template <class Popup> class RowsOfOwnerTest : public PopupTest {
protected:
    RowsOfOwnerTest()
    {
        popup->DeleteAllItems();
        // Two rows with the same text, so a popup that looked up its choice by text would mix them
        // up.
        Fill({L"a", L"b", L"b", L"d"});
        // Selects in the list and sets the value, so both agree before a test begins; the messages
        // of this are dropped.
        list->SelectItem(1, /*replace=*/true, /*select=*/true);
        popup->SetValue(1);
        PopHeard();
    }
    boost::intrusive_ptr<Popup> Make()
    {
        if constexpr (std::is_same_v<Popup, UI_PopupListBox>)
            return ShowPopup<Popup>(/*popupWidth=*/160, /*popupHeight=*/300);
        else
            return ShowPopup<Popup>();
    }
    void Fill(std::vector<UTF16String> const& texts)
    {
        for (UTF16String const& text : texts)
            list->AppendItem(text);
    }
    // Opens the popup and clicks the row, so the popup must be closed beforehand.
    void Choose(unsigned long long row)
    {
        WaitUntilPopupsReopen();
        Click(*popup);
        Click(*list->GetItem(row));
    }

    boost::intrusive_ptr<Popup> const popup = Make();
    boost::intrusive_ptr<UI_ListBox> const list = popup->GetPopupList();
};

using KindsOfList = testing::Types<UI_PopupListBox, UI_PicturePopupListBox>;
TYPED_TEST_SUITE(RowsOfOwnerTest, KindsOfList);

// A row inserted in front moves the chosen one from 1 to 2 and then to 3, once before opening and
// once while open. The new row also reads "b", so a search by text would wrongly give 0.
TYPED_TEST(RowsOfOwnerTest, TheValueIsWhereTheChosenRowLies)
{
    for (bool const isOpen : {false, true}) {
        long long const before = this->popup->GetValue();
        this->WaitUntilPopupsReopen();
        if (isOpen)
            this->Click(*this->popup);
        this->list->InsertItem(0, L"b");
        if (!isOpen)
            this->Click(*this->popup);
        this->desk.Press(VK_RETURN); // who only looks
        EXPECT_EQ(this->popup->GetValue(), before + 1);
        EXPECT_EQ(this->PopHeard(), (PopupTest::Heard{"begin", "cancel"}));
    }
}

// The value alone cannot tell what is news: after the removal, row 1 is another "b" than before,
// and after the refill it is a new row, yet the number stays 1 and "changed 1" is still due.
TYPED_TEST(RowsOfOwnerTest, AnotherRowInThePlaceOfTheLastChoiceIsNews)
{
    this->list->InsertItem(0, L"new");
    this->Choose(1);
    EXPECT_THAT(this->PopHeard(), testing::Contains("changed 1")) << "the one above";
    this->list->RemoveItem(1);
    this->Choose(1);
    EXPECT_THAT(this->PopHeard(), testing::Contains("changed 1")) << "the one behind it";
    this->list->ClearItems();
    this->Fill({L"a", L"b"});
    this->Choose(1);
    EXPECT_THAT(this->PopHeard(), testing::Contains("changed 1")) << "the same suggestion again";
}

// The list has one function for that, which is the owner's from then on.
TYPED_TEST(RowsOfOwnerTest, PeopleChooseThoughTheOwnerHearsTheListHimself)
{
    this->list->SetItemSelectedCallback(Callback([this](Flags<unsigned char>) {
        this->heard.push_back("selected " + std::to_string(this->popup->GetValue()));
    }));
    this->Choose(3);
    EXPECT_EQ(this->popup->GetValue(), 3);
    EXPECT_THAT(this->PopHeard(), testing::IsSupersetOf({"selected 3", "changed 3"}));
}

// What the owner did to the list's place and visibility while it was closed must not last into the
// next opening.
TYPED_TEST(RowsOfOwnerTest, TheListFillsItsWindowEachTimeThatItOpens)
{
    this->Click(*this->popup);
    RectT<float> const place = this->list->UI_GetLocalRectF(true);
    this->desk.Press(VK_ESCAPE);
    this->list->UI_SetLocalRectF({0, 0, 40, 10}); // to measure it, say
    this->list->UI_Show(false);
    this->WaitUntilPopupsReopen();
    this->Click(*this->popup);
    EXPECT_TRUE(this->list->UI_IsShown());
    EXPECT_EQ(this->list->UI_GetLocalRectF(true), place);
}

} // namespace zylui::controls
