/*
 * Checks the size, hit area and label of a checkbox that shows a picture. By default it shrinks to
 * its picture; with fitting switched off it takes the room of a well and a label.
 */
#include "zylui/controls/UI_ImageCheckbox.h"

#include "support/ControlTest.h"
#include "zylui/drawbot/SurfaceP.h"

#include <cmath>

namespace zylui::controls {

namespace {

class UI_ImageCheckboxTest : public ControlTest { };

} // namespace

TEST_F(UI_ImageCheckboxTest, ItFitsItsPictureAndTogglesAllOver)
{
    auto const box = Show(new UI_ImageCheckbox, {5, 5, 100, 100});
    box->SetText(L"Star");
    box->SetImageSupplyFunction(Supply(GetIcon())); // 18 x 18
    // The picture is fitted when a rectangle is set, so the box asks for 90 but gets 18, with its
    // corner kept.
    box->UI_SetLocalRectF({5, 5, 90, 90});
    EXPECT_EQ(box->UI_GetLocalRectF(true), RectT<float>(5, 5, 18, 18));
    // The last pixel of the picture, far from where a plain check mark would end.
    Click(*box, {17, 17});
    EXPECT_TRUE(box->IsChecked());

    auto const inForm = Show(new UI_ImageCheckbox, {5, 35, 0, 0});
    inForm->SetImageSupplyFunction(Supply(GetIcon()));
    orrivan::extents_t extents;
    inForm->measure(extents);
    EXPECT_EQ(extents.width(), 18);
}

TEST_F(UI_ImageCheckboxTest, ItAsksForTheRoomOfItsWell)
{
    // One pixel is enough, as this surface only serves to measure text.
    drawbot::SurfaceP surface(manager.GetOSDrawSupplier(), 1, 1, true);
    drawbot::Drawbot drawbot(manager.GetOSDrawSupplier(), surface.GetMutableImpl());
    auto const plain = Show(new UI_Checkbox, {5, 5, 100, 16});
    plain->SetText(L"Locked");
    auto const box = Show(new UI_ImageCheckbox, {5, 35, 100, 16});
    box->SetFitImageSize(false);
    box->SetText(L"Locked");
    float const well = static_cast<float>(GetIcon()->GetWidth());
    // The well takes the place of the check mark: the rest of the width is that of a plain
    // checkbox with the same label.
    EXPECT_EQ(box->UI_GetRecommendedSize(&drawbot),
        PointT<float>(
            plain->UI_GetRecommendedSize(&drawbot).x - plain->GetCheckSize() + well, well));

    // Narrower than the label needs, so that the form's answer can be told from the present width.
    box->UI_SetLocalRectF({5, 35, 20, 16});
    orrivan::extents_t inForm, alone;
    box->measure(inForm);
    EXPECT_EQ(inForm.width(), std::ceil(box->UI_GetRecommendedSize(&drawbot).x));
    box->SetDrawsLikeAButton(true); // without the label
    box->measure(alone);
    EXPECT_EQ(alone.width(), 20);
}

TEST_F(UI_ImageCheckboxTest, ShowsTheLetterThatPressesIt)
{
    manager.EnableMnemonics();
    auto const box = Show(new UI_ImageCheckbox, {10, 10, 100, 20});
    // Otherwise the box could shrink to its picture and leave no room for the label.
    box->SetFitImageSize(false);
    UTF16String label;
    box->UI_ProcessStringAndSetMnemonic(L"&Locked", label);
    box->SetText(label);
    auto const before = GetPicture();
    desk.Hold(VK_MENU);
    EXPECT_NE(GetPicture(), before);
}

} // namespace zylui::controls
