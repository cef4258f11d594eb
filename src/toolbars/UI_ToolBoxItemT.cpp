#include "zylui/toolbars/UI_ToolBoxItemT.h"

#include "ToolBoxDelayCapture.h"
#include "ToolPopups.h"
#include "ui/NameFromNodeID.h"
#include "zylcore/text/Convert.h"
#include "zylui/drawbot/Drawbot.h"
#include "zylui/resources/DrawbotImageResourceCache.h"
#include "zylui/ui/KeyState.h"

#include <stdexcept>

namespace zylui::controls {

using zylcore::utility::HoldIfCounted;

template <class Value>
UI_ToolBoxItemT<Value>::UI_ToolBoxItemT()
    : mPopups(new ToolPopups<Value>(*this))
{
    UI_SetNodeID("UI_ToolBoxItemT");
    FilterKeyboardEvents_();
    SetNotificationOnMouseDown(true);
    SetSpringLoaded(false);
    SetImageSupplyFunction(Callback([this](UI_PictureSupplyMessage* message) {
        DrawTool_(message, mSelectedIndex, message->GetStateFlags().IsSet(kControlStateRollover));
    }));
    UI_PictureButton::SetValueUnknown();
    UI_Show(true);
}

template <class Value> UI_ToolBoxItemT<Value>::~UI_ToolBoxItemT() = default;

template <class Value> UI_ToolBoxT<Value>* UI_ToolBoxItemT<Value>::GetBox_()
{
    return dynamic_cast<Box_*>(UI_GetParentNode());
}

// Tools

template <class Value> std::size_t UI_ToolBoxItemT<Value>::FindToolIndex(Value const& id) const
{
    auto const found = std::find_if(
        mTools.begin(), mTools.end(), [&](Info_ const& tool) { return tool.mToolID == id; });
    if (found == mTools.end())
        throw std::runtime_error("Invalid tool value passed to FindToolIndex");
    return static_cast<std::size_t>(found - mTools.begin());
}

template <class Value> bool UI_ToolBoxItemT<Value>::HasTool_(Value const& id) const
{
    return std::any_of(
        mTools.begin(), mTools.end(), [&](Info_ const& tool) { return tool.mToolID == id; });
}

template <class Value> void UI_ToolBoxItemT<Value>::AddTool(Info_ const& tool)
{
    auto const keepAlive = HoldIfCounted(this);
    mTools.push_back(tool);
    Box_* const box = GetBox_();
    if (box && mTools.size() == 2)
        mGroupId = box->GetNextGroupId_();
    mPopups->UpdatePalette();
    ToolChanged_(mTools.size() - 1);
}

template <class Value> void UI_ToolBoxItemT<Value>::AddTools(std::vector<Info_> const& tools)
{
    for (Info_ const& tool : tools)
        AddTool(tool);
}

template <class Value> void UI_ToolBoxItemT<Value>::DeleteTool(Info_ const& tool)
{
    auto const keepAlive = HoldIfCounted(this);
    if (GetValue() == tool.mToolID)
        SetValueUnknown();
    if (!HasTool_(tool.mToolID))
        return;
    std::size_t const index = FindToolIndex(tool.mToolID);
    mTools.erase(mTools.begin() + static_cast<std::ptrdiff_t>(index));
    if (mSelectedIndex > 0 && (index < mSelectedIndex || mSelectedIndex == mTools.size()))
        --mSelectedIndex;
    mPopups->UpdatePalette();
    ToolChanged_(mSelectedIndex);
}

template <class Value> void UI_ToolBoxItemT<Value>::SetToolInfo(Value const& id, Info_ const& tool)
{
    auto const keepAlive = HoldIfCounted(this);
    std::size_t const index = FindToolIndex(id);
    if (index == mSelectedIndex && tool.mToolID != id)
        SetValueUnknown(); // the tool in use has gone
    mTools[index] = tool;
    ToolChanged_(index);
}

template <class Value>
void UI_ToolBoxItemT<Value>::UpdateText_(
    Value const& id, UTF16String Info_::*part, UTF16String const& text)
{
    Info_ tool = GetToolInfo(id);
    tool.*part = text;
    SetToolInfo(id, tool);
}

template <class Value> ULong32 UI_ToolBoxItemT<Value>::CountVisibleTools() const
{
    return static_cast<ULong32>(std::count_if(
        mTools.begin(), mTools.end(), [](Info_ const& tool) { return tool.mVisible; }));
}

// Wherever the tool can be seen
template <class Value> void UI_ToolBoxItemT<Value>::ToolChanged_(std::size_t index)
{
    auto const keepAlive = HoldIfCounted(this);
    UI_InvalidateAll();
    if (index == mSelectedIndex)
        UpdateToolTip();
    mPopups->UpdateTool(index);
    if (Box_* const box = GetBox_())
        box->EnumerateTools();
}

template <class Value> void UI_ToolBoxItemT<Value>::UpdateToolTip()
{
    UI_SetToolTip(mTools.empty() ? UTF16String() : mTools[mSelectedIndex].mToolTip);
}

// The choice

template <class Value> void UI_ToolBoxItemT<Value>::SetValue(Value const& id)
{
    auto const keepAlive = HoldIfCounted(this);
    SetSelectedTool(FindToolIndex(id), Flags<unsigned char>(), /*notify=*/false);
    Box_ const* const box = GetBox_();
    if (box && (box->IsValueUnknown() || box->GetSelectedTool() != id))
        SetValueUnknown(); // it only shows the tool
}

template <class Value>
void UI_ToolBoxItemT<Value>::SetSelectedTool(
    std::size_t index, Flags<unsigned char> modifiers, bool notify)
{
    if (index == mSelectedIndex && IsValueKnown())
        return;
    auto const keepAlive = HoldIfCounted(this);
    if (std::exchange(mSelectedIndex, index) != index)
        UpdateToolTip(); // else the host may have given the item another one
    UI_InvalidateAll();
    UI_PictureButton::SetValue(kButtonOn);
    mPopups->ShowSelection();
    if (notify)
        UI_PictureButton::SendButtonChangedMessage(modifiers);
}

template <class Value> void UI_ToolBoxItemT<Value>::SetValueUnknown()
{
    auto const keepAlive = HoldIfCounted(this);
    if (IsValueKnown())
        UI_PictureButton::SetValue(kButtonOff);
    UI_PictureButton::SetValueUnknown();
    mPopups->ShowSelection();
}

// A press chooses the tool again, which tells the owner also when it was in use before.
template <class Value>
void UI_ToolBoxItemT<Value>::SendButtonChangedMessage(Flags<unsigned char> modifiers)
{
    auto const keepAlive = HoldIfCounted(this);
    SetValueUnknown();
    if (!mTools.empty())
        SetSelectedTool(mSelectedIndex, modifiers, /*notify=*/true);
}

// In the menu, which answers -1 for none, or in the palette
template <class Value> void UI_ToolBoxItemT<Value>::ChooseTool_(Long32 index)
{
    auto const chosen = static_cast<std::size_t>(index);
    if (index >= 0 && chosen < mTools.size())
        SetSelectedTool(chosen, utility::GetRecentEventModKeys(), /*notify=*/true);
}

template <class Value> void UI_ToolBoxItemT<Value>::UI_DisabledStateChanged()
{
    UI_PictureButton::UI_DisabledStateChanged();
    mPopups->ShowDisabledState();
}

// The mouse

template <class Value>
bool UI_ToolBoxItemT<Value>::UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event)
{
    if (!mTools.empty() && event.IsAction(ui::PointerEvent::kActionDown))
        PressTools_(event);
    return UI_PictureButton::UI_DoMouseEvent(target, event);
}

