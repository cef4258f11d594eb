#include "zylui/controls/UI_ImageCheckbox.h"

#include "support/ControlTest.h"

namespace zylui::controls {

namespace {

class UI_ImageCheckboxTest : public ControlTest { };

} // namespace

TEST_F(UI_ImageCheckboxTest, ItFitsItsPictureAndTogglesAllOver)
{
    auto const box = Show(new UI_ImageCheckbox, {5, 5, 100, 100});
    box->SetText(L"Star");
    box->SetImageSupplyFunction(Supply(GetIcon())); // 18 x 18
    box->UI_SetLocalRectF({5, 5, 90, 90});
    EXPECT_EQ(box->UI_GetLocalRectF(true), RectT<float>(5, 5, 18, 18));
    Click(*box, {17, 17});
    EXPECT_TRUE(box->IsChecked());
}

} // namespace zylui::controls
