#include "zylui/containers/ControlsLayout.h"

#include "zylcore/errors/Error.h"
#include "zylcore/proplist/Utils.h"
#include "zylui/containers/UI_ControlsContainer.h"

#include <boost/core/demangle.hpp>

#include <cmath>
#include <typeinfo>

namespace zylui::controls {

using zylcore::config::ErrorLevel;
using zylcore::config::ThrowError;
using zylcore::proplist::PropList;

namespace {

constexpr char kVersionKey[] = "ZYL_ControlsLayout";
constexpr char kVersion[] = "1.2";
constexpr char kData[] = "ZYL_ControlsLayout Data";
constexpr char kScale[] = "Scale";
constexpr char kSize[] = "LayoutSize";
constexpr char kControls[] = "ControlList";
constexpr char kControlCount[] = "ControlMax";
constexpr char kFrame[] = "ControlRect";

UTF8String GetControlKey(std::size_t index)
{
    return ("Control-" + std::to_string(index)).c_str();
}

// As Windows names it, on every system
UTF8String GetRunTimeClassName(ui::UI_Node const& node)
{
    std::string const name = boost::core::demangle(typeid(node).name());
    return (name.rfind("class ", 0) == 0 ? name : "class " + name).c_str();
}

[[noreturn]] void ThrowInvalidLayout()
{
    ThrowError(ErrorLevel::kError,
        "$$$/zylui/ui/Error/InvalidControlLayoutDefinition="
        "Not a valid control layout definition.",
        103, 2, true);
}

// A scale may be too much for the content.
void SetScaleOrKeep(UI_ControlsContainer& container, PointT<float> const& scale)
{
    PointT<float> const before = container.GetScale();
    try {
        container.SetScale(scale);
    } catch (...) {
        container.SetScale(before);
        throw;
    }
}

void CheckVersion(PropList const& list)
{
    UTF8String version;
    if (!list.GetValue(kVersionKey, version))
        ThrowInvalidLayout();
    if (version != kVersion)
        ThrowError(ErrorLevel::kError,
            "$$$/zylui/ui/Error/IncompatibleControlLayoutDefinition=Unable to load controls "
            "layout. Incompatible controls layout definition version.",
            103, 3, true);
}

PointT<float> ReadScale(PropList const& data, PointT<float> scale)
{
    if (PropList const* const stored = data.GetSubList(kScale)) {
        stored->GetValue("X", scale.x);
        stored->GetValue("Y", scale.y);
    }
    if (!(scale.x > 0 && scale.y > 0 && std::isfinite(scale.x + scale.y)))
        ThrowInvalidLayout();
    return scale;
}

using FrameOfControl = std::pair<boost::intrusive_ptr<ui::UI_Node>, RectT<float>>;

std::vector<FrameOfControl> ReadFrames(PropList const& data, ui::UI_SubView const& content)
{
    std::vector<FrameOfControl> frames;
    PropList const* const controls = data.GetSubList(kControls);
    ULong32 count = 0;
    if (controls)
        controls->GetValue(kControlCount, count);
    for (std::size_t i = 0; i < std::min<std::size_t>(count, content.ChildSize()); ++i) {
        PropList const* const control = controls->GetSubList(GetControlKey(i));
        RectT<float> frame;
        if (control && zylcore::proplist::utils::ReadRectF32(kFrame, *control, frame)
            && std::isfinite(frame.Left() + frame.Top() + frame.Width() + frame.Height()))
            frames.emplace_back(content.ChildGet(i), frame);
    }
    return frames;
}

} // namespace

void SaveControlsLayout(UI_ControlsContainer const& container, PropList& list)
{
    list.SetValue(kVersionKey, UTF8String(kVersion));
    PropList& data = list.NewSubList(kData);
    PropList& scale = data.NewSubList(kScale);
    scale.SetValue("X", container.GetScale().x);
    scale.SetValue("Y", container.GetScale().y);
    zylcore::proplist::utils::WritePointF32(
        kSize, data, container.UI_GetLocalRectF(false).GetSize());

    ui::UI_SubView const& content = *container.GetContentView();
    PropList& controls = data.NewSubList(kControls);
    for (std::size_t i = 0; i < content.ChildSize(); ++i) {
        boost::intrusive_ptr<ui::UI_Node> const child = content.ChildGet(i);
        PropList& control = controls.NewSubList(GetControlKey(i));
        control.SetValue("ControlClassName", GetRunTimeClassName(*child));
        zylcore::proplist::utils::WriteRectF32(kFrame, control, child->UI_GetLocalRectF(true));
    }
    controls.SetValue(kControlCount, static_cast<ULong32>(content.ChildSize()));
}

PointT<float> RestoreControlsLayout(PropList const& list, UI_ControlsContainer& container)
{
    CheckVersion(list);
    PropList const* const data = list.GetSubList(kData);
    if (!data)
        return {};
    // All is read before the first control moves.
    PointT<float> const scale = ReadScale(*data, container.GetScale());
    std::vector<FrameOfControl> const frames = ReadFrames(*data, *container.GetContentView());
    PointT<float> size;
    zylcore::proplist::utils::ReadPointF32(kSize, *data, size);

    auto const keepAlive = zylcore::utility::HoldIfCounted(&container);
    SetScaleOrKeep(container, scale);
    for (auto const& [control, frame] : frames)
        control->UI_SetLocalRectF(frame);
    return std::isfinite(size.x + size.y) ? size : PointT<float>();
}

} // namespace zylui::controls