template <class Value> void UI_ToolBoxItemT<Value>::PressTools_(ui::MouseEvent const& event)
{
    if (event.IsRightButtonSingleDown())
        mPopups->OpenMenu();
    if (!event.IsButton(ui::kLeftButton))
        return;
    if (event.GetClickCount() == 1)
        ui::UI_NodeManager::Get()->BeginInputCapture(new ToolBoxDelayCapture<Value>(
            this, static_cast<float>(GetDefaultButtonRepeatDelay()), event));
    if (event.GetModKey().Clear(ui::kModKeyCapsLock) == Flags<unsigned char>(ui::kModKeyAlt))
        SetSelectedTool((mSelectedIndex + 1) % mTools.size(), event.GetModKey(), /*notify=*/true);
    else if (event.GetClickCount() == 2)
        CallFunction(mDoubleClickNotifier, GetValue());
}

template <class Value> void UI_ToolBoxItemT<Value>::DoDragBegin(ui::MouseEvent const& event)
{
    auto const keepAlive = HoldIfCounted(this);
    CallFunction(mDragBeginNotifier, this, event);
}

// The picture

template <class Value>
utility::ResourceManager const& UI_ToolBoxItemT<Value>::GetResources_(Info_ const& tool)
{
    utility::ResourceManager const* const own = tool.mResourceManager.get();
    return own ? *own : *ui::UI_NodeManager::GetConst()->GetResourceManager();
}

