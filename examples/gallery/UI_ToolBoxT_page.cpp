/*
 * Builds a page with two tool boxes, between which tools can be dragged, and three button bars.
 * Each box gets a handler that carries out drops onto it by taking the tool, with all that share
 * its place, out of the source and adding them to its own box. Choices in boxes and bars show in
 * one line of text. A bar starts without width and is sized only when its buttons are in.
 */
#include "Gallery.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/controls/UI_Button.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/toolbars/UI_ButtonBar.h"
#include "zylui/toolbars/UI_ToolBoxItemT.h"
#include "zylui/toolbars/UI_ToolBoxT.h"

namespace gallery {

using namespace zylui;
using namespace zylui::controls;

namespace {

using ToolBox = UI_ToolBoxT<short>;
using Tool = ToolBoxItemInfoT<short>;

// The shortcut letter is also the id, so a letter may stand for one tool only, in both boxes
// together, since tools can move from one to the other.
Tool MakeTool(wchar_t shortcut, std::wstring const& name, std::wstring const& icon)
{
    Tool tool;
    tool.mToolID = static_cast<short>(shortcut);
    tool.mDescription = name;
    tool.mShortcut = shortcut;
    tool.mToolTip = name + L" (" + shortcut + L")";
    // The same picture serves for normal and rollover: "SP_Play_Xs" gives "SP_Play_Xs_N", and
    // "SP_Play_Xs_N_D" for the dark look.
    tool.mImageNormal = tool.mImageRollover = icon + L"_N";
    tool.mImageDarkNormal = tool.mImageDarkRollover = icon + L"_N_D";
    return tool;
}

// Moves a tool from box to box. Within their box tools move by themselves.
class ToolMover : public ToolBox::UI_ToolDragDropClientInterface {
public:
    // The box given here is the one that receives the drops; the source comes with each drag.
    explicit ToolMover(ToolBox& box)
        : mBox(box)
    {
    }

