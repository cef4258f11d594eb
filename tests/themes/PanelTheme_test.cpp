#include "support/ControlTest.h"
#include "zylui/containers/UI_OutlineBox.h"
#include "zylui/containers/UI_SectionView.h"
#include "zylui/containers/UI_TabContainer.h"
#include "zylui/controls/UI_Checkbox.h"
#include "zylui/controls/UI_Divider.h"
#include "zylui/controls/UI_RadioButton.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/entry/UI_SearchBox.h"
#include "zylui/lists/UI_ListBox.h"
#include "zylui/lists/UI_MultiColumnTree.h"
#include "zylui/meters/UI_LevelMeter.h"
#include "zylui/meters/UI_LevelMeterView.h"
#include "zylui/meters/UI_ProgressBar.h"
#include "zylui/numbers/UI_HotTextNumber.h"
#include "zylui/numbers/UI_Knob.h"
#include "zylui/numbers/UI_UnitNumberEdit.h"
#include "zylui/popups/UI_Popup.h"
#include "zylui/sliders/UI_ScrollBar.h"
#include "zylui/sliders/UI_Slider.h"
#include "zylui/specials/UI_ColorSwatchPair.h"
#include "zylui/specials/UI_PinSelector.h"
#include "zylui/specials/UI_StarRating.h"
#include "zylui/themes/KeyframeThemeEditor.h"

namespace zylui::controls {

namespace {

using ui::KeyframeThemeEditor;
using ui::Theme;

class PanelThemeTest : public ControlTest {
protected:
    using Control = boost::intrusive_ptr<ui::UI_SubView>;

    ~PanelThemeTest() override { Theme::Initialize(new KeyframeThemeEditor); }

    // With none of the usual colours
    static boost::intrusive_ptr<Theme> MakeNegative()
    {
        boost::intrusive_ptr<Theme> const theme(new KeyframeThemeEditor);
        for (unsigned long long id = 0; id < ui::kThemeColorCount; ++id) {
            drawbot::ColorRGBA const color = theme->GetColor(id);
            theme->SetColor(id,
                {1 - color.GetRed(), 1 - color.GetGreen(), 1 - color.GetBlue(), color.GetAlpha()});
        }
        return theme;
    }

    struct Panel : ui::UI_SubView {
        void UI_Draw(drawbot::Drawbot* drawbot) const override
        {
            drawbot->GetSurface()->PaintRect({0.5f, 1}, UI_GetLocalRectF(false));
            UI_SubView::UI_Draw(drawbot);
        }
    };

    void Put(Control const& control)
    {
        panel->DeleteChildren();
        control->UI_SetLocalRectF({10, 10, 140, 60});
        control->UI_Show(true);
        panel->ChildPushBack(control);
    }

    boost::intrusive_ptr<Panel> const panel = Show(new Panel, {0, 0, 400, 300});
};

} // namespace

TEST_F(PanelThemeTest, ControlsWearTheThemeOfTheirPanel)
{
    auto const name = zylcore::utility::ImmutableString::CreateStatic("negative");
    std::function<Control()> const makers[] = {
        [] { return new UI_TextButton; },
        [] { return new UI_Checkbox; },
        [] { return new UI_RadioButton; },
        [] { return new UI_Divider; },
        [] { return new UI_Popup; },
        [] { return new UI_SearchBox(/*isDropDown=*/true, /*hasHistory=*/true); },
        [] { return new UI_UnitNumberEdit(Flags<ULong32>(kUnitNumberStepper | kUnitNumberPopup)); },
        [] { return new UI_HotTextNumber; },
        [] { return new UI_AnglePicker; },
        [] { return new UI_Knob; },
        [] { return new UI_Slider(kSliderPointsUp, /*hasBorder=*/true); },
        [] { return new UI_ScrollBar(Flags<ULong32>(kScrollBarHorizontal)); },
        [] { return new UI_ProgressBar; },
        [] { return new UI_LevelMeter; },
        [] { return new UI_LevelMeterView(2, UI_LevelMeterView::kAutomatic, {}, L""); },
        [] { return new UI_ColorSwatchPair; },
        [] { return new UI_PinSelector(kNinePins); },
        [] { return new UI_StarRating; },
        [] { return new UI_SectionView(L"Section"); },
        [] { return new UI_OutlineBox; },
        [] { return new UI_TabContainer; },
        [] { return new UI_ListBox(false, false, false, false); },
        [] { return new UI_MultiColumnTree; },
    };
    for (auto const& make : makers) {
        Control const control = make();
        SCOPED_TRACE(typeid(*control).name());
        Theme::Initialize(new KeyframeThemeEditor);
        Theme::RegisterTheme(name, MakeNegative());
        Put(control);
        auto const before = GetPicture();
        panel->SetThemeName(name, /*updateChildren=*/true);
        panel->UI_InvalidateAll();
        auto const inPanel = GetPicture();
        EXPECT_TRUE(before != inPanel);

        Theme::Initialize(MakeNegative());
        panel->SetThemeName({}, /*updateChildren=*/true);
        Put(make());
        EXPECT_TRUE(inPanel == GetPicture());
    }
}

} // namespace zylui::controls
