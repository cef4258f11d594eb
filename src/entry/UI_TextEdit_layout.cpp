#include "zylui/entry/UI_TextEdit.h"

#include <algorithm>
#include <cmath>

namespace zylui::controls {

using ui::UI_SubView;

constexpr float kLeastTextWidth = 30; // beside add-on views

void UI_TextEdit::UI_SizeChanged(RectT<float> const& bounds)
{
    LayOut_(bounds);
    UI_InteractiveControlView::UI_SizeChanged(bounds);
}

void UI_TextEdit::LayOut_(RectT<float> const& bounds)
{
    auto const place = [](UI_SubView& view, RectT<float> const& frame) {
        view.UI_Show(!frame.IsEmpty());
        view.UI_SetLocalRectF(frame.IsEmpty() ? RectT<float>() : frame);
    };

    RectT<float> text({0, 0}, bounds.GetSize());
    text.InsetUniform(mUseAddonViewInset ? 2 : 1);
    RectT<float> addon, secondary;
    bool const hasAddons = mAddonWidth != 0 || mSecondaryWidth != 0;
    if (hasAddons && bounds.Width() - mAddonWidth - mSecondaryWidth > kLeastTextWidth) {
        RectT<float> const inside = text;
        float const shared = mAddonWidth - 1; // a pixel of it lies on the text or the frame
        if (mAddonIsToLeft)
            text.InsetByEdges(shared, 0, mSecondaryWidth, 0);
        else
            text.InsetByEdges(mSecondaryWidth, 0, shared, 0);
        addon = secondary = inside;
        (mAddonIsToLeft ? secondary : addon).Offset(text.Right() - inside.Left(), 0);
        addon.SetWidth(mAddonWidth);
        secondary.SetWidth(mSecondaryWidth);
    }
    place(*mAddon, addon);
    place(*mSecondary, secondary);

    if (mUseAddonViewInset)
        text.Inset(2, 0);
    if (mUseLeanViewInset)
        text.InsetUniform(1);
    else if (!mUseAddonViewInset)
        text.InsetUniform(2);
    float const lowest = text.Bottom();
    float const lineHeight = std::max(GetFontSize() + 3, std::ceil(GetFontSize() * 1.2f));
    if (!IsMultiline() && lineHeight < text.Height()) {
        text.Offset(0, std::floor((text.Height() - lineHeight) / 2));
        text.SetHeight(lineHeight);
    }
    // The line keeps its height if it can, or letters would lose their feet.
    float const lower = std::min(mTextInset.y, lowest - text.Bottom());
    text.InsetByEdges(mTextInset.x, mTextInset.y, 0, -lower);
    mTextEditContainer->UI_SetLocalRectF(text.IsEmpty() ? RectT<float>() : text);
}

void UI_TextEdit::SetupAddonViews(boost::intrusive_ptr<UI_SubView> const& addon, bool addonIsToLeft,
    boost::intrusive_ptr<UI_SubView> const& secondary)
{
    RemoveAddonViews();
    if (addon) {
        mAddonWidth = addon->UI_GetLocalRectF(false).Width();
        mAddonIsToLeft = addonIsToLeft;
        mAddon->ChildPushBack(addon);
    }
    if (secondary) {
        mSecondaryWidth = secondary->UI_GetLocalRectF(false).Width();
        mSecondary->ChildPushBack(secondary);
    }
    UpdateAddonViews();
}

void UI_TextEdit::RemoveAddonViews()
{
    mAddon->DeleteChildren();
    mSecondary->DeleteChildren();
    UpdateAddonViews();
}

PointT<float> UI_TextEdit::UI_GetRecommendedSize(drawbot::Drawbot*) const
{
    return UI_GetLocalRectF(false).GetSize();
}

void UI_TextEdit::measure(orrivan::extents_t& extents)
{
    using zylcore::geom::Rounding;
    using zylcore::geom::RoundToInt;

    UI_InteractiveControlView::measure(extents);
    extents.horizontal_slice().guide_set.clear();
    extents.vertical_slice().guide_set = {
        RoundToInt(GetTextBaseline(GetMeasuringSupplier_()), Rounding::kUp)};
}

} // namespace zylui::controls
