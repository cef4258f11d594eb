/*
 * Shows pairs of colour swatches, brush shapes with a preview, pin selectors and star ratings,
 * most of them also disabled and unknown. Each kind has a helper that adds a control with ordinary
 * values and returns it, and the caller then changes only what makes that example different. The
 * swatches and the preview need callbacks, because the page itself swaps the colours and passes on
 * the shape.
 */
#include "Gallery.h"
#include "zylui/specials/UI_BrushShape.h"
#include "zylui/specials/UI_BrushShapePreview.h"
#include "zylui/specials/UI_ColorSwatchPair.h"
#include "zylui/specials/UI_PinSelector.h"
#include "zylui/specials/UI_StarRating.h"

namespace gallery {

using namespace zylui::controls;
using zylui::PointT;

namespace {

UI_ColorSwatchPair& AddSwatchPair(Rows& rows, bool small)
{
    // Makes a new opaque colour object on each call, so no two swatches share one.
    auto const makeColor = [](float red, float green, float blue) {
        return UI_Swatch::SwatchColor(new zylui::drawbot::UnManagedRGBA({red, green, blue, 1}));
    };

    auto& pair =
        rows.Add<UI_ColorSwatchPair>(small ? PointT<float>(35, 50) : PointT<float>(45, 45));
    pair.SetSmallMode(small);
    // Sets the frame that the pair already has, this time after the small mode is known.
    pair.UI_SetLocalRectF(pair.UI_GetLocalRectF(true));
    pair.SetDefaultFirstValue(makeColor(0, 0, 0));
    pair.SetDefaultSecondValue(makeColor(1, 1, 1));
    pair.SetFirstValue(makeColor(0.9f, 0.45f, 0.2f));
    pair.SetSecondValue(makeColor(0.15f, 0.4f, 0.7f));
    pair.SetWantsKeyboardFocus(true);
    pair.SetFirstTooltip(L"Brush");
    pair.SetSecondTooltip(L"Background");
    pair.SetSwapButtonTooltip(L"Swap the colours");
    pair.SetDefaultsButtonTooltip(L"Black and white");
    pair.NotifySwapButtonClick(Callback([&pair] {
        // Keeps the first colour before it is overwritten, or both swatches would end up with the
        // second.
        UI_Swatch::SwatchColor const first = pair.GetFirstValue();
        pair.SetFirstValue(pair.GetSecondValue());
        pair.SetSecondValue(first);
    }));
    // Goes back to the defaults set above, black and white, whatever the swatches hold now.
    pair.NotifyDefaultsButtonClick(Callback([&pair] {
        pair.SetFirstValue(pair.GetDefaultFirstValue());
        pair.SetSecondValue(pair.GetDefaultSecondValue());
    }));
    return pair;
}

UI_BrushShape& AddBrushShape(Rows& rows)
{
    auto& shape = rows.Add<UI_BrushShape>({75, 75});
    shape.SetShowBorder(true);
    shape.SetAngle(30);
    shape.SetRoundness(50);
    return shape;
}

void FillBrushShapes(Rows& rows)
{
    constexpr double kDiameter = 30;
    constexpr double kTurn = 45, kFlatten = 30, kGrow = 10;

    rows.StartGroup(
        L"Turn the arrow and drag the handles; also unknown, and disabled, which is blank");
    rows.StartRow(L"Brush shapes", 75);
    auto& shape = AddBrushShape(rows);
    // Takes the angle and the roundness from the shape, so both agree before the first change.
    auto& preview = rows.Add<UI_BrushShapePreview>({150, 50}, shape.GetAngle(),
        shape.GetRoundness(), kDiameter, kTurn, kFlatten, kGrow, /*showVariation=*/true);
    // Goes one way only: the preview follows the shape, at 30 degrees and a roundness of 50 to
    // begin with.
    shape.NotifyWhenChangedInteractively(Callback([&shape, &preview] {
        preview.SetAngle(shape.GetAngle());
        preview.SetRoundness(shape.GetRoundness());
    }));
    // The helper has already set known values, so the calls that make them unknown have to come
    // after it.
    auto& unknown = AddBrushShape(rows);
    unknown.SetAngleUnknown();
    unknown.SetRoundnessUnknown();
    AddBrushShape(rows).SetDisabled(true);
}

// Adds a row but no group, so the caller starts the group first. FillBrushShapes starts its own.
void FillPins(Rows& rows)
{
    constexpr PointT<float> kSize(
        UI_PinSelector::kRecommendedSize, UI_PinSelector::kRecommendedSize);

    rows.StartRow(L"Pins", kSize.y);
    auto const add = [&](PinSelectorType type) -> UI_PinSelector& {
        auto& selector = rows.Add<UI_PinSelector>(kSize, type);
        selector.SetWantsKeyboardFocus(true);
        selector.SetSelection(PinSelectorValueType(1));
        return selector;
    };
    // Gives each type an ordinary, a disabled and an unknown selector, six in one row.
    for (PinSelectorType const type : {kNinePins, kFourPins}) {
        add(type);
        add(type).SetDisabled(true);
        add(type).SetValueUnknown();
    }
}

void FillStars(Rows& rows)
{
    constexpr PointT<float> kSize(122, 20);

    rows.StartRow(L"Stars", kSize.y);
    auto const add = [&rows, &kSize]() -> UI_StarRating& {
        auto& stars = rows.Add<UI_StarRating>(kSize);
        stars.SetValue(3);
        return stars;
    };
    // The results differ only in what is called on them here; each begins with three stars.
    add();
    add().SetDisabled(true);
    add().SetValueUnknown();
}

} // namespace

void FillPickerPage(zylui::ui::UI_SubView& page)
{
    Rows rows(page);
    rows.StartGroup(L"Two colours, small, disabled and without colours");
    rows.StartRow(L"Swatch pairs", 50);
    AddSwatchPair(rows, /*small=*/false);
    AddSwatchPair(rows, /*small=*/true);
    AddSwatchPair(rows, /*small=*/false).SetDisabled(true);
    // Clears only the current colours. The defaults are still set, so the button for them can
    // bring black and white back.
    auto& empty = AddSwatchPair(rows, /*small=*/false);
    empty.SetFirstValue(nullptr);
    empty.SetSecondValue(nullptr);

    FillBrushShapes(rows);
    rows.StartGroup(L"Choices, each also disabled and unknown");
    FillPins(rows);
    FillStars(rows);
}

} // namespace gallery
