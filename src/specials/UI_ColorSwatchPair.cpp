#include "zylui/specials/UI_ColorSwatchPair.h"

#include "controls/SuppliedPicture.h"

namespace zylui::controls {

UI_ColorSwatchPair::UI_ColorSwatchPair()
    : mFirstSwatch(new UI_Swatch)
    , mSecondSwatch(new UI_Swatch)
    , mSwapButton(new UI_PictureButton)
    , mDefaultsButton(new UI_PictureButton)
{
    UI_SetNodeID("UI_ColorSwatchPair");
    UI_SetClipToSelfEnabled(true);
    for (auto const& swatch : {mSecondSwatch, mFirstSwatch}) {
        swatch->SetDisplayBorder(true);
        swatch->UI_Show(true);
        ChildPushBack(swatch);
    }
    for (auto const& button : {mSwapButton, mDefaultsButton}) {
        button->SetDisplayBorderNever(true);
        button->UI_Show(true);
        ChildPushBack(button);
    }
    mSecondSwatch->UI_SetTabOrderWeight(1); // it lies behind the first
    for (auto const& button : {mSwapButton, mDefaultsButton})
        button->UI_SetTabOrderWeight(2);
    mSwapButton->SetImageSupplyFunction(SupplyIcon("SP_FBColorSwapper_Xs_N"));
    mDefaultsButton->SetImageSupplyFunction(SupplyIcon("SP_FBColorDefault_Xs_N"));
}

void UI_ColorSwatchPair::SetWantsKeyboardFocus(bool wants)
{
    UI_ControlView::SetWantsKeyboardFocus(wants);
    for (auto const& part : std::initializer_list<UI_ControlView*>{
             mFirstSwatch.get(), mSecondSwatch.get(), mSwapButton.get(), mDefaultsButton.get()})
        part->SetWantsKeyboardFocus(wants);
}

void UI_ColorSwatchPair::SetInvertDefaults(bool invert)
{
    if (SetLook_(invert, mInvertDefaults))
        mDefaultsButton->SetImageSupplyFunction(
            SupplyIcon(invert ? "SP_FBColorDefaultRev_Xs_N" : "SP_FBColorDefault_Xs_N"));
}

// Layout

PointT<float> UI_ColorSwatchPair::UI_GetRecommendedSize(drawbot::Drawbot*) const
{
    return mSmallMode ? PointT<float>(35, 50) : PointT<float>(45, 45);
}

void UI_ColorSwatchPair::UI_SetLocalRectF(RectT<float> const& frame)
{
    auto const keepAlive = zylcore::utility::HoldIfCounted(this);
    UI_ControlView::UI_SetLocalRectF(frame);
    mFirstSwatch->UI_SetLocalRectF(
        mSmallMode ? RectT<float>(2, 14, 22, 22) : RectT<float>(2, 1, 28, 28));
    mSecondSwatch->UI_SetLocalRectF(
        mSmallMode ? RectT<float>(14, 25, 22, 22) : RectT<float>(15, 14, 28, 28));
    mSwapButton->UI_SetLocalRectF(
        mSmallMode ? RectT<float>(20, 0, 14, 14) : RectT<float>(30, 0, 14, 14));
    mDefaultsButton->UI_SetLocalRectF(
        mSmallMode ? RectT<float>(0, 0, 12, 12) : RectT<float>(0, 30, 12, 12));
}

} // namespace zylui::controls
