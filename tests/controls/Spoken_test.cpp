/*
 * Checks the name and value that assistive programs get for a range of controls, by putting a
 * label and a control side by side and reading both back as one line of text. Most cases place the
 * label first and then the control in the same row, since the name is expected to come from that
 * label. Others cover parts inside a larger control, a row of a tree, and controls whose own text
 * is their name. The last case is about sight instead of speech: the picture must change when a
 * button gets the keyboard focus.
 */
#include "support/ControlTest.h"
#include "zylcore/text/Convert.h"
#include "zylui/controls/UI_DisclosureTriangleButton.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/controls/UI_Swatch.h"
#include "zylui/entry/ShortcutField.h"
#include "zylui/entry/UI_TextCrawl.h"
#include "zylui/lists/UI_MultiColumnTree.h"
#include "zylui/numbers/UI_ComboSliderT.h"
#include "zylui/numbers/UI_SliderHotTextNumber.h"
#include "zylui/popups/UI_Popup.h"
#include "zylui/popups/UI_PopupButton.h"
#include "zylui/popups/UI_PopupSlider.h"
#include "zylui/sliders/UI_Slider.h"
#include "zylui/specials/UI_StarRating.h"

namespace zylui::controls {
namespace {

// What screen readers say of controls: the name, then what people see in them
class SpokenTest : public ControlTest {
protected:
    // Joins name and value as "name = value" in UTF-8. Both strings start empty, so a control that
    // has no value to give ends in "= " with nothing after it.
    static std::string Speak(ui::UI_Node& node)
    {
        UTF16String name, value;
        accessibility::FindNameForAccessibleObject(&node, name);
        node.Acc_GetValue(value);
        return zylcore::utility::UTF16to8(name + L" = " + value);
    }
    // The label takes x 10 to 90 at y 10. Controls meant to be named by it are placed to its right
    // at the same height.
    void ShowLabel(wchar_t const* text)
    {
        Show(new UI_StaticText, {10, 10, 80, 20})->SetValue(text);
    }
};

TEST_F(SpokenTest, MixedControlsHaveNoValue)
{
    ShowLabel(L"Mode");
    auto const popup = Show(new UI_Popup, {100, 10, 90, 20});
    popup->SetItems({L"Cut", L"Fade"});
    // Items count from zero, so 1 selects "Fade".
    popup->SetValue(1);
    auto const slider = Show(new UI_Slider(kSliderPointsUp), {200, 10, 90, 20});
    slider->SetValue(40);
    EXPECT_EQ(Speak(*popup), "Mode = Fade");
    EXPECT_EQ(Speak(*slider), "Mode = 40") << "a label is that of its whole row";
    popup->SetValueUnknown();
    slider->SetValueUnknown();
    EXPECT_EQ(Speak(*popup), "Mode = ");
    EXPECT_EQ(Speak(*slider), "Mode = ");
}

TEST_F(SpokenTest, ValuesAreThoseThatPeopleSee)
{
    ShowLabel(L"Look");
    auto const pitch = Show(new UI_SliderHotTextNumber, {100, 10, 250, 20});
    pitch->Init();
    pitch->SetExtent({0, 8000});
    // With a logarithmic scale the handle's position is not proportional to the value. What is
    // spoken must be the 440 that was set, not a place on the track.
    pitch->SetLogarithmicScaler(true);
    pitch->SetValue(440);
    EXPECT_EQ(Speak(*pitch->GetSlider()), "Look = 440");
    auto const stars = Show(new UI_StarRating, {100, 10, 90, 20});
    stars->SetValue(3);
    EXPECT_EQ(Speak(*stars), "Look = 3");
    auto const keys = Show(new ShortcutField, {100, 10, 90, 20});
    keys->SetKeyboardCode(ui::kKeyCodeF5, Flags<unsigned char>(ui::kModKeyControl));
    EXPECT_EQ(Speak(*keys), "Look = Ctrl+F5");
    auto const swatch = Show(new UI_Swatch, {100, 10, 90, 20});
    // Spoken as six hex digits without the alpha. 0.45 * 255 is 114.75, which becomes 115 or 73 in
    // hex, and 0.2 * 255 is 51 or 33.
    swatch->SetValue(new drawbot::UnManagedRGBA({0.9f, 0.45f, 0.2f, 1}));
    EXPECT_EQ(Speak(*swatch), "Look = E57333");
}

TEST_F(SpokenTest, PartsAreCalledAsTheWhole)
{
    ShowLabel(L"Opacity");
    auto const popup = Show(new UI_PopupSlider(150, 16), {100, 10, 80, 20});
    popup->GetSlider()->SetExtent({0, 100});
    popup->GetSlider()->SetValue(30);
    Click(*popup);
    // The slider must really be open here. Otherwise the next check would say nothing about a part
    // that is shown apart from the label's window.
    ASSERT_TRUE(popup->GetSlider()->UI_AreAllParentsVisible());
    EXPECT_EQ(Speak(*popup->GetSlider()), "Opacity = 30") << "in a window of its own";
    auto const combo = Show(new UI_ComboSliderT<0>(kSliderPointsUp), {200, 10, 200, 34});
    combo->ShowEditBox();
    combo->SetUnits(NumberEditUnit_MM);
    combo->SetExtent({0, 500});
    // The expected 51 mm fits a value in points: 144 at 72 to the inch are 2 inches or 50.8 mm,
    // shown without decimals.
    combo->SetValue(144);
    EXPECT_EQ(Speak(*combo), "Opacity = 51 mm") << "as its field shows it";
}

// No label is shown outside the tree, so "Amount" can come only from the one put beside the slider
// in the row's custom child. The slider was given no value, hence the empty end.
TEST_F(SpokenTest, WhatARowOpensIntoIsNamedByItsLabels)
{
    auto const tree = Show(new UI_MultiColumnTree(1), {10, 10, 300, 200});
    tree->Init(Flags<ULong32>());
    auto const row = tree->CreateAndAppendRow(nullptr, /*noLayout=*/false, /*isOpen=*/true);
    tree->SetRowHasCustomChild(row, true, 40);
    desk.Run();
    boost::intrusive_ptr<UI_StaticText> const label(new UI_StaticText);
    boost::intrusive_ptr<UI_Slider> const slider(new UI_Slider(kSliderPointsUp));
    label->SetValue(L"Amount");
    label->UI_SetLocalRectF({10, 5, 60, 18});
    slider->UI_SetLocalRectF({80, 5, 100, 18});
    // The list needs one element type, so both pointers are converted to UI_Node. The two bypass
    // Show and have to be made visible by hand.
    for (boost::intrusive_ptr<ui::UI_Node> const& each :
        {boost::intrusive_ptr<ui::UI_Node>(label), boost::intrusive_ptr<ui::UI_Node>(slider)}) {
        each->UI_Show(true);
        row->GetCustomChild()->ChildPushBack(each);
    }
    EXPECT_EQ(Speak(*slider), "Amount = ");
}

// A label stands in the triangle's row too, yet the control's own text wins over it.
TEST_F(SpokenTest, NamesAreTheirOwnTexts)
{
    ShowLabel(L"Sections");
    auto const triangle = Show(new UI_DisclosureTriangleButton, {100, 10, 90, 20});
    triangle->SetText(L"Transform");
    EXPECT_EQ(Speak(*triangle), "Transform = ");
    auto const crawl = Show(new UI_TextCrawl, {10, 40, 200, 200});
    // <B>, <S9> and <P6> are markup and drop out of the name. <the> is not and stays, and the line
    // break is spoken as \r.
    crawl->SetCrawlText(L"<B><S9>The Long Way Home\n<P6>By <the> river");
    EXPECT_EQ(Speak(*crawl), "The Long Way Home\rBy <the> river = ");
}

TEST_F(SpokenTest, AButtonWithoutAFrameShowsThatItHasTheKeys)
{
    auto const button = Show(new UI_PopupButton, {100, 10, 22, 22});
    button->SetWantsKeyboardFocus(true);
    // Taken after the button has been made focusable, so that the focus is what differs between
    // the two pictures.
    auto const before = GetPicture();
    desk.Press(VK_TAB);
    EXPECT_TRUE(button->UI_HasKeyboardFocus(/*leafOnly=*/true));
    EXPECT_NE(GetPicture(), before);
}

} // namespace
} // namespace zylui::controls
