/*
 * Checks a button that shows a picture beside its label: where the two stand, what a press or the
 * disabled state does to them, and how much room the button asks for. The fixture shows a button
 * with a label and a small picture in a window, and the tests change its settings and then read
 * offsets, sizes or screenshots back. A size asked for through a drawbot has to agree with the one
 * that measure gives to a layout.
 */
#include "zylui/controls/UI_PictureTextButton.h"

#include "support/ControlTest.h"
#include "zylui/drawbot/SurfaceP.h"
#include "zylui/themes/Theme.h"

namespace zylui::controls {

namespace {

class UI_PictureTextButtonTest : public ControlTest {
protected:
    // The using-declaration makes the method callable from the tests, whatever its access in the
    // base.
    struct OpenButton : UI_PictureTextButton {
        using UI_PictureTextButton::ComputeTextAndImageOffsets;
    };

    // The initializer of the member below has run by now, so the body may use the button.
    UI_PictureTextButtonTest()
    {
        button->SetText(L"Star");
        button->SetImageSupplyFunction(Supply(GetIcon())); // 18 x 18
    }

    boost::intrusive_ptr<OpenButton> button = Show(new OpenButton, {10, 10, 80, 24});
};

} // namespace

TEST_F(UI_PictureTextButtonTest, PictureAndLabelStandTogether)
{
    // Taken before the resize, because the new width is built on it: 18 for the picture, 2 for the
    // gap, the label, and 40 to spare. Alignment shares out those 40: centred puts 20 before the
    // picture, right puts all 40 there.
    float const label = button->GetLabelTextRect().Width();
    ASSERT_GT(label, 10);
    button->UI_SetLocalRectF({10, 10, 18 + 2 + label + 40, 24});

    // The label begins 2 after the scaled picture, so at 2 * 18 + 2 = 38 when enlarged. Mirroring
    // leaves the label at 20 but puts the picture's x at 18, its right edge, as a negative scale
    // draws leftwards from there.
    struct {
        char const* name;
        drawbot::TextAlignment alignment;
        bool textFirst;
        float scale, adjustment, contentOffset;
        float image, text;
    } const cases[] = {
        {"left", drawbot::kTextLeft, false, 1, 0, 0, 0, 20},
        {"left, label first", drawbot::kTextLeft, true, 1, 0, 0, label + 2, 0},
        {"centred", drawbot::kTextCenter, false, 1, 0, 0, 20, 40},
        {"right", drawbot::kTextRight, false, 1, 0, 0, 40, 60},
        {"mirrored", drawbot::kTextLeft, false, -1, 0, 0, 18, 20},
        {"enlarged", drawbot::kTextLeft, false, 2, 0, 0, 0, 38},
        {"adjusted", drawbot::kTextCenter, false, 1, 3, 0, 17, 37},
        {"adjusted, label first", drawbot::kTextLeft, true, 1, 3, 0, label + 2, 0},
        {"moved", drawbot::kTextLeft, false, 1, 0, 5, 5, 25},
        {"moved, label first", drawbot::kTextLeft, true, 1, 0, 5, label + 7, 5},
    };
    // Each round sets all five properties, so no case inherits a setting from the one before.
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        button->SetImageAndTextAlignment(c.alignment);
        button->SetStyle(Flags<ULong32>().Set(UI_PictureTextButton::kStyleTextFirst, c.textFirst));
        button->SetScale({c.scale, 1});
        button->SetImageOffsetAdjustment({c.adjustment, 0});
        button->SetContentOffset({c.contentOffset, 0});
        PointT<float> text, image;
        button->ComputeTextAndImageOffsets(text, image);
        EXPECT_FLOAT_EQ(image.x, c.image);
        EXPECT_FLOAT_EQ(text.x, c.text);
        EXPECT_FLOAT_EQ(button->GetLabelTextRect().Left(), c.text);
    }
}

