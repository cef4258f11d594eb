#include "zylui/archives/ContainerAdapters.h"

#include "ui/KeepChildrenInPlace.h"
#include "utility/Axis.h"
#include "zylui/archives/ViewAdapters.h"
#include "zylui/drawbot/Drawbot.h"
#include "zylui/ui/UI_NodeManager.h"

namespace zylui::ui {

using namespace controls;

namespace {

// Arranges once, when its tree stands.
boost::intrusive_ptr<UI_Node> MakeArrangement()
{
    boost::intrusive_ptr<UI_ArrangementView> const view(new UI_ArrangementView);
    view->EnableArrangement(false);
    return view;
}

void Rearrange(UI_ArrangementView& view)
{
    PointT<float> const size = view.UI_GetLocalRectF(false).GetSize();
    view.UI_LayoutChildren(size, size);
}

// The raw numbers are archived, which are places in the lists of names at the same time.
PropertyTable<UI_ArrangementView> GetArrangementProperties()
{
    using View = UI_ArrangementView;
    return PropertyTable<View>()
        .Choice(
            "ArrangementType",
            {"Row", "Column", "Flipping", "HorizontalWrapping", "VerticalWrapping", "AutoLayout"},
            &View::ArrangementType,
            [](View& view, arrange::GroupArrangementType type) {
                bool const enabled = view.ArrangementEnabled(); // which a new type changes
                view.SetArrangementType(type, nullptr);
                view.EnableArrangement(enabled);
            },
            /*unlisted=*/{}, /*unselected=*/0)
        .Value("HasSeparators", &View::HasSeparators, &View::EnableSeparators, false)
        .Value("HorizontalSpacing", &View::HorizontalSpacing, &View::SetHorizontalSpacing, 0.f)
        .Value("VerticalSpacing", &View::VerticalSpacing, &View::SetVerticalSpacing, 0.f)
        .Choice("HorizontalAlignment", {"Left", "Center", "Right"}, &View::HorizontalAlignment,
            &View::SetHorizontalAlignment, /*unlisted=*/{}, /*unselected=*/0)
        .Choice("VerticalAlignment", {"Top", "Center", "Bottom"}, &View::VerticalAlignment,
            &View::SetVerticalAlignment, /*unlisted=*/{}, /*unselected=*/0)
        .Then(Rearrange);
}

PointT<float> const kGridSize(278, 72); // of a new one

void SetGridSize(UI_GridView& view, Long32 rows, Long32 columns)
{
    view.GetGrid().SetGridSize(std::max(rows, 0), std::max(columns, 0)); // which has a limit
}

// Grids measure their texts also before they stand in a window.
void UpdateGrid(UI_GridView& view)
{
    auto const* const supplier = view.UI_GetDrawSupplier();
    view.UpdateGrid(supplier ? supplier : UI_NodeManager::GetConst()->GetOSDrawSupplier());
}

Long32 GetRows(UI_GridView& view)
{
    return static_cast<Long32>(view.GetGrid().GetNumberOfRows());
}

Long32 GetColumns(UI_GridView& view)
{
    return static_cast<Long32>(view.GetGrid().GetNumberOfColumns());
}

bool IsSplitHorizontal(UI_SplitterView& view)
{
    return view.GetSplitDirection() == UI_SplitterView::kSplitHorizontal;
}

void SetSplitHorizontal(UI_SplitterView& view, bool horizontal)
{
    view.SetSplitDirection(
        horizontal ? UI_SplitterView::kSplitHorizontal : UI_SplitterView::kSplitVertical);
    view.SetSplitPercentage(view.GetSplitPercentage()); // shows the new direction
}

// Archives without the split tell by the second pane's frame where the bar was, unless the splitter
// had no room for one. A split that fits the frame is exact.
void MoveBarBefore(RectT<float> const& pane, UI_SplitterView& view)
{
    // A horizontal bar has its panes above and below.
    utility::Axis const axis(/*isVertical=*/IsSplitHorizontal(view));
    float const bar = axis.GetLength(view.GetSplitArea());
    auto const [start, end] = axis.GetSpan(pane);
    bool const fits = std::abs(std::max(bar, end * view.GetSplitPercentage()) - start) < 1;
    if (start >= bar && end > bar && !fits)
        view.SetSplitPercentage(start / end);
}

} // namespace

UI_GridViewAdapter::UI_GridViewAdapter(
    UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren)
    : NodeAdapterT(L"zylui::ui::UI_GridView", baseAdapter, canCreate, canHaveChildren, kGridSize,
        PropertyTable<UI_GridView>()
            .Optional("NumberOfRows", GetRows,
                [](UI_GridView& view, Long32 rows) { SetGridSize(view, rows, GetColumns(view)); })
            .Optional("NumberOfColumns", GetColumns,
                [](UI_GridView& view, Long32 columns) {
                    SetGridSize(view, GetRows(view), columns);
                })
            .Value("RowHeights", &UI_GridView::GetRowHeightsAsString,
                &UI_GridView::SetRowHeightsFromString, UTF16String())
            .Value("ColumnWidths", &UI_GridView::GetColumnWidthsAsString,
                &UI_GridView::SetColumnWidthsFromString, UTF16String()),
        [] { return new UI_GridView(kGridSize); })
{
}

bool UI_GridViewAdapter::AutoLayout(drawbot::Drawbot* drawbot, NodePtr node, NodePtr) const
{
    if (auto* const view = dynamic_cast<UI_GridView*>(node.get()))
        view->UpdateGrid(drawbot ? drawbot->GetSupplier() : nullptr);
    return true;
}

void UI_GridViewAdapter::ChildPushBack(NodePtr parent, NodePtr child) const
{
    auto* const view = dynamic_cast<UI_GridView*>(parent.get());
    if (!view)
        return;
    view->ChildPushBack(child);
    if (view->GetAddNodeToSelectedCell())
        view->AddNodeToSelectedCell(child);
    if (!view->UI_GetLocalRectF(true).IsEmpty()) // else it is being read
        UpdateGrid(*view);
}

void UI_GridViewAdapter::ChildRemove(NodePtr parent, NodePtr child) const
{
    if (auto* const view = dynamic_cast<UI_GridView*>(parent.get())) {
        view->ChildRemove(child);
        UpdateGrid(*view);
    }
}

auto UI_GridViewAdapter::ChildBegin(NodePtr parent) const -> ChildIterator
{
    return dynamic_cast<UI_GridView*>(parent.get()) ? parent->ChildBegin() : ChildIterator();
}

auto UI_GridViewAdapter::ChildEnd(NodePtr parent) const -> ChildIterator
{
    return dynamic_cast<UI_GridView*>(parent.get()) ? parent->ChildEnd() : ChildIterator();
}

void UI_GridViewAdapter::Finalize(NodePtr node) const
{
    if (auto* const view = dynamic_cast<UI_GridView*>(node.get()))
        UpdateGrid(*view);
}

bool UI_LayoutViewAdapter::AutoLayout(drawbot::Drawbot* drawbot, NodePtr node, NodePtr) const
{
    if (auto* const view = dynamic_cast<UI_LayoutView*>(node.get()))
        view->AutoLayout(drawbot);
    return true;
}

UI_LayoutViewAdapter const* GetUI_LayoutViewAdapter()
{
    static UI_LayoutViewAdapter const adapter(L"zylui::ui::UI_LayoutView", GetUI_SubViewAdapter(),
        true, true, {240, 50},
        PropertyTable<UI_LayoutView>()
            .Choice("layoutMode", {"horizontal", "vertical"}, &UI_LayoutView::GetLayoutMode,
                &UI_LayoutView::SetLayoutMode)
            .Value("scaleChildren", &UI_LayoutView::GetScaleChildren,
                &UI_LayoutView::SetScaleChildren, false)
            .Value("layoutEnabled", &UI_LayoutView::GetLayoutEnabled,
                &UI_LayoutView::SetLayoutEnabled, true)
            .Value("maintainMargins", &UI_LayoutView::GetMaintainMargins,
                &UI_LayoutView::SetMaintainMargins, true));
    return &adapter;
}

void UI_ArrangementViewAdapter::Finalize(NodePtr node) const
{
    if (auto* const view = dynamic_cast<UI_ArrangementView*>(node.get()))
        view->EnableArrangement(true);
}

void UI_ArrangementViewAdapter::ChildPlacementChanged(NodePtr parent, NodePtr) const
{
    if (auto* const view = dynamic_cast<UI_ArrangementView*>(parent.get()))
        Rearrange(*view);
}

UI_ArrangementViewAdapter const* GetUI_ArrangementViewAdapter()
{
    static UI_ArrangementViewAdapter const adapter(L"zylui::ui::UI_ArrangementView",
        GetUI_SubViewAdapter(), true, true, {80, 19}, GetArrangementProperties(), MakeArrangement);
    return &adapter;
}

UI_RadioGroupAdapter const* GetUI_RadioGroupAdapter()
{
    static UI_RadioGroupAdapter const adapter(L"zylui::controls::UI_RadioGroup",
        GetUI_ControlViewAdapter(), true, true, {150, 150}, {},
        [] { return new UI_RadioGroup(/*drawBorder=*/true); });
    return &adapter;
}

UI_OutlineBoxAdapter const* GetUI_OutlineBoxAdapter()
{
    static UI_OutlineBoxAdapter const adapter(L"zylui::controls::UI_OutlineBox",
        GetUI_ControlViewAdapter(), true, true, {200, 200},
        PropertyTable<UI_OutlineBox>().Value(
            "cornerRadius", &UI_OutlineBox::GetCornerRadius, &UI_OutlineBox::SetCornerRadius, 0.f));
    return &adapter;
}

void UI_ScrollViewAdapter::Finalize(NodePtr node) const
{
    auto* const view = dynamic_cast<UI_ScrollView*>(node.get());
    if (!view)
        return;
    RectT<float> const content = view->GetContentRectF(); // which a host may have made larger
    PointT<float> end(content.Right(), content.Bottom());
    for (auto child = ChildBegin(node); child != ChildEnd(node); ++child) {
        RectT<float> const frame = (*child)->UI_GetLocalRectF(true);
        end = {std::max(end.x, frame.Right()), std::max(end.y, frame.Bottom())};
    }
    auto const keepChildren = KeepChildrenInPlace(view->GetContentView());
    view->SetContentRectF({0, 0, end.x, end.y});
    view->Update();
}

UI_ScrollViewAdapter const* GetUI_ScrollViewAdapter()
{
    static UI_ScrollViewAdapter const adapter(
        L"zylui::controls::UI_ScrollView", GetUI_SubViewAdapter(), true, true);
    return &adapter;
}

UI_SectionViewAdapter const* GetUI_SectionViewAdapter()
{
    static UI_SectionViewAdapter const adapter(L"zylui::controls::UI_SectionView",
        GetUI_SubViewAdapter(), true, true, {200, 100},
        PropertyTable<UI_SectionView>()
            .Text("label", &UI_SectionView::GetLabelText, &UI_SectionView::SetLabel)
            .Value("userOpenable", &UI_SectionView::GetUserOpenable,
                &UI_SectionView::SetUserOpenable, true)
            .Value("opened", &UI_SectionView::GetOpened, &UI_SectionView::SetOpened, true)
            .Optional(
                "headerHeight", &UI_SectionView::GetHeaderHeight, &UI_SectionView::SetHeaderHeight)
            .Optional(
                "labelOffsetX", &UI_SectionView::GetLabelOffsetX, &UI_SectionView::SetLabelOffsetX)
            .Optional("showBorder", &UI_SectionView::GetShowBorder, &UI_SectionView::SetShowBorder)
            .Color("contentFillColor", &UI_SectionView::GetContentFillColor,
                &UI_SectionView::SetContentFillColor));
    return &adapter;
}

void UI_SplitterViewAdapter::ChildPushBack(NodePtr parent, NodePtr child) const
{
    auto* const view = dynamic_cast<UI_SplitterView*>(parent.get());
    if (!view || !child)
        return;
    // The splitter shows every pane. An archived one may be hidden, but for one without any room,
    // which older archives call so, too.
    RectT<float> const frame = child->UI_GetLocalRectF(true);
    bool const isArchived = GetAdapterForNode(child.get()) != nullptr;
    bool const isHidden = isArchived && child->UI_IsHidden() && !frame.IsEmpty();
    bool const isFirst = !view->GetTopLeftView();
    isFirst ? view->SetTopLeftView(child) : view->SetBottomRightView(child);
    if (isArchived && !isFirst)
        MoveBarBefore(frame, *view);
    if (isHidden)
        child->UI_Hide(true);
}

void UI_SplitterViewAdapter::ChildRemove(NodePtr parent, NodePtr child) const
{
    auto* const view = dynamic_cast<UI_SplitterView*>(parent.get());
    if (!view || !child)
        return;
    if (child == view->GetTopLeftView())
        view->SetTopLeftView(nullptr);
    else if (child == view->GetBottomRightView())
        view->SetBottomRightView(nullptr);
    else
        view->ChildRemove(child);
}

UI_SplitterViewAdapter const* GetUI_SplitterViewAdapter()
{
    static UI_SplitterViewAdapter const adapter(L"zylui::controls::UI_SplitterView",
        GetUI_SubViewAdapter(), true, true, {80, 19},
        PropertyTable<UI_SplitterView>()
            .Value("splitHorizontal", IsSplitHorizontal, SetSplitHorizontal, false)
            .Optional("splitPercentage", &UI_SplitterView::GetSplitPercentage,
                &UI_SplitterView::SetSplitPercentage),
        [] {
            boost::intrusive_ptr<UI_SplitterView> const view(new UI_SplitterView);
            view->UI_SetLocalRectF({0, 0, 100, 100});
            return view;
        });
    return &adapter;
}

UI_TabWellAdapter const* GetUI_TabWellAdapter()
{
    static UI_TabWellAdapter const adapter(L"zylui::controls::UI_TabWell", GetUI_SubViewAdapter(),
        true, false, {80, 19}, {},
        [] { return new UI_TabWell(TabItemActionFunction(), /*showFlyout=*/true); });
    return &adapter;
}

UI_TabContainerAdapter const* GetUI_TabContainerAdapter()
{
    static UI_TabContainerAdapter const adapter(
        L"zylui::controls::UI_TabContainer", GetUI_SubViewAdapter(), true, false, {240, 160});
    return &adapter;
}

UI_TabViewAdapter const* GetUI_TabViewAdapter()
{
    static UI_TabViewAdapter const adapter(L"zylui::controls::UI_TabView", GetUI_SubViewAdapter(),
        true, true, {100, 100},
        PropertyTable<UI_TabView>().Value(
            "name", &UI_TabView::GetName, &UI_TabView::SetName, UTF16String()));
    return &adapter;
}

UI_ListBoxAdapter const* GetUI_ListBoxAdapter()
{
    static UI_ListBoxAdapter const adapter(
        L"zylui::controls::UI_ListBox", GetUI_SubViewAdapter(), true, false, {100, 200}, {}, [] {
            boost::intrusive_ptr<UI_ListBox> const list(new UI_ListBox(/*horizontal=*/false,
                /*showCheckbox=*/false, /*trackHighlight=*/false, /*wrap=*/false));
            list->Init();
            return list;
        });
    return &adapter;
}

UI_MultiColumnTreeAdapter const* GetUI_MultiColumnTreeAdapter()
{
    static UI_MultiColumnTreeAdapter const adapter(L"zylui::controls::UI_MultiColumnTree",
        GetUI_SubViewAdapter(), true, false, {100, 200},
        PropertyTable<UI_MultiColumnTree>().Value("wantsFocus",
            &UI_MultiColumnTree::GetWantsKeyboardFocus, &UI_MultiColumnTree::SetWantsKeyboardFocus,
            false),
        [] {
            boost::intrusive_ptr<UI_MultiColumnTree> const tree(new UI_MultiColumnTree);
            tree->Init(Flags<ULong32>());
            return tree;
        });
    return &adapter;
}

} // namespace zylui::ui
