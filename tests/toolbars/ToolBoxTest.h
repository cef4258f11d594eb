/*
 * Builds tool boxes from short strings and reads them back as such, so that tests can compare
 * whole layouts at a glance. Letters become tools on the way in, and places on the screen or the
 * order of children become text on the way out. What people choose lands in the heard list.
 */
#pragma once

#include "support/ControlTest.h"
#include "support/DropArea.h"
#include "zylui/toolbars/UI_ToolBoxItemT.h"
#include "zylui/toolbars/UI_ToolBoxT.h"

#include <set>

namespace zylui::controls {

// A window with tool boxes, and with what their hosts hear. A tool is called by its letter.
class ToolBoxTest : public ControlTest {
protected:
    using Box = UI_ToolBoxT<short>;
    using Item = UI_ToolBoxItemT<short>;
    using Tool = ToolBoxItemInfoT<short>;

    static Tool MakeTool(char letter)
    {
        Tool tool;
        tool.mDescription = UTF16String(1, static_cast<wchar_t>(letter));
        tool.mToolTip = L"Tool " + tool.mDescription;
        tool.mImageNormal = tool.mImageRollover = L"SP_Play_Xs_N";
        tool.mImageDarkNormal = tool.mImageDarkRollover = L"SP_Play_Xs_N_D";
        tool.mToolID = letter;
        return tool;
    }
    // "A BC" are two items, the second with two tools.
    static std::vector<std::vector<Tool>> MakeGroup(char const* letters)
    {
        // Starts with one item, so that the first letter has a place to go. An empty string
        // therefore gives one item without tools.
        std::vector<std::vector<Tool>> group(1);
        for (; *letters; ++letters) {
            if (*letters == ' ')
                group.emplace_back();
            else
                group.back().push_back(MakeTool(*letters));
        }
        return group;
    }

    boost::intrusive_ptr<Box> ShowBox(
        PointT<float> const& place, std::initializer_list<char const*> groups, ULong32 columns = 1)
    {
        auto const shown = Show(new Box, {place, {0, 0}});
        shown->SetColumns(columns);
        for (char const* group : groups)
            shown->AddToolGroup(MakeGroup(group));
        // Set after the groups, so that filling the box is not heard. The pointer is a bare one,
        // since a counted one inside the box's own notifier would keep the box alive.
        shown->NotifyWhenChanged(Callback([this, held = shown.get()] {
            heard.push_back(std::string("use ") + static_cast<char>(held->GetSelectedTool()));
        }));
        return shown;
    }

    static Item& GetItem(Box& box, char tool) { return *box.EnumerateTools().at(tool); }

    // What people see, from the upper left: "A B* | C" are two groups, with B in use.
    static std::string GetShown(Box& box)
    {
        // Sorts by top, then left. The pointer at the end keeps two items at the same place apart,
        // while an item listed under several of its tools goes in once.
        auto const place = [](Item const* item) {
            RectT<float> const frame = item->UI_GetLocalRectF(true);
            return std::make_tuple(frame.Top(), frame.Left(), item);
        };
        std::set<std::tuple<float, float, Item const*>> items;
        for (auto const& [id, item] : box.EnumerateTools()) {
            if (item->UI_IsShown())
                items.insert(place(item.get()));
        }
        std::string text;
        ULong32 group = 0;
        for (auto const& entry : items) {
            Item const& item = *std::get<2>(entry);
            if (!text.empty())
                text += item.GetToolGroupId() == group ? " " : " | ";
            group = item.GetToolGroupId();
            text += static_cast<char>(item.GetValue());
            text += item.IsValueKnown() ? "*" : "";
        }
        return text;
    }

    // The same as readers go through it
    static std::string GetRead(Box& box)
    {
        std::string text;
        // The last child is left out, and a box without children gives an empty string.
        for (std::size_t i = 0; i + 1 < box.ChildSize(); ++i) {
            auto const* const item = dynamic_cast<Item*>(&*box.ChildGet(i));
            text += text.empty() ? "" : " ";
            text += item ? static_cast<char>(item->GetValue()) : '|';
        }
        return text;
    }

    DropArea const dropArea{window};
};

} // namespace zylui::controls