    bool ToolDragBegin(ui::MouseEvent const&, ToolBox::ToolItemDragRecord&) override
    {
        return false; // the box does it
    }
    bool ToolDragEnter(ToolBox::ToolItemDragRecord const&) override { return true; }
    bool ToolDragOver(ToolBox::ToolItemDragRecord const&) override { return false; }
    void ToolDragLeave(ToolBox::ToolItemDragRecord const&) override { }
    // Moves the whole group and not just the tool under the mouse. If B is dragged from the place
    // that B, N and R share, B is added first, then N and R join it.
    bool ToolDrop(ToolBox::ToolItemDragRecord const& dragged) override
    {
        short const id = dragged.tool.mToolID;
        // Copied into a local set, because the next line deletes the item it was read from.
        auto const tools = dragged.source->EnumerateTools().at(id)->GetToolInfoSet();
        dragged.source->DeleteToolItem(dragged.tool);
        mBox.AddToolItemInGroup(dragged.tool, dragged.position);
        for (Tool const& tool : tools) { // those behind it come along
            // The dragged tool is in the box already, and the others are added to the item found
            // under its id.
            if (tool.mToolID != id)
                mBox.EnumerateTools().at(id)->AddTool(tool);
        }
        return true;
    }

private:
    ToolBox& mBox;
};

ToolBox& AddToolBox(Rows& rows, UI_StaticText& line)
{
    auto& box = rows.Add<ToolBox>({48, 96});
    box.SetColumns(2);
    box.SetTopLevelParentWindow(line.UI_GetRootNode()); // of palettes
    box.SetAllowToolDrag(true);
    box.SetAllowToolDrop(true);
    box.ShowDragFeedback(true);
    // Each box needs a mover of its own, as a mover adds to one fixed box.
    box.SetDragDropHandler(new ToolMover(box));
    box.NotifyWhenChanged(Callback(
        [&box, &line] { line.SetValue(L"Last heard: " + box.GetToolTip(box.GetSelectedTool())); }));
    return box;
}

UI_ButtonBar& AddButtonBar(Rows& rows, wchar_t const* name, UI_StaticText& line)
{
    rows.StartRow(name);
    // The width stays 0 here because it depends on the buttons, which the caller adds; the caller
    // then has to set it.
    auto& bar = rows.Add<UI_ButtonBar>({0, 24});
    bar.SetWantsKeyboardFocus(true);
    bar.NotifyWhenChanged(Callback([&bar, &line] {
        // The value is a floating-point number; without the cast 1 would show as "1.000000".
        line.SetValue(L"Last heard: " + std::to_wstring(static_cast<int>(bar.GetValue())));
    }));
    return bar;
}

void FillTextBar(UI_ButtonBar& bar)
{
    // Counts up as the buttons are added, so Left is 0 and Justified 3, and the value 1 set below
    // picks Centre.
    double value = 0;
    for (wchar_t const* text : {L"Left", L"Centre", L"Right", L"Justified"})
        bar.AddTextButton(text, value++);
    bar.SetValue(1);
    // Keeps the origin from the row and takes the width from the buttons, so it must come after
    // they are added.
    bar.UI_SetLocalRectF({bar.UI_GetLocalRectF(true).GetOrigin(), {bar.GetButtonbarWidth(), 24}});
}

} // namespace

void FillToolBoxPage(ui::UI_SubView& page)
{
    auto& line = Place<UI_StaticText>(page, {24, 480, 552, 16});
    line.SetValue(L"Last heard: nothing yet");

    Rows rows(page);
    rows.StartGroup(L"Tool boxes");
    // The height given to the row is that of the boxes in it.
    rows.StartRow(L"Tools to drag", 96);
    AddToolBox(rows, line)
        .AddToolGroup(
            {{MakeTool(L'K', L"Play", L"SP_Play_Xs")}, {MakeTool(L'J', L"Pause", L"SP_Pause_Xs")},
                {MakeTool(L'H', L"Swap", L"SP_FBColorSwapper_Xs")}});
    auto& edit = AddToolBox(rows, line);
    // Each inner pair of braces is one place in the box. The second holds three tools, which share
    // that place and move together.
    edit.AddToolGroup({{MakeTool(L'V', L"Selection", L"SP_GoTo_Md")},
        {MakeTool(L'B', L"Ripple edit", L"SP_ConstrainedProportions_Sm"),
            MakeTool(L'N', L"Rolling edit", L"SP_UnconstrainedProportions_Sm"),
            MakeTool(L'R', L"Rate stretch", L"SP_Add_Sm")}});
    edit.AddToolGroup(
        {{MakeTool(L'P', L"Link", L"SP_Pickwhip_Xs")}, {MakeTool(L'L', L"Lock", L"SP_LockAll_Xs")},
            {MakeTool(L'U', L"Unlock", L"SP_UnlockAll_Xs")}});
    // Works with the letter because MakeTool uses it as the id.
    edit.SetSelectedTool(L'V');

    rows.StartGroup(L"Button bars");
    auto& texts = AddButtonBar(rows, L"Texts", line);
    FillTextBar(texts);
    // This is Justified, the last button, whether counted from 0 or taken by its value.
    texts.UI_SetButtonEnabled(3, false);

    auto& pictures = AddButtonBar(rows, L"Pictures", line);
    double value = 0;
    // The first entry spells out the pair to fix the type of the list, two pointers to text; the
    // plain braces after it convert to that.
    for (auto const& [icon, name] : {std::pair("SP_Play_Xs_N", L"Play"),
             {"SP_Pause_Xs_N", L"Pause"}, {"SP_LockAll_Xs_N", L"Lock"}})
        pictures.AddImageButton(host::GetPicture(icon), value++)->UI_SetToolTip(name);
    pictures.SetValue(0);
    pictures.UI_SetLocalRectF(
        {pictures.UI_GetLocalRectF(true).GetOrigin(), {pictures.GetButtonbarWidth(), 24}});

    auto& disabled = AddButtonBar(rows, L"Disabled", line);
    FillTextBar(disabled);
    disabled.UI_SetEnabled(false);
}

} // namespace gallery