template <class Value>
utility::DrawbotImageResourceCache const& UI_ToolBoxItemT<Value>::GetImages_(Info_ const& tool)
{
    return tool.mImageCache ? *tool.mImageCache
                            : *ui::UI_NodeManager::GetConst()->GetDrawbotImageResourceCache();
}

// A picture that the host fails to load is left out.
template <class Value>
void UI_ToolBoxItemT<Value>::DrawTool_(
    UI_PictureSupplyMessage* message, std::size_t index, bool rollover) const
try {
    if (index >= mTools.size())
        return; // the tool has gone
    Info_ const& tool = mTools[index];
    bool const isDark = UI_GetCurrentTheme()->GetIconType() == ui::kIconsForDarkTheme;
    UTF16String const& name = GetImageName(tool, isDark, rollover);
    message->SetImage(GetImages_(tool) // which keep it
                          .GetImage(&GetResources_(tool), UI_GetDrawSupplier(),
                              zylcore::utility::UTF16to8(name), drawbot::kImageFilePNG)
                          .get());
} catch (...) {
}

template <class Value> void UI_ToolBoxItemT<Value>::UI_Draw(drawbot::Drawbot* drawbot) const
{
    UI_PictureButton::UI_Draw(drawbot);
    if (!HasSubTools())
        return;

    constexpr float kMargin = 2;
    constexpr float kMarkLength = 3.5f;
    PointT<float> const corner = UI_GetLocalRectF(false).GetBottomRight()
        - PointT<float>(kMargin, kMargin) + (GetDownState() ? GetDownOffset() : PointT<float>());
    drawbot::SupplierInterface const* const supplier = drawbot->GetSupplier();
    drawbot::SurfaceInterface* const surface = drawbot->GetSurface();
    drawbot::ScSaveSurfaceState const saved(surface);
    drawbot::PathP mark(supplier);
    mark->MoveTo(corner);
    mark->LineTo(PointT<float>(corner.x, corner.y - kMarkLength));
    mark->LineTo(PointT<float>(corner.x - kMarkLength, corner.y));
    mark->ClosePath();
    surface->SetAntiAliasPolicy(drawbot::kAntiAliasNormal);
    surface->FillPath(drawbot::BrushP(supplier,
                          GetThemeColor(IsDisabled() ? ui::kColorTextDisabled : ui::kColorText)),
        mark, drawbot::kFillWinding);
}

template <class Value> bool UI_ToolBoxItemT<Value>::Acc_GetName(UTF16String& name) const
{
    name = ui::GetToolTip(*this);
    if (name.empty() && !mTools.empty())
        name = mTools[mSelectedIndex].mDescription;
    return true;
}

template class UI_ToolBoxItemT<short>;

} // namespace zylui::controls