TEST_F(UI_PictureTextButtonTest, APressMovesBothAndThePictureHasAnOffsetOfItsOwn)
{
    PointT<float> text, image, movedText, movedImage;
    button->ComputeTextAndImageOffsets(text, image);
    button->SetDownOffset({1, 1});
    // The two offsets add up for the picture alone: it goes down by 1 + 2 = 3, the label by 1.
    button->SetPictureVerticalOffset(2);
    button->SetDownState(true);
    button->ComputeTextAndImageOffsets(movedText, movedImage);
    EXPECT_EQ(movedText, text + PointT<float>(1, 1));
    EXPECT_EQ(movedImage, image + PointT<float>(1, 3));
}

TEST_F(UI_PictureTextButtonTest, DisabledItStaysFlatUnderTheMouse)
{
    button->SetDisabled(true);
    auto const flat = GetPicture();
    MoveTo(*button, {5, 5});
    // Forces a repaint, so that an equal picture cannot just be the old one still on screen.
    button->UI_InvalidateAll();
    EXPECT_EQ(GetPicture(), flat);
}

TEST_F(UI_PictureTextButtonTest, ItAsksForRoomForBoth)
{
    drawbot::SupplierInterface const* const supplier = button->UI_GetDrawSupplier();
    auto const getSize = [&](wchar_t const* text, drawbot::ImageInterface const* image) {
        return UI_PictureTextButton::UI_GetRecommendedSize(supplier, image, text, 11, 2);
    };
    PointT<float> const label = UI_TextButton::UI_GetRecommendedSize(supplier, L"Star", 11);
    EXPECT_EQ(label.y, 20);
    // 20 is the picture's width of 18 and the gap of 2.
    EXPECT_EQ(getSize(L"Star", GetIcon()), PointT<float>(label.x + 20, 27));
    EXPECT_EQ(getSize(L"Star", nullptr), PointT<float>(label.x + 16, 23));

    // One pixel is enough, as the drawbot only measures here.
    drawbot::SurfaceP surface(supplier, 1, 1, true);
    drawbot::Drawbot drawbot(supplier, surface.GetMutableImpl());
    button->SetText(L"Star");
    PointT<float> const size = button->UI_GetRecommendedSize(&drawbot);
    // The button takes the size it asked for and is asked again. An answer that grew with the rect
    // would keep a layout from ever settling.
    button->UI_SetLocalRectF({{0, 0}, size});
    EXPECT_EQ(
        button->UI_GetRecommendedSize(&drawbot), size); // a layout may ask any number of times
    orrivan::extents_t inForm;
    button->measure(inForm);
    EXPECT_EQ(PointT<float>(float(inForm.width()), float(inForm.height())), size);

    button->SetText(L"");
    EXPECT_EQ(button->UI_GetRecommendedSize(&drawbot), PointT<float>(20, 18));
    button->measure(inForm);
    EXPECT_EQ(PointT<float>(float(inForm.width()), float(inForm.height())), PointT<float>(20, 18));
}

TEST_F(UI_PictureTextButtonTest, ItAsksForTheRoomThatTheFontOfItsPanelNeeds)
{
    auto const name = zylcore::utility::ImmutableString::CreateStatic("Panel with wide letters");
    auto const theme = ui::Theme::Get().Clone();
    // The change goes into a clone, so the shared theme keeps its font for other tests.
    theme->SetFontName(0, L"DejaVu Sans Mono");
    ui::Theme::RegisterTheme(name, theme);
    content->SetThemeName(name, /*updateChildren=*/true);

    drawbot::SupplierInterface const* const supplier = button->UI_GetDrawSupplier();
    drawbot::SurfaceP surface(supplier, 1, 1, true);
    drawbot::Drawbot drawbot(supplier, surface.GetMutableImpl());
    button->SetText(L"Little illustration");
    float const width = button->UI_GetRecommendedSize(&drawbot).x;
    orrivan::extents_t inForm;
    button->measure(inForm);
    EXPECT_EQ(float(inForm.width()), width);
    // Of the 38, the picture and its gap take 20; the other 18 is room the button keeps around its
    // content.
    EXPECT_NEAR(button->GetLabelTextRect().Width(), width - 38, 1); // beside the picture
}

} // namespace zylui::controls
