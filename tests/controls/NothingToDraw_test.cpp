/*
 * Checks that marks and texts can be painted and hit when their size is zero, negative, tiny, huge
 * or not a number. The first test fills the window for one size, takes a screenshot, moves the
 * mouse down over the controls and expects no recorded errors, then empties the window for the
 * next size. The second calls the static Draw functions with records filled by hand, so no control
 * object takes part.
 */
#include "support/ControlTest.h"
#include "support/TraceRecorder.h"
#include "zylui/controls/DrawCheckBoxParams.h"
#include "zylui/controls/DrawRadioButtonParams.h"
#include "zylui/controls/UI_Checkbox.h"
#include "zylui/controls/UI_HotText.h"
#include "zylui/controls/UI_HotTextButton.h"
#include "zylui/controls/UI_RadioButton.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/drawbot/SurfaceP.h"

#include <cmath>

namespace zylui::controls {
namespace {

using NothingToDrawTest = ControlTest;

TEST_F(NothingToDrawTest, MarksAndTextsOfAnySizeArePaintedAndHit)
{
    auto const marks = [this](float size) {
        auto const box = Show(new UI_Checkbox, {10, 10, 100, 20});
        box->SetText(L"Check");
        box->SetChecked(true);
        box->SetCheckSize(size);
        auto const radio = Show(new UI_RadioButton(L"Radio", kRadioOn), {10, 40, 100, 20});
        radio->SetButtonSize(size);
    };
    auto const texts = [this](float size) {
        // Captured by reference in show, so y moves on with each control: the four buttons lie at
        // 10, 35, 60 and 85, the label at 110 and the hot text at 135.
        float y = 10;
        auto const show = [&](auto* control) {
            Show(control, {10, y, 100, 20});
            control->SetText(L"Text");
            control->SetCustomFontSize(size);
            y += 25;
        };
        show(new UI_Checkbox);
        show(new UI_RadioButton);
        show(new UI_TextButton);
        show(new UI_HotTextButton);
        auto const label = Show(new UI_StaticText, {10, y, 100, 20});
        label->SetValue(L"Text");
        label->SetCustomFontSize(size);
        auto const hotText = Show(new UI_HotText, {10, y + 25, 100, 20});
        hotText->SetText(L"Text", /*makeValueKnown=*/true);
        hotText->SetCustomFontSize(size);
    };

    struct {
        char const* name;
        std::function<void(float)> fill;
        std::vector<float> sizes;
    } const cases[] = {
        {"marks", marks, {0, -3, 0.4f, 5000, 1e6f}},
        {"texts", texts, {0, -3, NAN}},
    };

    // Lives across the whole loop, so errors from filling, painting and mouse moves all end up in
    // the check after the moves.
    TraceRecorder errors;
    for (auto const& c : cases) {
        for (float const size : c.sizes) {
            SCOPED_TRACE(c.name + std::to_string(size));
            c.fill(size);
            desk.GetScreenshot(window.GetPlatformWindow());
            // Steps by the same 25 as the rows of texts, from 15 to 165.
            for (int y = 15; y < 170; y += 25)
                desk.MoveTo({20, y});
            EXPECT_EQ(errors.PopText(), "");
            // Taking the first child until none is left needs no index that shifts. Without this,
            // the controls of the next size would lie on top of the old ones.
            while (content->ChildSize() > 0)
                content->ChildRemove(content->ChildGet(0));
        }
    }
}

TEST_F(NothingToDrawTest, RecordsMadeByHandNeedNoMark)
{
    // The drawbot works on the surface's implementation, so the surface is declared first and thus
    // destroyed last.
    drawbot::SurfaceP surface(manager.GetOSDrawSupplier(), 100, 20, true);
    drawbot::Drawbot drawbot(manager.GetOSDrawSupplier(), surface.GetMutableImpl());
    DrawCheckBoxParams box;
    box.SetRectF({0, 0, 100, 20});
    box.SetString(L"Label");
    box.SetCheckboxValue(kCheckboxOn);
    EXPECT_NO_THROW(UI_Checkbox::Draw(box, &drawbot));
    // Gets no value at all, unlike the check box above, so the record's default state has to be
    // drawable too.
    DrawRadioButtonParams radio;
    radio.SetRectF({0, 0, 100, 20});
    radio.SetString(L"Label");
    EXPECT_NO_THROW(UI_RadioButton::Draw(radio, &drawbot));
}

} // namespace
} // namespace zylui::controls
