#include "zylui/archives/ViewAdapters.h"

#include "zylcore/errors/Contract.h"
#include "zylui/controls/UI_Button.h"
#include "zylui/layout/UI_ArrangementView.h"
#include "zylui/popups/UI_PopupListBox.h"
#include "zylui/ui/UI_LayoutView.h"

#include <boost/numeric/conversion/cast.hpp>

namespace zylui::ui {
namespace {

// In a closed section, or in a pane that was dragged to nothing, views have no size to be seen
// with.
bool IsMeantToShow(UI_Node& node)
{
    auto const* const view = dynamic_cast<UI_SubView*>(&node);
    return view ? view->UI_IsViewVisible() : node.UI_IsShown();
}

// What fills the room that an arrangement has now would not fit into a smaller one later.
void WriteFrame(UI_Node& node, PropList& section, bool)
{
    RectT<float> frame = node.UI_GetLocalRectF(true);
    if (auto const* const parent = dynamic_cast<UI_ArrangementView*>(node.UI_GetParentNode()))
        frame = {frame.GetOrigin(), parent->GetNaturalSize(node)};
    PropList& bounds = section.NewSubList("bounds");
    bounds.SetValue(kArchivedTypeKey, Long32(kArchivedRect));
    bounds.SetValue("left", frame.Left());
    bounds.SetValue("top", frame.Top());
    bounds.SetValue("width", frame.Width());
    bounds.SetValue("height", frame.Height());
}

// Older archives have the four numbers in the section itself.
void ReadFrame(UI_Node& node, PropList const& section)
{
    auto const* const bounds = section.GetSubList("bounds");
    auto const read = [&list = bounds ? *bounds : section](char const* key) {
        constexpr float kFarthest = 1 << 24; // up to here each whole number is one
        float value = 0;
        ReadArchivedValue(list, key, value);
        return std::abs(value) <= kFarthest ? value : 0;
    };
    node.UI_SetLocalRectF({read("left"), read("top"), read("width"), read("height")});
}

void WriteBinding(UI_SubView& view, PropList& section, bool)
{
    PropList& constraints = section.NewSubList("Constraints");
    constraints.SetValue(kArchivedTypeKey, Long32(kArchivedConstraints));
    constraints.SetValue("constraints", ULong32(view.UI_GetLayoutBinding().GetValue()));
}

// Older archives have a switch for each bit.
void ReadBinding(UI_SubView& view, PropList const& section)
{
    ULong32 bits = 0;
    if (section.GetValues().count("Constraints")) {
        auto const* const subList = section.GetSubList("Constraints");
        ZYL_REQUIRE(subList != 0);
        subList->GetValue("constraints", bits);
    } else {
        ULong32 bit = 1;
        for (auto const* key :
            {"BindLeftEdgeToParentRight", "BindTopEdgeToParentBottom", "BindRightEdgeToParentRight",
                "BindBottomEdgeToParentBottom", "CenterHorizontal", "CenterVertical"}) {
            bool on = false;
            section.GetValue(key, on);
            bits |= on ? bit : 0;
            bit <<= 1;
        }
    }
    view.UI_SetLayoutBinding(Flags(boost::numeric_cast<unsigned char>(bits)));
}

constexpr std::pair<char const*, unsigned char> kLayoutFlags[] = {
    {"AutoLayout", UI_LayoutView::kAutoLayout},
    {"AutoLayout_Horizontal", UI_LayoutView::kAutoLayoutHorizontal},
    {"AutoLayout_ScaleChildren", UI_LayoutView::kAutoLayoutScaleChildren},
    {"AutoLayout_MaintainMargins", UI_LayoutView::kAutoLayoutMaintainMargins},
};

void WriteLayoutFlags(UI_SubView& view, PropList& section, bool)
{
    for (auto const& [key, flag] : kLayoutFlags)
        section.SetValue(key, view.UI_GetSubViewLayoutFlags().IsSet(flag));
}

// Those without a key stay. A view that arranges its children hears of all at once.
void ReadLayoutFlags(UI_SubView& view, PropList const& section)
{
    auto flags = view.UI_GetSubViewLayoutFlags();
    for (auto const& [key, flag] : kLayoutFlags) {
        bool on = flags.IsSet(flag);
        section.GetValue(key, on);
        flags.Set(flag, on);
    }
    view.UI_SetSubViewLayoutFlags(flags);
}

PropertyTable<UI_SubView> GetViewProperties()
{
    std::vector<char const*> layoutKeys;
    for (auto const& [key, flag] : kLayoutFlags)
        layoutKeys.push_back(key);
    return PropertyTable<UI_SubView>()
        .Value("LayoutChildren", &UI_SubView::UI_GetLayoutsChildren,
            &UI_SubView::UI_SetLayoutsChildren, false)
        .Add({"Constraints"}, WriteBinding, ReadBinding)
        .Add(layoutKeys, WriteLayoutFlags, ReadLayoutFlags);
}

// A control that keeps the focus for its parts says that it wants none.
void SetWantsFocus(controls::UI_ControlView& control, bool wants)
{
    if (wants != control.GetWantsKeyboardFocus())
        control.SetWantsKeyboardFocus(wants);
}

// A button that is pressed just now, or whose list is open, comes up again.
bool StaysDown(controls::UI_ControlView& control)
{
    auto const* const button = dynamic_cast<controls::UI_Button*>(&control);
    auto const* const popup = dynamic_cast<controls::UI_PopupListBox*>(&control);
    bool const isInUse =
        (button && button->IsButtonCaptured()) || (popup && popup->PopupWindowIsUp());
    return isInUse ? button->GetValue() == controls::kButtonOn : control.GetDownState();
}

// A button that stays down is on, too.
void SetDownState(controls::UI_ControlView& control, bool down)
{
    control.SetDownState(down);
    auto* const button = down ? dynamic_cast<controls::UI_Button*>(&control) : nullptr;
    if (button && !button->IsSpringLoaded())
        button->SetValue(controls::kButtonOn);
}

} // namespace

UI_NodeAdapter const* GetUI_NodeAdapter()
{
    static UI_NodeAdapter const adapter(L"zylui::ui::UI_Node", nullptr, false, false, {80, 19},
        PropertyTable<UI_Node>()
            .Value("id", &UI_Node::UI_GetNodeID, &UI_Node::UI_SetNodeID, UTF8String())
            .Add({"bounds"}, WriteFrame, ReadFrame)
            .Value("visible", IsMeantToShow, &UI_Node::UI_Show, false)
            .Text("tooltip", &UI_Node::UI_GetToolTip,
                [](UI_Node& node, auto const& tip) { node.UI_SetToolTip(tip); }));
    return &adapter;
}

bool UI_SubViewAdapter::AutoLayout(drawbot::Drawbot* drawbot, NodePtr node, NodePtr) const
{
    if (auto* const view = dynamic_cast<UI_SubView*>(node.get()))
        AutoLayoutSubView(view, drawbot);
    return true;
}

UI_SubViewAdapter const* GetUI_SubViewAdapter()
{
    static UI_SubViewAdapter const adapter(
        L"zylui::ui::UI_SubView", GetUI_NodeAdapter(), true, true, {80, 19}, GetViewProperties());
    return &adapter;
}

UI_TransformSubViewAdapter const* GetUI_TransformSubViewAdapter()
{
    static UI_TransformSubViewAdapter const adapter(GetUI_SubViewAdapter(), false, true);
    return &adapter;
}

UI_ControlViewAdapter const* GetUI_ControlViewAdapter()
{
    static UI_ControlViewAdapter const adapter(L"zylui::controls::UI_ControlView",
        GetUI_SubViewAdapter(), true, false, {80, 19},
        PropertyTable<controls::UI_ControlView>()
            .Value(
                "enabled", [](auto& control) { return !control.UI_GetSelfDisabled(); },
                [](auto& control, bool enabled) { control.SetDisabled(!enabled); }, false)
            .Value("downState", StaysDown, SetDownState, false)
            .Value("wantsFocus", &controls::UI_ControlView::GetWantsKeyboardFocus, SetWantsFocus,
                false)
            .Value("suppressFocusDrawing", &controls::UI_ControlView::GetSuppressFocusDrawing,
                &controls::UI_ControlView::SetSuppressFocusDrawing, false));
    return &adapter;
}

UI_InteractiveControlViewAdapter const* GetUI_InteractiveControlViewAdapter()
{
    static UI_InteractiveControlViewAdapter const adapter(
        L"zylui::controls::UI_InteractiveControlView", GetUI_ControlViewAdapter(), true, false);
    return &adapter;
}

} // namespace zylui::ui
