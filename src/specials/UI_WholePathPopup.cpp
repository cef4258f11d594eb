#include "UI_WholePathPopup.h"

#include "UI_PathAtomButton.h"
#include "zylui/containers/UI_PlacardView.h"
#include "zylui/containers/UI_ScrollView.h"
#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/ui/OS_MonitorInfo.h"
#include "zylui/ui/OS_ViewContainer.h"

#include <algorithm>

namespace zylui::controls {

using ui::UI_Node;
using zylcore::geom::PixelRounding;

void DrawPathBackground(UI_Node const& view, drawbot::Drawbot* drawbot)
{
    drawbot::ColorRGBA const& color = view.GetThemeColor(ui::kColorWindow);
    if (color.GetAlpha() > 0)
        utils::DrawRect(drawbot, view.UI_GetLocalRectF(false), color);
}

namespace {

// Lies behind the rows.
class UI_PlacardContainer : public ui::UI_SubView {
public:
    void UI_Draw(drawbot::Drawbot* drawbot) const override
    {
        DrawPathBackground(*this, drawbot);
        UI_SubView::UI_Draw(drawbot);
    }
};

// Its edge sets it off from the bar, which has the same colour.
class PathContainer : public ui::OS_ViewContainer {
public:
    using OS_ViewContainer::OS_ViewContainer;

    void UI_Draw(drawbot::Drawbot* drawbot) const override
    {
        OS_ViewContainer::UI_Draw(drawbot);
        utils::DrawOutline(drawbot, UI_GetLocalRectF(false), GetThemeColor(ui::kColorFlyoutFrame));
    }
};

boost::intrusive_ptr<UI_Node> Copy(UI_Node* node)
{
    if (auto* const atom = dynamic_cast<UI_PathAtomButton*>(node))
        return new UI_PathAtomButton(atom);
    if (auto* const arrow = dynamic_cast<UI_PathAtomArrow*>(node))
        return new UI_PathAtomArrow(*arrow);
    return nullptr;
}

// Puts copies of the atoms and arrows into rows below each other. What is wider than the room is
// cut to a row for itself. Answers the height of all.
float FillRows(ui::UI_Container& rows, UI_PlacardView const& path, float width)
{
    rows.DeleteChildren();
    float height = 0;
    boost::intrusive_ptr<UI_PlacardView> row;
    for (std::size_t i = 0; i < path.ChildSize(); ++i) {
        boost::intrusive_ptr<UI_Node> const source = path.ChildGet(i);
        boost::intrusive_ptr<UI_Node> const copy = Copy(source.get());
        if (!copy)
            continue;
        float const whole = source->UI_GetLocalRectF(true).Width();
        float const length = std::min(whole, width);
        if (auto* const atom = dynamic_cast<UI_PathAtomButton*>(copy.get()); atom && length < whole)
            atom->ShortenText(whole - length);
        float const used = row ? row->UI_GetLocalRectF(true).Width() : 0;
        if (!row || (used > 0 && used + length >= width)) {
            row = new UI_PlacardView(
                UI_PlacardView::kPlacardHorizontal, /*gap=*/0, ui::kColorWindow, kPathThickness);
            row->UI_SetLocalRectF({0, height, 0, kPathThickness});
            row->UI_Show(true);
            rows.ChildPushBack(row);
            height += kPathThickness;
        }
        row->AddChildToPlacard(copy, length);
    }
    return height;
}

} // namespace

UI_WholePathPopup::UI_WholePathPopup(
    drawbot::SupplierInterface const* drawSupplier, UI_PathBar* bar)
    : UI_PopupWindow(drawSupplier, bar)
{
    UI_SetNodeID("UI_WholePathPopup");
    boost::intrusive_ptr<UI_PlacardContainer> const rows(new UI_PlacardContainer);
    boost::intrusive_ptr<UI_ScrollView> const scrollView(
        new UI_ScrollView(Flags<ULong32>(kScrollViewNoHorizontalScrollBar), rows));
    boost::intrusive_ptr<PathContainer> const content(new PathContainer(/*doubleBuffered=*/true));
    content->ChildPushBack(scrollView);
    ChildPushBack(content);

    // The atoms are as large as in the bar, at any scale.
    RectT<float> const bounds = bar->UI_GetLocalRectF(false);
    PointT<float> const scale = UI_GetSelfToRootMatrix(*bar).GetScale();
    RectT<Long32> window =
        RectToWholePixels(bar->UI_LocalToGlobalF(bounds), PixelRounding::kNearest);
    utility::OS_MonitorInfo const monitors(/*useFullMonitorArea=*/false);
    RectT<Long32> const monitor = monitors.GetMonitorRectFromRect(window);
    float height = FillRows(*rows, *bar->GetPlacard(), bounds.Width());
    window.SetHeight(zylcore::geom::RoundToInt(height * scale.y));
    if (!monitor.IsEmpty() && window.Height() > monitor.Height())
        height =
            FillRows(*rows, *bar->GetPlacard(), bounds.Width() - scrollView->GetScrollBarSize());
    if (!monitor.IsEmpty() && window.Bottom() > monitor.Bottom())
        window = utility::MoveInto(
            window, {window.Left(), monitor.Top(), window.Width(), monitor.Height()});

    UI_SetGlobalStructureRect(window);
    content->UI_SetLocalRect({{0, 0}, window.GetSize()});
    content->UI_Show(true);
    scrollView->UI_SetMatrix({{0, 0}, scale});
    scrollView->UI_SetLocalRectF({0, 0, static_cast<float>(window.Width()) / scale.x,
        static_cast<float>(window.Height()) / scale.y});
    scrollView->SetContentRectF({0, 0, bounds.Width(), height});
    scrollView->UI_Show(true);
    scrollView->Update();
}

} // namespace zylui::controls
